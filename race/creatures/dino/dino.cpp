/*
 * Runs the attack as a timed coroutine. A car that enters the detector on the faced side becomes
 * _victim, and Strike waits for the right moment, seizes the car and destroys it. DropVictim ends
 * a strike on every path and sets the state back to Idle. A tail hit breaks the strike off and
 * starts Turn, and _state keeps the two apart.
 */
#include "race/creatures/dino/dino.h"

#include <limits>

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"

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
  // The animator's own flag gives the first side. It is read before ShowShadows, which chooses by
  // it.
  _turned = animator->GetBool(turnedFlag);
  ShowShadows();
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

bool DinoController::IsReady() const {
  return _state == State::Idle && !_victim && Time::Now() >= _restUntil;
}

void DinoController::DetectVictim(CarController& car) {
  if (car.Destructible()->IsUndamageable()) return;  // it would be seized, and survive
  // A direct call can come in mid-strike, so the old car is let go before _victim takes the new
  // one.
  DropVictim();
  _victim.Choose(car);
  _strike = StartRoutine(Strike());
}

Routine DinoController::Strike() {
  // With a cooldown of 3 and a watch given up after 2 seconds, the next car is accepted 1 second
  // later.
  _restUntil = Time::Now() + cooldown;
  _state = State::VictimDetected;
  const double watchedUntil = Time::Now() + victimDetectedTimeout;
  const float halfClip = attackClip->Length() / eatStateTime * 0.5f;  // until the jaws are lowest
  // A standing car is infinitely far away in time, and is given up when the watch ends.
  while (Distance(_victim->Object().Position(), attackPoint->Position()) / _victim->CurrentSpeedMs() >
         halfClip) {
    // The arrival time is worked out anew in each frame. With halfClip at 0.5, a car 15 m away at
    // 20 m/s needs 0.75 s and is waited for; at 10 m it needs 0.5 s and the strike begins.
    co_await NextFrame();
    if (Time::Now() >= watchedUntil) {
      DropVictim();
      co_return;
    }
  }
  animator->SetTrigger(attackTrigger);
  _state = State::MoveDown;
  co_await Seconds(halfClip);
  _victim.CarryAt(*chops->eatPoint);
  _victim.SwitchPhysicsOff();
  _state = State::MoveUp;
  co_await Seconds(halfClip);
  _victim->Destructible()->DoDamage(std::numeric_limits<float>::max(), {}, DamageType::Trap);
  DropVictim();
}

void DinoController::DropVictim() {
  // Stopped first, so that the routine can't go on with a released car. This also runs with no
  // strike under way, as when the tail is hit in Idle.
  _strike.Stop();
  _victim.ReleaseOntoRoad();
  _state = State::Idle;
}

void DinoController::OnFrame() {
  if (_victim.IsLost()) DropVictim();
}

// While it turns it doesn't begin anew.
void DinoController::OnTailRunOver(bool turned) {
  _turned = turned;
  ShowShadows();
  if (_state == State::Rotation) return;
  DropVictim();
  StartRoutine(Turn());
}

Routine DinoController::Turn() {
  _state = State::Rotation;
  animator->SetBool(turnedFlag, _turned);
  // A 3 s clip in a state of speed 1.5 takes 2 s. Until then IsReady refuses cars.
  co_await Seconds(turnClip->Length() / animator->StateSpeed(animator->GetLayerIndex(turnLayerName)));
  _state = State::Idle;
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
