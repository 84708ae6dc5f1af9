/*
 * Manages the current post-processor, its view contexts and the hidden camera that renders the
 * scene. Enabling makes an instance current and creates its resources; disabling releases them
 * and, if it is still current, withdraws its global shader constants. While it is enabled, a
 * separate late component starts the rendering. The camera and wave calls act on the selected
 * context, so in split-screen mode a view must be selected before them. SceneCamera carries the
 * visible camera's state over to the hidden one, with the target and layers of that view.
 */
#include "rendering/post/post_processor.h"

#include "foundation/dev/game_profiler.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "rendering/containers/singleton_stack.h"
#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/flares/pro_flare_batch.h"
#include "rendering/location/render_settings_volume_controller.h"
#include "rendering/post/post_processor_common_data.h"
#include "rendering/post/post_processor_params.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/screen_effects/glitch_post_effect.h"
#include "rendering/shaders/buffer_interaction_constants.h"
#include "rendering/shaders/snid.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {

// A priority holds for all hooks of a type. The post-processor must be enabled before everything that looks for it, yet
// render after everything has moved, so its late step is a component of its own.
class PostProcessorLateStep : public Component {
 public:
  void OnLateFrame() override {
    // The step is a component of its own, so it has to check for itself that the post-processor is
    // enabled.
    if (const Ref<PostProcessor> owner = Get<PostProcessor>();
        owner && owner->IsEnabled() && !Device::IsPaused())
      owner->RenderIfSeen();
  }
  static void Describe(FieldTable& table) { table.Priority(PostProcessor::renderPriority); }
};

template struct Registered<PostProcessor>;

namespace {

void SwitchReducedResolution(bool on) {
  // The switch is registered at static initialisation and doesn't depend on a post-processor, so
  // there may be none when it is used.
  if (!PostProcessor::Instance()) return;
  PostProcessor::Quality().reducedResolutionRendering = on;
  PostProcessor::Instance()->ForceValidateGfxResources();
}
// The comma expression gives the constant a value, which lets the registration run as its
// initialiser.
const bool hasProfilerSwitch = (GameProfiler::AddSwitch("downsample", &SwitchReducedResolution, false), true);

}  // namespace

PostProcessor::QualitySwitches& PostProcessor::Quality() { return WorldState<QualitySwitches>(); }

int PostProcessor::ScreenWidth() {
  return _instance && _instance->Context().sceneTexture ? _instance->Context().sceneTexture->Width()
                                                        : Screen::Width();
}

int PostProcessor::ScreenHeight() {
  return _instance && _instance->Context().sceneTexture ? _instance->Context().sceneTexture->Height()
                                                        : Screen::Height();
}

void PostProcessor::OnCreated() {
  // OnEnabled and the effect calls use commonData without a check, so it must exist from here on.
  if (!commonData) commonData = std::make_shared<PostProcessorCommonData>();
  hdrController.cachedBrightness = hdrController.brightness;  // or the first picture would be black
  SetContextDefaults();
  if (!Get<PostProcessorLateStep>()) Object().Add<PostProcessorLateStep>();
}

void PostProcessor::OnEnabled() {
  // Called while _instance still names the previous post-processor, which the stack needs to be
  // told about before it is replaced.
  SingletonStack<PostProcessor>::BeforeOnEnable(*this, _instance);
  _instance = this;
  CreateResources();
  ProFlareBatch::Instance().Initialize(commonData->proFlareCommonData);
  // Fetched after Initialize, which receives the flare data, and kept for ValidateFlareMaterial.
  _flareMaterial = ProFlareBatch::Instance().GetMaterial();
  ValidateFlareMaterial();
  CameraVisibilityController::Reset();
}

void PostProcessor::OnDisabled() {
  RenderSettingsVolumeController::Reset();
  ReleaseResources();
  // If another post-processor is current by now, the instance, the shader constants and the stack
  // are left as they are.
  if (_instance != this) return;
  _instance = {};
  // Without a post-processor, the alpha of a picture is its coverage again.
  Shader::Globals().Remove(BufferInteractionConstants::highConstantsId);
  Shader::Globals().Remove(BufferInteractionConstants::lowConstantsId);
  SingletonStack<PostProcessor>::AfterOnDisable();
}

void PostProcessor::SetContextDefaults() {
  // Only the views in use get these values, so a change to split screen has to call this again for
  // the second one. Effect values that aren't set here, such as fadeBlackFactor, stay as gameplay
  // code left them.
  for (CameraContext& context : std::span(_contexts).first(ContextCount())) {
    context.bloomIntensity = _bloomIntensity;
    context.colorize = _colorize;
    context.vignette = {_vignetteBeginRadius, _vignetteExpandRadius, _vignetteColor};
  }
  // Index 1 would be out of use after a return to a single camera.
  _contextIndex = 0;
  constexpr uint32_t hidden = flareLayerMask | velocityLayerMask | CameraContext::invisibleMask;
  // The first view loses layers 17, 19 and 24 and the second view's layer 22, but keeps its own 21
  // and the common 23. The second view loses 21 instead of 22.
  _contexts[0].cullingMask = ~(hidden | CameraContext::secondaryCameraMask);
  _contexts[1].cullingMask = ~(hidden | CameraContext::primaryCameraMask);
}

void PostProcessor::SelectActiveContext(int index) {
  if (index != 0 && index != 1) return LogError("Invalid context indext: {0}, should be '0' or '1'", index);
  if (index >= ContextCount()) return LogError("Index '1' only available for split screen mode");
  _contextIndex = static_cast<size_t>(index);
}

void PostProcessor::SetCameraMode(CameraMode mode, bool rotatedSplit) {
  if (mode == _cameraMode) return;
  // Must come before the mode changes, while ContextCount still gives the number of views that the
  // resources were made for.
  ReleaseResources();
  _cameraMode = mode;
  _rotatedSplit = rotatedSplit;
  SetContextDefaults();
  // While disabled, only the settings change; OnEnabled creates the resources for the new mode
  // later.
  if (!IsActiveAndEnabled()) return;
  CreateResources();
  ProFlareBatch::Instance().Rebuild();
  ValidateFlareMaterial();
}

void PostProcessor::SetActiveCamera(Ref<Camera> camera) {
  CameraContext& context = Context();
  // The error doesn't stop the change: the new camera still replaces the old one. Setting null
  // first hands over without the message.
  if (context.camera && camera && camera != context.camera)
    LogError("PostProcessor cannot have more than 1 active camera");
  context.camera = camera;
  // No frame has this number, so the next SceneCamera call copies the new camera even if it
  // already copied the old one in this frame.
  context.cameraFrameId = -1;
  // Starts at the new camera's place, so that the jump between two cameras isn't taken for
  // movement.
  if (camera) context.cameraPrevPosition = camera->Object().Position();
}

Ref<Camera> PostProcessor::SceneCamera() {
  CameraContext& context = Context();
  // Without a visible camera the hidden one is returned as it was last left, and it may be null.
  if (context.cameraFrameId == Time::Frame() || !context.camera || !context.sceneCamera)
    return context.sceneCamera;
  context.cameraFrameId = Time::Frame();
  Camera& hidden = *context.sceneCamera;
  // The copy comes first, because the settings below must replace those of the visible camera. The
  // context's scene texture must exist, as the aspect is taken from it.
  hidden.CopyFrom(*context.camera);
  if (hidden.clear != Camera::Clear::Sky) hidden.clear = Camera::Clear::Color;
  hidden.target = context.sceneTexture;
  hidden.viewport = {0, 0, 1, 1};
  hidden.keepsAlpha = true;
  // Only removes layers, so what the visible camera leaves out stays out here too.
  hidden.layers &= context.cullingMask;
  const float aspect =
      static_cast<float>(hidden.target->Width()) / static_cast<float>(hidden.target->Height());
  hidden.SetAspect(aspect);
  if (_cameraMode == CameraMode::SplitScreen) {
    const float factor = _rotatedSplit ? 2 / (aspect * aspect) : 0.5f;
    hidden.fieldOfView =
        std::atan(factor * std::tan(hidden.fieldOfView * radiansPerDegree)) * degreesPerRadian;
  }
  return hidden;
}

void PostProcessor::PlayWave(Vec2 center, const DistortionWaveEffectParams& params) {
  CameraContext& context = Context();
  // Before the compose material exists there is nothing to draw a wave with, and the call is
  // dropped.
  if (!context.finalComposeMaterial) return;
  // The centre is set once and holds for the whole wave. A second wave in the same view takes over
  // both the centre and the clock.
  context.finalComposeMaterial->Set("DistortionWaveCenter", Vec4{center.x, center.y, 0, 0});
  context.distortionWaveEffect.Play(params);
}

void PostProcessor::PlayDistortionWaveEffect(Vec2 center) {
  PlayWave(center, commonData->distortionWaveOnNitro);
}
void PostProcessor::PlayDistortionWaveTeleportEffect(Vec2 center) {
  PlayWave(center, commonData->distortionWaveOnTeleport);
}
void PostProcessor::PlayCrashEffect(Vec2 center) { PlayWave(center, commonData->distortionWaveOnCrash); }
void PostProcessor::PlayDistortionBlurEffect(float speed) {
  // Unlike the waves, this effect exists once for the post-processor and not for each context.
  _distortionBlurEffect.Play(commonData->blurOnHit, speed);
}

float PostProcessor::FlareVisibilityFactor() const {
  return GpuVisibilityChecker::Instance().visibilityFactor;
}
void PostProcessor::SetFlareVisibilityFactor(float factor) {
  GpuVisibilityChecker::Instance().visibilityFactor = factor;
}

void PostProcessor::SetParamsForPreview(PostProcessorParams& params) {
  // The first set stays registered until it is unset itself; later ones are ignored, and unsetting
  // those has no effect.
  if (!_paramsForPreview) _paramsForPreview = params;
}

void PostProcessor::UnsetParamsForPreview(PostProcessorParams& params) {
  if (_paramsForPreview == &params) _paramsForPreview = {};
}

void PostProcessor::UpdateCameraConstants(const Camera& camera) {
  const Matrix viewProjection = GetViewProjection(camera, false);
  // Previous and current get the same matrix, so a shader that compares them finds no camera
  // movement.
  Shader::Globals().Set(Snid::Inst().viewProjPrev, viewProjection);
  Shader::Globals().Set(Snid::Inst().viewProjCurr, viewProjection);
  Shader::Globals().Set(Snid::Inst().velocityGeometryScale,
                        !_instance || _instance->showVelocityGeometry ? 1.0f : 0.0f);
}

Matrix PostProcessor::GetViewProjection(Matrix viewProjection, bool revertY) {
  // The matrix was passed by value, so the caller's own stays unchanged. Each pass changes one
  // column, and together they change whole rows: the second is y, the third depth.
  for (float* column : viewProjection.m) {
    if (revertY && !GpuInfo::IsOpenGlCoords()) column[1] = -column[1];
    // Turns clip depth from -w..w into 0..w: z = -w gives 0, z = 0 gives w / 2 and z = w stays w.
    column[2] = (column[2] + column[3]) / 2;
  }
  return viewProjection;
}

Matrix PostProcessor::GetViewProjection(const Camera& camera, bool revertY) {
  return GetViewProjection(camera.Projection() * camera.View(), revertY);
}

void PostProcessor::Describe(FieldTable& table) {
  table.Priority(-200);  // before the location, the attacher and the parameter sets
  using P = PostProcessor;
  // The strings are independent of the members' names, as with DOFFocusDistance for
  // dofFocusDistance, so renaming a member doesn't rename its field. restsWhileCovered has no
  // field and is left to code.
  table.Field("commonData", &P::commonData).Field("hdrController", &P::hdrController);
  table.Field("visibilityController", &P::visibilityController);
  table.Field("bloomIntensity", &P::_bloomIntensity).Field("lensTexture", &P::lensTexture);
  table.Field("blurTechnique", &P::blurTechnique).Field("DOFFocusDistance", &P::dofFocusDistance);
  table.Field("DOFDepth", &P::dofDepth).Field("colorize", &P::_colorize);
  table.Field("vignetteBeginRadius", &P::_vignetteBeginRadius);
  table.Field("vignetteExpandRadius", &P::_vignetteExpandRadius).Field("vignetteColor", &P::_vignetteColor);
  table.Field("showVelocityGeometry", &P::showVelocityGeometry);
  table.Field("useTargetCameraResolution", &P::useTargetCameraResolution);
  table.Field("wireframePostEffect", &P::wireframePostEffect);
  table.Field("glitchPostEffect", &P::glitchPostEffect).Field("_cameraMode", &P::_cameraMode);
  table.Field("_rotatedSplit", &P::_rotatedSplit);
}

}  // namespace zr
