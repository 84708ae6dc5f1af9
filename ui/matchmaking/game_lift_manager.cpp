/*
 * Connects the interfaces that lower layers ask for to the objects that do the work. Init offers
 * this one object under three interfaces, and LateInit waits for a login before the regions are
 * pinged. After that most calls pass straight on: matchmaking and session details go to
 * NetworkGame, while servers, level loading and round trip time go to UNetwork.
 */
#include "ui/matchmaking/game_lift_manager.h"

#include "race/net/transport/network_log.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"
#include "server/facade/network_service_manager.h"
#include "ui/matchmaking/network_game.h"

namespace zr {

// The explicit instantiation makes the compiler emit Registered for this class here, even if
// nothing else uses it.
template struct Registered<GameLiftManager>;

void GameLiftManager::Init() {
  SingletonDontdestroy::Init();
  Upward<NetworkLauncher>::Offer(this);
  Upward<RaceServers>::Offer(this);
  Upward<OnlineRaceFacts>::Offer(this);
}

// Only a player who has logged in is told the regions.
void GameLiftManager::LateInit() {
  NetworkServiceManager::Instance()->onAuthenticatedSuccess.Add(this, &GameLiftManager::OnFirstLogin);
}

// The handler removes itself first, so a later login does not ping the servers again.
void GameLiftManager::OnFirstLogin() {
  NetworkServiceManager::Instance()->onAuthenticatedSuccess.Remove(this, &GameLiftManager::OnFirstLogin);
  NetworkGame::Instance().PingGameServers();
}

// The port is unused; the call only writes a log line.
void GameLiftManager::StartServer(int) { LogManager::AddServerLog("Start server..."); }

void GameLiftManager::Shutdown() { UNetwork::Shutdown(); }

bool GameLiftManager::CreateServer(int port, bool withLocalClient) {
  return withLocalClient ? UNetwork::CreateLocalServer(port) : UNetwork::CreateServer(port);
}

void GameLiftManager::LoadLevel(SceneName scene) { UNetwork::LoadLevel(scene); }

// A direct join has no player session, so that id is left empty and the local player's id is sent
// along.
void GameLiftManager::JoinServer(const std::string& ip, int port) {
  JoinToServer(ip, port, "", PlayerContext::PlayerId());
}

void GameLiftManager::StartMatching() { NetworkGame::Instance().StartMatching(); }

schema::Map<std::string, int32_t> GameLiftManager::Pings() const {
  return NetworkGame::Instance().AWSPings();
}

void GameLiftManager::JoinToServer(const std::string& host, int port, const std::string& playerSessionId,
                                   const std::string& playerId) {
  NetworkGame::Instance().JoinToServer(host, port, playerSessionId, playerId);
}

bool GameLiftManager::IsSearching() const { return NetworkGame::Instance().IsSearching(); }

// The callback is moved on, so nothing is kept here and NetworkGame decides when it runs.
void GameLiftManager::CancelMatching(std::function<void(bool)> onDone) {
  NetworkGame::Instance().CancelMatching(std::move(onDone));
}

std::string GameLiftManager::GameSessionId() const { return NetworkGame::Instance().gameSessionId; }
std::string GameLiftManager::GameServerIP() const { return NetworkGame::Instance().gameServerIP; }
std::string GameLiftManager::ServerRegion() const { return NetworkGame::Instance().serverRegion; }
int GameLiftManager::RTT() const { return UNetwork::RTT(); }

}  // namespace zr
