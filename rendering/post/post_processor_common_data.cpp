/*
 * Binds each of the shared tuning values to the name under which the content holds it.
 */
#include "rendering/post/post_processor_common_data.h"

#include "rendering/flares/pro_flare_common_data.h"

namespace zr {

// The explicit instantiation makes the compiler emit the template's static members here, although
// no other code in this source names them.
template struct Registered<PostProcessorCommonData>;

void PostProcessorCommonData::Describe(FieldTable& table) {
  using D = PostProcessorCommonData;
  // The strings are the link to the content: a member can be renamed freely, but a changed string
  // no longer matches content that was written with the old one.
  table.Field("DistortionWaveOnNitro", &D::distortionWaveOnNitro);
  table.Field("DistortionWaveOnCrash", &D::distortionWaveOnCrash);
  table.Field("DistortionWaveOnTeleport", &D::distortionWaveOnTeleport).Field("BlurOnHit", &D::blurOnHit);
  table.Field("Wobbling", &D::wobbling).Field("radialBlurFactorOverSpeed", &D::radialBlurFactorOverSpeed);
  table.Field("radialBlurDistance", &D::radialBlurDistance);
  table.Field("radialBlurMaskSize", &D::radialBlurMaskSize);
  table.Field("radialBlurSmoothRadius", &D::radialBlurSmoothRadius);
  table.Field("radialBlurRotationInfluence", &D::radialBlurRotationInfluence);
  table.Field("lateralMovementSuppression", &D::lateralMovementSuppression);
  table.Field("motionBlurDepthStart", &D::motionBlurDepthStart);
  table.Field("motionBlurDepthRange", &D::motionBlurDepthRange);
  // The header merely declares the type behind this pointer; its definition comes from the include
  // at the top.
  table.Field("ProFlareCommonData", &D::proFlareCommonData);
  table.Field("visibilityMarkerAmp", &D::visibilityMarkerAmp);
  table.Field("visibilityMarkerBeginThreshold", &D::visibilityMarkerBeginThreshold);
  table.Field("visibilityMarkerEndThreshold", &D::visibilityMarkerEndThreshold);
  table.Field("visibilityCheckerFilterTime", &D::visibilityCheckerFilterTime);
}

}  // namespace zr
