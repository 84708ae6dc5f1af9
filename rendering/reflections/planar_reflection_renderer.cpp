/*
 * Mirrors the world about a plane, draws it with a camera of its own into a reduced texture, and
 * gives shaders that texture with a matrix to look it up by. RenderReflectionForCamera first
 * checks the resources, then sets a mirrored view and a clipped projection, renders, and blurs in
 * two passes if the renderer was made so. Textures, blur materials and camera are made and dropped
 * together, since the textures and materials depend on the screen's size. The result goes to the
 * global shader values or, through FillMaterial, to a single material.
 */
#include "rendering/reflections/planar_reflection_renderer.h"

#include "platform/drawing/camera.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/post/post_processor.h"
#include "rendering/shaders/buffer_interaction_constants.h"
#include "rendering/shaders/pixel_to_pixel.h"
#include "rendering/shaders/snid.h"

namespace zr {
namespace {

// Integer division could bring a tiny screen down to nothing: 3 / 4 gives 0, which becomes 16
// here.
constexpr int smallestReflection = 16;  // pixels

// Subtracts twice the distance to the plane along the normal, which must have unit length. For a
// floor at height 2 the plane is (0, 1, 0, -2), so y becomes -y + 4 and a point at height 5 lands
// at -1.
Matrix CalculateReflectionMatrix(const Vec3& normal, const Vec3& pointOnPlane) {
  const float plane[] = {normal.x, normal.y, normal.z, -Dot(normal, pointOnPlane)};
  Matrix mirror;
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 3; ++row) mirror.m[column][row] -= 2 * plane[row] * plane[column];
  return mirror;
}

// Tilts the near plane of a projection onto a plane in the camera's space, which cuts off what lies below the mirror.
Matrix CalculateObliqueMatrix(Matrix projection, const Vec3& normal, const Vec3& pointOnPlane) {
  // A zero component has to stay zero, so that the corner below lies in the middle of that axis.
  const auto sign = [](float value) { return value == 0 ? 0 : Sign(value); };
  const float plane[] = {normal.x, normal.y, normal.z, -Dot(normal, pointOnPlane)};
  // The corner of the far plane towards which the normal points. The new third row makes z + w
  // equal to the scaled plane equation, so the near limit lies on the mirror; the scale lets the
  // far plane, which tilts along, still pass through this corner.
  const Vec4 corner = Inverse(projection).Project({sign(normal.x), sign(normal.y), 1, 1});
  const float scale = 2 / (Dot(normal, Vec3{corner.x, corner.y, corner.z}) + plane[3] * corner.w);
  for (int column = 0; column < 4; ++column)
    projection.m[column][2] = plane[column] * scale - projection.m[column][3];
  return projection;
}

std::shared_ptr<RenderTexture> MakeReflectionTexture(std::string name, int width, int height,
                                                     bool withDepth = false, int samples = 1) {
  auto texture = std::make_shared<RenderTexture>(width, height, withDepth, samples);
  texture->name = std::move(name);
  return texture;
}

}  // namespace

// The flags must be set before the body runs, because the sizes and the number of textures depend
// on them.
PlanarReflectionRenderer::PlanarReflectionRenderer(bool applyVerticalBlur, bool applyAdditionalDownsample)
    : _applyVerticalBlur(applyVerticalBlur), _applyAdditionalDownsample(applyAdditionalDownsample) {
  CreateGfxResources();
}

int PlanarReflectionRenderer::GetReflectionWidth() const {
  return std::max(PostProcessor::ScreenWidth() / GetDownsampleFactor(), smallestReflection);
}

int PlanarReflectionRenderer::GetReflectionHeight() const {
  return std::max(PostProcessor::ScreenHeight() / GetDownsampleFactor(), smallestReflection);
}

// Runs before each reflection that is drawn, so a resized window is noticed there. The blurred
// textures need no test of their own, as they are made with the same size.
void PlanarReflectionRenderer::ValidateGfxResources() {
  if (!_reflectionCamera || !_reflectionTexture || _reflectionTexture->Width() != GetReflectionWidth() ||
      _reflectionTexture->Height() != GetReflectionHeight())
    CreateGfxResources();
}

// Releasing first keeps a repeated call from leaving the earlier camera object in the scene.
void PlanarReflectionRenderer::CreateGfxResources() {
  ReleaseGfxResources();
  const int width = GetReflectionWidth(), height = GetReflectionHeight();
  _reflectionTexture =
      MakeReflectionTexture("ReflectionTexture", width, height, true, _applyAdditionalDownsample ? 4 : 1);
  _reflectionCamera = SceneObject::Create("Planar Reflection Camera").Add<Camera>();
  // A disabled camera doesn't draw with the others; RenderMirrorCamera renders it by hand.
  _reflectionCamera->SetEnabled(false);
  // Without the blur its textures and materials stay null, and FinalTexture then picks the
  // unblurred one.
  if (!_applyVerticalBlur) return;

  _reflectionTextureBlurred = MakeReflectionTexture("ReflectionTextureBlurred", width, height);
  _reflectionTextureBlurred2 = MakeReflectionTexture("ReflectionTextureBlurred2", width, height);
  _blurMaterial = Material::ForScreen(Shader::Find("Postprocess/ReflectionBlur"));
  _blurMaterial2 = Material::ForScreen(Shader::Find("Postprocess/BlurVert"));
  // The materials store the texel size, so they have to be made anew along with the textures
  // whenever the size changes.
  const Vec4 texel = PixelToPixel::TexelToTexcoord(width, height);
  for (const auto& material : {_blurMaterial, _blurMaterial2}) {
    material->Set("_TexelSize", texel);
    material->Set(Snid::Inst().vtxTransform, Vec4{2, 2, -1, -1});
  }
  _blurMaterial2->Set("uvTransform", Vec4{1, 1, -texel.x / 2, texel.y / 2});
}

// Gives up this object's own references; a texture that a material still shares lives on until
// that lets go of it.
void PlanarReflectionRenderer::ReleaseGfxResources() {
  _reflectionTexture = _reflectionTextureBlurred = _reflectionTextureBlurred2 = nullptr;
  _blurMaterial = _blurMaterial2 = nullptr;
  if (_reflectionCamera) DestroyNow(_reflectionCamera->Object());
}

void PlanarReflectionRenderer::RenderReflectionForCamera(const Camera& camera, uint32_t layers,
                                                         const Vec3& origin, const Vec3& normal,
                                                         float clipPlaneOffset, bool setGlobalConstants) {
  const Ref<PostProcessor> postProcessor = PostProcessor::Instance();
  // Leaves before the resources are checked, so for any other camera the last texture, matrix and
  // global values remain as they were.
  if (!postProcessor ||
      (postProcessor->ActiveCamera().Get() != &camera && postProcessor->SceneCamera().Get() != &camera))
    return;
  ValidateGfxResources();

  Camera& mirror = *_reflectionCamera;
  // Has to come first, since the lines below replace some of the copied settings.
  mirror.CopyFrom(camera);
  mirror.layerCullSpherical = true;
  mirror.layers = layers;
  mirror.target = _reflectionTexture;
  // Zero alpha marks the pixels that nothing covers.
  mirror.background = {0, 0, 0, 0};
  const Vec3 onPlane = origin + normal * clipPlaneOffset;
  // Points are mirrored first and then seen by the unchanged camera. The clip plane below goes
  // through this same view, which keeps what is above the floor on its positive side.
  const Matrix reflection = CalculateReflectionMatrix(normal, onPlane), view = camera.View() * reflection;
  mirror.SetView(view);
  // Rendering upside down turns the mirrored triangles back to their front.
  mirror.SetProjection(
      Matrix::Pose({}, {}, {1, -1, 1}) *
      CalculateObliqueMatrix(camera.Projection(), Normalized(view.Direction(normal)), view.Point(onPlane)));
  // With the plane at height 2, a camera at height 5 puts this object at -1. The view itself was
  // set by hand above.
  const Vec3 angles = camera.Object().Rotation().EulerAngles();
  mirror.Object().SetPose(reflection.Point(camera.Object().Position()), Quat::Euler(0, angles.y, angles.z));

  // The caller's render target is put back once the mirror and the blur have been drawn.
  std::shared_ptr<RenderTexture> active = Immediate::Target();
  RenderMirrorCamera();
  if (_applyVerticalBlur) {
    postProcessor->Blit(_reflectionTexture, _reflectionTextureBlurred, *_blurMaterial);
    postProcessor->Blit(_reflectionTextureBlurred, _reflectionTextureBlurred2, *_blurMaterial2);
  }
  Immediate::SetTarget(std::move(active));

  // Uses the unmirrored camera, because a point on the plane is its own mirror image and appears
  // at the same place on the screen. Scale and offset take -1..1 to 0..1; y runs the other way,
  // from 1 to 0, to match the upside-down rendering.
  _reflectionMtx =
      Matrix::Pose({0.5f, 0.5f, 0.5f}, {}, {0.5f, -0.5f, 0.5f}) * camera.Projection() * camera.View();
  if (!setGlobalConstants) return;
  Shader::Globals().Set(Snid::Inst().gPlanarReflectionMatrix, _reflectionMtx);
  Shader::Globals().Set(Snid::Inst().gPlanarReflectionTex, FinalTexture());
}

// The reflection's alpha is its coverage, not depth and glow.
void PlanarReflectionRenderer::RenderMirrorCamera() const {
  // Both global values are shared with the rest of the scene, so they are copied before the render
  // and restored right after it.
  ShaderValues& globals = Shader::Globals();
  const ShaderId depthId = Snid::Inst().motionBlurDepthValues,
                 lowId = BufferInteractionConstants::lowConstantsId;
  const Vec4 depthValues = globals.Get(depthId), lowConstants = globals.Get(lowId);
  globals.Set(depthId, Vec4{0, 1000, 0, 0});
  globals.Set(lowId, BufferInteractionConstants::lowConstantsForPlanarReflection);
  _reflectionCamera->Render();
  globals.Set(depthId, depthValues);
  globals.Set(lowId, lowConstants);
}

// The second blur pass writes into the last texture, so that is the finished one.
const std::shared_ptr<RenderTexture>& PlanarReflectionRenderer::FinalTexture() const {
  return _applyVerticalBlur ? _reflectionTextureBlurred2 : _reflectionTexture;
}

// Hands out the result of the last render; a material filled before the textures were made anew
// needs to be filled again.
void PlanarReflectionRenderer::FillMaterial(Material& material) const {
  material.Set(Snid::Inst().planarReflectionMatrix, _reflectionMtx);
  material.Set(Snid::Inst().planarReflectionTex, FinalTexture());
}

// Needs no renderer, so it also works before one exists. Values given to single materials are not
// touched.
void PlanarReflectionRenderer::ClearReflection() {
  Shader::Globals().Set(Snid::Inst().gPlanarReflectionMatrix, Matrix());
  Shader::Globals().Set(Snid::Inst().gPlanarReflectionTex, Texture::Black());
}

}  // namespace zr
