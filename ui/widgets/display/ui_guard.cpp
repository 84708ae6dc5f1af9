/*
 * Collects objects up to the next guard, copies components between objects and gives canvases a
 * camera. A root guard starts a routine when it starts, which looks for a camera each frame and
 * ends with the first that fits.
 */
#include "ui/widgets/display/ui_guard.h"

#include "platform/canvas/canvas.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"
#include "platform/scene/object_tree.h"

namespace zr {

template struct Registered<UIGuard>;
template struct Registered<UITestGoalStates>;
template struct Registered<UITestGoalStateItem>;

void UIGuard::GetAll(SceneObject& root, std::vector<Ref<SceneObject>>& objects) {
  objects.push_back(root);
  // Only children are tested, so a root that has a guard itself is still searched.
  for (SceneObject* child : root.Children())
    if (!child->Get<UIGuard>()) GetAll(*child, objects);
}

void UIGuard::CopyScripts(const SceneObject& source, SceneObject& target,
                          const std::vector<const TypeInfo*>& types) {
  // The list of components is copied, so adding to the target cannot disturb the loop even if it
  // is also the source. A component that matches two of the types is copied twice.
  for (const TypeInfo* type : types)
    for (Component* component : std::vector(source.Components()))
      if (type->from(component))
        ObjectTree::Current().CopyStoredFields(*component, target.AddComponent(component->Type()));
}

void UIGuard::SetCanvasCameras(const SceneObject& root, Ref<Camera> camera) {
  for (const Ref<Canvas>& canvas : root.GetAllInChildren<Canvas>(true)) canvas->camera = camera;
}

void UIGuard::OnStarted() {
  if (_isRoot) StartRoutine(WaitForCamera());
}

Routine UIGuard::WaitForCamera() {
  // The first look comes before any wait, so a camera that already draws the UI layer is used at
  // once.
  for (;; co_await NextFrame())
    for (Camera* camera : Camera::All())
      if (camera->layers & Layers::Mask({"UI"})) co_return SetCanvasCameras(Object(), camera);
}

void UIGuard::Describe(FieldTable& table) { table.Field("isRoot", &UIGuard::_isRoot); }

}  // namespace zr
