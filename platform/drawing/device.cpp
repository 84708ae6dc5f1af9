/*
 * Opens and closes the graphics device and ties it to the frame. Two functions join the frame when
 * the program starts: one polls the window and starts the painter, the other renders the cameras,
 * finishes the picture and waits for the next frame to be due. The pause, cover and quality
 * settings belong to the world, while the description and figures belong to the device.
 */
#include "platform/drawing/device.h"

#include <utility>

#include <epoxy/gl.h>

#include "platform/core/world_state.h"
#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/backend/painter.h"
#include "platform/drawing/backend/visibility.h"
#include "platform/drawing/backend/window.h"
#include "platform/drawing/camera.h"
#include "platform/scene/frame.h"

namespace zr {

namespace {

// These belong to the device, which outlives worlds.
int openings = 0;
Device::Description description;
Device::Figures lastFigures;

struct ScreenState {
  bool isPaused = false, isCovered = false;
};

void DrawFrame(World&) {
  const bool paused = Device::IsPaused();
  const std::vector<Camera*>& all = Camera::All();
  // References replace the raw pointers because hooks may disable or destroy cameras during the
  // loop, which changes the list behind All().
  static std::vector<Ref<Camera>> cameras;  // keeps its memory from frame to frame
  cameras.assign(all.begin(), all.end());
  for (const Ref<Camera>& camera : cameras)
    if (camera && camera->IsActiveAndEnabled() && (camera->target || !paused)) camera->Render();
  Visibility::EndFrame();
  if (Painter* painter = Painter::Current(); painter && !paused) {
    painter->FinishFrame();
    // Takes the counts and sets them back to zero for the next frame. While paused, the figures of
    // the last finished frame remain.
    lastFigures = std::exchange(painter->figures, {});
  }
  Window::KeepPace(Device::CurrentQuality());
}

// Needs a current context: without one glGetString returns null, from which no string can be made.
// The initialiser follows the order of the fields in Description.
Device::Description DescribeContext() {
  Device::Description found{reinterpret_cast<const char*>(glGetString(GL_RENDERER)),
                            epoxy_has_gl_extension("GL_KHR_texture_compression_astc_ldr")};
  // A software renderer offers it too, at many times the cost of a frame.
  if (epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic") && !found.IsSoftware())
    glGetIntegerv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &found.anisotropy);
  found.vendor = reinterpret_cast<const char*>(glGetString(GL_VENDOR));
  found.shaderLevel = epoxy_gl_version();
  return found;
}

// The constant exists for its initialiser, which registers the function. Polling comes first, so
// the painter starts after the window's events are handled.
const bool polls = JoinFrame(FramePhase::Events, [](World&) {
  Window::PollEvents();
  if (Painter* painter = Painter::Current()) painter->StartFrame(WorldState<ScreenState>().isCovered);
});
const bool draws = JoinFrame(FramePhase::Draw, &DrawFrame);

}  // namespace

// The context must exist before it can be described. Each opening gets a new number, 1, then 2,
// and 0 means closed; if the window throws, the device stays closed.
void Device::Open(const Settings& settings) {
  Close();
  Window::Open(settings);
  Gpu::device = ++openings;
  description = DescribeContext();
}

// The painter goes first, while the context still exists, and the window last. A second call does
// nothing.
void Device::Close() {
  if (!IsOpen()) return;
  Painter::Close();
  description = {};
  Gpu::device = 0;
  Window::Close();
}

bool Device::IsOpen() { return Gpu::device != 0; }
void Device::Resize(int width, int height) { Window::Resize(width, height); }
void Device::Appear() { Window::Appear(); }
void Device::SetPaused(bool paused) { WorldState<ScreenState>().isPaused = paused; }
// Either cause is enough, so SetPaused(false) doesn't resume drawing in a minimised window.
bool Device::IsPaused() { return WorldState<ScreenState>().isPaused || Window::IsHidden(); }
void Device::SetCovered(bool covered) { WorldState<ScreenState>().isCovered = covered; }
bool Device::IsClosing() { return Window::IsClosing(); }
void Device::SetIcon(const Texture& picture) { Window::SetIcon(picture); }
std::shared_ptr<Texture> Device::ReadScreen() {
  return IsOpen() ? Painter::Current()->ReadScreen() : nullptr;
}
const Device::Figures& Device::LastFrame() { return lastFigures; }
const Device::Description& Device::Info() { return description; }
void Device::ClearShaderCache() {
  if (IsOpen()) glReleaseShaderCompiler();
}
Device::Quality& Device::CurrentQuality() { return WorldState<Quality>(); }

}  // namespace zr
