#pragma once

#include "platform/canvas/pointer.h"
#include "platform/core/notification.h"

namespace zr {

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
  Color pressedColor{0.8f, 0.8f, 0.8f, 1};  // multiplied with everything on the object and below it
  Color disabledColor{0.6f, 0.6f, 0.6f, 0.75f};
  float pressedScale = 0.96f;

  bool IsInteractable() const;  // also asks the groups above
  bool IsPressed() const { return _pressed; }
  Color Tint(bool groupsAllow) const;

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
