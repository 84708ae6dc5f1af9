/*
 * Prepares the garage's scene for a screen, dims it on request, and plays a button's animation.
 * OnShow fetches the platforms' mover and enables it, Fade blocks its drags while the scene is
 * dimmed, and OnHide lets go of it.
 */
#include "ui/screens/garage/menu/garage_screen_controller.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/gameplay/pickups/power_up_animation_manager.h"
#include "ui/screens/garage/gestures/garage_platforms_mover.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"

namespace zr {

template struct Registered<GarageNewLabelCollection>;
template struct Registered<GarageScreenController>;
template struct Registered<GarageEventsPopupButton>;

void GarageScreenController::Fade(bool on) {
  _fadeTween.Kill();
  if (_platformMover) _platformMover->SetIsEnabled(!on);
  // The overlay has to be active before its alpha rises, and on the way out it is switched off
  // only when the tween is complete.
  if (on) SetActiveSafe(_garageFade, true);
  // Starting from the present alpha lets a fade that was interrupted turn back without a jump.
  _fadeTween =
      Tween::Run(this, _garageFade->color.a, on ? _fadeLevel : 0.0f, _fadeDuration, [this](float alpha) {
        _garageFade->SetAlpha(alpha);
      }).OnComplete([this, on] { SetActiveSafe(_garageFade, on); });
}

void GarageScreenController::OnShow() {
  if (const Ref<PowerUpAnimationManager> powerUps = PowerUpAnimationManager::Instance())
    powerUps->DetachCamera();
  LogInfo("race garage manager::{0}", RaceGarageManager::Instance()->Name());
  // GarageLink listens for this state to put the player's cars back on the platforms.
  RaceGarageManager::Instance()->SetState(GarageState::Garage);
  _platformMover = GaragePlatformsManager::Instance()->GetGarageCamera();
  _platformMover->SetIsEnabled(true);
  for (const Ref<GarageNewLabel>& label : _newLabels) label->Repaint();
}

void GarageScreenController::OnHide() {
  SetActiveSafe(_garageFade, false);
  // The reference is emptied as the mover is disabled, so a later Fade(false) can't enable it
  // again behind a hidden screen.
  if (_platformMover) std::exchange(_platformMover, {})->SetIsEnabled(false);
}

void GarageScreenController::Describe(FieldTable& table) {
  using T = GarageScreenController;
  BaseScreen::Describe(table);
  table.Field("newLabels", &T::_newLabels).Field("garageFade", &T::_garageFade);
  table.Field("fadeLevel", &T::_fadeLevel).Field("fadeDuration", &T::_fadeDuration);
  table.Field("carInfoChangeAnimator", &T::_carInfoChangeAnimator, "none")
      .Field("onChangeAnim", &T::_onChangeAnim);
}

void GarageEventsPopupButton::OnEnabled() {
  Get<Button>()->onClick.Add(this, &GarageEventsPopupButton::OnClick);
}

void GarageEventsPopupButton::OnDisabled() {
  if (const Ref<Button> button = Get<Button>()) button->onClick.RemoveAll();
  // A trigger that has not been used yet must not start the animation when the button comes back.
  if (_animator) _animator->ResetTrigger(_trigger);
}

void GarageEventsPopupButton::OnClick() {
  // A click does nothing while the animation is already in its active state, so tapping again
  // doesn't restart it.
  if (!_animator || _trigger.empty() || _animator->IsInState(_activeStateName)) return;
  _animator->ResetTrigger(_trigger);
  _animator->SetTrigger(_trigger);
}

void GarageEventsPopupButton::Describe(FieldTable& table) {
  using T = GarageEventsPopupButton;
  table.Field("animator", &T::_animator, "none").Field("trigger", &T::_trigger);
  table.Field("activeStateName", &T::_activeStateName);
}

}  // namespace zr
