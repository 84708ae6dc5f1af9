/*
 * Counts what a player does towards tasks, then marks them as completed and later as rewarded.
 * CountForTasks hands an event to AdvanceTask for each matching task in the daily list, the
 * season's trials and the new player's days. AdvanceTask takes the goal from the task's prefab and
 * sets the completed flag, which ClaimTask requires before it sets the rewarded flag.
 */
#include "gameserver/calls/progress/tasks.h"

#include "gameserver/calls/progress/seasons.h"
#include "gameserver/goods/wallet.h"

namespace zr {

void CountForTasks(Player& player, schema::TDailyTaskType type, int64_t amount) {
  auto advance = [&](const TaskList& tasks) {
    for (const auto& task : FindRecords(tasks, &schema::TDailyTaskProgress::type, type))
      AdvanceTask(player, *task, amount);
  };
  const schema::ServerProfile& half = player.Server();
  advance(half.dailyTasksState->currentProgresses);
  if (auto season = FindSeasonProgress(player))
    for (const auto& trial : season->trialProgress) advance(trial->currentProgresses);
  if (AreNewUserTasksRunning(player))
    for (const auto& [day, tasks] : half.newUserTasksState->dailyTasksProgress) advance(tasks);
}

void AddTask(const Player& player, TaskList& tasks, const std::string& taskId) {
  if (FindRecord(tasks, &schema::TDailyTaskProgress::id, taskId)) return;
  auto definition = FindRecord(player.prefabs.taskPrefabs, &schema::TTaskPrefab::id, taskId);
  AddRow(tasks, {.id = taskId, .type = definition->type, .value = 0, .rewarded = false, .completed = false});
}

void AdvanceTask(Player& player, schema::TDailyTaskProgress& task, int64_t amount) {
  auto definition = FindRecord(player.prefabs.taskPrefabs, &schema::TTaskPrefab::id, task.id);
  if (!definition || task.completed) return;
  // The gain is cut to what is still missing, and the result can't drop below 0. With a parameter
  // of 20, a value of 19 and an amount of INT64_MAX, 1 is added and nothing overflows.
  task.value = std::max<int64_t>(task.value + std::min(amount, definition->parameter - task.value), 0);
  task.completed = task.value >= definition->parameter;
  // Compared by address, because a new player's task can have the same id as a daily one. The
  // completed flag is already set, so the nested count skips this task.
  auto daily = FindRecord(player.Server().dailyTasksState->currentProgresses, &schema::TDailyTaskProgress::id,
                          task.id);
  if (task.completed && daily.get() == &task)
    CountForTasks(player, schema::TDailyTaskType::complete_daily_tasks);
}

TaskClaim ClaimTask(schema::TDailyTaskProgress* task) {
  if (!task || !task->completed) return TaskClaim::NotAvailable;
  if (task->rewarded) return TaskClaim::AlreadyTaken;
  task->rewarded = true;
  return TaskClaim::Granted;
}

schema::TProgressSpecialAdResponseCode WatchTaskAd(Player& player, schema::TDailyTaskProgress* task,
                                                   AdLimit limit, const Items& rewards,
                                                   schema::TProgressSpecialAdResponse& reply) {
  using enum schema::TProgressSpecialAdResponseCode;
  if (!task || task->type != schema::TDailyTaskType::special_ad) return not_available;
  if (task->completed) return already_completed;
  // The attempt is spent after both checks, so a refused task costs none.
  if (!UseAdAttempt(player, limit)) return not_available;
  AdvanceTask(player, *task, 1);
  if (ClaimTask(task) == TaskClaim::Granted) reply.reward = Grant(player, rewards).ReceivedText();
  return ok;
}

}  // namespace zr
