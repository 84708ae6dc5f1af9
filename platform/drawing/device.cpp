#include "platform/drawing/device.h"

#include "platform/drawing/camera.h"
#include "platform/drawing/gpu.h"
#include "platform/drawing/painter.h"
#include "platform/drawing/visibility.h"
#include "platform/drawing/window.h"
#include "platform/scene/frame.h"

namespace zr {

namespace {

int openings = 0;

void DrawFrame(World&) {
  Painter::figures = {};
  const std::vector<Camera*>& all = Camera::All();
  static std::vector<Ref<Camera>> cameras;  // keeps its memory from frame to frame
  cameras.assign(all.begin(), all.end());
  for (const Ref<Camera>& camera : cameras)
    if (camera && camera->IsActiveAndEnabled()) Painter::Draw(*camera);
  Visibility::EndFrame();
  if (!Device::IsOpen()) return;
  Painter::DrawOverlay();
  Painter::Show();
}

const bool polls = JoinFrame(FramePhase::Events, [](World&) { Window::PollEvents(); });
const bool draws = JoinFrame(FramePhase::Draw, &DrawFrame);

}  // namespace

void Device::Open(const Settings& settings) {
  Close();
  Window::Open(settings);
  Gpu::device = ++openings;
}

void Device::Close() {
  if (!IsOpen()) return;
  Painter::Close();
  Gpu::Close();
  Gpu::device = 0;
  Window::Close();
}

bool Device::IsOpen() { return Gpu::device != 0; }
bool Device::IsClosing() { return Window::IsClosing(); }
std::shared_ptr<Texture> Device::ReadScreen() { return IsOpen() ? Painter::ReadScreen() : nullptr; }
const Device::Figures& Device::LastFrame() { return Painter::figures; }

}  // namespace zr
