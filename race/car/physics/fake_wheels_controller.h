#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class CarPhysics;
class CarWheelPhysics;
class WheelSettings;

// Further rear wheels of a long car. They only look like wheels: no spring, no ground.
class FakeWheelsController : public Component {
 public:
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarPhysics> _physics;  // of the body that they belong to
  std::shared_ptr<WheelSettings> _wheelSettings;
  std::vector<Ref<CarWheelPhysics>> _rearWheels;
};

}  // namespace zr
