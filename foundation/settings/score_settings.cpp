/*
 * Looks up scoring and announcement data: score entries by race statistic, gate rewards by gate
 * type and number, event messages by type and stage, gate combos by number and instant tasks by
 * type. Points and times for gates share one entry type and one pair of helpers, and the public
 * methods only choose the list. A miss yields a default entry, 0, false or a null pointer,
 * depending on the method. Pointers and references to found entries lead into the settings' own
 * lists, so they must not outlive a change to those.
 */
#include "foundation/settings/score_settings.h"

#include "foundation/containers/lists.h"

namespace zr {

const ScoreSettings::ScoreStatData& ScoreSettings::GetScoreStatData(RaceStatsType type) const {
  static const ScoreStatData withoutEffect;
  const ScoreStatData* data = FindEntry(statsForScore, &ScoreStatData::statType, type);
  return data ? *data : withoutEffect;
}

bool ScoreSettings::RaceStatAffectScore(RaceStatsType type) const {
  // Being listed is enough. The entry's multiplier is not looked at, so a statistic listed with a
  // multiplier of 0 still gives true.
  return FindEntry(statsForScore, &ScoreStatData::statType, type) != nullptr;
}

namespace {

using GateList = std::vector<ScoreSettings::GateData>;

// Gives the number of rewards in the one entry that FindEntry returns, or 0 when the type is not
// listed. FindReward may go on to further entries of the type, so the two are sure to agree only
// when each type is listed once.
int CountRewards(const GateList& gates, GateType type) {
  const ScoreSettings::GateData* gate = FindEntry(gates, &ScoreSettings::GateData::gateType, type);
  return gate ? static_cast<int>(gate->gateReward.size()) : 0;
}

// Entries of the type that are too short leave the answer to later ones.
float FindReward(const GateList& gates, int number, GateType type) {
  // Numbers count from 0. For a type with the rewards 10, 20 and 30, number 2 gives 30, while 3 or
  // a negative number matches nothing and ends at 0. The size test has to come before the access,
  // because operator[] does not check its index.
  for (const ScoreSettings::GateData& gate : gates)
    if (gate.gateType == type && number >= 0 && static_cast<size_t>(number) < gate.gateReward.size())
      return gate.gateReward[static_cast<size_t>(number)];
  return 0;
}

}  // namespace

// Despite the name this is a count, one above the last number that has a reward: three rewards
// give 3, and their numbers are 0 to 2.
int ScoreSettings::GatePointMaxNumber(GateType type) const { return CountRewards(pointsForGates, type); }
int ScoreSettings::GateTimeMaxNumber(GateType type) const { return CountRewards(timeForGates, type); }
int ScoreSettings::GetGatePointsForNumber(int number, GateType type) const {
  // FindReward answers in float for both lists. Points become whole numbers here, while gate times
  // keep their fractions.
  return ToInt(FindReward(pointsForGates, number, type));
}
float ScoreSettings::GetGateTimeForNumber(int number, GateType type) const {
  return FindReward(timeForGates, number, type);
}

// Stages count from 0 and are positions in the event's own list. With two stages listed, stage 1
// gives the second entry and stage 2 gives null. Null also stands for a type that is not listed,
// so callers must test the result before using it.
const RaceEventsSettings::EventData* RaceEventsSettings::GetEventData(GameplayNotificationType type,
                                                                      int stage) const {
  const EventDataByStage* event = FindEntry(eventDataList, &EventDataByStage::type, type);
  // The null test must stay first, since the size test reads through event. The test for a
  // negative stage precedes the cast, which would turn -1 into a huge unsigned value.
  if (!event || stage < 0 || static_cast<size_t>(stage) >= event->dataByStage.size()) return nullptr;
  return &event->dataByStage[static_cast<size_t>(stage)];
}

// Only a combo listed under this very number is found. With combos for 3 and 5, asking for 4 gives
// null and not the entry for 3.
const RaceEventsSettings::GateComboData* RaceEventsSettings::GetGateCombosData(int number) const {
  return FindEntry(gateCombosData, &GateComboData::number, number);
}

const InstantTaskSettings* InstantTasksSettings::GetTaskInfoByType(InstantTaskType type) const {
  // Null when the type is not listed, so the caller has to check before it reads a duration or
  // reward.
  return FindEntry(tasksInfoList, &InstantTaskSettings::type, type);
}

void ScoreSettings::ScoreStatData::Describe(FieldTable& table) {
  using Settings = ScoreStatData;
  table.Field("statType", &Settings::statType);
  table.Field("multiplier", &Settings::multiplier);
  table.Field("text", &Settings::text);
  table.Field("textSingle", &Settings::textSingle);
}

void ScoreSettings::GateData::Describe(FieldTable& table) {
  using Settings = GateData;
  table.Field("gateType", &Settings::gateType);
  // A reward's place in this list is the gate number it belongs to. Inserting one in the middle
  // shifts the rewards of all later numbers.
  table.Field("gateReward", &Settings::gateReward);
}

void ScoreSettings::Describe(FieldTable& table) {
  using Settings = ScoreSettings;
  table.Field("statsForScore", &Settings::statsForScore);
  // This list and the next have the same layout, and only the list tells whether a reward means
  // points or time. A gate type may stand in one and be missing from the other, which then gives 0
  // for it.
  table.Field("pointsForGates", &Settings::pointsForGates);
  table.Field("timeForGates", &Settings::timeForGates);
  table.Field("obstaclesHitChainText", &Settings::obstaclesHitChainText);
  table.Field("obstaclesHitChainTimeFrame", &Settings::obstaclesHitChainTimeFrame);
  table.Field("obstaclesMinHitsCountForChain", &Settings::obstaclesMinHitsCountForChain);
  table.Field("opponentDestruction", &Settings::opponentDestruction);
  table.Field("nemesisDestruction", &Settings::nemesisDestruction);
  table.Field("leaderDestruction", &Settings::leaderDestruction);
  table.Field("opponentDamage", &Settings::opponentDamage);
  table.Field("damageFromOpponent", &Settings::damageFromOpponent);
  table.Field("destructionByOpponent", &Settings::destructionByOpponent);
  table.Field("destructionByEnvironment", &Settings::destructionByEnvironment);
  table.Field("opponentMutualDamage", &Settings::opponentMutualDamage);
}

void RaceEventsSettings::EventData::Describe(FieldTable& table) {
  using Settings = EventData;
  table.Field("message", &Settings::message);
  table.Field("priority", &Settings::priority);
  table.Field("maxDelay", &Settings::maxDelay);
  table.Field("positive", &Settings::positive);
}

void RaceEventsSettings::EventDataByStage::Describe(FieldTable& table) {
  using Settings = EventDataByStage;
  table.Field("type", &Settings::type);
  // Ordered by stage, as GetEventData uses the stage as an index. A new stage belongs at the end
  // unless the later ones are meant to move up.
  table.Field("dataByStage", &Settings::dataByStage);
}

void RaceEventsSettings::GateComboData::Describe(FieldTable& table) {
  using Settings = GateComboData;
  // The key that GetGateCombosData searches by, so unlike the stages above, the order of combos
  // with different numbers does not matter.
  table.Field("number", &Settings::number);
  table.Field("message", &Settings::message);
  table.Field("scoreBonus", &Settings::scoreBonus);
  table.Field("timeBonus", &Settings::timeBonus);
}

void RaceEventsSettings::Describe(FieldTable& table) {
  using Settings = RaceEventsSettings;
  table.Field("lastAttackerCacheTime", &Settings::lastAttackerCacheTime);
  table.Field("takedownsInARowInterval", &Settings::takedownsInARowInterval);
  table.Field("leadershipSettleTime", &Settings::leadershipSettleTime);
  table.Field("leadershipTimeStages", &Settings::leadershipTimeStages);
  table.Field("takedownsCountStages", &Settings::takedownsCountStages);
  table.Field("coinsCollectionStages", &Settings::coinsCollectionStages);
  table.Field("takedownsInARowStages", &Settings::takedownsInARowStages);
  table.Field("eventDataList", &Settings::eventDataList);
  table.Field("gateScoreMessage", &Settings::gateScoreMessage);
  table.Field("gateTimeMessage", &Settings::gateTimeMessage);
  table.Field("gateCombosData", &Settings::gateCombosData);
  table.Field("hudProgressStartPartCurve", &Settings::hudProgressStartPartCurve);
  table.Field("hudProgressStartPart", &Settings::hudProgressStartPart);
}

void InstantTaskSettings::Describe(FieldTable& table) {
  using Settings = InstantTaskSettings;
  // The key for GetTaskInfoByType. The remaining fields are handed out with it as one entry.
  table.Field("type", &Settings::type);
  table.Field("durationSec", &Settings::durationSec);
  table.Field("actionsCount", &Settings::actionsCount);
  table.Field("scoreReward", &Settings::scoreReward);
  table.Field("descriptionPrefix", &Settings::descriptionPrefix);
  table.Field("descriptionPostfix", &Settings::descriptionPostfix);
}

void InstantTasksSettings::Describe(FieldTable& table) {
  using Settings = InstantTasksSettings;
  table.Field("tasksInfoList", &Settings::tasksInfoList);
}

}  // namespace zr
