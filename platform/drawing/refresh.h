#pragma once

#include <cstdint>
#include <optional>

#include "platform/core/time.h"
#include "platform/drawing/device.h"

namespace zr {

// Tells when a picture that changes slowly has to be drawn again: in every frame, unless the device's quality lets such
// pictures be reused. Every pass makes a software renderer wait for all its threads, however small the picture is.
class Refresh {
 public:
  explicit Refresh(int period) : _period(period) {}  // frames for which the picture may stay

  // True the first time. Whoever is told so has to draw.
  bool IsDue() {
    if (Device::CurrentQuality().reusesPictures && _drawn && Time::Frame() - *_drawn < _period) return false;
    _drawn = Time::Frame();
    return true;
  }
  void Force() { _drawn.reset(); }

 private:
  int _period;
  std::optional<int64_t> _drawn;  // the frame
};

}  // namespace zr
