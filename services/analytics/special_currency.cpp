/*
 * Compares the global-event currencies in the profile with one snapshot held by the component.
 * FillOwnedData takes it, and the spent and earned reports subtract it from the live balances, so
 * it has to run before the change. Reports don't use the snapshot up: they compare with the same
 * balances until the next FillOwnedData.
 */
#include "services/analytics/special_currency.h"

#include "schema/enumerations/global_events.h"
#include "server/profile/profile.h"
#include "services/analytics/analytics.h"
#include "services/upward/global_event_facts.h"

namespace zr {

namespace {

// In the order of the values of TGECurrency.
constexpr std::array specialCurrencyNames = {"sc_UTokens", "sc_RTokens", "sc_CDecos", "sc_UDecos",
                                             "sc_RDecos"};

}  // namespace

// The enum's value is the index into the names, so both must keep the same order, and at() throws
// for a value past the end. A name that isn't in the enum comes back unchanged.
std::string AnalyticSupportSpecialCurrency::GetCorrectSpecialCurrency(std::string_view name) {
  const auto currency = ParseEnum<schema::TGECurrency>(name);
  return currency ? specialCurrencyNames.at(static_cast<size_t>(*currency)) : std::string(name);
}

bool AnalyticSupportSpecialCurrency::IsGlobalEventActive() {
  // The component is checked first, which lets the methods that ask this use Instance() without a
  // check of their own.
  return Instance() && Upward<GlobalEventFacts>::Get().FirstVisibleEvent();
}

void AnalyticSupportSpecialCurrency::FillOwnedData() {
  if (!Instance()) return;
  NamedCounts& owned = Instance()->_owned;
  owned.clear();
  if (!IsGlobalEventActive()) return;
  // Zeros go in first, so that a currency missing from geCash is still reported as owned, with 0.
  for (const char* name : specialCurrencyNames) owned[name] = 0;
  for (const auto& [currency, amount] : Profile::Server().geCash)
    owned[GetCorrectSpecialCurrency(ToText(currency))] = amount;
}

void AnalyticSupportSpecialCurrency::FillOwnedDict(Json& event) {
  if (IsGlobalEventActive())
    event.Set("special_currencies_owned", Analytics::JsonArray(Instance()->_owned, "currency", "qty"));
}

void AnalyticSupportSpecialCurrency::FillSpentDict(Json& event) {
  FillChanges(event, "special_currencies_spent", -1);
}

void AnalyticSupportSpecialCurrency::FillObtainedDict(Json& event) {
  FillChanges(event, "special_currencies_earned", 1);
}

void AnalyticSupportSpecialCurrency::FillChanges(Json& event, const std::string& key, int direction) {
  if (!IsGlobalEventActive()) return;
  const NamedCounts& owned = Instance()->_owned;
  NamedCounts changes;
  for (const auto& [currency, amount] : Profile::Server().geCash) {
    const std::string name = GetCorrectSpecialCurrency(ToText(currency));
    // With 10 in the snapshot and 4 now, direction -1 gives 6 spent, while direction 1 gives -6,
    // which is left out.
    if (const int change = (amount - owned[name]) * direction; change > 0) changes[name] = change;
  }
  event.Set(key, Analytics::JsonArray(changes, "currency", "qty"));
}

void AnalyticSupportSpecialCurrency::FillSpecialEventNameDict(Json& event) {
  if (IsGlobalEventActive())
    event.Set("special_event_name", ToText(*Upward<GlobalEventFacts>::Get().FirstVisibleEvent()));
}

void AnalyticSupportSpecialCurrency::FillRaceEventNameDict(Json& event, schema::UniqueEvent raceEvent) {
  // No visible event is needed here, as the caller names the event itself.
  if (Instance() && raceEvent != schema::UniqueEvent::None)
    event.Set("special_event_name", ToText(raceEvent));
}

template struct Registered<AnalyticSupportSpecialCurrency>;

}  // namespace zr
