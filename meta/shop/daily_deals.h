#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "schema/types/shop.h"
#include "server/rules/currencies.h"

namespace zr {

// One of the shop's deals of the day.
struct DailyDeal {
  int itemIdx = 0;  // its place in the server's list, by which it is bought
  std::shared_ptr<schema::TGeneratedDailyItem> item;

  bool IsSpecial() const;                   // it gives car parts once all the others are bought
  bool IsFree() const;                      // it is taken by watching an ad
  std::optional<CashAmount> Price() const;  // the first currency of its price
};

// The deals as the shop lists them: in the server's order, but with the special deal last.
std::vector<DailyDeal> ListDailyDeals(const schema::TDailySection& section);
bool IsSpecialDealReady(const schema::TDailySection& section);  // also once it is collected
bool IsSpecialDealWaiting(const schema::TDailySection& section);

}  // namespace zr
