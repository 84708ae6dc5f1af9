/*
 * Drives one assigned race from opening a port to shutting the network down, as a coroutine on an
 * object that outlives scene loads. Run loads the server's scene, opens the port, fills the
 * line-up and starts the level, then looks for news to report once a frame. Whatever it throws
 * ends up in _failure, and _isOver is set either way. Two sets of player ids keep an arrival or a
 * result from being reported twice.
 */
#include "race/net/server/race_server.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/maths/maths.h"
#include "platform/scene/world.h"
#include "race/net/session/u_network_players.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "schema/enumerations/collections.h"
#include "schema/types/tasks.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"

namespace zr {

namespace {

// Sums the player's bonuses of each type for the scene of the target event and stores the product
// through the entry's member pointer. The target event must be set before.
CollectionBonuses BonusesInThisRace(const RaceAssignment::Reservation& player) {
  const std::string& scene = RaceEndController::TargetRaceEvent()->trackLocation.sceneName;
  CollectionBonuses bonuses;
  for (const CollectionBonuses::Entry& entry : CollectionBonuses::entries) {
    const auto type = static_cast<schema::TCollectionBonusType>(entry.type);
    bonuses.*entry.member =
        BonusProduct(type, SumOfBonus(RemotePrefabsManager::Prefabs(), player.bonuses, ToText(type), scene));
  }
  return bonuses;
}

}  // namespace

RaceServer& RaceServer::Start(Settings settings) {
  NetworkSettings::Instance().network = false;
  SceneObject& object = SceneObject::Create("Race server");
  // Run loads further scenes while its coroutine lives on this object.
  object.SurviveSceneLoads();
  RaceServer& server = object.Add<RaceServer>();
  server._settings = std::move(settings);
  server.StartRoutine(CoroutineStarter::ThrowingCoroutine(
      server.Run(),
      [&server](const std::exception& error) {
        // The text is set before the flag, so whoever sees IsOver can already read the failure.
        server._failure = error.what();
        server._isOver = true;
      },
      [&server] { server._isOver = true; }));
  return server;
}

Routine RaceServer::Run() {
  const std::shared_ptr<SceneLoad> load = World::Current().LoadScene("RaceServer");
  while (!load->IsDone()) co_await NextFrame();
  co_await NextFrame();
  Open();
  while (LoadingSceneManager::IsLoading()) co_await NextFrame();
  co_await NextFrame();
  if (!Race::IsOn()) throw std::runtime_error("The race could not start");
  _isReady = true;
  Report({.readyOnPort = UNetwork::Instance().networkPort});

  // After the race it stays for as long as somebody is connected, at most until the race flow shuts the network down.
  const double ready = Time::Now();
  // Both limits count from the moment of being ready, not from a connection. With 20 and 60
  // seconds, a client that connects at 15 extends the wait to 60, but if it is gone again at 30,
  // the wait ends there.
  const auto mayStillCome = [&] {
    return Time::Now() < ready + (UNetwork::GetNumActiveConnections() > 0 ? _settings.waitForLoading
                                                                          : _settings.waitForPlayers);
  };
  while (UNetwork::IsServer() && (UNetworkPlayers::IsFirstClientConnected() || mayStillCome())) {
    // Reporting comes before the check for the end, so results that became final in this frame
    // still go out.
    ReportResults();
    if (!Race::IsOn() && UNetwork::GetNumActiveConnections() == 0) break;
    co_await NextFrame();
  }
  UNetwork::Shutdown();
}

void RaceServer::Open() {
  const RaceAssignment& assignment = _settings.assignment;
  const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName(assignment.raceCodeName);
  if (!race) throw std::invalid_argument("There is no race " + assignment.raceCodeName);
  const int afterLast = _settings.port + _settings.ports;
  // With port 7000 and 3 ports this tries 7000, 7001 and 7002. Reaching 7003 means that none could
  // be opened.
  int port = _settings.port;
  while (port < afterLast && !UNetwork::CreateServer(port)) port++;
  if (port == afterLast)
    throw std::runtime_error(
        Format("None of the UDP ports {0} to {1} can be opened", _settings.port, afterLast - 1));
  // The mode and the event must stand before LineUp, which asks whether this is a team race and
  // reads the event's scene for the bonuses.
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::SetTargetEvent(race);
  LineUp();
  UNetwork::LoadLevel(GetSceneNameEnum(race->trackLocation.sceneName));
}

void RaceServer::LineUp() const {
  TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  const bool isTeamRace = RaceEndController::IsTeamRace();
  UNetworkPlayers::Reservations reservations;
  for (const RaceAssignment::Reservation& player : _settings.assignment.reservations) {
    // In a single race all share the default team, and the limit is the number of players instead
    // of the team size.
    const int team = isTeamRace ? player.team : TeamCompetitionManager::defaultTeamSingle;
    const auto car = OwnedCar::CreateClientCar(player.car, player.level, player.stars);
    const int places = isTeamRace ? lineUp.teamSize : lineUp.playersCount;
    // The team must be 1 or 2 even in a single race, where it is not used. The session id is
    // entered last, once the other checks have passed, and a repeated one fails there. One bad
    // reservation stops the whole race.
    if (!car || player.playerId.empty() || (player.team != 1 && player.team != 2) ||
        std::ssize(lineUp.GetTeam(team)) >= places || lineUp.GetTeamPlayerByRemoteId(player.playerId) ||
        player.playerSessionId.empty() ||
        !reservations.emplace(player.playerSessionId, player.playerId).second)
      throw std::invalid_argument(Format("The reservation of '{0}' can't be kept", player.playerId));
    lineUp.AddTeamPlayer(
        Race::CreateParticipant(false, player.name, team, false, player.iconId, player.level), car,
        player.playerId, player.cups, BonusesInThisRace(player), player.bonusesRankGain);
  }
  // Bots come after the loop, so that they take only the places which no reservation needs.
  lineUp.FillWithBots(isTeamRace);
  UNetworkPlayers::SetReservations(std::move(reservations));
}

void RaceServer::ReportResults() {
  for (const auto& row : TeamCompetitionManager::Instance()->Players()) {
    const Participant& racer = *row->participant;
    if (row->remoteId.empty()) continue;
    // A reserved racer counts as arrived once it is no longer a bot. It stays in the set, so a
    // player who leaves and is driven by the AI still gets a result.
    if (!racer.isBot && _arrived.insert(row->remoteId).second) Report({.arrived = row->remoteId});
    // In a team race a finished racer waits until the winning team is known, as the result says
    // who has won.
    if (!racer.isRaceEnded || !_arrived.contains(row->remoteId) || _reported.contains(row->remoteId) ||
        (RaceEndController::IsTeamRace() && !RaceEndUtils::IsWinningTeamKnown()))
      continue;
    const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(racer);
    // Marked before the result is checked: an undefined one is skipped for good instead of being
    // asked for in every frame.
    _reported.insert(row->remoteId);
    if (!result.isDefined) continue;
    schema::TRaceTasksResult tasks = *server::GetTasksResult(racer.id);
    // Each race has a server of its own, so a begun mile can't wait for the next one.
    tasks.driveDistance = tasks.driveDistance + RoundToInt(racer.UncountedMiles());
    Report({.result = {{.playerId = row->remoteId,
                        .position = result.position,
                        .score = result.score,
                        .isWinner = result.isWinner,
                        .isMvp = result.isMvp,
                        .tasks = tasks}}});
  }
}

// Takes the report by value to add the assignment's secret, which the callers therefore leave out.
void RaceServer::Report(RaceServerReport report) const {
  report.secret = _settings.assignment.secret;
  if (_settings.report) _settings.report(report);
}

}  // namespace zr
