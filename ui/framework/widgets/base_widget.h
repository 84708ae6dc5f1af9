#pragma once

#include <vector>

#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "ui/framework/screens/screen_entity.h"

namespace zr {

class WidgetViewModel : public IScreenEntityViewModel {};

// Computes the view model from the game's state.
template <class TModel>
class WidgetViewModelHelper {
 public:
  virtual ~WidgetViewModelHelper() = default;
  virtual void UpdateModel(TModel&) {}
};

class BaseWidgetView : public Component {};

// Holds the controls and writes the view model into them.
template <class TModel>
class WidgetViewOf : public BaseWidgetView {
 public:
  virtual void Repaint(const TModel& model) = 0;
};

// A self-contained piece of interface inside a screen.
class BaseWidget : public Component, public IScreenEntity {
 public:
  void Init() {
    if (_isInitialized) return;
    Setup();
    _isInitialized = true;
  }
  bool IsInitialized() const { return _isInitialized; }

  virtual IScreenEntityViewModel* GetViewModel() = 0;
  virtual std::vector<IScreenEntity*> GetChildScreenEntities() { return {}; }
  virtual void Setup() {}     // once
  virtual void Shutdown() {}  // when it is destroyed
  // Drops the repaint that runs and starts anew; its first step runs inside the call.
  virtual void StartRepaintAsync() {
    StopAllRoutines();
    StartRoutine(RepaintAsync());
  }

  SceneObject& EntityObject() const override { return Object(); }
  void OnDestroyed() override { Shutdown(); }

 private:
  bool _isInitialized = false;
};

// class FuelWidget : public WidgetOf<FuelViewModel, FuelViewModelHelper, FuelView>
template <class TModel, class TModelHelper, class TView>
class WidgetOf : public BaseWidget {
 public:
  static void Describe(FieldTable& table) { table.Field("view", &WidgetOf::_view, "here"); }

  void SetView(Ref<BaseWidgetView> view) { _view = view; }
  // None when it is another kind of view.
  Ref<TView> View() const { return dynamic_cast<TView*>(_view.Get()); }
  TModel& ViewModel() { return _viewModel; }
  TModelHelper& ViewModelHelper() { return _viewModelHelper; }
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }

  Routine RepaintAsync() override {
    _viewModelHelper.UpdateModel(_viewModel);
    if (Ref<TView> view = View()) view->Repaint(_viewModel);
    co_return;
  }

 private:
  Ref<BaseWidgetView> _view;
  TModel _viewModel;
  TModelHelper _viewModelHelper;
};

// Set up when it is first shown, repainted each time it is shown.
template <class TModel, class TModelHelper, class TView>
class BaseAutoInitWidget : public WidgetOf<TModel, TModelHelper, TView> {
 public:
  void OnEnabled() override {
    this->Init();
    this->StartRepaintAsync();
  }
};

// In addition repainted once a second of real time.
template <class TModel, class TModelHelper, class TView>
class BaseAutoUpdateWidget : public BaseAutoInitWidget<TModel, TModelHelper, TView> {
 public:
  static void Describe(FieldTable& table) {
    WidgetOf<TModel, TModelHelper, TView>::Describe(table);
    table.Field("updateDelay", &BaseAutoUpdateWidget::_updateDelay);
  }

  virtual void OnAutoUpdate() { this->StartRepaintAsync(); }

  void OnFrame() override {
    if (!this->IsInitialized() || Time::RealNow() - _lastCheckTimestamp <= _updateDelay) return;
    _lastCheckTimestamp = Time::RealNow();
    OnAutoUpdate();
  }

 private:
  float _updateDelay = 1;          // seconds of real time
  double _lastCheckTimestamp = 0;  // real time
};

}  // namespace zr
