/*
 * Declares the two views that draw the skins tab: a panel for the selected skin, and the tab
 * around it with its tier toggles, counter and list of groups. The tab passes the buy callback on
 * to the panel in Init, and its Repaint gives the panel and the list their share of one view
 * model.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/screens/collections/skins/skin_group_views.h"

namespace zr {

class ToggleBaseGroup;
class UICarSlot;
class UICommonToggle;

// The selected skin: its car, rarity, collector points, bonus and price.
class CollectionsSkinsDescriptionView : public Component {
 public:
  // Needed before the first tap on the buy button, since calling an empty std::function throws.
  void Init(std::function<void(schema::CarBaseId)> onBuySkin);
  void Repaint(const SkinsTabViewModel::SkinDescriptionViewModel& skin);

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> _carRarity, _collectorPointsLabel, _itemDescription, _priceLabel, _tooltipText;
  Ref<UICarSlot> _carIcon;
  Ref<Button> _btnBuy;
  Ref<CollectionsBonusView> _bonusView;
  Ref<SceneObject> _claimInfoPanelHolder, _buyPanelHolder;
  Ref<Image> _specialLabel;
  Ref<UICarIcon> _affectedCarIcon;  // may be missing
  // Formatted as it stands, whereas the texts below go through Localize first.
  std::string _priceText = "{0}";
  std::string _buyText = "Sold in the garage, with {0} parts for the {1}.", _rarityText = "{0} skin";
  std::string _tooltipFormat;  // {0} is the car; empty: the tooltip's own text

  // --- state ---
  std::function<void(schema::CarBaseId)> _onBuySkin;
  // The skin of the last Repaint that found its data.
  schema::CarBaseId _carBaseId = schema::CarBaseId::None;
};

class CollectionsSkinsTabView : public CollectionsTabView {
 public:
  struct Actions {
    OnSelectSkin onSelectSkin;
    std::function<void(schema::CarBaseId)> onBuySkin;
    std::function<void(schema::CarTier)> onSelectTier, onScrollToTier;
  };

  void Init(const Actions& actions);
  void ResetView() { _skinGroupsView->ResetView(); }
  Routine Repaint(const SkinsTabViewModel& model);

  void SetTierIndex(int tier);
  void OnSwitchTier(int tier) { SetTierIndex(tier); }
  void OnScrollToTier(int tier);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsSkinsGroupsView> _skinGroupsView;
  Ref<CollectionsSkinsDescriptionView> _skinDescriptionView;
  Ref<Label> _skinsCountLabel;
  Ref<ToggleBaseGroup> _tierToggles;
  // The position is the tier's number, in step with the model's tierNotifications.
  std::vector<Ref<UICommonToggle>> _toggleByTier;
  std::string _skinsCountText = "Skins {0}/{1}";

  // Set by Init; OnScrollToTier calls it without a check.
  std::function<void(schema::CarTier)> _onScrollToTier;
};

}  // namespace zr
