#pragma once

#include <memory>
#include <span>

#include "platform/core/life.h"
#include "platform/drawing/device.h"

namespace zr {

class Camera;
class Renderer;
class Texture;

// Inside of the drawing layer: turns what cameras see and what the interface submits into OpenGL calls. Everything is
// drawn into a texture as large as the screen, so that a window and an off-screen surface work alike.
class Painter {
 public:
  static void Close();
  static void Draw(Camera& camera);
  static void DrawOverlay();
  static void Show();  // copies the texture to the window, if there is one
  static std::shared_ptr<Texture> ReadScreen();
  static Device::Figures figures;

 private:
  static void Open();
  static void Draw(Camera& camera, std::span<const Ref<Renderer>> seen);
  static void SmoothEdges();
};

}  // namespace zr
