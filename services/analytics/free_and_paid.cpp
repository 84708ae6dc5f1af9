/*
 * Splits the change of a currency into its free and paid parts by subtracting the balances that
 * SaveCash stored, so SaveCash has to run before the balance changes.
 */
#include "services/analytics/free_and_paid.h"

#include "foundation/text/text.h"
#include "server/profile/profile.h"

namespace zr {

void AnalyticFreeAndPaid::SaveCash() {
  using enum schema::TCashType;
  if (!Profile::IsAgeChecked()) return;
  for (const schema::TCashType type : {GearFree, GearPaid, CoinFree, CoinPaid})
    _saved[type] = Profile::GetCashByType(type);
}

void AnalyticFreeAndPaid::Fill(Json& event, std::string_view itemId, int amount, int direction) const {
  using enum schema::TCashType;
  const std::string id = ToLower(itemId);
  const bool isSoft = id == "gear", isHard = id == "coin";
  // Without a split the whole amount goes to amount_free, and amount_paid is left out.
  if (!Profile::IsAgeChecked() || !(isSoft || isHard)) return event.Set("amount_free", amount);
  auto change = [&](schema::TCashType type) {
    // The direction makes a spend positive: paid coins from 50 to 30 give (30 - 50) * -1 = 20.
    return (Profile::GetCashByType(type) - _saved[type]) * direction;
  };
  event.Set("amount_free", change(isSoft ? GearFree : CoinFree));
  event.Set("amount_paid", change(isSoft ? GearPaid : CoinPaid));
}

}  // namespace zr
