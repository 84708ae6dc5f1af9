/*
 * Declares the singleton that stands behind three interfaces of the race session. It includes only
 * those interfaces and no network type, so code that sees this header doesn't depend on the player
 * records.
 */
#pragma once

#include "foundation/startup/singletons.h"
#include "race/upward/network/race_network.h"
#include "race/upward/network/race_server_link.h"
#include "race/upward/network/score_network.h"

namespace zr {

// Answers what the race session, the scores and the HUD ask of the race network. It keeps no state of its own.
class RaceNetworkLink : public SingletonDontdestroy<RaceNetworkLink>,
                        public RaceNetwork,
                        public RaceServerLink,
                        public ScoreNetwork {
 public:
  bool IsPreWarm() const override;
  bool IsClockInited() const override;
  // Null if this process is no client or has no participant for its own player.
  Ref<Participant> LocalPlayer() const override;
  void SendDelayAuth() override;
  void SendRaceParam() override;
  void UpdateScore() override;
  void Finish(Participant& participant) override;
  void FinishAll(std::string_view reason) override;
  void ServerOpponentRespawn(Participant& participant) override;
  void ServerUpdateCarRespawn(Participant& participant) override;
  void ClearPlayers() override;
  void Shutdown() override;

  int RoundTripTime() const override;
  int LostIncomingPackets() const override;
  int LostOutgoingPercent() const override;
  bool IsReadyToStart() const override;
  bool IsCanSkipStartTimer() const override;
  void SendSkipStartTimer() override;
  void SendEmotion(int type) override;

  void SendCollectGate(int gateId, int count) override;
  // Empty for a participant without a network record, so test the result before using the number.
  std::optional<int> GetServerIdByParticipantId(const std::string& participantId) const override;

  // Has to run before the interfaces are asked for, as it is what offers the object under them.
  void Init() override;
};

}  // namespace zr
