#pragma once

#include "schema/enumerations/common.h"

namespace zr {

// A car that a lesson puts the player into. His own one is remembered on the device, because the game may end before the
// lesson does.
struct LentCar {
  static void Lend(schema::CarBaseId lent);
  static void TakeBack();  // does nothing when none is lent
};

}  // namespace zr
