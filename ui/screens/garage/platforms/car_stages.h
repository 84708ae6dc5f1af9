#pragma once

#include <string_view>

#include "foundation/startup/singletons.h"
#include "ui/screens/garage/platforms/garage_car_platform.h"

// Small sets that show one car away from the garage's main platform. Both stay hidden until they get a car.

namespace zr {

class Camera;

// The set of the result and loading screens: the template "garage/result_set".
class GarageResultController : public SingletonDestructible<GarageResultController> {
 public:
  Ref<Camera> camera;

  void SetCar(const GarageCarPlatform::CarPtr& car, bool dissolveEffect);
  void SetCar(std::string_view carId);  // one that the player owns
  void ResetCar();
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  Ref<SceneObject> CarPrefab() const { return _carPlatform ? _carPlatform->CarPrefab() : nullptr; }

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void SetShown(bool shown);

  Ref<GarageCarPlatform> _carPlatform;
  Ref<SceneObject> _graphicsContainer, _garageEnvironment;
};

// The cameras of that set.
class GarageResultCameras : public Component {
 public:
  Ref<Camera> upgradeScreenCamera, resultScreenCamera;
  Ref<SceneObject> garageGraphicsContainer;

  static void Describe(FieldTable& table);
};

// The set of CarViewScreen.
class CarViewController : public SingletonDestructible<CarViewController> {
 public:
  void SetCar(std::string_view carId);  // one that the player owns
  void ResetCar();
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  // This set takes no pictures of cars, so it hands none out.
  Ref<SceneObject> InitCarByCarId(std::string_view) { return {}; }
  Ref<SceneObject> InitCarByPrefab(Ref<SceneObject>) { return {}; }

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void SetShown(bool shown);

  Ref<GarageCarPlatform> _carPlatform;
  Ref<SceneObject> _graphicsContainer, _garageEnvironment;
  Ref<Camera> _camera;
};

}  // namespace zr
