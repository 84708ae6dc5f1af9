/*
 * Runs whole races without a human and fails when a car leaves the road, passes through a wall,
 * gets stuck or drives backwards. The random generator is seeded from the test parameter before
 * each start, so every parameter stands for its own race. The race loops advance one frame at a
 * time and inspect the player and all opponents after each. A last test wrecks two cars on purpose
 * and measures how high they fly.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/wall.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/tests/session_test.h"
#include "race/track/road.h"

namespace zr {
namespace {

// Whole races of eight cars that the AI drives, one for each seed. BOT_RACES=20 runs that many.
class BotRaces : public SessionTest, public testing::WithParamInterface<int> {
 protected:
  static constexpr float longestHalt = 5;  // seconds

  struct Trace {
    Ref<CarController> car;
    Vec3 position, haltPosition;
    float haltedAt = 0;
  };

  void Watch(Participant& racer) {
    const Ref<CarController> car = racer.currentCarController;
    Trace& trace = _traces[&racer];
    if (!car || !car->Destructible()->IsAlive() || racer.isRaceEnded) {
      // Forgetting the car makes the next one start a fresh trace. Otherwise the way from the
      // wreck to the new place would be tested for walls.
      trace.car = {};
      return;
    }
    const float now = RaceEndController::RaceTime();
    const Vec3 position = car->Object().Position() + Vec3::Up() * 0.3f;
    if (trace.car != car) {
      trace = {car, position, position, now};
      // With unit vectors, 0.9 allows about 26 degrees between the car and the road.
      EXPECT_GT(Dot(car->Object().Forward(), car->GetRoadSample().forward), 0.9f) << "spawned askew";
    }
    const std::string place = Format("{0}, {1}, {2} at {3} s", position.x, position.y, position.z, now);

    const PhysicsWorld& physics = PhysicsWorld::Main();
    RayHit hit;
    const Vec3 way = position - trace.position;
    // The ray starts 1 m above the point and is 30 m long, so a car in a jump still has its road
    // up to 29 m below.
    ASSERT_TRUE(physics.RayCast({position + Vec3::Up(), -Vec3::Up()}, 30, Road::LayerMask(), hit))
        << "no road under " << place;
    // Looks along the way since the last frame, which finds even a thin wall that was crossed
    // between two frames. A car that has not moved gives no direction to normalise, hence the test
    // of the length.
    ASSERT_FALSE(Length(way) > 0 &&
                 physics.RayCast({trace.position, Normalized(way)}, Length(way), Wall::LayerMask(), hit))
        << "through a wall to " << place;
    trace.position = position;
    // Only a distance of more than 10 m from the halting place restarts the clock. A car that
    // keeps circling within that radius counts as stuck after 5 s, although it moves.
    if (Distance(position, trace.haltPosition) > 10) trace = {car, position, position, now};
    ASSERT_LT(now - trace.haltedAt, longestHalt) << "stuck at " << place;
  }

 private:
  std::map<const Participant*, Trace> _traces;
};

TEST_P(BotRaces, EndWithEveryCarOnTheRoadAndMoving) {
  const char* const races[] = {"race_cup", "takedown_cup_MP", "race_cup_MP", "score_cup_MP"};
  Random::Shared() = Random(static_cast<uint32_t>(GetParam() + 1));
  // The modes take turns: parameters 0 to 3 run one each and 4 begins again, so the two races run
  // by default cover only the first two. The macro is needed because a failed ASSERT in a helper
  // leaves only the helper, and the test would go on.
  ASSERT_NO_FATAL_FAILURE(Start(races[GetParam() % 4]));
  RunUntil(0.1f);
  ASSERT_EQ(Opponents().size(), 7u);
  int wrecks = 0, takedowns = 0;
  Living listener;
  RaceEventsMediator::Instance()->onDestructed.Add(&listener, [&](Collidable&, Ref<Collidable> attacker) {
    ++wrecks;
    // Adds 1 only if the attacker has a car controller, so a wreck at a wall counts as a wreck but
    // not as a takedown.
    takedowns += attacker && attacker->GetCarController();
  });
  while (RaceEndController::IsRaceActive()) {
    // Bounds the loop, which a race that never finishes would keep running.
    ASSERT_LT(RaceEndController::RaceTime(), 180);
    Frames(1);
    ASSERT_NO_FATAL_FAILURE(Watch(Player()));
    for (const ParticipantPtr& racer : Opponents()) ASSERT_NO_FATAL_FAILURE(Watch(*racer));
  }
  std::printf("%.1f s, %d wrecks, %d of them by cars\n", RaceEndController::RaceTime(), wrecks, takedowns);
}

int RaceCount() {
  const char* count = std::getenv("BOT_RACES");
  // Text that is no number becomes 0 in atoi, which leaves the ranges below empty.
  return count ? std::atoi(count) : 2;
}
INSTANTIATE_TEST_SUITE_P(, BotRaces, testing::Range(0, RaceCount()));

// A creature may wreck a car in the middle of a drift, which the next car must not go on with.
class CreatureRaces : public SessionTest, public testing::WithParamInterface<int> {
 protected:
  static void ExpectForwards(const Participant& racer) {
    const Ref<CarController> car = racer.currentCarController;
    if (!car || !car->Destructible()->IsAlive() || car->IsPause() || !car->Physics().IsEnabled()) return;
    const CarState::Physics& physics = car->State().physics;
    // A frozen car or one without a valid place on the road has no direction worth comparing.
    if (physics.isMovementFreezed || !RoadPositionStatic::IsValid(physics.roadPosition)) return;
    ASSERT_GT(Dot(physics.rigidbodyInput.velocity, car->GetRoadSample().forward),
              -5)  // faster than off a wall
        << racer.name << " drives backwards at " << RaceEndController::RaceTime() << " s";
  }
};

TEST_P(CreatureRaces, NobodyDrivesBackwards) {
  // Gives the seeds 1, 5, 9 and so on, while even and odd parameters alternate between the two
  // tracks.
  Random::Shared() = Random(static_cast<uint32_t>(GetParam() * 4 + 1));
  ASSERT_NO_FATAL_FAILURE(StartTrial(GetParam() % 2 == 0 ? "race_5_1" : "race_1_6"));
  while (RaceEndController::IsRaceActive()) {
    ASSERT_LT(RaceEndController::RaceTime(), 180);
    Frames(1);
    ASSERT_NO_FATAL_FAILURE(ExpectForwards(Player()));
    for (const ParticipantPtr& racer : Opponents()) ASSERT_NO_FATAL_FAILURE(ExpectForwards(*racer));
  }
}
INSTANTIATE_TEST_SUITE_P(, CreatureRaces, testing::Range(0, RaceCount()));

using Wrecks = SessionTest;

TEST_F(Wrecks, LeaveTheRoadButStayLow) {
  Random::Shared() = Random(1);
  ASSERT_NO_FATAL_FAILURE(Start("race_cup"));
  RunUntil(1.5f);
  // The last four of the grid stand in the files of the first four.
  std::vector<CarController*> cars = CarController::Instances();
  // Sorts by z with the foremost car first, so cars[4] leads the rear four and stands behind
  // cars[0].
  std::ranges::sort(cars, std::greater(),
                    [](const CarController* car) { return car->Object().Position().z; });
  const std::array<Ref<CarController>, 2> wrecks{cars[0], cars[1]};
  // The first wreck is blamed on the car behind it and the second on a wall, so both kinds of
  // attacker are measured.
  const std::array attackers{cars[4]->GetCollidable(), world.FindAll<Wall>().front()->Get<Collidable>()};
  for (size_t i = 0; i < wrecks.size(); ++i)
    CollisionProcessor::Instance()->Kill(attackers[i], *wrecks[i]->GetCollidable(), {}, {},
                                         CarHitDirection::None, DamageType::Collision);
  std::array<float, 2> highest{};  // metres: the grid is level with the origin
  // Follows both wrecks for 1.5 s and keeps the greatest height of each, as they may be down again
  // by the end.
  for (const double end = Time::Now() + 1.5; Time::Now() < end; Frames(1))
    for (size_t i = 0; i < wrecks.size(); ++i)
      highest[i] = std::fmax(highest[i], wrecks[i]->Object().Position().y);
  for (const float height : highest) {
    EXPECT_GT(height, 1.2f);
    EXPECT_LT(height, 6);
  }
}

}  // namespace
}  // namespace zr
