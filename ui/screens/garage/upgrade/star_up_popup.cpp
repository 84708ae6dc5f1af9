/*
 * Shows the price of a car's next star and offers either to pay it or to see where the missing
 * parts can be earned. StarUpPopup keeps the model and switches its object on and off, while
 * StarUpPopupView binds the buttons and draws. Open stores the model, binds the actions and
 * activates the object; becoming enabled then triggers the repaint, and becoming disabled undoes
 * both the model and the binding.
 */
#include "ui/screens/garage/upgrade/star_up_popup.h"

#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/car_parts.h"

namespace zr {

template struct Registered<StarUpPopupView>;
template struct Registered<StarUpPopup>;

void StarUpPopupView::Init(Action onUpgrade, Action onExit, Action onWaysToEarn,
                           std::function<void(const std::string&)> wayToEarnStarResource) {
  // Later calls change nothing until ResetView, so a new set of actions takes effect only after
  // the popup was disabled in between.
  if (std::exchange(_isInitialized, true)) return;
  UIHelper::SetAction(_buttonUpgrade, this, std::move(onUpgrade));
  UIHelper::SetAction(std::vector{_buttonExit, _buttonFade}, this, onExit);
  UIHelper::SetAction(_buttonWaysToEarn, this, std::move(onWaysToEarn));
  _wayToEarnStarResource = std::move(wayToEarnStarResource);
}

void StarUpPopupView::Repaint(const UpgradeScreenViewModel& model) {
  // Exactly one of the two buttons shows: upgrade when the star can be paid, ways to earn when
  // not.
  SetActiveSafe(_buttonUpgrade, model.canUpgradeStar);
  SetActiveSafe(_buttonWaysToEarn, !model.canUpgradeStar);
  // Bound on each repaint and not in Init, because the action carries its own copy of the model
  // name, which may differ from one model to the next.
  UIHelper::SetAction(_starsUpgradePriceButton, this,
                      [this, parts = model.ModelName()] { _wayToEarnStarResource(parts); });
  _starsUpgradePriceLabel->SetText(
      ToHexRGB(model.canUpgradeStar ? _canUpgradeStarColor : _canNotUpgradeStarColor), model.carPartsCount,
      model.starsUpgradePrice);
  _carParts->Set(CarInfo::GetDataById(model.carBaseId), model.starsUpgradePrice, false);  // in the skin shown
  _upgradeStars->Repaint(model.stars, model.starGlow, model.canUpgradeStar, model.starGetFX);
}

void StarUpPopupView::Describe(FieldTable& table) {
  using T = StarUpPopupView;
  table.Field("canUpgradeStarColor", &T::_canUpgradeStarColor);
  table.Field("canNotUpgradeStarColor", &T::_canNotUpgradeStarColor);
  table.Field("buttonExit", &T::_buttonExit).Field("buttonFade", &T::_buttonFade);
  table.Field("buttonUpgrade", &T::_buttonUpgrade).Field("buttonWaysToEarn", &T::_buttonWaysToEarn);
  table.Field("starsUpgradePriceButton", &T::_starsUpgradePriceButton);
  table.Field("starsUpgradePriceLabel", &T::_starsUpgradePriceLabel);
  table.Field("upgradeStars", &T::_upgradeStars).Field("carParts", &T::_carParts);
}

void StarUpPopup::Open(UpgradeScreenViewModel viewModel, std::function<void()> upgradeStars) {
  // The model has to be in place before SetActive, which leads through OnEnabled to Repaint;
  // without it, Repaint would draw nothing.
  _viewModel = std::move(viewModel);
  _view->Init(
      std::move(upgradeStars), [this] { Close(); }, [this] { OpenWaysToEarnPopup(); },
      &StarUpPopup::OpenWaysToEarnStarsForCarModel);
  Object().SetActive(true);
}

void StarUpPopup::Repaint() {
  if (_viewModel) _view->Repaint(*_viewModel);
}

void StarUpPopup::OpenWaysToEarnStarsForCarModel(const std::string& modelId) {
  WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::StarUp, {modelId});
}

void StarUpPopup::OnDisabled() {
  // Lets the next Open bind fresh actions. Clearing the model afterwards turns IsInitialized
  // false, which the upgrade screen reads as a closed popup.
  if (_view) _view->ResetView();
  _viewModel.reset();
}

void StarUpPopup::Describe(FieldTable& table) { table.Field("view", &StarUpPopup::_view); }

}  // namespace zr
