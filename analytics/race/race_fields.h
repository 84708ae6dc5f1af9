#pragma once

#include "platform/core/json.h"

// The fields that "race_start" and "race_end" share.

namespace zr {

void FillRaceData(Json& event);     // mode, league and track
void FillPlayersData(Json& event);  // how many race, and how many of them are bots
int FillTargetsData(Json& event);   // the goals with their progress; gives how many are reached
// The player's belongings, car, controls and group of friends.
void FillRacerData(Json& event);

}  // namespace zr
