#pragma once

#include <functional>
#include <optional>
#include <string>

#include "meta/shop/shop_item_cost.h"
#include "server/items/item_registry.h"

namespace zr {

// What the player is asked to buy, and for how much.
struct ShopApproveItem {
  // clang-format off
  // Chooses the popup's layout and picture.
  enum class ShopType {
    Unknown, Gears, Coins, Tickets, Booster, Lootbox, CarParts, SteelTokens, TarnelTokens, ClassMaterials, Tools,
    Blueprints, AutoraceTicket,
  };
  // clang-format on

  ShopApproveItem() = default;
  explicit ShopApproveItem(const ShopItemCost& cost);
  // The price is the fund's first amount above 0.
  ShopApproveItem(const std::string& reward, const schema::TFund& price, std::string name,
                  std::string description);
  // For the shops of events. A price in an event's own currency has the cash type Money and a ready text; the caller
  // has tested that balance.
  ShopApproveItem(const std::string& itemId, int count, std::string name, std::string description, int cost,
                  schema::TCashType cashType, ShopType shopType, std::string priceLabel);

  DropType dropType = DropType::Unknown;  // of the first item
  ShopType shopType = ShopType::Unknown;
  std::string name, description;
  ItemList items;
  std::string item;  // the first of them
  int count = 0;     // shown on the picture
  std::string imageId;
  schema::TCashType cashType = schema::TCashType::Coin;
  int cashAmount = 0;
  std::string priceLabel;                    // shown in place of the price for Money
  std::optional<ShopItemCost> shopItemCost;  // none: the buy action pays

  bool CanSpend() const;
  void Pay(const std::function<void()>& onBuy) const;

 private:
  void UpdateVariables();
};

}  // namespace zr
