#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/canvas/layout.h"
#include "ui/framework/lists/toggles.h"

// Components that make a control, or its place in a layout, look as its state demands.

namespace zr {

// A two-state switch. Each state shows and hides some objects and colours some labels.
class UISwitchToggle : public ToggleBase {
 public:
  struct LabelColor {
    Ref<Graphic> label;
    Color color;
    static void Describe(FieldTable& table);
  };
  struct ToggleState {
    std::vector<Ref<SceneObject>> showObjects, hideObjects;
    std::vector<LabelColor> labels;
    static void Describe(FieldTable& table);
  };

  void UpdateView() override;
  void ShowNotification(bool show);
  static void Describe(FieldTable& table);

 private:
  ToggleState _onState, _offState;
  Ref<SceneObject> _notification;  // may be missing
  bool _showNotification = false;
};

// Mirrors the toggle on its object into a flag of the animator there.
class UIAnimationToggle : public Component {
 public:
  void OnCreated() override { Get<Toggle>()->onValueChanged.Add(this, &UIAnimationToggle::Show); }
  void OnEnabled() override { Show(Get<Toggle>()->IsOn()); }
  static void Describe(FieldTable& table);

 private:
  void Show(bool on) { Get<Animator>()->SetBool(_animationFlag, on); }

  std::string _animationFlag = "On";
};

// Shows one of two objects, depending on whether the button on its object is interactable.
class UIButtonStatesController : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _enabledStateHolder, _disabledStateHolder;
  std::optional<bool> _prevState;
};

// Lets the layout element on its object take over the flexible space of siblings that are hidden.
class UILayoutResizer : public Component {
 public:
  struct SizeData {
    Ref<LayoutElement> element;
    bool useHeight = false, useWidth = false;
    static void Describe(FieldTable& table);
  };

  std::vector<SizeData> elements;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::optional<Vec2> _firstSize;  // its own flexible size, from before it took over any
};

}  // namespace zr
