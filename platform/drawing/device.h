#pragma once

#include <memory>
#include <string>

namespace zr {

class Texture;

// The window or off-screen surface that cameras draw on. Without one (race server, tests) the frame's cameras still
// cull and call their hooks, and draw nothing.
class Device {
 public:
  struct Settings {
    int width = 1280, height = 720;  // pixels
    bool window = true;              // false: off-screen, which needs no display
    std::string title;
  };

  // Throws std::runtime_error when there is no display or no driver. Main thread, before the world that it shows.
  static void Open(const Settings& settings);
  static void Close();
  static bool IsOpen();
  static bool IsClosing();  // the player has closed the window

  // What the last frame looked like. Waits for the graphics card; none without a device.
  static std::shared_ptr<Texture> ReadScreen();

  struct Figures {  // of the last frame
    int drawCalls = 0, triangles = 0, renderers = 0;
  };
  static const Figures& LastFrame();
};

}  // namespace zr
