/*
 * Draws the skins tab from a finished view model and passes the player's choices back through
 * callbacks. Init must come first on both views, because it stores the callbacks that the handlers
 * call later. The tab's Repaint then fills the counter, the tier toggles and the description, and
 * hands the same model to the list of groups at the end. The tier callbacks that the list receives
 * in Init lead back here and move the toggles.
 */
#include "ui/screens/collections/skins/skins_tab_view.h"

#include "foundation/localization/localization.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<CollectionsSkinsDescriptionView>;
template struct Registered<CollectionsSkinsTabView>;

// The format is taken from the label only while it is empty. After a Repaint the label holds
// finished text with a car's name in it, so reading it again on a second Init would lose the {0}.
void CollectionsSkinsDescriptionView::Init(std::function<void(schema::CarBaseId)> onBuySkin) {
  _onBuySkin = std::move(onBuySkin);
  if (_tooltipFormat.empty()) _tooltipFormat = _tooltipText->text;
}

void CollectionsSkinsDescriptionView::OnEnabled() {
  // The handler reads _carBaseId at the tap, so a Repaint is enough to change which skin the
  // button stands for.
  UIHelper::SetAction(_btnBuy, this, [this] { _onBuySkin(_carBaseId); });
}

void CollectionsSkinsDescriptionView::Repaint(const SkinsTabViewModel::SkinDescriptionViewModel& skin) {
  const CarInfo::DataPtr data = CarInfo::GetDataById(skin.car);
  // Without data for the car the whole panel is hidden, and everything below, _carBaseId included,
  // keeps its last value.
  Object().SetActive(data != nullptr);
  if (!data) return;
  _carBaseId = skin.car;
  _buyPanelHolder->SetActive(skin.canBuy);
  _claimInfoPanelHolder->SetActive(!skin.isClaimed);
  _carIcon->Set(data);
  _bonusView->Repaint(skin.bonus);
  _collectorPointsLabel->text = std::to_string(skin.collectorPointsCount);
  _priceLabel->text = Format(_priceText, skin.price);
  _itemDescription->text = Format(Localize(_buyText), skin.upgradeParts, data->title);
  _carRarity->text = Format(Localize(_rarityText), Localize(skin.rarity));
  SetActiveSafe(_specialLabel, !skin.collectionLabel.empty());
  if (!skin.collectionLabel.empty()) IconManager::GetLabelIconAsync(skin.collectionLabel, _specialLabel);
  if (_affectedCarIcon) _affectedCarIcon->Repaint(skin.affectedCar);
  _tooltipText->text = Format(Localize(_tooltipFormat), skin.affectedCarName);
}

void CollectionsSkinsDescriptionView::Describe(FieldTable& table) {
  using T = CollectionsSkinsDescriptionView;
  table.Field("carRarity", &T::_carRarity).Field("carIcon", &T::_carIcon).Field("btnBuy", &T::_btnBuy);
  table.Field("bonusView", &T::_bonusView).Field("collectorPointsLabel", &T::_collectorPointsLabel);
  table.Field("claimInfoPanelHolder", &T::_claimInfoPanelHolder);
  table.Field("buyPanelHolder", &T::_buyPanelHolder).Field("itemDescription", &T::_itemDescription);
  table.Field("priceLabel", &T::_priceLabel).Field("specialLabel", &T::_specialLabel);
  table.Field("affectedCarIcon", &T::_affectedCarIcon, "none").Field("tooltipText", &T::_tooltipText);
  table.Field("priceText", &T::_priceText).Field("buyText", &T::_buyText);
  table.Field("rarityText", &T::_rarityText).Field("tooltipFormat", &T::_tooltipFormat);
}

void CollectionsSkinsTabView::Init(const Actions& actions) {
  _skinGroupsView->Init(
      actions.onSelectSkin, [this](int tier) { OnSwitchTier(tier); },
      [this](int tier) { OnScrollToTier(tier); });
  _skinDescriptionView->Init(actions.onBuySkin);
  // Handlers add up, so without this a second Init would report each choice twice.
  _tierToggles->OnSelected.RemoveAll();
  // The callback is copied into the handler, because actions is only a reference and may be gone
  // by the time of a choice. The index is cast straight to a tier, so the toggles must stand in
  // the order of CarTier.
  _tierToggles->OnSelected.Add(this, [onSelect = actions.onSelectTier](int index, const std::any&) {
    onSelect(schema::CarTier(index));
  });
  _onScrollToTier = actions.onScrollToTier;
}

Routine CollectionsSkinsTabView::Repaint(const SkinsTabViewModel& model) {
  _skinsCountLabel->text = Format(Localize(_skinsCountText), model.skinsCount, model.maxSkinsCount);
  SetTierIndex(int(model.selectedTier));
  // Toggles and notifications are matched by index, so the model needs an entry for each toggle.
  for (size_t i = 0; i < _toggleByTier.size(); i++)
    _toggleByTier[i]->ShowNotification(model.tierNotifications.at(i));
  _skinDescriptionView->Repaint(model.skinDescription);
  // Awaited last, so the parts above are already up to date while the list may still be at work.
  co_await _skinGroupsView->Repaint(model);
}

void CollectionsSkinsTabView::SetTierIndex(int tier) { _tierToggles->Select(tier); }

void CollectionsSkinsTabView::OnScrollToTier(int tier) {
  SetTierIndex(tier);
  _onScrollToTier(schema::CarTier(tier));
}

void CollectionsSkinsTabView::Describe(FieldTable& table) {
  using T = CollectionsSkinsTabView;
  table.Field("skinGroupsView", &T::_skinGroupsView).Field("skinDescriptionView", &T::_skinDescriptionView);
  table.Field("skinsCountLabel", &T::_skinsCountLabel).Field("tierToggles", &T::_tierToggles);
  table.Field("toggleByTier", &T::_toggleByTier).Field("skinsCountText", &T::_skinsCountText);
}

}  // namespace zr
