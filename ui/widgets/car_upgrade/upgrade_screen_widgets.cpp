/*
 * Paints small pieces of the upgrade screen: the parts counter, a parameter's added gain, the
 * price icon, and a tooltip opened at another object's place. Each Repaint works from its
 * arguments and, where needed, the profile as it is at that moment, so the caller must repaint
 * after a change. The price icon stores its tooltip's values in a trigger in advance; the tooltip
 * is built from them when it is opened.
 */
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/core/format.h"
#include "platform/input/input.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/widgets/car_upgrade/tooltip_trigger.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<UpgradeScreenCarElements>;
template struct Registered<UpgradeScreenParameter>;
template struct Registered<UpgradePriceIcon>;
template struct Registered<UpgradePartInfoTooltip>;

namespace {

int PartsNeededBy(const OwnedCar& car) {
  const schema::CarModel model = car.ModelId();
  // Ownership is judged by model, not by base id: each owned id is mapped to its model, so any
  // owned version of the model leads to the next upgrade's cost instead of the unlocking cost.
  if (std::ranges::count(Profile::Instance()->OwnedBaseIds(), model, &CarInfo::TryGetModelByBaseId) == 0)
    return CarInfo::CostCarParts(model);
  return PartsForNextUpgrade(car);
}

}  // namespace

void UpgradeScreenCarElements::Repaint(const OwnedCar& car) {
  const int owned = OwnedUpgradeParts(ToText(car.ModelId()));
  const int needed = PartsNeededBy(car);
  _elementsCountLabel->text = Format("{0}/{1}", owned, needed);
  // The bar shows the share of the needed parts: 3 of 4 fill it to 0.75, and 4 of 4 reach 1, where
  // the filled object replaces it.
  _bar->fillAmount = InverseLerp(0, static_cast<float>(needed), static_cast<float>(owned));

  const bool isFull = _bar->fillAmount >= 1;
  _barFilled->SetActive(isFull);
  _bar->Object().SetActive(!isFull);
  _elementsCountLabel->color = isFull ? _colorTextFilled : _colorTextNormal;
}

void UpgradeScreenCarElements::Describe(FieldTable& table) {
  table.Field("elementsCountLabel", &UpgradeScreenCarElements::_elementsCountLabel);
  table.Field("bar", &UpgradeScreenCarElements::_bar);
  table.Field("barFilled", &UpgradeScreenCarElements::_barFilled);
  table.Field("colorTextFilled", &UpgradeScreenCarElements::_colorTextFilled);
  table.Field("colorTextNormal", &UpgradeScreenCarElements::_colorTextNormal);
}

void UpgradeScreenParameter::Repaint(bool showDelta) {
  addBar->Object().SetActive(showDelta);
  parameterAddValueLabel->Object().SetActive(showDelta);
  // The trigger is set on each call, even if showDelta is the same as before.
  _animator->SetTrigger(showDelta ? "on" : "idle");
}

void UpgradeScreenParameter::Describe(FieldTable& table) {
  table.Field("bar", &UpgradeScreenParameter::bar).Field("addBar", &UpgradeScreenParameter::addBar);
  table.Field("parameterNameLabel", &UpgradeScreenParameter::parameterNameLabel);
  table.Field("parameterValueLabel", &UpgradeScreenParameter::parameterValueLabel);
  table.Field("parameterAddValueLabel", &UpgradeScreenParameter::parameterAddValueLabel);
  table.Field("animator", &UpgradeScreenParameter::_animator);
}

void UpgradePriceIcon::Repaint(float price, bool enough) {
  _price = price;
  _priceLabel->text = ToText(_price);
  _priceLabel->color = enough ? _enoughColor : _notEnoughColor;
  // The names must match those of the labels and images in the tooltip's template, as values are
  // matched by object name. The held amount is stored as text, so coins earned later appear only
  // after another Repaint.
  _tooltipTrigger->SetText("TitleName", "Coins");
  _tooltipTrigger->SetText("WayToGet", "- Can be found in boxes or earned in race.");
  _tooltipTrigger->SetImage("PartIcon", _icon->sprite);
  _tooltipTrigger->SetText("NeededForUpgradeCount", ToText(_price));
  _tooltipTrigger->SetText("HavePartCount", std::to_string(Profile::Gears()));
}

void UpgradePriceIcon::Describe(FieldTable& table) {
  table.Field("tooltipTrigger", &UpgradePriceIcon::_tooltipTrigger);
  table.Field("icon", &UpgradePriceIcon::_icon).Field("priceLabel", &UpgradePriceIcon::_priceLabel);
  table.Field("enoughColor", &UpgradePriceIcon::_enoughColor);
  table.Field("notEnoughColor", &UpgradePriceIcon::_notEnoughColor);
}

void UpgradePartInfoTooltip::PopupTooltip(SceneObject& target) {
  constexpr float shownSeconds = 8;
  TooltipTrigger::HideAll();
  // The target's trigger supplies the texts and images, but the tooltip is anchored to this
  // object. A target without a trigger gets a new one, whose tooltip keeps the template's own
  // content.
  const Ref<TooltipTrigger> trigger = target.Get<TooltipTrigger>();
  (trigger ? *trigger : target.Add<TooltipTrigger>()).Popup(shownSeconds, Object());
}

void UpgradePartInfoTooltip::OnFrame() {
  // Ended and cancelled touches do not count, so the release of the tap that opened a tooltip does
  // not close it at once. HideAll closes whichever tooltip is open, also one opened by another
  // trigger.
  const bool isTouched = std::ranges::any_of(Input::Touches(), [](const Touch& touch) {
    return touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Cancelled;
  });
  if (isTouched || Input::AnyKeyWentDown()) TooltipTrigger::HideAll();
}

}  // namespace zr
