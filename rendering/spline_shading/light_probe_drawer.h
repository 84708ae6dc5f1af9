#pragma once

#include "platform/maths/maths.h"

namespace zr {

class Camera;

// Shows developers the ambient light of a place as a small ball: the light on its top, and what the ground throws back
// on its bottom.
class LightProbeDrawer {
 public:
  // In the camera's next render.
  static void DrawOne(Camera& camera, const Vec3& position, const Vec3& roadUp, const Color& light,
                      const Color& albedo, float radius);
};

}  // namespace zr
