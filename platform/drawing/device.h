#pragma once

#include <memory>
#include <string>

namespace zr {

class Texture;

// The window or off-screen surface that cameras draw on. Without one (race server, tests) drawing does nothing.
class Device {
 public:
  struct Settings {
    int width = 1280, height = 720;    // pixels
    bool window = true;                // false: off-screen, which needs no display
    std::string title;
  };

  // Throws std::runtime_error when there is no display or no driver.
  static void Open(const Settings& settings);
  static void Close();
  static bool IsOpen();

  // Hands the window's touches, keys and size to Input and Screen. False once the window has been closed.
  static bool PollEvents();

  // All cameras, then the overlay, then to the screen. Called by World in every frame.
  static void DrawFrame();

  // What the last frame looked like. Waits for the graphics card; none without a device.
  static std::shared_ptr<Texture> ReadScreen();

  struct Figures {                     // of the last frame
    int drawCalls = 0, triangles = 0, renderers = 0;
  };
  static Figures LastFrame();
};

}  // namespace zr
