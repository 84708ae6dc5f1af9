#pragma once

#include <map>
#include <string>
#include <vector>

#include "race/net/session/u_network_players.h"
#include "race/net/transport/u_network_packet.h"
#include "race/net/u_network.h"
#include "race/session/participants/team_competition_manager.h"

// What the source files of UNetworkPlayers share.
namespace zr::players {

using UPlayer = UNetworkPlayers::UPlayer;
using UPlayerPtr = UNetworkPlayers::UPlayerPtr;
using Side = UPacket::Side;

struct State : Living {
  std::vector<UPlayerPtr> players;
  bool isCanSkipStartTimer = false;

  // --- a client ---
  UPlayerPtr localPlayer;
  bool isAccepted = false, isAuth = false;
  bool isAwaitingClock = false;   // its scene is loaded, and the first synchronisation is running
  bool isReadyReportDue = false;  // the clock was set before the server told of this client's own player

  // --- the server ---
  UNetworkPlayers::Reservations reservations;
  std::map<int, std::string> acceptedRemoteIds;  // by connection
  std::map<int, int> secretKeys;                 // the connection to which each was handed
  std::vector<int> playersWaiting;               // connections that have loaded and aren't initialised yet
  bool isFirstClientConnected = false;
};

inline State& Session() { return WorldState<State>(); }
inline TeamCompetitionManager& LineUp() { return *TeamCompetitionManager::Instance(); }

template <class Record>
void Listen(Side side, void (*listener)(const Record&, int connectionId)) {
  UNetworkPacket::AddListenThrift<Record>(side, &Session(), listener);
}

// For what a host's own client ignores, because the server in the same process has done it already.
template <class Record>
void ListenAsPureClient(void (*listener)(const Record&)) {
  if (!UNetwork::IsServer())
    UNetworkPacket::AddListenThrift<Record>(Side::Client, &Session(),
                                            [listener](const Record& record, int) { listener(record); });
}

// handshake.cpp
void ListenToHandshake(Side side);
void OnConnect(int connectionId, bool isServer);
void OnPlayerReady(int connectionId);
// The row that an accepted connection may take if it calls itself `remoteId`; null for any other.
TeamCompetitionManager::TeamPlayerPtr SlotOf(int connectionId, std::string_view remoteId);

// race_teams.cpp, race_start.cpp, race_reports.cpp
void ListenToTeams(Side side);
void ListenToStart(Side side);
void ListenToReports(Side side);
void OnSceneLoaded();
void OnSyncTimeCompleted();
void SendRaceSoFar(const UPlayer& dst);  // gates, scores and finishes, to a client that joins late

// player_cars.cpp
void ResetCarProtocols();
void SendServerCarSync(const UPlayer& src, const UPlayer& dst);

}  // namespace zr::players
