#include "platform/drawing/overlay.h"

#include "platform/drawing/material.h"
#include "platform/drawing/overlay_layers.h"
#include "platform/drawing/texture.h"
#include "platform/scene/frame.h"

namespace zr {

namespace {

std::vector<OverlayLayer> overlayLayers;
int divertedBelow = 0;
std::shared_ptr<RenderTexture> divertedTo;

const bool overlaysEndWithTheWorld = JoinFrame(FramePhase::WorldEnd, [](World&) {
  overlayLayers.clear();
  divertedTo = nullptr;
});

auto Place(int layer) {
  return std::lower_bound(overlayLayers.begin(), overlayLayers.end(), layer,
                          [](const OverlayLayer& old, int value) { return old.layer < value; });
}

}  // namespace

const std::vector<OverlayLayer>& OverlayLayers() { return overlayLayers; }

const std::shared_ptr<RenderTexture>& TargetOf(const OverlayLayer& layer) {
  return layer.target || layer.layer >= divertedBelow ? layer.target : divertedTo;
}

void Overlay::Divert(int below, std::shared_ptr<RenderTexture> target) {
  divertedBelow = below;
  divertedTo = std::move(target);
}

void Overlay::Submit(int layer, std::vector<OverlayVertex> vertices, std::vector<uint32_t> indices,
                     std::vector<OverlayBatch> batches, std::shared_ptr<RenderTexture> target) {
  Clear(layer);
  overlayLayers.insert(
      Place(layer), {layer, std::move(vertices), std::move(indices), std::move(batches), std::move(target)});
}

void Overlay::Clear(int layer) {
  const auto place = Place(layer);
  if (place != overlayLayers.end() && place->layer == layer) overlayLayers.erase(place);
}

}  // namespace zr
