#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;

// The colours in which a car is painted, answered by the car's looks.
class CarPaintColors {
 public:
  virtual ~CarPaintColors() = default;
  virtual Color DoorsColor(const CarController& car) const = 0;

  class Absent;
};

class CarPaintColors::Absent : public CarPaintColors {
 public:
  Color DoorsColor(const CarController&) const override { return {}; }
};

}  // namespace zr
