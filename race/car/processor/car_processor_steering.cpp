/*
 * Works out two steering values for a car with a valid road position: strafeSpeed from the input,
 * and autoSteering, which turns the body toward the road's direction. Strafe_Process runs the
 * steps in order, since the wrong-direction flag and the final strafeValue must be set before
 * UpdateAutoSteering reads them. For bots, lane goals pass from the request through a short delay
 * queue into laneAutoSteering. The sensitivity setting stands apart, kept in the preferences and
 * in a cached copy.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/content/storage.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_tuning.h"

// Turns the driver's steering into the steering that the wheels build up, helps him back along the road, and leads cars
// with AI across it.

namespace zr {
namespace {

constexpr std::string_view sensitivityKey = "steeringSensivity";
// Lanes 0 to 1 are stored as 0 to 200, which leaves 254 free.
constexpr uint8_t noGoal = 254;
constexpr uint8_t goalDelayTicks = 30;  // for clients to learn of a goal before it applies

struct CachedSensitivity {
  float value = Preferences::GetNumber(sensitivityKey, 0);
};

}  // namespace

void CarNetworkProcessor::Strafe_Process(CarController& car, float dt, bool isBot, const Sample& road) {
  if (!Road_PositionIsValid()) return;
  // Negative when the car points more than a right angle away from the road.
  _state->isWrongDirection = Dot(_state->physics.rigidbodyInput.rotation * Vec3::Forward(), road.forward) < 0;
  if (!_state->handle.isHorizontalInputBlocked) UpdateDesiredSpeed(dt);
  UpdateAutoSteering(car, road);
  UpdateFlaneAutoSteering(car, isBot);
}

void CarNetworkProcessor::UpdateDesiredSpeed(float dt) {
  const CarPhysicsSettings& settings = GameplaySettings::CarPhysics();
  ExpFilterLowFreq& surface = _state->engine.surfaceStrafeFactor;
  surface.desired = SurfaceEffect(&RoadSurfaceEffects::handling);
  surface.Apply();
  float speedKmh = Engine_SpeedInMps() * 3.6f;
  float speed = (CarPhysics_IsInTheAir() ? 1 : surface.current) *
                (_handlingProcessor ? _handlingProcessor->GetSteeringFactor(speedKmh) : 1) *
                settings.basicWheelSteeringSpeed;

  const CarState::ExternalInput::Physics& external = _state->externalInput.physics;
  // Overwrites the driver's value, so UpdateAutoSteering takes it as held steering too.
  if (external.applySteering) _serverInput->strafeValue = external.steering;

  float& strafe = _state->physics.strafeSpeed;
  // In a drift or without input the value goes back to 0 at the same rate, without overshooting: 3
  // with a step of 2 gives 1, then 0.
  if (std::fabs(_state->physics.driftAngle) > 0.1f || _serverInput->strafeValue == 0) {
    if (std::fabs(strafe) > 0.001f) strafe = MoveTowards(strafe, 0.0f, speed * dt);
  } else {
    strafe += speed * _serverInput->strafeValue * dt;
  }
  float limit = settings.GetMaxWheelSteeringAngle(speedKmh);
  strafe = Clamp(strafe, -limit, limit);
}

void CarNetworkProcessor::UpdateAutoSteering(CarController& car, const Sample& road) {
  const CarPhysicsSettings& settings = GameplaySettings::CarPhysics();
  float& steering = _state->physics.autoSteering;
  ExpFilterLowFreq& kick = _state->physics.filters.autoSteering;  // decays, because nothing sets its target
  steering = 0;
  kick.Apply();
  if (!_state->race.isStarted) return;

  float angle = SignedAngle(_state->physics.rigidbodyInput.rotation * Vec3::Forward(), road.forward, road.up);
  bool isHeld = std::fabs(_serverInput->strafeValue) > 0.05f;

  // This tutorial step steers to lane 0.65 and skips the rest: lane 0.5 with a positive angle
  // gives 15 + 5 = 20.
  if (float lane = _state->physics.roadPosition.LanePosition();
      lane != 1 && car.IsPlayer() && !UNetwork::IsConnected() && Tutorial().EnableTutorial() &&
      Tutorial().CurrentStep() == TutorialStepName::Step1Intro3 && !CarPhysics_IsInTheAir() &&
      Time::Scale() == 1) {
    steering = (0.65f - lane) * 100 + Sign(angle) * 5;
    return;
  }

  // Holding sets the kick to 0, and that 0 lets the release start a new one. While it decays, its
  // sign follows the angle, so it keeps turning toward the road.
  if (!isHeld && kick.current == 0) {
    kick.current = settings.autoSteeringSpeedOnInputReleaseValue * Sign(angle);
    kick.SetT(settings.autoSteeringSpeedOnInputReleaseDuration);
  } else {
    kick.current = isHeld ? 0 : std::fabs(kick.current) * Sign(angle);
  }
  // A request of 0 or more replaces the kick; a negative one leaves it.
  if (!isHeld && Request().autoSteeringRate >= 0) kick.current = Request().autoSteeringRate * Sign(angle);
  if (std::fabs(kick.current) > 1) steering = kick.current;

  float away = std::fabs(angle);
  if (!isHeld && !_state->isWrongDirection && away > 1 && away < settings.autoSteeringBodyAngleMax &&
      std::fabs(kick.current) < settings.autoSteeringSpeed)
    steering = Sign(angle) * settings.autoSteeringSpeed;
  // Fades out near the road's direction, so the car doesn't swing about it: angle 1 gives 0, 3.5
  // gives half, 6 and more the whole.
  steering *= Clamp01((away - 1) / 5);
}

void CarNetworkProcessor::UpdateFlaneAutoSteering(CarController& car, bool isBot) {
  CarState::LaneAutoSteering& lane = _state->laneAutoSteering;
  if (!isBot || car.IsStatist()) {
    lane.current = -1;
    return;
  }
  auto& queue = lane.queue;
  for (CarState::LaneAutoSteering::State& entry : queue)
    if (!entry.IsDefault() && entry.delay != 0) --entry.delay;
  // Just the front entry is applied, one a tick. A goal queued with delay 30 takes effect on the
  // 30th call after that.
  if (!queue[0].IsDefault() && queue[0].delay == 0) {
    lane.current = queue[0].value == noGoal ? -1 : static_cast<float>(queue[0].value) / 200;
    std::copy(queue.begin() + 1, queue.end(), queue.begin());
    queue.back().Clear();
  }

  CarServerInput::Physics& request = Request();
  if (!request.setFLaneGoalDesired) return;
  uint8_t goal = request.fLaneGoalDesired < 0 ? noGoal : ToInteger<uint8_t>(request.fLaneGoalDesired * 200);
  // Used entries stand in front, so the first default one is free. A full queue or a repeated goal
  // adds nothing, yet the request is cleared.
  size_t end = 0;
  while (end < queue.size() && !queue[end].IsDefault()) ++end;
  // The current goal came from such a byte: rounding finds it again, where truncating would miss by one.
  uint8_t last = end > 0            ? queue[end - 1].value
                 : lane.current < 0 ? noGoal
                                    : ToInteger<uint8_t>(Round(lane.current * 200));
  if (end < queue.size() && goal != last)
    queue[end] = {goal, UNetwork::IsConnected() ? goalDelayTicks : uint8_t{0}};
  request.setFLaneGoalDesired = false;
  request.fLaneGoalDesired = -1;
}

void CarNetworkProcessor::StrafeProcessor_ResetSteering() {
  CarState::Physics& physics = _state->physics;
  physics.strafeSpeed = physics.autoSteering = 0;
  // Both are cleared, or the filter would move back to its old target.
  physics.filters.steeringExperimental.current = physics.filters.steeringExperimental.desired = 0;
}

void CarNetworkProcessor::SetSensivity(float value) {
  Preferences::Set(sensitivityKey, value);
  WorldState<CachedSensitivity>().value = value;
}

float CarNetworkProcessor::GetSensivity() { return WorldState<CachedSensitivity>().value; }

int8_t CarNetworkProcessor::GetStrafeBySensivity(float turn) {
  // A sensitivity of 20 gives -120 or 120, and a turn of 0 counts as negative. int8_t ends at 127,
  // which leaves room for a sensitivity of 27.
  return ToInteger<int8_t>(turn <= 0 ? -100 - GetSensivity() : 100 + GetSensivity());
}

}  // namespace zr
