#include "race/creatures/spider/spider.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/common/car_volumes.h"

namespace zr {

template struct Registered<SpiderController>;

void SpiderController::OnStarted() {
  attackDetector->onEnter.Add(this, &SpiderController::OnAttackDetectorEnter);
  if (const Road::PositionOnSpline below = FindLaneBelow())
    Object().SetPosition(PlaceAbove(*below.lane, below.splinePosition));
  _targetPosition = Object().Position();
}

Road::PositionOnSpline SpiderController::FindLaneBelow() const {
  constexpr float reach = 20;  // metres
  RayHit hit;
  if (PhysicsWorld::Main().RayCast({Object().Position(), -Vec3::Up()}, reach, Road::LayerMask(), hit))
    return Road::FindClosestLane(hit.point, std::numeric_limits<float>::max());
  LogError("Surface under spider was not found.");
  return {};
}

Vec3 SpiderController::PlaceAbove(const RoadLane& lane, float splinePosition) const {
  const Vec3 point = lane.GetPositionOnSpline(splinePosition).position;
  return {point.x, Object().Position().y, point.z};
}

void SpiderController::OnAttackDetectorEnter(CarController& car) {
  if (_victim || _state != State::Idle || car.Destructible()->IsUndamageable()) return;
  _victim.Choose(car);
  _state = State::VictimDetected;
}

void SpiderController::OnFrame() {
  const float dt = Time::Delta();
  if (Time::Now() >= _changeLineAttemptTime) {
    // Never during an attack, which would leave its car hanging.
    if (Random::Shared().Value() < laneChangePerSecProb && _state == State::Idle) _state = State::LaneChange;
    _changeLineAttemptTime = Time::Now() + 1;
  }
  if (_state != State::Idle && _victim.IsLost()) {
    _state = State::Idle;
    ResetAllVariables();
  }
  const State processed = _state;
  switch (_state) {
    case State::Idle: break;
    case State::VictimDetected: ProcessVictimDetected(dt); break;
    case State::MoveDown: ProcessMoveDown(dt); break;
    case State::MoveUp: ProcessMoveUp(dt); break;
    case State::LaneChange: ProcessLaneChange(dt); break;
  }
  _prevState = _state == State::Idle ? State::Idle : processed;
}

float SpiderController::DropTime() const { return attackClip->Length() / animator->StateSpeed(); }

// A standing car is infinitely far away in time, and is given up after the timeout.
void SpiderController::ProcessVictimDetected(float dt) {
  if (_prevState != _state) _victimDetectedTimeLeft = victimDetectedTimeout;
  const Vec3 way = ProjectOnPlane(attackPoint->Position() - _victim->Object().Position(), Vec3::Up());
  _timeBeforeMoveDown = Length(way) / _victim->CurrentSpeedMs() - DropTime();
  _victimDetectedTimeLeft -= dt;
  if (_victimDetectedTimeLeft <= 0) {
    _victim.Release();
    _state = State::Idle;
  } else if (_timeBeforeMoveDown <= 0) {
    animator->SetTrigger(attackTrigger);
    _timeBeforeMoveDown = stopped;
    _state = State::MoveDown;
  }
}

void SpiderController::ProcessMoveDown(float dt) {
  if (_prevState != _state) _moveDownTime = DropTime();
  if ((_moveDownTime -= dt) > 0) return;
  _victim.CarryAt(*eatPoint);
  _moveDownTime = stopped;
  _state = State::MoveUp;
}

void SpiderController::ProcessMoveUp(float dt) {
  if (_prevState != _state) _moveUpTime = attackClip->Length();
  if ((_moveUpTime -= dt) > 0) return;
  _victim->Destructible()->DoDamage(spiderDamage, {}, DamageType::Trap);
  _victim.Release();
  _moveUpTime = stopped;
  _state = State::Idle;
}

void SpiderController::ProcessLaneChange(float dt) {
  if (_prevState != _state) {
    const Road::PositionOnSpline below = FindLaneBelow();
    if (!below) return;
    const std::vector<RoadLane>& lanes = below.lane->segment->Lanes();
    const int other = RandomExcept(0, static_cast<int>(lanes.size()), below.lane->indexInSegment);
    _targetPosition = PlaceAbove(lanes[static_cast<size_t>(other)], below.splinePosition);
    _wayFraction = dt;
  }
  Object().SetPosition(Lerp(Object().Position(), _targetPosition, _wayFraction));
  if ((_wayFraction += dt) < 1) return;
  _wayFraction = 1;
  _state = State::Idle;
}

int SpiderController::RandomExcept(int min, int max, int excluded) {
  const int drawn = Random::Shared().Range(min, max);
  return drawn == excluded ? std::clamp((excluded + 1) % max, min, max) : drawn;
}

void SpiderController::ResetAllVariables() {
  _victim.Release();
  _timeBeforeMoveDown = _victimDetectedTimeLeft = _moveDownTime = _moveUpTime = stopped;
  _wayFraction = 1;
}

void SpiderController::Describe(FieldTable& table) {
  using T = SpiderController;
  table.Field("spiderDamage", &T::spiderDamage).Field("victimDetectedTimeout", &T::victimDetectedTimeout);
  table.Field("laneChangePerSecProb", &T::laneChangePerSecProb).Field("attackDetector", &T::attackDetector);
  table.Field("attackPoint", &T::attackPoint).Field("eatPoint", &T::eatPoint);
  table.Field("animator", &T::animator).Field("attackClip", &T::attackClip);
}

}  // namespace zr
