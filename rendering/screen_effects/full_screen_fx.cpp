/*
 * Starts the parts that an effect asset has, handing each to the controller that plays it; they
 * don't depend on each other.
 */
#include "rendering/screen_effects/full_screen_fx.h"

#include "rendering/location/render_settings_volume_controller.h"
#include "rendering/post/post_processor.h"
#include "rendering/screen_effects/random_quads.h"

namespace zr {

template struct Registered<FullScreenFX>;

void FullScreenFX::Play() const {
  if (randomQuads) CameraRandomQuadsController::Play(randomQuads);
  if (renderSettings) RenderSettingsVolumeController::Play(renderSettings);
  // Without a post-processor the wave is left out, and the other parts still play.
  if (distortionWave && PostProcessor::Instance())
    PostProcessor::Instance()->PlayDistortionWaveEffect({});  // from the middle of the screen
}

void FullScreenFX::Describe(FieldTable& table) {
  table.Field("randomQuads", &FullScreenFX::randomQuads);
  table.Field("renderSettings", &FullScreenFX::renderSettings);
  table.Field("DistortionWave", &FullScreenFX::distortionWave);
}

}  // namespace zr
