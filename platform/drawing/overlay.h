#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

class Material;
class RenderTexture;
class Texture;

// Flat triangles that are drawn over everything the cameras have drawn, in the order in which they were submitted.
// The interface canvas is built on this. Positions are pixels, y up, from the lower left corner.
struct OverlayVertex {
  Vec2 position;
  Vec2 uv;
  uint32_t color = 0xFFFFFFFF;  // 0xAABBGGRR, multiplied with the texture
  Vec2 extra;                   // free for a material of its own
};

struct OverlayBatch {
  uint32_t firstIndex = 0, indexCount = 0;
  std::shared_ptr<Texture> texture;    // null: white
  std::shared_ptr<Material> material;  // null: content/shaders/overlay, blended by alpha
  bool clipped = false;
  Rect clip;  // pixels
};

class Overlay {
 public:
  // Keeps the data until the next Clear, so that an interface that didn't change submits nothing.
  // `layer` names whose data it is and orders it: lower is drawn first.
  static void Submit(int layer, std::vector<OverlayVertex> vertices, std::vector<uint32_t> indices,
                     std::vector<OverlayBatch> batches, std::shared_ptr<RenderTexture> target = {});
  static void Clear(int layer);
  // Whether an opaque rectangle hides all that the cameras draw on the screen.
  static bool CoversScreen();
  // Redirects all layers below `below` into `target` instead of the screen. A null target ends the redirection.
  static void Divert(int below, std::shared_ptr<RenderTexture> target);
};

}  // namespace zr
