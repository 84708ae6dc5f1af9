/*
 * Keeps the triangles of each overlay layer from one submission to the next and tells where they
 * are drawn. Submit replaces a layer's data and works out once whether it hides the screen;
 * drawing then walks OverlayLayers and asks TargetOf about each. The functions share one list,
 * sorted by layer number and with no number twice. Divert touches no layer, so it takes effect
 * without a new Submit.
 */
#include "platform/drawing/overlay.h"

#include <algorithm>
#include <span>

#include "platform/core/world_state.h"
#include "platform/drawing/backend/overlay_layers.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"

namespace zr {

namespace {

struct OverlayState {
  std::vector<OverlayLayer> layers;
  int divertedBelow = 0;
  std::shared_ptr<RenderTexture> divertedTo;
};

OverlayState& Submitted() { return WorldState<OverlayState>(); }

// The first entry whose number isn't below `layer`: the layer itself if it is there, otherwise the
// spot where an insertion keeps the list sorted.
auto Place(int layer) {
  return std::lower_bound(Submitted().layers.begin(), Submitted().layers.end(), layer,
                          [](const OverlayLayer& old, int value) { return old.layer < value; });
}

bool IsOpaque(const Texture& texture, const Rect& part) {
  // Without pixels to look at, the texture counts as see-through, so nothing behind it is left
  // out.
  if (texture.pixels.empty()) return false;
  const auto width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
  // Both ends are included. The full width of a 64 pixel texture gives 64 here, which the loop
  // cuts to 63.
  const int right = ToInt(part.Right() * width), top = ToInt(part.Top() * height);
  for (int y = ToInt(part.y * height); y <= std::min(top, texture.Height() - 1); ++y)
    for (int x = ToInt(part.x * width); x <= std::min(right, texture.Width() - 1); ++x)
      if (texture.pixels[static_cast<size_t>(y * texture.Width() + x)] >> 24 != 0xFF) return false;
  return true;
}

// The middle of a stretched picture with a border reaches the last pixels of the screen.
bool CoversScreen(const OverlayLayer& layer, const OverlayBatch& batch) {
  constexpr float border = 1;  // pixels
  if (batch.material || batch.clipped) return false;
  const float right = static_cast<float>(Screen::Width()) - border;
  const float top = static_cast<float>(Screen::Height()) - border;
  const auto indices = std::span(layer.indices).subspan(batch.firstIndex, batch.indexCount);
  const auto hides = [&](uint32_t index, bool isRight, bool isTop) {
    const auto& [position, uv, color, extra] = layer.vertices[index];
    return color >> 24 == 0xFF && (isRight ? position.x >= right : position.x <= border) &&
           (isTop ? position.y >= top : position.y <= border);
  };
  // A rectangle is two triangles that share the lower left corner and the one across.
  for (size_t i = 0; i + 6 <= indices.size(); i += 3) {
    // Finds corners listed as 0 1 2, 0 2 3: lower left, upper left, upper right, lower right.
    // Other orders count as not covering.
    if (indices[i] != indices[i + 3] || indices[i + 2] != indices[i + 4]) continue;
    if (!hides(indices[i], false, false) || !hides(indices[i + 1], false, true) ||
        !hides(indices[i + 2], true, true) || !hides(indices[i + 5], true, false))
      continue;
    const Vec2 low = layer.vertices[indices[i]].uv, size = layer.vertices[indices[i + 2]].uv - low;
    if (!batch.texture || IsOpaque(*batch.texture, {low.x, low.y, size.x, size.y})) return true;
  }
  return false;
}

}  // namespace

const std::vector<OverlayLayer>& OverlayLayers() { return Submitted().layers; }

const std::shared_ptr<RenderTexture>& TargetOf(const OverlayLayer& layer) {
  // A layer's own target wins over the redirection. With a null `divertedTo` the result is null as
  // well, which means the screen.
  return layer.target || layer.layer >= Submitted().divertedBelow ? layer.target : Submitted().divertedTo;
}

void Overlay::Divert(int below, std::shared_ptr<RenderTexture> target) {
  Submitted().divertedBelow = below;
  Submitted().divertedTo = std::move(target);
}

void Overlay::Submit(int layer, std::vector<OverlayVertex> vertices, std::vector<uint32_t> indices,
                     std::vector<OverlayBatch> batches, std::shared_ptr<RenderTexture> target) {
  Clear(layer);
  OverlayLayer& added = *Submitted().layers.insert(
      Place(layer), {layer, std::move(vertices), std::move(indices), std::move(batches), std::move(target)});
  // Has to follow the insertion: the vertices and indices it reads have been moved into the layer.
  added.coversScreen = std::ranges::any_of(
      added.batches, [&](const OverlayBatch& batch) { return zr::CoversScreen(added, batch); });
}

bool Overlay::CoversScreen() {
  return std::ranges::any_of(
      Submitted().layers, [](const OverlayLayer& layer) { return layer.coversScreen && !TargetOf(layer); });
}

void Overlay::Clear(int layer) {
  const auto place = Place(layer);
  if (place != Submitted().layers.end() && place->layer == layer) Submitted().layers.erase(place);
}

}  // namespace zr
