/*
 * Builds, links and frees the render textures, materials and meshes of the post-processing chain.
 * The camera's size becomes a scene size; each view gets its own targets and a hidden camera,
 * while the pass materials and the other small targets are shared. Material setup comes last,
 * because it reads the sizes of the finished textures and stores links to them. A rebuild releases
 * everything, creates it again and then refreshes the flare material.
 */
#include <utility>

#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/instancing/instancing_manager.h"
#include "rendering/post/post_processor.h"
#include "rendering/shaders/pixel_to_pixel.h"
#include "rendering/shaders/snid.h"

namespace zr {
namespace {

// Both textures have room beside the bloom picture for a second map, so passes over the bloom need
// a scale that keeps them within its part.
constexpr int bloomTexture1Height =
    PostProcessor::bloomVirtualHeight + GpuVisibilityChecker::visibilityMapHeight;
constexpr int bloomTexture2Width = PostProcessor::bloomVirtualWidth + GpuVisibilityChecker::colorMapWidth;
// The scene texture is this many times as large as the smallest picture made of it.
constexpr int smallestPass = 16;

std::shared_ptr<RenderTexture> MakePassTarget(const std::string& name, int width, int height,
                                              bool withDepth = false) {
  auto target = std::make_shared<RenderTexture>(width, height, withDepth);
  target->name = "PostProcessor." + name;
  return target;
}

// The meshes span 0..1, so each material starts with the transform that stretches them over clip
// space, with y flipped where the graphics API needs it.
std::shared_ptr<Material> MakePassMaterial(const std::string& name) {
  std::shared_ptr<Material> material = Material::ForScreen(Shader::Find("Postprocess/" + name));
  material->Set(Snid::Inst().vtxTransform, GpuInfo::Instance().GetTexScaleOffset());
  return material;
}

Vec4 TexelSize(const Texture& texture) {
  return PixelToPixel::TexelToTexcoord(texture.Width(), texture.Height());
}

float AspectOf(const Texture& texture) {
  return static_cast<float>(texture.Width()) / static_cast<float>(texture.Height());
}

}  // namespace

PostProcessor::Size PostProcessor::CameraSize() {
  const Ref<Camera> camera = useTargetCameraResolution ? Context().camera : Camera::Main();
  if (!camera) return {Screen::Width(), Screen::Height()};
  const Rect pixels = camera->PixelRect();
  return {ToInt(pixels.width), ToInt(pixels.height)};
}

// A 1920 x 1080 camera in an unrotated split gives 1920 x 540; a multiplier of 0.75 makes that
// 1440 x 405, and rounding down to multiples of 16 leaves 1440 x 400. Full resolution is not
// rounded.
PostProcessor::Size PostProcessor::SceneTextureSize() {
  Size size = CameraSize();
  if (_cameraMode == CameraMode::SplitScreen)
    size = _rotatedSplit ? Size{size.height, size.width / 2} : Size{size.width, size.height / 2};
  // The lower bound of 16 matters for the bright pass, whose sides are divided by four twice: 16 /
  // 4 / 4 leaves one texel, where 15 would leave none.
  for (int* side : {&size.width, &size.height}) {
    if (Quality().reducedResolutionRendering)
      *side = ToInt(Quality().resolutionMultiplier * static_cast<float>(*side)) / smallestPass * smallestPass;
    *side = std::max(*side, smallestPass);
  }
  return size;
}

// Releasing must come first: creation overwrites the references to the hidden cameras, and the old
// ones would stay registered with the instancing manager.
void PostProcessor::ForceValidateGfxResources() {
  if (!IsActiveAndEnabled()) return;
  ReleaseResources();
  CreateResources();
  _bloomRefresh.Force();
  ValidateFlareMaterial();
}

void PostProcessor::CreateContextResources(CameraContext& context, Size size) {
  context.sceneTexture = MakePassTarget("SceneTexture", size.width, size.height, true);
  context.preComposedTexture = MakePassTarget("PrecomposedTexture", size.width / 4, size.height / 4);
  context.finalComposeMaterial = MakePassMaterial("Compose");
  context.distortionWaveEffect = DistortionWaveEffect(context.finalComposeMaterial);
  context.bloomTexture1 = {MakePassTarget("BloomTexture10", bloomVirtualWidth, bloomTexture1Height),
                           MakePassTarget("BloomTexture11", bloomVirtualWidth, bloomTexture1Height)};
  context.bloomTexture2 = MakePassTarget("BloomTexture2", bloomTexture2Width, bloomVirtualHeight);

  context.sceneCamera = SceneObject::Create("SceneCamera", Object()).Add<Camera>();
  context.sceneCamera->SetEnabled(false);
  context.cameraFrameId = -1;
  InstancingManager::AddCamera(*context.sceneCamera);
}

void PostProcessor::CreateResources() {
  _cameraSize = CameraSize();
  const Size size = SceneTextureSize();
  for (CameraContext& context : std::span(_contexts).first(ContextCount()))
    CreateContextResources(context, size);

  const int width = size.width / 4, height = size.height / 4;
  constexpr int cellsAcross = 40;
  const int cellsUp = _cameraMode == CameraMode::SplitScreen ? 13 : 25;
  // The bright pass holds two pictures, one above the other: a 1440 x 800 scene has a quarter size
  // of 360 x 200 and a bright pass of 90 x 100, two halves of 90 x 50.
  _shared = {.withEmission = MakePassTarget("DownsampledSceneWithEmission", width, height),
             .withDepth = MakePassTarget("DownsampledSceneWithDepth", width, height),
             .blurred = MakePassTarget("BlurredTexture", width, height),
             .brightPass = MakePassTarget("DownsampledSceneWithBrightPass", width / 4, 2 * (height / 4)),
             .bloom = MakePassTarget("BloomTexture3", bloomVirtualWidth, bloomVirtualHeight),
             .precompose = MakePassMaterial("Precompose"),
             .downsample = MakePassMaterial("Downsample_4x4_aaluminance"),
             .secondDownsample = MakePassMaterial("Downsample_4x4_bright_pass"),
             .bloomBrightPass = MakePassMaterial("Downsample_8x1_bloom"),
             .blurHorz = MakePassMaterial("BlurHorz"),
             .blurVert = MakePassMaterial("BlurVert"),
             .radialBlur = MakePassMaterial("RadialBlur"),
             .quad = CreateTesselatedMesh("FullscreenQuad", 1, 1, true),
             .tesselatedQuad = CreateTesselatedMesh("FullscreenQuadTesselated", cellsAcross, cellsUp, false)};
  SetUpComposeMaterials();
  SetUpPassMaterials();
}

void PostProcessor::ReleaseResources() {
  // Goes through all contexts, not just the first ContextCount(), as the number of views may have
  // changed since creation. Each camera reference is emptied as it is read, so a second call finds
  // nothing to destroy.
  for (CameraContext& context : _contexts) {
    if (const Ref<Camera> hidden = std::exchange(context.sceneCamera, {})) {
      InstancingManager::RemoveCamera(*hidden);
      Destroy(hidden->Object());
    }
    context.sceneTexture = context.preComposedTexture = context.coloredTexture = context.bloomTexture2 =
        nullptr;
    context.bloomTexture1 = {};
    context.finalComposeMaterial = nullptr;
    context.distortionWaveEffect = DistortionWaveEffect();
  }
  _shared = {};
}

void PostProcessor::SetUpComposeMaterials() {
  // Where a view lies on the screen: the two rows of a matrix, and an offset.
  struct Placement {
    Vec4 multiply, add;
  };
  constexpr Placement whole{{1, 0, 0, 1}, {}};
  constexpr Placement stacked[] = {{{1, 0, 0, 0.5f}, {0, 0.5f, 0, 0}}, {{1, 0, 0, 0.5f}, {}}};
  // The first view gets x' = 0.5 y and y' = 1 - x, a quarter turn into x = 0..0.5. The second gets
  // x' = 1 - 0.5 y and y' = x, the opposite turn into the other half.
  constexpr Placement sideBySide[] = {{{0, 0.5f, -1, 0}, {0, 1, 0, 0}}, {{0, -0.5f, 1, 0}, {1, 0, 0, 0}}};
  for (int i = 0; i < ContextCount(); ++i) {
    const CameraContext& context = _contexts[i];
    const Placement& placement = ContextCount() == 1 ? whole : _rotatedSplit ? sideBySide[i] : stacked[i];
    Material& compose = *context.finalComposeMaterial;
    compose.Set("preVtxTransformMul", placement.multiply);
    compose.Set("preVtxTransformAdd", placement.add);
    compose.Set("_PreComposeTex", context.preComposedTexture);
    compose.Set("AspectRatio", AspectOf(*context.sceneTexture));
    compose.Set("DistortionWaveCenter", Vec4());
    // Replaces the API-dependent transform from MakePassMaterial: here 0..1 goes to -1..1 and y is
    // never flipped.
    compose.Set(Snid::Inst().vtxTransform, Vec4{2, 2, -1, -1});
  }
}

void PostProcessor::SetUpPassMaterials() {
  // In the bright-pass target the second downsample writes the lower half, which feeds the bloom,
  // and the third writes the upper half, which the precompose pass reads.
  constexpr Vec4 lowerHalf{1, 0.5f, 0, 0}, upperHalf{1, 0.5f, 0, 0.5f};
  constexpr Vec4 bloomInTexture1{1, float{bloomVirtualHeight} / bloomTexture1Height, 0, 0};
  constexpr Vec4 bloomInTexture2{float{bloomVirtualWidth} / bloomTexture2Width, 1, 0, 0};
  constexpr Vec4 luminance{0.2989f, 0.587f, 0.114f, 0};
  const Vec4 aspectCorrection{AspectOf(*_shared.blurred), 1, 0, 0};

  Material& precompose = *_shared.precompose;
  precompose.Set("_BloomTex", _shared.bloom);
  precompose.Set("_LensTex", lensTexture);
  precompose.Set("_BlurredTex", _shared.blurred);
  precompose.Set("_TexelSize", TexelSize(*Context().preComposedTexture));
  precompose.Set("aspectCorrection", aspectCorrection);
  precompose.Set("uvTransform", upperHalf);
  precompose.Set("_DoF_Tex", _shared.brightPass);
  precompose.Set("_DoF_TexelSize", TexelSize(*_shared.brightPass));

  _shared.downsample->Set("_TexelSize", TexelSize(*Context().sceneTexture));
  _shared.downsample->Set(Snid::Inst().luminanceConst, luminance);
  _shared.secondDownsample->Set("_BlurredTex", _shared.blurred);
  _shared.secondDownsample->Set("_TexelSize", TexelSize(*_shared.withDepth));
  _shared.secondDownsample->Set("vtxPreTransform", lowerHalf);
  _shared.secondDownsample->Set(Snid::Inst().luminanceConst, luminance);
  // Cloned only after its settings are complete, so that the copy inherits the texture, texel size
  // and luminance weights and differs just in the half it writes.
  _shared.thirdDownsample = _shared.secondDownsample->Clone();
  _shared.thirdDownsample->Set("vtxPreTransform", upperHalf);
  _shared.radialBlur->Set("aspectCorrection", aspectCorrection);

  for (const auto& material : {_shared.bloomBrightPass, _shared.blurHorz, _shared.blurVert})
    material->Set("_TexelSize", TexelSize(*_shared.bloom));
  // The bloom goes from the bright pass into its part of texture 1, is blurred across into texture
  // 2 and then vertically into the whole bloom target. The uvTransform of each blur must match the
  // vtxPreTransform of the pass before it.
  _shared.bloomBrightPass->Set("vtxPreTransform", bloomInTexture1);
  _shared.bloomBrightPass->Set("uvTransform", lowerHalf);
  _shared.blurHorz->Set("uvTransform", bloomInTexture1);
  _shared.blurHorz->Set("vtxPreTransform", bloomInTexture2);
  _shared.blurVert->Set("uvTransform", bloomInTexture2);
}

void PostProcessor::ValidateFlareMaterial() {
  if (!_flareMaterial) return;
  // The inverse of GpuInfo::GetTexScaleOffset: clip y = 1 becomes 1 with OpenGL coordinates and 0
  // otherwise.
  _flareMaterial->Set(Snid::Inst().clipSpaceToTexcoord,
                      Vec4{0.5f, GpuInfo::IsOpenGlCoords() ? 0.5f : -0.5f, 0.5f, 0.5f});
  _flareMaterial->Set(Snid::Inst().lensTex, lensTexture);
  // With the tone curve the pre-composed picture is stored at half its brightness.
  _flareMaterial->Set(Snid::Inst().colorMultiplier, Quality().simplifiedRendering ? 2.0f : 1.0f);
}

// Both counts must be at least 1, as they are divisors. The 40 x 25 grid has 41 x 26 = 1066
// vertices and 6000 indices.
std::shared_ptr<Mesh> PostProcessor::CreateTesselatedMesh(std::string name, int across, int up, bool withUv) {
  auto mesh = std::make_shared<Mesh>();
  mesh->name = std::move(name);
  const auto row = static_cast<uint32_t>(across + 1);
  for (int y = 0; y <= up; ++y)
    for (int x = 0; x <= across; ++x) {
      const Vec2 place{static_cast<float>(x) / static_cast<float>(across),
                       static_cast<float>(y) / static_cast<float>(up)};
      const auto v = static_cast<uint32_t>(mesh->vertices.size());
      mesh->vertices.push_back({{place.x, place.y, 0}, {}, withUv ? place : Vec2()});
      // Two triangles per cell; for the 1 x 1 quad they are 0, 2, 3 and 0, 3, 1. The last row and
      // column start no cell, so no index points past the final vertex.
      if (x < across && y < up)
        mesh->indices.insert(mesh->indices.end(), {v, v + row, v + row + 1, v, v + row + 1, v + 1});
    }
  mesh->Changed();
  return mesh;
}

}  // namespace zr
