/*
 * Drives small HUD widgets for nitro and abilities by polling the player's car or an ability
 * controller each frame. The two nitro widgets show a fixed full level; only the icon's animation
 * follows the real boost, and the bar is laid out once per new car. HUDAbilities expresses the
 * ability's state through transparency. HUDAbilityButton plays a clip when its state changes and
 * passes touches on to the car input.
 */
#include "ui/hud/controls/simple_boost_widgets.h"

#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/slider.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_player_input_ui_raycast_reciver.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/component_abilities/car_ability_controller.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<HUDBoostV2>;
template struct Registered<HUDNitroAbilityBar>;
template struct Registered<HUDAbilities>;
template struct Registered<HUDAbilityButton>;

void HUDBoostV2::OnEnabled() {
  // With speed 0 the clip doesn't advance, so the bar stays at the level with which Play starts
  // it.
  constexpr float fullLevel = 100;
  animatorBar->speed = 0;
  animatorBar->Play("nitroProgressBarFilling", fullLevel);
}

void HUDBoostV2::OnFrame() {
  // Without a car the icon keeps its last state.
  if (const Ref<CarController> car = PlayerContext::Car())
    animatorIcon->SetEnabled(car->BoostManager().IsActive());
}

void HUDNitroAbilityBar::PlayAbilityFail() const { animator->SetTrigger("AbilityFail"); }

void HUDNitroAbilityBar::PlayAbilityApply() const { animator->SetTrigger("AbilityApply"); }

void HUDNitroAbilityBar::OnFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  // The exchange stores the new car and returns the old one, so LayOut runs once for each change
  // of car. While there is no car the cache is left alone, and the same car coming back causes no
  // new layout.
  if (car && std::exchange(_cachedCarController, car) != car) LayOut();
}

void HUDNitroAbilityBar::LayOut() const {
  // The ranges are set before the values, so that the 0 and 1 assigned below are judged against a
  // range of 0 to 1.
  sliderBottom->minimum = sliderMissed->minimum = 0;
  sliderBottom->maximum = sliderMissed->maximum = sliderTop->minimum = sliderTop->maximum = 1;
  // The grid's distances come from the sliders' real heights: a lower slider 40 high and an upper
  // one 12 high give a padding of 40 and a spacing of 12.
  grid->padding.bottom = ToInt(sliderBottom->Get<AnchoredRect>()->Size().y);
  grid->spacing = sliderTop->Get<AnchoredRect>()->Size().y;
  for (size_t i = 0; i < activations.size(); ++i) activations[i]->SetActive(i == 0);
  // Must be read before the value is set to 1 below, or the bar would always count as full already
  // and "Full" would never be triggered.
  const bool wasFull = sliderBottom->Value() == 1;
  sliderBottom->SetValue(1);
  sliderMissed->SetValue(0);
  sliderTop->Object().SetActive(false);
  // Also guards front(), which must not be called on an empty list.
  if (wasFull || activations.empty()) return;
  if (const Ref<Animator> first = activations.front()->Get<Animator>()) first->SetTrigger("Full");
}

void HUDAbilities::OnFrame() {
  // Starts from invisible, so a widget without a controller stays hidden.
  canvasGroup->alpha = 0;
  if (!abilityController) return;
  const bool isActive = abilityController->IsActive(), isAvailable = abilityController->IsAvailable();
  // Being active takes precedence over being available.
  canvasGroup->alpha = isActive ? alphaWorking : isAvailable ? alphaAvailable : alphaRecharging;
  // Reversed while active, normal while recharging. An ability that is available but idle keeps
  // the direction it had last.
  if (isActive || !isAvailable) image->fillReversed = isActive;
  image->fillAmount = 1;
}

void HUDAbilityButton::OnEnabled() {
  if (CarAbilityAbstract::IsDisabled()) Object().SetActive(false);
}

void HUDAbilityButton::SetState(States state) {
  // Repeating a state doesn't restart its clip. This includes the initial one: SetState(Disabled)
  // on a new button plays nothing.
  if (std::exchange(_state, state) == state) return;
  animator->Play(state == States::Disabled ? "active" : state == States::Active ? "idle" : "pushed");
}

void HUDAbilityButton::OnPointerDown(PointerEvent& event) { raycastPassReceiver->OnPointerDown(event); }

// The receiver must get the release as well as the press, or it would see a touch that never ends.
void HUDAbilityButton::OnPointerUp(PointerEvent& event) { raycastPassReceiver->OnPointerUp(event); }

void HUDBoostV2::Describe(FieldTable& table) {
  table.Field("animatorBar", &HUDBoostV2::animatorBar);
  table.Field("animatorIcon", &HUDBoostV2::animatorIcon);
}

// _cachedCarController is left out, as OnFrame finds it at run time.
void HUDNitroAbilityBar::Describe(FieldTable& table) {
  table.Field("sliderTop", &HUDNitroAbilityBar::sliderTop);
  table.Field("sliderBottom", &HUDNitroAbilityBar::sliderBottom);
  table.Field("sliderMissed", &HUDNitroAbilityBar::sliderMissed);
  table.Field("activations", &HUDNitroAbilityBar::activations);
  table.Field("grid", &HUDNitroAbilityBar::grid);
  table.Field("animator", &HUDNitroAbilityBar::animator);
}

void HUDAbilities::Describe(FieldTable& table) {
  table.Field("abilityController", &HUDAbilities::abilityController);
  table.Field("canvasGroup", &HUDAbilities::canvasGroup);
  table.Field("image", &HUDAbilities::image);
  table.Field("alphaAvailable", &HUDAbilities::alphaAvailable);
  table.Field("alphaWorking", &HUDAbilities::alphaWorking);
  table.Field("alphaRecharging", &HUDAbilities::alphaRecharging);
}

void HUDAbilityButton::Describe(FieldTable& table) {
  table.Field("animator", &HUDAbilityButton::animator);
  table.Field("raycastPassReceiver", &HUDAbilityButton::raycastPassReceiver);
}

}  // namespace zr
