#pragma once

#include "ui/framework/screens/input_blocking.h"

namespace zr {

// An invisible area over the garage that catches drags and taps and hands them on.
class GarageUIPlatformMover : public InputUIRaycastReciverAbstract {
 public:
  Notification<const PointerEvent&> startDrag, inDrag, endDrag, pointerClick;

  static Ref<GarageUIPlatformMover> Instance() { return _instance; }  // the last one that was created
  bool IsHold() const { return _isHold; }

  void OnCreated() override { _instance = this; }
  void OnPointerDown(PointerEvent&) override { _isHold = true; }
  void OnPointerUp(PointerEvent&) override { _isHold = false; }
  void OnPointerClick(PointerEvent& event) override { pointerClick.SafetyInvoke(event); }
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override { inDrag.SafetyInvoke(event); }
  void OnEndDrag(PointerEvent& event) override { endDrag.SafetyInvoke(event); }

 private:
  static inline Ref<GarageUIPlatformMover> _instance;

  bool _isHold = false;
};

// A further area that feeds the same mover.
class GarageUIPlatformMoverWrapper : public InputUIRaycastReciverAbstract {
 public:
  void OnPointerDown(PointerEvent& event) override { Forward(&GarageUIPlatformMover::OnPointerDown, event); }
  void OnPointerUp(PointerEvent& event) override { Forward(&GarageUIPlatformMover::OnPointerUp, event); }
  void OnPointerClick(PointerEvent& event) override {
    Forward(&GarageUIPlatformMover::OnPointerClick, event);
  }
  void OnBeginDrag(PointerEvent& event) override { Forward(&GarageUIPlatformMover::OnBeginDrag, event); }
  void OnDrag(PointerEvent& event) override { Forward(&GarageUIPlatformMover::OnDrag, event); }
  void OnEndDrag(PointerEvent& event) override { Forward(&GarageUIPlatformMover::OnEndDrag, event); }

 private:
  static void Forward(void (GarageUIPlatformMover::*gesture)(PointerEvent&), PointerEvent& event);
};

// A finished drag, measured in widths of the screen. Both numbers are positive for a drag to the left.
struct Swipe {
  float length = 0;
  float speed = 0;  // per second

  static Swipe Of(const PointerEvent& end, double startTime);
};

}  // namespace zr
