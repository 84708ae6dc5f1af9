#include <gtest/gtest.h>

#include "platform/scene/world.h"
#include "race/car/physics/chassis_settings.h"
#include "race/car/rating/car_stats.h"
#include "race/car/rating/car_tables.h"
#include "race/car/rating/car_tuning.h"
#include "race/car/rating/rating_influence.h"
#include "race/session/definitions/race_event.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/modes/campaign_races.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "race/upward/modes/weekly_challenge_races.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using schema::CarClass;
using schema::CarModel;

// Offers itself as the campaign, so in campaign mode RatingInfluence gets its recommendation from
// the member below, which a test can change between calculations.
class RatingTest : public testing::Test, public Living, public CampaignRaces::Absent {
 protected:
  RatingTest() {
    config.Init();
    profile.Init();
    RaceEndController::SetMode(schema::TRaceMode::Campaign);
    Upward<CampaignRaces>::Offer(this);
  }
  std::optional<int> RecommendedRank() const override { return recommended; }

  void Configure(schema::Prefabs prefabs) {
    config.SetClientConfig(
        {.prefabs = std::make_shared<schema::Prefabs>(std::move(prefabs)), .lastPersisted = 1});
  }

  // Members are initialised in the order of declaration, so the world exists before the two scene
  // objects are created.
  World world;
  RemotePrefabsManager& config = SceneObject::Create("config").Add<RemotePrefabsManager>();
  Profile& profile = SceneObject::Create("profile").Add<Profile>();
  // Starts as a recommendation of rank 0, which differs from the empty value that means no
  // recommendation.
  std::optional<int> recommended = 0;
};

// Gives every model the same gain, so its share in a difference is easy to tell.
struct TenRanksMore : CollectionBonusSource::Absent, Living {
  int GetOverallBonusCarRankGain(CarModel) const override { return 10; }
};

// Recommends 75, which a car of rank 100 exceeds by 25, enough to reach a configured step.
struct CupForSmallCars : WeeklyChallengeRaces::Absent, Living {
  std::optional<int> RecommendedRank() const override { return 75; }
};

// Elements of an initializer_list are const and cannot be moved out, so each record is copied into
// its own shared object.
template <class T>
std::vector<std::shared_ptr<T>> Shared(std::initializer_list<T> records) {
  std::vector<std::shared_ptr<T>> shared;
  for (const T& record : records) shared.push_back(std::make_shared<T>(record));
  return shared;
}

TEST_F(RatingTest, RatesByModelStarsAndLevel) {
  const CarModel model = OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1)->ModelId();
  // Without configured ranks the rating is -1.
  EXPECT_EQ(RatingManager::GetRating(model, 1, 1), -1);
  schema::Prefabs prefabs;
  prefabs.carRanks = Shared<schema::TCarRank>({{.carModel = model, .levels = {10.0, 20.9}}});
  prefabs.carStarRanks = Shared<schema::TCarStarRank>(
      {{.carModel = model, .numStars = CarInfo::GetBaseStars(model), .levels = {50.0}},
       {.carModel = model, .numStars = 6, .levels = {60.0, 61.0}}});
  prefabs.carRanksBonus = Shared<schema::TCarRankBonus>(
      {{.carClass = CarClass::Sport, .truck = -30.0, .muscle = -10.0, .racing = 5.0},
       {.carClass = CarClass::Truck, .racing = 10.0}});
  Configure(prefabs);
  // Levels outside the list take its nearest end, so 0 gives 10 and 9 gives 20, and fractions are
  // cut, as 20.9 shows. Six stars have a row of their own and give 61 at level 2. Stars of 0 stand
  // for the model's base stars and give 50, while 8 and 5 stars have no row and fall back to the
  // model's ranks.
  for (auto [level, stars, rating] :
       {std::tuple{0, 8, 10}, {2, 8, 20}, {9, 8, 20}, {2, 6, 61}, {1, 0, 50}, {2, 5, 20}})
    EXPECT_EQ(RatingManager::GetRating(model, level, stars), rating) << level << ", " << stars;
  // Only the row of the sport class may answer: its racing bonus is 5, not the 10 of the truck
  // row. The normalised form turns -30, -10 and 5 into -2, -1 and 1, and a class without a bonus
  // gives 0 in both.
  for (auto [needed, bonus, steps] : {std::tuple{CarClass::Truck, -30, -2},
                                      {CarClass::Muscle, -10, -1},
                                      {CarClass::Racing, 5, 1},
                                      {CarClass::Gremlet, 0, 0}}) {
    EXPECT_EQ(RatingManager::GetBonusRating(CarClass::Sport, needed), bonus);
    EXPECT_EQ(RatingManager::GetNormilizeBonusRating(CarClass::Sport, needed), steps);
  }
}

TEST_F(RatingTest, ADifferenceToTheRecommendedRankChangesTheRace) {
  const auto car = OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1);
  profile.Fleets().CurrentFleet().InitFromCars({car});
  schema::Prefabs prefabs;
  prefabs.carRanks = Shared<schema::TCarRank>({{.carModel = car->ModelId(), .levels = {100.0}}});
  // The steps are out of order on purpose of the check: the result must depend on their size and
  // not on their position. Each step also serves as its bot level increase, which shows afterwards
  // which one was chosen.
  for (int step : {10, -10, 30, -30, 20, -20})
    prefabs.ratingDeltaInfluenceSettings.Edit().push_back(std::make_shared<schema::DeltaRatingInfluence>(
        schema::DeltaRatingInfluence{.deltaRating = step,
                                     .engineAccel = 1.1,
                                     .nitroPower = 1.2,
                                     .maxSpeed = 2.0,
                                     .botsLevelIncrease = step}));
  Configure(prefabs);
  // A difference of -25 passes -10 and -20 but not -30, so -20 applies. Exactly -10 already counts
  // as reached, 40 stays at the last step of 30, and 5 in either direction reaches nothing.
  for (auto [difference, step] :
       {std::pair{-25, -20}, {-35, -30}, {-10, -10}, {-5, 0}, {25, 20}, {40, 30}, {5, 0}}) {
    // The car's rank is 100, so a difference of -25 needs a recommendation of 125.
    recommended = 100 - difference;
    RatingInfluence::Calculate();
    EXPECT_EQ(RatingInfluence::Current().botsLevelIncrease, step) << difference;
    EXPECT_EQ(RatingInfluence::Current().isActive, step != 0);
    // The configured 2.0 is cut to 1.3, and without a step the factor stays neutral.
    EXPECT_EQ(RatingInfluence::Current().maxSpeed, step ? 1.3f : 1);
  }
  // An empty recommendation must leave the influence off, unlike a rank of 0, which would be 100
  // below the car.
  recommended = {};
  RatingInfluence::Calculate();
  EXPECT_FALSE(RatingInfluence::Current().isActive);

  CupForSmallCars cup;
  Upward<WeeklyChallengeRaces>::Offer(&cup);
  RaceEndController::SetMode(schema::TRaceMode::Event);
  const auto race = std::make_shared<RaceEvent>();
  RaceEndController::SetTargetEvent(race);
  // The same event is calculated twice. First the cup's 75 applies and the difference of 25
  // reaches the step of 20; then bots matched to the player suppress the recommendation and
  // nothing is active.
  for (const bool hasEqualOpponents : {false, true}) {
    race->opponentBotSettings.matchByPlayer = hasEqualOpponents;
    RatingInfluence::Calculate();
    EXPECT_EQ(RatingInfluence::Current().isActive, !hasEqualOpponents);
  }

  // Offered only now, so the cases above see the car's own rank alone. Here 100 plus the gain of
  // 10 against 100 leaves 10.
  TenRanksMore collections;
  Upward<CollectionBonusSource>::Offer(&collections);
  EXPECT_EQ(RatingInfluence::CalculateDeltaRating(100), 10);
}

TEST_F(RatingTest, MeasuredTablesAnswerBothWays) {
  RatingManagerData data;
  data.upgradeDataList = {{CarModel{1}, {10, 20, 30}, {}, {}}};
  // Levels count from 1, so level 3 is the last of the three ratings, and 0 and 4 lie outside and
  // give -1.
  for (auto [level, rating] : {std::pair{0, -1}, {1, 10}, {3, 30}, {4, -1}})
    EXPECT_EQ(data.GetRatingByLevel(CarModel{1}, level), rating);
  // The other way round, 11 has passed the 10 of level 1 but not the 20 of level 2. A rating below
  // the first gives level 0, and one above the last gives -1.
  for (auto [rating, level] : {std::pair{5, 0}, {11, 1}, {31, -1}})
    EXPECT_EQ(data.GetLevelByRating(CarModel{1}, rating), level);
  EXPECT_EQ(data.GetRatingByLevel(CarModel{2}, 1), -1);
}

// Nothing in the game asks for these, so only this test holds their formats.
TEST_F(OwnContentTest, TablesOfCarsAndRacesAreReadFromTheirFiles) {
  // The outer key names the asset type and the inner ones are the keys from its Describe function.
  // The list sits two levels deep because CarsAsset holds a CarModels record whose own field has
  // the same name.
  Write("cars.json", R"({"CarsAsset": {"carModels": {"carModels": ["Gillrider", "Borewing"]}}})");
  Write("stories.json",
        R"({"CarDescriptions": {"descriptions": [{"carModel": "Gillrider", "history": "Old."}]}})");
  Write("races.json", R"({"RacesSet": {"races": ["first", "second"]}})");
  Write("soft.json", R"({"LateralTiltSettings": {"settings": {"stiffness": 2}}})");
  Write("stiff.json", R"({"LateralTiltSettings": {"settings": {"stiffness": 6}}})");
  // The tilt settings are referred to by the names of the two files written above.
  Write("weight.json", R"({"WeightTransferSettings":
    {"lateralTiltFirst": "soft", "lateralTiltSecond": "stiff", "lateralTiltTransition": 0.25}})");
  Write("steering.json", R"({"SteeringSettings": {"wheelsRoadFactor": 12}})");
  Write("bounds.json", R"({"RoadBoundingSettings": {"roll": {"max": 40}}})");
  // The value differs from the default of 15, so the check fails if the field is not read.
  EXPECT_EQ(Resources::Load<SteeringSettings>("steering")->wheelsRoadFactor, 12);
  EXPECT_EQ(Resources::Load<RoadBoundingSettings>("bounds")->roll.max, 40);
  EXPECT_EQ(Resources::Load<CarsAsset>("cars")->carModels.carModels[1], CarModel::Borewing);
  EXPECT_EQ(Resources::Load<CarDescriptions>("stories")->descriptions.at(0).history, "Old.");
  EXPECT_EQ((*Resources::Load<RacesSet>("races"))[1], "second");
  // A transition of 0.25 lies a quarter of the way from 2 to 6, which gives 3.
  EXPECT_EQ(Resources::Load<WeightTransferSettings>("weight")->GetLateralInertiaSettings().stiffness, 3);
}

}  // namespace
}  // namespace zr
