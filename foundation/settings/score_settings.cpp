#include "foundation/settings/score_settings.h"

#include "foundation/containers/lists.h"

namespace zr {

const ScoreSettings::ScoreStatData& ScoreSettings::GetScoreStatData(RaceStatsType type) const {
  static const ScoreStatData withoutEffect;
  const ScoreStatData* data = FindEntry(statsForScore, &ScoreStatData::statType, type);
  return data ? *data : withoutEffect;
}

bool ScoreSettings::RaceStatAffectScore(RaceStatsType type) const {
  return FindEntry(statsForScore, &ScoreStatData::statType, type) != nullptr;
}

namespace {

using GateList = std::vector<ScoreSettings::GateData>;

int CountRewards(const GateList& gates, GateType type) {
  const ScoreSettings::GateData* gate = FindEntry(gates, &ScoreSettings::GateData::gateType, type);
  return gate ? static_cast<int>(gate->gateReward.size()) : 0;
}

// Entries of the type that are too short leave the answer to later ones.
float FindReward(const GateList& gates, int number, GateType type) {
  for (const ScoreSettings::GateData& gate : gates)
    if (gate.gateType == type && number >= 0 && static_cast<size_t>(number) < gate.gateReward.size())
      return gate.gateReward[static_cast<size_t>(number)];
  return 0;
}

}  // namespace

int ScoreSettings::GatePointMaxNumber(GateType type) const { return CountRewards(pointsForGates, type); }
int ScoreSettings::GateTimeMaxNumber(GateType type) const { return CountRewards(timeForGates, type); }
int ScoreSettings::GetGatePointsForNumber(int number, GateType type) const {
  return ToInt(FindReward(pointsForGates, number, type));
}
float ScoreSettings::GetGateTimeForNumber(int number, GateType type) const {
  return FindReward(timeForGates, number, type);
}

const RaceEventsSettings::EventData* RaceEventsSettings::GetEventData(GameplayNotificationType type,
                                                                      int stage) const {
  const EventDataByStage* event = FindEntry(eventDataList, &EventDataByStage::type, type);
  if (!event || stage < 0 || static_cast<size_t>(stage) >= event->dataByStage.size()) return nullptr;
  return &event->dataByStage[static_cast<size_t>(stage)];
}

const RaceEventsSettings::GateComboData* RaceEventsSettings::GetGateCombosData(int number) const {
  return FindEntry(gateCombosData, &GateComboData::number, number);
}

const InstantTaskSettings* InstantTasksSettings::GetTaskInfoByType(InstantTaskType type) const {
  return FindEntry(tasksInfoList, &InstantTaskSettings::type, type);
}

// clang-format off
#define FIELD(name) table.Field(#name, &Settings::name);

void ScoreSettings::ScoreStatData::Describe(FieldTable& table) {
  using Settings = ScoreStatData;
  FIELD(statType) FIELD(multiplier) FIELD(text) FIELD(textSingle)
}

void ScoreSettings::GateData::Describe(FieldTable& table) {
  using Settings = GateData;
  FIELD(gateType) FIELD(gateReward)
}

void ScoreSettings::Describe(FieldTable& table) {
  using Settings = ScoreSettings;
  FIELD(statsForScore) FIELD(pointsForGates) FIELD(timeForGates) FIELD(obstaclesHitChainText)
  FIELD(obstaclesHitChainTimeFrame) FIELD(obstaclesMinHitsCountForChain) FIELD(opponentDestruction)
  FIELD(nemesisDestruction) FIELD(leaderDestruction) FIELD(opponentDamage) FIELD(damageFromOpponent)
  FIELD(destructionByOpponent) FIELD(destructionByEnvironment) FIELD(opponentMutualDamage)
}

void RaceEventsSettings::EventData::Describe(FieldTable& table) {
  using Settings = EventData;
  FIELD(message) FIELD(priority) FIELD(maxDelay) FIELD(positive)
}

void RaceEventsSettings::EventDataByStage::Describe(FieldTable& table) {
  using Settings = EventDataByStage;
  FIELD(type) FIELD(dataByStage)
}

void RaceEventsSettings::GateComboData::Describe(FieldTable& table) {
  using Settings = GateComboData;
  FIELD(number) FIELD(message) FIELD(scoreBonus) FIELD(timeBonus)
}

void RaceEventsSettings::Describe(FieldTable& table) {
  using Settings = RaceEventsSettings;
  FIELD(lastAttackerCacheTime) FIELD(takedownsInARowInterval) FIELD(leadershipSettleTime) FIELD(leadershipTimeStages)
  FIELD(takedownsCountStages) FIELD(coinsCollectionStages) FIELD(takedownsInARowStages) FIELD(eventDataList)
  FIELD(gateScoreMessage) FIELD(gateTimeMessage) FIELD(gateCombosData) FIELD(hudProgressStartPartCurve)
  FIELD(hudProgressStartPart)
}

void InstantTaskSettings::Describe(FieldTable& table) {
  using Settings = InstantTaskSettings;
  FIELD(type) FIELD(durationSec) FIELD(actionsCount) FIELD(scoreReward) FIELD(descriptionPrefix)
  FIELD(descriptionPostfix)
}

void InstantTasksSettings::Describe(FieldTable& table) {
  using Settings = InstantTasksSettings;
  FIELD(tasksInfoList)
}

#undef FIELD
// clang-format on

}  // namespace zr
