/*
 * Turns gameplay calls into values for the processor: some go into the tick's Request(), others
 * into external input, physics state or server input. What a second call does depends on the
 * method: the longer time wins, the amounts add up, or the newest value replaces the last.
 */
#include <algorithm>

#include "race/car/processor/car_network_processor.h"

// What gameplay code asks of the car, and how several requests in one tick combine.

namespace zr {

void CarNetworkProcessor::CarPhysics_ApplyRoadAlignment(float seconds) {
  Request().roadAlignmentDuration = std::max(Request().roadAlignmentDuration, seconds);
}

void CarNetworkProcessor::CarPhysics_DisableForwardAcceleration(float seconds) {
  // At most 10 seconds are taken, and a longer time already in the physics state stands: 12 asked
  // with 4 left gives 10, 2 asked with 4 left gives 4.
  Request().disableForwardAccelerationDuration =
      std::max(std::min(seconds, 10.0f), _state->physics.disableForwardAccelerationDuration);
}

void CarNetworkProcessor::CarPhysics_SetDisableAutoSteeringByTime(float seconds) {
  Request().disableAutoSteeringDuration = std::max(Request().disableAutoSteeringDuration, seconds);
}

void CarNetworkProcessor::CarPhysics_SetFLaneGoal(float goal) {
  Request().setFLaneGoalDesired = true;
  Request().fLaneGoalDesired = Clamp01(goal);
}

void CarNetworkProcessor::CarPhysics_ClearFLaneGoal() {
  Request().setFLaneGoalDesired = true;
  // Clamp01 keeps real goals within 0 to 1, so -1 cannot be mistaken for one.
  Request().fLaneGoalDesired = -1;
}

void CarNetworkProcessor::CarPhysics_SetSteering(float steering) {
  _state->externalInput.physics = {Clamp(steering, -1, 1), true};
}

void CarNetworkProcessor::CarPhysics_AddSuspensionImpactForce(float impulse, const Vec3& direction) {
  _state->externalInput.impact.suspensionHorizontal = Normalized(direction) * impulse;
}

void CarNetworkProcessor::CarPhysics_AddImpactForce(const Vec3& velocity, const Vec3& localPosition,
                                                    float seconds) {
  CarState::ExternalInput::Impact& impact = _state->externalInput.impact;
  impact.bodyImpactVelocity += velocity;
  impact.bodyImpactPosition += localPosition;
  impact.bodyImpactDuration += seconds;
}

void CarNetworkProcessor::CarCollisionProcessor_ApplyCollisionImpact(const Vec3& impulse) {
  CarState::Filters& filters = _state->physics.filters;
  float sideways = Dot(impulse, _state->physics.rigidbodyOutput.rotation * Vec3::Right());
  // When push and steering have the same sign, steering loses a fifth: 0.5 becomes 0.4, and a
  // second such hit makes it 0.32.
  if (Sign(sideways) == Sign(filters.steeringExperimental.current))
    filters.steeringExperimental.current *= 0.8f;
  float& assistance = filters.collisionCarSteeringAssistanceFactor.current;
  assistance = std::min(assistance, 0.2f);
}

void CarNetworkProcessor::CarCollisionProcessor_AddExternalAcceleration(float acceleration) {
  float& sum = _state->physics.externalAccel;
  // The limit applies to the running sum, not to each call: 400 plus 200 stops at 499.
  sum = Clamp(sum + acceleration, -499, 499);
}

void CarNetworkProcessor::Collision_Process() { _state->physics.collidingWalls.CountDown(); }

bool CarNetworkProcessor::Ability_TryPickup(CarAbilityType ability) {
  _serverInput->abilityPickup = static_cast<int32_t>(ability);
  return true;
}

}  // namespace zr
