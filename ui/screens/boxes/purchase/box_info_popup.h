#pragma once

#include <functional>
#include <string>
#include <vector>

#include "meta/shop/shop_item_cost.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/lootboxes.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class LootboxVisualSelector;
class UICarIcon;
class UICost;
class UIIconLootbox;

// Shows the featured cars of a box in two icons, which move on by one car at intervals.
class LootboxVehicleAnimationHelper : public Component {
 public:
  void FillCarIcons(std::vector<schema::CarBaseId> cars);
  void UpdateVehicles();  // does nothing without cars

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UICarIcon> _firstCarIcon, _secondCarIcon;
  float _interval = 2.5f;  // seconds

  // --- state ---
  std::vector<schema::CarBaseId> _carBaseIds;
  size_t _index = 0;    // of the car that the first icon shows next
  float _shownFor = 0;  // seconds
};

struct BoxInfoPopupModel : ScreenViewModel {
  schema::LootboxType typeBox = {};
  std::string lootboxId, title, description;
};

class BoxInfoPopupView : public Component {
 public:
  void Init(std::function<void()> onBuy, std::function<void()> onBuy10, std::function<void()> onBoxInfo);
  void Repaint(const BoxInfoPopupModel& model, const ShopItemCost& cost);
  void RepaintCollection(const BoxInfoPopupModel& model);
  void RepaintButtons(const ShopItemCost& cost);
  void SetCarListDescription(const std::vector<schema::CarBaseId>& cars);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _title, _materialBoxDescription, _vehicleBoxDescription, _vehicleBoxCarListDescription;
  Ref<UIIconLootbox> _iconLootboxSupplies, _iconLootboxVehicles;
  Ref<Button> _infoButton, _buttonBuy, _buttonBuy10;
  std::vector<Ref<SceneObject>> _vehicleObjects, _suppliesObjects;
  Ref<LootboxVehicleAnimationHelper> _animationHelper;
  Ref<UICost> _costLabel, _costLabel10;
  Ref<LootboxVisualSelector> _visualSelector;
};

// Sells a box of the shop, one or ten at a time. What was bought is shown by UnpackScreen.
class BoxInfoPopup : public SimpleScreen<BoxInfoPopup> {
 public:
  static constexpr int bundleSize = 10;

  static void Approve(ShopItemPtr shopItem);

  // True once the vehicle box has made room for another one.
  static bool TellIfGone(const schema::ShopItem& box);
  // Also without the popup. Tokens that are missing are offered first. One purchase runs at a time.
  static void PayLootbox(int count, const ShopItemPtr& shopItem);

  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static void PayLootboxInternal(int count, const ShopItemCost& cost);
  void OnBuy() const { PayLootbox(1, _shopItem); }
  void OnBuy10() const { PayLootbox(bundleSize, _shopItem); }
  void OnBoxInfo() const;
  void OnUpdateVehicleBox();

  Ref<BoxInfoPopupView> _view;

  ShopItemPtr _shopItem;
  ShopItemCost _itemCost;
  BoxInfoPopupModel _model;
};

}  // namespace zr
