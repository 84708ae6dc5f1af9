#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/upward/drop_item_facts.h"
#include "server/rules/currencies.h"

namespace zr {

// The kinds of reward item.
enum class DropType {
  Unknown,
  Currency,
  CollectionCard,
  UpgradePart,
  ShopItem,
  CashPack,
  CarsPack,
  Lootbox,
  Booster,
  Car,
  UniversalPart,
  Event,
};

// Parts that fit every car, or every car of one tier. The members' names are their item ids.
enum class UniversalParts { Unknown, UVP, Tier1Parts, Tier2Parts, Tier3Parts, Tier4Parts, Tier5Parts };

// Knows what kind of thing each item id names, in any letter case. The profile, the car catalogue, the inventory and
// the events register their ids when they load. Nothing is ever removed, and the first kind of an id stays unless a
// registration asks to replace it. Features use it through DropItemsInfo, which adds the handlers and the lists.
class ItemRegistry {
 public:
  // The currencies of the seasonal event, which have no cash type.
  static constexpr std::array<std::string_view, 5> halloweenCurrency = {
      "pumpkinticket", "ghostticket", "candy", "pumpkincandy", "ghostcandy"};

  static void RegisterItem(std::string_view id, DropType type, bool replace = false);
  static void RegisterUniversalParts();
  static void RegisterCurrencies();  // the cash types and the seasonal event's
  static void RegisterCurrencies(const std::vector<std::string>& names);
  static void RegisterUpgradeParts();
  // These follow the configuration, so they replace.
  static void RegisterLootboxes();
  static void RegisterBoosters();
  static void RegisterEvents();
  static void RegisterExplicitDropItems();

  // All of these take a whole item string.
  static std::string GetItemId(std::string_view item);
  static DropType GetDropItemType(std::string_view item);
  static ExplicitDropType GetExplicitDropType(std::string_view item);

  static std::vector<std::string> GetAllLootboxesIds();
  static std::vector<ExplicitDropType> CurrencyExplicitDropTypes();
};

}  // namespace zr
