/*
 * Compares the camera with an enlarged box round the body mesh in each late frame and hides or
 * shows the car's renderers when the answer changes. OnCreated prepares the box and the renderer
 * list. If it returns early, _bodyTransform stays empty and the late frame does nothing.
 */
#include "graphics/cameras/car_camera_cut_remover.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "foundation/pools/scene_object_pool.h"
#include "foundation/scenes/destroy_for_server.h"
#include "graphics/car_look/renderer_hiding.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<CarCameraCutRemover>;

void CarCameraCutRemover::OnCreated() {
  if (DestroyForServer(*this)) return;
  const Ref<SceneObject> body = GetFirstChildByName(Object(), "body");
  const Ref<MeshRenderer> shell = body ? body->GetInChildren<MeshRenderer>(true) : Ref<MeshRenderer>();
  if (!shell || !shell->mesh) return;
  _bodyTransform = shell->Object();
  _bodyBounds = shell->mesh->LocalBounds();
  // A half width of 1 m becomes 1 * 1.2 + 0.2 = 1.4 m.
  _bodyBounds.extents = _bodyBounds.extents * Scale + Vec3::One() * Offset;
  // Renderers below a PoolObject stay off the list, so this class doesn't touch their visibility.
  for (const Ref<Renderer>& renderer : Object().GetAllInChildren<Renderer>(true))
    if (!renderer->Object().GetInParents<PoolObject>(true)) _items.push_back(renderer);
}

void CarCameraCutRemover::OnLateFrame() {
  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (!_bodyTransform || !post || !post->ActiveCamera()) return;
  // Undoing the body's rotation lets the box be tested axis by axis, relative to its centre,
  // however the car is turned.
  const Vec3 camera = Inverse(_bodyTransform->Rotation()) *
                          (post->ActiveCamera()->Object().Position() - _bodyTransform->Position()) -
                      _bodyBounds.center;
  constexpr float wreckRoom = 3;  // metres: a wreck that tumbles past would cover a third of the picture
  const Ref<CarController> car = Get<CarController>();
  const bool isOthersWreck = car && car->IsDestroy() && !car->IsPlayer();
  const Vec3 extents = _bodyBounds.extents + Vec3::One() * (isOthersWreck ? wreckRoom : 0);
  // Being outside on one axis is enough to show the car; hiding needs all three inside. With a
  // half height of 1 m, the box reaches from 1 m below the centre to 1.5 m above it.
  SetVisible(std::fabs(camera.x) >= extents.x || camera.y <= -extents.y || camera.y >= extents.y + Headroom ||
             std::fabs(camera.z) >= extents.z);
}

void CarCameraCutRemover::SetVisible(bool visible) {
  // Renderers are touched only on a change, so a steady camera costs no loop over the list.
  if (std::exchange(_visibility, visible) == visible) return;
  for (const Ref<Renderer>& renderer : _items)
    if (renderer) SetHidden(*renderer, HideReason::CameraInside, !visible);
}

// It runs after the cameras have moved and before the scene is drawn.
void CarCameraCutRemover::Describe(FieldTable& table) { table.Priority(Renderer::effectsPriority); }

}  // namespace zr
