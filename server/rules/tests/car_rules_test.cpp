/*
 * Tests the rules for cars: how a written price becomes materials of a class, what levels and
 * stars cost, how far a car above a race's rank is held back, and how an event's limitations
 * combine. Two of the tests read the real configuration from the relative folder "content", so
 * they depend on the working directory and on its current rows. The others make their own data.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "foundation/containers/lists.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/config_text.h"
#include "server/rules/car_limitation.h"
#include "server/rules/upgrade_costs.h"

namespace zr {
namespace {

TEST(CarRulesTest, AGradeInAPriceStandsForTheMaterialOfTheCarsClass) {
  using enum schema::CarClass;
  // The last two are near misses that must come back unchanged: "basic" differs from the grade in
  // case, and "TarnelToken" only begins with one.
  const std::tuple<std::string, schema::CarClass, std::string> cases[] = {
      {"Special#3", Regular, "MuscleSpecial#3"},
      {"Special#3", Truck, "TruckSpecial#3"},
      {"Tarnel", Racing, "RacingTarnel"},
      {"basic#3", Sport, "basic#3"},
      {"TarnelToken#5", Sport, "TarnelToken#5"}};
  for (const auto& [written, carClass, price] : cases)
    EXPECT_EQ(SubstituteVarsWithClassMaterialId(written, carClass), price);
}

// Of the configuration as it is: whoever changes a price changes it here, too.
TEST(CarRulesTest, UpgradesCostWhatPlayersKnow) {
  using schema::CarClass, schema::CarTier;
  const schema::Prefabs prefabs = ReadPrefabs("content", DateTime());
  // The number is the level that the car leaves. The entries are compared as one joined text, so
  // their order counts as well as their amounts.
  const std::tuple<CarTier, CarClass, int, std::string> levels[] = {
      {CarTier::Tier1, CarClass::Muscle, 1, "Gear#200 MuscleBasic#2"},
      {CarTier::Tier5, CarClass::Truck, 5, "Gear#21000 TruckBasic#10"},
      {CarTier::Tier2, CarClass::Racing, 7, "Gear#2240 RacingSpecial#6 ToolCommon#2"},
      {CarTier::Tier3, CarClass::Sport, 10, "Gear#7960 SportSpecial#12 ToolCommon#5 Tier3Factory#3"},
      {CarTier::Tier4, CarClass::Experimental, 13,
       "Gear#37000 ExperimentalLimited#8 ToolImproved#3 Tier4Advanced#3"},
      {CarTier::Tier1, CarClass::Muscle, 15, "Gear#7610 MuscleLimited#12 ToolImproved#5 Tier1Prototype#2"}};
  for (const auto& [tier, carClass, level, price] : levels)
    EXPECT_EQ(Join(GetResourcesToLevelUp(prefabs, tier, carClass, level), " "), price);
  // Parts by the stars already held, less one: going on from 1 star takes 10 parts, from 4 stars
  // 80.
  const int stars[] = {10, 20, 40, 80};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(GetPartsForNextStar(prefabs, i + 1), stars[i]);
}

// Of the configuration as it is. Its rows hold back a car that is far above a race's recommended rank.
TEST(CarRulesTest, ABetterCarIsNotHeldBackByMoreThanItGains) {
  // Mean shares of the top speed over all cars.
  constexpr double speedPerRank = 0.00038, speedPerLevel = 0.0047;
  // Sorted by rank difference, so that neighbours can be compared whatever the order of the rows.
  // The logarithm turns the speed factor into a share that adds up with the others: 100 ranks, a
  // factor of 0.98 and 2 more levels for the bots would give 0.038 - 0.0202 - 0.0094 = 0.0084.
  std::map<int, double> advantages;  // over the opponents, by ranks above the recommended one
  for (const auto& row : ReadPrefabs("content", DateTime()).ratingDeltaInfluenceSettings)
    if (row->deltaRating > 0)
      advantages[row->deltaRating] =
          row->deltaRating * speedPerRank + std::log(row->maxSpeed) - row->botsLevelIncrease * speedPerLevel;
  // Starting from zero also demands that the smallest difference leaves the better car no worse
  // off than its opponents.
  double last = 0;
  for (const auto& [ranks, advantage] : advantages) {
    EXPECT_GE(advantage, last) << ranks << " ranks above";
    last = advantage;
  }
}

TEST(CarRulesTest, ACarHasToMeetEveryLimitationOfAnEvent) {
  using schema::CarModel, schema::CarTier, schema::TCarLimitation, schema::TCarLimitationSettings;
  schema::Prefabs prefabs;
  // The row "other" belongs to a different event and must not be picked up.
  for (const TCarLimitationSettings& extra :
       {TCarLimitationSettings{.id = "cup",
       .carLimitation = TCarLimitation::CarTierMoreOrEquals,
       .allowedCarTier = CarTier::Tier3},
        TCarLimitationSettings{.id = "other", .carLimitation = TCarLimitation::CarClass},
        TCarLimitationSettings{
            .id = "cup", .carLimitation = TCarLimitation::RankMoreOrEquals, .allowedCarRank = 400}})
    prefabs.additionalGameEventCarLimitations.Edit().push_back(
        std::make_shared<TCarLimitationSettings>(extra));
  const auto rules =
      InternalCarLimitation::CreateLimitationsFromEventPrefab({.id = "cup",
                                                               .carLimitation = TCarLimitation::CarModel,
                                                               .allowedCarModel = CarModel::Slugward,
                                                               .allowedCarModels = {CarModel::Finsnap}},
                                                              prefabs);
  // The event's own rule and the two extra rows for "cup". This has to stop the test on failure,
  // since the next line indexes the list.
  ASSERT_EQ(rules.size(), 3u);
  EXPECT_EQ(rules[0].ToString(), "[CarModel:   Slugward +1]");

  // The first car sits exactly on the rank limit and passes. Each of the next three breaks just
  // one rule: the model, the tier, or the rank by a single point.
  EXPECT_TRUE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier4, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Whiskdash, .tier = CarTier::Tier4, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier2, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier4, .rank = 399}));
  // A rule made without settings lets even an empty car through, and so does a rule by model that
  // names no model.
  EXPECT_TRUE(InternalCarLimitation().IsCarAllowed(CarTraits{}));
  EXPECT_TRUE(InternalCarLimitation::ForTricksGoal({.tricksCarLimitation = TCarLimitation::CarModel})
                  .IsCarAllowed(CarTraits{.model = CarModel::Finsnap}));
}

}  // namespace
}  // namespace zr
