/*
 * Finds what one camera sees and keeps each renderer's visible state from frame to frame. Find
 * collects those that pass the layer, distance and frustum tests, runs the hooks, then drops the
 * renderers that a hook has ended. It stamps them with the frame number, by which EndFrame tells
 * which have gone out of sight, so EndFrame must run before that number changes.
 */
#include "platform/drawing/visibility.h"

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/frustum.h"
#include "platform/drawing/renderer.h"
#include "platform/scene/object_tree.h"

namespace zr {

namespace {

template <class Hook, class... Given>
void RunHooks(SceneObject& object, std::string_view name, Hook hook, Given&... given) {
  // Counts by index and asks for the size again each time, as a hook may add or remove components.
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component& component = *object.Components()[i];
    if (component.Type().hooks & Component::Rendering && component.IsActiveAndEnabled())
      RunHook(component, name, hook, given...);
  }
}

bool IsDrawn(const Ref<Renderer>& renderer) { return renderer && renderer->IsActiveAndEnabled(); }

}  // namespace

void Visibility::Find(Camera& camera, std::vector<Ref<Renderer>>& seen) {
  seen.clear();
  Camera::BeforeCull().Raise(camera);
  const Frustum frustum(camera.Projection() * camera.View());
  const Vec3 eye = camera.Object().Position();
  for (Renderer* renderer : Renderer::All()) {
    if (!(camera.layers >> renderer->Object().layer & 1)) continue;
    const Bounds& bounds = renderer->WorldBounds();
    const float farthest = renderer->farthest;
    // Zero or less means no limit. The distance is measured to the centre of the bounds.
    if (farthest > 0 && LengthSquared(bounds.center - eye) > farthest * farthest) continue;
    if (frustum.Sees(bounds)) seen.push_back(renderer);
  }

  Camera::BeforeRender().Raise(camera);
  for (const Ref<Renderer>& renderer : seen) {  // a hook may end any of them
    if (!IsDrawn(renderer)) continue;
    SceneObject& object = renderer->Object();
    renderer->_seenInFrame = Time::Frame();
    // Only the change from hidden to visible raises this, so a second camera in the same frame
    // doesn't repeat it.
    if (!std::exchange(renderer->_visible, true)) RunHooks(object, "OnVisible", &Component::OnVisible);
    RunHooks(object, "OnBeforeRender", &Component::OnBeforeRender, camera);
  }
  std::erase_if(seen, [](const Ref<Renderer>& renderer) { return !IsDrawn(renderer); });
}

void Visibility::EndFrame() {
  static std::vector<Ref<Renderer>> lost;
  lost.clear();
  // Collected before any hook runs, since a hook may change the list of all renderers.
  for (Renderer* renderer : Renderer::All())
    if (renderer->_visible && renderer->_seenInFrame != Time::Frame()) lost.push_back(renderer);
  for (const Ref<Renderer>& renderer : lost) {
    if (!renderer) continue;
    renderer->_visible = false;
    RunHooks(renderer->Object(), "OnInvisible", &Component::OnInvisible);
  }
}

}  // namespace zr
