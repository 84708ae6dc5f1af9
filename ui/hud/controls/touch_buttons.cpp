/*
 * Turns touches on the driving buttons into drive commands and paints each button by whether its
 * action is possible. HUDDriveButton handles the fingers for the concrete buttons and reports to
 * DriveButtons under the kind each one returns. The buttons then poll the player's car every frame
 * and choose colours, animations or an icon from what they find. The availability checks accept a
 * missing car, which counts as not available.
 */
#include "ui/hud/controls/touch_buttons.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "platform/drawing/material.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/session/participants/player_context.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

template struct Registered<HUDTurnButton>;
template struct Registered<HUDBrakeButton>;
template struct Registered<HUDAcceleationButton>;
template struct Registered<HUDNitroButton>;
template struct Registered<HUDAbilityButtonV2>;

void HUDDriveButton::OnPointerDown(PointerEvent& event) {
  // Fingers are remembered one by one so that several can hold the same button.
  _fingers.insert(event.finger);
  DriveButtons::Press(Kind());
}

void HUDDriveButton::OnPointerUp(PointerEvent& event) {
  _fingers.erase(event.finger);
  // Released only with the last finger: if fingers 0 and 1 are down and 0 lifts, the button stays
  // pressed until 1 lifts too.
  if (_fingers.empty()) DriveButtons::Release(Kind());
}

void HUDButtonLook::Paint(bool isAvailable, bool isPressed) const {
  if (!image) return;
  // Unavailable wins over pressed, so touching a button that can't act doesn't light it up.
  image->color = !isAvailable ? colorInactive : isPressed ? colorPressed : colorNormal;
  image->material = isAvailable ? nullptr : materialInactive;
}

bool HUDTurnButton::CanPress() const { return HUDDriveButton::CanPress() && button->interactable; }

bool HUDBrakeButton::IsBrakeAvailable() {
  const Ref<CarController> car = PlayerContext::Car();
  // The brake is refused during the skid at the start of the race.
  return car && !car->IsApplyStartupSkidding();
}

void HUDBrakeButton::ShowAccent(bool show) const { SetActiveSafe(accentGos, show); }

void HUDBrakeButton::OnFrame() {
  const bool isAvailable = IsBrakeAvailable();
  // The car is dereferenced only after isAvailable, which is true only if a car exists; keep this
  // order. The button also looks pressed while the car keeps a drift going without a finger on it.
  look.Paint(isAvailable, IsDown() || (isAvailable && IsDriftKeepStep(*PlayerContext::Car())));
}

void HUDAcceleationButton::OnFrame() {
  // The push is played only in the frame in which the button goes down. The exchange comes first
  // in the condition so that _wasDown is updated in every frame, including those that return here.
  if (std::exchange(_wasDown, IsDown()) || !IsDown()) return;
  animator->Play("empty");
  animator->Play("AccelerateButton_Push");
}

bool HUDNitroButton::IsNitroAvailable() {
  const Ref<CarController> car = PlayerContext::Car();
  // Nitro that is already burning counts as available, so the button doesn't turn grey in use even
  // if no further charge can be started.
  return car && (car->BoostManager().CanActivateCapacity() || car->BoostManager().IsActive());
}

bool HUDNitroButton::IsNitroHelperReady() {
  const Ref<CarController> car = PlayerContext::Car();
  // Stricter than IsNitroAvailable: the hint needs a charge that can be started now, and it stays
  // away once nitro has been triggered.
  return car && car->BoostManager().CanActivateCapacity() && car->BoostManager().TriggeredCount() < 1;
}

// A press keeps the look with which it began.
void HUDNitroButton::OnFrame() {
  const bool wasPressed = std::exchange(_isPressed, IsDown());
  if (_isPressed) {
    // Painted just in the first frame of a press. If nitro runs out while the finger is down, the
    // button remains lit; if it was unavailable at first, it remains grey.
    if (!wasPressed && IsNitroAvailable()) look.Paint(true, true);
    return;
  }
  look.Paint(IsNitroAvailable(), false);
  SetActiveSafe(vfxReay, IsNitroHelperReady());
}

void HUDAbilityButtonV2::OnEnabled() {
  // Forgets the known type, so the next frame with an ability loads its icon again.
  _curent = CarAbilityType::None;
  anim->SetTrigger("full");
}

void HUDAbilityButtonV2::OnFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  anim->SetFloat("fillSpeed", 1);
  fill->fillAmount = car->Ability().FillAmount();
  anim->SetBool("disabled", false);
  // The type is compared every frame, but the icon is looked up only when it has changed.
  if (const CarAbilityType type = car->NetworkProcessor().Ability_Type(); type != _curent)
    LoadAbilityIcon(type);
}

void HUDAbilityButtonV2::LoadAbilityIcon(CarAbilityType type) {
  if (!icon) return;
  // Stored before the lookup, so a type without an icon is asked for once and not in every frame;
  // the former sprite then stays.
  _curent = type;
  if (Icon sprite = IconManager::GetAbilityIcon(ToText(type))) icon->sprite = std::move(sprite);
}

void HUDButtonLook::Describe(FieldTable& table) {
  table.Field("image", &HUDButtonLook::image);
  table.Field("colorNormal", &HUDButtonLook::colorNormal);
  table.Field("colorPressed", &HUDButtonLook::colorPressed);
  table.Field("colorInactive", &HUDButtonLook::colorInactive);
  table.Field("materialInactive", &HUDButtonLook::materialInactive);
}

void HUDTurnButton::Describe(FieldTable& table) {
  table.Field("button", &HUDTurnButton::button);
  table.Field("type", &HUDTurnButton::type);
  table.Field("look", &HUDTurnButton::look);
}

void HUDBrakeButton::Describe(FieldTable& table) {
  table.Field("look", &HUDBrakeButton::look);
  table.Field("accentGos", &HUDBrakeButton::accentGos);
}

void HUDAcceleationButton::Describe(FieldTable& table) {
  table.Field("animator", &HUDAcceleationButton::animator);
}

// The press state _isPressed is left out, since OnFrame derives it from the fingers.
void HUDNitroButton::Describe(FieldTable& table) {
  table.Field("look", &HUDNitroButton::look);
  table.Field("vfxReay", &HUDNitroButton::vfxReay);
}

void HUDAbilityButtonV2::Describe(FieldTable& table) {
  table.Field("anim", &HUDAbilityButtonV2::anim);
  table.Field("fill", &HUDAbilityButtonV2::fill);
  table.Field("icon", &HUDAbilityButtonV2::icon);
}

}  // namespace zr
