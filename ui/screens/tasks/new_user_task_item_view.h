/*
 * Declares the row for a single task and the callbacks through which it reports claims, watched
 * ads and navigation. The owner passes them in with each repaint, so the row stores no pointer to
 * its owner.
 */
#pragma once

#include <exception>
#include <functional>
#include <string>

#include "ui/screens/tasks/new_user_tasks_day_model.h"

namespace zr {

class Button;
class FormatLabel;
class Label;
class UIDoneMark;
class UIResourcesHolder;
class UIRewardCarPart;
class UIRewardCurrency;
class WatchAdButton;

// One task of a new player, with the one button that fits its state: ui/tasks/task.
class NewUserTasksDayTaskItemView : public Component {
 public:
  using Task = NewUserTasksDayViewModel::Task;
  using AdDone = std::function<void(const std::exception*)>;

  struct Actions {
    std::function<void(const std::string& taskId, int day)> onClaim;
    // AdDone is called with null once the progress has gone through.
    std::function<void(const std::string& taskId, int day, AdDone)> onAdSuccessShown;
    std::function<void(schema::TDailyTaskType, schema::DailyTaskScreen)> onGo;
  };

  void Repaint(const Task& task, const Actions& actions);

  static void Describe(FieldTable& table);

 private:
  // Shows at most one of the reward widgets below, and none for a reward it can't draw.
  void RepaintReward(const std::string& reward);
  void RepaintButtons(const Task& task, const Actions& actions);

  // _countLabel takes two values, the current and then the needed one.
  Ref<FormatLabel> _pointsLabel, _countLabel;
  Ref<UIRewardCurrency> _rewardCurrency;
  Ref<UIResourcesHolder> _rewardTools, _rewardTierBlueprints, _rewardClassMaterials;
  Ref<UIRewardCarPart> _rewardCarUpgradeParts;
  Ref<Label> _descriptionLabel;
  Ref<Button> _buttonGo, _buttonClaim;
  Ref<WatchAdButton> _buttonAdsClaim;
  Ref<UIDoneMark> _doneMark;
};

}  // namespace zr
