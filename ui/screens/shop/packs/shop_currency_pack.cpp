/*
 * Fills the cells of a currency section from the configuration, with the first-purchase bonus, and
 * switches objects by the state of the player's subscriptions. Repaint pairs items with cells by
 * position and sets amounts; RepaintAvailability then refreshes what the profile can change. The
 * subscription switch repaints itself on profile updates while it is enabled.
 */
#include "ui/screens/shop/packs/shop_currency_pack.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/types/shop.h"
#include "server/profile/profile.h"
#include "services/ab_tests/remote_ab_testing.h"
#include "ui/screens/shop/items/shop_item_box.h"

namespace zr {

template struct Registered<ShopCurrencyPack>;
template struct Registered<ShowIfMonthlyCardActive>;

bool ShopCurrencyPack::HasBonus(schema::TCashType type) {
  return type == schema::TCashType::Coin && Profile::Server().goldPackFirstBuyBonusAvailable &&
         RemoteABTesting::IsSplitFeatureActive(schema::FeatureTest::DoubleVaziruru);
}

void ShopCurrencyPack::Repaint() {
  const std::vector<ShopItemPtr> items = GetItems();
  const bool hasBonus = HasBonus(_type);
  SetActiveSafe(_bonusTitle, hasBonus);
  // Items without a cell are dropped, and cells without an item keep their state: 6 items and 4
  // cells paint the first 4.
  for (size_t i = 0; i < std::min(items.size(), _items.size()); ++i) {
    ShopItemBox& cell = *_items[i];
    const auto goods = DropItemsInfo::GetCurrencyDrop(items[i]->dropItemsIds).TryExtractSingleCurrency();
    // A cell shows one currency and one amount, so an item whose drop can't be reduced to that
    // hides its cell.
    cell.Object().SetActive(goods.has_value());
    if (!goods) continue;
    cell.SetShopSection(_shopSection);
    cell.Repaint(items[i], goods->type, goods->amount, int(i));
    // The bonus equals the pack's own amount: 500 coins show a bonus of 500, and 0 when there is
    // none.
    cell.ShowBonus(hasBonus ? goods->amount : 0);
  }
}

void ShopCurrencyPack::RepaintAvailability() {
  const bool hasBonus = HasBonus(_type);
  SetActiveSafe(_bonusTitle, hasBonus);
  for (const Ref<ShopItemBox>& cell : _items) {
    cell->UpdateAvailability();
    // Bonuses are only withdrawn here, once the first purchase has used them up. Their amounts
    // come from the items, which Repaint reads.
    if (!hasBonus) cell->ShowBonus(0);
  }
}

void ShopCurrencyPack::Describe(FieldTable& table) {
  using Self = ShopCurrencyPack;
  table.Field("type", &Self::_type).Field("bonusTitle", &Self::_bonusTitle, "none");
  table.Field("items", &Self::_items).Field("shopSection", &Self::_shopSection);
}

void ShowIfMonthlyCardActive::Repaint() {
  const bool isActive = std::ranges::any_of(*Profile::Server().subscriptions, [](const auto& subscription) {
    // The last second still counts: a subscription that expires at 1000 is active at 1000 and not
    // at 1001. One such subscription is enough, whatever its kind.
    return subscription->expirationTime >= UnbiasedTime::ToUnixSeconds();
  });
  SetActiveSafe(_showIfActive, isActive);
  SetActiveSafe(_showIfNotActive, !isActive);
}

void ShowIfMonthlyCardActive::OnEnabled() {
  // The profile may have changed while no handler was registered, so the state is painted once
  // before listening.
  Repaint();
  Profile::onProfileUpdate.Add(this, &ShowIfMonthlyCardActive::Repaint);
}

void ShowIfMonthlyCardActive::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &ShowIfMonthlyCardActive::Repaint);
}

void ShowIfMonthlyCardActive::Describe(FieldTable& table) {
  table.Field("showIfActive", &ShowIfMonthlyCardActive::_showIfActive, "none");
  table.Field("showIfNotActive", &ShowIfMonthlyCardActive::_showIfNotActive, "none");
}

}  // namespace zr
