#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "schema/types/economy.h"
#include "server/rules/currencies.h"

namespace zr {

using ShopItemPtr = std::shared_ptr<schema::ShopItem>;

// Finds the shop's items in the configuration.
struct ShopItems {
  static ShopItemPtr GetItem(std::string_view id);                                // null when there is none
  static std::vector<ShopItemPtr> GetItems(const std::vector<std::string>& ids);  // unknown ids are left out
  static std::vector<ShopItemPtr> GetItems(schema::TCashType sold);               // the packs of a currency
  static std::vector<ShopItemPtr> GetItemsByName(std::string_view name);
  static std::vector<ShopItemPtr> GetItemsById(std::string_view id, bool partial);
  static std::vector<ShopItemPtr> GetTicketItems() { return GetItemsByName("Ticket Pack"); }
  static std::vector<ShopItemPtr> GetAutoraceTicketItems() { return GetItemsByName("Auto Ticket Pack"); }
  static std::vector<ShopItemPtr> GetTokenItems() { return GetItemsById("Tokens_", true); }
};

// What shop items cost in the game's own currencies. A missing item costs nothing.
struct ShopItemPrice {
  static Currencies GetPrice(const ShopItemPtr& item);
  static bool IsNonZeroPrice(const ShopItemPtr& item) { return !GetPrice(item).IsZero(); }
  // Tells whether the player can pay, and opens the shop at the missing currency when not. Does nothing at all unless
  // the price is in exactly one currency.
  static void CheckEnoughCashOrOpenShop(const ShopItemPtr& item,
                                        const std::function<void(bool isEnough)>& onResult);
};

}  // namespace zr
