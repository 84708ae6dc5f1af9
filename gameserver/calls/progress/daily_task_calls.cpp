#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/seasons.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/store/season_archive.h"
#include "schema/enumerations/tasks_calls.h"
#include "schema/types/sync.h"

// The season's daily tasks: its permanent ones and a few that are drawn each day.

namespace zr {
namespace {

using schema::TDailyTaskPrefab;
using schema::TDailyTaskProgress;
using schema::TRpcMethod;

// Of the season to which the tasks belong. The running configuration doesn't have it any more when it is over, nor a task
// that was taken out today.
Items DailyTaskRewards(Player& player, const TDailyTaskProgress* task) {
  if (!task) return {};
  const std::string& season = player.Server().dailyTasksState->seasonId;
  const auto find = [&](const auto& tasks) { return FindRecord(tasks, &TDailyTaskPrefab::id, task->id); };
  auto row = find(FindRecords(player.prefabs.dailyTasks, &TDailyTaskPrefab::seasonId, season));
  if (!row) row = find(SeasonArchive(player.call.database).RewardsOf(season).dailyTasks);
  return row ? *row->rewards : Items();
}

// The tasks are in the profile, which the reply carries.
void GetDailyTasksState(Player&) {}

// The set as a whole has no reward.
schema::TGetDailyTaskRewardResult GetDailyTaskReward(Player& player,
                                                     const schema::TGetDailyTaskRewardRequest& request,
                                                     schema::TGetDailyTaskRewardResponse& reply) {
  using enum schema::TGetDailyTaskRewardResult;
  if (request.collectSet) return not_available;
  auto task =
      FindRecord(player.Server().dailyTasksState->currentProgresses, &TDailyTaskProgress::id, request.id);
  TaskClaim claim = ClaimTask(task.get());
  if (claim != TaskClaim::Granted)
    return claim == TaskClaim::AlreadyTaken ? already_collected : not_available;
  player.seasonExpSource = task->id;
  reply.reward = Grant(player, DailyTaskRewards(player, task.get())).ReceivedText();
  return success;
}

auto ProgressDailyTaskAd(Player& player, schema::TProgressSpecialAdResponse& reply) {
  auto task = FindRecord(player.Server().dailyTasksState->currentProgresses, &TDailyTaskProgress::type,
                         schema::TDailyTaskType::special_ad);
  if (task) player.seasonExpSource = task->id;
  return WatchTaskAd(player, task.get(), AdLimit::DailyTask, DailyTaskRewards(player, task.get()), reply);
}

void MailDoneTasks(Player& player, const Rows<TDailyTaskPrefab>& except) {
  Items items;
  for (const auto& task : player.Server().dailyTasksState->currentProgresses)
    if (!FindRecord(except, &TDailyTaskPrefab::id, task->id) && ClaimTask(task.get()) == TaskClaim::Granted)
      std::ranges::move(DailyTaskRewards(player, task.get()), std::back_inserter(items));
  if (!items.empty())
    SendMail(player,
             {.type = schema::MailType::AdminResourcePack, .items = items, .templateKey = "DailyTasks"});
}

// The game shows only tasks that the running configuration has, so nobody could claim one that was taken out today.
// Without a season's progress, the letter waits for the next day, because its experience would be lost.
void MailDroppedTasks(Call& call, const std::string& account) {
  Player& player = call.PlayerOf(account);
  if (auto season = FindSeasonProgress(player))
    MailDoneTasks(player, FindRecords(player.prefabs.dailyTasks, &TDailyTaskPrefab::seasonId, season->id));
}

[[maybe_unused]] const bool dailyTaskCalls[] = {
    Answer<TRpcMethod::get_daily_tasks_state, GetDailyTasksState>(),
    Answer<TRpcMethod::get_daily_task_reward, GetDailyTaskReward>(),
    Answer<TRpcMethod::daily_tasks_progress_special_ad, ProgressDailyTaskAd>(),
    OnLogin(MailDroppedTasks),
};

}  // namespace

void RenewDailyTasks(Player& player) {
  MailDoneTasks(player, {});
  auto season = FindRunningSeason(player);
  schema::TDailyTasksState state{.refreshedTimestamp = player.timestamp,
                                 .currentProgresses = Rows<TDailyTaskProgress>(),
                                 .seasonId = season ? *season->seasonId : ""};
  std::vector<std::string> candidates;
  for (const auto& row :
       FindRecords(player.prefabs.dailyTasks, &schema::TDailyTaskPrefab::seasonId, state.seasonId)) {
    if (row->permanent)
      AddTask(player, state.currentProgresses, row->id);
    else
      candidates.push_back(row->id);
  }
  for (const std::string& id :
       DrawSome(candidates, player.prefabs.settingsGameplay->randomDailyTasksCount, player.random))
    AddTask(player, state.currentProgresses, id);
  player.Server().dailyTasksState = state;
}

}  // namespace zr
