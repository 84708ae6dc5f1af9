#pragma once

#include "platform/drawing/overlay.h"

namespace zr {

// Inside of the drawing layer: what has been submitted, lowest layer first.
struct OverlayLayer {
  int layer;
  std::vector<OverlayVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<OverlayBatch> batches;
  std::shared_ptr<RenderTexture> target;
  bool coversScreen = false;  // as it was when it was submitted
};
const std::vector<OverlayLayer>& OverlayLayers();
const std::shared_ptr<RenderTexture>& TargetOf(const OverlayLayer& layer);  // null: the screen

}  // namespace zr
