#pragma once

#include <vector>

#include "meta/shop/shop_items.h"

namespace zr {

// A section of the shop. Implemented by a component.
class IShopPack {
 public:
  virtual ~IShopPack() = default;

  virtual bool NeedNotificationsUpdate() const = 0;  // the tabs' badges should be checked after a scroll
  virtual void Repaint() = 0;
  virtual void RepaintAvailability() = 0;  // only what depends on the player's balances
  // The items of the configuration that it sells; empty for a section that sells something else.
  virtual std::vector<ShopItemPtr> GetItems() const = 0;
};

// A cell that sells one shop item. Implemented by a component.
class IShopItem {
 public:
  virtual ~IShopItem() = default;

  virtual void Repaint(const ShopItemPtr& item, int index) = 0;  // the index is its place in the section
  virtual void UpdateAvailability() = 0;                         // a balance has changed
};

}  // namespace zr
