#pragma once

#include "platform/core/life.h"

namespace zr {

class Camera;

// The camera that the post-processor renders; none in a scene that isn't drawn, as on the race server.
Ref<Camera> ActiveRenderingCamera();

}  // namespace zr
