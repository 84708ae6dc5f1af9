#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "platform/content/resources.h"
#include "schema/types/seasons.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

enum class SeasonTasksType { Daily, Trial };

// The text keys of the two task tabs. In those of the timers, {0} is the time.
struct SeasonsScreenTasksLocalization : Asset {
  std::string dailyTasksTitleText = "Daily tasks", dailyTasksTimerText = "New tasks in {0}";
  std::string trialTasksTitleText = "Trials", trialTasksNextTimerText = "Next trial in {0}";
  std::string trialTasksSeasonEndTimerText = "Season ends in {0}";

  static void Describe(FieldTable& table);
};

struct SeasonsScreenModel : ScreenViewModel {
  enum class Tab { BattlePass, DailyTasks, TrialTasks };
  using RewardPlace = std::pair<int, int>;  // the level, and the reward's index within it

  static constexpr int plusLevelIndex = 0;  // the level of the cells that repeat after the last regular one

  // One reward on the track. A level's first reward is a big cell, and its further ones are small.
  struct ProgressItemModel {
    int rewardIndex = 0, level = 0;
    std::string levelLabel;
    float progress = 0;  // 0..1, towards the level after this one
    std::string rewardId;
    bool collected = false, locked = false, isSmall = false, isNextSmall = false, isReached = false;
    bool isCanGet = false;  // its level is the next one, which can be bought
    bool hideLevel = false, hideProgress = false, selected = false, exclusive = false, premium = false;
    bool isOnPassTrack = false;  // it takes a pass, whether or not the player has one
    bool sharesColumn = false;   // it stands below its level's free reward

    RewardPlace Place() const { return {level, rewardIndex}; }
  };

  struct BattlePassModel {
    bool hasNotification = false;
    std::string nextReward;
    std::vector<std::string> viewPagerImages;
    int endsTimestamp = 0;  // Unix seconds
    int level = 0, expUntilNextLevel = 0;
    std::vector<ProgressItemModel> progress;
    int rewardsCountBeforePlusLevels = 0;
    schema::TSeasonPassStatus passStatus = schema::TSeasonPassStatus::SeasonPassBasic;
    std::string title;
  };

  struct TasksTrialTabModel {
    std::string id, title;
    bool isStarted = false, hasNotification = false;
  };

  struct TasksModel {
    bool hasDailyNotification = false;
    std::string title;
    TimeSpan timer{};
    std::string timerTemplate;
    SeasonTasksType tasksType = SeasonTasksType::Daily;
    std::string selectedTrialId;
    std::vector<TasksTrialTabModel> trialTabs;

    bool HasTrialNotification() const;
  };

  Tab selectedTab = Tab::BattlePass;
  BattlePassModel battlePass;
  TasksModel tasks;
};

// Fills the selected tab's part of the model, and what the header shows on every tab.
struct SeasonsScreenModelHelper {
  // While `selectedReward` has a negative level, the first reward of the next level counts as selected.
  static void UpdateModel(SeasonsScreenModel& model, const SeasonsScreenTasksLocalization& texts,
                          SeasonsScreenModel::RewardPlace selectedReward);
};

}  // namespace zr
