#pragma once

#include "gameserver/core/player.h"
#include "gameserver/goods/ad_limits.h"
#include "schema/types/tasks.h"
#include "schema/types/tasks_calls.h"

// Daily tasks, the season's trials and the tasks of new players share their definitions and their progress record.

namespace zr {

using TaskList = schema::Field<Rows<schema::TDailyTaskProgress>>;

// Advances every open task of the type, in all three lists. A negative amount takes back what didn't count after all.
void CountForTasks(Player& player, schema::TDailyTaskType type, int64_t amount = 1);

void AddTask(const Player& player, TaskList& tasks, const std::string& taskId);  // unless it is there
void AdvanceTask(Player& player, schema::TDailyTaskProgress& task, int64_t amount);

// Marks a completed task as rewarded. `task` may be null.
enum class TaskClaim { Granted, AlreadyTaken, NotAvailable };
TaskClaim ClaimTask(schema::TDailyTaskProgress* task);

// Counts a video for a task that asks for videos. A task that this completes is claimed at once for `rewards`.
schema::TProgressSpecialAdResponseCode WatchTaskAd(Player& player, schema::TDailyTaskProgress* task,
                                                   AdLimit limit, const Items& rewards,
                                                   schema::TProgressSpecialAdResponse& reply);

void RenewDailyTasks(Player& player);
void RenewNewUserTasks(Player& player);
bool AreNewUserTasksRunning(const Player& player);

}  // namespace zr
