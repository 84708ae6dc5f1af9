#pragma once

#include <cstdint>

#include "platform/maths/maths.h"

namespace zr {

// A direction of unit length in the low 24 bits of a word: 12 of azimuth, and above them 12 of elevation.
int32_t CompressDirection(const Vec3& direction);
Vec3 DecompressDirection(int32_t word);

}  // namespace zr
