#pragma once

#include "meta/modes/mode_race.h"
#include "race/session/definitions/race_list.h"

namespace zr {

// Leaves the menus for a race in New York that needs no race server.
inline void StartLocalRace() {
  StartLocalRace(RaceListAsset::AllRaces().GetRaceByCodeName("NY_Bridge_multi_end_to_City_start_race_cup"),
                 schema::TRaceMode::League);
}

}  // namespace zr
