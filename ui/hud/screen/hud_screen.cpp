/*
 * Switches the parts of the HUD as a race goes from countdown to driving, pause and end. The
 * operations are static and work on the last created screen through _instance, so callers need no
 * reference and a missing screen is tolerated. Widgets belong to the screen's content, while the
 * driving controls are fetched separately from HUDInputButtons, so most transitions handle both.
 * Two events also drive it from OnCreated until EndRace: a crash camera clears the race content,
 * and a new car for the player restores it.
 */
#include "ui/hud/screen/hud_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/time/slomo_manager.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/controls/button.h"
#include "platform/core/hardware.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/crash_cameras.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/hud/controls/pause_popup.h"
#include "ui/hud/controls/race_controls.h"
#include "ui/hud/gauges/race_start.h"
#include "ui/hud/gauges/tachometer.h"
#include "ui/hud/gauges/warnings.h"
#include "ui/hud/messages/main_messages.h"
#include "ui/hud/messages/race_end_banners.h"
#include "ui/hud/messages/race_intro.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDScreen>;
template struct Registered<HUDServerErrorMessageBox>;

void HUDScreen::OnCreated() {
  _instance = *this;  // the intro banners look for it when Reset wakes them
  content.Reset();
  // The two listeners work as a pair, one hiding and the other restoring. ReleaseListeners has to
  // name the same two methods, so a listener added here needs its counterpart there.
  CrashCameras::onActivate.Add(this, &HUDScreen::CrashCameraOnActivate);
  CarController::onAttachParticipant.Add(this, &HUDScreen::OnAttachParticipant);
}

void HUDScreen::ReleaseListeners() {
  CrashCameras::onActivate.Remove(this, &HUDScreen::CrashCameraOnActivate);
  CarController::onAttachParticipant.Remove(this, &HUDScreen::OnAttachParticipant);
}

void HUDScreen::OnAttachParticipant(CarController& car, bool) {
  // Other racers' cars don't concern this HUD. At race time 0 the launch isn't over, so a car
  // attached then must not bring up the race widgets early; one attached at 12.5 seconds restores
  // widgets and controls.
  if (!car.IsPlayer() || RaceEndController::RaceTime() <= 0) return;
  ActivateRace();
  ShowDrivingControls();
}

Ref<HUDRaceIntro> HUDScreen::RaceIntro() { return _instance ? _instance->content.raceIntro : nullptr; }

// --- through the race ---

void HUDScreen::ShowDrivingControls() {
  // The accelerator isn't among the controls restored here; ActivateRpmMinigame decides on that
  // one.
  const Ref<HUDRaceControls> controls = HUDInputButtons::RaceControls();
  if (!controls) return;
  controls->ShowNitroButton(true);
  controls->ShowTurnsAndBrakes(true);
}

void HUDScreen::HideControls() {
  if (const Ref<HUDRaceControls> controls = HUDInputButtons::RaceControls()) controls->ShowAll(false);
}

void HUDScreen::Activate() {
  if (_instance) _instance->SetAcceptInput(true);
}

void HUDScreen::ActivateRpmMinigame() {
  // The player's car is needed below to tell whether the start minigame was used, so without one
  // the HUD stays as it is.
  const Ref<CarController> car = PlayerContext::Car();
  if (!_instance || !car) return;
  // Clears the controls first, so that the accelerator is the one control this phase can turn on.
  HideControls();
  // The driving school starts by itself, without the pedal.
  const bool hasPedal = !Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step1Intro3);
  // The accelerator needs both a start with a pedal and a minigame that hasn't been used yet. The
  // tachometer below depends on the pedal alone, so it stays visible after the minigame was used.
  if (const Ref<HUDRaceControls> controls = HUDInputButtons::RaceControls())
    controls->ShowAccelerationButton(hasPedal && !car->NetworkProcessor().Startup_IsStartMiniGameUsed());
  if (_instance->content.tachometer) _instance->content.tachometer->SetActive(hasPedal);
  SetActiveSafe(_instance->content.countdown, true);
}

void HUDScreen::ActivateRace() {
  // Until the tutorial's finish step is complete, the race widgets stay away. This also holds when
  // a new car or the end of a pause asks for them, though those callers still show the driving
  // controls themselves.
  if (!_instance || Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2ReachFinish))
    return;
  _instance->content.ActivateRace(RaceEndController::CurrentMode(), RaceEndController::GetRaceType());
}

void HUDScreen::DeactivateRaceContent() {
  if (_instance) _instance->content.DeactivateRace();
  // Runs even without a screen, because the controls are found through HUDInputButtons and not
  // through _instance.
  HideControls();
}

void HUDScreen::EndRace() {
  if (!_instance) return;
  _instance->content.DeactivateRace();
  SetActiveSafe(_instance->content.mainMessages, false);  // they lie where the race's end is told
  if (const Ref<HUDRaceEnd> banner = _instance->content.raceEndBanner) {
    banner->Object().SetActive(true);
    banner->Show();
  }
  // From here on a late crash or a new car can't bring the race widgets back over the end banner.
  _instance->ReleaseListeners();
  HideControls();
}

void HUDScreen::Pause(bool state) {
  // On a network connection both directions are refused, pausing as well as resuming.
  if (UNetwork::IsConnected()) return LogInfo("Pause({0}): Network is connected - skipping", state);
  const Ref<SloMoManager> slowMotion = SloMoManager::Instance();
  // A living car is required for pausing only. Resuming skips that check, so a pause can be ended
  // whatever has become of the car. A refused call leaves _isPause unchanged.
  if (!_instance || !slowMotion || (state && !IsCarAlive(PlayerContext::Car()))) return;
  _instance->_isPause = state;
  LogInfo("Pause({0})", state);
  if (state) {
    // The screen is passed as the owner of the slowdown, and the Reset below must name the same
    // owner to lift it.
    slowMotion->Pause(*_instance, true);
    DeactivateRaceContent();
    SetActiveSafe(_instance->content.pausePopup, true);
    return;
  }
  // Resuming mirrors the pause: time first, then controls and popup. The race is marked active
  // before ActivateRace rebuilds the widgets from its current mode and goal.
  slowMotion->Reset(*_instance);
  ShowDrivingControls();
  SetActiveSafe(_instance->content.pausePopup, false);
  RaceEndController::SetRaceActive(true);
  ActivateRace();
}

// --- waiting ---

void HUDScreen::ShowWaitingMessage(const std::string& key) {
  // Both waiting messages share this widget, so HideWaitingMessage ends either of them. The key is
  // translated at the moment of showing.
  if (_instance && _instance->content.waitingMessage) _instance->content.waitingMessage->Show(Localize(key));
}

void HUDScreen::ShowWaitingForServerMessage() {
  ShowWaitingMessage(GameplaySettings::AdditionalLocalized().waitingForServerMessage);
}

void HUDScreen::ShowWaitingForPlayersMessage() {
  ShowWaitingMessage(GameplaySettings::AdditionalLocalized().waitingForPlayersMessage);
}

void HUDScreen::HideWaitingMessage() {
  if (_instance && _instance->content.waitingMessage) _instance->content.waitingMessage->Hide();
}

// Only a phone stops the game in the background: elsewhere the race goes on, and can be watched.
void HUDScreen::ShowOffFocusScreen() {
  if (_instance && Hardware::isAndroid) _instance->offFocusSplashScreen.Show();
}

void HUDScreen::HideOffFocusScreen(bool atOnce) {
  // The screen is passed as host because the splash is a plain struct and needs a component to run
  // its delay.
  if (_instance) _instance->offFocusSplashScreen.Hide(*_instance, atOnce);
}

void HUDScreen::OnGainedFocus() {
  if (_instance) _instance->offFocusSplashScreen.OnGainedFocus(*_instance);
}

// --- HUDServerErrorMessageBox ---

void HUDServerErrorMessageBox::OnEnabled() {
  continueBtn->onClick.Add(this, &HUDServerErrorMessageBox::OnContinue);
}

void HUDServerErrorMessageBox::OnDisabled() {
  // Drops every listener of the button, not just this box's own, so enabling the box again doesn't
  // make one click count twice.
  if (continueBtn) continueBtn->onClick.RemoveAll();
}

void HUDServerErrorMessageBox::OnContinue() { CommonScreensManager::Instance()->GotoGarage(); }

void HUDScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("content", &HUDScreen::content);
  table.Field("offFocusSplashScreen", &HUDScreen::offFocusSplashScreen);
}

void HUDServerErrorMessageBox::Describe(FieldTable& table) {
  table.Field("continueBtn", &HUDServerErrorMessageBox::continueBtn);
}

}  // namespace zr
