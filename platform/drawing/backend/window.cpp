#define EGL_NO_X11
#define MESA_EGL_NO_X11_HEADERS
#include "platform/drawing/backend/window.h"

#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstddef>
#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/sdl.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/gyroscope.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"

namespace zr {

namespace {

SDL_Window* window = nullptr;
SDL_GLContext windowContext = nullptr;
EGLDisplay display = EGL_NO_DISPLAY;
EGLContext context = EGL_NO_CONTEXT;
int offScreenWidth = 0, offScreenHeight = 0;  // pixels
bool closing = false;
bool fitsDesktop = false;
bool givesOrders = false;  // Ctrl is held, so keys type nothing
bool usesSensors = false;
SDL_Sensor* gyroscope = nullptr;
bool keepsPace = false;
std::chrono::steady_clock::time_point nextFrame;

struct KeyName {
  SDL_Scancode code;
  Key key;
};
constexpr KeyName keyNames[] = {
    {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, Key::Enter},
    {SDL_SCANCODE_ESCAPE, Key::Back},
    {SDL_SCANCODE_AC_BACK, Key::Back},
    {SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_LSHIFT, Key::Shift},
    {SDL_SCANCODE_RSHIFT, Key::Shift},
    {SDL_SCANCODE_LCTRL, Key::Control},
    {SDL_SCANCODE_RCTRL, Key::Control},
    {SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, Key::End},
};

Key KeyOf(SDL_Scancode code) {
  if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z)
    return static_cast<Key>(static_cast<int>(Key::A) + code - SDL_SCANCODE_A);
  if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9)
    return static_cast<Key>(static_cast<int>(Key::Digit1) + code - SDL_SCANCODE_1);
  if (code == SDL_SCANCODE_0) return Key::Digit0;
  for (const KeyName& name : keyNames)
    if (name.code == code) return name.key;
  return Key::None;
}

// Also for every new world, which knows nothing of its screen.
void TellSize() {
  if (!window) {
    if (context != EGL_NO_CONTEXT) Screen::Set(offScreenWidth, offScreenHeight);
    return;
  }
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  float dpi = 160;
  SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr);
  Screen::Set(width, height, dpi > 0 ? dpi : 160);
}

const bool tellsSize = JoinFrame(FramePhase::WorldStart, [](World&) { TellSize(); });

// From a share of the window, y down, to pixels, y up.
Vec2 Pixels(float x, float y) {
  return {x * static_cast<float>(Screen::Width()), (1 - y) * static_cast<float>(Screen::Height())};
}

Vec2 MousePixels(int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(window, &width, &height);
  return Pixels(static_cast<float>(x) / static_cast<float>(width),
                static_cast<float>(y) / static_cast<float>(height));
}

void PushMouse(Touch::Phase phase, int x, int y) { Input::PushTouch(0, phase, MousePixels(x, y)); }

void PushWheel(const SDL_MouseWheelEvent& wheel) {
  int x = 0, y = 0;
  SDL_GetMouseState(&x, &y);
  Input::PushScroll(wheel.preciseY, MousePixels(x, y));
}

// Pasting is typing: the player's ID of a friend, or a promo code.
void PushClipboard() {
  if (char* text = SDL_GetClipboardText()) {
    Input::PushText(text);
    SDL_free(text);
  }
}

// The letter on the key decides; where it isn't Latin, the key's place does.
void PushOrder(const SDL_Keysym& key) {
  constexpr SDL_Keycode latinEnd = 0x250;
  const SDL_Keycode letter = key.sym < latinEnd ? key.sym : SDLK_a + (key.scancode - SDL_SCANCODE_A);
  if (letter == SDLK_v) PushClipboard();
  if (letter == SDLK_a)
    for (const bool isDown : {true, false}) Input::PushKey(Key::SelectAll, isDown);
}

// An input method shows its choices beside the field.
void FollowTextField() {
  const std::optional<Rect>& field = Input::TextField();
  if (!field) {
    if (SDL_IsTextInputActive()) SDL_StopTextInput();
    return;
  }
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const float scale = static_cast<float>(width) / static_cast<float>(Screen::Width());
  const SDL_Rect place{ToInt(field->x * scale), height - ToInt(field->Top() * scale),
                       ToInt(field->width * scale), ToInt(field->height * scale)};
  SDL_SetTextInputRect(&place);
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

// Whoever drives by keys has no use for the pointer on the road. Escape also serves those who use the mouse.
void ShowPointer(const SDL_Event& event) {
  switch (event.type) {
    case SDL_KEYDOWN:
      if (const Key key = KeyOf(event.key.keysym.scancode);
          key != Key::None && key != Key::Back && !event.key.repeat)
        SDL_ShowCursor(SDL_DISABLE);
      break;
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEWHEEL: SDL_ShowCursor(SDL_ENABLE); break;
    default: break;
  }
}

void PushFinger(Touch::Phase phase, const SDL_TouchFingerEvent& finger) {
  Input::PushTouch(1 + static_cast<int>(finger.fingerId & 0xFFFF), phase, Pixels(finger.x, finger.y));
}

// Phones have a gyroscope, which is started once something wants to know its rate.
void ReadGyroscope() {
  if (!Gyroscope::Current().enabled) return;
  if (!std::exchange(usesSensors, true) && SDL_InitSubSystem(SDL_INIT_SENSOR) == 0)
    for (int i = 0; i < SDL_NumSensors() && !gyroscope; ++i)
      if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) gyroscope = SDL_SensorOpen(i);
  float rate[3];
  if (gyroscope && SDL_SensorGetData(gyroscope, rate, 3) == 0)
    Gyroscope::Current().rotationRate = {rate[0], rate[1], rate[2]};
}

// What panels leave free of the window's monitor; none where the library can't tell.
std::optional<SDL_Rect> FindDesktop() {
  const int monitor = SDL_GetWindowDisplayIndex(window);
  SDL_Rect free, whole;
  if (SDL_GetDisplayUsableBounds(monitor, &free) != 0 || SDL_GetDisplayBounds(monitor, &whole) != 0)
    return {};
  // The library keeps the place that the last monitor had beside an unplugged one. Most desktops then move it to the origin,
  // and nothing is free beyond its size there.
  const bool hasMoved = SDL_GetNumVideoDisplays() == 1 && (whole.x > 0 || whole.y > 0) &&
                        free.x + free.w <= whole.w && free.y + free.h <= whole.h;
  return hasMoved ? SDL_Rect{0, 0, whole.w, whole.h} : free;
}

// Puts the window, with its borders, into the middle of what panels leave free of the desktop, and shrinks it to that. It
// keeps its shape.
void FitDesktop() {
  SDL_PumpEvents();  // learns of the borders, which the window has once it is shown
  if (!fitsDesktop || (SDL_GetWindowFlags(window) & (SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED)))
    return;
  const std::optional<SDL_Rect> desktop = FindDesktop();
  if (!desktop) return;
  int width = 0, height = 0, top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowSize(window, &width, &height);
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  // KDE maximises a window in the direction in which it fills the desktop with its borders, and after full screen leaves two
  // thirds of that. Of the title bar the library learns only when the window is shown.
  constexpr int margin = 1, usualTitleBar = 40;  // pixels
  if (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) top = usualTitleBar;
  const int roomX = desktop->w - left - right - 2 * margin, roomY = desktop->h - top - bottom - 2 * margin;
  const float scale = std::min({1.0f, static_cast<float>(roomX) / static_cast<float>(width),
                                static_cast<float>(roomY) / static_cast<float>(height)});
  width = ToInt(static_cast<float>(width) * scale), height = ToInt(static_cast<float>(height) * scale);
  SDL_SetWindowSize(window, width, height);
  SDL_SetWindowPosition(window, desktop->x + margin + left + (roomX - width) / 2,
                        desktop->y + margin + top + (roomY - height) / 2);
}

// A window whose monitor was unplugged or switched off moves to the first one. The library may still list that monitor, but
// then nothing of it is usable.
void ReturnToSight() {
  SDL_PumpEvents();  // learns where the window is now
  SDL_Rect place;
  SDL_GetWindowPosition(window, &place.x, &place.y);
  SDL_GetWindowSize(window, &place.w, &place.h);
  const std::optional<SDL_Rect> desktop = FindDesktop();
  if (!desktop || SDL_HasIntersection(&place, &*desktop)) return;
  SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  fitsDesktop = true;
}

void ToggleFullScreen() {
  const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
  if (isFull) ReturnToSight();
  for (int i = 0; isFull && i < 2; ++i) FitDesktop();  // the borders come back a moment after the window
  fitsDesktop = false;                                 // from now on the player decides
}

void ChangeFocus(bool hasFocus) {
  Application::hasFocus = hasFocus;
  Application::onFocusChanged.SafetyInvoke(hasFocus);
}

void OpenWindow(const Device::Settings& settings) {
  SDL_SetMainReady();
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  // By its class, desktops group the window and find its icon.
  for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    setenv(variable, std::string(Application::identifier).c_str(), 0);
  if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(std::string("No display: ") + SDL_GetError());
  // What the library falls back to when the display doesn't answer: a game that nobody sees.
  if (!std::getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("The display can't be reached. --off-screen runs the game unseen.");
  }
  // The library takes SIGTERM as the window's closing. A terminal that closes means the same, except under nohup.
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  window = SDL_CreateWindow(
      settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, settings.width, settings.height,
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN |
          (settings.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
  if (window) {
    FitDesktop();  // Wayland's surface begins with this size, which some window managers keep
    windowContext = SDL_GL_CreateContext(window);
  }
  if (!windowContext) {
    const std::string reason = SDL_GetError();
    Window::Close();
    throw std::runtime_error("No window: " + reason);
  }
  // Some drivers give every window a surface that takes colours as linear and brightens them, while ours are final. The
  // switch belongs to the context, which lasts as long as the window.
  if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  SDL_GL_SetSwapInterval(1);
  TellSize();
}

void OpenOffScreen(const Device::Settings& settings) {
  if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
    display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  else
    display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  EGLConfig config = nullptr;
  EGLint count = 0;
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT,
                           EGL_NONE};
  const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
  if (eglInitialize(display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API) &&
      eglChooseConfig(display, wanted, &config, 1, &count) && count > 0)
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
  if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
    Window::Close();
    throw std::runtime_error("No driver for off-screen drawing");
  }
  Window::Resize(settings.width, settings.height);
}

}  // namespace

void Window::Open(const Device::Settings& settings) {
  closing = false;
  keepsPace = settings.keepsPace;
  fitsDesktop = settings.fitsDesktop;
  settings.window ? OpenWindow(settings) : OpenOffScreen(settings);
}

void Window::Resize(int width, int height) {
  offScreenWidth = width;
  offScreenHeight = height;
  if (window) {
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  }
  TellSize();
}

void Window::Appear() {
  if (!window) return;
  FitDesktop();  // before a window manager sees it, which may maximise what is too large
  SDL_ShowWindow(window);
  FitDesktop();  // with the borders that it has now
}

void Window::Close() {
  if (windowContext) SDL_GL_DeleteContext(windowContext);
  if (window) SDL_DestroyWindow(window);
  if (window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  if (std::exchange(usesSensors, false)) SDL_QuitSubSystem(SDL_INIT_SENSOR);
  gyroscope = nullptr;
  windowContext = nullptr;
  window = nullptr;
  if (display != EGL_NO_DISPLAY) {
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context != EGL_NO_CONTEXT) eglDestroyContext(display, context);
#ifndef __SANITIZE_ADDRESS__  // the leak check can only tell the driver's memory from ours while the driver is loaded
    eglTerminate(display);
#endif
  }
  context = EGL_NO_CONTEXT;
  display = EGL_NO_DISPLAY;
}

void Window::SetIcon(const Texture& picture) {
  if (!window) return;
  const int width = picture.Width(), height = picture.Height();
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ABGR8888);
  if (!surface) return;
  for (int row = 0; row < height; ++row)  // a texture's rows run from the bottom up
    std::copy_n(&picture.pixels[static_cast<size_t>((height - 1 - row) * width)], width,
                reinterpret_cast<uint32_t*>(static_cast<std::byte*>(surface->pixels) + row * surface->pitch));
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

void Application::CopyText(const std::string& text) {
  if (window) SDL_SetClipboardText(text.c_str());
}

void Application::OpenWebPage(const std::string& address) {
  if (!address.starts_with("https://") && !address.starts_with("http://"))
    LogError("Not the address of a web page: '{0}'", address);
  else if (window && SDL_OpenURL(address.c_str()) != 0)
    LogError("The web page '{0}' can't be opened: {1}", address, SDL_GetError());
}

void Window::PollEvents() {
  if (!window) return;
  FollowTextField();
  const bool takesPresses = !Input::DropsEarlyPresses();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    ShowPointer(event);
    switch (event.type) {
      case SDL_QUIT: closing = true; break;
      case SDL_APP_LOWMEMORY:
        LogWarning("Low memory signal is caught");  // nothing to drop: assets go with their last user
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) TellSize();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) ChangeFocus(false);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) ChangeFocus(true);
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT && takesPresses)
          PushMouse(Touch::Phase::Began, event.button.x, event.button.y);
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
          PushMouse(Touch::Phase::Moved, event.motion.x, event.motion.y);
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          PushMouse(Touch::Phase::Ended, event.button.x, event.button.y);
        break;
      case SDL_MOUSEWHEEL: PushWheel(event.wheel); break;
      case SDL_FINGERDOWN:
        if (takesPresses) PushFinger(Touch::Phase::Began, event.tfinger);
        break;
      case SDL_FINGERMOTION: PushFinger(Touch::Phase::Moved, event.tfinger); break;
      case SDL_FINGERUP: PushFinger(Touch::Phase::Ended, event.tfinger); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        if (const Key key = KeyOf(event.key.keysym.scancode);
            key != Key::None && (takesPresses || key != Key::Back || event.type == SDL_KEYUP))
          Input::PushKey(key, event.type == SDL_KEYDOWN);
        if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F11 && !event.key.repeat)
          ToggleFullScreen();
        // Some keyboards report AltGr, which types, as Ctrl with Alt.
        givesOrders = (event.key.keysym.mod & KMOD_CTRL) && !(event.key.keysym.mod & KMOD_ALT);
        if (event.type == SDL_KEYDOWN && givesOrders && !event.key.repeat) PushOrder(event.key.keysym);
        break;
      case SDL_TEXTINPUT:
        if (!givesOrders) Input::PushText(event.text.text);
        break;
      default: break;
    }
  }
  ReadGyroscope();
}

bool Window::IsClosing() { return closing; }
bool Window::IsVisible() { return window != nullptr; }
bool Window::IsHidden() {
  return window && (SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

void Window::Show(const Device::Quality& quality) {
  if (!window) return;
  if (SDL_GL_GetSwapInterval() != quality.verticalSyncCount)
    SDL_GL_SetSwapInterval(quality.verticalSyncCount);
  SDL_GL_SwapWindow(window);
}

// Frames keep to a fixed beat, so that on a faster screen they are right on average. Behind the beat it starts anew.
void Window::KeepPace(const Device::Quality& quality) {
  using std::chrono::steady_clock;
  if (!window || !keepsPace || quality.targetFrameRate <= 0) return;
  const auto period = std::chrono::duration_cast<steady_clock::duration>(
      std::chrono::duration<double>(1.0 / quality.targetFrameRate));
  nextFrame = std::max(nextFrame + period, steady_clock::now());
  std::this_thread::sleep_until(nextFrame);
}

}  // namespace zr
