/*
 * Paints the season's task page: a title, a timer, the list of tasks and, for trials, a row of
 * tabs with one toggle for each trial. Init has to run before Repaint, as it stores the callbacks
 * and prepares the pool that repainting uses. Data comes down from one tasks model, and a selected
 * tab sends its trial id back up through the switch callback, after which the owner repaints the
 * page.
 */
#include "ui/screens/race_pass/season_tasks/seasons_screen_tasks_view.h"

#include "foundation/localization/localization.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<SeasonsScreenTasksTrialTabToggle>;
template struct Registered<SeasonsScreenTasksTrialTabsView>;
template struct Registered<SeasonsScreenTasksView>;

// With updateView false only the flag changes: clicks obey it at once, while the prefix and the
// lock object stay as they are until the next UpdateView.
void SeasonsScreenTasksTrialTabToggle::SetLocked(bool locked, bool updateView) {
  _isLocked = locked;
  if (updateView) UpdateView();
}

void SeasonsScreenTasksTrialTabToggle::UpdateView() {
  UIGeneralToggle::UpdateView();
  // The unlocked case sets an empty prefix, because a pooled tab may have shown a locked trial
  // before.
  SetTitlePrefix(_isLocked ? _lockedTitlePrefix : "");
  SetActiveSafe(_lockedGo, _isLocked);
}

void SeasonsScreenTasksTrialTabToggle::HandlePointerClick() {
  // A click on a locked tab doesn't reach the base class, so it can't select the tab.
  if (!_isLocked) UIGeneralToggle::HandlePointerClick();
}

void SeasonsScreenTasksTrialTabToggle::Describe(FieldTable& table) {
  using T = SeasonsScreenTasksTrialTabToggle;
  UIGeneralToggle::Describe(table);
  table.Field("lockedTitlePrefix", &T::_lockedTitlePrefix).Field("lockedGo", &T::_lockedGo);
}

void SeasonsScreenTasksTrialTabsView::Init(OnSwitchTab onSwitchTab) {
  _onSwitchTab = std::move(onSwitchTab);
  InitPoolOnce(_pool, _itemViewPrefab, _itemCache);
}

void SeasonsScreenTasksTrialTabsView::Repaint(const SeasonsScreenModel::TasksModel& model) {
  const auto tabs = RepaintRows(
      _pool, _listTransform, model.trialTabs,
      [&](SeasonsScreenTasksTrialTabToggle& tab, const SeasonsScreenModel::TasksTrialTabModel& trial) {
        // The group hands this value back in OnSelected, where any_cast expects exactly a
        // std::string and throws on another type.
        tab.ToggleData = trial.id;
        tab.SetGroup(_toggleBaseGroup);
        tab.SetIsOn(trial.id == model.selectedTrialId);
        tab.SetTitle(trial.title);
        tab.SetLocked(!trial.isStarted, true);
        tab.ShowNotification(trial.hasNotification);
      });
  // Each repaint adds a handler, so the old one has to go first; otherwise one tap after three
  // repaints would be reported three times.
  _toggleBaseGroup->OnSelected.RemoveAll();
  _toggleBaseGroup->OnSelected.Add(
      this, [this](int, const std::any& id) { _onSwitchTab(std::any_cast<std::string>(id)); });
  _toggleBaseGroup->SetToggles({tabs.begin(), tabs.end()});
}

void SeasonsScreenTasksTrialTabsView::Describe(FieldTable& table) {
  using T = SeasonsScreenTasksTrialTabsView;
  table.Field("toggleBaseGroup", &T::_toggleBaseGroup).Field("itemViewPrefab", &T::_itemViewPrefab);
  table.Field("listTransform", &T::_listTransform).Field("itemCache", &T::_itemCache);
}

void SeasonsScreenTasksView::Init(Ref<DailyTasksService> dailyTasksService,
                                  Ref<TrialTasksService> trialTasksService, SeasonTasksListWidget::Host host,
                                  std::function<void()> onTimeEnds,
                                  SeasonsScreenTasksTrialTabsView::OnSwitchTab onSwitchTrailTab) {
  _tasksListWidget->Init(dailyTasksService, trialTasksService, std::move(host));
  _onTimeEnds = std::move(onTimeEnds);
  _tasksTrialTabsView->Init(std::move(onSwitchTrailTab));
}

void SeasonsScreenTasksView::Repaint(const SeasonsScreenModel::TasksModel& model) {
  const bool isTrial = model.tasksType == SeasonTasksType::Trial;
  _labelTitle->text = Localize(model.title);
  _timer->Init(model.timer, model.timerTemplate, _onTimeEnds);
  _tasksListWidget->Repaint(model.tasksType, model.selectedTrialId);
  // Daily tasks have no tabs, so the row is hidden and keeps its old content until a trial page is
  // painted again.
  SetActiveSafe(_tasksTrialTabsView, isTrial);
  if (isTrial) _tasksTrialTabsView->Repaint(model);
}

void SeasonsScreenTasksView::Describe(FieldTable& table) {
  using T = SeasonsScreenTasksView;
  table.Field("labelTitle", &T::_labelTitle).Field("timer", &T::_timer);
  table.Field("tasksTrialTabsView", &T::_tasksTrialTabsView).Field("tasksListWidget", &T::_tasksListWidget);
}

}  // namespace zr
