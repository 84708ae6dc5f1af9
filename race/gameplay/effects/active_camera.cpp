/*
 * Asks the post-processor for its active camera, and gives null when there is no post-processor.
 */
#include "race/gameplay/effects/active_camera.h"

#include "platform/drawing/camera.h"
#include "rendering/post/post_processor.h"

namespace zr {

Ref<Camera> ActiveRenderingCamera() {
  return PostProcessor::Instance() ? PostProcessor::Instance()->ActiveCamera() : nullptr;
}

}  // namespace zr
