#pragma once

#include "foundation/upward.h"

namespace zr {

// The service that keeps the filtered list of cars for the car list screen.
class CarListUpdates {
 public:
  class Absent;
  virtual ~CarListUpdates() = default;

  virtual void Init() = 0;        // builds its filters and its cars
  virtual void UpdateCars() = 0;  // marks the list for rebuilding
};

class CarListUpdates::Absent : public CarListUpdates {
  void Init() override {}
  void UpdateCars() override {}
};

}  // namespace zr
