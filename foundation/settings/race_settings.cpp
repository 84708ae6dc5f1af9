/*
 * Answers questions about a race's tuning data: points by position, launch data by car class,
 * texts by end reason or goal type, and how a car's rank compares with the recommended one. The
 * lookups change nothing and have a fallback for a key that is not listed, though launch data
 * needs at least one entry to fall back on. The Describe functions tie the field names to the
 * members, and entry types nested in a list have a Describe of their own.
 */
#include "foundation/settings/race_settings.h"

#include "foundation/containers/lists.h"

namespace zr {

// The position is a plain index into the list: 0 gives the points for finishing first.
// firstPosition, 1 by default, is not subtracted here, so a caller that counts from 1 has to do
// that itself.
int TeamCompetitionSettings::operator[](int position) const { return At(pointsForPosition, position); }

const MinigameCarLaunchData& LaunchMinigameSettings::GetData(schema::CarClass carClass) const {
  // The first entry is the fallback for a class that is not listed. at() throws std::out_of_range
  // on an empty list, where operator[] would be undefined behaviour.
  const MinigameClassData* found = &launchData.at(0);
  // The loop runs on after a match, so a later entry overrides an earlier one of the same class.
  // With entries for classes A, B and A again, asking for A gives the third, B the second and any
  // other class the first.
  for (const MinigameClassData& data : launchData)
    if (data.carClass == carClass) found = &data;
  // The reference points into launchData and is valid only while that list is not changed.
  return found->minigameData;
}

// Returns a copy of the text, so the result does not depend on the list afterwards. An empty
// string may mean either that the type is not listed or that its entry has no text.
std::string RaceEndData::GetTextByRaceEndType(RaceEndType type) const {
  const RaceEndText* found = FindEntry(raceEndTexts, &RaceEndText::raceEndType, type);
  return found ? found->text : "";
}

const RaceGoalSetting::GoalData& RaceGoalSetting::GetGoalData(schema::TRaceGoalType type) const {
  // Static, because the function returns a reference and a local object would be gone by then. All
  // misses share this one object. Its type is the default FinishFirst whatever goal was asked for,
  // so the type of the result does not show whether the goal was found.
  static const GoalData withoutTexts;
  const GoalData* found = FindEntry(goalData, &GoalData::type, type);
  return found ? *found : withoutTexts;
}

int RankDeltaSettings::GetDelta(RaceType raceType) const {
  switch (raceType) {
    case RaceType::Campaign: return campaignRankDelta;
    case RaceType::DailyChallenge: return dailyChallengeRankDelta;
    case RaceType::WeeklyChallenge: return weeklyChallengeRankDelta;
    // RaceType::None ends here. A delta of 0 leaves no tolerance: in GetRankType a car one rank
    // short is already Low.
    default: return 0;
  }
}

// Compares the shortfall with the delta of the race type. With a recommended rank of 10 and a
// delta of 3, rank 10 or more is Normal, ranks 7 to 9 are Medium and rank 6 is Low, as 4 is more
// than 3. A shortfall equal to the delta is still Medium.
RankDeltaSettings::RankType RankDeltaSettings::GetRankType(int rank, int recommendedRank,
                                                           RaceType raceType) const {
  int missing = recommendedRank - rank;
  // This test comes first, so a rank that meets the recommendation is sure to be Normal only while
  // the delta is 0 or more.
  if (missing > GetDelta(raceType)) return RankType::Low;
  return missing < 1 ? RankType::Normal : RankType::Medium;
}

// Each line pairs a field's name in the settings data with a pointer to the member. The string is
// what the data is matched by, so renaming a member is harmless as long as its string stays the
// same.
void RaceSettings::Describe(FieldTable& table) {
  using Settings = RaceSettings;
  table.Field("delaySpawnOpponent", &Settings::delaySpawnOpponent);
  table.Field("racesListAsset", &Settings::racesListAsset);
  table.Field("sceneTracks", &Settings::sceneTracks);
  table.Field("carsCount", &Settings::carsCount);
  table.Field("powerUpAnimatorDisableDistanceSqr", &Settings::powerUpAnimatorDisableDistanceSqr);
  table.Field("radiusOfCarIntensity", &Settings::radiusOfCarIntensity);
  table.Field("distanceOfAppearCarIntensity", &Settings::distanceOfAppearCarIntensity);
  table.Field("scaleSpeedAfterSpawn", &Settings::scaleSpeedAfterSpawn);
  table.Field("minSpawnDistanceToAnotherCar", &Settings::minSpawnDistanceToAnotherCar);
  table.Field("minDistanceToFinishForSpawn", &Settings::minDistanceToFinishForSpawn);
  table.Field("avoidSpawnOnSlopeDistance", &Settings::avoidSpawnOnSlopeDistance);
  table.Field("maxSlopeDeltaY", &Settings::maxSlopeDeltaY);
}

void AutoRaceSettings::Describe(FieldTable& table) {
  using Settings = AutoRaceSettings;
  table.Field("campaignMinStarsCount", &Settings::campaignMinStarsCount);
}

void CompetitionSettings::CompetitionTypeTime::Describe(FieldTable& table) {
  using Settings = CompetitionTypeTime;
  table.Field("competitionType", &Settings::competitionType);
  table.Field("timeSeconds", &Settings::timeSeconds);
}

void CompetitionSettings::Describe(FieldTable& table) {
  using Settings = CompetitionSettings;
  // A list of CompetitionTypeTime entries, each with the two fields described above: a contest and
  // its time in seconds.
  table.Field("durationList", &Settings::durationList);
  table.Field("cooldownSeconds", &Settings::cooldownSeconds);
  table.Field("coinsCountToNotify", &Settings::coinsCountToNotify);
  table.Field("distanceTravelledToNotify", &Settings::distanceTravelledToNotify);
  table.Field("delayBeforeStartSeconds", &Settings::delayBeforeStartSeconds);
  table.Field("damagePoints", &Settings::damagePoints);
  table.Field("destructPoints", &Settings::destructPoints);
  table.Field("takedownsCountToNotify", &Settings::takedownsCountToNotify);
}

void RaceJoinSettings::Describe(FieldTable& table) {
  using Settings = RaceJoinSettings;
  table.Field("countdown", &Settings::countdown);
  table.Field("countdownAfterSkip", &Settings::countdownAfterSkip);
  table.Field("invulnerabilityDuration", &Settings::invulnerabilityDuration);
  table.Field("accelerationDuration", &Settings::accelerationDuration);
}

void RespawnSettings::Describe(FieldTable& table) {
  using Settings = RespawnSettings;
  table.Field("corpseLifeTime", &Settings::corpseLifeTime);
  table.Field("respawnDelay", &Settings::respawnDelay);
}

void TeamCompetitionSettings::Describe(FieldTable& table) {
  using Settings = TeamCompetitionSettings;
  // The length of this list alone decides which positions earn points, since operator[] reads
  // neither of the two position fields below. By default it holds eight zeros.
  table.Field("pointsForPosition", &Settings::pointsForPosition);
  table.Field("firstPosition", &Settings::firstPosition);
  table.Field("lastPosition", &Settings::lastPosition);
}

void MinigameCarLaunchData::Describe(FieldTable& table) {
  using Settings = MinigameCarLaunchData;
  table.Field("zoneLimitBad", &Settings::zoneLimitBad);
  table.Field("zoneLimitGood", &Settings::zoneLimitGood);
  table.Field("zoneLimitPerfect", &Settings::zoneLimitPerfect);
  table.Field("riseSpeed", &Settings::riseSpeed);
  table.Field("fallSpeed", &Settings::fallSpeed);
  table.Field("startupAccel", &Settings::startupAccel);
  table.Field("startupDuration", &Settings::startupDuration);
  table.Field("accelFactorBad", &Settings::accelFactorBad);
  table.Field("accelFactorGood", &Settings::accelFactorGood);
  table.Field("accelFactorPerfectFalling", &Settings::accelFactorPerfectFalling);
  table.Field("accelFactorPerfectRising", &Settings::accelFactorPerfectRising);
  table.Field("accelFactorOverrev", &Settings::accelFactorOverrev);
}

void LaunchMinigameSettings::MinigameClassData::Describe(FieldTable& table) {
  using Settings = MinigameClassData;
  // The key that GetData compares. An entry without a class keeps CarClass::None and is found only
  // by asking for None, or as the fallback when it stands first.
  table.Field("carClass", &Settings::carClass);
  table.Field("minigameData", &Settings::minigameData);
}

void LaunchMinigameSettings::Describe(FieldTable& table) {
  using Settings = LaunchMinigameSettings;
  // The order of the entries matters: GetData falls back on the first and prefers the last of
  // those that share a class. Reordering the list can change both answers.
  table.Field("launchData", &Settings::launchData);
}

void RaceEndData::RaceEndText::Describe(FieldTable& table) {
  using Settings = RaceEndText;
  table.Field("raceEndType", &Settings::raceEndType);
  table.Field("text", &Settings::text);
}

void RaceEndData::Describe(FieldTable& table) {
  using Settings = RaceEndData;
  table.Field("raceEndTexts", &Settings::raceEndTexts);
}

void RaceGoalSetting::GoalData::Describe(FieldTable& table) {
  using Settings = GoalData;
  // The key that GetGoalData searches by. The other fields are texts that it hands out together as
  // one entry.
  table.Field("type", &Settings::type);
  table.Field("name", &Settings::name);
  table.Field("screenLineHave", &Settings::screenLineHave);
  table.Field("screenLineNeed", &Settings::screenLineNeed);
  table.Field("objectiveTemplate", &Settings::objectiveTemplate);
  table.Field("objectiveTemplateTimed", &Settings::objectiveTemplateTimed);
  table.Field("objectiveCarLimitedTemplate", &Settings::objectiveCarLimitedTemplate);
  table.Field("objectiveCarLimitedTemplateTimed", &Settings::objectiveCarLimitedTemplateTimed);
  table.Field("objectiveTemplateCombined", &Settings::objectiveTemplateCombined);
  table.Field("objectiveTemplateCombinedTimed", &Settings::objectiveTemplateCombinedTimed);
  table.Field("hudGoal", &Settings::hudGoal);
}

void RaceGoalSetting::Describe(FieldTable& table) {
  using Settings = RaceGoalSetting;
  table.Field("secondsTextTemplate", &Settings::secondsTextTemplate);
  table.Field("winText", &Settings::winText);
  table.Field("loseText", &Settings::loseText);
  table.Field("loseTextByTime", &Settings::loseTextByTime);
  table.Field("goalData", &Settings::goalData);
  table.Field("minutesSecondsTextTemplate", &Settings::minutesSecondsTextTemplate);
}

void RankDeltaSettings::Describe(FieldTable& table) {
  using Settings = RankDeltaSettings;
  // The three deltas are counted in ranks, the same unit as the arguments of GetRankType, and
  // GetDelta picks one of them by race type.
  table.Field("campaignRankDelta", &Settings::campaignRankDelta);
  table.Field("dailyChallengeRankDelta", &Settings::dailyChallengeRankDelta);
  table.Field("weeklyChallengeRankDelta", &Settings::weeklyChallengeRankDelta);
}

void RaceNetworkSettings::Describe(FieldTable& table) {
  using Settings = RaceNetworkSettings;
  // In milliseconds, unlike the two fields after it, which are in seconds.
  table.Field("wrongPingLimit", &Settings::wrongPingLimit);
  table.Field("timeUpdateWrongPing", &Settings::timeUpdateWrongPing);
  table.Field("offlineLeagueStartDelay", &Settings::offlineLeagueStartDelay);
}

void CrossRoadSettings::Describe(FieldTable& table) {
  using Settings = CrossRoadSettings;
  table.Field("roadSelectorActivationDistance", &Settings::roadSelectorActivationDistance);
  table.Field("roadSelectorDeactivationDistance", &Settings::roadSelectorDeactivationDistance);
  table.Field("moveButtonHoldTimeToTurn", &Settings::moveButtonHoldTimeToTurn);
}

void StartSettings::Describe(FieldTable& table) {
  using Settings = StartSettings;
  // Stored apart from the list below, and nothing here makes the count agree with the list's
  // length.
  table.Field("startCarsCount", &Settings::startCarsCount);
  table.Field("startCars", &Settings::startCars);
}

}  // namespace zr
