#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/core/world_state.h"
#include "platform/scene/routine.h"
#include "schema/containers.h"
#include "ui/screens/league_results/standings/league_race_report.h"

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

  static NetworkGame& Instance() { return WorldState<NetworkGame>(); }
  NetworkGame();

  void PingGameServers();
  const schema::Map<std::string, int32_t>& AWSPings() const { return _pingsAWS; }  // milliseconds by region
  std::string GetAWSPingsInfo() const;

  void StartMatching();
  void CancelMatching(std::function<void(bool isCancelled)> onResult);  // calls back once; may be empty
  bool IsSearching() const { return _isSearching; }  // and waits for the game server's result
  // Nothing happens while a join is under way.
  void JoinToServer(const std::string& ip, int port, const std::string& playerSessionId,
                    const std::string& playerId);

  // A lost race goes on with the AI in the player's car, and its reward comes by mail. Once that is there and the player is in
  // the garage, he is told how it ended. Until this game has run a league race, one may be left of an earlier run that
  // was closed or killed. A lost game server leads to the start scene, which closes the result of a race.
  bool HasLostRace() const { return _hasLostRace || _lostRaceNotice.IsRunning(); }
  void LookForLostRace();

 private:
  Routine PingServer(std::string region, std::string url);

  void OnMatchingAccepted();
  void AwaitResult();
  void OnMatchingFailed(const std::exception& error);
  void OnMatchingResult(schema::TStartRaceSearchResponse& result);
  Routine StartFakeLeagueAsync();
  void OnPartyChanged();
  void StopSearching();
  void CancelMatchingInternal();

  void OnConnect(int connectionId, bool isServer);
  void OnDisconnect(int connectionId, bool isServer);
  void OnStopClient();
  void LeaveWithoutRace(const std::string& reason);  // tells it the player

  schema::Map<std::string, int32_t> _pingsAWS;
  bool _isSearching = false;
  bool _isSearchOfOwner = false;  // the leader of the party searches, and this player only waits
  // Of the party's search, which has ended before this game waited for it. It stays as long as the player is ready.
  std::shared_ptr<schema::TStartRaceSearchResponse> _earlyResult;
  Routine _startFakeLeague;  // waits for the moment at which an offline race replaces the search

  int _reconnectCounter = 0;
  bool _tryConnecting = false;  // from a join until it is connected or given up
  bool _wasConnected = false;
  bool _hasLostRace = true;
  int32_t _earliestLostReport = 0;                  // Unix seconds: older ones are of other races
  Routine _lostRaceNotice;                          // waits for the garage
  std::optional<LeagueRaceReport> _lostRaceReport;  // ends with the connection to the game server
};

}  // namespace zr
