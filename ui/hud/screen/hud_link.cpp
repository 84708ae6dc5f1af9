/*
 * Passes requests from the race on to the HUD, whose widgets may or may not exist at that moment.
 * Init offers this one object under three interfaces; calls made through them end in static
 * functions of HUDScreen, in the race controls, the collision effects or the shared drive buttons.
 * No widget is stored here. The controls and effects are looked up anew in each call, so a switch
 * requested while they are absent is dropped and not replayed later.
 */
#include "ui/hud/screen/hud_link.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/upward.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "ui/hud/cars/hit_effects.h"
#include "ui/hud/controls/race_controls.h"
#include "ui/hud/messages/race_intro.h"
#include "ui/hud/screen/hud_screen.h"

namespace zr {

template struct Registered<HUDLink>;

// Takes the switch as a pointer to member, so the five Show...Button-like functions share one
// lookup and one null check. The star binds before the .* operator, so the reference is
// dereferenced first.
static void SwitchControls(void (HUDRaceControls::*operation)(bool) const, bool show) {
  if (const Ref<HUDRaceControls> controls = HUDInputButtons::RaceControls()) (*controls.*operation)(show);
}

void HUDLink::Init() {
  SingletonDestructible::Init();
  Upward<RaceHud>::Offer(this);
  Upward<RaceControls>::Offer(this);
  Upward<RaceScreenButtons>::Offer(this);
}

// The widgets read the race in every frame, so they must not outlive its scene.
void HUDLink::OnBeforeDestroy() { SetActiveSafe(HUDScreen::Instance(), false); }

void HUDLink::Show() { HUDScreen::Show(); }

void HUDLink::Activate() { HUDScreen::Activate(); }

void HUDLink::ActivateRpmMinigame() { HUDScreen::ActivateRpmMinigame(); }

void HUDLink::ActivateRace() { HUDScreen::ActivateRace(); }

void HUDLink::DeactivateRaceContent() { HUDScreen::DeactivateRaceContent(); }

void HUDLink::EndRace() { HUDScreen::EndRace(); }

void HUDLink::ShowWaitingForServerMessage() { HUDScreen::ShowWaitingForServerMessage(); }

void HUDLink::ShowOffFocusScreen() { HUDScreen::ShowOffFocusScreen(); }

void HUDLink::HideOffFocusScreen(bool atOnce) { HUDScreen::HideOffFocusScreen(atOnce); }

void HUDLink::OnGainedFocus() { HUDScreen::OnGainedFocus(); }

void HUDLink::SetCollisionFxCar(CarController& car) {
  // The car isn't remembered when there are no effects, so it has to be set again once they exist.
  if (const Ref<HUDCollisionFX> effects = HUDCollisionFX::Instance()) effects->SetCarController(car);
}

std::string HUDLink::RandomHelmet() const { return HUDRaceIntro::RandomHelmet(); }

void HUDLink::ShowNitroButton(bool show) { SwitchControls(&HUDRaceControls::ShowNitroButton, show); }

void HUDLink::ShowAccelerationButton(bool show) {
  SwitchControls(&HUDRaceControls::ShowAccelerationButton, show);
}

void HUDLink::ShowAbilityButton(bool show) { SwitchControls(&HUDRaceControls::ShowAbilityButton, show); }

void HUDLink::ShowTurnsAndBrakes(bool show) { SwitchControls(&HUDRaceControls::ShowTurnsAndBrakes, show); }

void HUDLink::ShowBrakesAccent(bool show) { SwitchControls(&HUDRaceControls::ShowBrakesAccent, show); }

void HUDLink::ClearAccelerationButton() { DriveButtons::Clear(); }

bool HUDLink::CanPress(DriveButton button) const {
  // With no controls on screen nothing can refuse a press, so the answer is true.
  const Ref<HUDRaceControls> controls = HUDInputButtons::RaceControls();
  return !controls || controls->CanPress(button);
}

void HUDLink::Setup(InputType type) { HUDInputButtons::Setup(type); }

}  // namespace zr
