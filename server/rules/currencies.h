#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "schema/containers.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TFund;
}

namespace zr {

// Reward item strings, one item each: see foundation/text/reward_strings.h.
using ItemList = std::vector<std::string>;

struct CashAmount {
  schema::TCashType type = schema::TCashType::Coin;
  int amount = 0;
  bool operator==(const CashAmount&) const = default;
};

// Amounts of all eight currencies at once: a price, a reward or a wallet. The other cash types have no amount here
// and read as 0. Sums stop at the limits of 32 bits.
//
// A currency item is a cash type's name in any letter case: "Coin#250", "Gear" (one), or the random drop
// "Coin#30#100#500", which counts as its minimum.
struct Currencies {
  int vaziruru = 0;   // TCashType::Coin
  int glintgold = 0;  // TCashType::Gear
  int tickets = 0;
  int steelTokens = 0;
  int tarnelTokens = 0;
  int seasonExp = 0;
  int autoraceTickets = 0;
  int leagueTrophies = 0;

  static Currencies Of(schema::TCashType type, int64_t amount);
  static Currencies LoadFromFunds(const schema::TFund& fund);
  static Currencies FromCurrenciesDictionary(const schema::Map<schema::TCashType, int>& amounts);
  // Zero for an item that is no currency, which is logged unless `skipUnknown` is set.
  static Currencies FromItem(std::string_view item, bool skipUnknown);
  // Without `skipUnknown`, one item that is worth nothing makes the whole list worth nothing.
  static Currencies FromItemsList(const ItemList& items, bool skipUnknown);
  static std::optional<CashAmount> ParseItem(std::string_view item, bool logUnknown);
  static std::optional<CashAmount> GetCashFromItem(std::string_view item, bool skipUnknown) {
    return ParseItem(item, !skipUnknown);
  }

  bool IsZero() const;  // season experience doesn't count
  int GetByCashType(schema::TCashType type) const;
  schema::Map<schema::TCashType, int> ToCurrenciesDictionary() const;  // the amounts above 0
  std::optional<CashAmount> TryExtractSingleCurrency() const;          // when exactly one amount is above 0

  Currencies& operator+=(const Currencies& other);
  friend Currencies operator+(Currencies a, const Currencies& b) { return a += b; }
  bool operator==(const Currencies&) const = default;
};

// The cash types by their names in any letter case.
struct CurrencyNameToType {
  static std::optional<schema::TCashType> GetTypeByName(std::string_view name);
  static std::vector<std::string> GetAllCurrencyNames();  // in lower case
};

// Amounts travel in 64 bits and are shown in 32: larger ones become the largest number.
int CapAmount(int64_t amount);

}  // namespace zr
