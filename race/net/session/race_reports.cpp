/*
 * Carries the events and results of a race between the server and its clients. The sending side
 * builds packets from the scores, the statistics and the participants, and names racers by server
 * id; the client handlers turn the ids back into participants and apply the values.
 * ListenToReports chooses the handlers by side. The order of sending matters at a finish:
 * statistics and scores go out before the finish itself, because the client's result builds on
 * them. SendRaceSoFar repeats gates, scores and finishes for one late client.
 */
#include <algorithm>

#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/session/players_state.h"
#include "race/net/transport/network_log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/car_emotions.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"

// What travels during and after a race, apart from the cars: emotions, gates, scores, statistics and finishes.
namespace zr {
namespace players {
namespace {

// Null for an unknown server id as well as for a record without a participant, so callers need
// only one check.
Ref<Participant> RacerOf(int serverId) {
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByServerId(serverId);
  return player ? player->participant.get() : nullptr;
}

// Clients give out the places in the order in which they hear of the finishes.
std::vector<UPlayerPtr> InOrderOfFinish(std::vector<UPlayerPtr> racers) {
  // In last standing mode the sign turns the order round: places 1, 2 and 3 become the keys -1, -2
  // and -3, and the racer in place 3 comes first. Equal keys, such as the 0 of several racers
  // without a place, keep their given order because the sort is stable. Every record passed in
  // must have a participant.
  const int direction = LastStandingModeManager::IsSelected() ? -1 : 1;
  std::ranges::stable_sort(racers, {}, [direction](const UPlayerPtr& racer) {
    return direction * racer->participant->positionOnFinish;
  });
  return racers;
}

// --- emotions, gates and damage ---

void Server_OnEmotion(const schema::UPacketEmotion& emotion, int connectionId) {
  // The field serverId holds the sender's secret key on the way to the server. The key must belong
  // to the connection that sent it, or the emotion is dropped. What goes out to the clients
  // carries the real server id instead, so the key isn't passed on.
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByKey(emotion.serverId);
  if (player && player->connectionId == connectionId)
    UNetworkPacket::CallThrift(
        schema::UPacketEmotion{.serverId = player->serverId, .emotion = emotion.emotion})
        .SendToAllClients();
}

void Client_OnEmotion(const schema::UPacketEmotion& emotion, int) {
  if (const Ref<Participant> racer = RacerOf(emotion.serverId))
    Upward<CarEmotions>::Get().ShowEmotion(*racer, emotion.emotion, true);
}

void Client_OnCollectGate(const schema::UPacketCollectGate& gate, int) {
  GateScore::CollectGate(gate.gateId, gate.count);
}

void Client_OnDamageCar(const schema::UPacketDamageCar& damage, int) {
  const UPlayerPtr player = UNetworkPlayers::GetPlayerByServerId(damage.serverId);
  // A car without a display on this client is skipped entirely, including the alive flag of its
  // profile.
  if (!player || !player->participant || !Upward<CarEmotions>::Get().HasDisplay(*player->participant)) return;
  // Done before the check for a car, so the profile learns of the state even while no car is
  // spawned.
  if (player->carProfile) player->carProfile->SetAlive(damage.isAlive);
  const Ref<CarController> car = player->participant->currentCarController;
  if (!car) return;
  // A negative id says that no racer dealt the damage, while 0 and above are looked up. An id
  // without a record also ends as null, and the damage is then applied without a dealer.
  const Ref<Participant> dealer = damage.dealerServerId >= 0 ? RacerOf(damage.dealerServerId) : nullptr;
  const Ref<CarController> dealerCar = dealer ? dealer->currentCarController : nullptr;
  car->Destructible()->OnClientDamage(*damage.isAlive, dealerCar ? dealerCar->Get<DamageDealer>() : nullptr,
                                      static_cast<DamageType>(*damage.type));
}

// --- scores and statistics ---

std::optional<schema::UPacketUpdateScore> GenerateUpdateScorePacket() {
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  // An empty result tells the callers to leave the scores out.
  if (!scores) return {};
  schema::UPacketUpdateScore packet{.team1Time = scores->Team1Time(), .team2Time = scores->Team2Time()};
  auto& byServerId = packet.scores.Edit();
  // Entries without a participant or without a network record are left out, as clients know racers
  // only by server id. The map can therefore be empty while the team times are filled in.
  for (const auto& [participant, score] : scores->Standings())
    if (const UPlayerPtr player =
            participant ? UNetworkPlayers::GetPlayerByParticipantId(participant->id) : nullptr)
      byServerId[player->serverId] = score;
  return packet;
}

void Client_OnUpdateScore(const schema::UPacketUpdateScore& packet) {
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance())
    scores->UpdateClientScoresImpl(packet);
}

void Client_OnUpdateStats(const schema::UPacketUpdateStats& packet) {
  const Ref<Participant> racer = RacerOf(packet.serverId);
  if (!racer) return;
  RaceStats::Data& stats = RaceStats::GetStats(racer->id);
  // Values are gathered here and assigned at the very end, so an exception half-way leaves the old
  // statistics as they were. Since the whole object is replaced, a type that the packet doesn't
  // mention falls back to its initial value.
  RaceStats::Data received;
  for (const auto& [slot, ofCar] : packet.statsOfCars) {
    // A negative slot costs only its own entries; the loop goes on with the others. UpdateStats
    // writes slot 0.
    if (slot < 0) {
      NetworkLog::Add("OnClientUpdateStats: Error parse CarBaseId: {0} from {1}!",
                      static_cast<schema::CarBaseId>(slot), slot);
      continue;
    }
    // An unknown type or a list that is too short throws, and the packet is dropped as a whole.
    for (const auto& [type, valueAndCount] : ofCar)
      received.SetValueAndCount(static_cast<RaceStatsType>(type), valueAndCount.at(0), valueAndCount.at(1));
  }
  // Only the player's own device sees these.
  if (PlayerContext::IsPlayer(*racer))
    for (const RaceStatsType type :
         {RaceStatsType::NitroFlash, RaceStatsType::TripleNitro, RaceStatsType::StartPerfect})
      received.SetValueAndCount(type, stats.GetValue(type), stats.GetCount(type));
  stats = received;
}

// --- finishes ---

UPacket& FinishPacket(const UPlayer& player) {
  // The player must have a participant whose stoppedTime is already set. The empty reason marks an
  // ordinary finish, on which Client_OnFinish shows the result. Without a car profile the car id
  // is empty.
  return UNetworkPacket::CallThrift(
      schema::UPacketFinish{.serverId = player.serverId,
                            .carId = player.carProfile ? player.carProfile->id : "",
                            .reason = "",
                            .time = player.participant->stoppedTime});
}

void EndRaceOf(Participant& racer, double time) {
  // Set first, so that CarEndRace already finds the server's time and not one measured here.
  racer.stoppedTime = static_cast<float>(time);
  RaceEndController::Instance()->CarEndRace(racer, false);
}

void Client_OnFinish(const schema::UPacketFinish& finish, int) {
  const Ref<Participant> racer = RacerOf(finish.serverId);
  if (!racer) return;
  // Has to be a copy taken before EndRaceOf. GetStats returns a reference, which would follow the
  // changes made there and leave nothing to put back.
  const RaceStats::Data booked = RaceStats::GetStats(racer->id);
  EndRaceOf(*racer, finish.time);
  if (PlayerContext::IsPlayer(*racer)) {
    // They have just come from the server, and hold the drift or jump that the finish has paid out here, too.
    RaceStats::GetStats(racer->id) = booked;
    // The race stands still behind the result, unless the server gives a reason for the finish.
    if (finish.reason.empty()) RaceEndController::ShowResult(true);
    RaceEndController::Instance()->FinishRace(*racer, RaceEndType::ReachFinish);
  }
  NetworkLog::Add("Finish game for player '{0}', reason: {1}, type: {2}, time: {3:F3}!", finish.serverId,
                  finish.reason, RaceEndController::GetRaceType(), racer->stoppedTime);
}

void Client_OnAllClientsFinish(const schema::UPacketFinishAll& finish, int) {
  if (!Session().isAuth) return;
  // The player's own finish would end the race of the others in another order, so the places are given first.
  for (const int serverId : finish.playerIds) {
    const Ref<Participant> racer = RacerOf(serverId);
    if (racer) Race::Instance()->LeaderBoard()->OnParticipantRaceOver(*racer, false);
  }
  // A second pass, because each racer must be on the leader board before the first one is stopped.
  // With the ids 7, 3 and 5 the board hears of 7, 3, 5, and then all three are stopped with the
  // one time of the packet.
  for (const int serverId : finish.playerIds)
    if (const Ref<Participant> racer = RacerOf(serverId)) EndRaceOf(*racer, finish.time);
  // This direct call doesn't pass through ListenAsPureClient, so the test for a host is made here
  // again.
  if (finish.scores && UNetwork::IsPureClient()) Client_OnUpdateScore(*finish.scores);

  if (const UPlayerPtr local = UNetworkPlayers::GetPlayerByParticipantId(PlayerContext::PlayerId())) {
    Participant& racer = *local->participant;
    // The race can end while the player's car is wrecked or not there at all. A frozen car at the
    // finish then takes its place before FinishRace runs.
    if (!racer.currentCarController || racer.currentCarController->IsDestroy())
      CarSpawnManager::RespawnOurPlayerAtFinish().Freeze(true);
    RaceEndController::Instance()->FinishRace(racer, RaceEndType::ReachFinish);
  } else {
    LogError("Can't finish the race: local player NOT found!");
  }
  NetworkLog::Add("Finish game for all players. Type: {0}, time: {1:F3}!", RaceEndController::GetRaceType(),
                  finish.time);
}

}  // namespace

void ListenToReports(Side side) {
  // Emotions are the only report that clients send; the others travel from the server to the
  // clients.
  if (side == Side::Server) return Listen(side, Server_OnEmotion);
  Listen(side, Client_OnEmotion);
  Listen(side, Client_OnCollectGate);
  Listen(side, Client_OnDamageCar);
  Listen(side, Client_OnFinish);
  Listen(side, Client_OnAllClientsFinish);
  ListenAsPureClient(Client_OnUpdateScore);
  ListenAsPureClient(Client_OnUpdateStats);
}

void SendRaceSoFar(const UPlayer& dst) {
  // Each gate is told once with its whole count so far, not once for each collection, and
  // untouched gates are left out.
  for (const GateScore* gate : GateScore::ActiveGates())
    if (gate->CollectedCount() > 0)
      UNetworkPacket::CallThrift(
          schema::UPacketCollectGate{.gateId = gate->GetId(), .count = gate->CollectedCount()})
          .SendToClient(dst.connectionId);
  // Those that came with the race's parameters came before the client knew the other racers.
  if (const auto scores = GenerateUpdateScorePacket())
    UNetworkPacket::CallThrift(*scores).SendToClient(dst.connectionId);
  // Place 0 means not finished yet, and such racers aren't reported. With the places 2, 0 and 1
  // the client hears of place 1 and then of place 2.
  for (const UPlayerPtr& player : InOrderOfFinish(Session().players))
    if (player->participant->positionOnFinish != 0) FinishPacket(*player).SendToClient(dst.connectionId);
}

}  // namespace players

void UNetworkPlayers::SendEmotion(int emotion) {
  if (!UNetwork::IsClient() || !LocalPlayer()) return;
  UNetworkPacket::CallThrift(
      schema::UPacketEmotion{.serverId = LocalPlayer()->secretKey, .emotion = static_cast<int16_t>(emotion)})
      .SendAsClient();
}

void UNetworkPlayers::SendCollectGate(int gateId, int count) {
  UNetworkPacket::CallThrift(schema::UPacketCollectGate{.gateId = gateId, .count = count}).SendToAllClients();
}

void UNetworkPlayers::UpdateScore(int connectionId) {
  const std::optional<schema::UPacketUpdateScore> scores = players::GenerateUpdateScorePacket();
  // Without a single racer's score nothing is sent, even if there are team times.
  if (!scores || scores->scores.empty()) return;
  const UPacket& packet = UNetworkPacket::CallThrift(*scores);
  if (connectionId < 1)
    packet.SendToAllClientsByChannel(UNetwork::scoreChannel);
  else
    packet.SendToClientByChannel(connectionId, UNetwork::scoreChannel);
}

void UNetworkPlayers::UpdateStats(const UPlayer& src, const UPlayer* dst) {
  // Participants that can't be played have no statistics to report.
  if (!src.participant || src.participant->isNotPlayable) return;
  const RaceStats::Data& stats = RaceStats::GetStats(src.participant->id);
  // CallThrift returns a reference to the packet that will be sent, so the fields must be filled
  // in before one of the send calls below.
  auto& packet = UNetworkPacket::CallThrift(schema::UPacketUpdateStats{.serverId = src.serverId});
  auto& ofCar = packet.data.statsOfCars.Edit()[0];
  // Runs from the last type down to 0: with a count of 3 it writes the types 2, 1 and 0. Each pair
  // holds the value and then the count, as Client_OnUpdateStats reads them with at(0) and at(1).
  // The key is an int8_t, so type numbers have to stay below 128.
  for (int number = stats.GetValues().Count(); number-- > 0;) {
    const auto type = static_cast<RaceStatsType>(number);
    ofCar[static_cast<int8_t>(number)] = {stats.GetValue(type), stats.GetCount(type)};
  }
  if (dst)
    packet.SendToClient(dst->connectionId);
  else
    packet.SendToAllClients();
}

void UNetworkPlayers::Finish(const Participant& participant) {
  const UPlayerPtr player = GetPlayerByParticipantId(participant.id);
  if (!player) return;
  // The finisher alone gets the statistics of all records, one packet for each. They must precede
  // the finish, on which the client copies its own statistics. Without a ready connection there is
  // nobody to receive them.
  if (player->IsConnectionReady())
    for (const UPlayerPtr& other : Players()) UpdateStats(*other, player.get());
  // The scores' own channel may lag behind, and a result screen paints them as soon as it hears of the finish.
  if (const auto scores = players::GenerateUpdateScorePacket())
    UNetworkPacket::CallThrift(*scores).SendToAllClients();
  // Comes last, when the statistics and scores that belong to it have been sent.
  players::FinishPacket(*player).SendToAllClients();
}

void UNetworkPlayers::FinishAll(std::string_view reason) {
  std::vector<UPlayerPtr> racers;
  // Opponents without a network record are left out, since the packet can name a racer only by
  // server id.
  for (const ParticipantPtr& opponent : Race::Instance()->Opponents())
    if (const UPlayerPtr player = GetPlayerByParticipantId(opponent->id)) racers.push_back(player);
  schema::UPacketFinishAll finish{.reason = std::string(reason),
                                  .time = RaceEndController::Instance()->Timer().StoppedTime()};
  auto& playerIds = finish.playerIds.Edit();
  // The order of the ids is part of the message: Client_OnAllClientsFinish reports the racers to
  // its leader board in just this order.
  for (const UPlayerPtr& player : players::InOrderOfFinish(std::move(racers)))
    playerIds.push_back(player->serverId);
  // Here the scores travel inside the finish packet, so they can't arrive after it.
  if (const auto scores = players::GenerateUpdateScorePacket()) finish.scores = *scores;
  // The packet is moved from at this point, which is why the log line below reads the argument and
  // not finish.reason.
  UNetworkPacket::CallThrift(std::move(finish)).SendToAllClients();
  NetworkLog::Add("Server finish all game for reason: {0}, race type: {1}!", reason,
                  RaceEndController::GetRaceType());
}

}  // namespace zr
