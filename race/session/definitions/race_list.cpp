/*
 * Turns stored race definitions into shared race objects on restore and finds them by code name.
 * The list loads on first use and stays in the world state. Callers receive pointers to the same
 * objects, so a change made through one shows up in later lookups.
 */
#include "race/session/definitions/race_list.h"

#include <ranges>

#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/upward/modes/tutorial_races.h"

namespace zr {

template struct Registered<RaceListAsset>;
template struct Registered<RacesSet>;

const RaceListAsset& RaceListAsset::AllRaces() {
  auto& list = WorldState<std::shared_ptr<RaceListAsset>>();
  if (!list) list = Resources::Load<RaceListAsset>(GameplaySettings::Race().racesListAsset);
  // A list that fails to load becomes an empty one, so the returned reference is valid either way.
  if (!list) list = std::make_shared<RaceListAsset>();
  return *list;
}

RaceEventPtr RaceListAsset::GetRaceByCodeName(std::string_view codeName) const {
  // The braces copy pointers, not races, so the result is still the shared object.
  for (const std::vector<RaceEventPtr>& races : {_races, Upward<TutorialRaces>::Get().GetTutorialRaces()})
    for (const RaceEventPtr& race : races | std::views::reverse)
      if (race->codeName == codeName) return race;
  LogError("RaceEvent not found for id::{0}", codeName);
  return nullptr;
}

// Const protects the vector, not the races it points to. If several scenes have the track, the
// last one wins; if none has it, nothing changes.
void RaceListAsset::UseRouteForAll(const std::string& trackCodeName) const {
  const SceneTracksStorage& storage = SceneTracksStorage::Shipped();
  for (const std::string& scene : storage.SceneNames())
    if (storage.GetTrackData(scene, trackCodeName))
      for (const RaceEventPtr& race : _races) race->trackLocation = {scene, trackCodeName};
}

void RaceListAsset::OnRestored() {
  _races.clear();
  for (const RaceEvent& race : _events) _races.push_back(std::make_shared<RaceEvent>(race));
}

void RaceListAsset::Describe(FieldTable& table) { table.Field("events", &RaceListAsset::_events); }

void RacesSet::Describe(FieldTable& table) { table.Field("races", &RacesSet::races); }

}  // namespace zr
