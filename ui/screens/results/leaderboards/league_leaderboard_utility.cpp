/*
 * Builds the result rows of a race from its racers. The playable opponents and the player are
 * turned into team players, taken from the line-up where it knows them and made up otherwise.
 * TeamCompetitionManager makes rows of them, which are then adjusted for the event's class and for
 * racers still on the track.
 */
#include "ui/screens/results/leaderboards/league_leaderboard_utility.h"

#include <algorithm>

#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/leagues/league_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "server/cars/rating_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

// An event's page counts how well a car's class suits the event, so its result does, too.
static schema::CarClass SuggestedClass() {
  // Outside an event there is no class to suit, and None is passed on to the rating.
  const GameEventPtr event = GameEventsManager::Instance()->RacedEvent();
  return event ? event->ClassRecommendation() : schema::CarClass::None;
}

std::vector<LeagueLeaderboardUtility::ItemData> LeagueLeaderboardUtility::GetLeaderboard() {
  TeamCompetitionManager::Team racers;
  for (const ParticipantPtr& opponent : Race::Instance()->Opponents())
    if (!opponent->isNotPlayable) racers.push_back(GetOrCreateTeamPlayer(opponent));
  // Adds the player unless the list has that very object already, which would give the player two
  // rows.
  if (const auto player = GetOrCreateTeamPlayer(PlayerContext::SharedPlayer());
      std::ranges::count(racers, player) == 0)
    racers.push_back(player);

  std::vector<ItemData> rows = TeamCompetitionManager::Instance()->PopulateListForCurrentRace(racers, false);
  const schema::CarClass suggested = SuggestedClass();
  // The bonus is added when the rows already have their order, so it changes the number shown but
  // no place: a rank of 800 with a bonus of 40 reads 840.
  for (ItemData& row : rows) {
    row.rank += RatingManager::GetBonusRating(CarInfo::TryGetModelByBaseId(row.car), suggested);
    if (!row.isRaceEnded) row.time = "---";
  }
  return rows;
}

TeamCompetitionManager::TeamPlayerPtr LeagueLeaderboardUtility::GetOrCreateTeamPlayer(
    const ParticipantPtr& participant) {
  // An entry of the line-up wins over a new one, so whatever it has gathered is kept.
  if (auto known = TeamCompetitionManager::Instance()->GetTeamPlayerById(participant->id)) return known;
  const bool isPlayer = PlayerContext::IsPlayer(*participant);
  const CarInfo::DataPtr& data = participant->carData;
  // The player's car comes from the current fleet, another racer's is built from the data of its
  // model. A racer without data has no car, and so gets None and a rank of 0. The player must have
  // one, because the bonuses below read its model.
  const Profile::CarPtr car = isPlayer ? Profile::Instance()->Fleets().CurrentFleet().CurrentCar()
                              : data   ? std::make_shared<OwnedCar>(data->GetNewThriftModel(), data)
                                       : nullptr;
  return std::make_shared<TeamCompetitionManager::TeamPlayer>(TeamCompetitionManager::TeamPlayer{
      .name = participant->name,
      .carBaseId = car ? car->BaseId() : schema::CarBaseId::None,
      .teamId = participant->team,
      .participant = participant,
      .car = car,
      .rank = car ? RatingManager::GetRating(*car) : 0,
      .cups = isPlayer ? LeagueManager::Instance()->LeagueRaceStartTrophies() : 0,
      .remoteId = {},
      .serverId = -1,
      .bonuses = {},
      .bonusesRankGain = isPlayer ? TeamCompetitionManager::GetBonusesRankGain(car->ModelId()) : 0});
}

}  // namespace zr
