#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class CarController;
struct PlayerCameraSloMoRotation;

// Lies across the lip of a ramp. The player's jump is shown from the side, in slow motion. Online it is not, because
// there the time is everybody's.
class JumpCameraTrigger : public Component {
 public:
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  Routine FollowWithFocus(Ref<CarController> car);

  std::shared_ptr<PlayerCameraSloMoRotation> _orbit;
  Ref<SceneObject> _focus;  // takes the car's place for the camera, and stays upright while the car rolls
  Ref<SceneObject> _aside;  // far to one side of the ramp; the camera swings to the other side of the car
};

}  // namespace zr
