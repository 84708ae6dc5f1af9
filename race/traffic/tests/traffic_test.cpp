#include "foundation/containers/lists.h"
#include "platform/maths/random.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/events/trap_states.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/race_rules_fixture.h"
#include "race/track/track_places.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/traffic/obstacles/obstacle_car.h"
#include "race/traffic/obstacles/quadro_car_controller.h"
#include "race/traffic/scripted/rush_hour.h"
#include "race/traffic/scripted/taxi_trap.h"
#include "race/traffic/scripted/truck_trap.h"

namespace zr {
namespace {

class Traffic : public RaceRulesTest {
 protected:
  Traffic() { Random::Shared() = Random(1); }

  // A little way ahead of the waiting cars.
  static Ref<SceneObject> Place(std::string_view name) {
    const TrackPlaces::Place place = TrackPlaces::On(name, "2 sweep", 5, 0);
    const Ref<SceneObject> object = Copy(Resources::LoadTemplate(Format("traffic/{0}", name)));
    object->SetPose(place.position, place.rotation);
    return object;
  }
  template <class Vehicle>
  std::vector<Ref<Vehicle>> OnTheRoad() {
    std::vector<Ref<Vehicle>> all = world.FindAll<Vehicle>();
    std::erase_if(all, [](const Ref<Vehicle>& vehicle) { return !vehicle->IsActive(); });
    return all;
  }
  static void Smash(const Component& target) {
    target.Get<DestructibleObstacle>()->Break(*PlayerContext::Car());
  }
};

TEST(TrafficRates, FavourTheBackOfTheField) {
  const std::vector<float> rates = StatistCarSpawner::CalculateNormalizedRate(4, 10);
  for (const auto& [place, rate] : {std::pair{0, 0.0571}, {1, 0.1857}, {2, 0.3143}, {3, 0.4429}})
    EXPECT_NEAR(rates[place], rate, 1e-4);
}

TEST_F(Traffic, AppearsAheadOfTheRacersIsCountedWhenTakenDownAndGoesAfterTheFinish) {
  Definition("race_cup")->withoutStatists = false;
  ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
  RunUntil(StatistCarSpawner::Instance()->startDelay - 0.1f);
  EXPECT_EQ(StatistCarSpawner::GetActiveCarsCount(), 0);
  ASSERT_TRUE(
      FramesUntil([] { return StatistCarSpawner::GetActiveCarsCount() == 2 && PlayerContext::Car(); }, 15));

  const Ref<CarController> victim = StatistCarSpawner::ActiveCars().front();
  const int before = Count(Player(), Stat::StatistTakedown);
  CollisionProcessor::Instance()->DoDamage(PlayerContext::Car()->GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, 1);
  EXPECT_EQ(Count(Player(), Stat::StatistTakedown), before + 1);
  EXPECT_FALSE(Contains(StatistCarSpawner::ActiveCars(), victim));

  ASSERT_TRUE(FramesUntil([] { return Player().isRaceEnded; }, 120));
  EXPECT_TRUE(FramesUntil([] { return StatistCarSpawner::GetActiveCarsCount() == 0; }, 1));
}

TEST_F(Traffic, KeepsItsLaneAndItsSpeedThroughBendsAndForks) {
  StandOnGrid(Goal::RaceCup, [](RaceEvent& race) { race.withoutOpponents = true; });
  Drive();
  Pass(1);
  PlayerContext::Car()->Freeze(false);
  CarSpawnPoint& point = SceneObject::Create("point").Add<CarSpawnPoint>();
  const TrackPlaces::Place place = TrackPlaces::On("traffic", "2 sweep", 20, 0);
  point.Object().SetPose(place.position, place.rotation);
  point.SetTraceState(RoadSegmentRef(place.segmentId), 20, 0.5f);
  CarController& car = CarSpawnManager::SpawnNotPlayabe(CarInfo::GetDataById(schema::CarBaseId::Statist),
                                                        point, RaceType::Statist, 1, 0);
  const auto driver = std::make_shared<StatistDriveProcessor>(*car.Player(), place.segmentId, 20, 0.5f);
  car.Physics().SetStatistDriveProcessor(driver);

  std::set<int> segments;
  float farthest = 0;
  for (Pass(1); segments.size() < 4; Frames(1)) {
    ASSERT_LT(RaceEndController::RaceTime(), 60);
    ASSERT_FALSE(car.IsDestroy());
    segments.insert(car.RoadState().segmentId);
    const Vec3 due = driver->Route().GetPosition(StatistDriveProcessor::CurrentTime());
    farthest = std::max(farthest, Distance(car.Object().Position(), due));
  }
  EXPECT_LT(farthest, 3);
}

TEST_F(Traffic, TheTaxiSignSendsEveryTaxiCreditsItsBreakerAndIsArmedAgain) {
  StandOnGrid(Goal::RaceCup);
  const Ref<TaxiTrigger> sign = Place("taxi_trap")->GetInChildren<TaxiTrigger>(true);
  Texts heard;
  TaxiEvents::onActivateTrap.Add(sign.Get(), [&](Participant&) { heard.push_back("set off"); });
  TaxiEvents::onDamagedByTaxi.Add(sign.Get(), [&](Collidable&, Ref<Collidable> author) {
    heard.push_back(author->IsPlayerCar() ? "hit" : "?");
  });
  TrapStates::onTaxiDeactivate.Add(sign.Get(), [&] { heard.push_back("armed"); });
  Pass(1.2);
  Smash(*sign);
  Pass(sign->TimeLife() + 0.1);
  const auto taxis = OnTheRoad<TaxiCar>();
  ASSERT_EQ(taxis.size(), 5u);
  for (const Participant* victim : {&Player(), &Bot(0)})
    CollisionProcessor::Instance()->DoDamage(taxis[0]->Get<Collidable>(),
                                             *victim->currentCarController->GetCollidable(),
                                             DamageType::Collision, 0.1f);
  Pass(1.2);
  EXPECT_EQ(heard, (Texts{"armed", "set off", "hit", "armed"}));
  EXPECT_TRUE(FramesUntil([&] { return OnTheRoad<TaxiCar>().empty(); }, 20));
}

TEST_F(Traffic, TrucksAndRushHourCarsAreReplacedWhenTheirCurvesEnd) {
  StandOnGrid(Goal::RaceCup);
  Place("truck_route");
  Place("rush_hour");
  size_t mostTrucks = 0, mostCars = 0;
  for (int second = 0; second < 40; ++second) {
    Pass(1);
    mostTrucks = std::max(mostTrucks, OnTheRoad<TruckCar>().size());
    mostCars = std::max(mostCars, OnTheRoad<RushHourTrafficCar>().size());
  }
  EXPECT_EQ(mostTrucks, 2u);
  EXPECT_EQ(mostCars, 6u);
  ASSERT_FALSE(OnTheRoad<TruckCar>().empty());  // the first ones have long been gone
  ASSERT_FALSE(OnTheRoad<RushHourTrafficCar>().empty());
  const TruckCar& truck = *OnTheRoad<TruckCar>().front();
  EXPECT_LT(Angle(truck.Object().Forward(), truck.trailerPivot->Forward()), 25);

  Player().positionOnFinish = 1;
  Frames(2);
  EXPECT_TRUE(OnTheRoad<TruckCar>().empty() && OnTheRoad<RushHourTrafficCar>().empty());
}

TEST_F(Traffic, AQuadroCarLandsBeforeARacerAndRewardsWhoeverSmashesIt) {
  using State = QuadroCarController::State;
  StandOnGrid(Goal::DriftTrial, [](RaceEvent& race) { race.withoutOpponents = true; });
  Place("quadro_cars");
  ASSERT_TRUE(FramesUntil([] { return QuadroCarController::Instances().size() == 2; }, 10));
  const Ref<QuadroCarController> quadro = QuadroCarController::Instances().front();
  quadro->SetupReward(1);
  Pass(2);
  EXPECT_EQ(quadro->BehaviourState(), State::Fly);
  const float height = quadro->Object().Position().y;

  Drive();
  ASSERT_TRUE(FramesUntil([&] { return quadro->BehaviourState() == State::Drive; }, 20));
  EXPECT_LT(quadro->Object().Position().y, height - 2);
  Smash(*quadro);
  Frames(2);
  EXPECT_TRUE(PlayerContext::Car()->GetPowerUpReceiver()->IsActive(PowerUpReward::Shield));
  EXPECT_TRUE(FramesUntil([&] { return !quadro->IsActive() || quadro->BehaviourState() == State::Fly; }, 10));
}

TEST_F(Traffic, AnObstacleCarHoversAheadOfTheRacersAndCarriesNitro) {
  StandOnGrid(Goal::RaceCup);
  Place("obstacle_cars");
  Drive();
  ASSERT_TRUE(FramesUntil([] { return !ObstacleCar::Instances().empty(); }, 30));
  const Ref<ObstacleCar> van = ObstacleCar::Instances().front();
  Pass(0.5);
  EXPECT_NEAR(GroundCorrection(van->Object(), Vec3::Up(), 0.7f), 0, 0.5);

  std::vector<PowerUpReward> rewards;
  PowerUpReceiver::onCollectPowerUp.Add(
      van.Get(), [&](Participant&, const PowerUpData& data) { rewards.push_back(data.reward); });
  Smash(*van);
  EXPECT_EQ(rewards, std::vector{PowerUpReward::Nitro});
  EXPECT_FALSE(Contains(ObstacleCar::Instances(), van));
}

}  // namespace
}  // namespace zr
