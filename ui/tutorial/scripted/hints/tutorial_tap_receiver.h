#pragma once

#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/core/notification.h"

namespace zr {

// An invisible area that catches touches and tells both tutorials when one is released.
class TutorialUITapReceiver : public EmptyGraphic, public PointerDownHandler, public PointerUpHandler {
 public:
  static inline Notification<> onTap;
  static void Clear() { onTap.RemoveAll(); }
  static void InvokeOnTap() { onTap.SafetyInvoke(); }

  void OnPointerDown(PointerEvent&) override {}
  void OnPointerUp(PointerEvent&) override { InvokeOnTap(); }
};

}  // namespace zr
