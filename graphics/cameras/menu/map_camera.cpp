/*
 * Shifts a camera over a map by drags and eases it back within its limits. Move applies a drag at
 * once and unchecked, so the camera may leave the rectangle; OnFrame then draws it back a little
 * each frame and turns it towards the tilt that fits its place. The enabled camera is shared
 * through a static reference, which OnDisabled clears.
 */
#include "graphics/cameras/menu/map_camera.h"

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<MapCamera>;
template struct Registered<CameraToolTriggerVolume>;

// The drag's y becomes movement along world z, so the height never changes here.
void MapCamera::Move(const Vec3& drag) {
  cameraTransform->SetPosition(cameraTransform->Position() + Vec3{drag.x, 0, drag.y} * speed);
}

// Clears the shared reference only if it still points to this camera. When another one was enabled
// in the meantime, that one stays active.
void MapCamera::OnDisabled() {
  if (_activeInstance.Life() == LifeId{}) return LogError("Map Camera instance already destroyed");
  if (_activeInstance.Life() != Life()) return LogError("Map Camera wrong instance");
  _activeInstance = {};
}

void MapCamera::OnFrame() {
  constexpr float followRate = 5;  // per second
  const Vec3 place = cameraTransform->Position();
  const Vec3 inside{Clamp(place.x, limit.x, limit.Right()), place.y, Clamp(place.z, limit.y, limit.Top())};
  // Runs from 0 at the highest x to 1 at the lowest: with limits of 0 and 10, an x of 2.5 gives
  // 0.75. The line below does the same for z.
  const float across = horizontalRotation.Evaluate(InverseLerp(limit.Right(), limit.x, place.x));
  const float along = verticalRotation.Evaluate(InverseLerp(limit.Top(), limit.y, place.z));
  const Quat tilt =
      Quat::Euler(Lerp(bottomRotation, topRotation, along), 0, Lerp(leftRotation, rightRotation, across));
  // The part of the remaining gap that is closed in this frame. At 60 frames a second it is 5 /
  // 60, about 0.083, so a camera 2 m outside comes back by about 0.17 m, then by less and less.
  const float share = followRate * Time::Delta();
  cameraTransform->SetPose(Lerp(place, inside, share), Lerp(cameraTransform->Rotation(), tilt, share));
}

void MapCamera::Describe(FieldTable& table) {
  using T = MapCamera;
  table.Field("camera", &T::camera).Field("cameraTransform", &T::cameraTransform);
  table.Field("speed", &T::speed).Field("limit", &T::limit);
  table.Field("topRotation", &T::topRotation).Field("bottomRotation", &T::bottomRotation);
  table.Field("leftRotation", &T::leftRotation).Field("rightRotation", &T::rightRotation);
  table.Field("horizontalRotation", &T::horizontalRotation).Field("verticalRotation", &T::verticalRotation);
}

}  // namespace zr
