/*
 * Takes a crocodile through an attack in numbered steps. CrocoMain picks the car and sets Step1;
 * CrocoState then runs the current step once a frame, turns the head, pulls the car in and leads
 * the gaze back. CrocoLook does the turning late in the frame, from the target and weight that the
 * steps set. CrocoState's target and CrocoMain's victim belong together: once the victim is lost,
 * the target is cleared and the attack winds down through Step6.
 */
#include "race/creatures/gators/croco.h"

#include <utility>

#include "platform/animation/animator.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<CrocoMain>;
template struct Registered<CrocoLook>;
template struct Registered<CrocoState>;

// --- CrocoMain ---

void CrocoMain::OnCreated() {
  BitingCreature::OnCreated();
  crocoState = Get<CrocoState>();
}

void CrocoMain::OnBiteVolume1Enter(CarController& car) {
  if (crocoState->IsDragging()) return;
  onTrigger = true;
  crocoState->target = car.Object();
  // Two cars side by side enter in the same step.
  if (crocoState->state != CrocoState::State::Step1) crocoState->ChangeCurrentState(CrocoState::State::Step1);
  // Set even when Step1 is already due, so that the later of two cars replaces both the target and
  // the victim.
  _biteFsm.victim.Choose(car);
}

// --- CrocoLook ---

Quat CrocoLook::XLookRotation(const Vec3& direction) const {
  return Quat::LookAlong(direction, -Vec3::Up()) * Quat::Euler(offset);
}

// No clip has to write the bone, so the last frame's turn is taken back here.
void CrocoLook::OnFrame() {
  // Without this a weight of 0.5 would not hold the bone halfway: of 40° it would turn 20°, then
  // 30°, then 35°. The exchange makes sure that a saved turn is taken back only once.
  if (const std::optional<Quat> rotation = std::exchange(_unturned, {})) bone->SetLocalRotation(*rotation);
}

void CrocoLook::OnLateFrame() {
  if (!target || weight <= 0) return;
  _unturned = bone->LocalRotation();
  bone->SetRotation(Lerp(bone->Rotation(), XLookRotation(LookDirection(*target)), weight));
}

void CrocoLook::Describe(FieldTable& table) {
  table.Field("bone", &CrocoLook::bone).Field("offset", &CrocoLook::offset);
  table.Priority(1);  // after the steps, which pull the car to the mouth where it was last shown
}

// --- CrocoState ---

void CrocoState::OnStarted() {
  _crocoMain = Get<CrocoMain>();
  _crocoLook = Get<CrocoLook>();
  _animator = Get<Animator>();
  state = State::Step0;
  if (_animator)
    _animator->onEvent.Add(this, [this](const std::string& event) {
      // inAction is set in Step1 and cleared in Step9, so a clip's event can't bring the idle
      // sound into an attack.
      if (event == "Step0" && !inAction) Step0();
      if (event == "StopAnimations") _crocoMain->StopAnimations();
    });
}

void CrocoState::OnFrame() {
  if (target && (!_crocoMain->Prey() || _crocoMain->Prey().IsLost())) {
    _crocoMain->StopAnimations();
    // The gaze is cleared only while it is on the car itself. From Step4 on it follows the helper
    // point, which LookBack still needs.
    if (std::exchange(target, {}) == _crocoLook->target) _crocoLook->target = {};
    // Set directly, because ChangeCurrentState would log an error if Step6 were already running.
    // Step6 then acts in this same frame.
    state = State::Step6;
  }
  StateActions(state);
}

void CrocoState::ChangeCurrentState(State next) {
  // The new state is set in either case; setting the same one again is only logged.
  if (std::exchange(state, next) == next) LogError("st == state");
}

void CrocoState::StateActions(State current) {
  // A step that changes the state ends there, and the next one acts in the following frame. Step0
  // and Step10 have nothing to do per frame.
  switch (current) {
    case State::Step1: return Step1();
    case State::Step2: return Step2();
    case State::Step3: return Step3();
    case State::Step4: return Step4();
    case State::Step5: return Step5();
    case State::Step6: return Step6();
    case State::Step7: return Step7();
    case State::Step8: return Step8();
    case State::Step9: return Step9();
    case State::Step0:
    case State::Step10: return;
  }
}

void CrocoState::Step0() { _crocoMain->ProcessSound("idle"); }

void CrocoState::Step1() {
  constexpr float lookAhead = 2;  // metres
  if (target) {
    inAction = true;
    // Fixed at the start of the attack, as the place to which LookBack later leads the gaze.
    _endPosition = _crocoLook->bone->Position() - _crocoLook->bone->Right() * lookAhead;
    _crocoLook->target = target;
    if (_animator) _animator->SetTrigger("open");
    _crocoMain->ProcessSound("attack");
  }
  ChangeCurrentState(State::Step2);
}

void CrocoState::Step2() {
  _crocoLook->weight = myTimer.LookingTiming();
  if (_crocoLook->weight < 0.5f || !_animator) return;
  _animator->SetTrigger("close");
  ChangeCurrentState(State::Step3);
}

void CrocoState::Step3() {
  _crocoLook->weight = myTimer.LookingTiming();
  const bool hasTurned = _crocoLook->weight >= 1;
  if (_crocoMain->onTrigger && hasTurned) {
    _crocoMain->StarAction();
    // Has to come before Step5, whose LookBack uses the point unchecked.
    CreatHeperPoint();
    ChangeCurrentState(State::Step4);
  } else if (!_crocoMain->onTrigger && !hasTurned) {
    ChangeCurrentState(State::Step6);
  }
}

void CrocoState::Step4() {
  // The look timer has measured the turn of the head and now measures the pull, so it has to start
  // afresh.
  ResetTimers();
  ChangeCurrentState(State::Step5);
}

void CrocoState::Step5() {
  const bool hasArrived = PullTowards(*target, *carLink, myTimer.LookingTiming());
  LookBack();
  if (!hasArrived) return;
  _crocoMain->Bax();
  target = {};  // the car goes back to its pool, or drives on
  ChangeCurrentState(State::Step6);
}

void CrocoState::Step6() {
  // A target is still set when Step3 gave up the attack, but not after Step5, which clears it.
  if (target) PullTowards(*target, *carLink, myTimer.LookingTiming());
  if (_pointForLookBack) LookBack();
  // Falls by 1 a second, so a weight of 0.6 fades in 0.6 s. The lower limit makes it exactly 0,
  // which the comparison below relies on.
  _crocoLook->weight = std::fmax(_crocoLook->weight - Time::Delta(), 0);
  if (_crocoLook->weight == 0) ChangeCurrentState(State::Step7);
}

void CrocoState::Step9() {
  target = {};
  inAction = false;
  ResetTimers();
  ChangeCurrentState(State::Step0);
}

void CrocoState::CreatHeperPoint() {
  // Created at the first attack and used again in later ones.
  if (!_pointForLookBack) _pointForLookBack = SceneObject::Create("pointForLookBack", Object());
  _startPosition = target->Position();
  _pointForLookBack->SetPosition(_startPosition);
  _crocoLook->target = _pointForLookBack;
}

void CrocoState::LookBack() {
  _pointForLookBack->SetPosition(Lerp(_startPosition, _endPosition, myTimer.BackTiming()));
}

void CrocoState::ResetTimers() {
  myTimer.ResetLookTimer();
  myTimer.ResetBackTimer();
}

void CrocoState::Describe(FieldTable& table) {
  table.Field("myTimer", &CrocoState::myTimer).Field("carLink", &CrocoState::carLink);
}

}  // namespace zr
