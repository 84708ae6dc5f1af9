#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_renderer.h"
#include "platform/canvas/painter.h"
#include "platform/drawing/overlay.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"

// Hands the canvases to the overlay, each as one layer. One that hasn't changed keeps what it handed over before.

namespace zr {

namespace {

constexpr int firstLayer = 1000;  // others may draw below and above the interface

struct Layer {
  LifeId canvas;
  uint32_t version = 0;
};
std::vector<Layer> layers;

void ShowCanvases(World& world) {
  const bool isDrawn = world.GetSettings().drawing;
  Canvas::ForceUpdate(!isDrawn);  // canvases in the world are only looked at, never touched
  if (!isDrawn) return;
  std::vector<Ref<Canvas>> shown = Canvas::Shown();
  std::erase_if(shown, [](const Ref<Canvas>& canvas) { return canvas->Get<CanvasRenderer>() != nullptr; });
  for (size_t i = 0; i < shown.size(); ++i) {
    const CanvasDrawing& drawing = shown[i]->Drawing();
    if (i == layers.size()) layers.emplace_back();
    if (layers[i].canvas == shown[i].Life() && layers[i].version == drawing.version) continue;
    layers[i] = {shown[i].Life(), drawing.version};
    Overlay::Submit(firstLayer + static_cast<int>(i), drawing.vertices, drawing.indices, drawing.batches);
  }
  while (layers.size() > shown.size()) {
    layers.pop_back();
    Overlay::Clear(firstLayer + static_cast<int>(layers.size()));
  }
}

void ForgetLayers(World&) { layers.clear(); }

[[maybe_unused]] const bool canvasesJoined =
    JoinFrame(FramePhase::Layout, &ShowCanvases) && JoinFrame(FramePhase::WorldStart, &ForgetLayers);

}  // namespace

}  // namespace zr
