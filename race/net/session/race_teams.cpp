/*
 * Brings the line-up from the server to a client before the race scene is loaded. An accepted
 * client asks with its remote id, and the server answers only a connection that has a slot, with
 * all rows and a note of which player and team are the asker's. The client then replaces its
 * line-up, makes its own row the current player and starts to load the scene. A car that can't be
 * created ends the connection instead.
 */
#include "race/net/session/players_state.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"
#include "server/rules/car_upgrades.h"

// The line-up, which a client asks for before it loads the race scene.
namespace zr {
namespace players {
namespace {

// Eight racers with names and icons of this many bytes still fit into one record.
std::string ShortEnoughForTeams(std::string text) {
  // The limit counts bytes. The byte at this index is the first to be cut off; if it continues a
  // UTF-8 character, the cut moves back to where that character begins. For a character in the
  // bytes 63 to 65 the length goes from 64 to 63, and the whole character is dropped.
  size_t length = 64;
  if (text.size() <= length) return text;
  while (length > 0 && (text[length] & 0xC0) == 0x80) --length;  // not within a character
  return text.substr(0, length);
}

std::shared_ptr<schema::UPacketTeamPlayer> DescribeTeamPlayer(const TeamCompetitionManager::TeamPlayer& row) {
  // Id is the server id as text. The client takes it as the participant's id, and AddClientPlayer
  // later finds the row by that same text. The row must have a participant and a car.
  schema::UPacketTeamPlayer player{.Id = std::to_string(row.serverId),
                                   .serverId = row.serverId,
                                   .name = ShortEnoughForTeams(row.participant->name),
                                   .carBaseId = static_cast<int>(row.car->BaseId()),
                                   .level = row.car->Level(),
                                   .cups = row.cups,
                                   .iconId = ShortEnoughForTeams(row.participant->avatarIconId),
                                   .bonusesRankGain = row.bonusesRankGain,
                                   .numStars = row.car->Stars()};
  // The counts are sent without names, so their meaning lies in the order of upgradeParameters,
  // which both sides must share.
  for (const schema::UpgradeParameter parameter : upgradeParameters)
    player.upgrades.Edit().push_back(row.car->GetCountUpgradeParameter(parameter));
  return std::make_shared<schema::UPacketTeamPlayer>(std::move(player));
}

void Server_OnGetTeams(const schema::UPacketGetTeams& request, int connectionId) {
  UNetworkPlayers::SendTeams(connectionId, request.remoteId);
}

// On every client the player's own team is team 1.
void AddReceivedTeamPlayer(const schema::UPacketTeams& teams, int key,
                           const schema::UPacketTeamPlayer& player) {
  // If ourTeam is 2, the rows under key 2 become team 1 here and those under key 1 become team 2.
  // The participant also receives the unchanged key.
  const int team = !RaceEndController::IsTeamRace() ? TeamCompetitionManager::defaultTeamSingle
                   : key == teams.ourTeam           ? 1
                                                    : 2;
  const auto car = OwnedCar::CreateClientCar(static_cast<schema::CarBaseId>(*player.carBaseId), player.level,
                                             player.numStars);
  // Thrown before a participant or a row is made for this player; Client_OnTeams catches it and
  // stops the client.
  if (!car) throw std::invalid_argument("the catalogue has no such car");
  const auto participant =
      std::make_shared<PlayerParticipant>(player.Id, player.name, team, key, player.iconId, 1);
  // SendTeams writes ourPlayer as the server id in text, the same form as Id.
  const bool isOurs = player.Id == teams.ourPlayer;
  if (isOurs) PlayerContext::SetPlayer(participant);
  LineUp().AddClientTeamPlayer(player.serverId, participant, car, player.cups, player.bonusesRankGain);
  NetworkLog::Add(
      "Add player, team: {0}\t tier: {1}\t level: {2} id: {3}\t name: {4}\t car: {5}\t our: {6}\t cups: {7}\t "
      "bonusRankGain: {8}",
      team, car->data->tier, player.level, player.Id, player.name, car->data->prefab, isOurs, player.cups,
      player.bonusesRankGain);
}

void CheckOutLoadingScene() {
  if (Session().isAccepted && !UNetwork::Instance().networkSceneName.empty()) UNetwork::StartLoadingScene();
}

void Client_OnTeams(const schema::UPacketTeams& teams) {
  if (Session().isAuth) return;  // the race is running with the line-up that it has
  // Emptied first, so that a second answer replaces the line-up instead of doubling it.
  LineUp().ClearTeams();
  try {
    for (const auto& [key, team] : teams.teamPlayers)
      for (const auto& player : team) AddReceivedTeamPlayer(teams, key, *player);
  } catch (const std::invalid_argument&) {
    LogError("Network error: OnClientTeams: can't convert incoming packet to thrift packet!");
    // Part of the line-up may be in place by now. Returning here keeps the scene from loading with
    // it and the listeners of onUpdateTeams from hearing of it.
    return UNetwork::Instance().StopClient();
  }
  CheckOutLoadingScene();
  UNetworkPlayers::onUpdateTeams.SafetyInvoke();
}

}  // namespace

void ListenToTeams(Side side) {
  if (side == Side::Server)
    Listen(side, Server_OnGetTeams);
  else
    ListenAsPureClient(Client_OnTeams);
}

}  // namespace players

void UNetworkPlayers::SendGetTeams() {
  // Without acceptance or a scene name nothing is sent, and the request isn't kept for later.
  if (IsAccepted() && !UNetwork::Instance().networkSceneName.empty())
    UNetworkPacket::CallThrift(schema::UPacketGetTeams{.remoteId = UNetwork::PlayerId()}).SendAsClient();
}

void UNetworkPlayers::SendTeams(int connectionId, std::string_view remoteId) {
  NetworkLog::Add("Send teams for connection connId: {0}", connectionId);
  // Null unless the accepted connection gives the remote id that belongs to it; such a request
  // gets no answer.
  const auto requester = players::SlotOf(connectionId, remoteId);
  if (!requester) return;
  schema::UPacketTeams teams{.ourPlayer = std::to_string(requester->serverId)};
  for (const int8_t key :
       RaceEndController::IsTeamRace() ? std::vector<int8_t>{1, 2} : std::vector<int8_t>{-1}) {
    // The entry is created even if the team has no rows, so in a team race the client gets both
    // keys.
    auto& members = teams.teamPlayers.Edit()[key];
    for (const auto& row : players::LineUp().GetTeam(key)) {
      members.push_back(players::DescribeTeamPlayer(*row));
      // Compares the row objects themselves, so ourTeam is the key under which the asker's own row
      // is listed.
      if (row == requester) teams.ourTeam = key;
    }
  }
  UNetworkPacket::CallThrift(std::move(teams)).SendToClient(connectionId);
}

}  // namespace zr
