#pragma once

#include <memory>
#include <string_view>

#include "platform/scene/object.h"

namespace zr {

class OwnedCar;

// A stand of the car list, on which one car from the pool is shown.
class CarListSceneCar : public Component {
 public:
  static constexpr std::string_view carListLayerName = "CarList";

  void Reset(std::shared_ptr<OwnedCar> car);  // null empties the stand, as it must be before it is hidden
  Ref<SceneObject> CarPrefab() const { return _carPrefab; }

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _spawnPoint;

  Ref<SceneObject> _carPrefab;
  std::shared_ptr<OwnedCar> _car;
  int _defaultLayer = 0;
};

}  // namespace zr
