/*
 * Keeps one record per participant id in the world state and tells listeners when a value changes.
 * The forms that take a participant check for a living car and pass on to the form that takes an
 * id, where the record is changed first and onStatsChange raised after, so listeners read the new
 * value. The resets and direct writes through GetStats raise nothing. Init puts the recorder that
 * feeds the records into the same store, and CleanUp removes it.
 */
#include "race/session/scoring/race_stats.h"

#include <cmath>
#include <optional>
#include <unordered_map>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/participants/participant.h"
#include "race/session/scoring/race_stats_recorder.h"

namespace zr {

namespace {

struct StatsStore {
  std::unordered_map<std::string, RaceStats::Data> byParticipantId;
  std::optional<RaceStatsRecorder> recorder;  // while a race scene lives
};

bool HasLivingCar(const Participant& participant) {
  const Ref<CarController> car = participant.currentCarController;
  return car && car->Destructible() && car->Destructible()->IsAlive();
}

}  // namespace

void RaceStats::Init() {
  // Calling this twice leaves one recorder, since emplace destroys an existing one before it
  // builds the next.
  WorldState<StatsStore>().recorder.emplace();
  ResetStatsForAllParticipants();
}

void RaceStats::CleanUp() {
  WorldState<StatsStore>().recorder.reset();
  ResetStatsForAllParticipants();
}

int RaceStats::GetValueByAllCars(const std::string& participantId, RaceStatsType type) {
  return participantId.empty() ? 0 : GetStats(participantId).GetValue(type);
}

int RaceStats::GetCountByAllCars(const std::string& participantId, RaceStatsType type) {
  return participantId.empty() ? 0 : GetStats(participantId).GetCount(type);
}

int RaceStats::GetSumValuesStatsForCar(const std::string& participantId) {
  return participantId.empty() ? 0 : GetStats(participantId).GetSumValues();
}

RaceStats::Data& RaceStats::GetStats(const std::string& participantId) {
  // An unknown id gets a record just by being asked for, and so would an empty one, which is why
  // the queries above test for it first.
  return WorldState<StatsStore>().byParticipantId[participantId];
}

void RaceStats::AddStatsForCar(const Participant& participant, RaceStatsType type, int count,
                               bool countable) {
  if (HasLivingCar(participant)) AddStatsForCar(participant.id, type, count, countable);
}

void RaceStats::AddStatsForCar(const std::string& participantId, RaceStatsType type, int count,
                               bool countable) {
  const ScoreSettings::ScoreStatData& score = GameplaySettings::Score().GetScoreStatData(type);
  const bool isConfigured = score.statType != RaceStatsType::Unknown;
  // With a multiplier of 1.5 and a count of 3 the value grows by 5, from 4.5 rounded up. A
  // statistic without a score entry grows by the plain count.
  const int value = isConfigured ? ToInt(std::ceil(score.multiplier * static_cast<float>(count))) : count;
  AddStatWithCostForCar(participantId, type, value, countable ? count : 1);
}

void RaceStats::AddStatWithCostForCar(const Participant& participant, RaceStatsType type, int value,
                                      int count) {
  if (HasLivingCar(participant)) AddStatWithCostForCar(participant.id, type, value, count);
}

void RaceStats::AddStatWithCostForCar(const std::string& participantId, RaceStatsType type, int value,
                                      int count) {
  GetStats(participantId).AddValueWithCost(type, value, count);
  onStatsChange.SafetyInvoke(participantId, type, value);
}

void RaceStats::SetStatsForCar(const Participant& participant, RaceStatsType type, int value) {
  if (HasLivingCar(participant)) SetStatsForCar(participant.id, type, value);
}

void RaceStats::SetStatsForCar(const std::string& participantId, RaceStatsType type, int value) {
  Data& stats = GetStats(participantId);
  const int change = value - stats.GetValue(type);
  // An equal value also leaves the count as it was. Otherwise listeners get the difference: going
  // from 120 to 150 raises 30.
  if (change == 0) return;
  stats.SetValue(type, value);
  onStatsChange.SafetyInvoke(participantId, type, change);
}

void RaceStats::UpdateStatsInProgress(const Participant& participant, RaceStatsType type, int amount) {
  onUpdatesStatsInProgress.SafetyInvoke(participant.id, type, amount);
}

void RaceStats::ResetStatsForParticipant(const std::string& participantId) {
  GetStats(participantId).Reset();
}

// Drops the records themselves, so a reference from GetStats must not be kept across this call.
void RaceStats::ResetStatsForAllParticipants() { WorldState<StatsStore>().byParticipantId.clear(); }

}  // namespace zr
