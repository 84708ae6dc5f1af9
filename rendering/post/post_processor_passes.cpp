/*
 * Draws the contexts' pictures in two stages. First the scene goes into a texture, and PostProcess
 * condenses blur, bloom, vignette and flares into a small one; later the final compose lays the
 * result on whatever target is bound. The loops over the contexts move _contextIndex itself,
 * because Context() and the passes beneath follow it, so it has to return to 0 afterwards. Behind
 * a loading screen the first stage is skipped after a while, and the compose makes up for it once
 * the cover has gone. TakeScreenShot runs the same stages into a texture of the caller's.
 */
#include "foundation/dev/game_profiler.h"

#include <utility>
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/overlay.h"
#include "platform/drawing/still_scene.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/flares/pro_flare_batch.h"
#include "rendering/location/render_settings_volume_controller.h"
#include "rendering/post/post_processor.h"
#include "rendering/post/post_processor_common_data.h"
#include "rendering/post/post_processor_params.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/screen_effects/glitch_post_effect.h"
#include "rendering/shaders/buffer_interaction_constants.h"
#include "rendering/shaders/snid.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {
namespace {

constexpr int colorPass = 1, placePass = 2;  // of the final compose, in place of its pass 0
constexpr float leastDivisor = 1e-4f;        // stands in for a radius or range that content has left at 0

// The test is on the absolute value, so a clearly negative divisor passes unchanged. A divisor of
// 0 gives a steep but finite result: 1 becomes 10000.
float DividedBy(float value, float divisor) {
  return value / (std::fabs(divisor) < leastDivisor ? leastDivisor : divisor);
}

// Whether it may be drawn only where it changes. Not while an effect changes all of it.
bool StandsStill(PostProcessor& post) {
  const CameraContext& context = post.Context();
  // The factors are compared with exactly 0, so even the last trace of a fading effect has the
  // whole picture drawn.
  return post.restsWhileCovered && post.ContextCount() == 1 && context.fadeBlackFactor == 0 &&
         context.colorizeLayer1Factor == 0 && context.vignetteLayer1Factor == 0 &&
         context.additiveLayerColor == Color{0, 0, 0, 0} && context.wobblingIntensity == 0 &&
         !context.distortionWaveEffect.IsActive() &&
         !(post.glitchPostEffect && post.glitchPostEffect->IsActiveAndEnabled());
}

}  // namespace

// A software renderer pays for every pixel that it colours and smooths, and a large screen has far more of them than the scene.
// A menu's screen is mostly composed only where it changes.
bool PostProcessor::IsScaledUpFar() {
  // A camera of 1920 x 1080 has 2073600 pixels. One scene of 800 x 450 has 360000, which is 5.76
  // for each and counts as far; one of 960 x 540 gives 4 and doesn't. The scene's pixels are
  // multiplied by the number of contexts, so a split screen reaches the limit later.
  constexpr float most = 5;  // pixels of the screen for each of the scene
  const std::shared_ptr<RenderTexture>& scene = Context().sceneTexture;
  return scene && Device::CurrentQuality().reusesPictures && !restsWhileCovered &&
         static_cast<float>(_cameraSize.width * _cameraSize.height) >
             most * static_cast<float>(scene->Width() * scene->Height() * ContextCount());
}

// While it lives, the values of the preview set hold. Afterwards the first context is current.
class PostProcessor::PreviewScope {
 public:
  explicit PreviewScope(PostProcessor& owner) : _owner(owner), _params(owner._paramsForPreview) {
    if (_params) _params->PushParams(_owner);
  }
  // A copy would pop the same set a second time.
  PreviewScope(const PreviewScope&) = delete;
  ~PreviewScope() {
    // Writes the saved values back, so a change made to them inside the scope is lost.
    if (_params) _params->PopParams(_owner);
    // PopParams selects the context that the set acts on, so the index is reset after it and not
    // before.
    _owner._contextIndex = 0;
  }

 private:
  PostProcessor& _owner;
  Ref<PostProcessorParams> _params;
};

void PostProcessor::SetRT(std::shared_ptr<RenderTexture> target, std::shared_ptr<RenderTexture> second) {
  Immediate::SetTarget(std::move(target), std::move(second));
  Immediate::Clear({1, 0, 0, 1});  // spares a tiled GPU from loading it, and shows what a pass fails to cover
}

void PostProcessor::DrawFullscreenQuad(std::shared_ptr<Texture> source, Material& material, int pass,
                                       bool tesselated) const {
  // Draws into the target that is already bound and doesn't clear it, so a second draw can add to
  // a first one. Blit is the variant that binds and clears.
  material.Set(Snid::Inst().mainTex, std::move(source));
  if (_shared.quad)
    Immediate::Draw(tesselated ? *_shared.tesselatedQuad : *_shared.quad, material, {.pass = pass});
}

void PostProcessor::Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination,
                         Material& material, int pass) const {
  SetRT(std::move(destination));
  DrawFullscreenQuad(std::move(source), material, pass);
}

void PostProcessor::RenderFrame() {
  if (!Context().sceneRenderingEnabled || !Context().camera || !Context().sceneCamera) return;
  GameProfiler::BeginGroup("Postprocessor", GameProfiler::GroupType::Render);
  if (CameraSize() != _cameraSize) ForceValidateGfxResources();  // the window has been resized
  for (CameraContext& context : _contexts)
    context.cameraFrameId = -1;  // an earlier copy predates the late hooks
  // One camera's position serves the whole frame: visibility and render settings follow it, not
  // the camera of each view.
  const Vec3 position = Context().camera->Object().Position();
  visibilityController.UpdateVisibility(position);
  {
    const PreviewScope preview(*this);
    RenderSettingsVolumeController::Update(position);
    // The bloom's targets also carry what the flares need, so when this update returns true the
    // bloom is drawn even if its turn hasn't come.
    if (Device::IsOpen() && ProFlareBatch::Instance().Update()) _bloomRefresh.Force();
    SetFrameGlobals();
    for (_contextIndex = 0; _contextIndex < static_cast<size_t>(ContextCount()); ++_contextIndex)
      RenderContext(true, {});
  }
  GameProfiler::EndGroup();
}

void PostProcessor::RenderIfSeen() {
  // Behind the loading screen, a new scene first hands its textures and shaders to the graphics card.
  constexpr int firstPictures = 30;  // frames
  const bool isCovered = restsWhileCovered && Device::IsOpen() && Overlay::CoversScreen();
  // A single uncovered frame starts the count again. Thirty covered frames are still drawn, and
  // the 31st is the first to be skipped.
  _coveredFrames = isCovered ? _coveredFrames + 1 : 0;
  _isResting = _coveredFrames > firstPictures;
  if (!_isResting) RenderFrame();
}

void PostProcessor::ComposeIfSeen() {
  if (_isResting && Overlay::CoversScreen()) return;
  // The cover has gone since the first stage was skipped, so that stage is made up for now.
  // Clearing the flag in the same step keeps it from being done twice.
  if (std::exchange(_isResting, false)) {
    // The passes of RenderFrame bind targets of their own, so the one to compose into is
    // remembered and bound again.
    const std::shared_ptr<RenderTexture> target = Immediate::Target();
    RenderFrame();
    Immediate::SetTarget(target);
  }
  FinalCompose();
}

void PostProcessor::SetFrameGlobals() const {
  // Shaders store y - depth * x: 0.5 in focus, or for the speed blur 0.7 close by and 0 far away.
  const bool hasFocus = blurTechnique == BlurTechnique::DepthOfField;
  const float range = hasFocus ? dofDepth : commonData->motionBlurDepthRange;
  const float start = hasFocus ? dofFocusDistance : commonData->motionBlurDepthStart;
  // With a range of 50 and a start of 0.2, the speed blur gets x = 0.02 and y = 0.704: a depth of
  // 0.2 m gives 0.7, and 35.2 m gives 0. With focus at 10 and a depth range of 20, x is 0.05 and y
  // is 1, which gives 0.5 at a depth of 10.
  const Vec4 depthValues{DividedBy(1, range), DividedBy(start, range) + (hasFocus ? 0.5f : 0.7f), 0, 0};
  ShaderValues& globals = Shader::Globals();
  globals.Set(Snid::Inst().motionBlurDepthValues, depthValues);
  globals.Set(Snid::Inst().motionBlurDepthValuesCar, hasFocus ? depthValues : Vec4());
  globals.Set(BufferInteractionConstants::highConstantsId, BufferInteractionConstants::highConstants);
  globals.Set(BufferInteractionConstants::lowConstantsId, BufferInteractionConstants::lowConstants);
}

void PostProcessor::RenderContext(bool withWireframe, std::optional<Color> background) {
  const CameraContext& context = Context();
  if (!context.camera) return;
  Camera& camera = *SceneCamera();
  GpuVisibilityChecker::Instance().RenderVisibilityMeshes(*context.sceneTexture, camera, Object().layer);
  // Comes after the visibility meshes, which are still given the texture with its old contents.
  // From here on these aren't needed, and a tiled GPU is spared loading them.
  if (GpuInfo::Instance().IsTiled()) context.sceneTexture->DiscardContents();
  if (withWireframe && wireframePostEffect && wireframePostEffect->IsRendererEnabled())
    wireframePostEffect->Render(camera, Object().layer);
  if (background) {
    camera.clear = Camera::Clear::Color;
    camera.background = *background;
  }
  // When this returns true, PostProcess is skipped and the small pictures stay as an earlier frame
  // left them. A screenshot comes with withWireframe false, so it doesn't ask for the sparing way.
  const bool hasOldPasses = StillScene::Render(camera, withWireframe && StandsStill(*this));
  if (background) Context().cameraFrameId = -1;  // the next copy brings the usual one back
  if (!Device::IsOpen() || !context.sceneTexture || hasOldPasses) return;  // a hook may have switched it off
  PostProcess();
  StillScene::AddLayer(*context.preComposedTexture);
}

// 1. The scene is reduced to a quarter, with its depth and its glow, and smeared towards the focus point.
// 2. Its bright parts are reduced further and blurred into the bloom. The flares' visibility and colours are written
//    into the spare texels of the same targets.
// 3. Blur, bloom, vignette and flares are gathered in one small picture: the final compose only has to add its colour
//    to the scene, which it weighs by its alpha.
void PostProcessor::PostProcess() {
  CameraContext& context = Context();
  context.distanceFactor = _distortionBlurEffect.DistanceFactor();
  context.fineBlurFactor = _distortionBlurEffect.FineBlurFactor();
  const RadialBlur blur = MeasureRadialBlur();
  const bool isSimplified = Quality().simplifiedRendering;
  const bool isTooSlow = blurTechnique == BlurTechnique::Radial && blur.intensity < alphaThreshold;
  // The passes go by this local choice. The member stays as it is, and the depth values in
  // SetFrameGlobals still follow it.
  const BlurTechnique technique = isSimplified || isTooSlow ? BlurTechnique::None : blurTechnique;

  // Set anew in each run, since ComposeContext may have left the texture on Nearest.
  context.sceneTexture->filter = Texture::Filter::Linear;
  if (!isSimplified) DownsampleScene(technique, blur);
  if (ContextCount() > 1 || _bloomRefresh.IsDue()) {  // Contexts share the bloom's targets.
    // Simplified rendering has no bright pass, but DrawBloom still runs for it, because the
    // flares' visibility and colours are written there.
    if (!isSimplified) DrawBrightPass(technique);
    DrawBloom();
  }
  Precompose(technique, blur);
}

PostProcessor::RadialBlur PostProcessor::MeasureRadialBlur() {
  constexpr float shortestFrame = 1e-6f;  // seconds
  CameraContext& context = Context();
  if (blurTechnique != BlurTechnique::Radial || Quality().simplifiedRendering) {
    // Keeps the previous position up to date while no speed is measured, so that the first
    // measurement after switching back doesn't start from a place the camera left long ago.
    context.cameraPrevPosition = context.camera->Object().Position();
    return {};
  }
  const PostProcessorCommonData& data = *commonData;
  // A paused game has a delta of 0, and a speed needs a time to divide by.
  const float dt = Time::Delta() == 0 ? shortestFrame : Time::Delta();
  const auto focus = context.radialBlurFocusPointCalculator.CalcFocusPointAndSpeed(dt, context, data);
  const float speed = focus.speed + context.speedOffset + context.speedOffset2;
  // At a fineBlurFactor of 0 the speed has no influence and the intensity is fineBlurFactorPower
  // itself; at 1 it is the curve's value times that power.
  const float intensity = Lerp(1, data.radialBlurFactorOverSpeed.Evaluate(speed), context.fineBlurFactor) *
                          context.fineBlurFactorPower;
  // The first two mask values form a ramp, distance * slope - size * slope. With 0.2 for both size
  // and smooth radius the slope is 5 and the offset -1, so the blur sets in at 0.2 screen heights
  // and is full at 0.4.
  const float slope = DividedBy(1, data.radialBlurSmoothRadius);
  return {.center = {focus.center.x, focus.center.y, 0, 0},
          .mask = {slope, -data.radialBlurMaskSize * slope, slope, 2 * intensity},
          .intensity = intensity,
          .distance = data.radialBlurDistance * context.distanceFactor * focus.deltaMult};
}

void PostProcessor::DownsampleScene(BlurTechnique technique, const RadialBlur& blur) {
  const Snid& ids = Snid::Inst();
  // Both targets are bound together, so that one draw fills them.
  SetRT(_shared.withDepth, _shared.withEmission);
  DrawFullscreenQuad(Context().sceneTexture, *_shared.downsample, 0);
  if (wireframePostEffect && wireframePostEffect->IsRendererEnabled()) {
    // Bound directly and not through SetRT, whose clearing would wipe out what the draw above has
    // just put there.
    Immediate::SetTarget(_shared.withEmission);
    wireframePostEffect->AddHighlight(_shared.downsample->Get(ids.vtxTransform));
  }

  if (technique == BlurTechnique::Radial) {
    _shared.radialBlur->Set(ids.radialBlurCenter, blur.center);
    _shared.radialBlur->Set(ids.radialBlurMaskIntensityConst, blur.mask);
    _shared.radialBlur->Set(ids.radialBlurDistance, blur.distance);
    Blit(_shared.withDepth, _shared.blurred, *_shared.radialBlur);
  }
}

void PostProcessor::DrawBrightPass(BlurTechnique technique) {
  Blit(_shared.withEmission, _shared.brightPass, *_shared.secondDownsample,
       technique == BlurTechnique::Radial ? 0 : 1);
  // Goes into the bright pass target too, which Blit has left bound. Another SetRT would clear the
  // first half of the work.
  DrawFullscreenQuad(_shared.withDepth, *_shared.thirdDownsample, 1);
}

void PostProcessor::DrawBloom() {
  CameraContext& context = Context();
  GpuVisibilityChecker& checker = GpuVisibilityChecker::Instance();
  const bool hasBloom = !Quality().simplifiedRendering;
  const std::shared_ptr<RenderTexture>& current = context.bloomTexture1[context.bloomTexture1Index];
  // The index flips between the two lines, so their order matters. At index 0, current is texture
  // 0 and previous is texture 1; the next call swaps them, and what is drawn now becomes its
  // previous.
  const std::shared_ptr<RenderTexture>& previous = context.bloomTexture1[context.bloomTexture1Index ^= 1];

  SetRT(current);
  _shared.bloomBrightPass->Set(Snid::Inst().prevBrightPass, previous);
  if (hasBloom) DrawFullscreenQuad(_shared.brightPass, *_shared.bloomBrightPass, 0);
  // Follows the full quad, which would otherwise paint over the texels written here. It also runs
  // without bloom, when the target has just been cleared.
  checker.UpdateVisibilityTexture(context.sceneTexture, previous);

  SetRT(context.bloomTexture2);
  if (hasBloom) DrawFullscreenQuad(current, *_shared.blurHorz, 0);
  // Reads the current texture, so it has to wait until both the bright pass and the visibility are
  // in it.
  checker.UpdateColorTexture(current);

  // The blur is split into a horizontal and a vertical pass. The second ends in a texture that the
  // contexts share, which is why a split screen draws its bloom anew for each of them.
  if (hasBloom) Blit(context.bloomTexture2, _shared.bloom, *_shared.blurVert);
}

void PostProcessor::Precompose(BlurTechnique technique, const RadialBlur& blur) {
  constexpr int simplifiedPass = 2;
  constexpr float blurSamples = 7;
  const Snid& ids = Snid::Inst();
  const CameraContext& context = Context();
  Material& material = *_shared.precompose;
  if (technique == BlurTechnique::Radial) {
    // The weights add up to 1. At a fineBlurFactor of 1 all seven samples weigh 1/7; at 0 the
    // first has the full weight and the other six none, which leaves the picture sharp.
    const float firstWeight = Lerp(1, 1 / blurSamples, context.fineBlurFactor);
    material.Set(ids.radialBlurCenter, blur.center);
    material.Set(ids.radialBlurMaskIntensityConst, blur.mask);
    material.Set(ids.radialBlurDistance, blur.distance * 4 / blurSamples);
    material.Set(ids.radialBlurWeightsConst, Vec4{firstWeight, (1 - firstWeight) / (blurSamples - 1), 0, 0});
  }
  material.Set(ids.bloomIntensity, context.bloomIntensity);

  const auto [begin, expand, color] =
      VignetteParams::Lerp(context.vignette, context.vignetteLayer1, context.vignetteLayer1Factor);
  // Taken as x * d * d + y, the values make a ramp that is 0 at d = begin / 2 and 1 at d = (begin
  // + expand) / 2. With 1 for both radii the slope is 1/3, x is 4/3 and y is -1/3, so it runs from
  // d = 0.5 to d = 1.
  const float slope = DividedBy(1, (begin + expand) * (begin + expand) - begin * begin);
  material.Set(ids.vignetteIntensityConst, Vec4{4 * slope, -slope * begin * begin, 0, 0});
  // The colour is multiplied by its alpha beforehand: a red of 0.8 with an alpha of 0.5 is passed
  // as 0.4.
  material.Set(ids.vignetteColor, Color{color.r * color.a, color.g * color.a, color.b * color.a, color.a});
  material.Set(ids.additiveLayerColor, context.additiveLayerColor);
  // The technique's number doubles as the number of the shader pass, so the order of the enum and
  // that of the passes have to agree.
  Blit(_shared.withDepth, context.preComposedTexture, material,
       Quality().simplifiedRendering ? simplifiedPass : static_cast<int>(technique));

  if (!_flareMaterial || !context.flareMesh) return;
  // DrawBloom had the flares' colours written into this texture. The mesh is drawn on top of the
  // small picture, which Blit has left bound.
  _flareMaterial->Set(ids.colorTex, context.bloomTexture2);
  Immediate::Draw(*context.flareMesh, *_flareMaterial, {.section = 0});
}

void PostProcessor::FinalCompose() {
  if (!IsActiveAndEnabled()) return;
  // The caller has to bind the target first, as nothing below does: ComposeIfSeen keeps the
  // current one, and TakeScreenShot sets its own.
  const PreviewScope preview(*this);
  for (_contextIndex = 0; _contextIndex < static_cast<size_t>(ContextCount()); ++_contextIndex)
    if (Context().sceneTexture) ComposeContext();
}

// Binding the screen before would cost another pass over all its pixels.
void PostProcessor::ColorScenes() {
  const PreviewScope preview(*this);
  for (_contextIndex = 0; _contextIndex < static_cast<size_t>(ContextCount()); ++_contextIndex) {
    CameraContext& context = Context();
    if (!IsScaledUpFar()) {
      // An empty texture tells ComposeContext to colour the picture itself, and the memory is
      // released once scaling no longer calls for it.
      context.coloredTexture = nullptr;
      continue;
    }
    if (!context.coloredTexture)
      context.coloredTexture = std::make_shared<RenderTexture>(context.sceneTexture->Width(),
                                                               context.sceneTexture->Height(), false);
    SetColors();
    context.sceneTexture->filter = Texture::Filter::Linear;
    // The colouring is paid for at the scene's size here. ComposeContext then has the result put
    // on the screen with placePass.
    Blit(context.sceneTexture, context.coloredTexture, *context.finalComposeMaterial, colorPass);
  }
}

void PostProcessor::SetColors() {
  static const ShaderId hdrKeyword("HDR");
  const CameraContext& context = Context();
  Material& material = *context.finalComposeMaterial;
  const Color tint = Lerp(context.colorize, context.colorizeLayer1, context.colorizeLayer1Factor);
  // The scene's share in the last value and the tint's share add up to what the fade leaves. With
  // a fade of 0.2 and a tint alpha of 0.25, shown is 0.8, tinted is 0.2 and 0.6 remains. A
  // complete fade makes all four values 0.
  const float shown = 1 - context.fadeBlackFactor, tinted = shown * tint.a;
  material.Set(Snid::Inst().colorizeConst,
               Vec4{tinted * tint.r, tinted * tint.g, tinted * tint.b, shown - tinted});
  const bool isFull = !Quality().simplifiedRendering;
  if (isFull) hdrController.Set(material);
  // Set in both cases, or a change of quality would leave the material with the earlier state.
  material.SetKeyword(hdrKeyword, isFull);
}

void PostProcessor::ComposeContext() {
  constexpr float leastWobbling = 0.01f;
  CameraContext& context = Context();
  Material& material = *context.finalComposeMaterial;
  context.distortionWaveEffect.Update(Time::Delta());
  _distortionBlurEffect.Update(Time::Delta());
  commonData->wobbling.Apply(material, context.wobblingIntensity);
  // Needed even though ColorScenes does the same, since that isn't called for a camera with a
  // target texture or for a screenshot.
  SetColors();

  // The full compose also smooths edges, for which it reads between the pixels.
  const bool isDistorted =
      context.distortionWaveEffect.IsActive() || context.wobblingIntensity > leastWobbling;
  const bool isFiltered =
      !Quality().simplifiedRendering || isDistorted || Quality().reducedResolutionRendering;
  context.sceneTexture->filter = isFiltered ? Texture::Filter::Linear : Texture::Filter::Nearest;

  // A glitch takes the place of the usual compose. The coloured picture is used for the screen
  // alone, so with a target bound, as for a screenshot, the compose starts from the scene itself.
  // The tesselated quad is asked for while a wave or wobbling distorts the picture.
  if (glitchPostEffect && glitchPostEffect->IsActiveAndEnabled())
    glitchPostEffect->DrawFullscreenQuad(context.sceneTexture, material);
  else if (context.coloredTexture && !Immediate::Target())
    DrawFullscreenQuad(context.coloredTexture, material, placePass, isDistorted);
  else
    DrawFullscreenQuad(context.sceneTexture, material, 0, isDistorted);
}

void PostProcessor::TakeScreenShot(std::shared_ptr<RenderTexture> destination, bool repaint,
                                   std::optional<Color> background) {
  if (!Context().camera || !Context().sceneCamera) return;
  // Without repainting, the scene textures of the last frame are composed once more into the
  // destination.
  if (repaint) {
    const Texture& scene = *Context().sceneTexture;
    if (scene.Width() != destination->Width() || scene.Height() != destination->Height())
      ForceValidateGfxResources();
    SetFrameGlobals();
    for (_contextIndex = 0; _contextIndex < static_cast<size_t>(ContextCount()); ++_contextIndex)
      RenderContext(false, background);
    // No PreviewScope guards this loop, so the index is reset by hand. It would otherwise stand
    // one past the last context.
    _contextIndex = 0;
  }
  // The destination is still bound when the method returns.
  Immediate::SetTarget(std::move(destination));
  FinalCompose();
}

}  // namespace zr
