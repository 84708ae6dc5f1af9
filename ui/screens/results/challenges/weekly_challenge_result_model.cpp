/*
 * Turns the server's answer to a race into the data that the result pages show. Init checks the
 * race once, and UpdateModel then copies points, rewards, goals and button data into the model and
 * may run repeatedly. The page of a win lives in the model and survives these updates, while
 * TrySwitchWinState moves it forward. Reset must come before another race can be taken.
 */
#include "ui/screens/results/challenges/weekly_challenge_result_model.h"

#include <algorithm>
#include <tuple>

#include "foundation/text/text.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/challenges.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/common.h"
#include "schema/types/events.h"

namespace zr {

void WeeklyChallengeResultModelHelper::Init(GameEventPtr race) {
  if (std::exchange(_isInitialized, true)) return;
  _race = std::move(race);
  // The checks run from the outside in, because each one reads through the pointer that the one
  // before has tested. The first gap found is the one logged.
  const char* missing = !_race                     ? "_race"
                        : !_race->ResultResponse() ? "_race response"
                        : !_race->ResultResponse()->raceGoalProgresses.IsSet()
                            ? "_race response goal progresses"
                            : nullptr;
  _isValid = missing == nullptr;
  if (!_isValid) return LogError("[WeeklyChallengeResultModelHelper] Init - {0} is null!", missing);
  _buttonsModelHelper.Init(_race->EventPrefab()->costInTickets);
}

void WeeklyChallengeResultModelHelper::InitModel(Model& model) {
  // The model is cleared on the first call after a reset only. Clearing it on each update would
  // throw the player back to the first page.
  if (!std::exchange(_isModelInitialized, true)) model = {};
}

void WeeklyChallengeResultModelHelper::UpdateModel(Model& model,
                                                   const ChallengeResultScreenLocalization& localization) {
  InitModel(model);
  // With an invalid race the model keeps its defaults: no win, no goals, zero points.
  if (!_isValid) return;
  // The totals must be filled before UpdateState, which picks the first page by comparing them.
  UpdateTotalPoints(model);
  UpdateRacePoints(model);
  UpdateState(model);
  UpdateGoals(model);
  _buttonsModelHelper.UpdateModel(model.buttonsModel, WeeklyChallengeManager::Instance()->CanRestart(),
                                  localization);
}

void WeeklyChallengeResultModelHelper::UpdateTotalPoints(Model& model) const {
  model.beforeRaceTotalPoints = WeeklyChallengeManager::Instance()->BeforeRaceTotalPoints();
  model.totalPoints = _race->ResultResponse()->state->totalPoints;
}

void WeeklyChallengeResultModelHelper::UpdateRacePoints(Model& model) const {
  const ActiveGameEvent::Points points = _race->GetPointsDataOfResultResponse();
  model.racePoints = points.score;
  model.bonusRacePoints = points.bonusScore;
}

void WeeklyChallengeResultModelHelper::UpdateState(Model& model) const {
  // Both lists are emptied before the early return, so a repeated update adds nothing twice and a
  // loss carries no rewards.
  model.raceRewards.clear();
  model.convertedRaceRewards.clear();
  model.isWin = _race->IsAnyGoalReachedByResultResponse();
  if (!model.isWin) return;
  for (const auto& converted : _race->ResultResponse()->convertedInstantRewads)
    model.convertedRaceRewards.push_back(converted->ids);
  model.raceRewards = _race->ResultResponse()->instantRewards;
  // Only a win with no page yet gets one here, after the rewards are in place. Later updates leave
  // the player's page alone.
  if (model.winState == Model::WinScreenState::None) TrySwitchWinState(model);
}

bool WeeklyChallengeResultModelHelper::TrySwitchWinState(Model& model) {
  using enum Model::WinScreenState;
  if (!model.isWin) return false;
  for (const Model::WinScreenState page : {Score, Rewards, Goals}) {
    // Pages compare by their order in the enum, so the search only goes forward. From None with
    // totals 120 and 120 and no rewards, Score and Rewards are passed over and Goals is taken.
    // From Goals no page is left and the result is false.
    if (page <= model.winState || !IsWinStateValid(model, page)) continue;
    model.winState = page;
    return true;
  }
  return false;
}

bool WeeklyChallengeResultModelHelper::IsWinStateValid(const Model& model, Model::WinScreenState state) {
  using enum Model::WinScreenState;
  if (state == Score) return model.beforeRaceTotalPoints != model.totalPoints;
  if (state == Rewards) return !model.raceRewards.empty();
  // Goals is valid even with an empty list, so a win has at least this page. None is never valid.
  return state == Goals;
}

void WeeklyChallengeResultModelHelper::UpdateGoals(Model& model) const {
  model.goalModels.clear();
  for (const ActiveGameEventGoal& goal : _race->Goals()) {
    // A goal without a progress record counts as not completed and shows the points it is worth.
    // With a record, the server's score is shown instead.
    const auto progress = FindRecord(_race->ResultResponse()->raceGoalProgresses,
                                     &schema::TGameEventRaceGoalProgress::id, goal.id);
    model.goalModels.push_back({.isCompleted = progress && GameEventGoalsHelper::IsRaceGoalProgressCompleted(
                                                               _race->Goals(), *progress),
                                .iconName = ToText(goal.raceGoal.type),
                                .desc = goal.raceGoal.ObjectiveText(),
                                .points = progress ? *progress->score : goal.weeklyChallengePoints});
  }
  std::ranges::stable_sort(model.goalModels, {}, [](const WeeklyChallengeGoalModel& goal) {
    // False sorts before true, so completed goals come first, then lower points, then the text
    // regardless of case. Completed 50, open 10 and completed 20 become completed 20, completed
    // 50, open 10.
    return std::tuple(!goal.isCompleted, goal.points, ToLower(goal.desc));
  });
}

}  // namespace zr
