/*
 * Takes a connection through its handshake on both ends: a packet handler checks what the
 * connection has done so far, notes the outcome in the shared Session() and sends the packet that
 * sets off the next step. On the server, acceptedRemoteIds holds who was let in, secretKeys which
 * key went to which connection, and playersWaiting who has loaded but isn't bound to a slot yet. A
 * client may finish loading before the server does, and SendDelayAuth then resumes its handshake.
 * ServerInitializePlayers ends it by sending the slots, the cars and the race so far.
 */
#include <algorithm>
#include <ranges>
#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/session/players_state.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/car_visuals.h"
#include "race/upward/modes/league_races.h"
#include "schema/types/packets.h"
#include "schema/types/prefabs.h"
#include "server/calls/matchmaking_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/race/connection_events.h"

// How a connection becomes a player:
// 1. The client asks for the server's version and checks it.
// 2. It presents its reservation. The server answers with the race, and accepts it.
// 3. It asks for the teams, loads the race scene, sets its clock and reports that loading is complete.
// 4. The server sends a secret key, and the client answers with that key and who it is.
// 5. The server binds the connection to the player's slot, and tells the client about every slot and car.
//
// The server disconnects a client that presents anything but its own reservation, key and id.
namespace zr {
namespace players {
namespace {

// The car was made for the driver that the racer had then, and a bot's wreck lies there for longer.
void HandCarToHuman(Participant& racer) {
  racer.isBot = false;
  // There may be no car at this moment. The racer then only changes its driver.
  if (const Ref<CarController> car = racer.currentCarController) {
    car->Destructible()->SetDestructionDelayForPlayer();
    car->NetworkProcessor().Boost_Stop();
  }
}

// --- the client ---

void Client_OnServerVersionResponse(const schema::UPacketServerVersion& answer, int) {
  constexpr int comparedNumbers = 2;
  if (CompareVersion(server::raceServerVersion, answer.version, comparedNumbers) != 0) {
    NetworkLog::Add("Different version client '{0}' and server '{1}'!", server::raceServerVersion,
                    answer.version);
    UNetwork::Instance()
        .StopClient();  // unlike the shutdown, this counts as a lost server: the player is told
    return UNetwork::Shutdown();
  }
  NetworkLog::Add("Checked version client '{0}' and server '{1}'!", server::raceServerVersion,
                  answer.version);
  // The server looks this id up as a key of its reservations and finds the player's id there.
  UNetworkPacket::CallThrift(schema::UPacketAcceptConnection{.gameLiftId = UNetwork::PlayerSessionId()})
      .SendAsClient();
  // The id is what a client is let in by, so the log gets it masked.
  NetworkLog::Add("Send request accept player session, id: {0}",
                  NetworkLog::Masked(UNetwork::PlayerSessionId()));
}

void Client_OnAcceptConnection(const schema::UPacketAcceptConnection&, int) {
  NetworkLog::Add("Accepted server connection!");
  Session().isAccepted = true;
  UNetworkPlayers::SendGetTeams();
}

void Client_OnRequestAuth(const schema::UPacketRequestAuth& request, int) {
  const std::vector<Fleet::CarPtr> cars = Profile::Instance()->Fleets().CurrentFleet().SelectedCars();
  // The key and the server id go back as they came. The server compares the key with the
  // connection it was made for.
  schema::UPacketResponseAuth response{.key = request.key,
                                       .serverId = request.serverId,
                                       .remoteId = UNetwork::PlayerId(),
                                       .name = PlayerContext::Player().name,
                                       .leagueIndex = Upward<LeagueRaces>::Get().PlayerLeagueIndex()};
  auto& selected = response.cars.Edit();
  for (const Fleet::CarPtr& car : cars)
    selected.push_back(std::make_shared<schema::SelectedCars>(
        schema::SelectedCars{.id = car->id,
                             .baseCarId = static_cast<int16_t>(car->BaseId()),
                             .levelCar = static_cast<int16_t>(car->Level())}));
  UNetworkPacket::CallThrift(std::move(response)).SendAsClient();
  // The end of an earlier race scene may have taken the local record with it.
  UPlayer& local = *(Session().localPlayer ? Session().localPlayer : UNetworkPlayers::AddLocalPlayer());
  local.secretKey = request.key;
  local.serverId = request.serverId;
  // The local record shares the participant with PlayerContext instead of holding one of its own,
  // and its fleet gets the same cars that were just sent.
  local.participant = PlayerContext::SharedPlayer();
  local.participant->fleet->InitFromCars(cars);
}

void Client_OnAuthSuccess(const schema::UPacketAuthSuccess& success, int) {
  AnalyticEventMatchMakingStatus::Fire(AnalyticEventMatchMakingStatus::Stage::LoadingComplete, true);
  NetworkLog::Add("Auth success! Player id: {0}", success.serverId);
  Session().isAuth = true;
  if (UNetwork::IsServer()) UNetworkPlayers::Client_SendReadyToStart();  // a host has no clock to set
}

void Client_OnAddPlayer(const schema::UPacketAddPlayer& player) {
  UNetworkPlayers::AddClientPlayer(player.serverId, player.remoteId, player.name, player.team,
                                   player.isNotPlayable);
  // A ready report that had to be put off is tried again after each player that is added.
  if (Session().isReadyReportDue) UNetworkPlayers::Client_SendReadyToStart();
}

void Client_OnDelPlayer(const schema::UPacketDelPlayer& player) {
  UNetworkPlayers::RemovePlayer(player.serverId);
}

// A racer who joins after this client has its car here already, in a bot's paint.
void WearOwnPaint(Participant& human) {
  human.visualPresetId = -1;  // If the car is just being replaced, the next one chooses as for a human.
  CarVisuals& visuals = Upward<CarVisuals>::Get();
  const Ref<CarController> car = human.currentCarController;
  const auto presets = car ? visuals.PresetIds(*car) : std::nullopt;
  // Without a car or a preset the id stays at -1.
  if (!presets || presets->empty()) return;
  human.visualPresetId = presets->back();  // the skin's own: see CarSpawnManager::SetupVisualPreset
  visuals.ApplyPreset(*car, human.visualPresetId);
}

void Client_OnAIPlayer(const schema::UPacketAIPlayer& change) {
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByServerId(change.serverId);
  if (!player || !player->participant) return;
  // The server repeats this packet for slots that haven't changed, so only a real change from bot
  // to human hands the car over and repaints it.
  const bool wasBot = std::exchange(player->participant->isBot, change.enabled > 0);
  if (wasBot && !player->participant->isBot) {
    HandCarToHuman(*player->participant);
    WearOwnPaint(*player->participant);
  }
  NetworkLog::Add("Set AI for {0} = {1}", player->participant->id, player->participant->isBot);
}

// --- the server ---

void TurnAway(int connectionId, std::string_view reason) {
  NetworkLog::Add("Connection {0} is turned away: {1}", connectionId, reason);
  UNetwork::Instance().Disconnect(connectionId);
}

// A stranger must not keep one of the few connections. Half of the time-out is enough for two lost messages.
Routine ExpectReservation(Ref<NetworkConnection> connection) {
  co_await RealSeconds(UNetwork::Instance().connectionConfig.disconnectTimeout / 2);
  // The connection may have ended during the wait, so it is tested again before it is turned away.
  if (connection && !Session().acceptedRemoteIds.contains(connection->connectionId))
    TurnAway(connection->connectionId, "it has presented no reservation");
}

void Server_OnRequestVersion(const schema::UPacketServerVersion&, int connectionId) {
  UNetworkPacket::CallThrift(schema::UPacketServerVersion{.version = std::string(server::raceServerVersion)})
      .SendToClient(connectionId);
}

void Server_OnAcceptConnection(const schema::UPacketAcceptConnection& request, int connectionId) {
  NetworkLog::Add("Try accept connection connId: {0}", connectionId);
  State& session = Session();
  // A repeated request changes nothing and gets no second answer.
  if (session.acceptedRemoteIds.contains(connectionId)) return;
  std::string remoteId;
  // Without reservations anybody is let in, and the remote id stays empty. SlotOf then goes by the
  // connection's number.
  if (!session.reservations.empty()) {
    const auto reservation = session.reservations.find(request.gameLiftId);
    if (reservation == session.reservations.end())
      return TurnAway(connectionId, "its reservation is unknown");
    remoteId = reservation->second;
    // The player is back before the old connection has timed out.
    for (const auto& [older, id] : session.acceptedRemoteIds)
      if (id == remoteId) TurnAway(older, "its player has connected again");
  }
  // The entry marks the connection as accepted: ExpectReservation, Server_OnLoadingComplete and
  // SlotOf all look for it.
  session.acceptedRemoteIds[connectionId] = remoteId;
  UNetwork::Instance().Trust(connectionId);
  // The race goes out before the acceptance, because the client asks for the teams as soon as it
  // is accepted.
  UNetworkPlayers::SendStartRaceParam(connectionId);
  ResetCarProtocols();
  UNetworkPacket::CallThrift<schema::UPacketAcceptConnection>().SendToClient(connectionId);
}

void Authentication(int connectionId) {
  std::map<int, int>& keys = Session().secretKeys;
  // The map is keyed by secret, so the connection has to be searched among the values. A
  // connection gets one key, and a second call for it only writes to the log.
  if (std::ranges::count(keys | std::views::values, connectionId) > 0)
    return NetworkLog::Add("Duplicate auth, connId: {0}!", connectionId);
  int key;
  // Draws again while the key is taken, since emplace refuses a key that exists. Two connections
  // therefore can't hold the same one.
  do key = UNetworkPlayers::GenericSecretKey();
  while (!keys.emplace(key, connectionId).second);
  UNetworkPacket::CallThrift(schema::UPacketRequestAuth{.key = key, .serverId = connectionId})
      .SendToClient(connectionId);
  NetworkLog::Add("Send request auth, connId: {0}", connectionId);
}

void Server_OnLoadingComplete(const schema::UPacketLoadingComplete&, int connectionId) {
  if (!Session().acceptedRemoteIds.contains(connectionId))
    return TurnAway(connectionId, "it was not accepted");
  // The connection is queued even if its key goes out at once. Server_OnResponseAuth reads from
  // this list that loading is complete.
  if (!UNetworkPlayers::GetPlayerByConnectionId(connectionId))
    AddOnce(Session().playersWaiting, connectionId);
  // While the server loads or has no players yet, there is no slot to bind to. The connection
  // stays in the list until SendDelayAuth.
  if (UNetwork::IsLoading() || Session().players.empty())
    return NetworkLog::Add("Delay auth for connection '{0}'", connectionId);
  Authentication(connectionId);
}

void Server_OnResponseAuth(const schema::UPacketResponseAuth& response, int connectionId) {
  State& session = Session();
  const auto key = session.secretKeys.find(response.key);
  const int keyOwner = key == session.secretKeys.end() ? 0 : key->second;
  if (keyOwner != connectionId)
    return TurnAway(connectionId, Format("auth failed, the key is that of connection {0}, remote id: {1}",
                                         keyOwner, response.remoteId));
  if (UNetworkPlayers::GetPlayerByConnectionId(connectionId))
    return NetworkLog::Add("Duplicate auth, connId: {0}!", connectionId);
  // A second record with this id is only logged. Whether the client may have the slot is decided
  // by SlotOf.
  if (UNetworkPlayers::GetPlayerByRemoteId(response.remoteId))
    NetworkLog::Add("Add duplicate remote id player {0}!", response.remoteId);
  const auto slot = SlotOf(connectionId, response.remoteId);
  const auto league = At(*RemotePrefabsManager::Prefabs().leagues, response.leagueIndex);
  if (!slot || !league) return TurnAway(connectionId, "it names another player or an unknown league");
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByParticipantId(slot->participant->id);
  if (!player)
    return NetworkLog::Add("Can't find participant {0} for auth! Connection {1}, remote id: {2}",
                           slot->participant->id, connectionId, response.remoteId);

  // The player's record is touched only from here on, after the key, the slot and the league have
  // passed, so a refused client leaves the bot in its place.
  HandCarToHuman(*player->participant);
  player->participant->league = league;
  // The reserved id wins over the one the client gave, which counts only where the slot has none.
  player->remoteId = slot->remoteId.empty() ? *response.remoteId : slot->remoteId;
  player->connectionId = connectionId;
  player->connection = UNetwork::GetConnectionById(connectionId);
  player->timeJoined = static_cast<int64_t>(UNetwork::NetworkTime().TimeLocal());
  player->secretKey = response.key;
  // On a host this connection belongs to the player at this very machine, whose context must now
  // be the participant in the slot.
  if (UNetwork::Instance().IsLocalConnection(connectionId)) PlayerContext::SetPlayer(player->participant);
  NetworkLog::Add("Auth success, connId: {0}, server id: {1}, remote id: {2}", connectionId, player->serverId,
                  player->remoteId);
  UNetworkPacket::CallThrift(schema::UPacketAuthSuccess{.serverId = player->serverId})
      .SendToClient(connectionId);
  // If the connection is in the list, its client has loaded, and everything can be sent now. If
  // not, OnPlayerReady does it later.
  if (std::erase(session.playersWaiting, connectionId) > 0) UNetworkPlayers::ServerInitializePlayers(*player);
  // Only the first client to get this far resets the start timer. Later ones find the flag set and
  // leave the timer alone.
  if (!std::exchange(session.isFirstClientConnected, true)) RaceEndController::Instance()->ResetStartTimer();
}

// Describes the slot of src to the client of dst, and does nothing while dst isn't ready. The
// order matters: a client ignores the AI packet for a player it doesn't know, so the slot has to
// be added first.
void InitializePlayer(const UPlayer& src, const UPlayer& dst) {
  if (!dst.IsConnectionReady() || !src.participant) return;
  const Participant& racer = *src.participant;
  UNetworkPacket::CallThrift(schema::UPacketAddPlayer{.serverId = src.serverId,
                                                      .name = racer.name,
                                                      .team = static_cast<int8_t>(racer.team),
                                                      .isNotPlayable = racer.isNotPlayable})
      .SendToClient(dst.connectionId);
  // This one goes to all clients, not just to dst. Thus those already in the race learn that a
  // human has taken over a bot's car.
  UNetworkPacket::CallThrift(schema::UPacketAIPlayer{.serverId = src.serverId, .enabled = racer.isBot})
      .SendToAllClients();
  SendServerCarSync(src, dst);
}

}  // namespace

void ListenToHandshake(Side side) {
  if (side == Side::Server) {
    Listen(side, Server_OnRequestVersion);
    Listen(side, Server_OnAcceptConnection);
    Listen(side, Server_OnLoadingComplete);
    return Listen(side, Server_OnResponseAuth);
  }
  Listen(side, Client_OnServerVersionResponse);
  Listen(side, Client_OnAcceptConnection);
  Listen(side, Client_OnRequestAuth);
  Listen(side, Client_OnAuthSuccess);
  // A host handles the server's side in the same process and already has these players, so the
  // three changes to the records are for clients that aren't servers.
  ListenAsPureClient(Client_OnAddPlayer);
  ListenAsPureClient(Client_OnDelPlayer);
  ListenAsPureClient(Client_OnAIPlayer);
}

void OnConnect(int connectionId, bool isServer) {
  if (isServer) {
    // The server sends nothing by itself here. It starts the clock for the reservation and waits
    // for the client, which opens the exchange with its request for the version.
    UNetwork::Instance().StartRoutine(ExpectReservation(UNetwork::GetConnectionById(connectionId)));
    return;
  }
  UNetworkPacket::CallThrift<schema::UPacketServerVersion>().SendAsClient();
  NetworkLog::Add("Send request server version!");
}

void OnPlayerReady(int connectionId) {
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByConnectionId(connectionId);
  // A connection that is still in the list is left to Server_OnResponseAuth, so it isn't sent all
  // the slots twice.
  if (player && !Contains(Session().playersWaiting, connectionId))
    UNetworkPlayers::ServerInitializePlayers(*player);
}

// A client that has found its race without a ticket knows no id of its own.
TeamCompetitionManager::TeamPlayerPtr SlotOf(int connectionId, std::string_view remoteId) {
  const auto accepted = Session().acceptedRemoteIds.find(connectionId);
  if (accepted == Session().acceptedRemoteIds.end()) return nullptr;
  // Without reservations the connection's number picks the slot, and the remote id isn't looked
  // at. With 8 players, connection 8 can have a slot and connection 9 gets none.
  if (Session().reservations.empty())
    return connectionId <= LineUp().playersCount ? LineUp().GetTeamPlayerByConnectionId(connectionId)
                                                 : nullptr;
  // An empty id passes, but another player's doesn't. The slot is then found by the id from the
  // reservation, not by the one given.
  const bool isOwnId = remoteId.empty() || remoteId == accepted->second;
  return isOwnId ? LineUp().GetTeamPlayerByRemoteId(accepted->second) : nullptr;
}

}  // namespace players

// Replaces the whole map from session ids to player ids. An empty map lets every connection in.
void UNetworkPlayers::SetReservations(Reservations reservations) {
  players::Session().reservations = std::move(reservations);
}

void UNetworkPlayers::SendDelayAuth() {
  // Goes through a copy, so the list itself may change while the keys are sent. Authentication
  // takes nothing out of it: that happens when the client's answer is accepted.
  const std::vector<int> waiting = players::Session().playersWaiting;
  for (const int connectionId : waiting | std::views::reverse) players::Authentication(connectionId);
}

// Here src is the player who has just become ready, or a participant who can't be played. The
// former is told about itself and then about the others, while the latter is announced to the
// others.
void UNetworkPlayers::ServerInitializePlayers(const UPlayer& src) {
  if (!UNetwork::IsServer()) return;
  const bool isReady = src.IsConnectionReady(), isPlayable = !src.participant->isNotPlayable;
  if (isPlayable) {
    // Its own slot comes first, so that the client knows it before the race parameters, the car
    // and the stats that refer to it.
    players::InitializePlayer(src, src);
    SendRaceParam(&src);
    SendSyncPlayerCar(src);
    UpdateStats(src, &src);
  }
  for (const UPlayerPtr& other : Players()) {
    if (other.get() == &src) continue;
    if (isReady) {
      players::InitializePlayer(*other, src);
      UpdateStats(*other, &src);
    }
    // The others aren't sent a playable src again. They were given its slot when they joined, and
    // the AI packet above tells them who drives it now.
    if (!isPlayable) players::InitializePlayer(src, *other);
  }
  // Comes last, when the client has been told about all the players whom the race so far may
  // concern.
  if (isReady) players::SendRaceSoFar(src);
}

}  // namespace zr
