#pragma once

#include <string>

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;

// What is shown when a car collects a score gate. Effects are named by their paths under content/.
class GateEffects {
 public:
  class Absent;
  virtual ~GateEffects() = default;

  virtual void PlayOnCar(const std::string& effect, CarController& car, const Vec3& position,
                         const Quat& rotation) = 0;  // a pooled one, which follows the car
};

class GateEffects::Absent : public GateEffects {
  void PlayOnCar(const std::string&, CarController&, const Vec3&, const Quat&) override {}
};

}  // namespace zr
