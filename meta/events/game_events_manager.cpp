/*
 * Keeps the server's list of running and coming events and answers questions about it: what a
 * screen may show, which event is current, which cars can be won. Each successful sync sends for
 * the list again, and the answer rebuilds it, so an event pointer held from before stays alive but
 * goes stale and must be looked up again by id. The getters leave the list alone and pass it
 * through filters that give new lists, and they go by the clock at the time of the call, so their
 * results can change without a new answer.
 */
#include "meta/events/game_events_manager.h"

#include "foundation/containers/lists.h"
#include "meta/events/additional_stuffing_for_unique_events.h"
#include "meta/events/game_event_filters.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/registry/player_stats_service.h"
#include "meta/rewards/rewards_manager.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/global_events.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/rules/rewards/championship_rewards.h"

namespace zr {

template struct Registered<GameEventsManager>;

void GameEventsManager::Describe(FieldTable& table) { table.Field("icons", &GameEventsManager::icons); }

void GameEventsManager::Init() {
  SingletonDontdestroy::Init();
  Upward<GameEventRaces>::Offer(this);
  AdditionalStuffingForUniqueEvents::AnswerRaces();
}

void GameEventsManager::LateInit() {
  GameServerLink::onSyncSuccess.Add(this, [this] {
    AskForMissingTutorialRewards();  // the list counts them
    GetEventsFromServer();
  });
}

// --- the list ---

void GameEventsManager::GetEventsFromServer(std::function<void()> onComplete) {
  // An empty callback isn't handed on, since calling an empty std::function throws.
  const auto call = server::GetEventsState();
  call.OnResult(this, [this](const schema::TGetEventsStateResponse& state) { OnGetEvents(state); });
  if (onComplete) call.OnComplete(std::move(onComplete));
}

void GameEventsManager::OnGetEvents(const schema::TGetEventsStateResponse& state) {
  LogInfo("====> EventsManager.Init. Ordinary events: {0}; championships = {1}",
          state.activeAndUpcomingEvents.size(), state.activeAndUpcomingChampionshipEvents.size());
  // This gives up only the list's share of the old objects: `_currentEvent` keeps its own alive
  // until a lookup by id finds the new one.
  _activeEvents.clear();
  for (const auto& event : state.activeAndUpcomingEvents)
    _activeEvents.push_back(std::make_shared<ActiveGameEvent>(*event));
  for (const auto& event : state.activeAndUpcomingChampionshipEvents)
    _activeEvents.push_back(std::make_shared<ActiveGameEvent>(*event));
  // Two arrays were appended one after the other, so the order by start has to be made here. Being
  // stable, it keeps an ordinary event ahead of a championship that starts in the same second. The
  // fallback to the first element in GetUpdatedActiveGameEvent relies on it to mean the earliest
  // start.
  std::ranges::stable_sort(_activeEvents, {}, &ActiveGameEvent::StartsAtSeconds);
}

GameEventList GameEventsManager::GetVisibleEvents() const {
  namespace filters = event_filters;
  // The tier filter can move events within the list, and nothing sorts them afterwards, so don't
  // count on an order by start here.
  const int maxTier = int(PlayerStatsService::GetMaxAvailableTier());
  return filters::HideUpcoming(
      filters::HideOldVersion(filters::HideCampaign(filters::HideTiers(_activeEvents, maxTier))));
}

GameEventList GameEventsManager::GetEventsHUB() const {
  namespace filters = event_filters;
  return filters::Sort(filters::HideCampaign(
      filters::HidePlatformSpecific(filters::HideOldVersion(filters::HideUpcoming(_activeEvents)))));
}

GameEventList GameEventsManager::GetUniqueEvents() const {
  namespace filters = event_filters;
  // Upcoming events aren't filtered here, so callers have to check for themselves whether one has
  // started or ended.
  return filters::Sort(
      filters::HideNonUnique(filters::HidePlatformSpecific(filters::HideOldVersion(_activeEvents))));
}

bool GameEventsManager::HasNewEvents() const {
  return std::ranges::any_of(
      GetVisibleEvents(), [](const GameEventPtr& event) { return event->IsStarted() && !event->IsViewed(); });
}

GameEventPtr GameEventsManager::GetChampionshipEvent() const {
  GameEventPtr coming;
  for (const GameEventPtr& event : GetEventsHUB()) {
    if (!event->IsChampionship() || event->IsFinished()) continue;
    if (event->IsStarted()) return event;
    // Only the first coming one is remembered, and the search goes on, because a running one
    // further down still wins: of a coming A and then a running B, B is returned.
    if (!coming) coming = event;
  }
  return coming;
}

GameEventPtr GameEventsManager::GetUpdatedActiveGameEvent(std::string_view eventId) const {
  auto found = std::ranges::find(_activeEvents, eventId, &ActiveGameEvent::Id);
  // An unknown id yields another event, not null. A caller that needs exactly this one must
  // compare the id of the result, as GetUpdatedCurrentActiveGameEvent does.
  return found != _activeEvents.end() ? *found : At(_activeEvents, 0);
}

GameEventPtr GameEventsManager::GetUpdatedCurrentActiveGameEvent() const {
  // If "b" was played and the list holds "a" and "c", the lookup gives "a", the ids differ and the
  // old object of "b" is returned. If "b" is still listed, its newest object is.
  const GameEventPtr listed = GetUpdatedActiveGameEvent(_currentEvent ? _currentEvent->Id() : std::string());
  // An event that has ended is no longer listed, and the first of the others has nothing to do with it.
  return _currentEvent && (!listed || listed->Id() != _currentEvent->Id()) ? _currentEvent : listed;
}

bool GameEventsManager::IsEventFinished(std::string_view eventId) const {
  auto found = std::ranges::find(_activeEvents, eventId, &ActiveGameEvent::Id);
  // The last second still belongs to the event: with an end at 1000 it is running at 1000 and
  // finished at 1001. An endless event finishes only by leaving the list.
  return found == _activeEvents.end() ||
         (!(*found)->IsEndless() && UnbiasedTime::ToUnixSeconds() > (*found)->EndsAtSeconds());
}

// --- rewards ---

schema::UniqueEvent GameEventsManager::Global2UniqueEvent(schema::GlobalEvent globalEventId) {
  auto record =
      FindRow(RemotePrefabsManager::Prefabs().globalEvents, &schema::TGlobalEvent::eventId, globalEventId);
  return record ? *record->uniqueEvent : schema::UniqueEvent::None;
}

schema::Map<schema::CarModel, GameEventsManager::UniqueEventReward>
GameEventsManager::GetCarModelRewardToUniqueEvent() const {
  // The order of the two loops below matters, because a car keeps the first source found. A car in
  // an open bazaar is entered with -1, and a later event that starts at 5000 and offers it too
  // doesn't change that.
  schema::Map<schema::CarModel, UniqueEventReward> sources;
  const auto addCars = [&](const std::vector<std::string>& rewards, const UniqueEventReward& source) {
    for (const schema::CarModel car : RewardsManager::GetWholeCars(rewards))
      if (!sources.contains(car)) sources[car] = source;
  };
  // The event's own currencies buy cars, too. Once only the bazaar is open, nobody earns any more of them.
  const auto addBazaarCars = [&](const UniqueEventReward& source, bool isShopOnly = false) {
    const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
    for (const auto& goods : prefabs.globalEventShop)
      if (Global2UniqueEvent(goods->event) == source.uniqueEvent &&
          (!isShopOnly || GlobalEventManager::HaveEnoughCurrencyForBuy(*goods)))
        addCars(goods->rewards, source);
    // Halloween has a second table of goods with its own purse, so it is searched in addition to
    // the shared shop.
    if (source.uniqueEvent == schema::UniqueEvent::Halloween2019)
      for (const auto& goods : prefabs.halloweenBazaarItems)
        if (!isShopOnly || HalloweenEvent::GetCash(goods->currency) >= goods->cost)
          addCars(goods->items, source);
  };
  // A bazaar stays open when the event's race has ended, and the list names only the next one.
  for (const GlobalEventRow& row : GlobalEventManager::ActiveEventsData())
    addBazaarCars({row->uniqueEvent}, GlobalEventManager::EventIsShopOnly(row));
  for (const GameEventPtr& event : GetUniqueEvents()) {
    if (IsEventFinished(event->Id())) continue;  // since the list was fetched
    const schema::TGameEventPrefab& record = *event->EventPrefab();
    const UniqueEventReward source{record.globalEvent, event->IsStarted() ? -1 : event->StartsAtSeconds()};
    for (const ActiveGameEventGoal& goal : event->Goals())
      if (goal.HasRewardsLeft()) addCars(goal.rewards, source);
    addCars(record.placeReward, source);
    addCars(record.placeAbsReward, source);
    // All goods count here, whatever the player owns, as the event still runs or is yet to come. A
    // car that the shop-only check above left out as too dear can therefore still enter with this
    // event's start.
    addBazaarCars(source);
  }
  return sources;
}

std::string GameEventsManager::GetEventPlaceOrRankReward(const ActiveGameEvent& event) {
  return GetChampionshipReward(*event.EventPrefab(), event.placeAbs, event.place);
}

int GameEventsManager::GetActiveEventTasksLeftToComplete() const {
  // Taken from the newest list, so that a race just counted by the server shows. Without a current
  // event this is the first listed one.
  GameEventPtr event = GetUpdatedCurrentActiveGameEvent();
  return event ? event->GetTasksLeftToComplete() : 0;
}

}  // namespace zr
