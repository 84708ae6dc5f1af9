/*
 * Builds the view model of the season screen from the managers' current state. UpdateModel refills
 * only the selected tab's part, so the other part keeps what it held, and then refreshes what the
 * header and the tab marks need on every tab. The pass part is a flat list of cells, made by going
 * through the levels in order and appending the repeating plus rewards. Cells are told apart by
 * their pair of level and reward index, and the selection is found by that pair.
 */
#include "ui/screens/race_pass/seasons_screen_model.h"

#include <algorithm>

#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/daily_tasks_manager.h"
#include "meta/tasks/daily_tasks_service.h"
#include "meta/tasks/trial_tasks_service.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<SeasonsScreenTasksLocalization>;

namespace {

using PassCell = SeasonsScreenModel::ProgressItemModel;

// What the cells of regular and of plus levels have in common.
PassCell CellOfReward(const std::vector<SeasonLevels::Reward>& rewards, int level, int index) {
  // The index has to be within the rewards, as it isn't checked. The premium flag follows the
  // lock, while isOnPassTrack follows the reward's own premium flag and so doesn't change when a
  // pass is bought.
  const SeasonLevels::Reward& reward = rewards[index];
  return {.rewardIndex = index,
          .level = level,
          .rewardId = reward.reward,
          .collected = reward.collected,
          .locked = reward.isLocked,
          .hideLevel = index != 0,
          .exclusive = reward.exclusive,
          .premium = reward.isLocked,
          .isOnPassTrack = reward.premium,
          .sharesColumn = index == 1 && reward.premium && !rewards.front().premium};
}

// Adds one cell for each reward of the level at this position, which is an index into Levels() and
// not the level's number.
void AddRegularCells(std::vector<PassCell>& cells, SeasonsManager& seasons, int position) {
  const SeasonLevels::Level& level = seasons.LevelsInfo().Levels()[position];
  const std::optional<SeasonLevels::Level> following = seasons.LevelsInfo().NextLevelOrNull(position);
  const int passLevel = seasons.PassLevel();
  const bool isFirstLevel = level.level <= 1;
  const bool isReached = passLevel >= level.level || passLevel >= seasons.MaxLevelBeforePlus();
  // With pass level 6, levels 1 to 5 are full, level 6 shows SeasonExp divided by the exp of level
  // 7, and level 7 stays at 0. A last level without a following one, or one whose exp is 0, keeps
  // the plain value, which also avoids a division by zero.
  float fill = level.level < passLevel ? 1 : 0;
  if (level.level >= passLevel && isReached && following && following->exp > 0)
    fill = float(seasons.Progress().SeasonExp()) / float(following->exp);

  for (int index = 0; index < std::ssize(level.rewards); index++) {
    PassCell cell = CellOfReward(level.rewards, level.level, index);
    cell.levelLabel = std::to_string(level.level);
    cell.progress = fill;
    cell.isReached = isReached;
    cell.isSmall = index > 0 && !isFirstLevel;
    // Tells a big cell that a small one comes right after it. The first level is left out, because
    // none of its cells are small.
    cell.isNextSmall = !cell.isSmall && !isFirstLevel && level.rewards.size() > 1;
    cell.isCanGet = !cell.isSmall && level.level == passLevel + 1;
    // The further rewards of the first level go to the very front, before its first reward: with
    // two rewards the list starts with (1, 1), (1, 0) and then goes on with (2, 0).
    cells.insert(index > 0 && isFirstLevel ? cells.begin() : cells.end(), cell);
  }
}

void AddPlusCells(std::vector<PassCell>& cells, const SeasonsManager& seasons) {
  const std::vector<SeasonLevels::Reward>& rewards = seasons.LevelsInfo().PlusLevelRewards();
  for (int index = 0; index < std::ssize(rewards); index++) {
    PassCell& cell = cells.emplace_back(CellOfReward(rewards, SeasonsScreenModel::plusLevelIndex, index));
    cell.levelLabel = Format("{0}+", seasons.MaxLevelBeforePlus());
    // Replaces the flag copied from the reward: plus cells share a single collected state.
    cell.collected = seasons.IsPlusLevelPass();
    cell.hideProgress = true;
  }
}

void UpdateBattlePass(SeasonsScreenModel::BattlePassModel& pass, SeasonsManager& seasons,
                      SeasonsScreenModel::RewardPlace selected) {
  // Without a next level an empty one stands in, so the code below needs no null check; the
  // missing reward is logged.
  const SeasonLevels::Level next = seasons.LevelsInfo().NextLevel().value_or(SeasonLevels::Level());
  if (next.rewards.empty()) LogError("Seasons screen next reward not found");
  pass.nextReward = next.rewards.empty() ? "" : next.rewards.front().reward;
  pass.viewPagerImages = seasons.GetSliderImages(true);
  pass.endsTimestamp = seasons.EndOfSeasonTimeStamp();
  pass.passStatus = seasons.GetSeasonPassStatus();

  // The model is reused between updates, so cells of the last one have to go first.
  pass.progress.clear();
  for (int position = 0; position < std::ssize(seasons.LevelsInfo().Levels()); position++)
    AddRegularCells(pass.progress, seasons, position);
  // Must be counted between the two steps, since it marks where the plus cells begin.
  pass.rewardsCountBeforePlusLevels = int(pass.progress.size());
  AddPlusCells(pass.progress, seasons);

  // Only a negative level means that nothing was chosen: level 0 is a real place, that of the plus
  // cells.
  if (selected.first < 0) selected = {next.level, 0};
  for (PassCell& cell : pass.progress) {
    cell.selected = cell.Place() == selected;
    // Overrides the next level's reward set above, which stays only if no cell matches the
    // selection.
    if (cell.selected) pass.nextReward = cell.rewardId;
  }
}

void UpdateTasks(SeasonsScreenModel::TasksModel& tasks, bool isTrial,
                 const SeasonsScreenTasksLocalization& texts) {
  tasks.tasksType = isTrial ? SeasonTasksType::Trial : SeasonTasksType::Daily;
  tasks.title = isTrial ? texts.trialTasksTitleText : texts.dailyTasksTitleText;
  tasks.timer = isTrial ? TrialTasksService::CurrentNextTrialTimeSpan() : DailyTasksService::DailyTaskTimer();
  tasks.timerTemplate = isTrial ? texts.trialTasksNextTimerText : texts.dailyTasksTimerText;
  // A zero time means there is no next trial to count down to, so the end of the season is shown
  // instead.
  if (isTrial && tasks.timer == TimeSpan::zero()) {
    tasks.timer = SeasonsManager::Instance()->EndOfSeasonTimeSpan();
    tasks.timerTemplate = texts.trialTasksSeasonEndTimerText;
  }
}

}  // namespace

bool SeasonsScreenModel::TasksModel::HasTrialNotification() const {
  return std::ranges::any_of(trialTabs, &TasksTrialTabModel::hasNotification);
}

void SeasonsScreenModelHelper::UpdateModel(SeasonsScreenModel& model,
                                           const SeasonsScreenTasksLocalization& texts,
                                           SeasonsScreenModel::RewardPlace selectedReward) {
  using Tab = SeasonsScreenModel::Tab;
  SeasonsManager& seasons = *SeasonsManager::Instance();
  if (model.selectedTab == Tab::BattlePass)
    UpdateBattlePass(model.battlePass, seasons, selectedReward);
  else
    UpdateTasks(model.tasks, model.selectedTab == Tab::TrialTasks, texts);

  model.battlePass.title = seasons.Progress().SeasonId();
  model.battlePass.level = seasons.PassLevel();
  model.battlePass.expUntilNextLevel = seasons.LevelsInfo().GetExpToNextLevel();
  model.battlePass.hasNotification = seasons.HasSeasonPassNotification();
  model.tasks.hasDailyNotification = DailyTasksManager::Instance()->HasTasksNotification();
  // Rebuilt whichever tab is open, because the view hides the trial tab when this list is empty
  // and takes its notification from it.
  model.tasks.trialTabs.clear();
  for (const auto& trial : TrialTasksService::GetAllCurrentTrialPrefab())
    model.tasks.trialTabs.push_back({.id = trial->id,
                                     .title = trial->id,
                                     .isStarted = TasksServiceHelper::IsStarted(*trial),
                                     .hasNotification = seasons.Progress().HasTrialNotification(*trial->id)});
}

void SeasonsScreenTasksLocalization::Describe(FieldTable& table) {
  using T = SeasonsScreenTasksLocalization;
  table.Field("dailyTasksTitleText", &T::dailyTasksTitleText)
      .Field("dailyTasksTimerText", &T::dailyTasksTimerText);
  table.Field("trialTasksTitleText", &T::trialTasksTitleText);
  table.Field("trialTasksNextTimerText", &T::trialTasksNextTimerText);
  table.Field("trialTasksSeasonEndTimerText", &T::trialTasksSeasonEndTimerText);
}

}  // namespace zr
