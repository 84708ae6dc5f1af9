/*
 * Gives a bot four ways to follow the road: plain driving, drifting through bends, choosing a
 * branch at a fork and aiming for a ramp. EstimateWeight() returns how much a state wants control
 * and, for forks and ramps, also fixes the goal that Process() offline or ProcessNetwork() for
 * planned inputs then works towards. A ramp is searched for anew in each estimate, while the
 * choice at a fork is kept as long as the car stays on the segment before it.
 */
#include "race/car/ai/utility/utility_ai_road_states.h"

#include <algorithm>
#include <cmath>

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/track/cross_road.h"
#include "race/track/road.h"

namespace zr {

namespace {

// Online the inputs are planned ahead, and nothing blurs the weight: in a long bend the drift would go on until it fails.
bool WillDriftFail(const CarController& car, float secondsBetweenDecisions) {
  const Ref<CarDriftManager> drifts = CarDriftManager::Instance();
  // The planned lead in seconds plus two decision intervals, because an input chosen now only
  // takes effect after the lead. A cooldown of 0.1 s adds 0.2 s.
  const float lead = Time::Step() * UNetwork::serverTickOffsetAI + 2 * secondsBetweenDecisions;
  const CarState::Drift& drift = car.State().drift;
  return UNetwork::IsConnected() && drifts && drift.isDrifting && drift.time + lead > drifts->maxDriftTime;
}

}  // namespace

// --- race ---

void UtilityAIStateRace::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("weight", &Settings::weight);
}

float UtilityAIStateRace::EstimateWeight() {
  BeginEstimate();
  return Blur(_settings.weight);
}

void UtilityAIStateRace::Process() {
  ApplyCachedInput(true);
  if (_car.BoostManager().AvailableCapacities() > 2) ApplyBoost();
}

void UtilityAIStateRace::ProcessNetwork(CarClientInput& input, int) {
  input.strafeValue = 0;
  // Online a single charge is enough to boost; offline it takes three.
  if (_car.BoostManager().AvailableCapacities() >= 1) _car.BoostManager().Apply(1);
}

// --- drift ---

void UtilityAIStateDrift::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("weight", &Settings::weight);
  table.Field("angle", &Settings::angle);
  table.Field("minSpeed", &Settings::minSpeed);
  table.Field("maxSpeed", &Settings::maxSpeed);
}

float UtilityAIStateDrift::EstimateWeight() {
  BeginEstimate();
  // With 0 another state can take over; its first planned input has no onSwipeDown, and
  // PlanInputs() then sets onRelease.
  if (WillDriftFail(_car, _settings.cooldown)) return 0;
  // At 180 km/h in a 5 degree bend the defaults give 0.5 * 0.5 * 1 = 0.25. Neither factor is
  // clamped: sharper bends or higher speeds go beyond 1, and below minSpeed the product turns
  // negative. maxSpeed must differ from minSpeed.
  const float speed =
      (_car.CurrentSpeedKmh() - _settings.minSpeed) / (_settings.maxSpeed - _settings.minSpeed);
  const float bend = std::fabs(_car.Physics().RoadAngle()) / _settings.angle;
  return Blur(speed * bend * _settings.weight);
}

void UtilityAIStateDrift::Process() {
  _car.ClientInput().strafeValue = 0;
  _car.ClientInput().onSwipeDown = true;
}

void UtilityAIStateDrift::ProcessNetwork(CarClientInput& input, int) {
  input.strafeValue = 0;
  input.onSwipeDown = true;
}

// --- branch ---

void UtilityAIStateBranch::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("checkDistance", &Settings::checkDistance);
}

float UtilityAIStateBranch::EstimateWeight() {
  BeginEstimate();
  const RoadSegment* segment = RoadPositionStatic::GetSegment(_car.RoadState());
  if (!segment) return 0;
  if (_initialSegment == segment) return _weight;  // one decision for each fork
  _weight = 0;
  // Too far from the fork the last choice is forgotten, which frees the state for a new one.
  if (RoadPositionStatic::GetDistanceToSegmentEdge(_car.RoadState()) > _settings.checkDistance) {
    _initialSegment = _desiredSegment = {};
    return 0;
  }
  const CrossRoad* crossRoad = segment->RightEdge().crossRoad;
  // A fork needs more than one edge on its left side; otherwise there is nothing to choose.
  if (!crossRoad || std::ranges::count(crossRoad->Edges(), Side::Left, &RoadSegmentEdge::side) <= 1) return 0;

  float best = -1;
  for (const RoadSegmentEdge* link : segment->RightEdge().linkSegments) {
    if (link->segment->IsDisabled()) continue;
    // The highest draw wins and becomes the weight: 0.55 and 0.8 choose the second branch with
    // 0.8.
    const float chance = Random::Shared().Range(0.4f, 1.0f);
    if (chance <= best) continue;
    best = _weight = chance;
    _desiredSegment = link->segment;
  }
  _initialSegment = segment;
  // Stored with its blur, so asking again on this segment returns the same number.
  return _weight = Blur(_weight);
}

UtilityAIStateBranch::Entry UtilityAIStateBranch::FindEntry() const {
  Entry entry;
  const RoadSegment *initial = _initialSegment.Segment(), *desired = _desiredSegment.Segment();
  // The loop below reads lanes 0 and 1 of both segments, so both need two.
  if (!initial || !desired || initial->Lanes().size() < 2 || desired->Lanes().size() < 2) return entry;
  Vec3 from, to, up;
  for (size_t lane = 0; lane < 2; ++lane) {
    const CurvePointFast end = initial->Lanes()[lane].GetPositionOnSpline(initial->Lanes()[lane].Length());
    const CurvePointFast start = desired->Lanes()[lane].GetPositionOnSpline(0);
    entry.starts[lane] = start.position;
    from += end.Forward();
    to += start.Forward();
    up += end.Up() + start.Up();
  }
  // Sums serve as means here, because only their direction is used.
  entry.forward = Normalized(to);
  entry.up = Normalized(up);
  entry.angle = SignedAngle(Normalized(from), entry.forward, entry.up);
  return entry;
}

// Strafes only inside the crossroad. On the chosen segment it pulls back when the lane position
// leaves 0.3 to 0.7; before that it turns by the heading still missing, 5 degrees giving 1, plus
// 0.2 towards the bend.
float UtilityAIStateBranch::SteerAtBend(const Entry& entry) const {
  const RoadPosition& road = _car.RoadState();
  if (!road.isInsideCrossroad) return 0;
  if (road.segmentId == _desiredSegment.segmentId)
    return road.LanePosition() < 0.3f ? 0.5f : road.LanePosition() > 0.7f ? -0.5f : 0;
  const float heading = SignedAngle(_car.NetworkProcessor().CarPhysics_Forward(), entry.forward, entry.up);
  return heading * 0.2f + Sign(entry.angle) * 0.2f;
}

void UtilityAIStateBranch::Process() {
  ApplyCachedInput(IsBusy());
  if (!IsBusy()) return;
  RoadPosition& road = _car.State().physics.roadPosition;
  // Set on each call inside the crossroad, before the period check can return.
  if (road.isInsideCrossroad) road.desiredCrossSegmentId = _desiredSegment.segmentId;
  if (!ValidateProcessingPeriod()) return;

  const Entry entry = FindEntry();
  if (std::fabs(entry.angle) >= 15) {
    Steer(SteerAtBend(entry));
    return;
  }
  const float lateral = Dot(entry.Middle() - _car.Object().Position(), _car.Object().Right());
  // With lane starts 4 m apart, up to 1.4 m to the side is left alone; 2 m gives 1.
  Steer(std::fabs(lateral) > 0.35f * entry.Width() ? lateral * 0.5f : 0);
}

void UtilityAIStateBranch::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (!IsBusy() || _car.RoadState().segmentId == _desiredSegment.segmentId) return;
  input.deisredSegmentId = _desiredSegment.segmentId;

  const Sample predicted = PredictRoad(_car, frameOffset);
  const Entry entry = FindEntry();
  auto isWithin = [&](const Vec3& point, float reach) { return Distance(point, predicted.position) < reach; };
  float steering = 0;
  // A bend is steered to its side at full strength within 15 m of the entry. A straighter fork
  // aims 10 m past the entry and stops correcting within 5 m of a lane start.
  if (std::fabs(entry.angle) >= 10) {
    if (isWithin(entry.Middle(), 15)) steering = Sign(entry.angle);
  } else if (!isWithin(entry.starts[0], 5) && !isWithin(entry.starts[1], 5)) {
    const float lateral = Dot(entry.Middle() + entry.forward * 10 - predicted.position, predicted.right);
    // The width counts as at least 3 m, so 2.25 m to the side is tolerated even between narrow
    // lanes; 4 m then gives 1.
    if (std::fabs(lateral) > 0.75f * std::fmax(entry.Width(), 3)) steering = lateral * 0.25f;
  }
  input.strafeValue = ToStrafe(steering);
}

// --- ramp ---

void UtilityAIStateRamp::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("maxTargetDistance", &Settings::maxTargetDistance);
  table.Field("maxTargetAngle", &Settings::maxTargetAngle);
  table.Field("applyRandomization", &Settings::applyRandomization);
  table.Field("weightOverEnergyBarCount", &Settings::weightOverEnergyBarCount);
}

float UtilityAIStateRamp::EstimateWeight() {
  BeginEstimate();
  _target = {};
  const std::vector<float>& weights = _settings.weightOverEnergyBarCount;
  // Rolled in each estimate: at 0.3 about seven in ten find no ramp.
  if (_settings.applyRandomization < Random::Shared().Value() || weights.empty()) return 0;

  const View view = LookAhead();
  // Squared like the distances it is compared with; it is the range limit first and then the
  // nearest ramp so far.
  float nearest = _settings.maxTargetDistance * _settings.maxTargetDistance;
  for (CarJumpVolume* volume : CarJumpVolume::ActiveInstances()) {
    const Vec3 offset = volume->Object().Position() - view.position;
    const float squared = LengthSquared(offset);
    if (squared >= nearest || std::fabs(Dot(view.right, offset)) > 15 || Dot(view.forward, offset) < 1 ||
        std::fabs(SignedAngle(view.forward, offset, view.up)) > _settings.maxTargetAngle)
      continue;
    nearest = squared;
    _target = volume;
  }
  if (!_target) return 0;
  // One charge, or none, reads the first entry; with three entries a fourth charge falls off the
  // end and weighs 0.
  const auto charges = static_cast<size_t>(std::max(_car.BoostManager().AvailableCapacities() - 1, 0));
  return Blur(charges < weights.size() ? weights[charges] : 0);
}

void UtilityAIStateRamp::Process() {
  ApplyCachedInput(IsBusy());
  if (!_target || !ValidateProcessingPeriod()) return;
  ProcessAttack();
  if (_car.BoostManager().AvailableCapacities() > 2) ApplyBoost();
  const Vec3 offset = _target->Object().Position() - _car.Object().Position();
  const float ahead = Dot(_car.Object().Forward(), offset), side = Dot(_car.Object().Right(), offset);
  // Steering gets harder closer up: 1 m to the side gives 0.25 at 20 m ahead and 1 at 5 m, where
  // the factor reaches its limit of 2.
  if (ahead < 2)
    _target = {};
  else
    Steer(std::fabs(side) > 0.15f ? side * 0.5f * Clamp(10 / ahead, 0, 2) : 0);
}

void UtilityAIStateRamp::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (!_target) return;
  const Vec3 target = _target->Object().Position();
  if (Dot(target - _car.Object().Position(), _car.NetworkProcessor().CarPhysics_Forward()) < 2) {
    _target = {};
    return;
  }
  const Sample predicted = PredictRoad(_car, frameOffset);
  const Vec3 offset = target - predicted.position;
  const float ahead = Dot(predicted.forward, offset), side = Dot(predicted.right, offset);
  float steering = std::fabs(side) > 0.25f ? side / (ahead * 0.75f) : 0;
  // Inputs further ahead steer less: 3 m to the side at 20 m gives 0.2, which 14 ticks ahead
  // becomes 0.1 and 35 ticks ahead 0.04, small enough to count as 0. max() keeps the divisor above
  // 0.
  steering *= Clamp01(7 / static_cast<float>(std::max(frameOffset, 1)));
  input.strafeValue = std::fabs(steering) < 0.05f ? 0 : ToStrafe(steering);
}

}  // namespace zr
