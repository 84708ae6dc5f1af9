/*
 * Drives one car around the track by a fixed timetable and checks that the lap contains what a lap
 * should. Drive sets the input for a tick, the world runs a frame, and the loop counts the
 * beginnings of drifts, jumps and nitro.
 */
#include <gtest/gtest.h>

#include "race/tests/race_fixture.h"

namespace zr {
namespace {

// A lap as a good driver does it: nitro on the straights, a drift in the long bend, the ramp.
void Drive(const TrackRace& race, CarController& car, int tick) {
  race.Steer(car);
  // Nitro comes at ticks 150, 550, 950 and so on.
  if (tick % 400 == 150) car.BoostManager().Apply(1);
  bool isBend = std::fabs(car.State().physics.filters.steeringExperimental.current) > 2.5f;
  // In a bend the swipe is held from tick 201 to 299 of every thousand, and tick 300 lets go.
  car.ClientInput().onSwipeDown = isBend && tick % 1000 > 200 && tick % 1000 < 300;
  car.ClientInput().onRelease = tick % 1000 == 300;
}

TEST(Lap, HasBendsADriftNitroAJumpAndALanding) {
  TrackRace race;
  CarController& car = race.AddCar(false);
  int drifts = 0, jumps = 0, nitros = 0, ticks = 0;
  bool wasDrifting = false, wasInTheAir = false, hadNitro = false, isHalfway = false, isDone = false;
  // The limit of 4500 ticks makes a car that gets stuck fail the test instead of running forever.
  while (!isDone && ticks < 50 * 90) {
    Drive(race, car, ticks++);
    race.world.Frame(Time::Step());
    drifts += car.IsDrifting() && !std::exchange(wasDrifting, car.IsDrifting());
    jumps += car.IsInTheAir() && !std::exchange(wasInTheAir, car.IsInTheAir());
    bool hasNitro = car.NetworkProcessor().Boost_HaveAcceleration();
    nitros += hasNitro && !std::exchange(hadNitro, hasNitro);
    wasDrifting = car.IsDrifting(), wasInTheAir = car.IsInTheAir(), hadNitro = hasNitro;
    ASSERT_TRUE(car.Destructible()->IsAlive()) << "after " << ticks << " ticks";
    // Without the halfway mark, the first stretch of segment 1 would already pass for a finished
    // lap.
    isHalfway |= car.RoadState().segmentId == 4 || car.RoadState().segmentId == 5;
    isDone = isHalfway && car.RoadState().segmentId == 1 && car.RoadState().splineParameter > 100;
  }
  EXPECT_TRUE(isDone);
  EXPECT_GE(drifts, 1);
  EXPECT_GE(jumps, 1);
  EXPECT_GE(nitros, 2);
  RecordProperty("seconds", static_cast<int>(ticks * Time::defaultStep));
}

}  // namespace
}  // namespace zr
