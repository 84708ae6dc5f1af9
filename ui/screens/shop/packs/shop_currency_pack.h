#pragma once

#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "services/events/economy/shop_section.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class ShopItemBox;

// The section that sells the packs of one currency.
class ShopCurrencyPack : public Component, public IShopPack {
 public:
  static bool HasBonus(schema::TCashType type);  // the first purchase of Coin counts double

  bool NeedNotificationsUpdate() const override { return false; }
  void Repaint() override;
  void RepaintAvailability() override;
  std::vector<ShopItemPtr> GetItems() const override { return ShopItems::GetItems(_type); }

  static void Describe(FieldTable& table);

 private:
  schema::TCashType _type = schema::TCashType::Coin;
  Ref<SceneObject> _bonusTitle;  // may be missing
  std::vector<Ref<ShopItemBox>> _items;
  ShopSection _shopSection = ShopSection::None;
};

// Shows some objects while the player has a monthly card, and others while not.
class ShowIfMonthlyCardActive : public Component {
 public:
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _showIfActive, _showIfNotActive;
};

}  // namespace zr
