/*
 * Shows the days of tasks as a scrolling row and, unless the player comes back to it, opens the
 * last unlocked day and scrolls to it. OnShow fills the view model and subscribes to task updates,
 * and RepaintAsync paints the row from that model. If the tasks are no longer available, the
 * repaint shows a message and closes the screen instead.
 */
#include "ui/screens/tasks/new_user_tasks_screen.h"

#include <numeric>

#include "foundation/containers/lists.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/tasks/new_user_tasks_day_widget.h"

namespace zr {

template struct Registered<NewUserTasksView>;
template struct Registered<NewUserTasksScreen>;

// On the way back the view neither opens nor centres a day, so the player finds the row as he left
// it.
void NewUserTasksViewModelHelper::UpdateModel(NewUserTasksViewModel& model, bool isBackNavigation) {
  model.lastDayIndex = NewUserTasksManager::daysCount;
  model.lastUnlockedDayIndex = NewUserTasksManager::GetLastUnlockedDay();
  model.centerOnLastUnlockedDay = !isBackNavigation;
}

void NewUserTasksView::Repaint(const NewUserTasksViewModel& model) {
  std::vector<int> days(model.lastDayIndex);
  // Fills in day numbers, not indices: a last day of 7 gives 1 to 7.
  std::iota(days.begin(), days.end(), 1);
  InitPoolOnce(_pool, _dayWidgetPrefab, _dayWidgetsRoot->Parent());
  const auto cells = RepaintRows(_pool, _dayWidgetsRoot, days,
                                 [](NewUserTasksDayWidget& cell, int day) { cell.SetDayIndex(day); });

  // Day 3 sits in cell 2. The check that follows covers a day without a cell.
  const Ref<NewUserTasksDayWidget> today = At(cells, model.lastUnlockedDayIndex - 1);
  if (!model.centerOnLastUnlockedDay || !today) return;
  today->SetOpen();
  CenterOnDay(today);
}

// Waits two frames, because the target is worked out from the day's rectangle, which isn't final
// right after the rows are painted and the day is opened. The velocity is cleared first, or a
// scroll still under way would carry the row off its new position.
void NewUserTasksView::CenterOnDay(Ref<NewUserTasksDayWidget> day) {
  CoroutineStarter::InvokeAfterFrames(day.Get(), 2, [this, day] {
    _daysScroll->velocity = {};
    _daysScroll->content->anchoredPosition = UIHelper::GetScrollCenterPosition(
        day->Get<AnchoredRect>(), _daysScroll, _autoScrollAnchor, true, _autoScrollShift);
  });
}

void NewUserTasksView::OnDestroyed() { _pool.ReleaseAll(true); }

void NewUserTasksView::Describe(FieldTable& table) {
  using T = NewUserTasksView;
  table.Field("daysScroll", &T::_daysScroll).Field("dayWidgetsRoot", &T::_dayWidgetsRoot);
  table.Field("dayWidgetPrefab", &T::_dayWidgetPrefab).Field("autoScrollAnchor", &T::_autoScrollAnchor);
  table.Field("autoScrollShift", &T::_autoScrollShift);
}

// Uses OnHide as a plain unsubscribe, so anything added there also runs each time the screen is
// shown.
void NewUserTasksScreen::OnShow(bool isBackNavigation) {
  NewUserTasksViewModelHelper::UpdateModel(_viewModel, isBackNavigation);
  OnHide();  // it is shown again, without having been hidden, when a popup closes
  NewUserTasksManager::onTasksUpdated.Add(this, &NewUserTasksScreen::OnTasksUpdated);
}

void NewUserTasksScreen::OnHide() {
  NewUserTasksManager::onTasksUpdated.Remove(this, &NewUserTasksScreen::OnTasksUpdated);
}

// Checks on each repaint, not just on opening, because the tasks may end while the screen is up.
// In that case the row isn't painted at all.
Routine NewUserTasksScreen::RepaintAsync() {
  if (!NewUserTasksManager::IsTasksAvailable()) {
    NotificationService::Instance()->ShowMessage("These tasks are over.", true);
    Close();
    co_return;
  }
  _view->Repaint(_viewModel);
  co_await NextFrame();  // so that the screen stays hidden until today's column is in its place
}

void NewUserTasksScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &NewUserTasksScreen::_view);
}

}  // namespace zr
