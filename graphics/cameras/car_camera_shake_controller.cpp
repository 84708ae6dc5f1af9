/*
 * Finds the shake for a kind of collision and hands it to the chase camera.
 */
#include "graphics/cameras/car_camera_shake_controller.h"

#include <stdexcept>

#include "graphics/cameras/car_camera_main.h"

namespace zr {

template struct Registered<CarCameraShakeController>;

void CarCameraShakeController::AddShakeToCamera(ShakeType type, CarCameraMain& camera) const {
  for (const ShakeType wanted : {type, ShakeType::Normal}) {
    const auto entry = std::ranges::find(_shakeSettingsByType, wanted, &ShakeSettingsByType::type);
    if (entry == _shakeSettingsByType.end()) continue;
    // An entry without a shake still ends the search, so it mutes its type instead of falling back
    // to the normal one or throwing.
    if (entry->shake) camera.AddShake(*entry->shake);
    return;
  }
  throw std::out_of_range(Name() + " has no normal camera shake");
}

void CarCameraShakeController::ShakeSettingsByType::Describe(FieldTable& table) {
  table.Field("shake", &ShakeSettingsByType::shake).Field("type", &ShakeSettingsByType::type);
}

void CarCameraShakeController::Describe(FieldTable& table) {
  table.Field("shakeSettingsByType", &CarCameraShakeController::_shakeSettingsByType);
}

}  // namespace zr
