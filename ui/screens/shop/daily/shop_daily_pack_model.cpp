/*
 * Turns the profile's daily deals into plain values for the cards. Update splits the list into
 * ordinary deals and the special one, and each ordinary deal remembers its index in the profile,
 * by which it is bought and later checked.
 */
#include "ui/screens/shop/daily/shop_daily_pack_model.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "meta/leagues/league_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/shop/daily/shop_daily_pack.h"

namespace zr {

// The index alone isn't enough, as a new day can put another deal in the same place. Reward and
// price must both match too.
bool ShopDailyPackModel::DailyItem::IsStillOffered() const {
  const auto deal = At(*Profile::Server().dailyItems->generatedItems, index);
  return deal && deal->item == rewardId &&
         Currencies::LoadFromFunds(*deal->price) == Currencies::LoadFromFunds(price);
}

ShopDailyPackModel::DailyItem ShopDailyPackModel::CreateFromGeneratedItem(
    const std::shared_ptr<schema::TGeneratedDailyItem>& item) {
  const auto& offered = *Profile::Server().dailyItems->generatedItems;
  // Shared pointers are compared by identity, so the item must be the profile's own object and not
  // an equal copy. One that isn't found gets the index -1.
  const auto place = std::ranges::find(offered, item);
  const DailyDeal deal{place == offered.end() ? -1 : int(place - offered.begin()), item};
  return {.rewardId = item->item,
          .price = *item->price,
          .purchased = item->purchased,
          .isFree = deal.IsFree(),
          .cost = deal.Price().value_or(CashAmount()).amount,
          .index = deal.itemIdx};
}

void ShopDailyPackModel::Update() {
  items.clear();
  const std::vector<DailyDeal> deals = ShopDailyPack::GetDailyPacks();
  for (const DailyDeal& deal : deals) {
    if (!deal.IsSpecial()) {
      items.push_back(CreateFromGeneratedItem(deal.item));
      continue;
    }
    const LeaguePtr league = LeagueManager::CurrentLeague();
    const schema::CarTier tier = deal.item->info->specialDealCarTier;
    // With 6 deals the maximum is 5. The purchased count covers the whole list, but until the
    // special deal itself is taken it equals the number of others taken. A tier of value 0 reads
    // "T1".
    special = {.purchased = deal.item->purchased,
               .countParts = league ? *league->specialDailyDealParts : 0,
               .carTier = tier,
               .textTier = Format("T{0}", int(tier) + 1),
               .maxCountItems = int(deals.size()) - 1,
               .countPurchesedItems = int(
                   std::ranges::count_if(deals, [](const DailyDeal& each) { return *each.item->purchased; })),
               .readyToCollect = IsSpecialDealReady(*Profile::Server().dailyItems)};
  }
}

}  // namespace zr
