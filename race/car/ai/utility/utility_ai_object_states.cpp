/*
 * Gives a bot three ways to deal with objects on the track: pick up power-ups, pass gates and
 * steer round obstacles. EstimateWeight() looks for a target, keeps it in _target and returns how
 * much the state wants control, so it has to run before the driving methods have anything to act
 * on. Process() then drives the car offline, while ProcessNetwork() works on one planned input,
 * frameOffset ticks ahead. A target that has been passed is dropped or, for power-ups, replaced by
 * a follow-up.
 */
#include "race/car/ai/utility/utility_ai_object_states.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/net/u_network.h"
#include "race/session/gates/gate_score.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/track/road.h"

namespace zr {

// --- collect ---

void UtilityAIStateCollect::Settings::WeightData::Describe(FieldTable& table) {
  table.Field("itemType", &WeightData::itemType);
  table.Field("weight", &WeightData::weight);
}

void UtilityAIStateCollect::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("weightOverDistance", &Settings::weightOverDistance);
  table.Field("weightOverAngle", &Settings::weightOverAngle);
  table.Field("maxTargetAngle", &Settings::maxTargetAngle);
  table.Field("maxTargetDistance", &Settings::maxTargetDistance);
  table.Field("weightOverItemType", &Settings::weightOverItemType);
}

// Scores a power-up as its kind's weight times both curves and keeps the heaviest: 0.8 for the
// kind with curve values of 0.5 and 0.5 gives 0.2. Since best starts at 0, a product of 0 never
// becomes the target, and of equal products the first one stays.
float UtilityAIStateCollect::FindTarget(const View& view, float maxDistance, float maxAngle) {
  BeginEstimate();
  _target = {};
  float best = 0;
  for (PowerUp* powerUp : PowerUp::ActiveInstances()) {
    const auto kind = std::ranges::find(_settings.weightOverItemType, powerUp->data.reward,
                                        &Settings::WeightData::itemType);
    if (kind == _settings.weightOverItemType.end() || kind->weight <= 0) continue;
    const Vec3 offset = powerUp->Object().Position() - view.position;
    const float distance = Length(offset), angle = std::fabs(SignedAngle(view.forward, offset, view.up));
    // The side limit also cuts what the other two let through: at 30 degrees and 40 m a power-up
    // lies 20 m to the side, beyond the 15.
    if (distance > maxDistance || std::fabs(Dot(view.right, offset)) > 15 || angle > maxAngle) continue;
    const float weight = kind->weight * _settings.weightOverDistance.Evaluate(distance) *
                         _settings.weightOverAngle.Evaluate(angle);
    if (weight <= best) continue;
    best = weight;
    _target = powerUp;
  }
  return Blur(best);
}

float UtilityAIStateCollect::EstimateWeight() {
  return FindTarget(LookAhead(), _settings.maxTargetDistance, _settings.maxTargetAngle);
}

// Right behind the one that was reached.
void UtilityAIStateCollect::FindFollowUp() {
  const SceneObject& own = _car.Object();
  // Measured from where the car is now, not from LookAhead(), and with tighter limits: the
  // defaults of 50 m and 30 degrees become 10 and 10. Only the new _target matters here, the
  // weight is discarded.
  FindTarget({own.Position(), own.Forward(), own.Right(), own.Up()},
             std::min(10.0f, _settings.maxTargetDistance * 0.5f),
             std::min(10.0f, _settings.maxTargetAngle * 0.5f));
}

bool UtilityAIStateCollect::DropInactiveTarget() {
  if (_target && !_target->Object().IsActiveInHierarchy()) _target = {};
  return !_target;
}

float UtilityAIStateCollect::SteerTo(float ahead, float side) {
  // Up to 0.2 m to the side the car holds its line. Beyond that, 2 m to the side gives 0.5 at 10 m
  // ahead and 1 from 5 m on. A target behind a predicted position has a negative ahead, which
  // clamps to no steering.
  return std::fabs(side) > 0.2f ? side * 0.5f * Clamp01(5 / ahead) : 0;
}

void UtilityAIStateCollect::Process() {
  // Runs in every call, before the returns, while new steering is only worked out when the
  // processing period allows it.
  ApplyCachedInput(IsBusy());
  if (DropInactiveTarget() || !ValidateProcessingPeriod()) return;
  ProcessAttack();
  if (_car.BoostManager().AvailableCapacities() > 2) ApplyBoost();
  const Vec3 offset = _target->Object().Position() - _car.Object().Position();
  const float ahead = Dot(_car.Object().Forward(), offset);
  if (ahead < 2)
    FindFollowUp();
  else
    Steer(SteerTo(ahead, Dot(_car.Object().Right(), offset)));
}

void UtilityAIStateCollect::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (DropInactiveTarget()) return;
  if (_car.BoostManager().AvailableCapacities() > 1) ApplyBoost();
  const Vec3 target = _target->Object().Position();
  // The car's present position decides when the target is reached; the predicted one, which may
  // already be past it, only decides the steering.
  if (Dot(target - _car.Object().Position(), _car.NetworkProcessor().CarPhysics_Forward()) < 2) {
    FindFollowUp();
    return;
  }
  const Sample predicted = PredictRoad(_car, frameOffset);
  const Vec3 offset = target - predicted.position;
  input.strafeValue = ToStrafe(SteerTo(Dot(predicted.forward, offset), Dot(predicted.right, offset)));
}

// --- gate ---

void UtilityAIStateGate::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("maxTargetDistance", &Settings::maxTargetDistance);
  table.Field("weightOverDistanceNormalized", &Settings::weightOverDistanceNormalized);
}

// In the first league race the bots' gates keep the teams as close as the tutorial wants them.
float UtilityAIStateGate::GateDifficulty() const {
  const std::optional<float> missing =
      UNetwork::IsConnected() ? std::nullopt : Tutorial().MissingTimeBalance();
  if (!missing) return Difficulty(UtilityAIType::Gate);
  const Ref<Participant> player = PlayerContext::Player();
  const bool isTeammate = player && _car.Player() && player->team == _car.Player()->team;
  // A balance of 0 or more gives the player's teammates 1 and the other bots 0, a negative one the
  // reverse. Without a player a bot counts as an opponent.
  return (*missing >= 0) == isTeammate ? 1 : 0;
}

float UtilityAIStateGate::EstimateWeight() {
  // Cleared in every estimate, even during the timeout, so that a goal from an earlier choice
  // doesn't keep acting while another state drives.
  _car.NetworkProcessor().CarPhysics_ClearFLaneGoal();
  if (_intelligenceTimeout > Time::StepNow()) return 0;
  BeginEstimate();
  _target = {};
  const View view = LookAhead();
  const bool isPlanning = UNetwork::IsConnected();
  const float farthest = _settings.maxTargetDistance;
  // The nearest gate: by the straight distance squared offline, by that along the road where inputs are planned ahead.
  float nearest = std::numeric_limits<float>::infinity();
  for (GateScore* gate : GateScore::ActiveGates()) {
    const Vec3 offset = gate->Object().Position() - view.position;
    const float squared = LengthSquared(offset), ahead = Dot(view.forward, offset);
    if (squared >= farthest * farthest || squared >= nearest || ahead < 1) continue;
    // Close gates need a small angle: 10 m ahead and 8 m to the side is about 39 degrees and is
    // skipped, while the same 8 m at 25 m ahead is not tested.
    if (!isPlanning && ahead < 25 && std::fabs(SignedAngle(view.forward, offset, view.up)) > 35) continue;
    const float onRoad = Road::GetDistanceTo(_car.RoadState(), gate->GetRoadPosition());
    if (onRoad >= farthest) continue;
    nearest = isPlanning ? onRoad : squared;
    _target = gate;
  }
  if (!_target) return 0;
  // The difficulty is the chance to go for the gate. A failed roll shuts gates out for a whole
  // cooldown; without that, frequent selections would roll again until one passed.
  if (Random::Shared().Value() > GateDifficulty()) {
    _intelligenceTimeout = Time::StepNow() + Cooldown();
    return 0;
  }
  return _settings.weightOverDistanceNormalized.Evaluate((isPlanning ? nearest : std::sqrt(nearest)) /
                                                         farthest);
}

// Gates are reached through a lane goal handed to the network processor, not through strafing. A
// gate behind the car is dropped first, so that it sets no goal.
void UtilityAIStateGate::AimForTarget(const Vec3& forward) {
  if (_target && Dot(forward, _target->Object().Position() - _car.Object().Position()) < 0) _target = {};
  if (_target) _car.NetworkProcessor().CarPhysics_SetFLaneGoal(_target->GetRoadPosition().LanePosition());
}

void UtilityAIStateGate::Process() {
  AimForTarget(_car.Object().Forward());
  if (!_target) _car.NetworkProcessor().CarPhysics_ClearFLaneGoal();
}

void UtilityAIStateGate::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (frameOffset <= 4 || !_target) return;
  if (_car.BoostManager().CanActivateCapacity()) ApplyBoost();
  AimForTarget(_car.NetworkProcessor().CarPhysics_Forward());
}

// --- obstacle ---

void UtilityAIStateObstacle::Settings::WeightOverType::Describe(FieldTable& table) {
  table.Field("type", &WeightOverType::type);
  table.Field("weight", &WeightOverType::weight);
}

void UtilityAIStateObstacle::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("maxTargetDistance", &Settings::maxTargetDistance);
  table.Field("maxTargetAngle", &Settings::maxTargetAngle);
  table.Field("weightOverDistanceNormalized", &Settings::weightOverDistanceNormalized);
  table.Field("weightMaxOverType", &Settings::weightMaxOverType);
}

float UtilityAIStateObstacle::EstimateWeight() {
  BeginEstimate();
  _target = {};
  const View view = LookAhead();
  float best = 0;
  for (UtilityAiObstacle* obstacle : UtilityAiObstacle::ActiveObstacles()) {
    if (!obstacle->IsActive() ||
        Distance(obstacle->Object().Position(), view.position) > _settings.maxTargetDistance)
      continue;
    // The angle and the curve use the obstacle's nearest point, which for a long wall can be far
    // from the object's position.
    const Vec3 offset = obstacle->GetClosestPoint(view.position) - view.position;
    if (std::fabs(SignedAngle(view.forward, offset, view.up)) > _settings.maxTargetAngle) continue;
    const auto kind =
        std::ranges::find(_settings.weightMaxOverType, obstacle->type, &Settings::WeightOverType::type);
    if (kind == _settings.weightMaxOverType.end()) continue;
    const float weight = kind->weight * _settings.weightOverDistanceNormalized.Evaluate(
                                            Length(offset) / _settings.maxTargetDistance);
    if (weight <= best) continue;
    best = weight;
    _target = obstacle;
  }
  return Blur(best);
}

// Away from the obstacle's middle, harder the closer it is.
float UtilityAIStateObstacle::SteerRound(const Vec3& position, const Vec3& roadRight,
                                         const Vec3& right) const {
  const Vec3 closest = _target->GetClosestPoint(position);
  Vec3 offset = closest - position;
  // At or inside the collider the nearest point is about the given position and yields no
  // direction, so the object's own position stands in. The 0.1 is squared and means some 0.3 m.
  if (LengthSquared(offset) < 0.1f) offset = _target->Object().Position() - position;
  const float lateral = std::fabs(Dot(offset, roadRight));
  // The car passes on the side of the middle where the nearest point lies: a point to the right of
  // it gives a positive value, to the right. The strength is 1 straight ahead, 0.5 at 1 m to the
  // side, a third at 2 m and 0 beyond.
  return lateral > 2 ? 0 : Sign(Dot(closest - _target->GetCenterPoint(), right)) / (lateral + 1);
}

void UtilityAIStateObstacle::Process() {
  if (!_target) return;
  ApplyCachedInput(true);
  if (!_target->IsActive() || !_target->Object().IsActiveInHierarchy()) {
    _target = {};
  } else if (ValidateProcessingPeriod()) {
    const SceneObject& own = _car.Object();
    Vec3 offset = _target->GetClosestPoint(own.Position()) - own.Position();
    if (LengthSquared(offset) < 0.1f) offset = _target->Object().Position() - own.Position();
    if (Dot(offset, own.Forward()) < 1)
      _target = {};
    else
      Steer(SteerRound(own.Position(), _car.GetRoadSample().right, own.Right()));
  }
}

void UtilityAIStateObstacle::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (!_target || !_car.Destructible() || !_car.Destructible()->IsAlive()) return;
  const Vec3 offset = _target->Object().Position() - _car.Object().Position();
  if (Dot(offset, _car.NetworkProcessor().CarPhysics_Forward()) < 1) {
    _target = {};
    return;
  }
  const Sample predicted = PredictRoad(_car, frameOffset);
  input.strafeValue = ToStrafe(SteerRound(predicted.position, predicted.right, predicted.right));
}

}  // namespace zr
