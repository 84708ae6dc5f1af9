/*
 * Counts the fingers on the driving surface and stamps the frame of each press and lift before it
 * tells the listeners.
 */
#include "race/car/input/car_player_input_ui_raycast_reciver.h"

namespace zr {

void CarPlayerInputUIRaycastReciver::OnPointerDown(PointerEvent&) {
  ++_countTouchDown;
  _lastInputFrameId = Time::Frame();
  onRaycastDown.SafetyInvoke();
}

void CarPlayerInputUIRaycastReciver::OnPointerUp(PointerEvent&) {
  // ResetInput may have cleared the count under a pressed finger, whose lift would otherwise give
  // -1.
  _countTouchDown = std::max(_countTouchDown - 1, 0);
  _lastInputFrameId = Time::Frame();
  onRaycastUp.SafetyInvoke();
}

template struct Registered<CarPlayerInputUIRaycastReciver>;

}  // namespace zr
