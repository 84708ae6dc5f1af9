#pragma once

#include <string>

#include "ui/screens/shop/items/shop_pack_bases.h"

namespace zr {

class LootboxVehicleAnimationHelper;
class LootboxVisualSelector;
class UIIconLootbox;
class UILootbox;
class UITimer;

// What the cards of boxes share: a tap opens the popup that sells the box, and a small button its drop rates.
class ShopLootboxCell : public ShopItemBox {
 public:
  ShopLootboxCell() { _shopSection = ShopSection::Boxes; }

  void Repaint(const ShopItemPtr& item, int index) override;
  void OnShopApproveRequested() override;
  void OnBoxInfo();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  std::string _lootboxId;

 private:
  Ref<Button> _infoButton;  // may be missing
};

// A material box, with the crate points that come with it.
class ShopItemBoxLootbox : public ShopLootboxCell {
 public:
  void Repaint(const ShopItemPtr& item, int index) override;

  static void Describe(FieldTable& table);

 private:
  Ref<UILootbox> _lootboxIcon;
  Ref<Label> _cratePartsLabel;
};

// A vehicle box, with its cars in turn and the time until the next box takes its place.
class ShopItemVehicleLootbox : public ShopLootboxCell {
 public:
  void Repaint(const ShopItemPtr& item, int slotIndex) override;

  static void Describe(FieldTable& table);

 private:
  Ref<UIIconLootbox> _lootboxIcon;
  Ref<Label> _lootboxName;
  Ref<UITimer> _lootboxTimer;
  Ref<LootboxVehicleAnimationHelper> _animationHelper;
  Ref<LootboxVisualSelector> _visualSelector;
};

// The cards of the shop's material boxes, or of its vehicle boxes.
class ShopBoxesPack : public ShopPackCustomItems<schema::BoxesPack, ShopItemBox> {
 public:
  enum class BoxType { Material, Vehicle };

  std::vector<ShopItemPtr> GetItems() const override;
  void OnViewed();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  BoxType _type = BoxType::Material;
};

}  // namespace zr
