/*
 * Draws the card of one day and handles what the player does with its tasks. SetDayIndex stores
 * the day and, if the widget is enabled, starts a repaint, in which the view draws the title,
 * state, badge and pooled task rows from the model. Setup gives the view the callbacks that its
 * rows use, so it has to run before any rows are drawn. Claims and ads go to the tasks manager,
 * whose callbacks lead to another repaint.
 */
#include "ui/screens/tasks/new_user_tasks_day_widget.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/localization/label_localizator.h"
#include "foundation/time/late_callback.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "platform/canvas/quick_taps.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/popups/notifications.h"
#include "ui/widgets/controls/accordion.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<NewUserTasksDayView>;
template struct Registered<NewUserTasksDayWidget>;

// --- the view ---

void NewUserTasksDayView::Init(NewUserTasksDayTaskItemView::Actions actions) {
  _actions = std::move(actions);
  // Opening the card hides its badge, and closing it brings the badge back.
  _accordionToggle->onValueChanged.Add(
      this, [this](bool isOpen) { SetActiveSafe(_notificationLayerView, !isOpen); });
}

void NewUserTasksDayView::SetOpen() {
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] {
    _accordionToggle->ChangeByPlayer(true);
    _accordionToggle->SkipTransition();
  });
}

void NewUserTasksDayView::Repaint(const NewUserTasksDayViewModel& model) {
  // Without a day the index below would be -1.
  if (model.dayIndex < 1) return;
  const int index = model.dayIndex - 1;
  _dayTitleText->SetText(model.dayIndex);
  // Day 3 takes entry 2 of the sprites and of the colours. The present sprite or colour is passed
  // along as the fallback.
  _backgroundImage->sprite = At(_backgroundImages, index, _backgroundImage->sprite);
  for (const Ref<Image>& image : {_headTitleSprite, _contentTitleSprite, _descriptionSprite})
    image->color = At(_spriteColors, index, image->color);

  RepaintState(model);
  _notificationLayerView->Repaint(false, false, model.notificationsCount);
  RepaintTasks(model.tasks);
}

void NewUserTasksDayView::RepaintState(const NewUserTasksDayViewModel& model) {
  using enum NewUserTasksDayViewModel::State;
  const auto state = model.dayState;
  // Each state shows one of these four objects. A state added to the enum would show none until it
  // gets a line here.
  SetActiveSafe(_lockedObject, state == Locked);
  SetActiveSafe(_timer, state == ComingSoon);
  SetActiveSafe(_tasksText, state == InProgress);
  SetActiveSafe(_completeTextObject, state == Complete);
  if (state == ComingSoon) _timer->SetTime(model.secondsBeforeOpen);
  if (state == InProgress) _tasksText->SetText(model.completedTasksCount, model.tasks.size());

  // Only an unlocked day can be opened. The others turn grey, by default at level 1 when locked
  // and 0.8 when coming soon.
  const bool isUnlocked = state == InProgress || state == Complete;
  _accordionToggle->interactable = isUnlocked;
  SetGrayscale(!isUnlocked, isUnlocked        ? 1
                            : state == Locked ? _grayscaleLevelForLocked
                                              : _grayscaleLevelForComingSoon);
}

// The first level counts until the view is hidden.
void NewUserTasksDayView::SetGrayscale(bool on, float level) {
  // The exchange marks the group as added and tells whether it already was. Later calls skip
  // AddGroup, level included, and just switch the grey on or off.
  if (!std::exchange(_hasGrayscaleGroup, true))
    _grayscale.AddGroup("", _grayscaleImages, _grayscaleLabels, _grayscaleShader, level, true);
  _grayscale.SetGrayscale("", on);
}

// What can be claimed comes first, and what has been comes last.
void NewUserTasksDayView::RepaintTasks(std::vector<NewUserTasksDayViewModel::Task> tasks) {
  using Task = NewUserTasksDayViewModel::Task;
  if (tasks.empty()) return;
  // False sorts before true: a claimable task has the key (false, false), an unfinished one
  // (false, true) and a rewarded one (true, false). The stable sort keeps the server's order
  // within each group. It works on a copy, so the model's order stays as it was.
  std::ranges::stable_sort(tasks, {},
                           [](const Task& task) { return std::pair(task.rewarded, !task.completed); });
  InitPoolOnce(_pool, _taskItemViewPrefab);
  // Rows are placed under the parent of the prefab.
  RepaintRows(_pool, _taskItemViewPrefab->Object().Parent(), tasks,
              [this](NewUserTasksDayTaskItemView& row, const Task& task) { row.Repaint(task, _actions); });
}

void NewUserTasksDayView::OnDisabled() {
  // Otherwise the next group would take the grey for the labels' own colours.
  if (std::exchange(_hasGrayscaleGroup, false)) _grayscale.SetGrayscale("", false);
  // With the flag reset above, the next repaint adds a new group and can give it another level.
  _grayscale.Clear();
}

void NewUserTasksDayView::OnDestroyed() { _pool.ReleaseAll(true); }

void NewUserTasksDayView::Describe(FieldTable& table) {
  using T = NewUserTasksDayView;
  table.Field("accordionToggle", &T::_accordionToggle).Field("backgroundImage", &T::_backgroundImage);
  table.Field("dayTitleText", &T::_dayTitleText)
      .Field("tasksText", &T::_tasksText)
      .Field("timer", &T::_timer);
  table.Field("lockedObject", &T::_lockedObject).Field("completeTextObject", &T::_completeTextObject);
  table.Field("taskItemViewPrefab", &T::_taskItemViewPrefab);
  table.Field("backgroundImages", &T::_backgroundImages).Field("spriteColors", &T::_spriteColors);
  table.Field("headTitleSprite", &T::_headTitleSprite).Field("contentTitleSprite", &T::_contentTitleSprite);
  table.Field("descriptionSprite", &T::_descriptionSprite)
      .Field("notificationLayerView", &T::_notificationLayerView);
  table.Field("grayscaleShader", &T::_grayscaleShader).Field("grayscaleImages", &T::_grayscaleImages);
  table.Field("grayscaleLabels", &T::_grayscaleLabels)
      .Field("grayscaleLevelForLocked", &T::_grayscaleLevelForLocked);
  table.Field("grayscaleLevelForComingSoon", &T::_grayscaleLevelForComingSoon);
}

// --- the widget ---

void NewUserTasksDayWidget::Setup() {
  // The handlers receive the task id and day as arguments, so one set of actions serves every row.
  View()->Init(
      {.onClaim = std::bind_front(&NewUserTasksDayWidget::OnClaim, this),
       .onAdSuccessShown = LateCallback<const std::string&, int, NewUserTasksDayTaskItemView::AdDone>(
           this, std::bind_front(&NewUserTasksDayWidget::OnAdSuccessShown, this)),
       .onGo = &TaskNavigation::GoToTask});
}

void NewUserTasksDayWidget::SetDayIndex(int day) {
  // The day is stored even while the widget is disabled; only the repaint is skipped then.
  ViewModel().dayIndex = day;
  RepaintIfShown();
}

void NewUserTasksDayWidget::RepaintIfShown() {
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

void NewUserTasksDayWidget::OnClaim(const std::string& taskId, int day) {
  // The next reward moves up under quick taps. After the last one they would press "Go".
  const std::vector<NewUserTasksDayViewModel::Task>& tasks = ViewModel().tasks;
  // The search runs over the model's order, not the sorted rows, yet finds the same task, because
  // the stable sort keeps claimable tasks in sequence. With A claimable, B unfinished and C
  // claimable, the rows are A, C, B and the last claimable is C in both. It comes before the claim
  // is sent, while this task still counts as unclaimed.
  const auto last = std::ranges::find_if(std::views::reverse(tasks),
                                         [](const auto& task) { return task.completed && !task.rewarded; });
  if (last != tasks.rend() && last->taskId == taskId) QuickTaps::End();
  NewUserTasksManager::Instance()->ClaimTaskReward(taskId, day,
                                                   LateCallback<>(this, [this] { RepaintIfShown(); }));
}

void NewUserTasksDayWidget::OnAdSuccessShown(const std::string& taskId, int day,
                                             NewUserTasksDayTaskItemView::AdDone onDone) {
  // The widget may be gone when the answer comes, so the lambda holds a Ref and tests it instead
  // of using a bare this. onDone is held by copy and is called first in either case.
  const auto onSuccess = [onDone, self = Ref(this)] {
    onDone(nullptr);
    if (self) self->RepaintIfShown();
  };
  // onDone also serves as the failure callback. It then receives the error, and nothing is
  // repainted.
  NewUserTasksManager::Instance()->ProgressTaskAd(taskId, day, onSuccess, onDone);
}

}  // namespace zr
