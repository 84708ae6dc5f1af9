#pragma once

#include <vector>

#include "platform/core/life.h"

namespace zr {

class Camera;
class Renderer;

// Inside of the drawing layer: which renderers the cameras of a frame see, and the hooks that tell their objects.
class Visibility {
 public:
  // Raises the camera's before-cull and before-render hooks and those of the objects that it sees, which go into `seen`.
  // A hook may let another camera render.
  static void Find(Camera& camera, std::vector<Ref<Renderer>>& seen);

  // After the last camera: tells those objects that no camera has seen in this frame.
  static void EndFrame();
};

}  // namespace zr
