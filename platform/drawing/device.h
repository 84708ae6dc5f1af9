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
    bool fullScreen = false;   // F11 changes it
    bool fitsDesktop = false;  // the window shrinks to what the desktop has free
    bool keepsPace = true;     // false: frames follow each other as fast as they can be drawn
  };

  // Throws std::runtime_error when there is no display or no driver. Main thread, before the world that it shows.
  static void Open(const Settings& settings);
  static void Close();
  static bool IsOpen();
  // Pixels. Only before the window appears: window managers that maximise or tile it refuse another size.
  static void Resize(int width, int height);
  static void Appear();                         // the window, which is hidden until then
  static bool IsClosing();                      // the player has closed the window
  static void SetIcon(const Texture& picture);  // of the window
  // While paused, nothing is drawn on the screen; cameras with a picture of their own go on. For tools that only want
  // the last frame. A minimised window is paused too.
  static void SetPaused(bool paused);
  static bool IsPaused();
  // While a loading screen covers what cameras draw, a long frame leaves out the rest of it. Textures and shaders then
  // reach the graphics card over several frames, and the loading screen keeps moving.
  static void SetCovered(bool covered);

  // What the last frame looked like. Waits for the graphics card; none without a device.
  static std::shared_ptr<Texture> ReadScreen();

  struct Figures {  // of the last frame
    int drawCalls = 0, triangles = 0, renderers = 0;
  };
  static const Figures& LastFrame();

  enum class Api { OpenGl, Vulkan, Metal, Direct3D11 };  // so far every device is opened with the first

  struct Description {     // empty without a device
    std::string renderer;  // as the driver names the graphics card
    bool supportsAstc = false;
    int anisotropy = 1;  // the most samples that a texture may ask for
    Api api = Api::OpenGl;
    std::string vendor;
    int shaderLevel = 0;  // ten times the version of the graphics interface: 32 for 3.2

    bool IsSoftware() const { return renderer.starts_with("llvmpipe"); }
  };
  static const Description& Info();
  // Frees what the driver keeps for compiling shaders; it starts afresh with the next one.
  static void ClearShaderCache();

  struct Quality {
    int textureLimit = 0;              // how many of their finest levels textures with mipmaps leave out
    bool anisotropicFiltering = true;  // for the textures that ask for it
    int verticalSyncCount = 1;         // screen refreshes for each frame; 0: frames don't wait for the screen
    int targetFrameRate = 60;          // frames a second at most, however fast the screen is; 0: no limit
    bool reusesPictures = false;  // shadows, bloom and the like are not drawn in every frame: see Refresh
  };
  static Quality& CurrentQuality();  // starts anew with each world
};

}  // namespace zr
