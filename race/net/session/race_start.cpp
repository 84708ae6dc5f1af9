/*
 * Takes the clients from a loaded scene to the start of the race. A pure client synchronises its
 * clock after loading and only then reports that it is done, while a host reports at once. The
 * server's parameters name the race and its start tick, from which the client sets its countdown.
 * Each client later reports that it is ready, and CheckFastStart then decides whether the
 * countdown is cut short or may be skipped by the player. The flag isCanSkipStartTimer holds that
 * permission on both sides.
 */
#include <algorithm>
#include <ranges>

#include "race/net/blocks/state_check.h"
#include "race/net/packets/start_packets.h"
#include "race/net/session/players_state.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/types/packets.h"

// Which race is run, and when it starts. The countdown is long until every human is ready. A human who is alone may
// then skip it; with several the server shortens it by itself.
namespace zr {
namespace players {
namespace {

void CompleteLoading() {
  // A pure client that already has its race on doesn't report again. On a host the race may be on
  // through the server, and its client still has to report.
  if (Race::IsOn() && !UNetwork::IsServer()) return;
  UNetworkPacket::CallThrift<schema::UPacketLoadingComplete>().SendAsClient();
  NetworkLog::Add("Completed loading");
  if (UNetwork::IsPureClient()) Race::Instance()->On();
}

void Client_OnSetRaceParam(const schema::UPacketSetRaceParam& param) {
  // Checked before anything is changed, so a packet with an unusable tick leaves clock, countdown
  // and target race as they were.
  if (!IsUsableTick(param.startRaceTick)) return;
  UNetworkTime& clock = UNetwork::NetworkTime();
  // The start tick is set before the countdown is read. The packet's raceTimeLeft isn't used on
  // this side.
  clock.SetStartGameTick(param.startRaceTick);
  const float elapsed = -RaceEndController::CountdownTime();  // the packet's own time has aged on its way
  if (const Ref<RaceEndController> flow = RaceEndController::Instance())
    flow->RaceTimeMutator().SetTimeLeft(elapsed);
  if (const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName(param.codeRaceName))
    RaceEndController::SetTargetEvent(race);
  else
    return UNetwork::Instance().StopClient();  // this version of the game doesn't have the race
  NetworkLog::Add("Set race params, name '{0}', time: '{1}', start tick: {2}", param.codeRaceName, elapsed,
                  param.startRaceTick);
}

void Server_OnClientReadyToStart(UPacketClientReadyToStart& packet) {
  // The record is found by connection, and the server id in the packet must agree with it, so a
  // client can report only itself as ready.
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByConnectionId(packet.ConnectionId());
  if (player && player->serverId == packet.serverId) {
    player->isReadyToStart = true;
    UNetwork::Instance().EndLoadingTimeout(player->connectionId);
  } else {
    NetworkLog::Add("Player with serverId {0} NOT found", packet.serverId);
  }
  if (player) UNetworkPlayers::CheckFastStart();
}

void SkipCountdown() {
  if (const Ref<RaceEndController> flow = RaceEndController::Instance()) flow->SkipStartTimer();
}

// The race may be gone when the wait is over. SkipCountdown therefore looks for the flow only
// then, and does nothing without it.
Routine SkipStartTimer(float delaySeconds) {
  co_await Seconds(delaySeconds);
  SkipCountdown();
}

void Server_OnSkipStartTimer(UPacketSkipStartTimer& packet) {
  // The permission is the server's own flag, not the sender's word. A request that comes before it
  // is given, or from a connection without a record, is ignored.
  if (Session().isCanSkipStartTimer && UNetworkPlayers::GetPlayerByConnectionId(packet.ConnectionId()))
    SkipCountdown();
}

// The same packet type has two meanings: sent to a client it gives permission, and sent to the
// server it is the player's request to skip.
void Client_OnSkipStartTimer(UPacketSkipStartTimer&) { Session().isCanSkipStartTimer = true; }

}  // namespace

void ListenToStart(Side side) {
  if (side == Side::Server) {
    UNetworkPacket::AddListen<UPacketClientReadyToStart>(side, &Session(), Server_OnClientReadyToStart);
    UNetworkPacket::AddListen<UPacketSkipStartTimer>(side, &Session(), Server_OnSkipStartTimer);
  } else {
    UNetworkPacket::AddListen<UPacketSkipStartTimer>(side, &Session(), Client_OnSkipStartTimer);
    ListenAsPureClient(Client_OnSetRaceParam);
  }
}

// A host's own client has the server's clock already.
void OnSceneLoaded() {
  if (!UNetwork::IsClient()) return;
  if (UNetwork::IsServer()) return CompleteLoading();
  if (UNetwork::NetworkTime().IsSync()) return;
  // Set before the synchronisation starts, so that its completion finds the flag however soon it
  // comes.
  Session().isAwaitingClock = true;
  UNetwork::NetworkTime().StartSyncTime();
}

void OnSyncTimeCompleted() {
  // The flag is cleared as it is read, so one loaded scene gives one report, and a synchronisation
  // that no scene waits for gives none.
  if (std::exchange(Session().isAwaitingClock, false)) CompleteLoading();
}

}  // namespace players

void UNetworkPlayers::SendStartRaceParam(int connectionId) {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race) return;
  const UNetworkTime& clock = UNetwork::NetworkTime();
  // These are the server's own times, without the offsets that SendRaceParam applies, and no
  // scores follow.
  UNetworkPacket::CallThrift(schema::UPacketSetRaceParam{.raceTimeLeft = clock.TimePhysic(),
                                                         .codeRaceName = race->codeName,
                                                         .startRaceTick = clock.StartGameTick()})
      .SendToClient(connectionId);
}

// Clients run ahead of the server's cars, so their race begins earlier by that much.
void UNetworkPlayers::SendRaceParam(const UPlayer* player) {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race) return;
  const UNetworkTime& clock = UNetwork::NetworkTime();
  // With a start tick of 600 and an offset of 12 the clients are told 588.
  auto& packet = UNetworkPacket::CallThrift(schema::UPacketSetRaceParam{
      .raceTimeLeft = RaceEndController::RaceTime() + UNetwork::serverTimeInPast + clock.TimePhysic(),
      .codeRaceName = race->codeName,
      .startRaceTick = clock.StartGameTick() - UNetwork::ServerTickOffset()});
  if (player) {
    packet.data.serverId = player->serverId;
    packet.SendToClient(player->connectionId);
  } else {
    packet.SendToAllClients();
  }
  UpdateScore(player ? player->connectionId : 0);
}

void UNetworkPlayers::Client_SendReadyToStart() {
  if (!UNetwork::IsClient()) return;
  const UPlayerPtr player = GetPlayerByParticipantId(PlayerContext::PlayerId());
  // Each call sets the flag anew: it stays due while the record is missing, and the first call
  // that finds the record clears it.
  players::Session().isReadyReportDue =
      !player;  // the server has yet to tell of it, which takes longer on a slow link
  if (!player) return NetworkLog::Add("Network player for our player not found!");
  auto& packet = UNetworkPacket::Call<UPacketClientReadyToStart>();
  packet.serverId = player->serverId;
  packet.SendAsClient();
  // Marked here as well as on the server, because RaceNetworkLink::IsReadyToStart asks this
  // client's record.
  player->isReadyToStart = true;
}

// Goes through the line-up and returns at the first human who isn't ready, so the code after the
// loop runs only when nobody is left to wait for. It has to be called again after each change that
// could complete the group: a ready report or a human who drops out.
void UNetworkPlayers::CheckFastStart() {
  constexpr float skipDelay = 2;  // seconds
  const auto accepted = players::Session().acceptedRemoteIds | std::views::values;
  int humans = 0;
  for (const auto& row : players::LineUp().Players()) {
    // A row without a remote id has no human behind it and never holds up the start.
    if (row->remoteId.empty()) continue;
    const UPlayerPtr player = GetPlayerByServerId(row->serverId);
    const bool isHere = std::ranges::count(accepted, row->remoteId) > 0;  // maybe again, and still loading
    // Passes over a human who has left and has no accepted connection. Otherwise one lost player
    // would keep the long countdown for everyone. One who was accepted again is waited for like
    // the rest.
    if (!isHere && player && player->connectionId == disconnected) continue;
    if (!player || !player->IsConnectionReady() || !player->isReadyToStart || player->timeJoined <= 0) return;
    ++humans;
  }
  // With three human rows, one of them gone and two ready, humans is 2 and the countdown ends
  // after skipDelay. With 1 or 0 only the permission is given.
  if (humans >= 2)
    UNetwork::Instance().StartRoutine(players::SkipStartTimer(skipDelay));
  else if (!IsCanSkipStartTimer() ||
           !UNetwork::IsClient())  // on a host a second call would be its player's tap
    SendSkipStartTimer();
}

void UNetworkPlayers::SendSkipStartTimer() {
  if (!UNetwork::IsServer() && !UNetwork::IsClient()) return players::SkipCountdown();
  // On a host both roles apply, so the order of the branches matters. Its first call finds no
  // permission and gives it in the server branch; the next one finds it here and skips.
  if (UNetwork::IsClient() && IsCanSkipStartTimer()) {
    players::SkipCountdown();
    UNetworkPacket::Call<UPacketSkipStartTimer>().SendAsClient();
  } else if (UNetwork::IsServer()) {
    players::Session().isCanSkipStartTimer = true;
    UNetworkPacket::Call<UPacketSkipStartTimer>().SendToAllClients();
  }
}

}  // namespace zr
