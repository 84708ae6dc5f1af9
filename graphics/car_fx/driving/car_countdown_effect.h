#pragma once

#include "graphics/car_fx/registry/car_pool_vfx.h"

namespace zr {

class VFXParticlesController;

// The flames that an exhaust spits while its engine revs on the grid.
class OverrevExhaustEffect : public CarPoolVfx {
 public:
  enum class Intensity { None, Low, High };

  Ref<SceneObject> lowFxRoot, highFxRoot;

  void SetIntensity(Intensity intensity);

  void OnCreated() override { Show(Intensity::None); }
  static void Describe(FieldTable& table);

 private:
  void Show(Intensity intensity);

  Intensity _prevIntensity = Intensity::None;
};

// The exhaust flames and the tyre smoke of a launch.
class CarCountdownEffect {
 public:
  void SetWheelSmokeActive(CarController& car, bool active) const;
  // Only the local player's car spits flames.
  void SetExhaustActive(CarController& car, bool active, OverrevExhaustEffect::Intensity intensity) const;
  static void Describe(FieldTable& table);

 private:
  void CreateExhaust(CarController& car) const;

  Ref<OverrevExhaustEffect> _exhaustVfxPrototype, _exhaustVfxElectricPrototype;
  Ref<VFXParticlesController> _smokeVfxPrototype;
};

}  // namespace zr
