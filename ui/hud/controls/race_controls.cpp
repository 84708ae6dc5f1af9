/*
 * Runs the touch controls of the race HUD: it shows the control set of the chosen input scheme,
 * draws the floating joystick and handles pausing. HUDInputButtons keeps the set in use, and other
 * code reaches that set through its static RaceControls to show or hide single buttons.
 * HUDJoyStick takes its size from HUDInputButtons and its finger data from the car input on every
 * late frame. HUDPauseButton brings touch, the back key and loss of focus together on the pause
 * state of HUDScreen, and first checks whether the race may be paused at all.
 */
#include "ui/hud/controls/race_controls.h"

#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/core/application.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_player_input.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "sound/sound_event.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/hud/controls/touch_buttons.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/hud/screen/hud_screen.h"

namespace zr {

template struct Registered<HUDRaceControls>;
template struct Registered<HUDInputButtons>;
template struct Registered<HUDJoyStick>;
template struct Registered<HUDPauseButton>;

// To have the ability button visible, call ShowAbilityButton(true) after this, not before.
void HUDRaceControls::ShowAll(bool show) const {
  ShowTurnsAndBrakes(show);
  ShowNitroButton(show);
  ShowAccelerationButton(show);
  ShowAbilityButton(false);
}

void HUDRaceControls::ShowNitroButton(bool show) const { SetActiveSafe(buttonNitro, show); }

void HUDRaceControls::ShowAccelerationButton(bool show) const { SetActiveSafe(buttonAccelerate, show); }

// A request to show the button has no effect during the tutorial's intro; a request to hide it
// works there too.
void HUDRaceControls::ShowAbilityButton(bool show) const {
  SetActiveSafe(buttonAbility, show && !IsTutorialIntro());
}

void HUDRaceControls::ShowTurnsAndBrakes(bool show) const {
  // The list is typed by the base class because turn and brake buttons are different classes.
  SetActiveSafe(std::vector<Ref<Component>>{buttonTurnLeft, buttonTurnRight, buttonBrake01, buttonBrake02},
                show);
}

void HUDRaceControls::ShowBrakesAccent(bool show) const {
  for (const Ref<HUDBrakeButton>& brake : {buttonBrake01, buttonBrake02})
    if (brake) brake->ShowAccent(show);
}

// One usable control of the wanted kind is enough, so with two brakes either will do. Controls
// that are left out are skipped, and a kind without any control gives false.
bool HUDRaceControls::CanPress(DriveButton button) const {
  const Ref<HUDDriveButton> all[] = {buttonTurnLeft, buttonTurnRight,  buttonNitro,  buttonBrake01,
                                     buttonBrake02,  buttonAccelerate, buttonAbility};
  return std::ranges::any_of(all, [button](const auto& control) {
    return control && control->Kind() == button && control->CanPress();
  });
}

// --- HUDInputButtons ---

Ref<HUDRaceControls> HUDInputButtons::RaceControls() {
  return Instance() ? Instance()->_raceControls : nullptr;
}

void HUDInputButtons::Setup(InputType type) {
  // Without an enabled instance the request is dropped. Nothing is lost: OnEnabled asks
  // InputManager for the current type itself.
  if (Instance()) Instance()->SetupHUD(type);
}

void HUDInputButtons::SetupHUD(InputType type) {
  // The type alone can't tell whether a set is shown, as it has a default value from the start.
  // The empty _raceControls forces a full pass the first time and after each disabling.
  if (_raceControls && type == _currentInputType) return;
  for (const InputCollectUI& entry : collectionUI) {
    SetActiveSafe(entry.ui, entry.typeInput == type);
    if (entry.typeInput != type) continue;
    _raceControls = entry.ui;
    _currentInputType = type;
  }
}

void HUDInputButtons::OnEnabled() {
  SingletonWhileEnabled::OnEnabled();
  // Outside a race no control set is chosen here.
  if (Race::Instance()) SetupHUD(InputManager::CurrentInputType());
}

void HUDInputButtons::OnDisabled() {
  SingletonWhileEnabled::OnDisabled();
  // Makes the next OnEnabled go through the collection again even if the input type is unchanged.
  _raceControls = {};
}

// --- HUDJoyStick ---

void HUDJoyStick::OnLateFrame() {
  const Ref<CarPlayerInput> input = CarPlayerInput::Existing();
  // Needs a car, an input and a finger being held, and also HUDInputButtons, whose size setting is
  // read below.
  const bool isHeld =
      PlayerContext::Car() && input && input->IsCurrentGestureHold() && HUDInputButtons::Instance();
  bgImage->SetEnabled(isHeld);
  stickImage->SetEnabled(isHeld);
  if (!isHeld) return;
  // Centimetres become pixels, so the joystick has the same physical size on every screen. At 60
  // pixels per centimetre, a size of 3 gives 180 pixels.
  const float diameter = HUDInputButtons::Instance()->sizeJoyStick * CarPlayerInput::CmToPixel();
  const Vec2 start = input->InitJoyStickPosition();
  AnchoredRect& area = *Get<AnchoredRect>();
  // From screen pixels to canvas units: 180 pixels at 2 pixels per unit give a side of 90.
  bgImage->Area().sizeDelta = Vec2{diameter, diameter} / area.NearestCanvas()->PixelsPerUnit();
  bgImage->Area().anchoredPosition = area.FromScreen(start);
  // The offset is limited in pixels before the conversion, so the middle of the stick never leaves
  // the circle. With a diameter of 180, a finger 120 pixels away is drawn 90 pixels from the
  // start.
  stickImage->Area().anchoredPosition =
      area.FromScreen(start + ClampLength(input->DeltaJoyStickPosition(), diameter / 2));
}

// --- HUDPauseButton ---

bool HUDPauseButton::HideIfUnwanted() {
  const Ref<LeagueManager> leagues = LeagueManager::Instance();
  // Pausing is for races driven alone: not while connected, not in an offline race of the leagues,
  // and not in a tutorial. The leagues may be absent, hence the check.
  const bool isUnwanted = UNetwork::IsConnected() || (leagues && leagues->IsOfflineRace()) ||
                          RaceEndController::GetAdditionalRaceSettings().isTutorial;
  if (isUnwanted) Object().SetActive(false);
  return isUnwanted;
}

// The back key is taken only now: the scene becomes the active one, which drops its listeners, after the HUD was made.
void HUDPauseButton::UpdateCanvas() {
  canvas->SetActive(RaceEndController::IsGameStarted());
  if (!canvas->IsActive()) return;
  Notification<>& backKey = CommonScreensManager::Instance()->onAndroidBackPressed;
  // This runs both on enabling and at the race start. Without the removal the key could be
  // registered twice, and one press would pause and resume at once.
  backKey.Remove(this, &HUDPauseButton::OnBackKey);
  backKey.Add(this, &HUDPauseButton::OnBackKey);
}

// A message above the race, say that it can't be started again, gets the key first.
void HUDPauseButton::OnBackKey() const {
  const ScreenController& screens = ScreenController::Instance();
  // Whatever screen lies above the HUD handles the key itself, and the pause state is left alone.
  if (!screens.IsTop<HUDScreen>()) return screens.Top()->HandleBackPressed({});
  // TogglePause may refuse, so the state is compared before and after; the sound is played only if
  // the race has really resumed.
  const bool wasPaused = HUDScreen::IsPause();
  TogglePause();
  if (wasPaused && !HUDScreen::IsPause()) SoundEvent("ui_back").Play();  // like the popup's close button
}

// Resuming shows the driving controls, so there is no pause after the finish. A pause whose race is about to start again
// takes no input.
void HUDPauseButton::TogglePause() const {
  if (PlayerContext::Player().isRaceEnded) return;
  // AcceptInput is asked only when resuming; starting a pause doesn't depend on it.
  if (!HUDScreen::IsPause() || HUDScreen::Instance()->AcceptInput()) HUDScreen::Pause(!HUDScreen::IsPause());
}

// Works in one direction: losing focus pauses, but regaining it doesn't resume. The canvas check
// keeps this from pausing before the race has started.
void HUDPauseButton::OnFocusChanged(bool hasFocus) const {
  if (!hasFocus && canvas->IsActiveInHierarchy() && !HUDScreen::IsPause()) TogglePause();
}

// The button can exist before the race starts, so it waits for the start to show its canvas. In an
// unwanted race it subscribes to nothing.
void HUDPauseButton::OnCreated() {
  if (HideIfUnwanted()) return;
  RaceEndController::onRaceStart.Add(this, &HUDPauseButton::UpdateCanvas);
  Application::onFocusChanged.Add(this, &HUDPauseButton::OnFocusChanged);
}

// Covers a button that is enabled when the race is already running and the start event has passed.
void HUDPauseButton::OnEnabled() {
  if (!HideIfUnwanted()) UpdateCanvas();
}

void HUDPauseButton::OnPointerDown(PointerEvent&) {
  // Touch only starts a pause. At any other time scale, such as 0 when time stands still, the
  // press is ignored.
  if (!HideIfUnwanted() && Time::Scale() == 1) HUDScreen::Pause(true);
}

void HUDRaceControls::Describe(FieldTable& table) {
  table.Field("buttonTurnLeft", &HUDRaceControls::buttonTurnLeft);
  table.Field("buttonTurnRight", &HUDRaceControls::buttonTurnRight);
  table.Field("buttonNitro", &HUDRaceControls::buttonNitro);
  table.Field("buttonBrake01", &HUDRaceControls::buttonBrake01);
  table.Field("buttonBrake02", &HUDRaceControls::buttonBrake02);
  table.Field("buttonAccelerate", &HUDRaceControls::buttonAccelerate);
  table.Field("buttonAbility", &HUDRaceControls::buttonAbility);
}

void HUDInputButtons::InputCollectUI::Describe(FieldTable& table) {
  table.Field("typeInput", &InputCollectUI::typeInput);
  table.Field("ui", &InputCollectUI::ui);
}

// The chosen set and its type are left out, as SetupHUD derives them from collectionUI.
void HUDInputButtons::Describe(FieldTable& table) {
  table.Field("collectionUI", &HUDInputButtons::collectionUI);
  table.Field("sizeJoyStick", &HUDInputButtons::sizeJoyStick);
}

void HUDJoyStick::Describe(FieldTable& table) {
  table.Field("bgImage", &HUDJoyStick::bgImage);
  table.Field("stickImage", &HUDJoyStick::stickImage);
}

void HUDPauseButton::Describe(FieldTable& table) { table.Field("canvas", &HUDPauseButton::canvas); }

}  // namespace zr
