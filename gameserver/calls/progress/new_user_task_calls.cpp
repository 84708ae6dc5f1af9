/*
 * Runs a limited series of tasks for a new player, from its start to the letter with what was left
 * unclaimed. The whole state is one record in the profile: the time window, the points, the
 * thresholds already paid and the task progress by day. RenewNewUserTasks starts the series, opens
 * the days that have been reached and closes it at its end. In between, claiming a task or
 * finishing its ad adds points, and the points open further rewards.
 */
#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "schema/enumerations/tasks_calls.h"
#include "schema/types/cheats.h"

// The tasks of a player's first days. Each day opens more of them; their points earn further rewards.

namespace zr {
namespace {

using schema::TNewUserTasksPrefab;
using schema::TRpcMethod;

schema::TNewUserTasksState& NewUserState(Player& player) { return player.Server().newUserTasksState.Edit(); }

// The set's id was stored when the series began, so a player stays with that set even when the
// settings name another one later.
template <class Row>
Rows<Row> OfTaskSet(Player& player, const schema::Field<Rows<Row>>& rows) {
  return FindRecords(rows, &Row::taskSetId, NewUserState(player).taskSetId);
}

struct NewUserTask {
  schema::TDailyTaskProgress* progress = nullptr;  // null when there is no such task, or not yet
  Items rewards;
  int32_t points = 0;
};

// Both day and id must match, as the progress is kept by day. The pointer is to a record that the
// profile's own list holds, so it is for use within the call. After the series has ended the
// result is empty, and so nothing can be claimed any more.
NewUserTask FindNewUserTask(Player& player, int32_t day, const std::string& taskId) {
  if (!AreNewUserTasksRunning(player)) return {};
  auto progress =
      FindRecord(NewUserState(player).dailyTasksProgress[day], &schema::TDailyTaskProgress::id, taskId);
  for (const auto& row : OfTaskSet(player, player.prefabs.newUserTasks))
    if (row->day == day && row->taskId == taskId) return {progress.get(), {row->reward}, row->points};
  return {};
}

void GetNewUserTasksState(Player& player, schema::TNewUserTasksStateResponse& reply) {
  reply.newUserTasksState = player.Server().newUserTasksState;
}

schema::TNutClaimTaskRewardResponseCode ClaimNewUserTask(Player& player,
                                                         const schema::TNutClaimTaskRewardRequest& request,
                                                         schema::TNutClaimTaskRewardResponse& reply) {
  using enum schema::TNutClaimTaskRewardResponseCode;
  NewUserTask task = FindNewUserTask(player, request.day, request.taskId);
  // Marks the task as taken before anything is given, so a repeated request adds no points and no
  // reward.
  TaskClaim claim = ClaimTask(task.progress);
  if (claim != TaskClaim::Granted) return claim == TaskClaim::AlreadyTaken ? already_claimed : not_available;
  NewUserState(player).points.Edit() += task.points;
  // What this task added, not the new total.
  reply.points = task.points;
  reply.rewards = Grant(player, task.rewards).Received();
  return ok;
}

schema::TNutClaimPointsRewardResponseCode ClaimPointsReward(
    Player& player, const schema::TNutClaimPointsRewardRequest& request,
    schema::TNutClaimPointsRewardResponse& reply) {
  using enum schema::TNutClaimPointsRewardResponseCode;
  // The threshold itself names the reward, so within a set no two rewards can share one.
  auto row = FindRecord(OfTaskSet(player, player.prefabs.newUserTasksRewards),
                        &schema::TNewUserTasksRewardPrefab::points, request.points);
  if (!row || !AreNewUserTasksRunning(player) || NewUserState(player).points < row->points)
    return not_available;
  // Comes after the other checks because it notes the threshold as paid. Points are compared and
  // not spent: with thresholds of 50 and 100, a player with 100 points can claim both.
  if (!AddOnce(NewUserState(player).claimedRewardsPoints.Edit(), *row->points)) return already_claimed;
  reply.rewards = Grant(player, {row->reward}).Received();
  return ok;
}

auto ProgressNewUserAd(Player& player, const schema::TNutProgressSpecialAdRequest& request,
                       schema::TProgressSpecialAdResponse& reply) {
  // The request names only the day, so the task is found by its type, and its id then leads to its
  // reward and points.
  auto adTask = FindRecord(NewUserState(player).dailyTasksProgress[*request.day],
                           &schema::TDailyTaskProgress::type, schema::TDailyTaskType::special_ad);
  NewUserTask task = adTask ? FindNewUserTask(player, request.day, adTask->id) : NewUserTask();
  auto code = WatchTaskAd(player, task.progress, AdLimit::NewUserTask, task.rewards, reply);
  // Points go with the reward: a watched ad that leaves it unset adds none.
  if (reply.reward.IsSet()) {
    NewUserState(player).points.Edit() += task.points;
    reply.points = task.points;
  }
  return code;
}

// Moves the window back instead of the clock ahead, and both ends by the same amount, so its
// length stays. On the day of the start, the reached day goes from 1 to 2.
void CheatNextDay(Player& player, schema::TCheatNutNextDayResponse& reply) {
  NewUserState(player).startTimestamp.Edit() -= secondsPerDay;
  NewUserState(player).endTimestamp.Edit() -= secondsPerDay;
  RenewNewUserTasks(player);
  reply.newUserTasksState = player.Server().newUserTasksState;
}

schema::TCheatNutCompleteTaskResponseCode CheatCompleteTask(
    Player& player, const schema::TCheatNutCompleteTaskRequest& request,
    schema::TCheatNutCompleteTaskResponse& reply) {
  using enum schema::TCheatNutCompleteTaskResponseCode;
  reply.newUserTasksState = player.Server().newUserTasksState;
  NewUserTask task = FindNewUserTask(player, request.day, request.taskId);
  if (!task.progress) return not_available;
  if (task.progress->completed) return already_completed;
  // An amount that no goal exceeds, so the task is completed whatever it asks for.
  AdvanceTask(player, *task.progress, INT64_MAX);
  return ok;
}

// Tasks come before thresholds, because their points count too. With 40 points, a finished but
// unclaimed task worth 20 and a threshold at 50, the letter holds both the task's reward and that
// of the threshold. The rows are searched directly, since FindNewUserTask finds nothing once the
// series is marked as over.
void MailUnclaimedRewards(Player& player) {
  schema::TNewUserTasksState& state = NewUserState(player);
  Items items;
  for (const auto& row : OfTaskSet(player, player.prefabs.newUserTasks)) {
    auto task = FindRecord(state.dailyTasksProgress[*row->day], &schema::TDailyTaskProgress::id, row->taskId);
    if (ClaimTask(task.get()) != TaskClaim::Granted) continue;
    state.points.Edit() += row->points;
    items.push_back(row->reward);
  }
  for (const auto& row : OfTaskSet(player, player.prefabs.newUserTasksRewards))
    if (state.points >= row->points && AddOnce(state.claimedRewardsPoints.Edit(), *row->points))
      items.push_back(row->reward);
  if (!items.empty()) SendMail(player, {schema::MailType::NewUserTasksUnclaimedRewards, items});
}

[[maybe_unused]] const bool newUserTaskCalls[] = {
    Answer<TRpcMethod::new_user_tasks_state, GetNewUserTasksState>(),
    Answer<TRpcMethod::nut_claim_task_reward, ClaimNewUserTask>(),
    Answer<TRpcMethod::nut_claim_points_reward, ClaimPointsReward>(),
    Answer<TRpcMethod::nut_progress_special_ad, ProgressNewUserAd>(),
    AnswerDevelopers<TRpcMethod::cheat_nut_next_day, CheatNextDay>(),
    AnswerDevelopers<TRpcMethod::cheat_nut_complete_task, CheatCompleteTask>(),
};

}  // namespace

bool AreNewUserTasksRunning(const Player& player) { return player.Server().newUserTasksState->available; }

void RenewNewUserTasks(Player& player) {
  schema::TNewUserTasksState& state = NewUserState(player);
  // Unset means that the series never began, false that it is over. Only the first may start it,
  // or a finished series would begin anew. The end is counted in whole days: started on day 100
  // with 7 days, it ends when day 107 begins, however late on day 100 the player came.
  if (!state.available.IsSet())
    state = {.available = true,
             .points = 0,
             .claimedRewardsPoints = std::vector<int32_t>(),
             .startTimestamp = player.timestamp,
             .endTimestamp = TimestampOfDay(player.today + player.rules.newUserTaskDays),
             .taskSetId = player.prefabs.settingsGameplay->NUTSetId};
  if (!state.available) return;
  state.lastRefreshTimestamp = player.timestamp;
  if (player.timestamp >= state.endTimestamp) {
    // Cleared before the letter is sent, so that later calls return above and the rewards are
    // mailed once.
    state.available = false;
    return MailUnclaimedRewards(player);
  }
  // The day of the start is day 1: started on day 100, day 102 is the third.
  int32_t reachedDay = player.today - DayOf(state.startTimestamp) + 1;
  for (const auto& row : OfTaskSet(player, player.prefabs.newUserTasks)) {
    // Earlier days pass this test as well, so a player who stayed away for some days finds all
    // days up to the reached one open.
    if (row->day > reachedDay) continue;
    TaskList tasks = state.dailyTasksProgress[*row->day];
    AddTask(player, tasks, row->taskId);
    // The task was added to a copy of the day's list, which has to be put back.
    state.dailyTasksProgress.Edit()[row->day] = tasks;
  }
}

}  // namespace zr
