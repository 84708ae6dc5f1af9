/*
 * Lets a bot pass, block or ram another car. In each state EstimateWeight goes through the cars in
 * the race, remembers the most rewarding one as the target and returns its weight, so it has to
 * run before Process or ProcessNetwork can do anything useful. Process steers by where the cars
 * are now and decides only when its period is due, with the cached input applied in between.
 * ProcessNetwork fills a single input for a moment frameOffset ticks ahead, from predicted road
 * positions. Once a state drops its target, it stays passive until an estimate finds another.
 */
#include "race/car/ai/utility/utility_ai_car_states.h"

#include <algorithm>
#include <cmath>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_tuning.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/participants/participant.h"
#include "race/track/road.h"

namespace zr {
namespace {

// And on the track: a car that was taken off it undamaged waits in the pool.
bool IsAlive(Ref<CarController> car) {
  // Null is allowed and gives false, so callers can pass a target that has already been dropped. A
  // car without a destructible counts as not alive.
  return car && car->IsActiveAndEnabled() && car->Destructible() && car->Destructible()->IsAlive();
}

// A car that has no participant is treated as a rival, not as background.
bool IsBackground(const CarController& car) { return car.Player() && car.Player()->isNotPlayable; }

Vec3 OffsetTo(const CarController& from, const CarController& to) {
  return to.Object().Position() - from.Object().Position();
}

}  // namespace

// --- overtake ---

void UtilityAIStateOvertake::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("weightPower", &Settings::weightPower);
  table.Field("overtakeDistance", &Settings::overtakeDistance);
  table.Field("sideDistance", &Settings::sideDistance);
  table.Field("trackPredictionDistance", &Settings::trackPredictionDistance);
  table.Field("turnFactorOverAngle", &Settings::turnFactorOverAngle);
  table.Field("climbFactorOverSlope", &Settings::climbFactorOverSlope);
  table.Field("speedFactorOverDeltaSpeedKmh", &Settings::speedFactorOverDeltaSpeedKmh);
  table.Field("distanceFactorOverDistanceNormalized", &Settings::distanceFactorOverDistanceNormalized);
  table.Field("nitroApplySpeedLimitKmph", &Settings::nitroApplySpeedLimitKmph);
}

// How well the road ahead of the opponent suits for passing: the best of its surface, its bend and its slope.
float UtilityAIStateOvertake::RoadFactor(const CarController& opponent) const {
  const RoadPosition& place = opponent.RoadState();
  const RoadSegment* segment = RoadPositionStatic::GetSegment(place);
  if (!segment) return 1;
  const RoadSegmentEdge* next = segment->RightEdge().defaultSegment;
  // Close to the end of its segment the opponent will soon be on the next one, so the surface is
  // judged there, along the default way.
  if (next && RoadPositionStatic::GetDistanceToSegmentEdge(place) < _settings.trackPredictionDistance)
    segment = next->segment;
  float surface = 1;
  if (segment->surfaceType != RoadSurfaceType::None) {
    const auto depth =
        static_cast<float>(RoadSurfaceSettings::Current()[segment->surfaceType].surfaceFlotation);
    // The deeper the opponent has sunk in relation to the surface's depth, the lower the value: 1
    // of 4 gives 0.75, and the full depth or more gives 0.
    surface = Clamp01(1 - opponent.PersistentState().flotationFactor / depth);
  }
  // Both stay at 1 if the road can't be traced that far, and the result is then 1 as well.
  float turn = 1, climb = 1;
  Sample ahead;
  if (RoadPositionStatic::TraceForward(place, _settings.trackPredictionDistance, ahead)) {
    const Sample here = opponent.GetRoadSample();
    // The sign is dropped, so bends to the left and to the right count alike.
    turn = _settings.turnFactorOverAngle.Evaluate(
        std::fabs(SignedAngle(here.forward, ahead.forward, Normalized(here.up + ahead.up))));
    climb = _settings.climbFactorOverSlope.Evaluate(
        CarNetworkProcessor::Road_GetRoadSlopeAngle(opponent.Object().Forward(), ahead));
  }
  // One good reason is enough: 0.2, 0.6 and 0.3 give 0.6. With surface type None the surface stays
  // at 1, so bend and slope make no difference there.
  return std::max({surface, turn, climb});
}

float UtilityAIStateOvertake::EstimateWeight() {
  BeginEstimate();
  _target = {};
  if (!IsAlive(_car) || _car.IsInTheAir() || !RoadPositionStatic::IsValid(_car.RoadState())) return 0;
  const Sample road = _car.GetRoadSample();
  float best = 0;
  for (CarController* other : CarController::Instances()) {
    if (IsBackground(*other) || IsTeammate(*other)) continue;
    const Vec3 offset = OffsetTo(_car, *other);
    const float distance = Length(offset);
    // Only cars within about 70 degrees of the bot's nose count, as the cosine must reach 0.35.
    // The sideways distance is measured across the road, not across the car.
    if (Dot(_car.Object().Forward(), Normalized(offset)) < 0.35f || distance > _settings.overtakeDistance ||
        std::fabs(Dot(offset, road.right)) > _settings.sideDistance)
      continue;
    const float speed =
        _settings.speedFactorOverDeltaSpeedKmh.Evaluate(_car.CurrentSpeedKmh() - other->CurrentSpeedKmh());
    if (speed <= 0) continue;
    const float near =
        _settings.distanceFactorOverDistanceNormalized.Evaluate(distance / _settings.overtakeDistance);
    const float weight = std::pow(speed * near * RoadFactor(*other), _settings.weightPower);
    // Of equal weights the first car stays, and a weight of 0 does not make a target.
    if (weight <= best) continue;
    best = weight;
    _target = other;
  }
  return Blur(best);
}

// Needs a target, which it reads without a check. It keeps a reserve by asking for more than two
// charges, and it waits until the bot is at least 3 m to the side, so that the boost doesn't push
// it into the car it wants to pass.
void UtilityAIStateOvertake::BoostPast(float lateral) {
  const float difference = std::fabs(_car.CurrentSpeedKmh() - _target->CurrentSpeedKmh());
  if (_car.BoostManager().AvailableCapacities() > 2 && difference < _settings.nitroApplySpeedLimitKmph &&
      std::fabs(lateral) >= 3)
    ApplyBoost();
}

void UtilityAIStateOvertake::Process() {
  ApplyCachedInput(IsBusy());
  if (!_target || !ValidateProcessingPeriod()) return;
  ProcessAttack();
  if (!IsAlive(_target)) {
    _target = {};
    return;
  }
  const float lateral = Dot(OffsetTo(_car, *_target), _car.GetRoadSample().right);
  BoostPast(lateral);
  // Beyond 4 m the bot is clear: it straightens up and the target is done with. Between 3 and 4 m
  // no new steering is given. Closer in it steers away from the opponent, harder the nearer it is:
  // 0.125 at 1 m, 0.0625 at 3 m.
  if (std::fabs(lateral) > 4) {
    _target = {};
    Steer(0);
  } else if (std::fabs(lateral) <= 3) {
    Steer(Sign(lateral) * -0.25f / (std::fabs(lateral) + 1));
  }
}

void UtilityAIStateOvertake::ProcessNetwork(CarClientInput& input, int frameOffset) {
  // Set first, so that each early return below leaves an input that drives straight on.
  input.strafeValue = 0;
  if (!IsAlive(_target) || !IsAlive(_car)) {
    _target = {};
    return;
  }
  const Sample own = PredictRoad(_car, frameOffset);
  const float lateral = Dot(PredictRoad(*_target, frameOffset).position - own.position, own.right);
  BoostPast(lateral);
  if (std::fabs(lateral) > 3) return;
  // Weaker for inputs further ahead and for wider gaps: 1 m at 4 ticks gives 1 / 4 / 2 = 0.125,
  // while 2 m at 8 ticks gives 0.025 and is ignored below. The lower bound of 1 avoids dividing by
  // zero for the present tick.
  const float steering =
      -Sign(lateral) / static_cast<float>(std::max(frameOffset, 1)) / (lateral * lateral + 1);
  if (std::fabs(steering) >= 0.05f) input.strafeValue = ToStrafe(steering);
}

// --- block ---

void UtilityAIStateBlock::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("weightPower", &Settings::weightPower);
  table.Field("blockDistanceMin", &Settings::blockDistanceMin);
  table.Field("blockDistanceMax", &Settings::blockDistanceMax);
  table.Field("sideDistance", &Settings::sideDistance);
  table.Field("distanceFactorOverDistanceNormalized", &Settings::distanceFactorOverDistanceNormalized);
}

float UtilityAIStateBlock::EstimateWeight() {
  _target = {};
  if (!IsAlive(_car) || !RoadPositionStatic::IsValid(_car.RoadState())) return 0;
  const Sample road = _car.GetRoadSample();
  float best = 0;
  for (CarController* other : CarController::Instances()) {
    // A car that is boosting is not worth blocking; Process also gives up its target when it
    // starts to boost.
    if (other == &_car || IsBackground(*other) || IsTeammate(*other) ||
        other->NetworkProcessor().Boost_HaveAcceleration())
      continue;
    const Vec3 offset = OffsetTo(_car, *other);
    const float distance = Length(offset), side = std::fabs(Dot(offset, road.right));
    if (distance > _settings.blockDistanceMax || Dot(offset, road.forward) > -_settings.blockDistanceMin ||
        side > _settings.sideDistance)
      continue;
    // Seconds until it is here, against those that moving over takes.
    const float catchUp = distance / (other->CurrentSpeedMs() - _car.CurrentSpeedMs()),
                moveOver = side * 0.5f;
    // At equal speeds catchUp is infinite, and the car is passed over here. A slower follower
    // gives a negative time, which gets through but ends up with a closeness of 0.
    if ((catchUp > 5 && _car.CurrentSpeedMs() < 10) || catchUp - moveOver > 10) continue;
    // Tells how much of the move can be done in time. For 4 m to the side it takes 2 s, so a car
    // that arrives in 1 s gives 0.5. Without any sideways distance there is nothing to divide by,
    // and a car that is catching up counts in full.
    const float closeness = moveOver > 0 ? Clamp01(catchUp / moveOver) : catchUp > 0 ? 1.0f : 0.0f;
    const float near =
        _settings.distanceFactorOverDistanceNormalized.Evaluate(distance / _settings.blockDistanceMax);
    const float weight = std::pow(closeness * near, _settings.weightPower);
    if (weight <= best) continue;
    best = weight;
    _target = other;
  }
  return Blur(best);
}

void UtilityAIStateBlock::Process() {
  ApplyCachedInput(IsBusy());
  if (!_target || !ValidateProcessingPeriod()) return;
  ProcessAttack();
  if (!IsAlive(_target) || _target->NetworkProcessor().Boost_HaveAcceleration()) {
    _target = {};
    return;
  }
  const float lateral = Dot(OffsetTo(_car, *_target), _car.GetRoadSample().right);
  // Steers towards the follower's line, where overtaking steers away from it: 5 m to the side
  // gives 0.1. Within 0.25 m the bot is in front of it already.
  Steer(std::fabs(lateral) < 0.25f ? 0 : lateral * 0.02f);
}

void UtilityAIStateBlock::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  if (!IsAlive(_target)) _target = {};
  if (!_target || !IsAlive(_car) || !RoadPositionStatic::IsValid(_car.RoadState())) return;
  const Sample own = PredictRoad(_car, frameOffset);
  const Vec3 offset = PredictRoad(*_target, frameOffset).position - own.position;
  const float lateral = Dot(offset, own.right);
  // In a bend the bot puts up with 2 m of sideways distance instead of 0.5 m before it corrects
  // its line.
  const bool isTurning = std::fabs(_car.SteeringAngle()) > 2.5f;
  // A follower that is predicted to be ahead by then can't be blocked. The input stays straight
  // but the target is kept.
  if (Dot(offset, own.forward) > 0 || std::fabs(lateral) < (isTurning ? 2 : 0.5f)) return;
  input.strafeValue = ToStrafe(lateral * 0.02f);
}

// --- attack ---

void UtilityAIStateAttack::Settings::Describe(FieldTable& table) {
  UtilityStateSettings::Describe(table);
  table.Field("targetDistanceMax", &Settings::targetDistanceMax);
  table.Field("statistWeight", &Settings::statistWeight);
  table.Field("botWeight", &Settings::botWeight);
  table.Field("playerWeight", &Settings::playerWeight);
  table.Field("agressionFillTime", &Settings::agressionFillTime);
}

// The clock starts 5 seconds in the future, which keeps a new bot calm for that long.
UtilityAIStateAttack::UtilityAIStateAttack(CarController& car, const Settings& settings)
    : UtilityAITargetState(car, settings, UtilityAIType::Attack, 3),
      _settings(settings),
      _aggressionUpdateTime(Time::Now() + 5) {}

void UtilityAIStateAttack::UpdateAggressionLevel() {
  const auto elapsed = static_cast<float>(Time::Now() - _aggressionUpdateTime);
  // The time is left as it is during the wait; setting it here would end the wait at the next
  // call.
  if (elapsed <= 0) {
    _aggressionLevel = 0;
    return;
  }
  // Adds only the time since the last call: with a fill time of 5 s, each second brings 0.2. The
  // bound of 1 s keeps a tiny or zero fill time from dividing by zero.
  _aggressionLevel = Clamp01(_aggressionLevel + elapsed / std::max(_settings.agressionFillTime, 1.0f));
  _aggressionUpdateTime = Time::Now();
}

void UtilityAIStateAttack::CalmDown() {
  _aggressionLevel = 0;
  _aggressionUpdateTime = Time::Now();
}

bool UtilityAIStateAttack::IsInReach(const CarController& victim) const {
  const Vec3 offset = OffsetTo(_car, victim);
  const float ahead = Dot(_car.Object().Forward(), offset), side = Dot(_car.Object().Right(), offset);
  // The victim has to be well in front: 3 m to the side calls for at least 4.5 m ahead.
  if (LengthSquared(offset) > _settings.targetDistanceMax * _settings.targetDistanceMax || ahead < 0 ||
      side > 7 || ahead < 1.5f * std::fabs(side))
    return false;
  // The victim is reckoned 2 m/s slower than it is, so one that drives at the bot's own speed can
  // still be reached.
  const float closing = _car.CurrentSpeedMs() - (victim.CurrentSpeedMs() - 2);
  if (closing <= 0) return false;
  // From 2 to 5 m ahead counts as reached already. Otherwise a rival has to be caught before the
  // boost runs out: 12 m at 6 m/s takes 2 s. Background cars are exempt from this.
  const float reachTime = ahead > 2 && ahead < 5 ? 0 : ahead / closing;
  return IsBackground(victim) || reachTime <= _car.BoostManager().SpendDuration();
}

float UtilityAIStateAttack::EstimateWeight() {
  BeginEstimate();
  _target = {};
  if (!IsAttackEnabled()) return 0;
  UpdateAggressionLevel();
  if (IsBackground(_car)) return 0;
  const bool hasNitro = _car.BoostManager().AvailableCapacities() > 1;
  float best = 0;
  int nearest = 0;  // in steps of 4 m
  for (CarController* other : CarController::Instances()) {
    const bool isBackground = IsBackground(*other);
    if (other == &_car || IsTeammate(*other) || other->NetworkProcessor().Boost_HaveAcceleration() ||
        (!isBackground && !hasNitro) || !IsInReach(*other))
      continue;
    const float weight = isBackground             ? _settings.statistWeight
                         : other->IsHumanPlayer() ? _settings.playerWeight
                                                  : _settings.botWeight;
    const int bucket = ToInt(Length(OffsetTo(_car, *other)) * 0.25f);
    // The first car in reach is taken whatever its weight. After that a heavier one wins, and of
    // equal ones the one in a nearer 4 m step.
    if (_target && (weight < best || (weight == best && bucket >= nearest))) continue;
    best = weight;
    nearest = bucket;
    _target = other;
  }
  // Applied after the choice, so anger changes how much the bot wants to attack but not whom. Half
  // angry, a bot victim weighs 0.9 * 0.5 = 0.45.
  if (_target && !IsBackground(*_target)) best *= _aggressionLevel;
  return Blur(best);
}

void UtilityAIStateAttack::BurnAllNitro() {
  for (int charge = 0; charge < _car.BoostManager().AvailableCapacities(); ++charge) ApplyBoost();
}

void UtilityAIStateAttack::Process() {
  ApplyCachedInput(IsBusy());
  if (!_target || !ValidateProcessingPeriod()) return;
  // Anger starts from zero again with each decision, even if the victim turns out to be gone.
  CalmDown();
  if (IsAlive(_target)) {
    BurnAllNitro();
    const Vec3 offset = OffsetTo(_car, *_target);
    const float side = Dot(_car.Object().Right(), offset);
    // Returning from here is what keeps the target. A victim that has fallen behind, or is no
    // longer alive, is dropped at the end.
    if (Dot(_car.Object().Forward(), offset) >= 0) {
      Steer(std::fabs(side) > 0.25f ? side / 3 : 0);
      return;
    }
  }
  _target = {};
}

void UtilityAIStateAttack::ProcessNetwork(CarClientInput& input, int frameOffset) {
  input.strafeValue = 0;
  CalmDown();
  if (IsAlive(_target)) {
    BurnAllNitro();
    const Sample own = PredictRoad(_car, frameOffset);
    const Vec3 offset = PredictRoad(*_target, frameOffset).position - own.position;
    // Within 6 m the steering is sharper: 1.5 m to the side gives 0.5 there, but 0.15 from further
    // away.
    const float side = Dot(own.right, offset), reach = std::fabs(Dot(own.forward, offset)) < 6 ? 3 : 10;
    // Whether the victim is still ahead is judged by the present positions, while the steering
    // uses the predicted ones.
    if (Dot(OffsetTo(_car, *_target), _car.NetworkProcessor().CarPhysics_Forward()) > 0) {
      if (std::fabs(side) > 0.25f) input.strafeValue = ToStrafe(side / reach);
      return;
    }
  }
  _target = {};
}

}  // namespace zr
