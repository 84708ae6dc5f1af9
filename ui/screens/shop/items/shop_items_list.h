#pragma once

#include "foundation/startup/singleton_instantiator.h"
#include "meta/shop/shop_item_cost.h"
#include "platform/canvas/graphic.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class Button;
class UIItemCost;

// A cell that sells one shop item and shows an icon for each of its rewards.
class ShopItemsList : public AutoCreateInstances<Image>, public IShopItem {
 public:
  void Repaint(const ShopItemPtr& item, int index) override;
  void UpdateAvailability() override;
  void SetShopSection(ShopSection section) { _shopSection = section; }
  void OnBuyClick();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UIItemCost> _cost;  // may be missing
  Ref<Button> _button;

  // --- state ---
  ShopItemPtr _pack;
  ShopItemCost _itemCost;
  ShopSection _shopSection = ShopSection::None;
};

}  // namespace zr
