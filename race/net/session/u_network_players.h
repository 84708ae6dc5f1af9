#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;
class NetworkConnection;
class OwnedCar;
class Participant;
class UNetworkCarSync;

// The players of one network race, on both sides of the connection. On the race server every participant has a record
// from the moment its car is spawned; a client takes its slot over when it has authenticated, and gives it back to the
// AI when it leaves. On a client the records mirror the server's. How a connection becomes a player: handshake.cpp.
// What the server tells its players about the race: race_teams.cpp, race_start.cpp and race_reports.cpp.
class UNetworkPlayers {
 public:
  static constexpr int neverConnected = -1000, disconnected = -1;  // in place of a connection id

  struct UPlayer {
    std::string remoteId;  // matchmaking's id of an authenticated human, otherwise the participant's
    int serverId = 0;      // of the slot; negative, so that it never equals a connection id
    int connectionId = neverConnected;
    int secretKey = 0;       // with which a client proves who has sent a packet
    int64_t timeJoined = 0;  // Unix seconds
    bool isReadyToStart = false;
    std::string playerSessionId;
    Ref<UNetworkCarSync> carSync;
    std::shared_ptr<Participant> participant;
    std::shared_ptr<OwnedCar> carProfile;  // of its current car
    std::vector<std::shared_ptr<OwnedCar>> cars;
    Ref<NetworkConnection> connection;

    bool IsConnectionReady() const;
    std::shared_ptr<OwnedCar> GetCar(std::string_view carId) const;
    void Clear();
  };
  using UPlayerPtr = std::shared_ptr<UPlayer>;  // null where there is none

  static inline Notification<> onUpdateTeams;  // a client has received the line-up

  static void Subscribe(const Living& manager);  // to the network's notifications, once
  static void Clear();                           // at the end of the race scene

  static bool IsAccepted();              // a client's reservation was found
  static bool IsAuth();                  // a client has its slot; the loading screen waits for that
  static bool IsFirstClientConnected();  // on the server
  static bool IsCanSkipStartTimer();

  // --- the records; the first that matches ---
  static const std::vector<UPlayerPtr>& Players();
  static UPlayerPtr GetPlayerByServerId(int serverId);
  static UPlayerPtr GetPlayerByConnectionId(int connectionId);
  static UPlayerPtr GetPlayerByKey(int secretKey);
  static UPlayerPtr GetPlayerByRemoteId(std::string_view remoteId);
  static UPlayerPtr GetPlayerByParticipantId(std::string_view participantId);
  static UPlayerPtr GetPlayerByCar(const CarController& car);
  static UPlayerPtr GetPlayerByGameObject(const SceneObject& car);
  static Ref<UNetworkCarSync> GetPlayerByCarSyncId(uint32_t netId);
  // How many playable records stand before the participant's; all of them when it has none.
  static int GetIndexPlayerByParticipant(const Participant& participant);

  // A client's own record. It stands apart from the others until its car is bound.
  static const UPlayerPtr& LocalPlayer();
  static void SetLocalPlayer(UPlayerPtr player);  // which takes over the secret key
  static UPlayerPtr AddLocalPlayer();
  static UPlayerPtr AddPlayer(int serverId, int connectionId, std::string remoteId,
                              std::shared_ptr<Participant> participant);
  static UPlayerPtr AddOpponent(
      Participant& participant);  // on the server, when it spawns the participant's car
  static UPlayerPtr AddClientPlayer(int serverId, std::string remoteId, std::string name, int team,
                                    bool isNotPlayable);
  static void RemovePlayer(int connectionId);  // its slot returns to the AI
  // A player's game has lost its connection to the game server. It may have been killed, so its silence on the race server
  // ends his connection now as soon as that of a game that has loaded. One that isn't connected keeps nobody waiting.
  static void OnLostGame(std::string_view remoteId);
  static int GenericSecretKey();

  // --- the handshake ---
  // The remote id that each player session id stands for. A server without any lets everybody in, and gives out the
  // slots in the order of the connections.
  using Reservations = std::map<std::string, std::string>;
  static void SetReservations(Reservations reservations);  // after the server has started
  static void SendDelayAuth();  // to the connections that have waited for the opponents to be created
  static void ServerInitializePlayers(const UPlayer& src);
  static void SendSyncPlayerCar(const UPlayer& src);

  // --- teams and start ---
  static void SendGetTeams();
  static void SendTeams(int connectionId, std::string_view remoteId);
  static void SendStartRaceParam(int connectionId);
  static void SendRaceParam(const UPlayer* player);  // null: to all clients
  static void Client_SendReadyToStart();
  static void CheckFastStart();
  static void SendSkipStartTimer();

  // --- during and after the race ---
  static void SendEmotion(int emotion);
  static void SendCollectGate(int gateId, int count);
  static void UpdateScore(int connectionId);                        // below 1: to all clients
  static void UpdateStats(const UPlayer& src, const UPlayer* dst);  // null: to all clients
  static void Finish(const Participant& participant);
  static void FinishAll(std::string_view reason);
};

}  // namespace zr
