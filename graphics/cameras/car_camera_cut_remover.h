#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Renderer;

// Hides its car while the camera is inside a box round the car's body, where it would show the meshes from within.
// The box reaches above the roof, because a truck right below the chase camera would cover the player's car, and it is
// larger round the wreck of another car.
class CarCameraCutRemover : public Component {
 public:
  static constexpr float Scale = 1.2f;     // of the body's half extents
  static constexpr float Offset = 0.2f;    // metres that are added to them
  static constexpr float Headroom = 0.5f;  // metres that are added at the top

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override { SetVisible(true); }  // a pooled car must not come back hidden
  static void Describe(FieldTable& table);

 private:
  void SetVisible(bool visible);

  Ref<SceneObject> _bodyTransform;
  Bounds _bodyBounds;  // the box, along the body's axes
  std::vector<Ref<Renderer>> _items;
  bool _visibility = true;
};

}  // namespace zr
