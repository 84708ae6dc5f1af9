#pragma once

#include <array>
#include <memory>

#include "platform/core/life.h"
#include "rendering/post/distortion_effects.h"
#include "rendering/post/radial_blur_focus.h"
#include "rendering/post/vignette_params.h"

namespace zr {

class Camera;
class Mesh;
class RenderTexture;

// Everything that the post-processor keeps for one view. The effect values are for gameplay code to set.
struct CameraContext {
  // Objects on these layers are seen by the first view only, by the second only, by both and by neither.
  static constexpr int primaryCameraLayer = 21, secondaryCameraLayer = 22, bothCamerasLayer = 23,
                       invisibleLayer = 24;
  static constexpr uint32_t primaryCameraMask = 1 << primaryCameraLayer;
  static constexpr uint32_t secondaryCameraMask = 1 << secondaryCameraLayer;
  static constexpr uint32_t bothCamerasMask = 1 << bothCamerasLayer;
  static constexpr uint32_t invisibleMask = 1 << invisibleLayer;

  // --- effect values ---
  float bloomIntensity = 1;
  float speedOffset = 0, speedOffset2 = 0;  // km/h, added to the camera's speed for the blur
  Color colorize{1, 1, 1, 0};               // the picture's brightness in this colour; alpha is its weight
  Color colorizeLayer1{0, 0, 0, 0};
  float colorizeLayer1Factor = 0;  // 0..1, from `colorize` to `colorizeLayer1`
  VignetteParams vignette, vignetteLayer1;
  float vignetteLayer1Factor = 0;
  float distanceFactor = 1, fineBlurFactor = 1;  // every pass takes these from the blur of a hit
  float fineBlurFactorPower = 1;                 // multiplies the speed blur
  Color additiveLayerColor{0, 0, 0, 0};
  float fadeBlackFactor = 0;  // 0 shows the picture, 1 is black
  float wobblingIntensity = 0;
  bool sceneRenderingEnabled = true;  // while off, the last picture stays

  // --- the post-processor's own ---
  Ref<Camera> camera;          // the visible one
  Ref<Camera> sceneCamera;     // the hidden one, which renders into `sceneTexture`
  int64_t cameraFrameId = -1;  // the frame in which the hidden one last copied the visible one
  uint32_t cullingMask = 0;
  Vec3 cameraPrevPosition;
  RadialBlurFocusPointCalculator radialBlurFocusPointCalculator;
  DistortionWaveEffect distortionWaveEffect;

  std::shared_ptr<RenderTexture> sceneTexture, preComposedTexture;
  std::shared_ptr<RenderTexture>
      coloredTexture;  // of the scene's size; null where the screen is composed at once
  // The bright pass writes these in turn. Above the bloom they hold the flares' visibility.
  std::array<std::shared_ptr<RenderTexture>, 2> bloomTexture1;
  size_t bloomTexture1Index = 0;  // the one that is written next
  // Blurred sideways; right of the bloom it holds the flares' colours.
  std::shared_ptr<RenderTexture> bloomTexture2;
  std::shared_ptr<Material> finalComposeMaterial;
  std::shared_ptr<Mesh> flareMesh;
};

}  // namespace zr
