#include "graphics/cameras/car_camera_cut_remover.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "graphics/car_look/renderer_hiding.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<CarCameraCutRemover>;

void CarCameraCutRemover::OnCreated() {
  if (DestroyForServer(*this)) return;
  const Ref<SceneObject> body = GetFirstChildByName(Object(), "body");
  const Ref<MeshRenderer> shell = body ? body->GetInChildren<MeshRenderer>(true) : Ref<MeshRenderer>();
  if (!shell || !shell->mesh) return;
  _bodyTransform = shell->Object();
  _bodyBoundsExtents = shell->mesh->LocalBounds().extents * Scale + Vec3::One() * Offset;
  for (const Ref<MeshRenderer>& renderer : Object().GetAllInChildren<MeshRenderer>(true))
    _items.emplace_back(renderer);
}

void CarCameraCutRemover::OnLateFrame() {
  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (!_bodyTransform || !post || !post->ActiveCamera()) return;
  const Vec3 camera = Inverse(_bodyTransform->Rotation()) *
                      (post->ActiveCamera()->Object().Position() - _bodyTransform->Position());
  SetVisible(std::fabs(camera.x) >= _bodyBoundsExtents.x || std::fabs(camera.y) >= _bodyBoundsExtents.y ||
             std::fabs(camera.z) >= _bodyBoundsExtents.z);
}

void CarCameraCutRemover::SetVisible(bool visible) {
  if (std::exchange(_visibility, visible) == visible) return;
  for (const Ref<Renderer>& renderer : _items)
    if (renderer) SetHidden(*renderer, HideReason::CameraInside, !visible);
}

// It runs after the cameras have moved and before the scene is drawn.
void CarCameraCutRemover::Describe(FieldTable& table) { table.Priority(Renderer::effectsPriority); }

}  // namespace zr
