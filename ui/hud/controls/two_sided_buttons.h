#pragma once

#include <utility>

#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/controls/button.h"
#include "platform/core/notification.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"
#include "platform/scene/object.h"

namespace zr {

// One of a pair of buttons with the same meaning, at the left and the right of the screen. Holding one side locks the
// other, and holding the kind's key locks both. T is the kind, and each kind has a state of its own.
template <class T>
class HUDDoubleSideButtonAbstract : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  int side = 0;  // 0 is left

  static bool IsLeftPressed() { return Pair().isPressed[0] || Pair().isHotKeyPressed; }
  static bool IsRightPressed() { return Pair().isPressed[1] || Pair().isHotKeyPressed; }
  static bool IsAnyPressed() { return IsLeftPressed() || IsRightPressed(); }
  static void Show() { SetHidden(false); }
  static void Hide() { SetHidden(true); }
  static void ShowButton(Ref<Button> button) { SetButtonInteractable(button, true); }

  static void SetButtonInteractable(Ref<Button> button, bool interactable) {
    if (!button) return;
    if (!std::exchange(button->interactable, interactable) && interactable) {
      button->SetEnabled(false);  // so that it forgets an old press
      button->SetEnabled(true);
    }
    if (const Ref<Image> image = button->Get<Image>()) image->raycastTarget = interactable;
  }

  void OnPointerDown(PointerEvent&) override { Pair().isPressed[Index()] = true; }
  void OnPointerUp(PointerEvent&) override { Pair().isPressed[Index()] = false; }
  virtual bool IsHotKeyPressed() const = 0;

  void OnEnabled() override { Pair().buttons[Index()] = Get<Button>(); }
  void OnDisabled() override {
    Pair().buttons[Index()] = {};
    Pair().isPressed[Index()] = false;
  }
  void OnFrame() override {
    SharedState& pair = Pair();
    if (pair.isHide) return;
    pair.isHotKeyPressed = IsHotKeyPressed();
    SetButtonInteractable(pair.buttons[1 - Index()], !pair.isPressed[Index()] && !pair.isHotKeyPressed);
  }
  static void Describe(FieldTable& table) { table.Field("side", &HUDDoubleSideButtonAbstract::side); }

 private:
  struct SharedState {
    Ref<Button> buttons[2];
    bool isPressed[2] = {};
    bool isHotKeyPressed = false, isHide = false;
  };

  static SharedState& Pair() { return WorldState<SharedState>(); }
  int Index() const { return side == 0 ? 0 : 1; }

  static void SetHidden(bool hidden) {
    for (const Ref<Button>& button : Pair().buttons) SetButtonInteractable(button, !hidden);
    Pair().isHide = hidden;
  }
};

class HUDBrakesButton : public HUDDoubleSideButtonAbstract<HUDBrakesButton> {
 public:
  bool IsHotKeyPressed() const override { return Input::IsDown(Key::Down); }
};

class HUDFastLandingsButton : public HUDDoubleSideButtonAbstract<HUDFastLandingsButton> {
 public:
  bool IsHotKeyPressed() const override { return Input::IsDown(Key::S); }
};

// Tells when it or its key is pressed and released.
class HUDButtonPressed : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  Key keyCode = Key::None;

  Notification<> onPress, onUnpress;
  bool Pressed() const { return _pressed; }

  void OnPointerDown(PointerEvent&) override { SetPressed(true); }
  void OnPointerUp(PointerEvent&) override { SetPressed(false); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetPressed(bool pressed);

  bool _pressed = false;
};

}  // namespace zr
