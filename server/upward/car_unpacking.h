#pragma once

#include <functional>
#include <vector>

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// The queue of new cars that the player has yet to unbox, and the screen that unboxes them.
class CarUnpacking {
 public:
  class Absent;
  virtual ~CarUnpacking() = default;

  virtual void AddNewCar(const std::vector<schema::CarBaseId>& cars) = 0;
  virtual bool HasUnpackingCars() const = 0;
  virtual bool OpenNewCar(std::function<void()> onClose) = 0;  // false when no car waits
};

class CarUnpacking::Absent : public CarUnpacking {
  void AddNewCar(const std::vector<schema::CarBaseId>&) override {}
  bool HasUnpackingCars() const override { return false; }
  bool OpenNewCar(std::function<void()>) override { return false; }
};

}  // namespace zr
