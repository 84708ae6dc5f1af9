#pragma once

#include <memory>
#include <string_view>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

class OwnedCar;

// A turntable that shows one car. The car is a race car from the pool with its driving parts switched off; it gets them
// and its layer back before it returns there.
class GarageCarPlatform : public Component {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  static constexpr std::string_view displayLayer = "Garage";

  // --- settings ---
  float garageAngle = 0, upgradeAngle = 0;  // degrees about the vertical axis
  float rotationBackDuration = 0.8f;        // seconds
  Ease rotationEase = Ease::InOutCubic;

  const CarPtr& Car() const { return _car; }
  Ref<SceneObject> CarPrefab() const { return _carPrefab; }  // the car's object
  Ref<SceneObject> CarSlot() const { return _carSlot; }

  // --- the car ---
  void Reset(CarPtr car, bool dissolveEffect = true, WheelsOrientation wheels = WheelsOrientation::Right);
  // Shows a copy of a car's template that belongs to no pool.
  Ref<SceneObject> ResetByGameObject(Ref<SceneObject> carTemplate, bool dissolveEffect,
                                     WheelsOrientation wheels);
  void ReleaseCar();
  void ReleaseCarNoPool();  // destroys it
  void MoveTo(SceneObject& point, std::string_view layerName);
  void ReturnCarToGarage();
  void ResetLayer();
  void ResetLayer(int layer);
  void ResetCarTransform();
  void SetComponentEnable(bool on);
  static void SetCarPrefabComponentsEnable(SceneObject& car, bool on);

  // --- turning ---
  void SetGarageAngle() { SetAngle(garageAngle); }
  void SetUpgradeAngle() { SetAngle(upgradeAngle); }
  void RotateToGarageAngle() { RotateToAngle(garageAngle); }
  void RotateToUpgradeAngle() { RotateToAngle(upgradeAngle); }
  void RotateToAngle(float degrees);
  void StopRotation() { _rotateTween.Kill(); }

  static void Describe(FieldTable& table);

 private:
  void SetAngle(float degrees);
  void Show(SceneObject& object, CarPtr car, bool dissolveEffect, WheelsOrientation wheels);

  Ref<SceneObject> _camera;  // which the car's name plate faces; may be missing
  Ref<SceneObject> _carSlot;

  Tween _rotateTween;
  Ref<SceneObject> _carPrefab;
  CarPtr _car;
  int _dafaultLayer = 0;
  Quat _garageRotation;  // of the car in the world, before it was moved away
};

// Marks the object that holds the garage's platforms.
class GaragePlatformHolder : public Component {};

}  // namespace zr
