/*
 * Keeps the records of the network players in the shared State and changes them as the network's
 * events arrive. Starting a role clears what the role before it left and then registers its
 * listeners. New records are built by NewPlayer, and those for the list pass through InitPlayer,
 * which also tells the race and the clients. When the server loses a connection, the record stays:
 * its participant becomes a bot, and the start is checked again in case only that player was
 * missing.
 */
#include "race/net/session/u_network_players.h"

#include <algorithm>
#include <random>
#include <ranges>

#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/session/players_state.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"

// The records of UNetworkPlayers, from the start of a role to its stop.
namespace zr {
namespace players {
namespace {

// The member may be a field or a function, as it serves as the projection of the search. The first
// match wins, so for a value that several records share, such as neverConnected, the earliest
// record is returned.
template <class Value, class Member>
UPlayerPtr FindPlayer(const Value& value, Member member) {
  const auto found = std::ranges::find(Session().players, value, member);
  return found == Session().players.end() ? nullptr : *found;
}

// Makes a record with a secret key of its own but doesn't list it; InitPlayer does that.
UPlayerPtr NewPlayer(int serverId, int connectionId, std::string remoteId, ParticipantPtr participant) {
  return std::make_shared<UPlayer>(
      UPlayer{.remoteId = std::move(remoteId),
              .serverId = serverId,
              .connectionId = connectionId,
              .secretKey = UNetworkPlayers::GenericSecretKey(),
              .timeJoined = static_cast<int64_t>(UNetwork::NetworkTime().TimeLocal()),
              .participant = std::move(participant),
              .connection = UNetwork::GetConnectionById(connectionId)});
}

void InitPlayer(const UPlayerPtr& player) {
  // Listed before the race and the clients are told, so lookups made during those calls already
  // find the record.
  Session().players.push_back(player);
  // The device's own player and participants that can't be played aren't opponents. Without a race
  // there is nothing to add to, and the record is still listed and sent.
  if (!PlayerContext::IsPlayer(*player->participant) && !player->participant->isNotPlayable &&
      Race::Instance())
    Race::Instance()->AddOpponent(player->participant);
  UNetworkPlayers::ServerInitializePlayers(*player);
}

void ListenAs(Side side) {
  ListenToHandshake(side);
  ListenToTeams(side);
  ListenToStart(side);
  ListenToReports(side);
}

// A host's records are its server's.
void OnStopClient() {
  State& session = Session();
  // These flags belong to the client role alone, so they are cleared on a host too, before the
  // return that spares what its server uses.
  session.isAuth = session.isAccepted = session.isAwaitingClock = session.isReadyReportDue = false;
  if (UNetwork::IsServer()) return;
  session.secretKeys.clear();
  session.players.clear();
  session.isCanSkipStartTimer = false;
}

void OnStartClient() {
  OnStopClient();
  // OnStopClient leaves localPlayer in place, so it is here that a new session gets a new record
  // with a new key.
  UNetworkPlayers::AddLocalPlayer();
  ListenAs(Side::Client);
}

void OnStopServer() { Session() = {}; }

void OnStartServer() {
  // Replaces the whole State, localPlayer included. On a host the server therefore has to start
  // before the client, or the client's record would be lost.
  OnStopServer();
  ListenAs(Side::Server);
}

void StartEarlyIfReady() {
  // Only the server decides on the start, and once the race is running there is no countdown left
  // to shorten.
  if (UNetwork::IsServer() && !RaceEndController::IsGameStarted()) UNetworkPlayers::CheckFastStart();
}

// Serves a human whose connection is not tied to his record, so the record is found through his
// row in the line-up. Marking it disconnected lets CheckFastStart pass over him. Without a row or
// a record nothing changes.
void StopWaitingFor(std::string_view remoteId) {
  const auto row = LineUp().GetTeamPlayerByRemoteId(remoteId);
  const UPlayerPtr slot = row ? UNetworkPlayers::GetPlayerByServerId(row->serverId) : nullptr;
  if (!slot) return;
  slot->connectionId = UNetworkPlayers::disconnected;
  StartEarlyIfReady();
}

// A client needs no care here: it stops whenever it loses its server.
void OnDisconnect(int connectionId, bool isServer) {
  if (isServer) UNetworkPlayers::RemovePlayer(connectionId);
}

}  // namespace
}  // namespace players

using players::Session;

// --- one record ---

bool UNetworkPlayers::UPlayer::IsConnectionReady() const { return connection && connection->isReady; }

std::shared_ptr<OwnedCar> UNetworkPlayers::UPlayer::GetCar(std::string_view carId) const {
  // Searched from the back, so of two cars with the same id the one added later is returned.
  for (const auto& car : cars | std::views::reverse)
    if (car->id == carId) return car;
  return nullptr;
}

// Gives up the participant and the car's synchronisation but keeps ids, key and connection. A
// second call does no harm, as the participant is null by then.
void UNetworkPlayers::UPlayer::Clear() {
  if (participant) participant->Destroy();
  participant = nullptr;
  carSync = {};
}

// --- the list ---

void UNetworkPlayers::Subscribe(const Living& manager) {
  UNetwork::onConnectToServer.Add(&manager, players::OnConnect);
  UNetwork::onDisconnectFromServer.Add(&manager, players::OnDisconnect);
  UNetwork::onStartClient.Add(&manager, players::OnStartClient);
  UNetwork::onStartServer.Add(&manager, players::OnStartServer);
  UNetwork::onStopServer.Add(&manager, players::OnStopServer);
  UNetwork::onStopClient.Add(&manager, players::OnStopClient);
  UNetwork::onSceneLoaded.Add(&manager, players::OnSceneLoaded);
  UNetwork::onReady.Add(&manager, players::OnPlayerReady);
  // Completes the wait that OnSceneLoaded begins on a pure client.
  UNetwork::NetworkTime().onFirstSync.Add(&manager, players::OnSyncTimeCompleted);
}

void UNetworkPlayers::Clear() {
  // Goes through a copy, so the loop holds even if destroying a participant changes the list.
  for (const UPlayerPtr& player : std::vector(Players())) player->Clear();
  // AddLocalPlayer doesn't list its record, so the loop above may have missed it.
  if (const UPlayerPtr local = std::exchange(Session().localPlayer, nullptr)) local->Clear();
  Session().players.clear();
}

bool UNetworkPlayers::IsAccepted() { return Session().isAccepted; }
bool UNetworkPlayers::IsAuth() { return Session().isAuth; }
bool UNetworkPlayers::IsFirstClientConnected() { return Session().isFirstClientConnected; }
bool UNetworkPlayers::IsCanSkipStartTimer() { return Session().isCanSkipStartTimer; }

const std::vector<players::UPlayerPtr>& UNetworkPlayers::Players() { return Session().players; }

players::UPlayerPtr UNetworkPlayers::GetPlayerByServerId(int serverId) {
  return players::FindPlayer(serverId, &UPlayer::serverId);
}

players::UPlayerPtr UNetworkPlayers::GetPlayerByConnectionId(int connectionId) {
  return players::FindPlayer(connectionId, &UPlayer::connectionId);
}

players::UPlayerPtr UNetworkPlayers::GetPlayerByKey(int secretKey) {
  return players::FindPlayer(secretKey, &UPlayer::secretKey);
}

players::UPlayerPtr UNetworkPlayers::GetPlayerByRemoteId(std::string_view remoteId) {
  return players::FindPlayer(remoteId, &UPlayer::remoteId);
}

players::UPlayerPtr UNetworkPlayers::GetPlayerByParticipantId(std::string_view participantId) {
  // Searches for the first record on which this test gives true. Records without a participant
  // give false and are passed over.
  return players::FindPlayer(true, [&](const UPlayerPtr& player) {
    return player->participant && player->participant->id == participantId;
  });
}

// Counts only playable participants: in a list of A, one that can't be played, and B, the index of
// B is 1. If the participant isn't found, the result is the number of playable ones, one past the
// last valid index.
int UNetworkPlayers::GetIndexPlayerByParticipant(const Participant& participant) {
  int index = 0;
  for (const UPlayerPtr& player : Players()) {
    if (!player->participant || player->participant->isNotPlayable) continue;
    if (player->participant.get() == &participant) break;
    ++index;
  }
  return index;
}

// --- making records ---

int UNetworkPlayers::GenericSecretKey() { return static_cast<int>(std::random_device()()); }

const players::UPlayerPtr& UNetworkPlayers::LocalPlayer() { return Session().localPlayer; }

void UNetworkPlayers::SetLocalPlayer(UPlayerPtr player) {
  // A new record comes with a random key of its own. It takes over the old one because SendEmotion
  // identifies this client by it.
  if (player && LocalPlayer()) player->secretKey = LocalPlayer()->secretKey;
  Session().localPlayer = std::move(player);
}

players::UPlayerPtr UNetworkPlayers::AddLocalPlayer() {
  // The record is kept apart from the list, so the lookups by id or participant don't find it.
  return Session().localPlayer =
             players::NewPlayer(0, neverConnected, PlayerContext::PlayerId(), PlayerContext::SharedPlayer());
}

players::UPlayerPtr UNetworkPlayers::AddPlayer(int serverId, int connectionId, std::string remoteId,
                                               ParticipantPtr participant) {
  // A known server id gives back the existing record unchanged, and the other arguments are
  // dropped. Callers that need their own participant in it have to compare, as AddClientPlayer
  // does.
  if (const UPlayerPtr known = GetPlayerByServerId(serverId)) {
    NetworkLog::Add("Player id '{0}' already added!", serverId);
    return known;
  }
  const UPlayerPtr player = players::NewPlayer(serverId, connectionId, std::move(remoteId), participant);
  players::InitPlayer(player);
  NetworkLog::Add(
      "Add player id: '{0}', connection '{1}', remote id '{2}', name: {3}, connection: {4}, team: {5}.",
      serverId, connectionId, player->remoteId, participant->name,
      player->connection ? player->connection->address : "", participant->team);
  return player;
}

players::UPlayerPtr UNetworkPlayers::AddOpponent(Participant& participant) {
  if (const UPlayerPtr known = GetPlayerByParticipantId(participant.id)) {
    NetworkLog::Add("Player opponent id '{0}' already added!", participant.id);
    return known;
  }
  // The participant must already be owned by a shared_ptr, or shared_from_this throws. Its id
  // serves as the remote id too.
  const UPlayerPtr player =
      players::NewPlayer(players::LineUp().GetServerIdForPlayer(participant), neverConnected, participant.id,
                         participant.shared_from_this());
  players::InitPlayer(player);
  NetworkLog::Add("Add opponent player Id '{0}', remote id '{1}', name: {2}.", player->serverId,
                  player->remoteId, participant.name);
  return player;
}

players::UPlayerPtr UNetworkPlayers::AddClientPlayer(int serverId, std::string remoteId, std::string name,
                                                     int team, bool isNotPlayable) {
  const std::string id = std::to_string(serverId);
  ParticipantPtr participant;
  if (team == 0 || isNotPlayable) {
    participant = std::make_shared<NotPlayableParticipant>();
  } else if (const auto row = players::LineUp().GetTeamPlayerById(id)) {
    // Shares the participant of the line-up, so that the row and the record refer to one object.
    participant = row->participant;
  } else {
    NetworkLog::Add("Can't find participant server id: {0}", serverId);
    participant = std::make_shared<PlayerParticipant>(id, std::move(name), team, -1, "", 1);
  }
  const UPlayerPtr player = AddPlayer(serverId, neverConnected, std::move(remoteId), participant);
  // An older record may hold another participant, and a place other than 0 means that this one has
  // finished. In both cases its race status must stay as it is; otherwise it is set up for racing
  // below.
  if (player->participant != participant || participant->positionOnFinish != 0) return player;
  participant->isRaceEnded = false;
  participant->SetNewStatus();
  return player;
}

void UNetworkPlayers::RemovePlayer(int connectionId) {
  std::erase(Session().playersWaiting, connectionId);
  // Takes the entry out but keeps the remote id, which is needed below if the connection has no
  // record. It also has to be gone before the start is checked, or the player would count as still
  // here.
  const auto accepted = Session().acceptedRemoteIds.extract(connectionId);
  // Also the key of one that never authenticated: the next connection may get the same id.
  std::erase_if(Session().secretKeys, [&](const auto& key) { return key.second == connectionId; });
  const UPlayerPtr player = GetPlayerByConnectionId(connectionId);
  if (!player) {
    NetworkLog::Add("Remove player faild for connection '{0}'!", connectionId);
    if (accepted) players::StopWaitingFor(accepted.mapped());  // he was still loading
    return;
  }
  if (player->participant) {
    // The participant and its car stay in the race as a bot, and a boost that was running is
    // stopped.
    player->participant->isBot = true;
    if (const Ref<CarController> car = player->participant->currentCarController)
      car->NetworkProcessor().Boost_Stop();
  }
  player->connection = {};
  // CheckFastStart recognises a human who has left by this value, so it must be set before the
  // check at the end.
  player->connectionId = disconnected;
  player->isReadyToStart = false;
  NetworkLog::Add("Disconnect player, connection '{0}' id: {1}!", connectionId, player->serverId);
  // The record keeps its server id, so the clients can find the racer that is now a bot.
  UNetworkPacket::CallThrift(schema::UPacketAIPlayer{.serverId = player->serverId, .enabled = 1})
      .SendToAllClients();
  players::StartEarlyIfReady();
}

void UNetworkPlayers::OnLostGame(std::string_view remoteId) {
  NetworkLog::Add("The game server has lost the game of {0}", remoteId);
  // While he has an accepted connection, only its loading timeout is ended and his record isn't
  // touched here. Without one his record is marked directly.
  for (const auto& [connectionId, id] : Session().acceptedRemoteIds)
    if (id == remoteId) return UNetwork::Instance().EndLoadingTimeout(connectionId);
  players::StopWaitingFor(remoteId);
}

}  // namespace zr
