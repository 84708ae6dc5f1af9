/*
 * Forwards what the race session asks through three interfaces to the static functions of
 * UNetworkPlayers and UNetwork. Init offers the one object to Upward under each interface, which
 * is how the callers reach it. Questions about a player look up the record anew on each call, so
 * an answer can change as records come and go.
 */
#include "race/net/session/race_network_link.h"

#include "race/net/session/u_network_players.h"
#include "race/net/session/u_network_time.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<RaceNetworkLink>;

void RaceNetworkLink::Init() {
  SingletonDontdestroy::Init();
  // Upward keeps one entry for each interface type, so a further base class would need its own
  // offer here.
  Upward<RaceNetwork>::Offer(this);
  Upward<RaceServerLink>::Offer(this);
  Upward<ScoreNetwork>::Offer(this);
}

bool RaceNetworkLink::IsPreWarm() const { return UNetwork::IsLoading(); }
bool RaceNetworkLink::IsClockInited() const { return UNetwork::NetworkTime().IsInited(); }

Ref<Participant> RaceNetworkLink::LocalPlayer() const {
  // Null on a process that is no client, and also when the record has no participant.
  const UNetworkPlayers::UPlayerPtr& player = UNetworkPlayers::LocalPlayer();
  return player && UNetwork::IsClient() ? player->participant.get() : nullptr;
}

void RaceNetworkLink::SendDelayAuth() { UNetworkPlayers::SendDelayAuth(); }

// The null pointer stands for all clients, and the scores follow to all of them too.
void RaceNetworkLink::SendRaceParam() { UNetworkPlayers::SendRaceParam(nullptr); }
// UpdateScore takes only ids from 1 up as a single receiver, so 0 reaches every client.
void RaceNetworkLink::UpdateScore() { UNetworkPlayers::UpdateScore(0); }
void RaceNetworkLink::Finish(Participant& participant) { UNetworkPlayers::Finish(participant); }
void RaceNetworkLink::FinishAll(std::string_view reason) { UNetworkPlayers::FinishAll(reason); }
void RaceNetworkLink::ClearPlayers() { UNetworkPlayers::Clear(); }
void RaceNetworkLink::Shutdown() { UNetwork::Shutdown(); }

int RaceNetworkLink::RoundTripTime() const { return UNetwork::RTT(); }
int RaceNetworkLink::LostIncomingPackets() const { return UNetwork::PackageIncomingLossCount(); }
int RaceNetworkLink::LostOutgoingPercent() const { return UNetwork::PackageOutgoingLossPercent(); }
bool RaceNetworkLink::IsReadyToStart() const {
  // Asks the listed record of the participant, since that is the one on which
  // Client_SendReadyToStart sets the flag.
  const auto player = UNetworkPlayers::GetPlayerByParticipantId(PlayerContext::PlayerId());
  return player && player->isReadyToStart;
}
bool RaceNetworkLink::IsCanSkipStartTimer() const { return UNetworkPlayers::IsCanSkipStartTimer(); }
void RaceNetworkLink::SendSkipStartTimer() { UNetworkPlayers::SendSkipStartTimer(); }
void RaceNetworkLink::SendEmotion(int type) { UNetworkPlayers::SendEmotion(type); }

void RaceNetworkLink::SendCollectGate(int gateId, int count) {
  UNetworkPlayers::SendCollectGate(gateId, count);
}

std::optional<int> RaceNetworkLink::GetServerIdByParticipantId(const std::string& participantId) const {
  const UNetworkPlayers::UPlayerPtr player = UNetworkPlayers::GetPlayerByParticipantId(participantId);
  // Empty rather than 0 for an unknown participant, because 0 is the server id of the record that
  // AddLocalPlayer makes.
  return player ? std::optional(player->serverId) : std::nullopt;
}

}  // namespace zr
