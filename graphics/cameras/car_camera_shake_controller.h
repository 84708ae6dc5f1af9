#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"
#include "race/gameplay/effects/player_camera_shake.h"

namespace zr {

class CarCameraMain;

enum class ShakeType { Normal };

// Names the shakes that a collision with its object asks of the chase camera.
class CarCameraShakeController : public Component {
 public:
  struct ShakeSettingsByType {
    std::shared_ptr<PlayerCameraShake> shake;
    ShakeType type = ShakeType::Normal;
    static void Describe(FieldTable& table);
  };

  // Takes the first entry of the type, else the first normal one. Throws std::out_of_range when there is neither.
  void AddShakeToCamera(ShakeType type, CarCameraMain& camera) const;
  static void Describe(FieldTable& table);

 private:
  std::vector<ShakeSettingsByType> _shakeSettingsByType;
};

}  // namespace zr
