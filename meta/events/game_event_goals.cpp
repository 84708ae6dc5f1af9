/*
 * Turns goals and the state of the running race into reports, yes-or-no answers and a HUD
 * fraction. During the race the goals are read through their RaceGoal; at its end
 * GenerateGoalResults packs the same readings for the server. Progress that comes back is matched
 * to the goals by id and tested against their needs. The bar's formula depends on the goal type: a
 * measured value, that value inverted, or the place in the field.
 */
#include "meta/events/game_event_goals.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_event_utils.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"
#include "schema/types/events.h"

namespace zr {
namespace {

// The first goal takes the bar's start part, along a curve; the way from it to the last goal takes the rest.
float GetEventRaceParamProgress(const RaceGoal& first, const RaceGoal& last) {
  const RaceEventsSettings& settings = GameplaySettings::RaceEvents();
  const float startPart = settings.hudProgressStartPart;
  // Both formulas below divide by one of these quantities, so a zero need or two equal needs must
  // leave here.
  if (first.need == 0 || first.need == last.need) return startPart;
  const float have = first.Have();
  if (have < first.need)
    return startPart - settings.hudProgressStartPartCurve.Evaluate(1 - have / first.need) * startPart;
  // With a start part of 0.4 and needs of 10 and 30, having 20 gives 0.4 + 0.6 * 10 / 20 = 0.7.
  // Having more than 30 goes above 1.
  return startPart + (1 - startPart) * (have - first.need) / (last.need - first.need);
}

float GetEventRacePositionProgress() {
  const Ref<RaceLeaderBoard> board = RaceLeaderBoard::Current();
  const int opponents = std::max(RaceEndController::TargetRaceEvent()->opponentsLimit, 1);
  // First place gives 1. With five opponents, third place gives 1 - 2 / 5 = 0.6 and sixth gives 0.
  // The minimum of one opponent avoids a division by zero in a solo race.
  return board ? 1 - float(board->GetPosition(PlayerContext::Player()) - 1) / float(opponents) : 0;
}

}  // namespace

bool GameEventGoalsHelper::IsAnyGoalReached(const ActiveGameEventGoals& goals) {
  return std::ranges::any_of(goals,
                             [](const ActiveGameEventGoal& goal) { return goal.raceGoal.IsReached(); });
}

std::vector<std::shared_ptr<schema::TGameEventRaceGoalResult>> GameEventGoalsHelper::GenerateGoalResults(
    const ActiveGameEventGoals& goals, schema::CarBaseId car, bool cheatWin) {
  std::vector<std::shared_ptr<schema::TGameEventRaceGoalResult>> results;
  // Unreached goals are reported as well, in the order of the list, each with the same car.
  for (const ActiveGameEventGoal& goal : goals) {
    schema::TGameEventRaceGoalResult result{.id = goal.id, .carId = car};
    if (!cheatWin) result.progressD = double(goal.raceGoal.Have());
    results.push_back(std::make_shared<schema::TGameEventRaceGoalResult>(std::move(result)));
  }
  return results;
}

bool GameEventGoalsHelper::IsRaceGoalProgressCompleted(const ActiveGameEventGoals& goals,
                                                       const schema::TGameEventRaceGoalProgress& progress) {
  // The progress must carry an id, since it is dereferenced unchecked. The value tested is the one
  // in the progress, not what the running race shows.
  const ActiveGameEventGoal* goal = FindEntry(goals, &ActiveGameEventGoal::id, *progress.id);
  return goal && RaceEventUtils::IsRaceGoalReached(goal->raceGoal, progress.progressD);
}

bool GameEventGoalsHelper::IsAnyCompleted(const ActiveGameEventGoals& goals,
                                          const GoalProgressList& progresses) {
  // An empty list of progresses gives false.
  return std::ranges::any_of(
      progresses, [&](const auto& progress) { return IsRaceGoalProgressCompleted(goals, *progress); });
}

float GameEventGoalsHelper::GetMainGoalProgress(schema::TRaceGoalType type, const RaceGoal& firstGoal,
                                                const RaceGoal& lastGoal) {
  using enum schema::TRaceGoalType;
  // clang-format off
  switch (type) {
    case TakedownTrial: case DriftTrial: case NitroFlash: case AirTrial: case ScoreTrial: case BossTrial:
    case GateTimeCup_Single: case CustomizableScoreTrial: case NitroCollect: case DestructSimpleObstacle:
    case ScoreTakedown: case DriveThroughVolume: case CollectHiddenObject: case ScoreGate: case TopSpeed:
    case NitroTripleCollect: case StartPerfect:
      return GetEventRaceParamProgress(firstGoal, lastGoal);
    case TimeTrial: case TakedownAvoid:  // less is better
      // The bar shrinks as the value grows: where the shared formula gives 0.3, this shows 0.7.
      return 1 - GetEventRaceParamProgress(firstGoal, lastGoal);
    case FinishFirst: case FinishTopNth:
      return GetEventRacePositionProgress();
    // A goal type that is in none of the groups above is logged and leaves the bar empty, so a new
    // type has to be added to one of them.
    default:
      LogError("Goal type '{0}' not supported", type);
      return 0;
  }
  // clang-format on
}

}  // namespace zr
