/*
 * Keeps the local player's participant and used cars in one world state object, made on first use.
 * That object listens to race statistics, which it passes on when they are the player's, and to
 * the first profile update, which may replace a participant made before it. Replacements go
 * through SetPlayer.
 */
#include "race/session/participants/player_context.h"

#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

struct PlayerContextData : Living {
  PlayerContextData() {
    RaceStats::onStatsChange.Add(this, &PlayerContextData::OnStatsChange);
    Profile::onProfileUpdate.Add(this, &PlayerContextData::OnFirstProfileUpdate);
  }

  void OnStatsChange(const std::string& participantId, RaceStatsType, int) const {
    if (participantId == player->id) PlayerContext::onFoundsChange.SafetyInvoke();
  }

  // A player who is in a race already stays: the race and the line-up know that participant.
  void OnFirstProfileUpdate() {
    Profile::onProfileUpdate.Remove(this, &PlayerContextData::OnFirstProfileUpdate);
    // A count of 1 means that nobody but this object owns the participant, so no race goes on with
    // the old one after the exchange.
    if (!player->carData && player.use_count() == 1) PlayerContext::Clear();
  }

  ParticipantPtr player = std::make_shared<PlayerParticipant>();
  std::vector<schema::CarBaseId> usedCars;
};

}  // namespace

const ParticipantPtr& PlayerContext::SharedPlayer() { return WorldState<PlayerContextData>().player; }

void PlayerContext::SetPlayer(ParticipantPtr player) {
  // This must come before the assignment, while Player() is still the old participant.
  player->ContinueDistance(Player());
  WorldState<PlayerContextData>().player = std::move(player);
}

Ref<CarController> PlayerContext::Car() { return Player().currentCarController; }

std::vector<schema::CarBaseId>& PlayerContext::UsedCars() { return WorldState<PlayerContextData>().usedCars; }

int PlayerContext::Coins() { return RaceStats::GetValueByAllCars(PlayerId(), RaceStatsType::Coin); }

int PlayerContext::Cups() { return RaceStats::GetValueByAllCars(PlayerId(), RaceStatsType::Trophy); }

void PlayerContext::Clear() {
  if (!Profile::Instance()) return;
  SetPlayer(std::make_shared<PlayerParticipant>());
  UsedCars().clear();
}

}  // namespace zr
