#include "race/gameplay/effects/active_camera.h"

#include "platform/drawing/camera.h"

namespace zr {

Ref<Camera> ActiveRenderingCamera() { return Camera::Main(); }

}  // namespace zr
