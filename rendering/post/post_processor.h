#pragma once

#include <array>
#include <memory>
#include <string>

#include "platform/drawing/refresh.h"
#include "platform/scene/object.h"
#include "rendering/post/camera_context.h"
#include "rendering/post/hdr_controller.h"
#include "rendering/visibility/camera_visibility_controller.h"

namespace zr {

class GlitchPostEffect;
class PostProcessorParams;
class Texture;
class WireframePostEffect;
struct PostProcessorCommonData;

// Draws the scene for the visible camera. After all late hooks a hidden camera renders the scene into a texture, and
// small passes derive speed blur, bloom, vignette and lens flares from it. When the visible camera renders, its
// PostProcessorAttacher has these composed onto the screen in one draw.
//
// There is a context for each view: one, or two in split-screen mode. Gameplay code sets the effect values of the
// current one, as in PostProcessor::Instance()->Context().fadeBlackFactor = 1. Only one post-processor is enabled at a
// time; enabling another suspends it.
class PostProcessor : public Component {
 public:
  enum class BlurTechnique {
    Radial = 0,
    None = 1,
    DepthOfField = 3
  };  // the number is the pre-compose's pass
  enum class CameraMode { SingleCamera, SplitScreen };

  static constexpr int renderPriority = 10000;         // of the late hook in which the scene is rendered
  static constexpr float alphaThreshold = 2.0f / 255;  // a weaker speed blur is left out
  // No scene camera sees these.
  static constexpr uint32_t flareLayerMask = 1 << 17, velocityLayerMask = 1 << 19;
  static constexpr int bloomVirtualWidth = 128, bloomVirtualHeight = 64;  // texels

  // Set by the quality profile. The targets change their size only with ForceValidateGfxResources.
  struct QualitySwitches {
    bool reducedResolutionRendering = false;
    float resolutionMultiplier = 0;    // of the scene texture, while the resolution is reduced
    bool simplifiedRendering = false;  // no blur, bloom or tone curve
  };
  static QualitySwitches& Quality();

  static Ref<PostProcessor> Instance() { return _instance; }
  // Pixels of the current scene texture, or of the screen while there is none.
  static int ScreenWidth();
  static int ScreenHeight();

  // --- settings ---
  std::shared_ptr<PostProcessorCommonData> commonData;
  HDRController hdrController;
  CameraVisibilityController visibilityController;
  std::shared_ptr<Texture> lensTexture;  // dirt on the lens, which bloom and flares light up
  BlurTechnique blurTechnique = BlurTechnique::Radial;
  float dofFocusDistance = 10, dofDepth = 5;  // metres
  bool showVelocityGeometry = true;
  bool restsWhileCovered = false;          // by a menu that fills the screen: then nothing is drawn
  bool useTargetCameraResolution = false;  // the view's camera gives the size, instead of the main camera
  Ref<WireframePostEffect> wireframePostEffect;
  Ref<GlitchPostEffect> glitchPostEffect;

  // --- views ---
  CameraContext& Context() { return _contexts[_contextIndex]; }
  int ContextCount() const { return _cameraMode == CameraMode::SplitScreen ? 2 : 1; }
  void SelectActiveContext(int index);  // logs an index that isn't in use, and keeps the current context
  void SetCameraMode(CameraMode mode, bool rotatedSplit);
  Ref<Camera> ActiveCamera() { return Context().camera; }
  void SetActiveCamera(Ref<Camera> camera);
  Ref<Camera> SceneCamera();  // the hidden one, brought up to date once in a frame

  // --- effects; a wave's centre runs from -1 to 1 across the screen ---
  void PlayDistortionWaveEffect(Vec2 center);
  void PlayDistortionWaveTeleportEffect(Vec2 center);
  void PlayCrashEffect(Vec2 center);
  void PlayDistortionBlurEffect(float speed);
  bool MotionBlurEnabled() { return Context().radialBlurFocusPointCalculator.enabled; }
  void SetMotionBlurEnabled(bool enabled) { Context().radialBlurFocusPointCalculator.enabled = enabled; }
  float FlareVisibilityFactor() const;
  void SetFlareVisibilityFactor(float factor);
  // The set's values hold during every render, for trying them out. Only one can be registered.
  void SetParamsForPreview(PostProcessorParams& params);
  void UnsetParamsForPreview(PostProcessorParams& params);

  // --- drawing ---
  void RenderFrame();   // the scene and its passes, for every view
  void ColorScenes();   // before the screen's turn, where its size is too much for it: see IsScaledUpFar
  void FinalCompose();  // into the active target
  // The same two in the course of a frame, unless the scene rests. The interface is laid out between them, and may have
  // uncovered it.
  void RenderIfSeen();
  void ComposeIfSeen();
  // Without `repaint` it composes the views as the last frame left them.
  void TakeScreenShot(std::shared_ptr<RenderTexture> destination, bool repaint,
                      std::optional<Color> background = {});
  void ForceValidateGfxResources();

  // And clears.
  static void SetRT(std::shared_ptr<RenderTexture> target, std::shared_ptr<RenderTexture> second = {});
  void DrawFullscreenQuad(std::shared_ptr<Texture> source, Material& material, int pass,
                          bool tesselated = false) const;
  void Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination, Material& material,
            int pass = 0) const;

  static void UpdateCameraConstants(const Camera& camera);
  static Matrix GetViewProjection(Matrix viewProjection, bool revertY);  // with depth from 0 to 1
  static Matrix GetViewProjection(const Camera& camera, bool revertY);
  // A grid from 0 to 1 in x and y.
  static std::shared_ptr<Mesh> CreateTesselatedMesh(std::string name, int across, int up, bool withUv);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  struct Size {
    int width = 0, height = 0;  // pixels
    bool operator==(const Size&) const = default;
  };
  struct RadialBlur {
    Vec4 center, mask;
    float intensity = 0, distance = 0;
  };
  // What the views use in turn.
  struct Shared {
    std::shared_ptr<RenderTexture> withEmission, withDepth, blurred;  // a quarter of the scene texture's size
    // Two pictures of a sixteenth: the bright parts, and above them all.
    std::shared_ptr<RenderTexture> brightPass;
    std::shared_ptr<RenderTexture> bloom;
    std::shared_ptr<Material> precompose, downsample, secondDownsample, thirdDownsample;
    std::shared_ptr<Material> bloomBrightPass, blurHorz, blurVert, radialBlur;
    std::shared_ptr<Mesh> quad, tesselatedQuad;
  };
  class PreviewScope;

  void SetContextDefaults();
  void PlayWave(Vec2 center, const DistortionWaveEffectParams& params);

  // --- post_processor_resources.cpp ---
  Size CameraSize();
  Size SceneTextureSize();
  void CreateResources();
  void CreateContextResources(CameraContext& context, Size size);
  void ReleaseResources();
  void SetUpComposeMaterials();
  void SetUpPassMaterials();
  void ValidateFlareMaterial();

  // --- post_processor_passes.cpp ---
  void SetFrameGlobals() const;
  void RenderContext(bool withWireframe, std::optional<Color> background);
  void PostProcess();
  RadialBlur MeasureRadialBlur();
  void DownsampleScene(BlurTechnique technique, const RadialBlur& blur);
  void DrawBrightPass(BlurTechnique technique);
  void DrawBloom();
  void Precompose(BlurTechnique technique, const RadialBlur& blur);
  bool IsScaledUpFar();
  void SetColors();
  void ComposeContext();

  static inline Ref<PostProcessor> _instance;

  // What the contexts start with.
  float _bloomIntensity = 1;
  Color _colorize{1, 1, 1, 0};
  float _vignetteBeginRadius = 1, _vignetteExpandRadius = 1;
  Color _vignetteColor{0, 0, 0, 0};
  CameraMode _cameraMode = CameraMode::SingleCamera;
  bool _rotatedSplit = false;  // the views lie side by side, turned by a quarter

  std::array<CameraContext, 2> _contexts;
  size_t _contextIndex = 0;
  Shared _shared;
  Size _cameraSize;  // that the targets were made for
  std::shared_ptr<Material> _flareMaterial;
  DistortionBlurEffect _distortionBlurEffect;
  Ref<PostProcessorParams> _paramsForPreview;
  Refresh _bloomRefresh{3};
  int _coveredFrames = 0;   // one after the other
  bool _isResting = false;  // the running frame has not been rendered
};

}  // namespace zr
