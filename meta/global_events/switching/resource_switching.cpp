/*
 * Finds the names that limited-time events put in place of a resource or a sound, and hides
 * objects whose event isn't running. A name goes through the running events first and then through
 * the event of the loaded race. Getting the same name back is the sign for "no replacement", so
 * callers can pass any name through. The table of replacements comes from one settings asset, kept
 * in the world's state after its first load.
 */
#include "meta/global_events/switching/resource_switching.h"

#include <algorithm>

#include "meta/features/features_locker.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/core/world_state.h"
#include "race/session/scene/race.h"
#include "schema/types/global_events.h"

namespace zr {

template struct Registered<GlobalEventSceneSwitchAsset>;
template struct Registered<ShowOnlyForGlobalEvent>;

namespace {

struct LoadedSwitchAsset {
  std::shared_ptr<GlobalEventSceneSwitchAsset> asset;
};

// The first variant that one of the running events has, and after them the event of the race that is loaded.
template <class Lookup>
std::string SwitchByRunningEvents(const std::string& name, Lookup lookup) {
  // A variant equal to the name doesn't end the search. If the first event has nothing for "map"
  // and the second gives "dark map", the result is "dark map", and the race's event isn't asked.
  for (const auto& event : GlobalEventManager::GlobalEvents().ActiveEvents())
    if (std::string variant = lookup(*event->Data()->uniqueEvent); variant != name) return variant;
  if (!Race::Instance()) return name;
  const schema::UniqueEvent ofRace = GlobalEventManager::GetCurrentRaceGlobalEvent();
  return ofRace == schema::UniqueEvent::None ? name : lookup(ofRace);
}

}  // namespace

std::shared_ptr<GlobalEventSceneSwitchAsset> GlobalEventManager::SwitchAsset() {
  auto& asset = WorldState<LoadedSwitchAsset>().asset;
  // While there is no asset the slot stays empty, so the next call tries to load it again.
  if (!asset) asset = Resources::Load<GlobalEventSceneSwitchAsset>("settings/GlobalEventSceneSwitchAsset");
  return asset;
}

std::string GlobalEventManager::TrySwitchResourceByEvent(const std::string& name) {
  return SwitchByRunningEvents(
      name, [&](schema::UniqueEvent event) { return TrySwitchResourceByEvent(event, name); });
}

std::string GlobalEventManager::TrySwitchResourceByEvent(schema::UniqueEvent event, const std::string& name) {
  const auto asset = SwitchAsset();
  return asset ? asset->GetSwitchResourceName(event, name) : name;
}

std::string GlobalEventManager::TrySwitchSound(const std::string& name) {
  const auto asset = SwitchAsset();
  // The lookup below uses the asset without a check of its own, so a missing one has to end here.
  if (!asset) return name;
  return SwitchByRunningEvents(
      name, [&](schema::UniqueEvent event) { return asset->GetSwitchSoundName(event, name); });
}

std::string GlobalEventSceneSwitchAsset::GetSwitchSoundName(schema::UniqueEvent event,
                                                            const std::string& name) const {
  if (Race::Instance()) {
    // This asks with the race's event, not with `event`. In a race it therefore wins even while
    // SwitchByRunningEvents is trying another running event.
    std::string variant =
        GetSwitchResourceName(soundsByRace, GlobalEventManager::GetCurrentRaceGlobalEvent(), name);
    if (variant != name) return variant;
  }
  return GetSwitchResourceName(sounds, event, name);
}

void GlobalEventSceneSwitchAsset::SwitchScenePair::Describe(FieldTable& table) {
  table.Field("globalEventId", &SwitchScenePair::globalEventId);
  table.Field("prevScene", &SwitchScenePair::prevScene);
  table.Field("newScene", &SwitchScenePair::newScene);
}

void GlobalEventSceneSwitchAsset::Describe(FieldTable& table) {
  table.Field("switchScenePairs", &GlobalEventSceneSwitchAsset::switchScenePairs);
  // The base's Describe is hidden by this one of the same name, so it has to be called explicitly
  // for its fields to get into the table.
  ResourceVariants::Describe(table);
}

// It only ever switches the object off. When the event starts later, something else has to enable
// the object again, and then the check is repeated.
void ShowOnlyForGlobalEvent::OnEnabled() {
  const auto isOwn = [this](const GlobalEventRow& row) { return row->eventId == globalEvent; };
  // The garage's buttons of events come with the daily rewards, too.
  if (!FeaturesLocker::IsUnlocked(Feature::DailyRewards) ||
      std::ranges::none_of(GlobalEventManager::ActiveEventsData(), isOwn))
    Object().SetActive(false);
}

void ShowOnlyForGlobalEvent::Describe(FieldTable& table) {
  table.Field("globalEvent", &ShowOnlyForGlobalEvent::globalEvent);
}

}  // namespace zr
