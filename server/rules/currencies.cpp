/*
 * Converts between item strings, funds, dictionaries and Currencies. The table currencyFields
 * links cash types to fields, and building, reading, exporting and adding all loop over it.
 * Amounts come in through Of and are summed with +=, and both hold them to 32 bits with CapAmount.
 * Item strings pass through ParseItem, which decides between an amount, a silent skip and a logged
 * error.
 */
#include "server/rules/currencies.h"

#include <algorithm>
#include <limits>

#include "foundation/text/enum_parsing.h"
#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "schema/types/economy.h"

namespace zr {

using schema::TCashType;

namespace {

// A currency needs its row here as well as its field: without one, Of drops its amounts,
// GetByCashType reads 0 and += leaves the field as it was.
constexpr std::pair<TCashType, int Currencies::*> currencyFields[] = {
    {TCashType::Coin, &Currencies::vaziruru},
    {TCashType::Gear, &Currencies::glintgold},
    {TCashType::Ticket, &Currencies::tickets},
    {TCashType::SteelToken, &Currencies::steelTokens},
    {TCashType::TarnelToken, &Currencies::tarnelTokens},
    {TCashType::SeasonExp, &Currencies::seasonExp},
    {TCashType::AutoraceTicket, &Currencies::autoraceTickets},
    {TCashType::LeagueTrophies, &Currencies::leagueTrophies},
};

// The amount of "name", "name#amount" or "name#probability#minimum#maximum"; null when the numbers are malformed.
std::optional<int> ParseCurrencyAmount(const std::vector<std::string_view>& fields) {
  constexpr size_t randomDropFields = 4;
  if (fields.size() > randomDropFields) return std::nullopt;
  // Every field after the name must be an integer, even the probability and the maximum, which
  // aren't used afterwards.
  if (!std::all_of(fields.begin() + 1, fields.end(), [](auto field) { return ParseInt(field).has_value(); }))
    return std::nullopt;
  if (fields.size() == 1) return 1;
  if (fields.size() == 2) return ParseInt(fields[1]);
  // In "Coin#30#100#500" this is 100. A minimum of 0 or less makes the item malformed, while a
  // plain "Coin#0" passes as 0.
  const int minimum = *ParseInt(fields[2]);
  return minimum > 0 ? std::optional(minimum) : std::nullopt;
}

}  // namespace

// Clamps before narrowing, as a bare cast would turn a large amount into an unrelated number.
int CapAmount(int64_t amount) {
  return int(std::clamp<int64_t>(amount, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

Currencies Currencies::Of(TCashType type, int64_t amount) {
  Currencies value;
  // A type without a row matches nothing, so the result stays all zero.
  for (auto [fieldType, field] : currencyFields)
    if (fieldType == type) value.*field = CapAmount(amount);
  return value;
}

Currencies Currencies::LoadFromFunds(const schema::TFund& fund) {
  Currencies sum;
  for (const auto& [type, amount] : fund.values) sum += Of(type, amount);
  return sum;
}

Currencies Currencies::FromCurrenciesDictionary(const schema::Map<TCashType, int>& amounts) {
  Currencies sum;
  for (const auto& [type, amount] : amounts) sum += Of(type, amount);
  return sum;
}

std::optional<CashAmount> Currencies::ParseItem(std::string_view item, bool logUnknown) {
  const std::vector<std::string_view> fields = Split(item, "#");
  const std::optional<TCashType> type = TryParseIgnoreCase<TCashType>(fields[0]);
  // Mixed lists hold items like "car#1@3", which are well-formed but no currency.
  if (!type && !logUnknown) return std::nullopt;
  // Parsed even when the type is unknown, because the log names a malformed amount first and an
  // unknown type only if the amount is good.
  const std::optional<int> amount = ParseCurrencyAmount(fields);
  if (amount && type) return CashAmount{*type, *amount};
  if (!amount)
    LogError("Currency parse error. Invalid item format: '{0}'", item);
  else
    LogError("Currency parse error. Unknown cashType: '{0}'", fields[0]);
  return std::nullopt;
}

Currencies Currencies::FromItem(std::string_view item, bool skipUnknown) {
  const std::optional<CashAmount> cash = GetCashFromItem(item, skipUnknown);
  return cash ? Of(cash->type, cash->amount) : Currencies();
}

Currencies Currencies::FromItemsList(const ItemList& items, bool skipUnknown) {
  Currencies sum;
  for (const std::string& item : items) {
    const Currencies value = FromItem(item, skipUnknown);
    // IsZero ignores season experience, so an item of nothing else also empties the list here.
    if (!skipUnknown && value.IsZero()) return {};
    sum += value;
  }
  return sum;
}

// Compares with a value that is zero except for this one's own seasonExp, so that field always
// matches and the others must be 0. A negative amount isn't zero.
bool Currencies::IsZero() const { return *this == Currencies{.seasonExp = seasonExp}; }

int Currencies::GetByCashType(TCashType type) const {
  for (auto [fieldType, field] : currencyFields)
    if (fieldType == type) return this->*field;
  return 0;
}

schema::Map<TCashType, int> Currencies::ToCurrenciesDictionary() const {
  schema::Map<TCashType, int> amounts;
  for (auto [type, field] : currencyFields)
    if (this->*field > 0) amounts[type] = this->*field;
  return amounts;
}

std::optional<CashAmount> Currencies::TryExtractSingleCurrency() const {
  const schema::Map<TCashType, int> amounts = ToCurrenciesDictionary();
  if (amounts.size() != 1) return std::nullopt;
  return CashAmount{amounts.begin()->first, amounts.begin()->second};
}

Currencies& Currencies::operator+=(const Currencies& other) {
  // Adds in 64 bits, since the sum of two ints can overflow: 2000000000 twice becomes 2147483647.
  for (auto [type, field] : currencyFields) this->*field = CapAmount(int64_t(this->*field) + other.*field);
  return *this;
}

std::optional<TCashType> CurrencyNameToType::GetTypeByName(std::string_view name) {
  const EnumInfo::Member* member = EnumOf<TCashType>().FindIgnoringCase(name);
  return member ? std::optional(static_cast<TCashType>(member->value)) : std::nullopt;
}

// Lists the whole enumeration, including types such as ZODPoint that have no field in Currencies.
std::vector<std::string> CurrencyNameToType::GetAllCurrencyNames() {
  std::vector<std::string> names;
  for (const EnumInfo::Member& member : EnumOf<TCashType>().Members()) names.push_back(ToLower(member.name));
  return names;
}

}  // namespace zr
