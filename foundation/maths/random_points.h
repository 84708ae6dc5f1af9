#pragma once

#include "platform/maths/maths.h"

namespace zr {

// A point drawn evenly from the ball of radius 1, by the shared generator.
Vec3 InsideUnitSphere();

}  // namespace zr
