/*
 * Drives a car along a track, pushes it sideways for a while and prints how it fares against the
 * walls. It runs each of four starting moments with each of three strafe values, twelve races in
 * all, and prints one line per race for a person to read; it asserts nothing.
 */
#include <gtest/gtest.h>
#include <cstdlib>
#include "race/gameplay/collisions/collision_processor.h"
#include "race/tests/race_fixture.h"
namespace zr {
TEST(Probe, Walls) {
  for (int start : {60, 190, 420, 1150})
  for (int steer : {-100, -50, 100}) {
  // A new race for each combination, so that damage and position do not carry over.
  TrackRace race;
  for (const char* name : {"race/gameplay/collisions", "race/gameplay/collision_effects"})
    Copy(Resources::LoadTemplate(name))->Get<IInitializable>()->Init();
  CarController& car = race.AddCar(false);
  std::printf("P %d %d:", start, steer);
  for (int tick = 0; tick < start + 200 && car.Destructible()->IsAlive(); ++tick) {
    race.Steer(car);
    // Must follow Steer and precede Frame, so that this strafe is the one the step sees. For start
    // 60 it holds from tick 61 to 189, which leaves 70 ticks to watch the car recover.
    if (tick > start && tick < start + 130) car.ClientInput().strafeValue = static_cast<int8_t>(steer);
    race.world.Frame(Time::Step());
    // Forward speed / whole speed in km/h (20 m/s prints as 72), then the angle to the road, then
    // W while touching a wall.
    if (tick > start && tick % 15 == 0) std::printf(" %.0f/%.0f@%.0f%s", car.State().physics.forwardSpeed * 3.6f, Length(car.State().physics.rigidbodyInput.velocity) * 3.6f, SignedAngle(car.GetRoadSample().forward, car.Object().Forward(), Vec3::Up()), CollisionProcessor::Instance()->IsCollidingWithWall(*car.GetCollidable()) ? "W" : "");
  }
  std::printf(car.Destructible()->IsAlive() ? "\n" : " DEAD\n");
  }
}
}
