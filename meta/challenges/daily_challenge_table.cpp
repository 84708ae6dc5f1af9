/*
 * Joins the configuration's rows with the server's state into the races that the daily challenge
 * offers. Create makes one class: it takes the class's limits from the progress, then tries each
 * difficulty in rising order and links each race back to its class. Gaps in the configuration are
 * logged and give a shorter list, so callers must be ready for null from the lookups. Without a
 * state, the progress answers with defaults.
 */
#include "meta/challenges/daily_challenge_table.h"

#include <algorithm>

#include "platform/core/log.h"
#include "schema/rows.h"
#include "schema/types/challenges.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

using schema::CarClass;
using schema::DailyChallengeDifficulty;

namespace {

// Gives the first match, counted from 0, and -1 for what is absent: among the difficulties Rookie
// is 0, Coiler 6 and None -1.
template <class List, class Value>
int PositionIn(const List& list, Value value) {
  auto found = std::ranges::find(list, value);
  return found == list.end() ? -1 : int(found - list.begin());
}

// Follows three links: class and difficulty to a row, its event id to the event, the event's goal
// id to the goal. A break in the first two gives null; a missing goal still gives a race, but with
// an empty goal list.
DailyRacePtr CreateDailyRace(CarClass carClass, DailyChallengeDifficulty difficulty) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  auto entry = std::ranges::find_if(*prefabs.dailyChallenge, [&](const auto& row) {
    return row->carClass == carClass && row->difficulty == difficulty;
  });
  if (entry == prefabs.dailyChallenge.end()) {
    LogError("Can't find difficulty {0} for cars of class {1}!", difficulty, carClass);
    return nullptr;
  }
  const std::string& eventId = (*entry)->gameEventId;
  if (eventId.empty()) {
    LogError("Event prefab is NULL or Empty: difficulty {0} for cars of class {1}!", difficulty, carClass);
    return nullptr;
  }
  auto event = FindRow(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, eventId);
  if (!event) {
    LogError("Can't init ActiveDailyChallengeRace: event with id {0} NOT found!", eventId);
    return nullptr;
  }

  ActiveDailyChallengeRace race{.id = eventId,
                                .gameEventPrefab = event,
                                .difficulty = difficulty,
                                .carLimitation = InternalCarLimitation::ForClass(carClass)};
  // ForClass knows only the class; the rank comes from the event, and RecommendedRank() reads it
  // from here.
  race.carLimitation.allowedCarRank = event->recommendedRank;
  if (auto goal = FindRow(prefabs.dailyChallengeGoals, &schema::TDailyChallengeGoal::id, event->dcGoalId))
    race.goals.push_back(
        {.id = goal->id,
         .raceGoal = RaceGoal::CreateEventRaceRewardGoal(goal->type, float(goal->paramD), event->scoreMask),
         .rewards = goal->rewards});
  else
    LogError("Can't find goal for event {0}. Goal id = {1}", eventId, event->dcGoalId);
  return std::make_shared<ActiveDailyChallengeRace>(std::move(race));
}

}  // namespace

int DailyChallengeHelper::GetDifficultyOrder(Difficulty difficulty) {
  return PositionIn(difficulties, difficulty);
}

int DailyChallengeHelper::GetDayOfTheWeekForClass(CarClass carClass) {
  const auto& configs = RemotePrefabsManager::Prefabs().dailyChallengeConfig;
  if (configs.empty()) return -1;
  const schema::TDailyChallengeConfig& week = *configs[0];
  // The array's order is what turns a position into a day: a class set for both Tuesday and Friday
  // gives 1, the earlier one.
  return PositionIn(
      std::array{*week.mondayClass, *week.tuesdayClass, *week.wednesdayClass, *week.thursdayClass,
                 *week.fridayClass, *week.saturdayClass, *week.sundayClass},
      carClass);
}

CarClass DailyChallengeProgress::ActiveClass() const {
  // The override wins over any state, even if it holds None. Its alternative is evaluated either
  // way, hence the check of the state inside it.
  return overrideClass.value_or(state ? *state->activeClass : CarClass::None);
}
int DailyChallengeProgress::TripleRewardsLeft() const { return state ? *state->tripleRewardsLeft : 0; }
int DailyChallengeProgress::TripleRewardsMaxCount() const { return state ? *state->maxTripleRewards : 0; }

DailyChallengeDifficulty DailyChallengeProgress::GetMaxUnlockedDifficultyForClass(CarClass carClass) const {
  const DailyChallengeDifficulty* found = state ? state->difficulties->Find(carClass) : nullptr;
  // A class that the server doesn't list still has its easiest race open.
  return found ? *found : DailyChallengeHelper::defaultDifficulty;
}

DailyChallengeDifficulty DailyChallengeProgress::GetMaxEnabledAutoRaceDifficultyForClass(
    CarClass carClass) const {
  const DailyChallengeDifficulty* found =
      state ? state->autoraceEnabledDifficulties->Find(carClass) : nullptr;
  // Unlike the unlocked limit, this one falls back to None, whose order of -1 lies below Rookie's
  // 0.
  return found ? *found : DailyChallengeDifficulty::None;
}

bool ActiveDailyChallengeRace::IsAnyResultResponseGoalReached() const {
  return resultResponse && GameEventGoalsHelper::IsAnyCompleted(goals, resultResponse->raceGoalProgresses);
}

DailyClassPtr ActiveDailyChallengeCarClass::Create(CarClass carClass,
                                                   const DailyChallengeProgress& progress) {
  auto races = std::make_shared<ActiveDailyChallengeCarClass>();
  races->_carClass = carClass;
  // Needs _carClass, which is the key for both limits, so it can't move above the line before.
  races->UpdateProgress(progress);
  // One message for an empty configuration in place of one for each of the seven difficulties. The
  // class itself is still returned, without races.
  if (RemotePrefabsManager::Prefabs().dailyChallenge.empty()) {
    LogError("[DailyChallenges] prefab is null or empty!");
    return races;
  }
  for (Difficulty difficulty : DailyChallengeHelper::difficulties) {
    DailyRacePtr race = CreateDailyRace(carClass, difficulty);
    if (!race) continue;
    // A weak link, since the class owns its races: a shared one would make a cycle and neither
    // would ever be freed.
    race->classRaces = races;
    races->_races.push_back(std::move(race));
  }
  return races;
}

// Touches the two limits and not the races, so pointers to races that others hold stay those of
// the table.
void ActiveDailyChallengeCarClass::UpdateProgress(const DailyChallengeProgress& progress) {
  _maxDifficulty = progress.GetMaxUnlockedDifficultyForClass(_carClass);
  _maxAutoRaceDifficulty = progress.GetMaxEnabledAutoRaceDifficultyForClass(_carClass);
}

// Null for None and for a difficulty that was left out, so even the hardest unlocked one may have
// no race.
DailyRacePtr ActiveDailyChallengeCarClass::GetRaceByDifficulty(Difficulty difficulty) const {
  auto found = std::ranges::find(_races, difficulty, &ActiveDailyChallengeRace::difficulty);
  return found == _races.end() ? nullptr : *found;
}

DailyRacePtr ActiveDailyChallengeCarClass::GetRaceById(std::string_view eventId) const {
  auto found = std::ranges::find(_races, eventId, &ActiveDailyChallengeRace::id);
  return found == _races.end() ? nullptr : *found;
}

}  // namespace zr
