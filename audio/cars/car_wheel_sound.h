#pragma once

#include <string_view>

#include "sound/sound_event.h"

namespace zr {

class CarController;
class CarWheelPhysics;
class GameplayDestructible;

// The rolling and the turning loop of one wheel of the player's car. They play while the wheel touches the ground, and
// follow its surface, its speed and its angle against the direction of travel.
class CarWheelSound : public Component {
 public:
  CarSoundEvent wheelSurfaceSound{"car_wheel_surface"}, wheelTurnSound{"car_turn_start"};

  void SetupWheel(CarWheelPhysics& wheel, CarController& car);

  void OnEnabled() override { ChooseSoundObject(); }
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void ChooseSoundObject();
  void StopSounds();
  void UpdateParameters();
  std::string_view SurfaceName() const;

  Ref<CarController> _car;
  Ref<CarWheelPhysics> _wheel;
  Ref<GameplayDestructible> _destructible;
  Ref<SceneObject> _soundObject;
  bool _soundsStarted = false;
};

}  // namespace zr
