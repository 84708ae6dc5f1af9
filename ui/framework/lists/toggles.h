#pragma once

#include <any>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/controls/toggle.h"

namespace zr {

class NotificationLayerView;
class ToggleBaseGroup;

// The game's own toggles: clicked on and off, or one of a group. They only decide how the two states look.
class ToggleBase : public Component, public PointerClickHandler {
 public:
  static void Describe(FieldTable& table) { table.Field("group", &ToggleBase::_group, "none"); }

  Notification<bool, const std::any&> OnToggle;  // raised by clicks only
  std::any ToggleData;                           // handed over with it

  bool IsOn() const { return _isOn; }
  void SetIsOn(bool on);
  void SetGroup(Ref<ToggleBaseGroup> group) { _group = group; }
  virtual void UpdateView() = 0;
  virtual void HandlePointerClick();
  void OnPointerClick(PointerEvent&) override { HandlePointerClick(); }
  void OnEnabled() override { UpdateView(); }

 private:
  Ref<ToggleBaseGroup> _group;
  bool _isOn = false;
};

// One selection among its toggles.
class ToggleBaseGroup : public Component {
 public:
  static void Describe(FieldTable& table);

  Notification<int, const std::any&> OnSelected;  // also when the selected toggle is clicked again

  void SetToggles(std::vector<Ref<ToggleBase>> toggles);  // the old ones lose all their listeners
  void Select(int index);                                 // outside the range: none
  void Select(Ref<ToggleBase> toggle);
  const std::vector<Ref<ToggleBase>>& Toggles() const { return _toggles; }

  void OnStarted() override;

 private:
  void Listen();
  void OnToggled(bool on, const std::any& data);
  std::vector<Ref<ToggleBase>> _toggles;
};

class SimpleToggle : public ToggleBase {
 public:
  static void Describe(FieldTable& table);
  void UpdateView() override;

 private:
  Ref<Image> _image;
  Ref<Label> _label;
  Color _normalColor, _toggleColor;  // while on, while off
};

class UICommonToggle : public ToggleBase {
 public:
  static void Describe(FieldTable& table);
  void UpdateView() override;
  void ShowNotification(bool show);
  Ref<zr::Label> GetLabel() const { return _label; }

 private:
  std::vector<Ref<SceneObject>> _showObjects, _hideObjects;
  Ref<zr::Label> _label;
  Color _normalColor, _toggleColor;  // while off, while on
  Ref<SceneObject> _notification;
  bool _showNotification = false;
};

class UIGeneralToggle : public ToggleBase {
 public:
  static void Describe(FieldTable& table);
  void UpdateView() override;
  void ShowNotification(bool shown, bool free = false);
  void SetTitle(std::string title) { SetTitle({}, std::move(title)); }  // localisation keys
  void SetTitle(const std::string& prefix, std::string title);
  void SetTitlePrefix(const std::string& prefix) { SetTitle(prefix, _title); }

 private:
  Ref<Image> _background, _icon, _frame;
  Ref<Label> _text;
  Color _backgroundIsOnColor, _backgroundIsOffColor, _contentIsOnColor, _contentIsOffColor, _frameIsOnColor,
      _frameIsOffColor;
  Ref<Animator> _animator;
  Ref<SceneObject> _notification;
  Ref<NotificationLayerView> _notificationLayer;
  std::string _title;
  bool _showNotification = false;
};

// --- on the canvas's own toggles ---

template <class T>
class IUIEnumToggle {
 public:
  virtual ~IUIEnumToggle() = default;
  virtual T CurrentType() const = 0;
  virtual Toggle& GetToggle() = 0;
};

// Stands for one value of an enumeration.
template <class T>
class UIEnumToggle : public Toggle, public IUIEnumToggle<T> {
 public:
  static void Describe(FieldTable& table) {
    Toggle::Describe(table);
    table.Field("currentType", &UIEnumToggle::_currentType);
  }
  T CurrentType() const override { return _currentType; }
  Toggle& GetToggle() override { return *this; }

 private:
  T _currentType{};
};

template <class T>
class UIEnumToggleGroup : public ToggleGroup {
 public:
  Notification<T, T> onSelectedChanged;  // the previous and the new value

  T SelectedEnum() const { return _selectedEnum; }
  // Before the group is created it only remembers the value.
  void SetActiveEnum(T value) {
    if (!_inited) {
      _selectedEnum = value;
      _preselected = true;
      return;
    }
    for (const Ref<IUIEnumToggle<T>>& toggle : _enumToggles)
      if (toggle->CurrentType() == value) toggle->GetToggle().ChangeByPlayer(true);
  }

  void OnCreated() override {
    _enumToggles = this->Object().template GetAllInChildren<IUIEnumToggle<T>>(true);
    // The first that is on wins, unless a value was asked for.
    for (size_t i = _enumToggles.size(); i-- > 0;) {
      IUIEnumToggle<T>& toggle = *_enumToggles[i];
      if (toggle.GetToggle().IsOn() && !_preselected) _selectedEnum = toggle.CurrentType();
      toggle.GetToggle().onValueChanged.Add(this, [this, &toggle](bool on) {
        if (!on || toggle.CurrentType() == _selectedEnum) return;
        T previous = std::exchange(_selectedEnum, toggle.CurrentType());
        onSelectedChanged.SafetyInvoke(previous, _selectedEnum);
      });
    }
    _inited = true;
    SetActiveEnum(_selectedEnum);
  }

 private:
  std::vector<Ref<IUIEnumToggle<T>>> _enumToggles;
  T _selectedEnum{};
  bool _inited = false, _preselected = false;
};

// Drives an animator with the triggers "Highlighted" (on), "Normal" (off), "Pressed" and "Disabled".
class UIToggleAnimation : public Component, public PointerDownHandler, public PointerExitHandler {
 public:
  static void Describe(FieldTable&) {}

  void DisableToggle() { SetInteractable(false); }
  void EnableToggle() { SetInteractable(true); }

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerExit(PointerEvent& event) override;

 private:
  void SetInteractable(bool interactable);
  void Repaint(bool force);
  Ref<Toggle> _toggle;
  Ref<Animator> _animator;
  bool _prevValue = false, _inited = false;
};

// A button that switches to its content.
class UITab : public Component {
 public:
  static void Describe(FieldTable& table);

  void AddOnClick(const Living* owner, std::function<void(UITab&)> action);
  void SetActive(bool active);
  void SetActiveAnim() { SwitchTrigger("inactive", "active"); }
  void SetInActiveAnim() { SwitchTrigger("active", "inactive"); }
  void ResetAnim();

  void OnDestroyed() override;

 private:
  void SwitchTrigger(std::string_view off, std::string_view on);
  Ref<Button> _button;
  Ref<Animator> _animator;  // may be missing
  Ref<SceneObject> _active, _inactive, _content;
};

class UITabs : public Component {
 public:
  static void Describe(FieldTable& table);

  Ref<UITab> Current() const { return _currentTab; }
  void SetActive(bool active);  // the whole bar
  void Reset();                 // the first tab
  void SelectTab(Ref<UITab> tab, bool resetAll = false);
  void SetTab(Ref<UITab> tab, bool active);

  void OnCreated() override;
  void OnEnabled() override { SelectTab(_currentTab, true); }

 private:
  std::vector<Ref<UITab>> _tabs;
  Ref<SceneObject> _tabsParent;
  Ref<UITab> _currentTab;
};

}  // namespace zr
