#pragma once

#include "platform/scene/object.h"

namespace zr {

class BoxCollider;

// Asks in every frame for the reflection of the volume that its object is in.
class PlanarReflectionVolumeActivator : public Component {
 public:
  Ref<Camera> targetCamera;  // none: the one on its object
  uint32_t layerMask = 0xFFFFFFFF;
  float clipPlaneOffset = 0;  // metres

  void OnCreated() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

// A box of a level in which the floor mirrors. All volumes share one renderer, and the plane eases from one to the next.
class PlanarReflectionVolume : public Component {
 public:
  // It costs a second render of the scene, which phones can't afford.
  static constexpr bool usePlanarReflection = false;

  static void RenderActivePlanarReflection(const PlanarReflectionVolumeActivator& activator);
  bool CheckIfActive(const Vec3& position) const;  // strictly inside
  void RenderPlanarReflection(const PlanarReflectionVolumeActivator& activator);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<BoxCollider> _collider;  // only gives the box; none: the one on its object
  Ref<SceneObject> _plane;     // its position and up axis; none: the volume's own

  Vec3 _cachedBoxOrigin, _cachedBoxExtents;
  Quat _cachedBoxRotation;
};

}  // namespace zr
