/*
 * Finds the renderers that a camera sees, runs the hooks of their objects and records the shader
 * values that those leave behind. Find works on the list that Cull fills: first the objects hear
 * that they are visible, then the before-render hooks of each run and its values are recorded at
 * once. EndFrame comes after the last camera and tells those that went unseen, by the frame number
 * that Find leaves in each renderer.
 */
#include "platform/drawing/backend/visibility.h"

#include <utility>

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/frustum.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/scene/object_tree.h"

namespace zr {
namespace {

// Tells whether any component has such hooks.
template <class Hook, class... Given>
bool RunHooks(SceneObject& object, std::string_view name, Hook hook, Given&... given) {
  bool any = false;
  // The size is asked for each time, since a hook may change the components.
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component& component = *object.Components()[i];
    if (!(component.Type().hooks & Component::Rendering) || !component.IsActiveAndEnabled()) continue;
    RunHook(component, name, hook, given...);
    any = true;
  }
  return any;
}

bool areAnyVisible = false;  // without a picture none ever is

bool IsDrawn(const Ref<Renderer>& renderer) { return renderer && renderer->IsActiveAndEnabled(); }

}  // namespace

void Visibility::Cull(const Camera& camera) {
  _seen.clear();
  if (!camera.layers) return;
  const Frustum frustum(camera.Projection() * camera.View());
  const Vec3 eye = camera.Object().Position(), forward = camera.Object().Forward();
  for (Renderer* renderer : Renderer::All()) {
    const int layer = renderer->Object().layer;
    if (!(camera.layers >> layer & 1)) continue;
    const Bounds& bounds = renderer->WorldBounds();
    const float farthest = renderer->farthest;
    if (farthest > 0 && LengthSquared(bounds.center - eye) > farthest * farthest) continue;
    if (const float limit = camera.layerCullDistances[static_cast<size_t>(layer)]; limit > 0) {
      const Vec3 way = bounds.ClosestPoint(eye) - eye;
      // With the nearest point 30 aside and 40 ahead, the spherical distance is 50 and the other
      // 40, so a limit of 45 drops only the first.
      if ((camera.layerCullSpherical ? Length(way) : Dot(way, forward)) > limit) continue;
    }
    if (frustum.Sees(bounds)) _seen.push_back({renderer});
  }
}

void Visibility::Find(Camera& camera) {
  Camera::BeforeCull().Raise(camera);
  Cull(camera);
  // Objects hear first that they are visible, so that a before-render hook can batch them in the same frame.
  for (const Sighting& sighting : _seen) {
    const Ref<Renderer>& renderer = sighting.renderer;
    if (!IsDrawn(renderer)) continue;
    renderer->_seenInFrame = Time::Frame();
    areAnyVisible = true;
    // Only the change from unseen to seen is told, even when several cameras see the same object.
    if (!std::exchange(renderer->_visible, true))
      RunHooks(renderer->Object(), "OnVisible", &Component::OnVisible);
  }
  Camera::BeforeRender().Raise(camera);
  int records = 0;
  for (Sighting& sighting : _seen) {
    const Ref<Renderer>& renderer = sighting.renderer;  // a hook may end any of them
    if (!IsDrawn(renderer)) continue;
    SceneObject& object = renderer->Object();
    // The hook may have ended the renderer or closed the device, so both are asked again before
    // its values are read.
    if (RunHooks(object, "OnBeforeRender", &Component::OnBeforeRender, camera) && renderer &&
        Device::IsOpen())
      RecordValues(*renderer, static_cast<size_t>(sighting.record = records++));
  }
  std::erase_if(_seen, [](const Sighting& sighting) { return !IsDrawn(sighting.renderer); });
}

void Visibility::RecordValues(const Renderer& renderer, size_t index) {
  // Records are taken in order from 0 in each Find, so the index is at most one past the end.
  if (index == _records.size()) _records.emplace_back();
  Record& record = _records[index];
  record.block = renderer.properties;
  record.globals = Shader::Globals();
  record.materials.resize(renderer.MaterialCount());
  for (size_t i = 0; i < record.materials.size(); ++i) record.materials[i] = *renderer.MaterialAt(i);
}

const Visibility::Record* Visibility::RecordOf(const Sighting& sighting) const {
  return sighting.record < 0 ? nullptr : &_records[static_cast<size_t>(sighting.record)];
}

void Visibility::EndFrame() {
  // Nothing can be lost if nothing was visible. The loop sets the mark again for the next frame,
  // when what is seen now may vanish.
  if (!std::exchange(areAnyVisible, false)) return;
  static std::vector<Ref<Renderer>> lost;  // keeps its memory from frame to frame
  lost.clear();
  for (Renderer* renderer : Renderer::All()) {
    if (!renderer->_visible) continue;
    if (renderer->_seenInFrame == Time::Frame())
      areAnyVisible = true;
    else
      lost.push_back(renderer);
  }
  // They are told only after the loop over all renderers, because a hook may add or end some of
  // them.
  for (const Ref<Renderer>& renderer : lost) {
    if (!renderer) continue;
    renderer->_visible = false;
    RunHooks(renderer->Object(), "OnInvisible", &Component::OnInvisible);
  }
}

}  // namespace zr
