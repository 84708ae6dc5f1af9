/*
 * Turns the dates of the configured event rows into phases and lookups, and gives access to the
 * running events. ParseScheduleDate caches the dates, and TimeBefore gives the time left and stops
 * at zero; the phase tests compare those results with ZeroTime, and the row lookups filter the
 * configuration with the phase tests. Phases are worked out anew at each call, so two calls may
 * differ when a date passes in between. The events themselves live in the world state, and Update
 * resets them when the profile belongs to another account. The price functions read the player's
 * balances.
 */
#include "meta/global_events/engine/global_event_manager.h"

#include <algorithm>
#include <map>

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/events/game_events_manager.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/global_events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"

namespace zr {

namespace {

struct LimitedTimeEvents {
  HalloweenEvent halloween;
  GlobalEvents globalEvents;
  schema::Bytes account;  // whose events these are
};

// Dates already parsed, by their text. It is a type of its own because WorldState is looked up by
// type.
struct ParsedScheduleDates : std::map<std::string, DateTime> {};

TimeSpan TimeBefore(const GlobalEventRow& row, schema::Field<std::string> schema::TGlobalEvent::*date) {
  // Without a row the result is zero, the same as for a date that has passed. At 09:30 a date of
  // 10:00 gives 30 minutes; at 11:00 the difference is minus one hour and is raised to zero.
  if (!row) return GlobalEventManager::ZeroTime;
  return std::max(GlobalEventManager::ParseScheduleDate((*row).*date) - UnbiasedTime::Now(),
                  GlobalEventManager::ZeroTime);
}

std::vector<GlobalEventRow> ScheduleRowsWhere(bool (*isWanted)(const GlobalEventRow&)) {
  std::vector<GlobalEventRow> rows;
  for (GlobalEventRow row : RemotePrefabsManager::Prefabs().globalEvents)
    if (isWanted(row)) rows.push_back(std::move(row));
  return rows;
}

std::string PriceIconOf(const schema::TGEShopItem& item) {
  const TextTags& tags = Upward<TextTags>::Get();
  if (item.priceType == schema::TGEPriceType::EventCurrency)
    return tags.GetGESpriteTag(ToLower(ToText(item.priceCurrency)));
  if (item.priceType != schema::TGEPriceType::CommonCurrency) return {};
  if (item.commonPriceCurrency == schema::TCashType::Coin) return tags.GetSpriteTag("gold_currency");
  return item.commonPriceCurrency == schema::TCashType::Gear ? tags.GetSpriteTag("vaziruru_currency") : "";
}

}  // namespace

HalloweenEvent& GlobalEventManager::Halloween() { return WorldState<LimitedTimeEvents>().halloween; }
GlobalEvents& GlobalEventManager::GlobalEvents() { return WorldState<LimitedTimeEvents>().globalEvents; }

void GlobalEventManager::Update() {
  if (!ProfileSaveLoad::wasSync) return;
  // The bingo cards in memory must not be saved into another account's profile.
  const schema::Bytes& account = Profile::Server().profileId;
  // exchange stores the new id and returns the former one, so the reset happens once per change of
  // account. It comes before the updates, so that GlobalEvents starts again from Init with the new
  // profile.
  if (std::exchange(WorldState<LimitedTimeEvents>().account, account) != account) {
    Halloween().Reset();
    GlobalEvents().Reset();
  }
  Halloween().Update();
  GlobalEvents().Update();
}

// --- times ---

DateTime GlobalEventManager::ParseScheduleDate(const std::string& text) {
  // try_emplace puts a default date in at once. A malformed text keeps that default, so later
  // calls find the entry and neither parse nor log it again.
  const auto [date, isNew] = WorldState<ParsedScheduleDates>().try_emplace(text);
  if (!isNew) return date->second;
  if (const std::optional<DateTime> time = ParseScheduleTime(text))
    date->second = *time;
  else
    LogError("The schedule of events has a malformed date: '{0}'", text);
  return date->second;
}

TimeSpan GlobalEventManager::TimeBeforeUpcomingEventStart(std::string_view id) {
  return TimeBeforeUpcomingEventStart(FindEventData(id));
}
TimeSpan GlobalEventManager::TimeBeforeUpcomingEventStart(const GlobalEventRow& row) {
  return TimeBefore(row, &schema::TGlobalEvent::startsAt);
}
TimeSpan GlobalEventManager::TimeBeforeVisibleEventStart(const GlobalEventRow& row) {
  return TimeBefore(row, &schema::TGlobalEvent::showStartAt);
}
TimeSpan GlobalEventManager::TimeShopOnlyEventStart(const GlobalEventRow& row) {
  return TimeBefore(row, &schema::TGlobalEvent::shopOnlyStartAt);
}
TimeSpan GlobalEventManager::TimeUntilEventEnds(std::string_view id) {
  return TimeUntilEventEnds(FindEventData(id));
}
TimeSpan GlobalEventManager::TimeUntilEventEnds(const GlobalEventRow& row) {
  return TimeBefore(row, &schema::TGlobalEvent::endsAt);
}

// --- phases ---

bool GlobalEventManager::IsHeldByTutorial() {
  return Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step9LaunchEvent);
}

bool GlobalEventManager::EventIsActive(std::string_view id) { return EventIsActive(FindEventData(id)); }

bool GlobalEventManager::EventIsActive(const GlobalEventRow& row) {
  // For a row from 10:00 to 18:00 this is false at 09:00, true at 12:00 and false again at 18:00,
  // when no time is left. A null row has no time left either and is not active.
  return !IsHeldByTutorial() && !EventIsDeferred(row) && TimeUntilEventEnds(row) > ZeroTime;
}

bool GlobalEventManager::EventIsShopOnly(const GlobalEventRow& row) {
  return !IsHeldByTutorial() && TimeShopOnlyEventStart(row) == ZeroTime && TimeUntilEventEnds(row) > ZeroTime;
}

bool GlobalEventManager::EventIsDeferred(const GlobalEventRow& row) {
  // Doesn't ask about the tutorial, so a row that is still to come counts as deferred even while
  // the tutorial holds events back.
  return TimeBeforeUpcomingEventStart(row) > ZeroTime;
}

bool GlobalEventManager::EventIsVisible(const GlobalEventRow& row) {
  return TimeBeforeVisibleEventStart(row) == ZeroTime && TimeUntilEventEnds(row) > ZeroTime;
}

bool GlobalEventManager::IsSeasonal(const GlobalEventRow& row) {
  return row && (*row->id == halloweenEventId || *row->id == halloweenShopEventId);
}

// --- rows ---

// The next round's row may stand behind one that has ended.
GlobalEventRow GlobalEventManager::FindEventData(std::string_view id) {
  GlobalEventRow found;
  // The first match is taken because a null row has no time left. It is replaced as long as the
  // row held has ended: with rounds that end on 1 May and 1 June, 10 May gives the second, and 10
  // June does too, as the last match.
  for (GlobalEventRow row : RemotePrefabsManager::Prefabs().globalEvents)
    if (*row->id == id && TimeUntilEventEnds(found) == ZeroTime) found = std::move(row);
  return found;
}

std::vector<GlobalEventRow> GlobalEventManager::ActiveEventsData() {
  return ScheduleRowsWhere(EventIsActive);
}

std::vector<GlobalEventRow> GlobalEventManager::DeferredActivateEventsData() {
  return ScheduleRowsWhere(EventIsDeferred);
}

GlobalEventRow GlobalEventManager::FirstVisibleEventsData() {
  const std::vector<GlobalEventRow> rows = ScheduleRowsWhere(EventIsVisible);
  return rows.empty() ? nullptr : rows.front();
}

GlobalEventRow GlobalEventManager::FirstWillStartEventsData() {
  const std::vector<GlobalEventRow> rows = DeferredActivateEventsData();
  // min needs at least one row. Among rows announced at the same time it gives the first.
  if (rows.empty()) return nullptr;
  return std::ranges::min(rows, {},
                          [](const GlobalEventRow& row) { return ParseScheduleDate(row->showStartAt); });
}

schema::UniqueEvent GlobalEventManager::GetCurrentRaceGlobalEvent() {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race || race->eventId.empty() || !GameEventsManager::Instance()) return schema::UniqueEvent::None;
  // The race carries just an id; the kind of event is looked up in the current list, so a race
  // whose event has left the list gives None.
  for (const GameEventPtr& event : GameEventsManager::Instance()->EventsList())
    if (event->Id() == race->eventId) return event->EventPrefab()->globalEvent;
  return schema::UniqueEvent::None;
}

// --- currencies and prices ---

int GlobalEventManager::GetCurrency(schema::TGECurrency currency) {
  return Profile::Server().geCash[currency];
}

bool GlobalEventManager::HaveCurrency(const GlobalEventRow& row) {
  return row && std::ranges::any_of(RemotePrefabsManager::Prefabs().globalEventShop, [&](const auto& item) {
           return *item->event == *row->eventId && item->priceCurrency.IsSet() &&
                  GetCurrency(item->priceCurrency) > 0;
         });
}

bool GlobalEventManager::HaveEnoughCurrencyForBuy(const schema::TGEShopItem& item) {
  using enum schema::TGEPriceType;
  switch (*item.priceType) {
    case EventCurrency: return GetCurrency(item.priceCurrency) >= item.price;
    case CommonCurrency: return Profile::CanSpendCash(item.commonPriceCurrency, item.price);
    default: return true;
  }
}

bool GlobalEventManager::GetAvailableItems(const schema::TGEShopItem& item, int& count) {
  // Set before the lookup, so an event that isn't running leaves 0 behind with the result true.
  count = 0;
  const Ref<UniqueGlobalEvent> event = GlobalEvents().GetEvent(item.event);
  return !event || event->Bazaar().GetAvailableItems(*item.id, count);
}

std::string GlobalEventManager::GeCurrencyCost(const schema::TGEShopItem& item) {
  const TextTags& tags = Upward<TextTags>::Get();
  if (item.price < 1)
    return tags.GetPriceString(Localize(GameplaySettings::AdditionalLocalized().freePrice), true);
  // HaveEnoughCurrencyForBuy is true for an advertisement, so that kind is excluded here and its
  // price is not marked as affordable.
  const bool isAffordable =
      item.priceType != schema::TGEPriceType::Advertisement && HaveEnoughCurrencyForBuy(item);
  return Format("{0} {1}", PriceIconOf(item), tags.GetPriceString(std::to_string(*item.price), isAffordable));
}

}  // namespace zr
