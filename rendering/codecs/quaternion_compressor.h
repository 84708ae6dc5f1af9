#pragma once

#include <cstdint>

#include "platform/maths/maths.h"

namespace zr {

// Rotations in 32 bits, exact to about 0.2 degrees: 11 bits of angle, 11 and 10 bits for the axis' longitude and
// latitude.
class QuaternionCompressor {
 public:
  static uint32_t Compress(const Quat& rotation);
  static Quat Decompress(uint32_t code);
};

}  // namespace zr
