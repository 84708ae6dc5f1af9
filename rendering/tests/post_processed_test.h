#pragma once

#include "rendering/location/location_render_settings.h"
#include "rendering/post/post_processor.h"
#include "rendering/post/post_processor_attacher.h"
#include "rendering/quality/quality_profile.h"
#include "testing/drawn_test.h"

namespace zr {

// The shipped post-processor on the highest quality, with the camera attached and a plain location.
class PostProcessed : public DrawnTest {
 protected:
  PostProcessed() {
    SetEffects(true);
    camera.Object().Add<PostProcessorAttacher>();
  }

  static void SetEffects(bool on, float resolution = 1) {
    ZRQualitySettings::Profile{.resolutionMultiplier = resolution, .useVfx = on}.Apply();
  }

  PostProcessor& post = *Copy(Resources::LoadTemplate<PostProcessor>("rendering/post_processor"));
  LocationRenderSettings& location = SceneObject::Create("location").Add<LocationRenderSettings>();
};

}  // namespace zr
