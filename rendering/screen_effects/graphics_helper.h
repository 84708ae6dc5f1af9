#pragma once

#include <memory>

namespace zr {

class RenderTexture;

// Pictures of the scene for menus to stand on.
struct GraphicsHelper {
  // The last frame, without the interface. Without a post-processor that has a camera, the target is only blurred.
  static void TakeBackGroundScreenShot(const std::shared_ptr<RenderTexture>& target, bool blur);
  static void Blur(const std::shared_ptr<RenderTexture>& target);
};

}  // namespace zr
