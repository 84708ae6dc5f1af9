#include "race/session/flow/race_link.h"

#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"

namespace zr {

template struct Registered<RaceLink>;

void RaceLink::Init() {
  SingletonDontdestroy::Init();
  Upward<CurrentRace>::Offer(this);
  Upward<RaceFacts>::Offer(this);
}

bool RaceLink::IsRaceOn() const { return Race::IsOn(); }
bool RaceLink::IsRaceActive() const { return RaceEndController::IsRaceActive(); }
void RaceLink::SetRaceActive(bool active) { RaceEndController::SetRaceActive(active); }

void RaceLink::ForgetCars() {
  CarController::Instances().clear();
  CarController::DestroyedInstances().clear();
}

void RaceLink::CreateOfflineTeams() {
  if (RaceEndController::IsMultiplayer())
    TeamCompetitionManager::Instance()->CreateOffline(RaceEndController::IsTeamRace());
}

void RaceLink::CreateFakeMultiplayerTeams() {
  TeamCompetitionManager::Instance()->CreateFakeMultiplayer(RaceEndController::IsTeamRace());
}

bool RaceLink::IsLeague() const { return Race::IsLeague(); }
std::string RaceLink::PlayerId() const { return PlayerContext::PlayerId(); }

std::optional<RaceFacts::Result> RaceLink::PlayerResult() const {
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  return result.isDefined ? std::optional(Result{result.isWinner, result.isMvp}) : std::nullopt;
}

int RaceLink::GetCountByAllCars(const std::string& playerId, RaceStatsType type) const {
  return RaceStats::GetCountByAllCars(playerId, type);
}

}  // namespace zr
