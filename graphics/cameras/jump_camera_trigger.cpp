/*
 * Starts the slow-motion side view when the player's car enters the trigger. It sets up two helper
 * objects, one following the car and one marking the side, and passes them to the main car camera.
 */
#include "graphics/cameras/jump_camera_trigger.h"

#include "graphics/cameras/car_camera_main.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/net/u_network.h"

namespace zr {

template struct Registered<JumpCameraTrigger>;

// The camera takes the side on which there is more room between the car and the wall.
void JumpCameraTrigger::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  auto* camera = dynamic_cast<CarCameraMain*>(CarCamerasAsset::CurrentCamera().Get());
  if (!car || !car->IsPlayer() || !camera || UNetwork::IsConnected()) return;
  Vec3 aside = _aside->LocalPosition();
  const float carSide = Dot(car->Object().Position() - Object().Position(), Object().Right());
  // Keeps the distance and takes only the sign: with 20 in x, a car left of the trigger's centre
  // makes it -20.
  aside.x = std::copysign(aside.x, carSide);
  _aside->SetLocalPosition(aside);
  // Ends the following begun by an earlier entry, so that two routines don't both move _focus.
  StopAllRoutines();
  StartRoutine(FollowWithFocus(car));
  camera->AddSloMoRotation(*_focus, *_aside, _orbit);
}

Routine JumpCameraTrigger::FollowWithFocus(Ref<CarController> car) {
  for (const double end = Time::RealNow() + _orbit->effectDuration; car && Time::RealNow() < end;) {
    _focus->SetPosition(car->Object().Position());
    co_await NextFrame();
  }
}

void JumpCameraTrigger::Describe(FieldTable& table) {
  using T = JumpCameraTrigger;
  table.Field("orbit", &T::_orbit).Field("focus", &T::_focus).Field("aside", &T::_aside);
}

}  // namespace zr
