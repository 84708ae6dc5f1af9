/*
 * Passes touches on to the garage's listeners and measures finished drags. A wrapper area sends
 * its events through the one mover, and drops them while there is none.
 */
#include "ui/screens/garage/gestures/garage_ui_platform_mover.h"

#include "platform/core/time.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<GarageUIPlatformMover>;
template struct Registered<GarageUIPlatformMoverWrapper>;

void GarageUIPlatformMover::OnBeginDrag(PointerEvent& event) {
  _isHold = true;
  startDrag.SafetyInvoke(event);
}

void GarageUIPlatformMoverWrapper::Forward(void (GarageUIPlatformMover::*gesture)(PointerEvent&),
                                           PointerEvent& event) {
  if (const Ref<GarageUIPlatformMover> mover = GarageUIPlatformMover::Instance()) (*mover.*gesture)(event);
}

Swipe Swipe::Of(const PointerEvent& end, double startTime) {
  constexpr float shortestDrag = 1 / 60.0f;  // seconds; a drag can begin and end in one frame
  // Pressed at 800 and released at 400 on a width of 1600 gives 0.25; over 0.5 s the speed is 0.5.
  const float length = (end.pressPosition.x - end.position.x) / float(Screen::Width());
  return {length, length / std::max(float(Time::Now() - startTime), shortestDrag)};
}

}  // namespace zr
