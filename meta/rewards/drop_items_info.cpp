/*
 * Turns reward strings such as "id#count" into classified items, sums and currencies, and passes
 * items on to the handler of their kind. The list functions build on each other:
 * AddItemsFromDropTo does the summing, the filters by type work on its result, and the upgrade
 * parts on theirs. Sums are made in 64 bits and then capped to an int. Handing out goes through
 * GetHandler, whose handlers are kept in the world's state.
 */
#include "meta/rewards/drop_items_info.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "platform/core/world_state.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

namespace {

// One handler for each kind, found by its own Type(). A new handler needs a field here and a place
// in the list in Of; without the latter its items go to the shop's handler, which is left out of
// the list because it is the fallback.
struct DropHandlers {
  ShopItemsHandler shopItems;
  CurrencyItemsHandler currencies;
  CollectionItemsHandler cards;
  UpgradeItemsHandler upgradeParts;
  CashPackHandler cashPacks;
  CarsPackHandler carPacks;
  LootboxItemHandler lootboxes;
  BoosterItemHandler boosters;
  CarItemHandler cars;
  UniversalPartHandler universalParts;
  EventDropHandler events;

  IDropItems& Of(DropType type) {
    for (IDropItems* handler :
         std::initializer_list<IDropItems*>{&currencies, &cards, &upgradeParts, &cashPacks, &carPacks,
                                            &lootboxes, &boosters, &cars, &universalParts, &events})
      if (handler->Type() == type) return *handler;
    return shopItems;
  }
};

// Whether the item only fills the wallet, which the server's reply does by itself.
bool IsWalletItem(std::string_view item) {
  using enum schema::TCashType;
  // A currency always counts as a wallet item, a cash pack only if it holds one of the types
  // listed below. A pack that the configuration does not know is none, so it still reaches its
  // handler.
  const DropType type = DropItemsInfo::GetDropItemType(item);
  if (type != DropType::CashPack) return type == DropType::Currency;
  const auto pack = CashPackHandler::GetPack(DropItemsInfo::GetItemId(item));
  return pack &&
         Contains({Coin, Gear, Exp, SteelToken, TarnelToken, Ticket, AutoraceTicket}, *pack->cashType);
}

}  // namespace

std::string DropItem::ToString() const { return count < 2 ? id : ComposeIdCountString(id, count); }

// The id is put in lower case for comparing, while reward keeps the string as it came.
std::optional<DropItem> DropItemsInfo::GetOneDropItemInfo(std::string_view item) {
  const std::optional<RewardItem> parsed = TryToParseIdCountString(item);
  if (!parsed) return std::nullopt;
  return DropItem{std::string(item), ToLower(parsed->id), parsed->count, parsed->level,
                  GetDropItemType(item)};
}

IDropItems& DropItemsInfo::GetHandler(std::string_view item) {
  return WorldState<DropHandlers>().Of(GetDropItemType(item));
}

// Letter case does not matter. Only the first argument is stripped to its id, so itemId has to be
// a bare one, without a count.
bool DropItemsInfo::IsRewardEqualItem(std::string_view item, std::string_view itemId) {
  return ToLower(GetItemId(item)) == ToLower(itemId);
}

bool DropItemsInfo::IsCarSkin(std::string_view carBaseId) {
  return !carBaseId.empty() && !RemotePrefabsManager::Prefabs().GetDefaultCarById(carBaseId);
}

// Keeps order and duplicates, and sums nothing. A kind that stands in both lists is left out, as
// prohibited wins.
std::vector<DropItem> DropItemsInfo::SplitByDropType(const ItemList& items,
                                                     const std::vector<DropType>& allowed,
                                                     const std::vector<DropType>& prohibited) {
  std::vector<DropItem> found;
  for (const std::string& item : items) {
    const std::optional<DropItem> info = GetOneDropItemInfo(item);
    if (info && (allowed.empty() || Contains(allowed, info->type)) && !Contains(prohibited, info->type))
      found.push_back(*info);
  }
  return found;
}

// Adds to what counts already holds, so several lists can be gathered in one map. Two items of
// 2,000,000,000 make 4,000,000,000, which no int holds; hence the sum in 64 bits before the cap.
void DropItemsInfo::AddItemsFromDropTo(Counts& counts, const ItemList& items) {
  for (const std::string& item : items)
    if (const std::optional<RewardItem> parsed = TryToParseIdCountString(item))
      counts[parsed->id] = CapAmount(int64_t(counts[parsed->id]) + parsed->count);
}

DropItemsInfo::Counts DropItemsInfo::GetItemsFromDrop(const ItemList& items) {
  return GetItemsFromDrops({items});
}

DropItemsInfo::Counts DropItemsInfo::GetItemsFromDrops(const std::vector<ItemList>& lists) {
  Counts counts;
  for (const ItemList& items : lists) AddItemsFromDropTo(counts, items);
  return counts;
}

// Sums first and classifies afterwards, so each id is classified once, by its bare name.
DropItemsInfo::Counts DropItemsInfo::GetItemsFromDropByType(const ItemList& items, DropType type) {
  Counts counts;
  for (const auto& [id, count] : GetItemsFromDrop(items))
    if (GetDropItemType(id) == type) counts[id] = count;
  return counts;
}

int DropItemsInfo::GetCountItemsFromDropByType(const ItemList& items, DropType type) {
  int64_t sum = 0;
  for (const auto& [id, count] : GetItemsFromDropByType(items, type)) sum += count;
  return CapAmount(sum);
}

// Empty strings in the list never match, whatever itemId is.
bool DropItemsInfo::ContainsItem(const ItemList& items, std::string_view itemId) {
  return std::ranges::any_of(
      items, [&](const std::string& item) { return !item.empty() && IsRewardEqualItem(item, itemId); });
}

// {"a#1", "b#2"} and {"a#3"} become {"a#4", "b#2"}.
ItemList DropItemsInfo::AddAllRewards(const std::vector<ItemList>& lists) {
  return ToItems(GetItemsFromDrops(lists));
}

ItemList DropItemsInfo::ToItems(const Counts& counts) {
  ItemList items;
  for (const auto& [id, count] : counts) items.push_back(ComposeIdCountString(id, count));
  return items;
}

ItemList DropItemsInfo::SplitRewardText(std::string_view text) {
  if (text.empty()) return {};
  const std::vector<std::string_view> items = Split(text, ",");
  // The pieces are views into the text; the list makes strings of its own from them, so it may
  // outlive the text.
  return {items.begin(), items.end()};
}

Currencies DropItemsInfo::GetCurrencyDrop(const ItemList& items) {
  Currencies sum;
  for (const std::string& item : items) sum += GetOneCurrencyDrop(item);
  return sum;
}

// Whatever is no cash pack gives zero there and is then read as a plain currency.
Currencies DropItemsInfo::GetOneCurrencyDrop(std::string_view item) {
  const Currencies pack = TryParseCashPack(item);
  return pack.IsZero() ? Currencies::FromItem(item, true) : pack;
}

// The amount is the pack's content times the item's count: three packs of 500 give 1500,
// multiplied in 64 bits. Another kind of item or an unknown pack gives zero.
Currencies DropItemsInfo::TryParseCashPack(std::string_view item) {
  if (GetDropItemType(item) != DropType::CashPack) return {};
  const RewardItem parsed = *TryToParseIdCountString(item);
  const auto pack = CashPackHandler::GetPack(parsed.id);
  return pack ? Currencies::Of(pack->cashType, int64_t(*pack->count) * parsed.count) : Currencies();
}

// Different ids can share a type, as all car models do, so their counts are joined here.
// GetResourcesDropList keeps them apart.
schema::Map<UpgradePartType, int> DropItemsInfo::GetResourcesDrop(const ItemList& items) {
  schema::Map<UpgradePartType, int> counts;
  for (const UpgradePartDrop& part : GetResourcesDropList(items))
    counts[part.type] = CapAmount(int64_t(counts[part.type]) + part.count);
  return counts;
}

std::vector<UpgradePartDrop> DropItemsInfo::GetResourcesDropList(const ItemList& items) {
  std::vector<UpgradePartDrop> parts;
  for (const auto& [id, count] : GetItemsFromDropByType(items, DropType::UpgradePart))
    parts.push_back({GetItemTypeByName(id), id, count});
  return parts;
}

// Wallet items are skipped because the server's reply already brings them, and would be handed out
// a second time here. The handler gets the whole string, so the count beside it stays 1.
void DropItemsInfo::DropItemsWithoutCurrency(const ItemList& items, std::string_view productId) {
  for (const std::string& item : items | std::views::reverse)
    if (!IsWalletItem(item)) GetHandler(item).Add(item, 1, productId);
}

// Unlike DropItemsWithoutCurrency it skips no wallet items: whatever is drawn goes to its handler,
// with itself as the product.
std::string DropItemsInfo::DropRandomItem(const ItemList& items) {
  if (items.empty()) return {};
  std::string item = AtRandom(items);
  GetHandler(item).Add(item, 1, item);
  return item;
}

// Draws as often as the list is long, each time from the full list. Of three items one may
// therefore come up twice and another not at all.
void DropItemsInfo::DropItemsAndLuanch(const ItemList& items, const ItemList& randomItems) {
  DropItemsWithoutCurrency(items, {});
  for (size_t i = 0; i < randomItems.size(); i++) DropRandomItem(randomItems);
}

}  // namespace zr
