#pragma once

#include "platform/content/resources.h"
#include "rendering/post/distortion_effects.h"

namespace zr {

struct ProFlareCommonData;

// The tuning that all post-processors share: content/rendering/post_processing.json.
struct PostProcessorCommonData : Asset {
  DistortionWaveEffectParams distortionWaveOnNitro, distortionWaveOnCrash, distortionWaveOnTeleport;
  DistortionBlurEffectParams blurOnHit;
  WobblingEffectParams wobbling;

  Curve radialBlurFactorOverSpeed;      // over km/h
  float radialBlurDistance = 0.2f;      // share of the way to the focus point over which a pixel is smeared
  float radialBlurMaskSize = 0.2f;      // screen heights around the focus point that stay sharp
  float radialBlurSmoothRadius = 0.2f;  // screen heights over which the blur then sets in
  float radialBlurRotationInfluence = 0.6f;
  float lateralMovementSuppression = 3;
  float motionBlurDepthStart = 0.2f;  // metres
  float motionBlurDepthRange = 50;    // metres over which the blur fades with the distance

  std::shared_ptr<ProFlareCommonData> proFlareCommonData;
  float visibilityMarkerAmp = 1;
  // Share of a flare's marker that shows when the flare is fully visible.
  float visibilityMarkerBeginThreshold = 0;
  float visibilityMarkerEndThreshold = 1;    // and when it is hidden
  float visibilityCheckerFilterTime = 0.2f;  // seconds in which a flare fades

  static void Describe(FieldTable& table);
};

}  // namespace zr
