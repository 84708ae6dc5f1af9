/*
 * Tests the traffic of a race in running scenes: ambient cars, the taxi trap, trucks, rush-hour
 * cars, quadro cars and obstacle cars. Most tests start a race or stand on its grid, let frames
 * pass until the traffic is there, then act on it through damage, smashing or changed settings and
 * look at what follows. The scripted traffic is copied from templates and put on the road near the
 * grid. Settings are often changed in mid-test to hold an effect back or to bring it on.
 */
#include <set>

#include "foundation/containers/lists.h"
#include "platform/maths/random.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/session/events/trap_states.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/race_rules_fixture.h"
#include "race/tests/show_nothing.h"
#include "race/track/track_places.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/traffic/obstacles/obstacle_car.h"
#include "race/traffic/obstacles/quadro_car_controller.h"
#include "race/traffic/obstacles/quadro_car_spawner.h"
#include "race/traffic/scripted/rush_hour.h"
#include "race/traffic/scripted/taxi_trap.h"
#include "race/traffic/scripted/truck_trap.h"

namespace zr {
namespace {

class Traffic : public RaceRulesTest {
 protected:
  // The fixture is built anew for each test, so each starts from the same seed and its draws from
  // the shared generator don't depend on the tests before it.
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
    // The search also finds vehicles that are hidden, such as those waiting in a pool, so these
    // are dropped.
    std::vector<Ref<Vehicle>> all = world.FindAll<Vehicle>();
    std::erase_if(all, [](const Ref<Vehicle>& vehicle) { return !vehicle->IsActive(); });
    return all;
  }
  static void Smash(const Component& target) {
    // The player's car is passed as the one that breaks the obstacle, so rewards and credit go to
    // the player.
    target.Get<DestructibleObstacle>()->Break(*PlayerContext::Car());
  }
};

TEST(TrafficRates, FavourTheBackOfTheField) {
  // The four shares rise by equal steps of about 0.1286 and add up to 1.
  const std::vector<float> rates = StatistCarSpawner::CalculateNormalizedRate(4, 10);
  for (const auto& [place, rate] : {std::pair{0, 0.0571}, {1, 0.1857}, {2, 0.3143}, {3, 0.4429}})
    EXPECT_NEAR(rates[place], rate, 1e-4);
}

TEST_F(Traffic, AppearsAheadOfTheRacersIsCountedWhenTakenDownAndDrivesOnAfterTheFinish) {
  Definition("race_cup")->withoutStatists = false;
  ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
  // Stops just short of the delay, to show that no car comes early.
  RunUntil(StatistCarSpawner::Instance()->startDelay - 0.1f);
  EXPECT_EQ(StatistCarSpawner::GetActiveCarsCount(), 0);
  ASSERT_TRUE(
      FramesUntil([] { return StatistCarSpawner::GetActiveCarsCount() == 2 && PlayerContext::Car(); }, 15));

  const Ref<CarController> victim = StatistCarSpawner::ActiveCars().front();
  // Only the difference counts, so takedowns from before don't matter.
  const int before = Count(Player(), Stat::StatistTakedown);
  CollisionProcessor::Instance()->DoDamage(PlayerContext::Car()->GetCollidable(), *victim->GetCollidable(),
                                           DamageType::BooostCollision, 1);
  EXPECT_EQ(Count(Player(), Stat::StatistTakedown), before + 1);
  EXPECT_FALSE(Contains(StatistCarSpawner::ActiveCars(), victim));

  // Keeps the cars from being removed for their distance while the racers drive to the finish.
  StatistCarSpawner::Instance()->despawnDistance = 10'000;
  ASSERT_TRUE(FramesUntil([] { return Player().isRaceEnded; }, 120));
  Pass(0.5);
  EXPECT_GT(StatistCarSpawner::GetActiveCarsCount(), 0);
}

TEST_F(Traffic, StaysAroundAPlayerWhoLiesWreckedAlone) {
  const RaceEventPtr race = Definition("race_cup");
  race->withoutStatists = false;
  // Without opponents no other racer is left on the road while the player is wrecked.
  race->withoutOpponents = true;
  ASSERT_NO_FATAL_FAILURE(Start(race));
  StatistCarSpawner::Instance()->despawnDistance = 400;  // none gets away meanwhile
  RunUntil(StatistCarSpawner::Instance()->startDelay);
  ASSERT_TRUE(FramesUntil([] { return StatistCarSpawner::GetActiveCarsCount() == 2; }, 15));
  for (const DamageType cause : {DamageType::Default, DamageType::TrapGator}) {  // the second leaves no wreck
    const std::vector<Ref<CarController>> before = StatistCarSpawner::ActiveCars();
    GameplayDestructible& body = *PlayerContext::Car()->Destructible();
    // A shield could take the blow, and the damage below is just the health that is left.
    body.ActivateShield(false);
    body.DoDamage(body.Hp(), {}, cause);
    // Covers both causes: one leaves a destroyed car, the other no car. The next wait ends when
    // the player has a whole car again.
    ASSERT_TRUE(FramesUntil([] { return !PlayerContext::Car() || PlayerContext::Car()->IsDestroy(); }, 1));
    ASSERT_TRUE(FramesUntil([] { return PlayerContext::Car() && !PlayerContext::Car()->IsDestroy(); }, 5));
    // Compares the very cars and their order, so replacing one by another would fail as well.
    EXPECT_EQ(StatistCarSpawner::ActiveCars(), before) << int(cause);
  }
}

TEST_F(Traffic, KeepsItsLaneAndItsSpeedThroughBendsAndForks) {
  StandOnGrid(Goal::RaceCup, [](RaceEvent& race) { race.withoutOpponents = true; });
  Drive();
  Pass(1);
  PlayerContext::Car()->Freeze(false);
  CarSpawnPoint& point = SceneObject::Create("point").Add<CarSpawnPoint>();
  const TrackPlaces::Place place = TrackPlaces::On("traffic", "2 sweep", 20, 0);
  point.Object().SetPose(place.position, place.rotation);
  // The spawn point and the driver below get the same segment, distance and lane, so the car
  // starts where its route does.
  point.SetTraceState(RoadSegmentRef(place.segmentId), 20, 0.5f);
  CarController& car = CarSpawnManager::SpawnNotPlayabe(CarInfo::GetDataById(schema::CarBaseId::Statist),
                                                        point, RaceType::Statist, 1, 0);
  const auto driver = std::make_shared<StatistDriveProcessor>(*car.Player(), place.segmentId, 20, 0.5f);
  car.Physics().SetStatistDriveProcessor(driver);

  std::set<int> segments;
  float farthest = 0;
  // The set holds each segment once, so the drive ends when the car has been on four different
  // ones.
  for (Pass(1); segments.size() < 4; Frames(1)) {
    ASSERT_LT(RaceEndController::RaceTime(), 60);
    ASSERT_FALSE(car.IsDestroy());
    segments.insert(car.RoadState().segmentId);
    // The driver's route tells where the car should be at this moment; the gap to it grows both
    // when the car lags and when it leaves its lane.
    const Vec3 due = driver->Route().GetPosition(StatistDriveProcessor::CurrentTime());
    farthest = std::max(farthest, Distance(car.Object().Position(), due));
  }
  EXPECT_LT(farthest, 3);
}

// Seven laps of a route with bends, a ramp and a fork.
TEST_F(Traffic, FlowsInItsLanesForTenMinutesAndGivesNearMisses) {
  constexpr float slow = 10;  // metres per second
  const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName("NY_Park_race_cup");
  Tune(*race).opponentsLimit = 1;
  race->stuffing = {};
  Start(race);
  ShowNothing();
  // The race must outlast the finish line to fill the ten minutes.
  world.FindAny<RaceEndCollider>()->Object().SetActive(false);

  int nearMisses = 0;
  NearMissProcessor::onNearMiss.Add(Race::Instance().Get(), [&](CarController& racer) {
    // Adds one at most for each report, and only if an ambient car is within 8 m of the racer, so
    // other near misses don't count.
    nearMisses += std::ranges::any_of(StatistCarSpawner::ActiveCars(), [&](const Ref<CarController>& car) {
      return Distance(car->Object().Position(), racer.Object().Position()) < 8;
    });
  });
  struct Journey {
    double start = Time::Now(), lastMoving = start;
    const RoadSegment* segment = nullptr;  // on which it was last well clear of a crossroad
    float lane = 0;                        // there
  };
  std::map<std::string, Journey> journeys;  // by driver
  int crossings = 0, mostCars = 0;
  float widestSwerve = 0;  // share of the road's width
  double longestJam = 0, lastSpawn = 0;
  for (; RaceEndController::RaceTime() < 600; Frames(5)) {
    ASSERT_FALSE(Player().isRaceEnded);
    int cars = 0;
    for (CarController* car : CarController::Instances()) {
      if (!car->IsStatist() || car->IsDestroy()) continue;
      ++cars;
      // The first sight of a driver creates the entry and so fixes its start. Entries stay when
      // the car is gone, which keeps the time of the latest arrival.
      Journey& journey = journeys[car->Player()->id];
      lastSpawn = std::max(lastSpawn, journey.start);
      if (car->CurrentSpeedMs() > slow) journey.lastMoving = Time::Now();
      // Measures the time since the car was last faster than 10 m/s, so a car that stands still
      // raises it with each look.
      longestJam = std::max(longestJam, Time::Now() - journey.lastMoving);

      const RoadPosition& road = car->RoadState();
      // New cars get a second to settle, and the 20 m next to either end of a segment are left
      // out. The journey keeps its last segment and lane meanwhile, so the comparison spans the
      // crossroad.
      if (Time::Now() < journey.start + 1 || road.splineParameter < 20 ||
          RoadPositionStatic::GetDistanceToSegmentEnd(road) < 20)
        continue;
      const RoadSegment* segment = RoadPositionStatic::GetSegment(road);
      // Where roads part or meet, their lanes don't match.
      if (journey.segment && journey.segment != segment &&
          journey.segment->RightEdge().crossRoad->Edges().size() == 2) {
        ++crossings;
        // A car that leaves one segment at 0.3 of the width and is next seen at 0.42 has swerved
        // by 0.12.
        widestSwerve = std::max(widestSwerve, std::fabs(road.LanePosition() - journey.lane));
      }
      journey.segment = segment;
      journey.lane = road.LanePosition();
    }
    mostCars = std::max(mostCars, cars);
  }
  // Equality proves two things: the wanted number was reached, and it was not exceeded at any
  // look.
  EXPECT_EQ(mostCars, StatistCarSpawner::Instance()->settings.countDesired);
  EXPECT_LT(longestJam, 10);  // Now and then a car is slow for up to five seconds.
  // New cars must still arrive in the last half minute, or the flow has dried up.
  EXPECT_GT(lastSpawn, Time::Now() - 30);
  // Without enough crossings the limit on swerving below would prove little.
  EXPECT_GT(crossings, 30);
  EXPECT_LT(widestSwerve, 0.2f);  // A car that gives way goes up to a tenth aside.
  EXPECT_GT(nearMisses, 0);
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
  // Long enough for the first arming; until then, breaking the sign would start nothing.
  Pass(1.2);
  Smash(*sign);
  // The last taxi is due exactly at TimeLife, and the rest gives it time to appear.
  Pass(sign->TimeLife() + 0.1);
  const auto taxis = OnTheRoad<TaxiCar>();
  ASSERT_EQ(taxis.size(), 5u);
  // The same taxi hits the player, who set it off, and then a bot. Only the second hit is
  // credited, so a single "hit" is expected.
  for (const Participant* victim : {&Player(), &Bot(0)})
    CollisionProcessor::Instance()->DoDamage(taxis[0]->Get<Collidable>(),
                                             *victim->currentCarController->GetCollidable(),
                                             DamageType::Collision, 0.1f);
  // By now the event is over, and this wait lets the trap arm a trigger again.
  Pass(1.2);
  EXPECT_EQ(heard, (Texts{"armed", "set off", "hit", "armed"}));
  // Taxis still under way are driven on after the event, and each must leave the road in the end.
  EXPECT_TRUE(FramesUntil([&] { return OnTheRoad<TaxiCar>().empty(); }, 20));
}

TEST_F(Traffic, TrucksAndRushHourCarsAreReplacedWhenTheirCurvesEnd) {
  StandOnGrid(Goal::RaceCup);
  // After the fly-around the next camera cuts the countdown short, and the player's finish would clear the road.
  const auto passOnGrid = [&](int seconds) {
    // Goes in steps of a second, so that the countdown is set back again before it can run on for
    // long.
    for (; seconds > 0; --seconds) {
      Flow().RaceTimeMutator().SetTimeLeft(-1000);
      Pass(1);
    }
  };
  GameplayTruck& route = *Place("truck_route")->Get<GameplayTruck>();
  Place("rush_hour");
  passOnGrid(10);
  EXPECT_TRUE(OnTheRoad<TruckCar>().empty());  // the player would see it appear
  // With a distance of 0 the player no longer counts as near, and the route may release its
  // trucks.
  route.sightDistance = 0;
  size_t mostTrucks = 0, mostCars = 0;
  for (int second = 0; second < 30; ++second) {
    passOnGrid(1);
    // Looks once a second and keeps the highest count, since cars come and go in between.
    mostTrucks = std::max(mostTrucks, OnTheRoad<TruckCar>().size());
    mostCars = std::max(mostCars, OnTheRoad<RushHourTrafficCar>().size());
  }
  EXPECT_EQ(mostTrucks, 2u);
  EXPECT_EQ(mostCars, 6u);
  // The first ones have long been gone.
  ASSERT_TRUE(FramesUntil(
      [&] { return !OnTheRoad<TruckCar>().empty() && !OnTheRoad<RushHourTrafficCar>().empty(); }, 5));
  const TruckCar& truck = *OnTheRoad<TruckCar>().front();
  // Tractor and trailer may bend at the hitch, but must not fold up.
  EXPECT_LT(Angle(truck.Object().Forward(), truck.trailerPivot->Forward()), 25);

  // Each truck took over the distance of 0 when it was released, so none waits for a human to
  // leave before it clears the road.
  Player().positionOnFinish = 1;
  Frames(2);
  EXPECT_TRUE(OnTheRoad<TruckCar>().empty() && OnTheRoad<RushHourTrafficCar>().empty());
}

TEST_F(Traffic, ASmashedRushHourCarLeavesItsCurveAndComesBackWhole) {
  StandOnGrid(Goal::RaceCup);
  // Set before any frame passes, so that the spawner can't release a second car first.
  Place("rush_hour")->Get<RushHourTrafficSpawner>()->desiredNumberOfCars = 1;
  ASSERT_TRUE(FramesUntil([&] { return !OnTheRoad<RushHourTrafficCar>().empty(); }, 3));
  const Ref<RushHourTrafficCar> car = OnTheRoad<RushHourTrafficCar>().front();
  Smash(*car);
  ASSERT_FALSE(car->Get<DestructibleObstacle>()->IsAlive());
  // The reference still points to the same object, so this holds only once that car itself has
  // come back from the pool and is whole.
  EXPECT_TRUE(
      FramesUntil([&] { return car->IsActive() && car->Get<DestructibleObstacle>()->IsAlive(); }, 20));
}

TEST_F(Traffic, AQuadroCarLandsBeforeARacerAndRewardsWhoeverSmashesIt) {
  using State = QuadroCarController::State;
  StandOnGrid(Goal::DriftTrial, [](RaceEvent& race) { race.withoutOpponents = true; });
  Place("quadro_cars");
  Frames(1);
  // Holds both cars in the air, so that the test can choose when the landing starts.
  QuadroCarSpawner::Instance()->landingDistance = 70;  // The grid is farther away.
  ASSERT_TRUE(FramesUntil([] { return QuadroCarController::Instances().size() == 2; }, 10));
  const Ref<QuadroCarController> quadro = QuadroCarController::Instances().front();
  // Lowered before the other car goes, so that no new one takes its place.
  QuadroCarSpawner::Instance()->countDesired = 1;
  QuadroCarController::Instances().back()->Deactivate();  // If it landed first, the other one would fly on.
  quadro->SetupReward(1);
  Pass(2);
  EXPECT_EQ(quadro->BehaviourState(), State::Fly);
  const float height = quadro->Object().Position().y;

  QuadroCarSpawner::Instance()->landingDistance = 200;  // as if the grid were near
  ASSERT_TRUE(FramesUntil([&] { return quadro->BehaviourState() == State::Drive; }, 20));
  // The change of state alone isn't enough; the car must really have come down.
  EXPECT_LT(quadro->Object().Position().y, height - 2);
  RoadPosition middle;
  // Finds the car's place along the road, then takes the point at half the road's width there as
  // the middle to measure from.
  RoadPositionStatic::AttachToRoad(middle, quadro->Object().Position(), quadro->Object().Forward(), false,
                                   0.5f);
  EXPECT_LT(Distance(quadro->Object().Position(), RoadPositionStatic::SampleState(middle).position),
            5);  // not at a wall
  Smash(*quadro);
  Frames(2);
  EXPECT_TRUE(PlayerContext::Car()->GetPowerUpReceiver()->IsActive(PowerUpReward::Shield));
  // Once smashed, the car may either be gone or be flying again as a new one.
  EXPECT_TRUE(FramesUntil([&] { return !quadro->IsActive() || quadro->BehaviourState() == State::Fly; }, 10));
}

TEST_F(Traffic, AnObstacleCarHoversAheadOfTheRacersAndCarriesNitro) {
  StandOnGrid(Goal::RaceCup);
  Place("obstacle_cars");
  Drive();
  // The vans appear only while the race is under way, so the wait has to allow for some driving.
  ASSERT_TRUE(FramesUntil([] { return !ObstacleCar::Instances().empty(); }, 30));
  const Ref<ObstacleCar> van = ObstacleCar::Instances().front();
  Pass(0.5);
  // The correction is what the van would need to reach its height above the ground, so it must be
  // close to 0.
  EXPECT_NEAR(GroundCorrection(van->Object(), Vec3::Up(), 0.7f), 0, 0.5);

  std::vector<PowerUpReward> rewards;
  // Added before the smash, so that the reward it brings is heard.
  PowerUpReceiver::onCollectPowerUp.Add(
      van.Get(), [&](Participant&, const PowerUpData& data) { rewards.push_back(data.reward); });
  Smash(*van);
  // Comparing the whole list also rules out a second reward.
  EXPECT_EQ(rewards, std::vector{PowerUpReward::Nitro});
  EXPECT_FALSE(Contains(ObstacleCar::Instances(), van));

  // The search for the next race removes this one while its scene still runs.
  DestroyNow(Ref<Component>(Race::Instance()));
  // Frames go on without a race: the vans' code has to cope with that, and no van may be left or
  // appear.
  Pass(20);
  EXPECT_TRUE(ObstacleCar::Instances().empty());
}

}  // namespace
}  // namespace zr
