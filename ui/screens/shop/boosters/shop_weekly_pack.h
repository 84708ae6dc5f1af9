#pragma once

#include <array>

#include "platform/scene/object.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class ShopItemBooster;

// The section that sells the two boosters, singly and as a bundle. It hides itself while all three are locked.
class ShopWeeklyPack : public Component, public IShopPack {
 public:
  void OnViewed();

  bool NeedNotificationsUpdate() const override { return _needNotificationsUpdate; }
  void Repaint() override;
  void RepaintAvailability() override {}
  std::vector<ShopItemPtr> GetItems() const override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::array<Ref<ShopItemBooster>, 3> Slots() const { return {_allBoostersBox, _vaziruruBox, _ticketBox}; }

  Ref<ShopItemBooster> _allBoostersBox, _vaziruruBox, _ticketBox;
  bool _needNotificationsUpdate = false;
};

}  // namespace zr
