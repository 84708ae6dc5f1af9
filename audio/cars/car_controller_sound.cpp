/*
 * Gathers what an engine sound needs to know about a car into one CarSoundValues per read. The
 * live source asks the car and its launch, boost, physics and network parts afresh at each call
 * and keeps no copy. The fake source takes nothing from a car: it hands out its stored values and
 * sets the speed from a curve over real time.
 */
#include "audio/cars/car_controller_sound.h"

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/participants/participant.h"

namespace zr {

// A single wheel on the ground gives false. A car with an empty wheel list counts as off the
// ground, since none_of is true for an empty range.
bool IsAllWheelsOffGround(const CarController& car) {
  return std::ranges::none_of(car.State().physics.wheels, &CarState::Wheel::isOnGround);
}

// currentSpeedKmh has no entry, and the fake source overwrites it at each read.
void CarSoundValues::Describe(FieldTable& table) {
  table.Field("isStarted", &CarSoundValues::isStarted).Field("isAccelerate", &CarSoundValues::isAccelerate);
  table.Field("boostIsActive", &CarSoundValues::boostIsActive)
      .Field("isInTheAir", &CarSoundValues::isInTheAir);
  table.Field("isAllWheelsOffGround", &CarSoundValues::isAllWheelsOffGround);
  table.Field("isHumanPlayer", &CarSoundValues::isHumanPlayer)
      .Field("isRaceEnded", &CarSoundValues::isRaceEnded);
  table.Field("forceIsHuman", &CarSoundValues::forceIsHuman).Field("maxSpeed", &CarSoundValues::maxSpeed);
  table.Field("lastAccelForward", &CarSoundValues::lastAccelForward);
  table.Field("slopeAccel", &CarSoundValues::slopeAccel).Field("rpmFactor", &CarSoundValues::rpmFactor);
}

CarSoundValues CarControllerSound::Values() {
  if (!carController) return {};
  CarController& car = *carController;
  const CarStartupRpmManager& launch = car.LaunchGameStartupManager();
  // forceIsHuman isn't filled in, so it stays false for a live car. A car without a player counts
  // as not having ended its race.
  return {.isStarted = launch.IsStarted(),
          .isAccelerate = launch.IsAccelerate(),
          .boostIsActive = car.BoostManager().IsActive(),
          .isInTheAir = car.IsInTheAir(),
          .isAllWheelsOffGround = IsAllWheelsOffGround(car),
          .isHumanPlayer = car.IsHumanPlayer(),
          .isRaceEnded = car.Player() && car.Player()->isRaceEnded,
          .maxSpeed = car.MaxSpeed(),
          .currentSpeedKmh = car.CurrentSpeedKmh(),
          .lastAccelForward = car.Physics().LastAccelForward(),
          .slopeAccel = car.NetworkProcessor().Road_GetRoadSlopeAcceleration(),
          .rpmFactor = launch.RpmFactor()};
}

CarSoundValues CarControllerSoundFake::Values() {
  // The clock starts at the first read, so that read evaluates the curve close to 0 however late
  // it comes.
  if (_startTime <= 0) _startTime = Time::RealNow();
  values.currentSpeedKmh = currentSpeedKmhCurve.Evaluate(static_cast<float>(Time::RealNow() - _startTime));
  return values;
}

void CarControllerSoundFake::Describe(FieldTable& table) {
  table.Field("values", &CarControllerSoundFake::values).Field("isBot", &CarControllerSoundFake::isBot);
  table.Field("currentSpeedKmhCurve", &CarControllerSoundFake::currentSpeedKmhCurve);
}
template struct Registered<CarControllerSoundFake>;

}  // namespace zr
