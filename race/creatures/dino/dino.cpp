#include "race/creatures/dino/dino.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<DinoAttackDetector>;
template struct Registered<DinoChops>;
template struct Registered<DinoTail>;
template struct Registered<DinoController>;

void DinoController::OnCreated() {
  tail->onRunOver.Add(this, &DinoController::OnTailRunOver);
  leftDetector->onEnter.Add(this, &DinoController::OnLeftAttackDetectorCollision);
  rightDetector->onEnter.Add(this, &DinoController::OnRightAttackDetectorCollision);
}

void DinoController::OnStarted() {
  _turned = animator->GetBool(turnedFlag);
  ShowShadows();
  _turnAnimatorLayerIndex = animator->GetLayerIndex(turnLayerName);
  _eatAnimationTime = attackClip->Length() / eatStateTime * 0.5f;
}

void DinoController::ShowShadows() const {
  SetActiveSafe(leftShadow, _turned);
  SetActiveSafe(rightShadow, !_turned);
}

void DinoController::OnLeftAttackDetectorCollision(CarController& car) {
  if (!_turned && IsReady()) DetectVictim(car);
}

void DinoController::OnRightAttackDetectorCollision(CarController& car) {
  if (_turned && IsReady()) DetectVictim(car);
}

void DinoController::DetectVictim(CarController& car) {
  if (car.Destructible()->IsUndamageable()) return;  // it would be seized, and survive
  _victim.Choose(car);
  _state = State::VictimDetected;
}

void DinoController::OnTailRunOver(bool turned) {
  _turned = turned;
  ShowShadows();
  DropVictim();
  _state = State::Rotation;
}

void DinoController::OnFrame() {
  const float dt = Time::Delta();
  if (_cooldownLeftSec > 0) _cooldownLeftSec -= dt;
  if (_state != State::Idle && _victim.IsLost()) {
    _state = State::Idle;
    ResetAllVariables();
  }
  const State processed = _state;
  switch (_state) {
    case State::Idle: break;
    case State::VictimDetected: ProcessVictimDetectedState(dt); break;
    case State::MoveDown: ProcessMoveDownState(dt); break;
    case State::MoveUp: ProcessMoveUpState(dt); break;
    case State::Rotation: ProcessRotationState(dt); break;
  }
  // A tail that is run over in the frame in which a turn ends begins another one.
  _prevState = _state == State::Idle ? State::Idle : processed;
}

// A standing car is infinitely far away in time, and is given up when the watch ends.
void DinoController::ProcessVictimDetectedState(float dt) {
  if (_prevState != _state) {
    _cooldownLeftSec = cooldown;
    _victimDetectionStateTimeLeft = victimDetectedTimeout;
  }
  _victimDetectionStateTimeLeft -= dt;
  _timeBeforeMoveDown =
      Distance(_victim->Object().Position(), attackPoint->Position()) / _victim->CurrentSpeedMs() -
      _eatAnimationTime;
  if (_victimDetectionStateTimeLeft <= 0) {
    _victim.Release();
    _state = State::Idle;
  } else if (_timeBeforeMoveDown <= 0) {
    animator->SetTrigger(attackTrigger);
    _timeBeforeMoveDown = stopped;
    _moveDownTime = _moveUpTime = _eatAnimationTime;
    _state = State::MoveDown;
  }
}

void DinoController::ProcessMoveDownState(float dt) {
  if ((_moveDownTime -= dt) > 0) return;
  _victim.CarryAt(*chops->eatPoint);
  _victim.SwitchPhysicsOff();
  _state = State::MoveUp;
}

void DinoController::ProcessMoveUpState(float dt) {
  if ((_moveUpTime -= dt) > 0) return;
  _victim->Destructible()->DoDamage(std::numeric_limits<float>::max(), {}, DamageType::Trap);
  DropVictim();
  _state = State::Idle;
}

void DinoController::ProcessRotationState(float dt) {
  if (_prevState != _state) {
    animator->SetBool(turnedFlag, _turned);
    _turnTime = turnClip->Length() / animator->StateSpeed(_turnAnimatorLayerIndex);
  }
  if ((_turnTime -= dt) > 0) return;
  _turnTime = stopped;
  _state = State::Idle;
}

void DinoController::DropVictim() {
  _victim.ReleaseOntoRoad();
  _moveUpTime = _timeBeforeMoveDown = _moveDownTime = stopped;
}

void DinoController::ResetAllVariables() {
  DropVictim();
  _turnTime = stopped;
}

void DinoChops::Describe(FieldTable& table) { table.Field("eatPoint", &DinoChops::eatPoint); }

void DinoController::Describe(FieldTable& table) {
  using T = DinoController;
  table.Field("animator", &T::animator).Field("attackClip", &T::attackClip).Field("turnClip", &T::turnClip);
  table.Field("eatStateTime", &T::eatStateTime).Field("tail", &T::tail).Field("chops", &T::chops);
  table.Field("attackPoint", &T::attackPoint);
  table.Field("leftDetector", &T::leftDetector).Field("rightDetector", &T::rightDetector);
  table.Field("leftShadow", &T::leftShadow).Field("rightShadow", &T::rightShadow);
  table.Field("cooldown", &T::cooldown).Field("victimDetectedTimeout", &T::victimDetectedTimeout);
}

}  // namespace zr
