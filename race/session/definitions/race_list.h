#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "race/session/definitions/race_event.h"

namespace zr {

// The races that ship with the game, content/race/races.json: league and multiplayer races, and the one that a race scene
// runs when none is selected.
class RaceListAsset : public Asset {
 public:
  static constexpr std::string_view multiplayerRaceCodeName = "NY_Bridge_multi_end_to_City_start_race_cup_MP";

  static const RaceListAsset& AllRaces();  // the one that the race settings name

  const std::vector<RaceEventPtr>& RaceList() const { return _races; }
  // The last of that name, else the last of the tutorial's races; null, with an error, when there is none.
  RaceEventPtr GetRaceByCodeName(std::string_view codeName) const;

  void UseRouteForAll(
      const std::string& trackCodeName) const;  // in its own city, to try things on a short one

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<RaceEvent> _events;  // as stored
  std::vector<RaceEventPtr> _races;
};

// Race names in a fixed order.
class RacesSet : public Asset {
 public:
  std::vector<std::string> races;

  const std::string& operator[](int index) const { return races.at(static_cast<size_t>(index)); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
