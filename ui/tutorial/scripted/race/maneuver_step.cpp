#include "ui/tutorial/scripted/race/maneuver_step.h"

#include "platform/core/time.h"
#include "race/car/input/car_player_input.h"
#include "race/car/input/car_player_input_ui_raycast_reciver.h"
#include "race/session/participants/player_context.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {

void TutorialSlowingStep::SetTimeScale(float scale) {
  _hasSlowedTime = scale != 1;
  Time::SetScale(scale);
}

void TutorialSlowingStep::RestoreTime() {
  if (_hasSlowedTime) SetTimeScale(1);
}

void TutorialSlowingStep::CleanUp() {
  StopAllRoutines();
  RestoreTime();
}

void TutorialStepManeuverBase::Describe(FieldTable& table) {
  TutorialStepBase::Describe(table);
  using Self = TutorialStepManeuverBase;
  table.Field("timeFadeDuration", &Self::_timeFadeDuration).Field("fadeIntroDelay", &Self::_fadeIntroDelay);
  table.Field("uiDelay", &Self::_uiDelay).Field("slowMoValue", &Self::_slowMoValue);
}

void TutorialStepManeuverBase::Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) {
  TutorialStepBase::Prepare(uiAccentComponent);
  _uiAccentComponent = uiAccentComponent;
}

// 1. The lesson watches for its beginning and for the player's action.
// 2. Once it has begun, the delay of the slow motion passes, then that of the highlight.
// 3. Time slows down until the action is done, and then returns to normal.
void TutorialStepManeuverBase::UpdateTutorial(float dt) {
  if (!PlayerContext::Car()) return RestoreTime();  // a wrecked car needs time to respawn
  if (!std::exchange(_isInitialized, true)) {
    _timeToCompleteFade = _timeFadeDuration;
    _playerInput = CarPlayerInput::Shared();
    InitializeTutorialManeuver();
  }
  UpdateTutorialManeuver(dt);
  if (!_startTutorial || IsComplete()) return;

  if (!_delayTimer) _delayTimer = _fadeIntroDelay;
  if (*_delayTimer > 0) {
    *_delayTimer -= dt;
    return;
  }
  _uiDelayTimer = std::max(_uiDelayTimer.value_or(_uiDelay) - dt, 0.0f);
  _playerInput->OnFrame();  // physics steps, which would ask for the input, have become rare
  if (!_uiAccentComponent->IsShown() && !_isManeuverDone && _showUIAuto && _uiDelayTimer == 0) {
    _uiAccentComponent->SetShown(true);
    SubscribeForManeuver();
  }
  UpdateTimeScale(dt);
}

void TutorialStepManeuverBase::UpdateTimeScale(float dt) {
  if (!_isManeuverDone) {
    SetTimeScale(_timeToCompleteFade / _timeFadeDuration);
    _timeToCompleteFade = std::max(_timeToCompleteFade - dt, _slowMoValue);
  } else if (_timeToCompleteFade < _timeFadeDuration) {
    SetTimeScale(std::max(_timeToCompleteFade / _timeFadeDuration, _slowMoValue));
    _timeToCompleteFade += dt;
  } else {
    SetTimeScale(1);
    _startTutorial = false;
    CompleteBase();
  }
}

void TutorialStepManeuverBase::OnManeuverActionDone() {
  UnsubscribeFromManeuver();
  _isManeuverDone = true;
  _uiAccentComponent->SetShown(false);
}

void TutorialStepManeuverBase::ListenForTaps(bool listen) {
  const auto follow = [&](Notification<>& taps) {
    taps.Remove(this, &TutorialStepManeuverBase::OnTap);
    if (listen) taps.Add(this, &TutorialStepManeuverBase::OnTap);
  };
  follow(TutorialUITapReceiver::onTap);
  if (const auto road = CarPlayerInputUIRaycastReciver::Instance()) follow(road->onRaycastUp);
}

void TutorialStepManeuverBase::OnTap() {
  if (!_tapTime) _tapTime = Time::RealNow();
}

bool TutorialStepManeuverBase::HasSettledTap() const {
  constexpr double tapDelay = 0.1;  // real seconds
  return _tapTime && Time::RealNow() - *_tapTime >= tapDelay;
}

}  // namespace zr
