/*
 * Writes steering and drift into the client input of the player's car on each step and asks for
 * nitro when it may. Nothing happens before the start, after the player's finish, or without a
 * valid car and road position. Steering looks at a point on the road ahead; drifting looks at the
 * bend of the road and remembers between steps whether the swipe is held. That memory also gates
 * the nitro, so the drift has to be decided first.
 */
#include "race/car/ai/network_autopilot.h"

#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {

void NetworkAutopilot::OnStep() {
  const Ref<CarController> car = PlayerContext::Car();
  if (!car || car->IsDestroy() || PlayerContext::Player().isRaceEnded ||
      !RaceEndController::IsGameStarted() || !RoadPositionStatic::IsValid(car->RoadState()))
    return;
  Steer(*car);
  Drift(*car);
  CarBoostInputManager& nitro = car->BoostManager();
  // Reads the flag that Drift has just updated: nitro waits until the drift is let go, and one
  // charge is asked for at a time.
  if (!_isHoldingDrift && !nitro.IsActive() && nitro.AvailableCapacities() > 0) nitro.Apply(1);
}

// Towards a point of its lane that lies farther ahead the faster it is.
void NetworkAutopilot::Steer(CarController& car) {
  constexpr float nearestAim = 8, aimSeconds = 0.5f;  // metres, seconds
  constexpr float strafePerDegree = 8, strafePerTurnRate = 80, fullStrafe = 100, leastStrafe = 10;
  const CarState::Physics& physics = car.State().physics;
  const RigidbodyState& body = physics.rigidbodyOutput;
  RoadPositionStatic::Sample ahead;
  // At 40 m/s the aim lies 8 + 40 * 0.5 = 28 metres ahead. The fixed 8 metres keep it in front of
  // a standing car.
  RoadPositionStatic::TraceForward(physics.roadPosition, nearestAim + physics.forwardSpeed * aimSeconds,
                                   ahead);
  const float angle =
      SignedAngle(body.rotation * Vec3::Forward(), ahead.position - body.position, physics.up);
  // The turn rate works as damping, so that the car doesn't swing past its aim. 10 degrees off ask
  // for 80; already turning that way at 0.5 takes 40 off again.
  const float strafe = angle * strafePerDegree - Dot(body.angularVelocity, physics.up) * strafePerTurnRate;
  // Smaller corrections aren't sent at all. The clamp to 100 either way also keeps the value
  // within int8_t.
  if (std::fabs(strafe) >= leastStrafe)
    car.ClientInput().strafeValue = ToInteger<int8_t>(Clamp(strafe, -fullStrafe, fullStrafe));
}

// Through sharp bends, and never for so long that the drift fails.
void NetworkAutopilot::Drift(CarController& car) {
  constexpr float startAngle = 22, endAngle = 10;  // degrees by which the road ahead bends
  constexpr float slowestKmh = 90, longestSeconds = 2;
  const float bend = std::fabs(car.Physics().RoadAngle());
  // Two thresholds keep the drift from flickering: a bend of 15 degrees sustains a running drift
  // but doesn't start one.
  const bool holds = bend > (_isHoldingDrift ? endAngle : startAngle) && car.CurrentSpeedKmh() > slowestKmh &&
                     !car.IsInTheAir() && car.State().drift.time < longestSeconds;
  car.ClientInput().onSwipeDown = holds;
  // True only in the step in which the hold ends. The exchange has to run every time, as it also
  // stores the new state.
  car.ClientInput().onRelease = std::exchange(_isHoldingDrift, holds) && !holds;
}

void NetworkAutopilot::Describe(FieldTable& table) { table.Priority(-100); }  // before the cars

template struct Registered<NetworkAutopilot>;

}  // namespace zr
