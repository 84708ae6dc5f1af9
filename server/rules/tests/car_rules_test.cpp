#include <gtest/gtest.h>

#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/events.h"
#include "server/rules/car_limitation.h"
#include "server/rules/upgrade_costs.h"

namespace zr {
namespace {

TEST(CarRulesTest, AGradeInAPriceStandsForTheMaterialOfTheCarsClass) {
  using enum schema::CarClass;
  const std::tuple<std::string, schema::CarClass, std::string> cases[] = {
      {"Special#3", Regular, "MuscleSpecial#3"},
      {"Special#3", Truck, "TruckSpecial#3"},
      {"Tarnel", Racing, "RacingTarnel"},
      {"basic#3", Sport, "basic#3"},
      {"TarnelToken#5", Sport, "TarnelToken#5"}};
  for (const auto& [written, carClass, price] : cases)
    EXPECT_EQ(SubstituteVarsWithClassMaterialId(written, carClass), price);
}

TEST(CarRulesTest, ACarHasToMeetEveryLimitationOfAnEvent) {
  using schema::CarModel, schema::CarTier, schema::TCarLimitation, schema::TCarLimitationSettings;
  schema::Prefabs prefabs;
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
  ASSERT_EQ(rules.size(), 3u);
  EXPECT_EQ(rules[0].ToString(), "[CarModel:   Slugward +1]");

  EXPECT_TRUE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier4, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Whiskdash, .tier = CarTier::Tier4, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier2, .rank = 400}));
  EXPECT_FALSE(IsCarAllowed(rules, {.model = CarModel::Finsnap, .tier = CarTier::Tier4, .rank = 399}));
  EXPECT_TRUE(InternalCarLimitation().IsCarAllowed(CarTraits{}));
  EXPECT_TRUE(InternalCarLimitation::ForTricksGoal({.tricksCarLimitation = TCarLimitation::CarModel})
                  .IsCarAllowed(CarTraits{.model = CarModel::Finsnap}));
}

}  // namespace
}  // namespace zr
