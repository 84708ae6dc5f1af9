#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// The queue of new cars that the player has yet to unbox, and the screen that unboxes them.
class CarUnpacking {
 public:
  class Absent;
  virtual ~CarUnpacking() = default;

  virtual void AddNewCar(const std::vector<schema::CarBaseId>& cars) = 0;
  virtual void ClearQueueCars() = 0;  // also ends the unboxing that runs
  virtual bool HasUnpackingCars() const = 0;
  virtual bool OpenNewCar(std::function<void()> onClose) = 0;  // false when no car waits

  // Unboxes a car that was claimed. `convertedRewards` is what the player got instead of one owned already.
  virtual void OpenCarReward(const std::string& carReward, const std::vector<std::string>& convertedRewards,
                             std::function<void()> onClose) = 0;
};

class CarUnpacking::Absent : public CarUnpacking {
  void AddNewCar(const std::vector<schema::CarBaseId>&) override {}
  void ClearQueueCars() override {}
  bool HasUnpackingCars() const override { return false; }
  bool OpenNewCar(std::function<void()>) override { return false; }
  void OpenCarReward(const std::string&, const std::vector<std::string>&,
                     std::function<void()> onClose) override {
    if (onClose) onClose();
  }
};

}  // namespace zr
