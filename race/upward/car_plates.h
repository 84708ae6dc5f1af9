#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;
class SceneObject;

// The plates that the HUD shows above the cars in the scene.
class CarPlates {
 public:
  class Absent;
  virtual ~CarPlates() = default;

  virtual void CreateHUD(CarController& car) = 0;
  virtual void ShowHUD(CarController& car, bool show) = 0;
  virtual void SetCamera(CarController& car, SceneObject& camera) = 0;  // the plate is scaled for it
};

class CarPlates::Absent : public CarPlates {
  void CreateHUD(CarController&) override {}
  void ShowHUD(CarController&, bool) override {}
  void SetCamera(CarController&, SceneObject&) override {}
};

}  // namespace zr
