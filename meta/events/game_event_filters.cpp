/*
 * Narrows and orders lists of events for display. Each filter takes its list by value, works on
 * that copy and returns it, so filters can be chained without touching the caller's list. They
 * decide from the event's record, from the player's saves and profile, and from the clock.
 * HideUpcoming regroups the list by type, so an order that matters on screen has to be made after
 * it.
 */
#include "meta/events/game_event_filters.h"

#include <tuple>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "platform/core/application.h"
#include "schema/enumerations/common.h"
#include "schema/rows.h"
#include "schema/types/account.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"

namespace zr::event_filters {
namespace {

using schema::TGameEventType;

TGameEventType TypeOfEvent(const GameEventPtr& event) { return event->EventPrefab()->eventType; }

// The result is null for a type without a row, so callers test it before reading.
std::shared_ptr<schema::TGameEventTypeConfig> ConfigOf(TGameEventType type) {
  return FindRow(RemotePrefabsManager::Prefabs().gameEventTypeConfig, &schema::TGameEventTypeConfig::type,
                 type);
}

// Accepts exactly three groups of digits: "1.20.3" passes, while "1.20" and "1.20.3b" do not.
bool IsThreePartVersion(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ".");
  return parts.size() == 3 && std::ranges::all_of(parts, [](std::string_view part) {
           return !part.empty() && part.find_first_not_of("0123456789") == std::string_view::npos;
         });
}

}  // namespace

int TierIndexOf(TGameEventType type) {
  using enum TGameEventType;
  // The position in this array is the tier index, so DailyEventT3 gives 2; HideTiers relies on the
  // order being ascending.
  constexpr TGameEventType tierTypes[] = {DailyEventT1, DailyEventT2, DailyEventT3, DailyEventT4,
                                          DailyEventT5};
  auto found = std::ranges::find(tierTypes, type);
  return found == std::end(tierTypes) ? -1 : int(found - tierTypes);
}

GameEventList HideTiers(GameEventList events, int maxTierIndex) {
  GameEventPtr highest;
  int highestTier = 0;
  for (const GameEventPtr& event : events) {
    const int tier = TierIndexOf(TypeOfEvent(event));
    // Events of other types have tier -1 and drop out at the first test. With started tiers 0, 1
    // and 3 and a maximum of 2, tier 1 is chosen. Of two events in the same tier the later one
    // wins.
    if (tier < highestTier || tier > maxTierIndex || !event->IsStarted()) continue;
    highest = event;
    highestTier = tier;
  }
  std::erase_if(events, [](const GameEventPtr& event) {
    return TierIndexOf(TypeOfEvent(event)) >= 0 && !Contains(LocalSaves::Saves().startedEvents, event->Id());
  });
  // The chosen event may have survived the erasure above, so it is added only if it is absent.
  if (highest) AddOnce(events, highest);
  return events;
}

GameEventList HideCampaign(GameEventList events) {
  std::erase_if(events, [](const GameEventPtr& event) {
    const schema::TGameEventPrefab& record = *event->EventPrefab();
    const bool isOpen = record.initialEvent || Profile::HasOneTimeReward(record.id);
    // Only campaign events can be erased here; an open one stays while it has rewards left and is
    // not finished.
    return record.eventType == TGameEventType::Campaign &&
           !(isOpen && event->HasRewardsLeft() && !event->IsFinished());
  });
  return events;
}

GameEventList HideOldVersion(GameEventList events) {
  std::erase_if(events, [](const GameEventPtr& event) {
    const std::string& needed = event->EventPrefab()->minClientVersion;
    // An empty or malformed version hides nothing. A record that needs 2.1.0 is hidden from a
    // client at 2.0.9 and shown from 2.1.0 on.
    return IsThreePartVersion(needed) && CompareVersion(needed, Application::version) > 0;
  });
  return events;
}

GameEventList HidePlatformSpecific(GameEventList events) {
  const std::string platform = ToText(NetworkServiceManager::GetClientInfo().platform);
  std::erase_if(events, [&](const GameEventPtr& event) {
    const std::string& only = event->EventPrefab()->onlyForPlatform;
    return !only.empty() && ToLower(only) != platform;
  });
  return events;
}

GameEventList HideNonUnique(GameEventList events) {
  std::erase_if(events, [](const GameEventPtr& event) {
    return event->EventPrefab()->globalEvent == schema::UniqueEvent::None;
  });
  return events;
}

GameEventList HideUpcoming(GameEventList events) {
  const int32_t now = UnbiasedTime::ToUnixSeconds();
  schema::Map<TGameEventType, GameEventList> groups;
  for (const GameEventPtr& event : events) groups[TypeOfEvent(event)].push_back(event);

  GameEventList shown;
  for (auto [type, group] : groups) {
    std::ranges::stable_sort(group, {}, &ActiveGameEvent::StartsAtSeconds);
    const auto config = ConfigOf(type);
    // After the sort the front is the earliest start. Even with hideUpcoming set, the next event
    // is shown if none of its type has begun yet.
    bool showNext = !(config && config->hideUpcoming && group.front()->StartsAtSeconds() <= now);
    for (const GameEventPtr& event : group) {
      // The exchange lets only the first future event through. At time 100, with starts at 50
      // (ending at 150), 200 and 300, the first two are shown, or just the first if hideUpcoming
      // is set.
      const bool passes =
          event->StartsAtSeconds() > now ? std::exchange(showNext, false) : now < event->EndsAtSeconds();
      if (passes || event->IsEndless()) shown.push_back(event);
    }
  }
  return shown;
}

GameEventList Sort(GameEventList events) {
  const int32_t now = UnbiasedTime::ToUnixSeconds();
  std::ranges::stable_sort(events, {}, [now](const GameEventPtr& event) {
    const auto config = ConfigOf(TypeOfEvent(event));
    // The tuple compares from left to right and false sorts before true. A type without a config
    // gets -1; events equal in all four keys keep their incoming order.
    return std::tuple(event->StartsAtSeconds() >= now, event->IsViewed(), config ? *config->sortOrder : -1,
                      event->GoalsProgress());
  });
  return events;
}

}  // namespace zr::event_filters
