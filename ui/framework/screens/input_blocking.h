#pragma once

#include <functional>

#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"

namespace zr {

// Swallows touches while something is shown that must not be disturbed, and tells of taps: to skip it, say.
class UIBlockInput : public Component, public PointerDownHandler {
 public:
  static void Describe(FieldTable&) {}

  std::function<void()> onTouch;

  bool IsBlocked() const { return _isBlocked && Object().IsActiveInHierarchy(); }
  void SetIsBlocked(bool blocked);

  void OnCreated() override { SetIsBlocked(false); }
  void OnFrame() override;  // keeps above its siblings
  void OnPointerDown(PointerEvent&) override {
    if (onTouch) onTouch();
  }

 private:
  bool _isBlocked = false;
};

// An area that takes drags and taps without drawing anything.
class InputUIRaycastReciverAbstract : public EmptyGraphic,
                                      public DragHandler,
                                      public PointerClickHandler,
                                      public PointerDownHandler,
                                      public PointerUpHandler {};

// Lets touches through its button while that is switched off.
class RaycastFilterByButtonInteractable : public Component, public RaycastFilter {
 public:
  static void Describe(FieldTable& table);
  void OnCreated() override;
  bool LetsCatch(Vec2) const override { return _button && _button->IsInteractable(); }

 private:
  Ref<Button> _button;  // none: the one on the same object
};

// Works every frame only while its input is switched on.
class UIInputEnable : public Component {
 public:
  static void Describe(FieldTable& table) { table.Field("enableInput", &UIInputEnable::_enableInput); }

  virtual void Update_Impl() = 0;
  virtual void OnInputEnabled() {}
  virtual void OnInputDisabled() {}

  bool EnableInput() const { return _enableInput; }
  void SetEnableInput(bool enable) {
    if (enable != _enableInput) enable ? OnInputEnabled() : OnInputDisabled();
    _enableInput = enable;
  }
  void OnFrame() override {
    if (_enableInput) Update_Impl();
  }

 private:
  bool _enableInput = true;
};

}  // namespace zr
