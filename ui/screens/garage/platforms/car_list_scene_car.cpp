/*
 * Puts a pooled car on a stand of the car list and gives it back. Reset returns the present car
 * before it fetches the next, so the stand holds one at most.
 */
#include "ui/screens/garage/platforms/car_list_scene_car.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/spawning/car_pool_temp.h"
#include "server/profile/owned_car.h"
#include "ui/screens/garage/platforms/garage_car_platform.h"

namespace zr {

template struct Registered<CarListSceneCar>;

void CarListSceneCar::Reset(std::shared_ptr<OwnedCar> car) {
  if (_carPrefab) {
    _carPrefab->SetActive(false);
    GarageCarPlatform::SetCarPrefabComponentsEnable(*_carPrefab, true);
    // Goes through the stand, so it has to come before the car is detached.
    SetLayerRecursively(Object(), _defaultLayer);
    _carPrefab->SetParent({});
    CarPoolTemp::Instance()->ReleaseCar(*std::exchange(_carPrefab, {}));
  }
  _car = std::move(car);
  if (!_car) return;
  _carPrefab = CarPoolTemp::Instance()->GetCar(_car->BaseId()).Object();
  // Read before the list's layer replaces it below, or the pool would get the car back on the
  // wrong layer.
  _defaultLayer = _carPrefab->layer;
  GarageCarPlatform::SetCarPrefabComponentsEnable(*_carPrefab, false);
  _carPrefab->SetParent(_spawnPoint, false);
  SetLayerRecursively(Object(), Layers::Find(carListLayerName));
  _carPrefab->SetLocalPose({}, {});
}

void CarListSceneCar::OnDisabled() {
  // Reset with null has to come before the stand is disabled.
  if (_carPrefab) LogError("detach car prefab before disable");
}

void CarListSceneCar::Describe(FieldTable& table) {
  table.Field("spawnPoint", &CarListSceneCar::_spawnPoint);
}

}  // namespace zr
