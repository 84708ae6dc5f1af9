#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;

// What a sliding car shows, answered by the car effects.
class CarDriftEffects {
 public:
  class Absent;
  virtual ~CarDriftEffects() = default;

  // The wheels of a failed drift, or those of the car's present bonus; these with a trail while it is paid out.
  virtual void Show(CarController& car, bool fail, bool trail) = 0;
  virtual void Hide(CarController& car) = 0;
  virtual void HideWithoutValidateAll(CarController& car) = 0;  // cheap enough for every step
  virtual void SetFrictionEffect(CarController& car) = 0;
};

class CarDriftEffects::Absent : public CarDriftEffects {
  void Show(CarController&, bool, bool) override {}
  void Hide(CarController&) override {}
  void HideWithoutValidateAll(CarController&) override {}
  void SetFrictionEffect(CarController&) override {}
};

}  // namespace zr
