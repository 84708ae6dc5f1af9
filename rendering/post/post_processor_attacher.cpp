/*
 * Ties an object's camera to context 0 of the post-processor and a secondary camera, if there is
 * one, to context 1. Two hooks that fire for cameras in general then frame the target camera's
 * rendering: the first empties its layer mask, so that it finds no geometry to draw, and the
 * second puts the mask back and has the picture composed. The other class uses such a hook to hand
 * shader constants to the camera on its own object. Hooks are added on enabling and removed on
 * disabling, with the component as their key.
 */
#include "rendering/post/post_processor_attacher.h"

#include <utility>

#include "platform/drawing/camera.h"
#include "platform/drawing/textures/texture.h"
#include "platform/physics/physics.h"
#include "rendering/post/post_processor.h"
#include "rendering/quality/gpu_info.h"

namespace zr {

template struct Registered<PostProcessorAttacher>;
template struct Registered<PostProcessorSceneView>;

void PostProcessorAttacher::OnEnabled() {
  // Without a post-processor no hook is added, so the camera keeps its layers and its way of
  // clearing.
  if (!_postProcessor) _postProcessor = PostProcessor::Instance();
  if (!_postProcessor) return;
  _targetCamera = Get<Camera>();
  Attach(0, *_targetCamera);
  if (_secondaryCamera) Attach(1, *_secondaryCamera);
  Camera::BeforeCull().Add(this, 0, [this](Camera& camera) { BeforeCull(camera); });
  Camera::AfterRender().Add(this, 0, [this](Camera& camera) { AfterRender(camera); });
}

void PostProcessorAttacher::OnDisabled() {
  Camera::BeforeCull().Remove(this);
  Camera::AfterRender().Remove(this);
  if (!_postProcessor) return;
  if (_secondaryCamera) Detach(1, _secondaryCamera);
  Detach(0, _targetCamera);
}

// The sky is no geometry that the hidden camera could find, so a camera that shows it goes on asking for it.
void PostProcessorAttacher::Attach(int context, Camera& camera) {
  if (camera.clear != Camera::Clear::Sky) camera.clear = Camera::Clear::Color;
  _postProcessor->SelectActiveContext(context);
  _postProcessor->SetActiveCamera(camera);
}

// Another camera may have taken the view over meanwhile.
void PostProcessorAttacher::Detach(int context, Ref<Camera> camera) {
  _postProcessor->SelectActiveContext(context);
  if (_postProcessor->ActiveCamera() == camera) _postProcessor->SetActiveCamera({});
}

void PostProcessorAttacher::BeforeCull(Camera& camera) {
  if (_targetCamera != &camera || !_postProcessor || !_postProcessor->IsActiveAndEnabled()) return;
  // The optional has a value just between the two hooks. AfterRender goes by that, so even a saved
  // mask of 0 is told apart from no mask.
  _prevCullingMask = std::exchange(camera.layers, 0);
  // The coloured pictures serve the screen alone, so a camera with a target texture does without
  // them.
  if (!camera.target) _postProcessor->ColorScenes();
}

void PostProcessorAttacher::AfterRender(Camera& camera) {
  if (_targetCamera == &camera && _prevCullingMask) {
    camera.layers = *std::exchange(_prevCullingMask, std::nullopt);
    _postProcessor->ComposeIfSeen();
  } else if (_postProcessor && _postProcessor->Context().sceneCamera == &camera &&
             GpuInfo::Instance().IsTiled()) {
    camera.target->DiscardContents(false, true);
  }
}

Ref<Camera> PostProcessorAttacher::CreateSecondaryCamera() {
  if (_secondaryCamera) return _secondaryCamera;
  SceneObject& object = SceneObject::Create(Name() + "_secondary", Object().Parent());
  _secondaryCamera = object.Add<Camera>();
  _secondaryCamera->CopyFrom(*Get<Camera>());
  _secondaryCamera->SetEnabled(false);

  SphereCollider& sphere = object.Add<SphereCollider>();
  if (const Ref<SphereCollider> original = Get<SphereCollider>()) sphere.radius = original->radius;
  sphere.Rebuild();
  sphere.SetTrigger(true);
  Body& body = object.Add<Body>();
  // Kinematic and without gravity, the body isn't moved by forces, and its collider is a trigger,
  // which reports contacts without pushing.
  body.useGravity = false;
  body.SetKinematic(true);

  // While the component isn't running, the attaching is left to OnEnabled.
  if (_postProcessor && IsActiveAndEnabled()) Attach(1, *_secondaryCamera);
  return _secondaryCamera;
}

void PostProcessorAttacher::Describe(FieldTable& table) {
  table.Field("_postProcessor", &PostProcessorAttacher::_postProcessor);
  table.Field("_secondaryCamera", &PostProcessorAttacher::_secondaryCamera);
}

void PostProcessorSceneView::OnEnabled() {
  Camera::BeforeRender().Add(this, 0, [this](Camera& camera) {
    if (&camera.Object() == &Object()) PostProcessor::UpdateCameraConstants(camera);
  });
}

void PostProcessorSceneView::OnDisabled() { Camera::BeforeRender().Remove(this); }

}  // namespace zr
