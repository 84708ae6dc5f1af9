/*
 * Runs the steps that bring a race to a standstill, show an instruction and let the race go again.
 * UpdateInternal first lets an initial delay pass, then counts the UI delay and the auto-complete
 * time side by side while UpdateSlowMotion moves along the ramp. A tap, a press of the accelerator
 * or the auto-complete timer leads to FinishManeuver, which hides the instruction and reverses the
 * ramp. The step completes when the ramp is back at its full duration.
 */
#include "ui/tutorial/steps/race_steps.h"

#include <algorithm>

#include "foundation/time/slomo_manager.h"
#include "foundation/upward.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_player_input.h"
#include "race/car/input/drive_buttons.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/upward/looks/start_cameras.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {

DynamicTutorialStepRaceManeuverableBase::DynamicTutorialStepRaceManeuverableBase(
    DynamicTutorialStepSpecification spec, float fadeDuration, float uiDelay, float autoCompleteTime)
    : DynamicTutorialStepWithPopup(std::move(spec)),
      _timeFadeDuration(fadeDuration),
      _uiDelayTimer(uiDelay),
      _autoCompleteTimer(autoCompleteTime) {}

bool DynamicTutorialStepRaceManeuverableBase::CanRun() const {
  // Goes past the popup step's CanRun to the abstract one, so a race step doesn't ask for a
  // settled top screen.
  return PlayerContext::Car() && DynamicTutorialStepAbstract::CanRun();
}

void DynamicTutorialStepRaceManeuverableBase::ActivateInternal(bool) {
  _playerInput = CarPlayerInput::Existing();
  _timeToCompleteFade = _timeFadeDuration;
  _maneuverStarted = true;
  ActivateManeuver();
}

void DynamicTutorialStepRaceManeuverableBase::UpdateInternal() {
  // The player has left the race before the instruction came.
  if (!Race::Instance()) return Complete(false);
  const float dt = Time::RealDelta();
  UpdateManeuver(dt);
  // During this delay the other timers and the ramp stand still, so the UI delay is added to it:
  // with a UI delay of 1 the instruction comes after about 1.5 seconds.
  if (_delayTimer > 0) {
    _delayTimer -= dt;
    return;
  }
  _uiDelayTimer -= dt;
  if (_playerInput)
    _playerInput->OnFrame();  // physics steps, which would ask for the input, have become rare
  if (!_uiActivated && !_maneuverFinished && _uiDelayTimer <= 0) ShowUI();
  // With `never` the timer doesn't run out, because taking a frame's time from the largest float
  // leaves it unchanged.
  if (!_maneuverFinished && (_autoCompleteTimer -= dt) <= 0) FinishManeuver();
  UpdateSlowMotion(dt);
  DynamicTutorialStepWithPopup::UpdateInternal();
}

void DynamicTutorialStepRaceManeuverableBase::UpdateSlowMotion(float dt) {
  // If the maneuver is finished during the initial delay, the ramp is still at its full duration,
  // and the step completes here without having slowed the race.
  if (_maneuverFinished && _timeToCompleteFade >= _timeFadeDuration) return Complete(true);
  // With a fade of 1 second and frames of 0.1 the factor goes 1, 0.9, 0.8 and so on to 0, where
  // std::max holds it. After the finish it climbs by the same steps.
  SloMoManager::Instance()->Set(*this, std::max(_timeToCompleteFade / _timeFadeDuration, slowMoValue));
  _timeToCompleteFade = std::max(_timeToCompleteFade + (_maneuverFinished ? dt : -dt), slowMoValue);
}

void DynamicTutorialStepRaceManeuverableBase::ShowUI() {
  _uiActivated = true;
  // The items start from their initial state, before the base class switches them to the desired
  // one.
  SetInitialStateAll(IDynamicTutorialManager::Get().UIItemService().GetItems(BlockType(), Uid()));
  DynamicTutorialStepWithPopup::ShowUI();
}

void DynamicTutorialStepRaceManeuverableBase::FinishManeuver() {
  _maneuverFinished = true;
  HideUI();
}

void DynamicTutorialStepRaceManeuverableBase::HidePopup() {
  ScreenController::Instance().RemoveScreenFromStack<DynamicTutorialPopup>();
  HUDScreen::Activate();
}

void DynamicTutorialStepRaceManeuverableBase::CompleteInternal() {
  FinishManeuver();
  // The exchange clears the flag even if the manager is gone, and a step that was never activated
  // has nothing to reset.
  if (const Ref<SloMoManager> slowMotion = SloMoManager::Instance();
      std::exchange(_maneuverStarted, false) && slowMotion)
    slowMotion->Reset(*this);
}

// --- the two kinds ---

bool DynamicTutorialStepRacePauseAndCatchTap::CanRun() const {
  return Race::Instance() && DynamicTutorialStepRaceManeuverableBase::CanRun();
}

void DynamicTutorialStepRacePauseAndCatchTap::OnItemShown(IDynamicTutorialUIItem& item) {
  ListenForTap(item, "DynamicTutorialStepRacePause", [this] { FinishManeuver(); });
}

bool DynamicTutorialStepRpmMinigame::CanRun() const {
  return Upward<StartCameras>::Get().IsCountdownCamera() && DynamicTutorialStepRaceManeuverableBase::CanRun();
}

void DynamicTutorialStepRpmMinigame::ActivateManeuver() {
  // The step itself is the owner, since Listener() is null until ShowUI. A press before the
  // instruction appears therefore counts too.
  DriveButtons::onAccelerationButton.Add(this, [this](bool isPressed) {
    if (isPressed) FinishManeuver();
  });
  HUDScreen::ActivateRpmMinigame();
}

}  // namespace zr
