#pragma once

#include "foundation/upward.h"

namespace zr {

class Component;

// Tells the sounds of cars which one the player of this device drives.
class DevicePlayer {
 public:
  class Absent;
  virtual ~DevicePlayer() = default;

  virtual bool Drives(const Component& car) const = 0;
};

class DevicePlayer::Absent : public DevicePlayer {
  bool Drives(const Component&) const override { return false; }
};

}  // namespace zr
