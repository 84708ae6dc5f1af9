#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

// The one place where the race advances by a physics step: the network's clock, every car, the wrecks, the landing
// colliders. Between steps it places the wheels.
class CarControllerManager : public SingletonDestructible<CarControllerManager> {
 public:
  void OnStep() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  uint32_t _step = 0;  // stamps the cars that had their tick
};

}  // namespace zr
