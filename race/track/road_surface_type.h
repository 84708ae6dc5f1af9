/*
 * Names what a road can be made of, in one byte.
 */
#pragma once

#include <cstdint>

namespace zr {

enum class RoadSurfaceType : uint8_t {
  None,
  Street,
  Sand,
  Water,
  Ice,
  Mud,
  Plastic,
  Glass,
  Snow,
  Underwater,
  CrackedStreet
};

}  // namespace zr
