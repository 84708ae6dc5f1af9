/*
 * Answers what discount an item has, first from the list kept in the world state, then by working
 * one out from the configured price and the active card. Update fills that list asynchronously, so
 * until a reply with items arrives lookups use the second way.
 */
#include "meta/shop/shop_discount_data.h"

#include "meta/shop/shop_items.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/offers_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/subscription_state.h"

namespace zr {

namespace {

struct ServerDiscounts : Living {
  std::vector<std::shared_ptr<schema::DiscountItem>> items;
  std::shared_ptr<schema::TShopInfo> shopInfo;
};

}  // namespace

void ShopDiscountData::Update() {
  ServerDiscounts& discounts = WorldState<ServerDiscounts>();
  server::GetDiscounts().OnResult(&discounts, [&discounts](const schema::TDiscountResponse& reply) {
    discounts.shopInfo = reply.shopInfo;
    // A reply without items keeps the previous list and raises no onChange, though the shop info
    // above is already replaced.
    if (!reply.items.IsSet()) return;
    discounts.items = *reply.items;
    onChange.SafetyInvoke();
  });
}

std::shared_ptr<schema::DiscountItem> ShopDiscountData::GetDiscount(std::string_view shopItemId) {
  if (auto named = FindRecord(WorldState<ServerDiscounts>().items, &schema::DiscountItem::id, shopItemId))
    return named;
  ShopItemPtr item = FindRecord(RemotePrefabsManager::Prefabs().gearPacks, &schema::ShopItem::id, shopItemId);
  if (!item) item = ShopItems::GetItem(shopItemId);
  // A missing item has no price either, so the return below keeps item->id from being read through
  // null.
  const int price = ShopItemPrice::GetPrice(item).vaziruru;
  if (price == 0) return nullptr;
  const auto card = SubscriptionState::IsActive() ? SubscriptionState::CurrentCard() : nullptr;
  const int percent = card ? *card->discountOnAllGoldPurchases : 0;
  // The discount is rounded down: 250 at 15 percent loses 37, not 37.5, and costs 213.
  return std::make_shared<schema::DiscountItem>(
      schema::DiscountItem{.id = item->id,
                           .cashType = schema::TCashType::Coin,
                           .priceWithDiscount = price - int(int64_t(price) * percent / 100),
                           .discountPercent = percent});
}

std::shared_ptr<schema::TShopInfo> ShopDiscountData::ShopInfo() {
  return WorldState<ServerDiscounts>().shopInfo;
}

}  // namespace zr
