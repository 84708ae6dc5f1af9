#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/core/world_state.h"
#include "platform/scene/routine.h"
#include "schema/containers.h"
#include "ui/matchmaking/lost_race.h"

namespace zr {

namespace schema {
struct TEndPointInfo;
struct TStartRaceSearchResponse;
}  // namespace schema

// The client's side of matchmaking. It asks the game server for an online league race, alone or with the player's
// party, and joins the race server that the answer names. When no race is found in time an offline one takes its place.
// It tries again while a race server can't be reached, and tells the player when one is lost. The limits of a race on
// the server are RaceEndController's, and the version of the race servers is server::raceServerVersion.
class NetworkGame : public Living {
 public:
  static constexpr int countReconnect = 2;  // restarts of the client after one join

  // Of the last race that was found.
  std::string gameSessionId, gameServerIP, serverRegion;
  LostRace lostRace;

  static NetworkGame& Instance() { return WorldState<NetworkGame>(); }
  NetworkGame();

  void PingGameServers();
  const schema::Map<std::string, int32_t>& AWSPings() const { return _pingsAWS; }  // milliseconds by region
  std::string GetAWSPingsInfo() const;

  void StartMatching();
  // Calls back at once, if at all. A race that loads already isn't cancelled: it counts, with the player or without him.
  void CancelMatching(std::function<void(bool isCancelled)> onResult);
  bool IsSearching() const { return _search != Search::None; }  // and waits for the game server's result
  // The player is about to be told that the race server is lost.
  bool IsLossUntold() const { return _lossNotice.IsRunning(); }
  // Nothing happens while a join is under way.
  void JoinToServer(const std::string& ip, int port, const std::string& playerSessionId,
                    const std::string& playerId);

 private:
  // The last is another player's, for whose result this game waits.
  enum class Search { None, Alone, ForParty, ByLeader };

  Routine PingServer(std::string region, std::string url);

  static void ShowSearch();
  void AskForRace(bool wasInParty);
  void OnMatchingAccepted(Search search);
  void AwaitResult(Search search);
  void OnMatchingFailed(const std::exception& error);
  void OnMatchingResult(schema::TStartRaceSearchResponse& result);
  Routine StartFakeLeagueAsync();
  void OnPartyChanged();
  void StopSearching();
  void CancelMatchingInternal();

  void OnConnect(int connectionId, bool isServer);
  void OnDisconnect(int connectionId, bool isServer);
  void OnStopClient();
  void ShowReconnectWindow(bool isLeavingForGarage);
  void LeaveWithoutRace(const std::string& reason);  // tells it the player

  schema::Map<std::string, int32_t> _pingsAWS;
  Search _search = Search::None;
  // Of the party's search, which has ended before this game waited for it. It stays as long as the player is ready.
  std::shared_ptr<schema::TStartRaceSearchResponse> _earlyResult;
  // Waits for the friends' profiles, and then for the moment at which an offline race replaces the search.
  Routine _nextStep;
  Routine _lossNotice;  // until it opens

  int _reconnectCounter = 0;
  bool _tryConnecting = false;  // from a join until it is connected or given up
  bool _wasConnected = false;
};

}  // namespace zr
