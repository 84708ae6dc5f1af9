#include "platform/drawing/overlay.h"

#include "platform/core/world_state.h"
#include "platform/drawing/backend/overlay_layers.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

namespace {

struct OverlayState {
  std::vector<OverlayLayer> layers;
  int divertedBelow = 0;
  std::shared_ptr<RenderTexture> divertedTo;
};

OverlayState& Submitted() { return WorldState<OverlayState>(); }

auto Place(int layer) {
  return std::lower_bound(Submitted().layers.begin(), Submitted().layers.end(), layer,
                          [](const OverlayLayer& old, int value) { return old.layer < value; });
}

}  // namespace

const std::vector<OverlayLayer>& OverlayLayers() { return Submitted().layers; }

const std::shared_ptr<RenderTexture>& TargetOf(const OverlayLayer& layer) {
  return layer.target || layer.layer >= Submitted().divertedBelow ? layer.target : Submitted().divertedTo;
}

void Overlay::Divert(int below, std::shared_ptr<RenderTexture> target) {
  Submitted().divertedBelow = below;
  Submitted().divertedTo = std::move(target);
}

void Overlay::Submit(int layer, std::vector<OverlayVertex> vertices, std::vector<uint32_t> indices,
                     std::vector<OverlayBatch> batches, std::shared_ptr<RenderTexture> target) {
  Clear(layer);
  Submitted().layers.insert(
      Place(layer), {layer, std::move(vertices), std::move(indices), std::move(batches), std::move(target)});
}

void Overlay::Clear(int layer) {
  const auto place = Place(layer);
  if (place != Submitted().layers.end() && place->layer == layer) Submitted().layers.erase(place);
}

}  // namespace zr
