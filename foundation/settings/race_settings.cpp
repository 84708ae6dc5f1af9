#include "foundation/settings/race_settings.h"

#include "foundation/containers/lists.h"

namespace zr {

int TeamCompetitionSettings::operator[](int position) const { return At(pointsForPosition, position); }

const MinigameCarLaunchData& LaunchMinigameSettings::GetData(schema::CarClass carClass) const {
  const MinigameClassData* found = &launchData.at(0);
  for (const MinigameClassData& data : launchData)
    if (data.carClass == carClass) found = &data;
  return found->minigameData;
}

std::string RaceEndData::GetTextByRaceEndType(RaceEndType type) const {
  const RaceEndText* found = FindEntry(raceEndTexts, &RaceEndText::raceEndType, type);
  return found ? found->text : "";
}

const RaceGoalSetting::GoalData& RaceGoalSetting::GetGoalData(schema::TRaceGoalType type) const {
  static const GoalData withoutTexts;
  const GoalData* found = FindEntry(goalData, &GoalData::type, type);
  return found ? *found : withoutTexts;
}

int RankDeltaSettings::GetDelta(RaceType raceType) const {
  switch (raceType) {
    case RaceType::Campaign: return campaignRankDelta;
    case RaceType::DailyChallenge: return dailyChallengeRankDelta;
    case RaceType::WeeklyChallenge: return weeklyChallengeRankDelta;
    default: return 0;
  }
}

RankDeltaSettings::RankType RankDeltaSettings::GetRankType(int rank, int recommendedRank,
                                                           RaceType raceType) const {
  int missing = recommendedRank - rank;
  if (missing > GetDelta(raceType)) return RankType::Low;
  return missing < 1 ? RankType::Normal : RankType::Medium;
}

// clang-format off
#define FIELD(name) table.Field(#name, &Settings::name);

void RaceSettings::Describe(FieldTable& table) {
  using Settings = RaceSettings;
  FIELD(delaySpawnOpponent) FIELD(racesListAsset) FIELD(sceneTracks) FIELD(carsCount)
  FIELD(powerUpAnimatorDisableDistanceSqr) FIELD(radiusOfCarIntensity) FIELD(distanceOfAppearCarIntensity)
  FIELD(scaleSpeedAfterSpawn) FIELD(minSpawnDistanceToAnotherCar) FIELD(minDistanceToFinishForSpawn)
  FIELD(avoidSpawnOnSlopeDistance) FIELD(maxSlopeDeltaY)
}

void AutoRaceSettings::Describe(FieldTable& table) {
  using Settings = AutoRaceSettings;
  FIELD(campaignMinStarsCount)
}

void CompetitionSettings::CompetitionTypeTime::Describe(FieldTable& table) {
  using Settings = CompetitionTypeTime;
  FIELD(competitionType) FIELD(timeSeconds)
}

void CompetitionSettings::Describe(FieldTable& table) {
  using Settings = CompetitionSettings;
  FIELD(durationList) FIELD(cooldownSeconds) FIELD(coinsCountToNotify) FIELD(distanceTravelledToNotify)
  FIELD(delayBeforeStartSeconds) FIELD(damagePoints) FIELD(destructPoints) FIELD(takedownsCountToNotify)
}

void RaceJoinSettings::Describe(FieldTable& table) {
  using Settings = RaceJoinSettings;
  FIELD(countdown) FIELD(countdownAfterSkip) FIELD(invulnerabilityDuration) FIELD(accelerationDuration)
}

void RespawnSettings::Describe(FieldTable& table) {
  using Settings = RespawnSettings;
  FIELD(corpseLifeTime) FIELD(respawnDelay)
}

void TeamCompetitionSettings::Describe(FieldTable& table) {
  using Settings = TeamCompetitionSettings;
  FIELD(pointsForPosition) FIELD(firstPosition) FIELD(lastPosition)
}

void MinigameCarLaunchData::Describe(FieldTable& table) {
  using Settings = MinigameCarLaunchData;
  FIELD(zoneLimitBad) FIELD(zoneLimitGood) FIELD(zoneLimitPerfect) FIELD(riseSpeed) FIELD(fallSpeed)
  FIELD(startupAccel) FIELD(startupDuration) FIELD(accelFactorBad) FIELD(accelFactorGood)
  FIELD(accelFactorPerfectFalling) FIELD(accelFactorPerfectRising) FIELD(accelFactorOverrev)
}

void LaunchMinigameSettings::MinigameClassData::Describe(FieldTable& table) {
  using Settings = MinigameClassData;
  FIELD(carClass) FIELD(minigameData)
}

void LaunchMinigameSettings::Describe(FieldTable& table) {
  using Settings = LaunchMinigameSettings;
  FIELD(launchData)
}

void RaceEndData::RaceEndText::Describe(FieldTable& table) {
  using Settings = RaceEndText;
  FIELD(raceEndType) FIELD(text)
}

void RaceEndData::Describe(FieldTable& table) {
  using Settings = RaceEndData;
  FIELD(raceEndTexts)
}

void RaceGoalSetting::GoalData::Describe(FieldTable& table) {
  using Settings = GoalData;
  FIELD(type) FIELD(name) FIELD(screenLineHave) FIELD(screenLineNeed) FIELD(objectiveTemplate)
  FIELD(objectiveTemplateTimed) FIELD(objectiveCarLimitedTemplate) FIELD(objectiveCarLimitedTemplateTimed)
  FIELD(objectiveTemplateCombined) FIELD(objectiveTemplateCombinedTimed) FIELD(hudGoal)
}

void RaceGoalSetting::Describe(FieldTable& table) {
  using Settings = RaceGoalSetting;
  FIELD(secondsTextTemplate) FIELD(winText) FIELD(loseText) FIELD(loseTextByTime) FIELD(goalData)
  FIELD(minutesSecondsTextTemplate)
}

void RankDeltaSettings::Describe(FieldTable& table) {
  using Settings = RankDeltaSettings;
  FIELD(campaignRankDelta) FIELD(dailyChallengeRankDelta) FIELD(weeklyChallengeRankDelta)
}

void RaceNetworkSettings::Describe(FieldTable& table) {
  using Settings = RaceNetworkSettings;
  FIELD(wrongPingLimit) FIELD(timeUpdateWrongPing) FIELD(offlineLeagueStartDelay)
}

void CrossRoadSettings::Describe(FieldTable& table) {
  using Settings = CrossRoadSettings;
  FIELD(roadSelectorActivationDistance) FIELD(roadSelectorDeactivationDistance)
  FIELD(moveButtonHoldTimeToTurn)
}

void StartSettings::Describe(FieldTable& table) {
  using Settings = StartSettings;
  FIELD(startCarsCount) FIELD(startCars)
}

#undef FIELD
// clang-format on

}  // namespace zr
