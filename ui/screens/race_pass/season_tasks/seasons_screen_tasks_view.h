/*
 * Declares the task page of the season's screen in layers: the page itself, its row of trial tabs,
 * and the toggle for one trial. The page gets services, callbacks and a model from the screen and
 * hands them on to the list and the tabs. For the page and the tabs alike, Init comes before
 * Repaint.
 */
#pragma once

#include <functional>
#include <string>

#include "ui/framework/lists/toggles.h"
#include "ui/screens/race_pass/season_tasks/season_tasks_list.h"

namespace zr {

class UITimer;

// The tab of one trial. It can't be chosen while it is locked.
class SeasonsScreenTasksTrialTabToggle : public UIGeneralToggle {
 public:
  void SetLocked(bool locked, bool updateView);

  void UpdateView() override;
  void HandlePointerClick() override;
  static void Describe(FieldTable& table);

 private:
  std::string _lockedTitlePrefix;
  // This and the prefix are filled through Describe, while _isLocked is set by SetLocked alone.
  Ref<SceneObject> _lockedGo;
  bool _isLocked = false;
};

class SeasonsScreenTasksTrialTabsView : public Component {
 public:
  using OnSwitchTab = std::function<void(const std::string& trialId)>;

  void Init(OnSwitchTab onSwitchTab);
  void Repaint(const SeasonsScreenModel::TasksModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<ToggleBaseGroup> _toggleBaseGroup;
  Ref<SeasonsScreenTasksTrialTabToggle> _itemViewPrefab;
  Ref<SceneObject> _listTransform, _itemCache;
  UIPool<SeasonsScreenTasksTrialTabToggle> _pool;
  // Called when the toggle group reports a selection, so Init must have set it by then: calling an
  // empty std::function throws.
  OnSwitchTab _onSwitchTab;
};

// The page of both task tabs of the season's screen.
class SeasonsScreenTasksView : public Component {
 public:
  void Init(Ref<DailyTasksService> dailyTasksService, Ref<TrialTasksService> trialTasksService,
            SeasonTasksListWidget::Host host, std::function<void()> onTimeEnds,
            SeasonsScreenTasksTrialTabsView::OnSwitchTab onSwitchTrailTab);
  void Repaint(const SeasonsScreenModel::TasksModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _labelTitle;
  Ref<UITimer> _timer;
  Ref<SeasonsScreenTasksTrialTabsView> _tasksTrialTabsView;
  Ref<SeasonTasksListWidget> _tasksListWidget;
  // Kept because the timer is given it anew on each repaint.
  std::function<void()> _onTimeEnds;
};

}  // namespace zr
