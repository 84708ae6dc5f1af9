#include "graphics/cameras/car_camera_cut_remover.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "foundation/pools/scene_object_pool.h"
#include "foundation/scenes/destroy_for_server.h"
#include "graphics/cameras/car_camera.h"
#include "graphics/cameras/car_cameras_asset.h"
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
  _bodyBoundsExtents = shell->mesh->LocalBounds().extents * Scale + Vec3::One() * Offset;
  for (const Ref<Renderer>& renderer : Object().GetAllInChildren<Renderer>(true))
    if (!renderer->Object().GetInParents<PoolObject>(true)) _items.push_back(renderer);
}

void CarCameraCutRemover::OnLateFrame() {
  const Ref<PostProcessor> post = PostProcessor::Instance();
  if (!_bodyTransform || !post || !post->ActiveCamera()) return;
  const Vec3 camera = Inverse(_bodyTransform->Rotation()) *
                      (post->ActiveCamera()->Object().Position() - _bodyTransform->Position());
  const TypeCarCamera view = CarCamerasAsset::currentCameraType();
  const bool followsPlayer = (view == TypeCarCamera::Race || view == TypeCarCamera::CountDown) &&
                             post->ActiveCamera()->Get<CarCamera>();
  const Ref<CarController> car = Get<CarController>();
  const float top = _bodyBoundsExtents.y + (followsPlayer && car && !car->IsPlayer() ? Headroom : 0);
  SetVisible(std::fabs(camera.x) >= _bodyBoundsExtents.x || camera.y <= -_bodyBoundsExtents.y ||
             camera.y >= top || std::fabs(camera.z) >= _bodyBoundsExtents.z);
}

void CarCameraCutRemover::SetVisible(bool visible) {
  if (std::exchange(_visibility, visible) == visible) return;
  for (const Ref<Renderer>& renderer : _items)
    if (renderer) SetHidden(*renderer, HideReason::CameraInside, !visible);
}

// It runs after the cameras have moved and before the scene is drawn.
void CarCameraCutRemover::Describe(FieldTable& table) { table.Priority(Renderer::effectsPriority); }

}  // namespace zr
