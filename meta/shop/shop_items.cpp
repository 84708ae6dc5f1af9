/*
 * Looks shop items up in the remote configuration and tests their price against the player's
 * balance. The lookup of a single id gives one item or null, while the list forms give an empty
 * list when nothing fits.
 */
#include "meta/shop/shop_items.h"

#include "meta/upward/shop_screens.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/shop_prices.h"

namespace zr {

ShopItemPtr ShopItems::GetItem(std::string_view id) {
  // An empty id is answered without a search, so it can't match a row whose own id is empty.
  return id.empty() ? nullptr
                    : FindRecord(RemotePrefabsManager::Prefabs().shopItems, &schema::ShopItem::id, id);
}

std::vector<ShopItemPtr> ShopItems::GetItems(const std::vector<std::string>& ids) {
  std::vector<ShopItemPtr> items;
  for (const std::string& id : ids)
    if (ShopItemPtr item = GetItem(id)) items.push_back(item);
  return items;
}

std::vector<ShopItemPtr> ShopItems::GetItems(schema::TCashType sold) {
  switch (sold) {
    case schema::TCashType::Coin: return *RemotePrefabsManager::Prefabs().goldPacks;
    case schema::TCashType::Gear: return *RemotePrefabsManager::Prefabs().gearPacks;
    case schema::TCashType::SteelToken:
    // The two token currencies share one list, picked by a piece of the id.
    case schema::TCashType::TarnelToken: return GetTokenItems();
    case schema::TCashType::Ticket: return GetTicketItems();
    case schema::TCashType::AutoraceTicket: return GetAutoraceTicketItems();
    default: return {};
  }
}

std::vector<ShopItemPtr> ShopItems::GetItemsByName(std::string_view name) {
  return FindRecords(RemotePrefabsManager::Prefabs().shopItems, &schema::ShopItem::name, name);
}

std::vector<ShopItemPtr> ShopItems::GetItemsById(std::string_view id, bool partial) {
  std::vector<ShopItemPtr> items;
  // A partial match may stand anywhere in the id, and an empty piece fits every item.
  for (const ShopItemPtr& item : RemotePrefabsManager::Prefabs().shopItems)
    if (partial ? item->id->find(id) != std::string::npos : item->id == id) items.push_back(item);
  return items;
}

Currencies ShopItemPrice::GetPrice(const ShopItemPtr& item) {
  return item ? GetShopItemPrice(*item) : Currencies();
}

void ShopItemPrice::CheckEnoughCashOrOpenShop(const ShopItemPtr& item,
                                              const std::function<void(bool)>& onResult) {
  const std::optional<CashAmount> price = GetPrice(item).TryExtractSingleCurrency();
  if (!price) return;
  const bool isEnough = Profile::CanSpendCash(price->type, price->amount);
  // The caller gets its answer before the shop opens, so whatever it does on a refusal comes
  // first.
  onResult(isEnough);
  if (!isEnough) Upward<ShopScreens>::Get().OpenAtCurrency(price->type);
}

}  // namespace zr
