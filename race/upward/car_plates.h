#pragma once

#include "foundation/upward.h"

namespace zr {

class CarController;
class SceneObject;
struct Vec3;

// The plates that the HUD shows above the cars in the scene.
class CarPlates {
 public:
  class Absent;
  virtual ~CarPlates() = default;

  virtual void CreateHUD(CarController& car) = 0;
  virtual void ShowHUD(CarController& car, bool show) = 0;
  virtual void SetCamera(CarController& car, SceneObject& camera) = 0;  // the plate is scaled for it
  // For a boss, whose plate doesn't find its place by itself. The position is in the car's frame.
  virtual void PlaceHUD(CarController& car, const Vec3& position, float scale) = 0;
  virtual void SetupHealthBarOnly(CarController& car, int hitPoints) = 0;
};

class CarPlates::Absent : public CarPlates {
  void CreateHUD(CarController&) override {}
  void ShowHUD(CarController&, bool) override {}
  void SetCamera(CarController&, SceneObject&) override {}
  void PlaceHUD(CarController&, const Vec3&, float) override {}
  void SetupHealthBarOnly(CarController&, int) override {}
};

}  // namespace zr
