#pragma once

#include <array>

#include "graphics/car_fx/registry/car_pool_vfx.h"

namespace zr {

class CarPhysics;
class CarWheelPhysics;
class MeshRenderer;
class ParticleSystem;

inline constexpr std::array<size_t, 2> rearWheels{2, 3};  // in CarPhysics::wheels: left, right

// The glow at one rear wheel of a drifting car, with a trail that can be shown.
class DriftWheelVfx : public CarPoolVfx {
 public:
  Ref<SceneObject> trailPrefab, wheelPrefab;  // either may be none

  // One for each rear wheel. `offset` moves the trails, in the world.
  static std::vector<Ref<DriftWheelVfx>> Create(const CarPhysics& physics, Ref<DriftWheelVfx> prototype,
                                                const Vec3& offset);
  static void Destroy(std::vector<Ref<DriftWheelVfx>>& pair) { DeactivateAndClear(pair); }

  void SetupWheel(CarWheelPhysics& wheel, bool isLeft, const Vec3& offset);
  void SetColor(const Color& color);
  bool ShowTrail() const { return _showTrail; }
  void SetShowTrail(bool show);
  Ref<CarWheelPhysics> CarWheel() const { return _carWheel; }

  bool IsActive() const override { return Object().IsActive(); }
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _trailVfx, _wheelVfx;
  std::vector<Ref<ParticleSystem>> _particleSystems;
  std::vector<Ref<MeshRenderer>> _meshRenderers;
  Ref<CarWheelPhysics> _carWheel;
  bool _showTrail = false;
};

// The smoke of a drift that has failed.
class DriftWheelVfxFail : public DriftWheelVfx {};

// What a drift shows on a car: rear wheels that glow in the colour of its bonus or smoke after a failure, and sliding tyres.
class CarDriftEffect {
 public:
  void Show(CarController& car, bool fail, bool trail) const;
  void Hide(CarController& car) const { Hide_Impl(car); }
  void HideWithoutValidateAll(CarController& car) const { RemoveVfx(car); }
  void SetFrictionEffect(CarController& car) const;  // for this step

  static void Hide_Impl(CarController& car);  // also takes the glow off wrecks
  static void RemoveVfx(CarController& car);
  static void Describe(FieldTable& table);

 private:
  static void Validate(CarController& car);
  static Routine KeepFailWheels(Ref<CarController> car);

  Ref<DriftWheelVfx> _driftVfxPrototype;
  Ref<DriftWheelVfxFail> _driftFailVfxPrototype;
};

}  // namespace zr
