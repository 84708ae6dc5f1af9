#pragma once

#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class NewUserTasksDayWidget;
class ScrollView;

// Days count from 1.
struct NewUserTasksViewModel : ScreenViewModel {
  int lastDayIndex = 0, lastUnlockedDayIndex = 1;
  bool centerOnLastUnlockedDay = false;
};

struct NewUserTasksViewModelHelper {
  static void UpdateModel(NewUserTasksViewModel& model, bool isBackNavigation);
};

// The row of days. Each day, and the bar of points, is a widget that keeps itself up to date.
class NewUserTasksView : public Component {
 public:
  void Repaint(const NewUserTasksViewModel& model);
  void CenterOnDay(Ref<NewUserTasksDayWidget> day);  // once the layout has settled

  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Ref<ScrollView> _daysScroll;
  Ref<SceneObject> _dayWidgetsRoot;
  Ref<NewUserTasksDayWidget> _dayWidgetPrefab;
  float _autoScrollAnchor = 0.5f;  // share of the view's width
  Vec2 _autoScrollShift;           // canvas units
  UIPool<NewUserTasksDayWidget> _pool;
};

// A new player's seven days of tasks, and the rewards for the points that they earn.
class NewUserTasksScreen : public SimpleScreen<NewUserTasksScreen> {
 public:
  static Ref<NewUserTasksScreen> Open() { return OpenAsync(); }
  static Ref<NewUserTasksScreen> Show() { return Open(); }

  using SimpleScreen::OnShow;
  void OnShow(bool isBackNavigation) override;
  void OnHide() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  void OnTasksUpdated() {
    if (IsActiveAndEnabled()) StartRepaintAsync();  // a change of scenes hides it without OnHide
  }

  Ref<NewUserTasksView> _view;
  NewUserTasksViewModel _viewModel;
};

}  // namespace zr
