#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class CarWheelPhysics;
class SkidmarkDrawer;
class VFXParticlesController;

// Hands out the smoke of sliding tyres.
class CarWheelSmokeManager : public SingletonDestructible<CarWheelSmokeManager> {
 public:
  enum class SmokeType { Default, Underwater };

  struct Data {
    SmokeType type = SmokeType::Default;
    Ref<VFXParticlesController> vfx;

    static void Describe(FieldTable& table);
  };

  Ref<VFXParticlesController> Create(SmokeType type) const;  // none for a type without an entry
  static void Release(Ref<VFXParticlesController> smoke);    // it stays until its particles have died out
  float SmokeHeightOffset() const { return _smokeHeightOffset; }
  static void Describe(FieldTable& table);

 private:
  std::vector<Data> _vfxs;
  float _smokeHeightOffset = 1;  // metres above the road
};

// Lets each tyre of a car smoke and leave a mark in the steps for which that is requested. Stands beside the CarWheels.
class CarWheelsFrictionVfx : public Component {
 public:
  using SmokeType = CarWheelSmokeManager::SmokeType;

  static Ref<CarWheelsFrictionVfx> GetByRootGameObject(
      const SceneObject& root);  // of a car whose wheels show

  void Init(std::span<const Ref<CarWheelPhysics>> wheels);
  void Activate();
  void Deactivate();

  // Intensities from front left to rear right. The largest request of a step wins.
  void RequestEffect(const std::array<float, 4>& factors);
  void OverrideVfx(SmokeType type);
  void ResetOverrideVfx() { OverrideVfx(SmokeType::Default); }

  void OnStep() override;

 private:
  struct WheelData {
    std::shared_ptr<SkidmarkDrawer> skidmarkDrawer;
    Ref<CarWheelPhysics> wheel;
    Ref<VFXParticlesController> smokeController;
    float effectFactor = 0;
    float wheelWidth = 0;   // metres
    bool isActive = false;  // it drew in the last step
    Vec3 previousPoint;     // of contact

    bool HasMoved();
  };

  void Draw(const WheelData& data) const;

  std::vector<WheelData> _wheelData;
  Ref<SceneObject> _rootGameObject;
};

// Gives the cars inside its trigger another kind of tyre smoke.
class CarWheelsFrictionVfxOverrideVolume : public Component {
 public:
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  CarWheelSmokeManager::SmokeType _smokeType = CarWheelSmokeManager::SmokeType::Default;
};

}  // namespace zr
