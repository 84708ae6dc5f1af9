/*
 * Paints the car upgrade screen from a finished view model and sends its button clicks to the
 * UpgradeScreen. Init has to come first: it stores the screen, and the handlers that Repaint sets
 * later call through that reference. Repaint then derives what is visible from the model alone, so
 * the view holds no state of its own about the two taps of a level. After a tap the screen changes
 * its state and a new model brings the result back here.
 */
#include "ui/screens/garage/upgrade/upgrade_screen_view.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/features/features_locker.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen_view_model.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/car_upgrade/car_parameter_views.h"
#include "ui/widgets/car_upgrade/car_stars_view.h"
#include "ui/widgets/car_upgrade/complex_price_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/tooltip_rank_view.h"

namespace zr {

// The explicit instantiation emits the template's members in this file, although nothing here
// calls them.
template struct Registered<UpgradeScreenView>;

void UpgradeScreenView::Init(UpgradeScreen& screen) {
  _screen = screen;
  // Ties one screen method to several buttons and skips the null ones. The handlers keep the
  // screen by reference, so it must outlive them; the method pointer is copied, because it is gone
  // when Init returns.
  const auto bind = [&screen](const std::vector<Ref<Button>>& buttons, void (UpgradeScreen::*action)()) {
    for (const Ref<Button>& button : buttons)
      if (button) UIHelper::SetAction(button, &screen, [&screen, action] { (screen.*action)(); });
  };
  bind({_wayToEarnBtn, _getBtn}, &UpgradeScreen::WayToEarn);
  // The first tap and the confirmation call the same method. The screen has to tell them apart by
  // its own waiting flag, which reaches this view as waitForConfirmation.
  bind({_upgradeLevelBtn, _upgradeStarsBtn, _confirmLevelupBtn, _confirmStarupBtn}, &UpgradeScreen::Upgrade);
  bind({_enhancementBtn}, &UpgradeScreen::OnEnhancementGotoClicked);
  bind({_skinsBtn}, &UpgradeScreen::Skins);
  bind({_selectBtn}, &UpgradeScreen::Select);
  bind({_starUpBtn}, &UpgradeScreen::OpenStarUpPopup);
}

void UpgradeScreenView::Repaint(const UpgradeScreenViewModel& model) {
  SetActiveSafe(_skinsBtn, FeaturesLocker::IsUnlocked(Feature::SkinSelectScreen));
  SetActiveSafe(_enhancementBtn, FeaturesLocker::IsUnlocked(Feature::Collections));  // which give the bonuses
  _carSlot->Set(model.carBaseId);
  _carSlot->SetLevel(model.carLevel);
  // The level gain is zero until the first tap, while the delta already carries the preview or,
  // when a car is being picked for an event, the fit of its class.
  _rankView->Set({.rank = model.currentRank,
                  .delta = model.eventDelta,
                  .maxRank = model.maxRank,
                  .levelGain = model.levelDelta});
  _carStarsView->Repaint(model.carName, model.carClass, model.stars, model.starGlow, model.canUpgradeStar,
                         model.starGetFX);
  _levelToggle->SetActive(!model.isMaxLevel);
  RepaintParameters(model);
  _fullyImprovedHolder->SetActive(model.isFullyImproved);
  _upgradePanel->SetActive(!model.isFullyImproved && model.hasCar);
  // It copies the panel's state, so it has to follow the line that sets it.
  SetActiveSafe(_levelPriceView, _upgradePanel->IsActive());  // It belongs to the panel, but stands apart.
  // At the top level the model holds no price, just a default one, so the panel isn't painted. For
  // a car the player doesn't own it is painted but stays hidden.
  if (!model.isFullyImproved) RepaintUpgradePanel(model);
  // The last argument is false once all stars are bought. The star effect then still holds the
  // value of the last star, which is no longer something to gain.
  _tooltipRankView->SetRankWithStars({.current = model.currentRank,
                                      .max = model.maxRank,
                                      .bonus = model.eventBonusRank,
                                      .delta = model.eventDelta,
                                      .add = model.levelDelta,
                                      .collector = model.collectionBonusRank},
                                     model.starEffect, !model.isMaxStars);
  SetButton(model);
  SetActiveSafe(_starUpBtn, model.hasCar && !model.isMaxStars);
}

void UpgradeScreenView::RepaintParameters(const UpgradeScreenViewModel& model) {
  // The layout must have as many parameter rows as the model has parameters. On a mismatch none of
  // the rows is touched, so they keep their former values, and the rest of the repaint goes on.
  if (_parameters.size() != model.carParameters.size()) return LogError("parameters count error");
  for (size_t i = 0; i < _parameters.size(); i++) _parameters[i]->Repaint(model.carParameters[i]);
}

void UpgradeScreenView::RepaintUpgradePanel(const UpgradeScreenViewModel& model) {
  // The handler holds its own copy of the screen reference and gets the resource from the price
  // view when it is called.
  _levelPriceView->Repaint(model.levelUpgradePrice, [screen = _screen](const std::string& resource) {
    screen->WayToEarnLevelResource(resource);
  });
  _upgradeStars->Repaint(model.stars, model.starGlow, model.canUpgradeStar, model.starGetFX);
  SetActiveSafe(_starsUpgradePriceButton, !model.isMaxStars);
  // Bound again at each painting of the panel, because the parts depend on the car shown. The id
  // is worked out now and kept by value, since the model is a reference that may be gone by the
  // time of the click.
  UIHelper::SetAction(_starsUpgradePriceButton, this,
                      [this, parts = model.ModelName()] { _screen->WayToEarnStarResource(parts); });
  // The text's arguments are the colour, the parts owned and the parts needed, in this order: with
  // 30 of 50 parts, they are the "can not" colour, 30 and 50.
  _starsUpgradePriceLabel->SetText(
      ToHexRGB(model.canUpgradeStar ? _canUpgradeStarColor : _canNotUpgradeStarColor), model.carPartsCount,
      model.starsUpgradePrice);
}

// For an owned car below the top level one of three buttons shows: upgrade, confirm after the
// first tap, or the way to earn when the player can't pay. At the top level all three are hidden
// and selecting remains. Without the car there is the button to get it, with the reason beside it.
void UpgradeScreenView::SetButton(const UpgradeScreenViewModel& model) {
  const bool hasNextLevel = model.hasCar && !model.isMaxLevel;
  const bool canPay = hasNextLevel && model.canUpgradeSelectedTab;
  SetActiveSafe(std::vector{_upgradeStarsBtn, _confirmStarupBtn}, false);
  SetActiveSafe(_upgradeLevelBtn, canPay && !model.waitForConfirmation);
  SetActiveSafe(_confirmLevelupBtn, canPay && model.waitForConfirmation);
  SetActiveSafe(_wayToEarnBtn, hasNextLevel && !canPay);
  SetActiveSafe(_getBtn, !model.hasCar);
  SetActiveSafe(_selectBtn, model.hasCar);
  SetActiveSafe(_lockReasonLabel, !model.hasCar);
  // The reason is looked up just for a car that isn't owned, as the label is hidden otherwise.
  if (!model.hasCar) _lockReasonLabel->text = LockReason(model.carBaseId);
}

std::string UpgradeScreenView::LockReason(schema::CarBaseId car) const {
  using Events = GlobalEventManager;
  // The first entry that lists the car decides, so the order of the list matters if a car is in
  // two of them.
  for (const auto& unique : RemotePrefabsManager::Prefabs().carUniqueSkins) {
    if (!Contains(*unique->skins, car)) continue;
    // Both conditions must hold for the "current" text: the entry belongs to this one event, and
    // the event is running now. Entries of other events get the "past" text.
    const bool isCurrent = unique->event == schema::UniqueEvent::Halloween2019 &&
                           Events::EventIsActive(Events::halloweenEventId);
    return Format(Localize(isCurrent ? _currentUniqueEventText : _pastUniqueEventText),
                  Localize(unique->name));
  }
  // A car that no unique event lists is said to come from boxes.
  return Localize(_fromBoxesText);
}

void UpgradeScreenView::Describe(FieldTable& table) {
  using T = UpgradeScreenView;
  table.Field("rankView", &T::_rankView).Field("tooltipRankView", &T::_tooltipRankView);
  table.Field("carStarsView", &T::_carStarsView)
      .Field("carSlot", &T::_carSlot)
      .Field("parameters", &T::_parameters);
  table.Field("upgradePanel", &T::_upgradePanel).Field("fullyImprovedHolder", &T::_fullyImprovedHolder);
  table.Field("levelToggle", &T::_levelToggle).Field("levelPriceView", &T::_levelPriceView);
  table.Field("upgradeStars", &T::_upgradeStars).Field("starsUpgradePriceLabel", &T::_starsUpgradePriceLabel);
  table.Field("starsUpgradePriceButton", &T::_starsUpgradePriceButton);
  table.Field("canUpgradeStarColor", &T::_canUpgradeStarColor);
  table.Field("canNotUpgradeStarColor", &T::_canNotUpgradeStarColor);
  table.Field("enhancementBtn", &T::_enhancementBtn)
      .Field("skinsBtn", &T::_skinsBtn)
      .Field("selectBtn", &T::_selectBtn);
  table.Field("upgradeLevelBtn", &T::_upgradeLevelBtn).Field("confirmLevelupBtn", &T::_confirmLevelupBtn);
  table.Field("wayToEarnBtn", &T::_wayToEarnBtn)
      .Field("getBtn", &T::_getBtn)
      .Field("starUpBtn", &T::_starUpBtn);
  table.Field("upgradeStarsBtn", &T::_upgradeStarsBtn, "none")
      .Field("confirmStarupBtn", &T::_confirmStarupBtn, "none");
  table.Field("lockReasonLabel", &T::_lockReasonLabel).Field("fromBoxesText", &T::_fromBoxesText);
  table.Field("currentUniqueEventText", &T::_currentUniqueEventText)
      .Field("pastUniqueEventText", &T::_pastUniqueEventText);
}

}  // namespace zr
