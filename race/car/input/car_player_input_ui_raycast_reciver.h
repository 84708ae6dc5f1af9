#pragma once

#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/core/notification.h"
#include "platform/core/time.h"

namespace zr {

// The part of the race screen on which gestures drive: invisible, below all buttons. Tells touches that drive from those
// that press something.
class CarPlayerInputUIRaycastReciver : public EmptyGraphic,
                                       public PointerDownHandler,
                                       public PointerUpHandler {
 public:
  Notification<> onRaycastDown, onRaycastUp;

  static Ref<CarPlayerInputUIRaycastReciver> Instance() { return _instance; }

  bool IsRaycastReceived() const { return _lastInputFrameId == Time::Frame(); }
  int CountTouch() const { return _countTouchDown; }  // pressed now
  bool UpdateInputFrame() {                           // whether a touch is on it in this frame
    if (_countTouchDown > 0) _lastInputFrameId = Time::Frame();
    return IsRaycastReceived();
  }
  void ResetInput() { _countTouchDown = 0; }

  void OnCreated() override { _instance = *this; }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  static inline Ref<CarPlayerInputUIRaycastReciver> _instance;

  int64_t _lastInputFrameId = -1;
  int _countTouchDown = 0;
};

}  // namespace zr
