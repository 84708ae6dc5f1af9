#pragma once

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class Camera;

// A camera that is dragged over a map. It springs back into a rectangle and tilts towards the edges.
class MapCamera : public Component {
 public:
  Ref<Camera> camera;
  Ref<SceneObject> cameraTransform;
  float speed = 2.5f;  // metres for a unit of drag
  Rect limit;          // on the ground: x and z in metres
  // Degrees of pitch at the lowest and the highest z, and of roll at the highest and the lowest x.
  float topRotation = 0, bottomRotation = 0, leftRotation = 0, rightRotation = 0;
  Curve horizontalRotation, verticalRotation;

  static Ref<MapCamera> ActiveInstance() { return _activeInstance; }
  void Move(const Vec3& drag);

  void OnEnabled() override { _activeInstance = this; }
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static inline Ref<MapCamera> _activeInstance;
};

// Marks a volume for the camera tools.
class CameraToolTriggerVolume : public Component {};

}  // namespace zr
