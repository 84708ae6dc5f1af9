/*
 * Adds timed effects to buttons and other interface objects: pulses, delayed clicks, animator
 * states, triggers and objects that switch off or destroy themselves. Most of it follows one
 * pattern, in which an event starts a routine that waits and then acts. ButtonWithVFX and
 * UIButtonPressedOnUpAnimation also keep the handles of their routines, and use them to hold back
 * clicks or state changes until the running effect is over.
 */
#include "ui/framework/screens/button_effects.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/canvas/graphic.h"
#include "platform/maths/random.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

template struct Registered<ButtonWithVFX>;
template struct Registered<UIButtonPressedOnUpAnimation>;
template struct Registered<HoldButton>;
template struct Registered<DisableOnButtonHold>;
template struct Registered<AnimatorFinishClipListenerComponent>;
template struct Registered<AnimationTriggerAfterRandomDelay>;
template struct Registered<UIVfxHolder>;
template struct Registered<DestroyOnCondition>;
template struct Registered<UIDisableGameObject>;

// --- ButtonWithVFX ---

void ButtonWithVFX::Describe(FieldTable& table) {
  // The base fields are described as well, so the template can still set what a plain Button has.
  Button::Describe(table);
  table.Field("vfxObject", &ButtonWithVFX::_vfxObject, "none");
  table.Field("vfxDuration", &ButtonWithVFX::_vfxDuration);
  table.Field("clickDelay", &ButtonWithVFX::_clickDelay);
  table.Field("tweenTarget", &ButtonWithVFX::_tweenTarget, "here");
  table.Field("tweenScale", &ButtonWithVFX::_tweenScale);
  table.Field("tweenScaleDuration", &ButtonWithVFX::_tweenScaleDuration);
}

void ButtonWithVFX::OnCreated() {
  // Taken once at creation, before any pulse, so that a half-grown size never becomes the resting
  // scale.
  if (_tweenTarget) _initialScale = _tweenTarget->LocalScale();
}

// Clears what an interrupted press may have left: the pulse is finished, empty handles let the
// next click through, and the effect is hidden even if ShowEffect never reached its last line.
void ButtonWithVFX::OnEnabled() {
  _pulse.Complete();
  _effect = _click = {};
  SetActiveSafe(_vfxObject, false);
}

void ButtonWithVFX::OnPointerClick(PointerEvent& event) {
  // Clicks are dropped until both routines are over, so the longer time counts. With an effect of
  // 0.5 seconds and a delay of 0.2, a second click at 0.3 is ignored although the first has
  // already been passed on.
  if (_effect.IsRunning() || _click.IsRunning()) return;
  _pulse.Complete();
  if (_tweenTarget) {
    auto show = [this](const Vec3& scale) {
      if (_tweenTarget) _tweenTarget->SetLocalScale(scale);
    };
    // Each of the two loops gets half the time: 0.2 seconds make two of 0.1. The goal is an
    // absolute scale on all three axes, not a factor of the initial one.
    _pulse = Tween::Run(this, _initialScale, Vec3::One() * _tweenScale, _tweenScaleDuration / 2, show)
                 .SetLoops(2, true);
  }
  _effect = StartRoutine(ShowEffect());
  _click = StartRoutine(ClickLater(event));
}

Routine ButtonWithVFX::ShowEffect() {
  SetActiveSafe(_vfxObject, true);
  co_await Seconds(_vfxDuration);
  SetActiveSafe(_vfxObject, false);
}

// Takes the event by value, because a reference could dangle once the wait begins and the caller
// has returned. Button's own click handling runs only after the delay.
Routine ButtonWithVFX::ClickLater(PointerEvent event) {
  co_await Seconds(_clickDelay);
  Button::OnPointerClick(event);
}

void ButtonWithVFX::SetChildImagesColor(const Color& color) {
  if (!_vfxObject) return;
  for (const Ref<Image>& image : _vfxObject->GetAllInChildren<Image>(true)) image->color = color;
}

// --- UIButtonPressedOnUpAnimation ---

void UIButtonPressedOnUpAnimation::OnCreated() {
  _selectable = Get<Selectable>();
  _selectable->transition = Selectable::Transition::None;
  _animator = Get<Animator>();
  _lastInteractable = true;
}

void UIButtonPressedOnUpAnimation::OnPointerDown(PointerEvent&) {
  // A press that begins on a disabled control doesn't count, but a second touch can't cancel one
  // already held.
  _isPressed = _isPressed || _lastInteractable;
}

void UIButtonPressedOnUpAnimation::OnPointerUp(PointerEvent& event) {
  // A release that ends a drag plays nothing, so scrolling a list by its buttons leaves them
  // still.
  if (_isPressed && _lastInteractable && !event.dragging) _press = StartRoutine(PlayPressed());
  _isPressed = false;
}

Routine UIButtonPressedOnUpAnimation::PlayPressed() {
  _animator->Play("Pressed");
  // The routine lasts as long as the clip, and OnFrame reads that as the press still being shown.
  co_await Seconds(_animator->ClipLength("Pressed"));
}

void UIButtonPressedOnUpAnimation::OnFrame() {
  bool interactable = _selectable->IsInteractable();
  // A change during the press is put off, not lost: _lastInteractable keeps the old value, so the
  // first frame after the clip still sees the difference. If the control is disabled 0.1 seconds
  // into a clip of 0.3, "Disabled" plays once the clip is over.
  bool changed = _lastInteractable != interactable && !_press.IsRunning();
  // The second test catches an animator that stands in "Disabled" although the control is usable
  // and no change was noticed.
  if (!changed && !(interactable && _animator->IsInState("Disabled"))) return;
  _lastInteractable = interactable;
  _animator->Play(interactable ? "Normal" : "Disabled");
}

// --- the small ones ---

void DisableOnButtonHold::Describe(FieldTable& table) {
  table.Field("targets", &DisableOnButtonHold::_targets, "none");
}

void DisableOnButtonHold::SetInteractable(bool interactable) {
  for (const Ref<Button>& button : _targets)
    if (button) button->interactable = interactable;
}

// The object and its animator are switched on before the wait, since the animator has to run to
// reach "Idle".
void AnimatorFinishClipListenerComponent::StartDefaultAnimationOnEnable(std::function<void()> onIdle) {
  Object().SetActive(true);
  animator->SetEnabled(true);
  StartRoutine(WaitForIdle(std::move(onIdle)));
}

// Asks once a frame. An animator already in "Idle" leads to the callback without a frame's wait;
// one that never gets there keeps the routine waiting.
Routine AnimatorFinishClipListenerComponent::WaitForIdle(std::function<void()> onIdle) {
  while (!animator->IsInState("Idle")) co_await NextFrame();
  if (onIdle) onIdle();
}

void AnimationTriggerAfterRandomDelay::Describe(FieldTable& table) {
  table.Field("minDelaySeconds", &AnimationTriggerAfterRandomDelay::_minDelaySeconds);
  table.Field("maxDelaySeconds", &AnimationTriggerAfterRandomDelay::_maxDelaySeconds);
  table.Field("triggerName", &AnimationTriggerAfterRandomDelay::_triggerName);
}

void AnimationTriggerAfterRandomDelay::Restart() { StartRoutine(TriggerLater()); }

Routine AnimationTriggerAfterRandomDelay::TriggerLater() {
  // The delay is drawn anew for each run, so objects with the same settings don't move in step.
  // The animator is checked only after the wait, as it may have gone by then.
  co_await Seconds(Random::Shared().Range(_minDelaySeconds, _maxDelaySeconds));
  if (_animator) _animator->SetTrigger(_triggerName);
}

void UIVfxHolder::UIVfx::Describe(FieldTable& table) {
  table.Field("VfxType", &UIVfx::VfxType);
  table.Field("VfxObject", &UIVfx::VfxObject);
  table.Field("Animation", &UIVfx::Animation, "none");
  table.Field("Clip", &UIVfx::Clip);
}

void UIVfxHolder::Describe(FieldTable& table) { table.Field("Vfxs", &UIVfxHolder::Vfxs, "x0"); }

// Only the first entry of a type is switched, and a type without an entry is ignored. The object
// is activated before its clip is played.
void UIVfxHolder::VfxSetActive(VfxTypes type, bool active) {
  auto vfx =
      std::find_if(Vfxs.begin(), Vfxs.end(), [type](const UIVfx& entry) { return entry.VfxType == type; });
  if (vfx == Vfxs.end()) return;
  SetActiveSafe(vfx->VfxObject, active);
  if (active && vfx->Animation) vfx->Animation->Play(vfx->Clip);
}

void UIVfxHolder::DisableAllVfxs() {
  for (const UIVfx& vfx : Vfxs) SetActiveSafe(vfx.VfxObject, false);
}

void DestroyOnCondition::Describe(FieldTable& table) {
  table.Field("destroyCondition", &DestroyOnCondition::_destroyCondition);
}

// Checked each time the object is enabled, so a tutorial that ends while it is on takes effect at
// the next enabling.
void DestroyOnCondition::OnEnabled() {
  if (_destroyCondition == Condition::CompleteTutorial && !Tutorial().EnableTutorial())
    Destroy(Ref<SceneObject>(Object()));
}

void DestroyOnCondition::OnDisabled() {
  // Switched off itself, not with a parent.
  if (_destroyCondition == Condition::DestroyScreenOnCloseAfterRaceEnd && !Object().IsActive() &&
      RaceEndController::Instance() && PlayerContext::Player().isRaceEnded)
    ScreenController::Instance().DestroyScreen(Get<BaseScreen>());
}

void UIDisableGameObject::OnCreated() {
  // One listener serves both kinds of player, and either may be absent. The event's name has to
  // match exactly; other events are ignored.
  auto listen = [this](const std::string& event) {
    if (event == "SetDisableFromAnimation") SetDisableFromAnimation();
  };
  if (Ref<Animator> animator = Get<Animator>()) animator->onEvent.Add(this, listen);
  if (Ref<ClipPlayer> player = Get<ClipPlayer>()) player->onEvent.Add(this, listen);
}

}  // namespace zr
