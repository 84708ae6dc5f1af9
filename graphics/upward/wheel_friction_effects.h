#pragma once

#include <array>

#include "foundation/upward.h"
#include "platform/scene/object.h"

namespace zr {

class CarWheelPhysics;

// The smoke and the skid marks of a car's tyres in a race, answered by the car effects. `host` is the object that draws
// the wheels.
class WheelFrictionEffects {
 public:
  class Absent;
  virtual ~WheelFrictionEffects() = default;

  virtual void Init(SceneObject& host, const std::array<Ref<CarWheelPhysics>, 4>& wheels) = 0;
  virtual void Activate(SceneObject& host) = 0;
  virtual void Deactivate(SceneObject& host) = 0;
};

class WheelFrictionEffects::Absent : public WheelFrictionEffects {
  void Init(SceneObject&, const std::array<Ref<CarWheelPhysics>, 4>&) override {}
  void Activate(SceneObject&) override {}
  void Deactivate(SceneObject&) override {}
};

}  // namespace zr
