#pragma once

#include <string>
#include <vector>

#include "platform/core/json.h"
#include "race/session/definitions/race_goal.h"
#include "schema/enumerations/common.h"

// What the managers of the campaign, the game events and the challenges know about the selected race.

namespace zr {

struct RaceNameAndCost {
  std::string name;
  int tickets = 0;
};
RaceNameAndCost GetCurrentRace();  // empty for a league race, and when the mode's manager has no race

std::string GetRaceDataGameMode();
Json GetRaceDataGameModeType();  // null when nothing tells
std::vector<RaceGoal> GetRaceGoals();
// The global event that the current game event belongs to, or None.
schema::UniqueEvent GlobalEventOfGameEvent();
// The rating of the selected car, with the bonus for the class that a game event's track recommends.
int GetCarRatingInRace();

// These write nothing unless the campaign has a current race.
void FillCampaignRaceData(Json& event);
void FillCampaignStarsObtained(Json& event);  // since FillCampaignRaceData
void FillCampaignRaceCompleteData(Json& event);
void FillCampaignObjectiveDetails(Json& event);
std::string CurrentCampaignRaceSerialId();  // empty likewise

}  // namespace zr
