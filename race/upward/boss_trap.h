#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;

// The trap that sends a boss car round the track.
class BossTrap {
 public:
  class Absent;
  virtual ~BossTrap() = default;

  virtual bool IsActive() const = 0;
  virtual Ref<CarController> ActiveBossCar() const = 0;
};

class BossTrap::Absent : public BossTrap {
  bool IsActive() const override { return false; }
  Ref<CarController> ActiveBossCar() const override { return {}; }
};

}  // namespace zr
