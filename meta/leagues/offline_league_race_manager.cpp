/*
 * Starts league races on the device under an id granted by the server, and reports their results
 * under that same id. A tutorial race, a race granted beforehand and one that replaces an online
 * search take different ways to Launch, which stores the id and loads the scene. The id then stays
 * until EndRace reports it or a start fails. The wait screen goes up before the first wait or
 * request, so a start that fails has to hide it.
 */
#include "meta/leagues/offline_league_race_manager.h"

#include <utility>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/race_role.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/network_launcher.h"
#include "meta/leagues/league_manager.h"
#include "meta/modes/race_report.h"
#include "meta/upward/matching_wait_screen.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "schema/types/tutorial.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/upward/race_servers.h"

namespace zr {

using schema::TStartLeagueRaceResponse;

int OfflineLeagueRaceManager::TutorialOfflineRaceCompleteCount() const {
  return Profile::Server().tutorialProfile->offlineRacesCounter;
}

int OfflineLeagueRaceManager::TutorialOfflineRaceMaxCount() const {
  return RemotePrefabsManager::Prefabs().settingsGameplay->offlineRaceMaxCount;
}

bool OfflineLeagueRaceManager::CanStartTutorialOfflineRace() const {
  // Either the flag or the count can end the tutorial's races: a set flag refuses even while the
  // count is below the maximum.
  return !Profile::Server().tutorialProfile->offlineRacesCompleted &&
         TutorialOfflineRaceCompleteCount() < TutorialOfflineRaceMaxCount();
}

bool OfflineLeagueRaceManager::IsOfflineRace() const {
  // The id alone isn't enough: it remains after a race that was left early, so the connection and
  // the mode are tested too.
  return !RaceRole::Current().isConnected && !_raceId.empty() &&
         RaceEndController::CurrentMode() == schema::TRaceMode::League;
}

// --- starting ---

void OfflineLeagueRaceManager::StartRace() {
  // This asks the device's copy of the profile. The server may still refuse, which its answer
  // tells.
  if (!CanStartTutorialOfflineRace()) return LogError("Offline races not available!");
  _startingRace = CoroutineStarter::StartCoroutine(StartTutorialRace(this));
}

Routine OfflineLeagueRaceManager::StartTutorialRace(Ref<OfflineLeagueRaceManager> self) {
  Upward<MatchingWaitScreen>::Get().Show();
  // Until this second has passed, CancelRace can stop the start before the server is asked for
  // anything.
  co_await Seconds(1);
  auto fail = [self](const std::string& reason) {
    self->OnStartFailed(reason);
    Upward<MatchingWaitScreen>::Get().Hide();
  };
  server::OfflineLeagueRaceStart()
      .OnResult(self.Get(),
                [self, fail](const TStartLeagueRaceResponse& grant) {
                  // The result of a race that the server has refused couldn't be reported.
                  if (grant.result.IsSet() && grant.result != schema::TStartLeagueResult::success)
                    return fail(ToText(grant.result));
                  // An answer without any result field also launches. Only a result that is set
                  // and isn't success is refused.
                  self->Launch(grant.raceId);
                })
      .OnError(self.Get(), [fail](const std::exception& error) { fail(error.what()); });
  self->_startingRace = {};
}

void OfflineLeagueRaceManager::StartRaceEx(const std::string& raceId) {
  Upward<MatchingWaitScreen>::Get().Show();
  // A start that is still waiting is stopped, or it would launch a second race later.
  std::exchange(_startingRace, {}).Stop();
  if (!raceId.empty()) {
    _startingRace = CoroutineStarter::StartCoroutine(StartGrantedRace(this, raceId));
    return;
  }
  // The callbacks keep the number of their own request. If this is request 1 and CancelRace raises
  // the counter to 2, the answer to 1 no longer matches and is dropped.
  const int request = ++_request;
  server::OfflineLeagueRaceStartEx()
      .OnResult(this,
                [this, request](const TStartLeagueRaceResponse& grant) {
                  if (request == _request) RestartAsFakeLeague(grant);
                })
      .OnError(this, [this, request](const std::exception& error) {
        OnStartFailed(error.what());
        // A newer start may be using the wait screen, so an outdated failure leaves it up.
        if (request == _request) Upward<MatchingWaitScreen>::Get().Hide();
      });
}

// The id is taken by value, because the caller's string may be gone when the routine resumes after
// the delay.
Routine OfflineLeagueRaceManager::StartGrantedRace(Ref<OfflineLeagueRaceManager> self, std::string raceId) {
  co_await Seconds(GameplaySettings::NetworkSettings().offlineLeagueStartDelay);
  self->Launch(raceId);
  self->_startingRace = {};
}

void OfflineLeagueRaceManager::RestartAsFakeLeague(const TStartLeagueRaceResponse& grant) {
  // The server has free race servers, but lost the search together with the connection.
  if (grant.result != schema::TStartLeagueResult::success) {
    LogInfo("Faild to restart fake league: {0}, result: {1}", *grant.raceId, *grant.result);
    return Upward<NetworkLauncher>::Get().StartMatching();
  }
  // Set before the call, since the callback is what clears it. While it is set, CancelRace leaves
  // the wait screen up.
  _isStartingFakeLeague = true;
  // The callback may come after the answer, and even this manager, are gone. It therefore holds
  // its own copy of the id and tests the reference first.
  Upward<RaceServers>::Get().CancelMatching([self = Ref(this), raceId = *grant.raceId](bool isCancelled) {
    if (!self) return;
    self->_isStartingFakeLeague = false;
    // Only a confirmed cancellation launches the race, so the device never starts one beside an
    // online search that goes on.
    if (!isCancelled) return LogInfo("Can't restart fake league: {0}", raceId);
    LogInfo("Restart fake league: {0}", raceId);
    self->Launch(raceId);
  });
}

void OfflineLeagueRaceManager::Launch(const std::string& raceId) {
  _raceId = raceId;
  if (Ref<TeamCompetitionManager> teams = TeamCompetitionManager::Instance()) teams->ClearTeams();
  LeagueManager& leagues = *LeagueManager::Instance();
  RaceEventPtr race = leagues.GetLeagueSlotManager().GetCurrentRaceEvent();
  // Without a race for the selected slot, the track known to LeagueManager is used.
  if (!race) race = RaceListAsset::AllRaces().GetRaceByCodeName(leagues.TrackId());
  if (!race) {
    OnStartFailed("The league has no track");
    return Upward<MatchingWaitScreen>::Get().Hide();
  }
  // Mode and target are in place before loading begins. IsOfflineRace depends on the mode as well
  // as on the id.
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::SetTargetEvent(race);
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::Local,
                                 GetSceneNameEnum(race->trackLocation.sceneName));
}

void OfflineLeagueRaceManager::OnStartFailed(const std::string& reason) {
  // With the id gone, IsOfflineRace turns false and EndRace has nothing to report.
  _raceId.clear();
  LogError("Offline race start failed!");
  LogError("{0}", reason);
}

void OfflineLeagueRaceManager::CancelRace() {
  // Raised even when no routine is waiting, because a request may be under way whose answer must
  // no longer launch a race.
  ++_request;
  if (!_startingRace) return;
  _startingRace.Stop();
  if (!_isStartingFakeLeague) Upward<MatchingWaitScreen>::Get().Hide();
}

// --- ending ---

void OfflineLeagueRaceManager::EndRace() {
  constexpr int playersInRace = 8;
  if (_raceId.empty()) return LogError("cannot end offline league race. incorrect id");
  if (!Race::Instance()) return;  // left before its end
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  if (!result.isDefined) return;
  // The id is taken out as the report is built, so a second call stops at the check above instead
  // of reporting twice. Both averages are the player's own trophies, which rates the two teams as
  // equal.
  ReportRace(server::OfflineLeagueRaceEnd,
             {.raceId = std::exchange(_raceId, {}),
              .averageWinnersRating = LeagueManager::Cups(),
              .averageLosersRating = LeagueManager::Cups(),
              .positionInTeam = result.position,
              .winnerTeam = result.isWinner,
              .mvp = result.isMvp,
              .totalPlayers = playersInRace,
              .score = result.score},
             this, [] {})
      .OnError(this, [](const std::exception& error) {
        LogError("Offline race finish failed!");
        // The message exists only when the server refused the report, so other errors log just the
        // line above.
        if (const schema::TRpcException* refusal = RefusalOf(error)) LogError("{0}", *refusal->errorMessage);
      });
}

}  // namespace zr
