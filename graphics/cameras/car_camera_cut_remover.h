#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Renderer;

// Hides its car while the camera is inside a box round the car's body, where it would show the meshes from within.
// For the cameras that follow the player the box reaches higher, so that a car right below them does not fill the picture.
class CarCameraCutRemover : public Component {
 public:
  static constexpr float Scale = 1.2f;   // of the body's half extents
  static constexpr float Offset = 0.2f;  // metres that are added to them
  static constexpr float Headroom = 3;   // metres that are added above an opponent

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override { SetVisible(true); }  // a pooled car must not come back hidden
  static void Describe(FieldTable& table);

 private:
  void SetVisible(bool visible);

  Ref<SceneObject> _bodyTransform;
  Vec3 _bodyBoundsExtents;  // metres, about the body's origin
  std::vector<Ref<Renderer>> _items;
  bool _visibility = true;
};

}  // namespace zr
