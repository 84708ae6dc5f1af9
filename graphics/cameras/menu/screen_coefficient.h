#pragma once

#include <algorithm>
#include <cmath>

#include "platform/input/input.h"

// What the menus' gestures share.

namespace zr {

// How much denser the display is than the one for which drags and pinches are tuned. Never 0.
inline float ScreenCoefficient() {
  constexpr float screenDeviceCoefDPI = 135, lowestDpi = 50;
  return std::max(Screen::Dpi(), lowestDpi) / screenDeviceCoefDPI;
}

// 0 for a movement to the left or right, 90 for one up or down.
inline float DegreesOffHorizontal(Vec2 movement) {
  return std::atan2(std::fabs(movement.y), std::fabs(movement.x)) * degreesPerRadian;
}

}  // namespace zr
