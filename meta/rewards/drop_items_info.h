#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/text/enum_parsing.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "server/items/item_registry.h"
#include "server/rules/currencies.h"

namespace zr {

class IDropItems;

// One reward item string, read and classified.
struct DropItem {
  std::string reward;  // the whole string
  std::string id;      // in lower case
  int count = 0;
  int level = 1;
  DropType type = DropType::Unknown;

  std::string ToString() const;  // "id", or "id#count" from two on
  template <class E>
  E IdToEnum(E otherwise) const {
    return TryParseIgnoreCase<E>(id).value_or(otherwise);
  }
};

struct UpgradePartDrop {
  UpgradePartType type = UpgradePartType::Unknown;
  std::string id;  // as it is written
  int count = 0;
  bool operator==(const UpgradePartDrop&) const = default;
};

// Classifies, sums and filters lists of reward item strings, and knows the handler of each kind of item. Empty strings
// in a list are skipped. The game server grants every reward: nothing here changes what the player owns, except that
// a car pack which is handed to its handler shows its cars at once.
class DropItemsInfo : public ItemRegistry {
 public:
  // Summed counts by id, in the order of first appearance. Ids that differ in letter case are summed apart.
  using Counts = schema::Map<std::string, int>;

  // --- one item ---
  static std::optional<DropItem> GetOneDropItemInfo(std::string_view item);  // null for an empty string
  static IDropItems& GetHandler(std::string_view item);                      // the shop's for an unknown item
  static bool IsRewardEqualItem(std::string_view item, std::string_view itemId);
  static bool IsCarSkin(std::string_view carBaseId);  // it names no default car of the configuration

  // --- lists ---
  // An empty `allowed` allows every kind.
  static std::vector<DropItem> SplitByDropType(const ItemList& items, const std::vector<DropType>& allowed,
                                               const std::vector<DropType>& prohibited = {});
  static Counts GetItemsFromDrop(const ItemList& items);
  static Counts GetItemsFromDrops(const std::vector<ItemList>& lists);
  static Counts GetItemsFromDropByType(const ItemList& items, DropType type);
  static int GetCountItemsFromDropByType(const ItemList& items, DropType type);
  static void AddItemsFromDropTo(Counts& counts, const ItemList& items);
  static bool ContainsItem(const ItemList& items, std::string_view itemId);
  static ItemList AddAllRewards(const std::vector<ItemList>& lists);  // one item for each id
  static ItemList ToItems(const Counts& counts);
  static ItemList SplitRewardText(std::string_view text);  // "a#1,b#2", as some replies carry their rewards

  // --- currencies and upgrade parts; cash packs count as what they hold ---
  static Currencies GetCurrencyDrop(const ItemList& items);
  static Currencies GetOneCurrencyDrop(std::string_view item);
  static Currencies TryParseCashPack(std::string_view item);
  static schema::Map<UpgradePartType, int> GetResourcesDrop(const ItemList& items);
  static std::vector<UpgradePartDrop> GetResourcesDropList(const ItemList& items);

  // --- handing items to their handlers ---
  // The last one first.
  static void DropItemsWithoutCurrency(const ItemList& items, std::string_view productId);
  static std::string DropRandomItem(const ItemList& items);  // gives the one drawn
  static void DropItemsAndLuanch(const ItemList& items, const ItemList& randomItems);
  static void DropSimpleItemsAndLuanch(const ItemList& items) { DropItemsWithoutCurrency(items, {}); }
};

}  // namespace zr
