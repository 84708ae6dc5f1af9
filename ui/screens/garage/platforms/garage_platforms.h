#pragma once

#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "ui/screens/garage/platforms/garage_car_platform.h"

namespace zr {

class Animator;
class CarListSceneCar;
class GaragePlatformsMover;

// The platforms on which the cars of the player's current fleet stand, in one arrangement for each size of fleet.
class GarageMainPlatform : public Component {
 public:
  using CarPtr = GarageCarPlatform::CarPtr;

  struct CarPlatforms {
    std::vector<Ref<GarageCarPlatform>> carPlatforms;

    static void Describe(FieldTable& table);
  };

  static Ref<GarageMainPlatform> Current();  // null outside the garage's scene

  Ref<GarageCarPlatform> CurrentCarPlatform() const;
  Ref<SceneObject> CurrentCarPlatformTransform() const;  // its car slot
  CarPtr CurrentCar() const;
  const CarPlatforms& CurrentPlatforms() const { return _platforms.at(FleetArrangement()); }
  // The one that shows the car's model, or the only one.
  Ref<GarageCarPlatform> GetCarPlatform(const OwnedCar& car) const;

  void UpdatePlatforms();  // unless the top screen shows a car of its own there
  void ShowCurrentFleet() { UpdatePlatforms(); }
  void SetCar(const CarPtr& car);
  void ShowOneCar(const CarPtr& car);
  void ReleaseCars();
  void ResetRotationCarPlatform();
  void ShowUpgradeVfx();
  void ShowChangeSkinVfx();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  size_t FleetArrangement() const;
  const std::vector<Ref<GarageCarPlatform>>& InUse() const {
    return _platforms.at(_currentPlatform).carPlatforms;
  }
  void OnUpgrade();

  // --- settings ---
  std::vector<CarPlatforms> _platforms;  // entry k is for k + 1 cars
  std::vector<Ref<SceneObject>> _carFloors;
  Ref<SceneObject> _improveVfx;  // a template
  Ref<SceneObject> _upgradeVfx, _changeSkinVfx;

  size_t _currentPlatform = 0;
  int _currentCarPlatform = 0;
};

// The garage scene's entry point to its platforms and stands.
class GaragePlatformsManager : public SingletonDestructible<GaragePlatformsManager> {
 public:
  Notification<> onPlatformRotationStart, onPlatformRotationStop;  // of the carousel

  Ref<GarageMainPlatform> MainPlatform() const { return _mainPlatform; }
  Ref<GaragePlatformsMover> GetGarageCamera() const { return _garagePlatformMover; }

  void RepaintCarListSelectedCarSlot(const GarageCarPlatform::CarPtr& car);
  void RepaintCarListInTeamCarSlot(const GarageCarPlatform::CarPtr& car);
  void PlayUpgradeFx(std::string_view modelName);

  void LateInit() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnRotationStart() { onPlatformRotationStart.SafetyInvoke(); }
  void OnRotationStop() { onPlatformRotationStop.SafetyInvoke(); }

  Ref<GaragePlatformsMover> _garagePlatformMover;
  Ref<GarageMainPlatform> _mainPlatform;
  Ref<CarListSceneCar> _carListInTeamCar, _carListSelectedCar;
  Ref<Animator> _upgradeEffect;
};

}  // namespace zr
