#pragma once

#include "platform/canvas/pointer.h"
#include "platform/notification.h"

namespace zr {

class Graphic;

// The base of everything that can be tapped or switched off.
class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerExitHandler {
 public:
  enum class Transition { None, Color };

  static void Describe(FieldTable& table);

  bool interactable = true;
  Transition transition = Transition::Color;
  Ref<Graphic> target;                      // shows the state; none: the graphic on the same object
  Color pressedColor{0.8f, 0.8f, 0.8f, 1};  // multiplied with the target's colour
  Color disabledColor{0.6f, 0.6f, 0.6f, 0.75f};

  bool IsInteractable() const;  // also asks the groups above
  bool IsPressed() const { return _pressed; }
  Color Tint() const;  // what the target is multiplied with now

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnPointerExit(PointerEvent& event) override;
  void OnDisabled() override;

 private:
  bool _pressed = false;
};

class Button : public Selectable, public PointerClickHandler {
 public:
  static void Describe(FieldTable& table);

  Notification<> onClick;

  void Click();  // as a tap does: nothing while it is not interactable
  void OnPointerClick(PointerEvent& event) override;
};

}  // namespace zr
