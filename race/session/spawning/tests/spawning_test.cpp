/*
 * Checks how cars get into a race: which spawn point is chosen, where a racer comes back after a
 * crash, how pooled cars are reused and which bonuses a new car receives. The SpawnPoints tests
 * place their own points with Add and let Use select one and spawn a car there, so a later pick
 * depends on the earlier ones. The Respawning tests start a whole race, wreck some bots and run
 * frames until their cars are back.
 */
#include "platform/physics/physics.h"
#include "race/car/ai/car_ai.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/tests/car_fixture.h"
#include "race/tests/session_test.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "schema/enumerations/achievements.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using PointType = CarSpawnPoint::Type;

class SpawnPoints : public CarTest {
 protected:
  // Points share x = 2 unless a test asks for more, so most tests tell them apart by z alone.
  static CarSpawnPoint& Add(PointType type, float z, float x = 2) {
    CarSpawnPoint& point = SceneObject::Create("point").Add<CarSpawnPoint>();
    point.spawnType = type;
    point.Object().SetPosition({x, 0, z});
    return point;
  }
  // Spawns a car at the selected point too, so that the next selection meets a point that has been
  // used. The address is returned for comparison with the expected point.
  static CarSpawnPoint* Use(PointType type) {
    CarSpawnPoint& point = CarSpawnManager::SelectSpawnPoint(type);
    point.SpawnCar(*CarInfo::GetDataById(Profile::defaultCarBaseId), false, {});
    return &point;
  }
};

TEST_F(SpawnPoints, OneTimePointsGoInOrderAndThenTheBase) {
  // With no point in the scene there is nothing to fall back on, so even the base can't be
  // selected.
  EXPECT_THROW(CarSpawnManager::SelectSpawnPoint(PointType::Base), std::out_of_range);
  CarSpawnPoint &first = Add(PointType::SpawnOpponentAtOnTime, 10), &base = Add(PointType::Base, 20);
  CarSpawnPoint& second = Add(PointType::SpawnOpponentAtOnTime, 30);
  // The base stands at z 20, between the two one-time points, and still comes third: it is the
  // fallback once both are used up.
  for (CarSpawnPoint* expected : {&first, &second, &base})
    EXPECT_EQ(Use(PointType::SpawnOpponentAtOnTime), expected);
  // Three cars have been spawned, but the one at the base isn't recorded.
  EXPECT_EQ(CarSpawnPoint::UsedStartPoints().size(), 2u);
}

TEST_F(SpawnPoints, ACoolingPitStopIsTakenOnlyWhenAllAre) {
  CarSpawnPoint &near = Add(PointType::PitStopGarage, 10), &far = Add(PointType::PitStopGarage, 500);
  // The test lets no time pass, so both points are still cooling down at the third pick.
  near.cooldownSeconds = far.cooldownSeconds = 10;
  EXPECT_EQ(Use(PointType::PitStopGarage), &near);
  EXPECT_EQ(Use(PointType::PitStopGarage), &far);
  // At z 100 this car is 400 m from the far point and 90 m from the near one. The far point is
  // expected, although both are cooling down.
  CarController::Instances().back()->Object().SetPosition({2, 0, 100});
  EXPECT_EQ(&CarSpawnManager::SelectSpawnPoint(PointType::PitStopGarage), &far);
}

TEST_F(SpawnPoints, ARacerRespawnsAtTheLastActivePointThatItHasPassed) {
  CarSpawnPoint &offRoad = Add(PointType::Respawn, 100, 500),
                &alsoOffRoad = Add(PointType::Respawn, 110, 500);
  CarSpawnPoint &first = Add(PointType::Respawn, 100), &second = Add(PointType::Respawn, 200);
  Add(PointType::Respawn, 300);
  // Has to run before the first query, because it switches off the two points at x = 500, whose z
  // would otherwise fit.
  session.spawner.PrepareSpawnPoints();
  EXPECT_FALSE(offRoad.Object().IsActive() || alsoOffRoad.Object().IsActive());

  Participant racer;
  // At 290 the racer has passed the points at z 100 and 200 but not the one at 300.
  racer.SaveRoadPosition(RoadSegmentRef(1), 290, 0);
  EXPECT_EQ(&CarSpawnManager::GetNearestRespawnPoint(racer), &second);
  SceneObject& trap = SceneObject::Create("trap");
  // The box lies around the second point only. Switching its points off sends the racer back to
  // the first, and switching them on restores the second.
  trap.Add<BoxCollider>().SetBox({2, 0, 200}, {10, 10, 10});
  CarSpawnPointActivator& activator = trap.Add<CarSpawnPointActivator>();
  activator.SetSpawnPointsActive(false);
  EXPECT_EQ(&CarSpawnManager::GetNearestRespawnPoint(racer), &first);
  activator.SetSpawnPointsActive(true);
  EXPECT_EQ(&CarSpawnManager::GetNearestRespawnPoint(racer), &second);

  // With all points ahead of it, the nearest one in a straight line.
  racer.SaveRoadPosition(RoadSegmentRef(1), 50, 0);
  // From z 50 the points are 50, 150 and 250 m away.
  racer.Debug_SaveLastPosition({2, 0, 50});
  EXPECT_EQ(&CarSpawnManager::GetNearestRespawnPoint(racer), &first);
}

TEST_F(SpawnPoints, ThePoolReusesCarsAndEndsWithItsScene) {
  constexpr schema::CarBaseId id = schema::CarBaseId::Whiskdash_V02;
  CarControllerManager::Instance()->SetEnabled(false);  // these cars are on no road
  CarPoolTemp& pool = *CarPoolTemp::Instance();
  pool.PrewarmCar(id);
  CarController &first = pool.GetCar(id), &second = pool.GetCar(id);
  EXPECT_EQ(first.carBaseId, id);
  pool.ReleaseCar(second.Object());
  pool.ReleaseCar(first.Object());
  // The second car was released first and is handed out first.
  EXPECT_EQ(&pool.GetCar(id), &second);

  pool.PrewarmCars(std::vector(10, id));
  // Unloading waits for a while: after Steps(8) all ten cars are still there, and a further
  // Steps(1) is enough for them to go.
  Steps(8);
  pool.UnloadInactiveIfNeeded();
  EXPECT_EQ(pool.GetInactiveCarsCount(), 10);
  Steps(1);
  pool.UnloadInactiveIfNeeded();
  EXPECT_EQ(pool.GetInactiveCarsCount(), 0);

  // Once its object is destroyed, Instance() gives null and makes no new pool until
  // AllowCreatingInstance is called.
  DestroyNow(pool.Object());
  EXPECT_FALSE(CarPoolTemp::Instance());
  CarPoolTemp::AllowCreatingInstance();
  EXPECT_TRUE(CarPoolTemp::Instance());
}

// Answers every model and scene with a single bonus of 5, so a car that receives collection
// bonuses can be told from one that doesn't.
struct FiveMoreKmh : CollectionBonusSource::Absent, Living {
  std::vector<float> GetBonusValues(schema::CarModel, SceneName) const override { return {5}; }
};

TEST_F(SpawnPoints, OnlyThePlayersCarGetsTheCollectionBonuses) {
  FiveMoreKmh collections;
  // The source is on offer for both cars, so the bot's 0 shows that it is passed over, not that
  // there was nothing to give.
  Upward<CollectionBonusSource>::Offer(&collections);
  Add(PointType::Base, 20);
  for (const bool isBot : {false, true}) {
    const CarController& car =
        CarSpawnManager::ReSpawnCar(PointType::Base, session.AddDriver(isBot),
                                    OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1), true);
    EXPECT_EQ(car.PersistentState().bonuses.topSpeed, isBot ? 0 : 5);
  }
}

struct Respawning : SessionTest {
  // It has passed a respawn point before the others.
  static Participant& LeadingBot() {
    // The player's car counts with the largest float as its distance, so the minimum falls on the
    // bot nearest to the finish. At least one bot must have a car, or the player would be
    // returned.
    CarController* leader = *std::ranges::min_element(CarController::Instances(), {}, [](CarController* car) {
      return car->IsPlayer() ? std::numeric_limits<float>::max() : Board().GetDistanceToFinish(*car);
    });
    return *leader->Player();
  }
};

TEST_F(Respawning, ACrashedBotComesBackBehindItsWreckWithDriverAndBalancing) {
  for (const schema::TRaceMode mode : {schema::TRaceMode::League, schema::TRaceMode::Campaign}) {
    RaceEndController::SetMode(mode);
    Start("finish_first");
    RunUntil(0.1f);
    PlayerContext::Car()->Destructible()->ActivateShield(true);  // the bot has to end up behind the player
    RunUntil(4.5f);                                              // it is a wreck when the balancing begins
    Participant& bot = LeadingBot();
    // Read before the car is destroyed, since the bot has no car at all for a while afterwards.
    const float wreckDistance = Board().GetDistanceToFinish(bot.currentCarController);
    bot.currentCarController->DestroyCar();
    // Both conditions are needed: the bot may first still hold its destroyed car and later holds
    // none.
    ASSERT_TRUE(
        FramesUntil([&] { return bot.currentCarController && !bot.currentCarController->IsDestroy(); }, 10));
    CarController& car = *bot.currentCarController;
    EXPECT_GT(Board().GetDistanceToFinish(car), wreckDistance);
    EXPECT_TRUE(CarAIManager::HaveAI(car));
    car.Destructible()->ActivateShield(true);
    Frames(150);
    EXPECT_GT(car.State().parametersMutator.desiredValue, 1) << ToText(mode);  // it has fallen behind
  }
}

TEST_F(Respawning, ThreeBotsThatAreWreckedTogetherDontStandOnEachOther) {
  Start("finish_first");
  RunUntil(4.5f);
  const Participant& leader = LeadingBot();
  const std::vector<ParticipantPtr> bots(Opponents().begin(), Opponents().begin() + 3);
  // These are copies, so they stay as they are when the leader itself is among the wrecked bots.
  const auto [segment, splinePosition, lane] = leader.LastSaved();
  for (const ParticipantPtr& bot : bots) bot->currentCarController->DestroyCar();
  const auto isAway = [](const ParticipantPtr& bot) { return !bot->currentCarController; };
  ASSERT_TRUE(FramesUntil([&] { return std::ranges::all_of(bots, isAway); }, 10));
  // Written only when none of the three has a car, so that all of them come back from the same
  // place on the road.
  for (const ParticipantPtr& bot : bots) bot->SaveRoadPosition(segment, splinePosition, lane);
  float nearest = std::numeric_limits<float>::max();
  // The condition of the wait also records the smallest distance seen between two returned bots,
  // since they needn't come back in the same frame. When it turns true all three have cars, so
  // nearest holds a measured value.
  const auto areBack = [&] {
    for (const ParticipantPtr& bot : bots | std::views::filter(std::not_fn(isAway)))
      for (const ParticipantPtr& other : bots | std::views::filter(std::not_fn(isAway)))
        if (bot != other)
          nearest = std::min(nearest, Distance(bot->currentCarController->Object().Position(),
                                               other->currentCarController->Object().Position()));
    return std::ranges::none_of(bots, isAway);
  };
  ASSERT_TRUE(FramesUntil(areBack, 10));
  EXPECT_GT(nearest, 4);
}

}  // namespace
}  // namespace zr
