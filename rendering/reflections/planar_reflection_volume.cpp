/*
 * Finds the volume that an activator stands in and has the shared renderer draw the reflection of
 * its floor. Each activator starts this in its late frame; RenderActivePlanarReflection picks the
 * volume, which eases the plane and passes it on. The list of enabled volumes, the easing and the
 * renderer are shared state of the world. While usePlanarReflection is false, the search returns
 * before it touches any of them.
 */
#include "rendering/reflections/planar_reflection_volume.h"

#include <algorithm>
#include <utility>

#include "foundation/maths/filters.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/shader.h"
#include "platform/physics/physics.h"
#include "rendering/reflections/planar_reflection_renderer.h"

namespace zr {

template struct Registered<PlanarReflectionVolume>;
template struct Registered<PlanarReflectionVolumeActivator>;

namespace {

struct ReflectionVolumes {
  static constexpr float easingTime = 0.25f, integrationStep = 0.005f;  // seconds

  // Plain pointers, so a volume has to take itself out in OnDisabled. Where volumes overlap, the
  // one enabled first wins.
  std::vector<PlanarReflectionVolume*> enabled;
  Ref<PlanarReflectionVolume> previous;  // the one of the last frame
  ExpFilterVector3 planeOrigin{{}, easingTime, integrationStep}, planeNormal{{}, easingTime, integrationStep};
  std::optional<PlanarReflectionRenderer> renderer;
};

}  // namespace

void PlanarReflectionVolume::RenderActivePlanarReflection(const PlanarReflectionVolumeActivator& activator) {
  if (!usePlanarReflection) return;
  ReflectionVolumes& volumes = WorldState<ReflectionVolumes>();
  const auto active = std::ranges::find_if(volumes.enabled, [&](const PlanarReflectionVolume* volume) {
    return volume->CheckIfActive(activator.Object().Position());
  });
  if (active == volumes.enabled.end()) {
    // Forgetting the volume makes the next one start at its own plane instead of easing over from
    // a floor left long ago.
    volumes.previous = {};
    return PlanarReflectionRenderer::ClearReflection();
  }
  // Made on first need: with the blur, and at half the resolution.
  if (!volumes.renderer) volumes.renderer.emplace(true, false);
  (*active)->RenderPlanarReflection(activator);
}

// Turns the position into the box's own axes and compares it with half the size: with an extent of
// 5, 4.9 is inside and 5 is not. The box is the one cached in OnCreated, so moving the volume
// later has no effect here.
bool PlanarReflectionVolume::CheckIfActive(const Vec3& position) const {
  const Vec3 local = Inverse(_cachedBoxRotation) * (position - _cachedBoxOrigin);
  return std::fabs(local.x) < _cachedBoxExtents.x && std::fabs(local.y) < _cachedBoxExtents.y &&
         std::fabs(local.z) < _cachedBoxExtents.z;
}

void PlanarReflectionVolume::RenderPlanarReflection(const PlanarReflectionVolumeActivator& activator) {
  ReflectionVolumes& volumes = WorldState<ReflectionVolumes>();
  // Stores this volume and yields the one before; none means that there is no plane to ease from.
  const bool isFirst = !std::exchange(volumes.previous, this);
  const auto follow = [isFirst](ExpFilterVector3& filter, const Vec3& target) {
    if (isFirst) filter.SetCurrent(target);
    filter.desired = target;
    filter.Apply(Time::Delta());
    return filter.Current();
  };
  const Vec3 origin = follow(volumes.planeOrigin, _plane->Position());
  // Easing between two directions shortens the vector: halfway from (0, 1, 0) to (1, 0, 0) its
  // length is about 0.71. The mirror matrix needs a unit normal.
  const Vec3 normal = Normalized(follow(volumes.planeNormal, _plane->Up()));
  if (volumes.renderer)
    volumes.renderer->RenderReflectionForCamera(*activator.targetCamera, activator.layerMask, origin, normal,
                                                activator.clipPlaneOffset, true);
}

void PlanarReflectionVolume::OnCreated() {
  Shader::Globals().SetKeyword("PLANAR_REFLECTION_GLOBAL", false);
  if (!_plane) _plane = Object();
  if (!_collider) _collider = Get<BoxCollider>();
  // Just its centre and size are read, so it needn't take part in the physics.
  _collider->SetEnabled(false);
  _cachedBoxOrigin = Object().LocalToWorld().Point(_collider->center);
  _cachedBoxExtents = _collider->size / 2;
  _cachedBoxRotation = Object().Rotation();
}

void PlanarReflectionVolume::OnEnabled() { WorldState<ReflectionVolumes>().enabled.push_back(this); }

// The last volume to go also frees the renderer with its textures and camera; the next active one
// makes it again.
void PlanarReflectionVolume::OnDisabled() {
  ReflectionVolumes& volumes = WorldState<ReflectionVolumes>();
  std::erase(volumes.enabled, this);
  if (volumes.enabled.empty()) volumes.renderer.reset();
}

void PlanarReflectionVolumeActivator::OnCreated() {
  if (!targetCamera) targetCamera = Get<Camera>();
}

void PlanarReflectionVolumeActivator::OnLateFrame() {
  PlanarReflectionVolume::RenderActivePlanarReflection(*this);
}

void PlanarReflectionVolume::Describe(FieldTable& table) {
  using V = PlanarReflectionVolume;
  table.Field("_collider", &V::_collider).Field("_plane", &V::_plane);
}

void PlanarReflectionVolumeActivator::Describe(FieldTable& table) {
  table.Priority(Renderer::effectsPriority + 1);  // the camera and the particles have moved
  using A = PlanarReflectionVolumeActivator;
  table.Field("targetCamera", &A::targetCamera).Field("layerMask", &A::layerMask);
  table.Field("clipPlaneOffset", &A::clipPlaneOffset);
}

}  // namespace zr
