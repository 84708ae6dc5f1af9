/*
 * Writes the standings of the current race as text, from the opponents and the player, sorted by
 * the places that the leader board gives them.
 */
#include "race/session/standings/standings_text.h"

#include "foundation/containers/lists.h"
#include "platform/core/format.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

std::string StandingsText() {
  // Needs a running race, as the instance is used without a check.
  std::vector<ParticipantPtr> racers = Race::Instance()->Opponents();
  // The player is added only if the list doesn't hold it yet, so it can't appear twice.
  AddOnce(racers, PlayerContext::SharedPlayer());
  std::ranges::stable_sort(racers, {},
                           [](const ParticipantPtr& racer) { return RaceLeaderBoard::PositionOf(*racer); });

  std::string text;
  for (const ParticipantPtr& racer : racers) {
    const int place = RaceLeaderBoard::PositionOf(*racer);
    // An unranked racer has place -1. It sorts to the front and is left out here.
    if (place < 1) continue;
    text += Format("{0}. {1}", place, racer->name);
    if (PlayerContext::IsPlayer(*racer)) text += " (you)";
    if (RaceEndController::IsTeamRace()) text += Format(", team {0}", racer->team);
    // The race server tells its clients a racer's time, but not whether the line was reached.
    const bool hasTime = UNetwork::IsPureClient() ? racer->isRaceEnded : racer->coveredDistancePercent >= 100;
    if (hasTime) text += "   " + FormatRaceTime(racer->stoppedTime);
    text += "\n";
  }
  return text;
}

}  // namespace zr
