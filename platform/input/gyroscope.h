#pragma once

#include "platform/core/world_state.h"
#include "platform/maths/maths.h"

namespace zr {

// The device's gyroscope. Whatever drives the device, or a test, writes the rate while it is switched on; on a machine
// without one it stays at zero.
struct Gyroscope {
  static Gyroscope& Current() { return WorldState<Gyroscope>(); }

  bool enabled = false;
  Vec3 rotationRate;  // radians per second about the device's axes
};

}  // namespace zr
