/*
 * Declares the card of one day as a pair: a view that draws the model it is handed, and a widget
 * that stores the day, starts repaints and answers what the task rows report. Between repaints the
 * view keeps its row pool, the actions and a grayscale group that lasts until it is disabled.
 */
#pragma once

#include <memory>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/screens/tasks/new_user_task_item_view.h"

namespace zr {

class AccordionToggle;
class NotificationLayerView;
class UITimer;

// The card of one day, which opens sideways to show its tasks: ui/tasks/day.
class NewUserTasksDayView : public WidgetViewOf<NewUserTasksDayViewModel> {
 public:
  // Call this before tasks are drawn, since each row gets its callbacks from the stored actions.
  void Init(NewUserTasksDayTaskItemView::Actions actions);
  void Repaint(const NewUserTasksDayViewModel& model) override;
  void SetOpen();  // in the next frame, without the animation

  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintState(const NewUserTasksDayViewModel& model);
  // Takes a copy because it sorts the tasks for display.
  void RepaintTasks(std::vector<NewUserTasksDayViewModel::Task> tasks);
  void SetGrayscale(bool on, float level);

  // --- settings ---
  Ref<AccordionToggle> _accordionToggle;
  Ref<Image> _backgroundImage;
  Ref<FormatLabel> _dayTitleText, _tasksText;
  Ref<UITimer> _timer;
  Ref<SceneObject> _lockedObject, _completeTextObject;
  Ref<NewUserTasksDayTaskItemView> _taskItemViewPrefab;
  // Entry 0 belongs to day 1.
  std::vector<std::shared_ptr<Sprite>> _backgroundImages;  // by day, like the colours
  std::vector<Color> _spriteColors;
  Ref<Image> _headTitleSprite, _contentTitleSprite, _descriptionSprite;
  Ref<NotificationLayerView> _notificationLayerView;
  std::shared_ptr<Shader> _grayscaleShader;  // none: the interface's own
  std::vector<Ref<Image>> _grayscaleImages;
  std::vector<Ref<Label>> _grayscaleLabels;
  float _grayscaleLevelForLocked = 1, _grayscaleLevelForComingSoon = 0.8f;

  // --- state ---
  UIGrayscaleController _grayscale;
  // True from the first SetGrayscale until OnDisabled, so that no second group is added meanwhile.
  bool _hasGrayscaleGroup = false;
  NewUserTasksDayTaskItemView::Actions _actions;
  // Rows are reused across repaints and released in OnDestroyed, not when the card is merely
  // disabled.
  UIPool<NewUserTasksDayTaskItemView> _pool;
};

class NewUserTasksDayWidget : public BaseAutoInitWidget<NewUserTasksDayViewModel,
                                                        NewUserTasksDayViewModelHelper, NewUserTasksDayView> {
 public:
  // Days count from 1; with 0 neither the model nor the card is updated.
  void SetDayIndex(int day);
  void SetOpen() { View()->SetOpen(); }

  void Setup() override;

 private:
  void OnClaim(const std::string& taskId, int day);
  void OnAdSuccessShown(const std::string& taskId, int day, NewUserTasksDayTaskItemView::AdDone onDone);
  void RepaintIfShown();
};

}  // namespace zr
