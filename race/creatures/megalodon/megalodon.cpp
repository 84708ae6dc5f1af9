/*
 * The local player's car entering the bite volume gives the attack its target. The states, run
 * once per frame, then wait for the car to come within reach, pull it into the mouth, bite, hold
 * and swim on. Prey and target are kept by two components but belong together, and a target whose
 * prey is missing is dropped. The attack also sets the speed of MoveToPoint, which does the
 * swimming.
 */
#include "race/creatures/megalodon/megalodon.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/megalodon/move_to_point.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<ColliderMoveToPoint>;
template struct Registered<MegalodonMain>;
template struct Registered<MegalodonState>;
template struct Registered<FastOrSlowAnimation>;
template struct Registered<MegalodonSkinType>;

// --- ColliderMoveToPoint ---

void ColliderMoveToPoint::OnStarted() { SetActiveSafe(effect, false); }

void ColliderMoveToPoint::Report(const Collider& other, const Notification<CarController&>& event) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || !car->Driver() || !PlayerContext::IsPlayer(*car->Driver()) || !effect) return;
  effect->SetActive(true);
  StartRoutine(HideEffect());
  // A wreck still shows the effect, but it isn't reported as prey.
  if (car->IsAlive()) event.SafetyInvoke(*car->GetCarController());
}

Routine ColliderMoveToPoint::HideEffect() {
  co_await Seconds(duration);
  SetActiveSafe(effect, false);
}

void ColliderMoveToPoint::Describe(FieldTable& table) {
  table.Field("effect", &ColliderMoveToPoint::effect).Field("duration", &ColliderMoveToPoint::duration);
}

// --- MegalodonMain ---

void MegalodonMain::OnCreated() {
  megalodonState = Get<MegalodonState>();
  BitingCreature::OnCreated();
}

void MegalodonMain::OnBiteVolume1Enter(CarController& car) {
  onTrigger = true;
  // The state's OnFrame drops a target that has no prey, so target and victim both have to be set
  // before the next frame.
  megalodonState->target = car.Object();
  megalodonState->ChangeCurrentState(MegalodonState::State::Step0);
  _biteFsm.victim.Choose(car);
}

void MegalodonMain::OnBiteExitTrigger(CarController& car) {
  BitingCreature::OnBiteExitTrigger(car);
  megalodonState->target = {};
}

// --- MegalodonState ---

void MegalodonState::OnCreated() {
  megalodonMain = Get<MegalodonMain>();
  moveToPoint = Get<MoveToPoint>();
  // Read before Pull overwrites the speed; SwimOn works from this value.
  startMoveSpeed = moveToPoint->moveSpeed;
  myTimer.lookTime = magnitTime;
}

void MegalodonState::OnFrame() {
  if (target && (!megalodonMain->Prey() || megalodonMain->Prey().IsLost())) {
    megalodonMain->StopAnimations();
    target = {};
    // Pull would reach through the missing prey, so its state is left before StateActions runs,
    // and SwimOn resets speed and timers in this same frame. BiteWhenNear needs no such help, as
    // it just waits while there is no target.
    if (state == State::Step2) state = State::Step4;
  }
  StateActions(state);
}

void MegalodonState::ChangeCurrentState(State next) {
  // The new state is taken even when it equals the old one; that case is merely logged.
  if (std::exchange(state, next) == next) LogError("st == state");
}

void MegalodonState::StateActions(State current) {
  switch (current) {
    case State::None: return;
    case State::Step0: return LockOn();
    case State::Step1: return BiteWhenNear();
    case State::Step2: return Pull();
    case State::Step3: return Hold();
    case State::Step4: return SwimOn();
  }
}

// It is still active when a car that got away comes back.
void MegalodonState::LockOn() {
  // Stays set until SwimOn, so the idle sound isn't started again in the middle of an attack.
  if (!std::exchange(active, true)) megalodonMain->ProcessSound("idle");
  ChangeCurrentState(State::Step1);
}

void MegalodonState::BiteWhenNear() {
  if (!target) return;
  curDist = Distance(target->Position(), Object().Position());
  if (curDist >= minDistatance) return;
  megalodonMain->StarAction();
  megalodonMain->ProcessSound("attack");
  ChangeCurrentState(State::Step2);
}

void MegalodonState::Pull() {
  constexpr float swimSpeed = 10;   // metres per second
  constexpr float holdTime = 0.3f;  // seconds
  moveToPoint->moveSpeed = swimSpeed;
  // The state comes back here frame after frame, until PullTowards reports that the pull is done.
  if (!PullTowards(megalodonMain->Prey()->Object(), *carLink, myTimer.LookingTiming())) return;
  megalodonMain->Bax();
  // A target left in place would make OnFrame stop the animations as soon as the prey is gone.
  target = {};  // the car goes back to its pool, or drives on
  myTimer.countDown = holdTime;
  ChangeCurrentState(State::Step3);
}

void MegalodonState::Hold() {
  if (myTimer.CountDown() <= 0) ChangeCurrentState(State::Step4);
}

void MegalodonState::SwimOn() {
  target = {};
  myTimer.ResetLookTimer();
  myTimer.countDown = 0;
  // Worked out from the start speed and not from the current one, so repeated attacks don't slow
  // the shark further: 10 m/s give 5 after each of them.
  moveToPoint->moveSpeed = startMoveSpeed * 0.5f;
  // None has no action, so the attack rests until a car enters the volume again.
  ChangeCurrentState(State::None);
  active = false;
}

void MegalodonState::Describe(FieldTable& table) {
  using T = MegalodonState;
  table.Field("magnitTime", &T::magnitTime)
      .Field("minDistatance", &T::minDistatance)
      .Field("carLink", &T::carLink);
}

// --- its look ---

void FastOrSlowAnimation::OnStarted() {
  Get<Animator>()->SetTrigger(animationType == AnimationType::Fast ? "moveFast" : "moveSlow");
}

void FastOrSlowAnimation::Describe(FieldTable& table) {
  table.Field("animationType", &FastOrSlowAnimation::animationType);
}

void MegalodonSkinType::OnStarted() {
  // The mesh to hide is that of the skin not chosen. The names have to be compared whole, because
  // one is the tail of the other.
  const std::string_view other = skinType == SkinType::Mecha ? "Megalodon_mesh" : "Mecha_Megalodon_mesh";
  for (SceneObject* child : Object().Children())
    if (child->name == other) child->SetActive(false);
}

void MegalodonSkinType::Describe(FieldTable& table) { table.Field("skinType", &MegalodonSkinType::skinType); }

}  // namespace zr
