/*
 * Draws the scene once more with a replacement shader into a half-size texture, turns that into
 * lines in a second texture, and queues two quads that lay the lines over the scene camera's
 * picture. The stencil splits the quads between road and everything else, and both leave out the
 * cars. Render runs the steps in this order because each reads what the one before it made.
 * AddHighlight comes after it and adds a glow from the second texture to the current target.
 * Textures, materials and the quad are made when first needed and let go in OnDisabled.
 */
#include "rendering/wireframe/wireframe_post_effect.h"

#include "platform/core/hardware.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "rendering/post/post_processor.h"
#include "rendering/quality/quality_manager.h"
#include "rendering/shaders/pixel_to_pixel.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<WireframePostEffect>;

namespace {

struct WireframeIds {
  const ShaderId gridScale{"_GridScale"}, uvGridScale{"_UVGridScale"},
      backgroundGridScale{"_BackgroundGridScale"};
  const ShaderId backgroundValues{"_BackgroundValues"}, gridFadeOut{"_GridFadeOut"}, gridLight{"_GridLight"};
  const ShaderId thresholdForAdditive{"_ThresholdForAdditive"}, blend{"_Blend"}, transition{"_Transition"};
  const ShaderId transitionSoftness{"_TransitionSoftness"}, linesLife{"_LinesLife"}, uvShifts{"_UVShifts"};
  const ShaderId closestDepth{"_ClosestDepth"}, lineColorA{"_LineColorA"}, lineColorB{"_LineColorB"},
      pixelSize{"_PixelSize"};
};
const WireframeIds wireframeIds;

}  // namespace

void WireframePostEffect::ColorPass::Initialize(std::shared_ptr<Shader> shader, StencilMaskBit cars,
                                                StencilMaskBit road) {
  // Gathers the bits of cars and road for which the condition holds. For False and True the
  // reference is the road bit and the mask has both, so a pixel passes if it is road and not car.
  // Ignore leaves a bit out of both.
  const auto bitsWhere = [&](auto holds) {
    return static_cast<uint8_t>((holds(cars) ? carStencil : 0) | (holds(road) ? roadStencil : 0));
  };
  _material = Material::ForScreen(std::move(shader), Material::Blend::Premultiplied);
  _material->testsDepth = true;
  _material->stencil = {
      .test = Material::Stencil::Test::Equal,
      .reference = bitsWhere([](StencilMaskBit bit) { return bit == StencilMaskBit::True; }),
      .mask = bitsWhere([](StencilMaskBit bit) { return bit != StencilMaskBit::Ignore; })};
  // The colours are read here and not in Draw, so a later change shows only after the pass has
  // been initialized again.
  _material->Set("_LineColor", lineColor);
  _material->Set("_BackgroundColor", backgroundColor);
  _material->Set("_YNormalColor", yNormalColor);
}

void WireframePostEffect::ColorPass::Draw(const ShaderValues& block, std::shared_ptr<Mesh> quad, int layer,
                                          int queue, Camera& sceneCamera) const {
  _material->SetQueue(queue);
  sceneCamera.Queue({.mesh = std::move(quad), .material = _material, .layer = layer, .properties = block});
}

bool WireframePostEffect::IsRendererEnabled() const {
  return IsActiveAndEnabled() && !QualityManager::isLowMemoryDevice;
}

void WireframePostEffect::Render(Camera& sceneCamera, int layer) {
  if (!IsShown()) return;
  if (!_postProcessMat) _postProcessMat = Material::ForScreen(postProcessShader);
  FitTextures();
  SetGlobals();  // the normals' shader draws the grid, so these come first
  RenderNormals(sceneCamera);
  DrawLines();
  QueueQuads(sceneCamera, layer);
}

void WireframePostEffect::FitTextures() {
  // Half the screen's resolution: the lines are blurred, and they cost a third of a frame at the full one.
  const int width = Screen::Width() / 2, height = Screen::Height() / 2;
  // A 1920 by 1080 screen gives 960 by 540. Until the size changes the textures are kept, along
  // with the filter that lineBlur chose when they were made.
  if (_resultRt && _resultRt->Width() == width && _resultRt->Height() == height) return;
  _resultRt = std::make_shared<RenderTexture>(width, height);
  _resultRt->name = "wireframe result";
  _resultRt->filter = Texture::Filter::Nearest;
  _resultRt2 = std::make_shared<RenderTexture>(width, height, false);
  _resultRt2->name = "wireframe result 2";
  _resultRt2->filter = lineBlur ? Texture::Filter::Linear : Texture::Filter::Nearest;
}

void WireframePostEffect::RenderNormals(const Camera& sceneCamera) {
  Camera& camera = *_camera;
  // Copying comes first, since it would otherwise overwrite the settings made below.
  camera.CopyFrom(sceneCamera);
  camera.layers = (Hardware::isAndroid ? layerMaskForBaked : layerMask) &
                  PostProcessor::Instance()->Context().cullingMask;
  camera.clear = Camera::Clear::Color;
  camera.background = {0.5f, 0.5f, 0, 0};
  camera.target = _resultRt;
  camera.replacementShader = normalShader;
  camera.replacementTag = "Wireframe";
  // Tiled GPUs would otherwise load the old picture into tile memory, although the camera clears
  // it anyway.
  if (GpuInfo::Instance().IsTiled()) _resultRt->DiscardContents();
  camera.Render();
  // The colour has to outlive this call, because DrawLines reads it next.
  if (GpuInfo::Instance().IsTiled()) _resultRt->DiscardContents(false, true);
}

void WireframePostEffect::SetGlobals() const {
  ShaderValues& globals = Shader::Globals();
  // The scales go to the shader as reciprocals, so a gridScale of 4 is sent as 0.25 and a
  // backgroundGridScale of 50 as 2. None of the divisors here may be 0, lightDepth included.
  globals.Set(wireframeIds.gridScale, 1 / gridScale);
  globals.Set(wireframeIds.uvGridScale, 1 / uvGridScale);
  globals.Set(wireframeIds.backgroundGridScale, 100 / backgroundGridScale);
  globals.Set(wireframeIds.backgroundValues, Vec4{backgoundTransitionScale, backgoundTransitionStart, 0, 0});
  globals.Set(wireframeIds.gridFadeOut, 1 / gridFadeOut);
  globals.Set(wireframeIds.gridLight, lightGrid / lightDepth);
  globals.Set(wireframeIds.thresholdForAdditive, thresholdForAdditive);
}

void WireframePostEffect::DrawLines() {
  Material& material = *_postProcessMat;
  // AddHighlight leaves this shared material set to additive blending, which would pile the new
  // lines onto those of the last frame.
  material.blend = Material::Blend::Opaque;
  material.Set(wireframeIds.blend, Vec4{0, lightDepth, 6 / lightDepth, 0});
  material.Set(wireframeIds.transition, transition);
  material.Set(wireframeIds.transitionSoftness, 1 / transitionSoftness);
  material.Set(wireframeIds.linesLife, lineLife);
  if (GpuInfo::Instance().IsTiled()) _resultRt2->DiscardContents();
  // The blit changes the current target, so the one in use is kept and put back for whatever draws
  // next.
  std::shared_ptr<RenderTexture> active = Immediate::Target();
  Immediate::Blit(_resultRt, _resultRt2, material, 0);
  Immediate::SetTarget(std::move(active));
}

void WireframePostEffect::QueueQuads(Camera& sceneCamera, int layer) {
  // The default pass's material stands for all that is made here: both passes and the quad come
  // and go together.
  if (!defaultColorPass.GetMaterial()) {
    const std::shared_ptr<Shader>& shader = lineBlur ? composeWithBlurShader : composeShader;
    defaultColorPass.Initialize(shader, StencilMaskBit::False, StencilMaskBit::False);
    roadColorPass.Initialize(shader, StencilMaskBit::False, StencilMaskBit::True);
    _quad = PostProcessor::CreateTesselatedMesh("Wireframe Fullscreen", 1, 1, false);
  }
  const Vec4 texel = PixelToPixel::TexelToTexcoord(_resultRt2->Width(), _resultRt2->Height());
  PropertyBlock block;
  block.Set(Snid::Inst().vtxTransform, GpuInfo::Instance().GetTexScaleOffset());
  block.Set(Snid::Inst().mainTex, _resultRt2);
  block.Set(wireframeIds.uvShifts, Vec4{lineThicknessForm * texel.x, lineThicknessForm * texel.y, 0, 0});
  block.Set(wireframeIds.closestDepth, GetMinDepth());
  for (const ColorPass* pass : {&defaultColorPass, &roadColorPass})
    pass->Draw(block, _quad, layer, queue, sceneCamera);
}

void WireframePostEffect::AddHighlight(const Vec4& vtxTransform) {
  constexpr int highlightPass = 3;
  // The material is missing until Render has run once since the effect was enabled, and so are the
  // textures used below.
  if (!IsShown() || !_postProcessMat) return;
  const Color &glow = defaultColorPass.glowColor, &road = roadColorPass.glowColor;
  Material& material = *_postProcessMat;
  material.blend = Material::Blend::Add;
  material.Set(Snid::Inst().vtxTransform, vtxTransform);
  material.Set(wireframeIds.lineColorA, glow);
  // Sent as the difference from the glow, so that A plus t times B blends from one colour to the
  // other. With reds of 0.2 and 0.7 B is 0.5: t = 0 gives 0.2 and t = 1 gives 0.7. Parts of B are
  // negative where the road's glow is darker.
  material.Set(wireframeIds.lineColorB,
               Color{road.r - glow.r, road.g - glow.g, road.b - glow.b, road.a - glow.a});
  material.Set(wireframeIds.pixelSize,
               PixelToPixel::TexelToTexcoord(_resultRt->Width(), _resultRt->Height()));
  Immediate::Blit(_resultRt2, Immediate::Target(), material, highlightPass);
}

float WireframePostEffect::GetDepthByParameters(float alpha, float lineIntencity) const {
  // Solves alpha = (8 ln(depth - 1) - transition) / transitionSoftness + lineLife * lineIntencity
  // for the depth. If alpha equals lineLife * lineIntencity, a transition of 0 gives 2 and one of
  // 16 gives about 8.4. The result is never below 1.
  return std::exp((transition + transitionSoftness * (alpha - lineLife * lineIntencity)) / 8) + 1;
}

float WireframePostEffect::GetMinDepth() const {
  constexpr float worthSkipping = 3;  // metres
  // Taken for a line of full intensity at the alpha threshold. A depth of 2 is under the limit and
  // becomes 0, while 8.4 is passed on as it is.
  const float depth = GetDepthByParameters(PostProcessor::alphaThreshold, 1);
  return depth < worthSkipping ? 0 : depth;
}

void WireframePostEffect::OnEnabled() {
  _camera = Get<Camera>();
  _camera->SetEnabled(false);  // it renders only when it is asked
}

void WireframePostEffect::OnDisabled() {
  // The camera outlives the textures, so its target is cleared along with them.
  if (_camera) _camera->target = nullptr;
  _resultRt = _resultRt2 = nullptr;
  _postProcessMat = nullptr;
  _quad = nullptr;
  // Without their materials the passes are set up afresh at the next Render, with the colours and
  // the lineBlur of that moment.
  defaultColorPass.Release();
  roadColorPass.Release();
}

void WireframePostEffect::ColorPass::Describe(FieldTable& table) {
  table.Field("lineColor", &ColorPass::lineColor).Field("backgroundColor", &ColorPass::backgroundColor);
  table.Field("yNormalColor", &ColorPass::yNormalColor).Field("glowColor", &ColorPass::glowColor);
}

void WireframePostEffect::Describe(FieldTable& table) {
  using W = WireframePostEffect;
  table.Field("layerMask", &W::layerMask).Field("layerMaskForBaked", &W::layerMaskForBaked);
  table.Field("normalShader", &W::normalShader).Field("postProcessShader", &W::postProcessShader);
  table.Field("composeShader", &W::composeShader).Field("composeWithBlurShader", &W::composeWithBlurShader);
  table.Field("lightDepth", &W::lightDepth).Field("lightGrid", &W::lightGrid);
  table.Field("gridScale", &W::gridScale).Field("uvGridScale", &W::uvGridScale);
  table.Field("backgroundGridScale", &W::backgroundGridScale).Field("gridFadeOut", &W::gridFadeOut);
  table.Field("transition", &W::transition).Field("transitionSoftness", &W::transitionSoftness);
  table.Field("lineLife", &W::lineLife).Field("turnOffThreshold", &W::turnOffThreshold);
  table.Field("backgoundTransitionScale", &W::backgoundTransitionScale);
  table.Field("backgoundTransitionStart", &W::backgoundTransitionStart).Field("LineBlur", &W::lineBlur);
  table.Field("lineThicknessForm", &W::lineThicknessForm).Field("DefaultColorPass", &W::defaultColorPass);
  table.Field("RoadColorPass", &W::roadColorPass).Field("thresholdForAdditive", &W::thresholdForAdditive);
  table.Field("Queue", &W::queue);
}

}  // namespace zr
