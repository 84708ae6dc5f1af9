/*
 * Turns the server's generated daily items into deals for the shop and tells when the special one
 * is unlocked, judging by the purchased flags in the section itself.
 */
#include "meta/shop/daily_deals.h"

#include <algorithm>

#include "schema/find_record.h"
#include "schema/types/economy.h"

namespace zr {

bool DailyDeal::IsSpecial() const { return item->item == "SpecialDailyDeal"; }

bool DailyDeal::IsFree() const {
  int64_t sum = 0;
  for (const auto& [type, amount] : item->price->values) sum += amount;
  return sum == 0 && !IsSpecial();
}

std::optional<CashAmount> DailyDeal::Price() const {
  const auto& price = item->price->values;
  if (price.empty()) return std::nullopt;
  return CashAmount{price.begin()->first, CapAmount(price.begin()->second)};
}

std::vector<DailyDeal> ListDailyDeals(const schema::TDailySection& section) {
  std::vector<DailyDeal> deals;
  // The index is the list's size before the push, so it records the server's place and survives
  // the reordering below.
  for (const auto& item : section.generatedItems) deals.push_back({int(deals.size()), item});
  std::ranges::stable_partition(deals, [](const DailyDeal& deal) { return !deal.IsSpecial(); });
  return deals;
}

bool IsSpecialDealReady(const schema::TDailySection& section) {
  const auto bought =
      std::ranges::count_if(*section.generatedItems, [](const auto& item) { return *item->purchased; });
  // For three items two purchases suffice; the signed size turns an empty list into -1 instead of
  // a huge number.
  return bought >= std::ssize(*section.generatedItems) - 1;
}

bool IsSpecialDealWaiting(const schema::TDailySection& section) {
  return IsSpecialDealReady(section) &&
         FindRecord(*section.generatedItems, &schema::TGeneratedDailyItem::purchased, false);
}

}  // namespace zr
