/*
 * Draws the submitted interface layers over the finished picture, or into a layer's own texture.
 * OpenOverlay runs once and sets up the vertex array; DrawOverlay then takes the layers from the
 * lowest up, picks the triangles that reach into the areas to redraw, uploads them and draws them
 * part by part. FinishFrame must have chosen `_shown` before, as layers without a target go there.
 */
#include <epoxy/gl.h>

#include <utility>

#include "platform/core/time.h"
#include "platform/drawing/backend/overlay_layers.h"
#include "platform/drawing/backend/painter.h"

namespace zr {
namespace {

// Triangles of a batch that are drawn within a rectangle.
struct OverlayPart {
  // Points into the layer's batches, so a part is only good while the layer stays unchanged.
  const OverlayBatch* batch;
  Rect limit;  // pixels
  // Counted in the newly gathered indices, not in those of the layer.
  uint32_t firstIndex, indexCount;
};

Rect Common(const Rect& a, const Rect& b) {
  // Spans of 0 to 10 and 6 to 16 share 6 to 10, which gives x = 6 and a width of 4.
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::min(a.Right(), b.Right()) - x, std::min(a.Top(), b.Top()) - y};
}

// Those that reach into the areas. Their indices are added to `indices`.
std::vector<OverlayPart> PartsWithin(const OverlayLayer& layer, const std::vector<Rect>& areas,
                                     std::vector<uint32_t>& indices) {
  std::vector<OverlayPart> parts;
  // Batches form the outer loop, so later ones still paint over earlier ones, and parts of one
  // batch follow each other and can share one binding. Where areas overlapped, transparent
  // triangles would be blended twice.
  for (const OverlayBatch& batch : layer.batches)
    for (const Rect& area : areas) {
      const Rect limit = batch.clipped ? Common(batch.clip, area) : area;
      const auto first = static_cast<uint32_t>(indices.size());
      // One or two indices left over at the end are ignored: seven make two triangles.
      for (uint32_t i = batch.firstIndex; i + 2 < batch.firstIndex + batch.indexCount; i += 3) {
        const auto corner = [&](uint32_t at) -> const Vec2& {
          return layer.vertices[layer.indices[i + at]].position;
        };
        const auto [left, right] = std::minmax({corner(0).x, corner(1).x, corner(2).x});
        const auto [bottom, top] = std::minmax({corner(0).y, corner(1).y, corner(2).y});
        // Compares the triangle's surrounding box, so some that miss the limit get in and are cut
        // off when drawn. Merely touching does not count: with a limit from x = 100, a triangle
        // ending at 100 stays out.
        if (left < limit.Right() && right > limit.x && bottom < limit.Top() && top > limit.y)
          indices.insert(indices.end(), &layer.indices[i], &layer.indices[i] + 3);
      }
      const auto count = static_cast<uint32_t>(indices.size()) - first;
      if (count) parts.push_back({&batch, limit, first, count});
    }
  return parts;
}

}  // namespace

void Painter::OpenOverlay() {
  glGenVertexArrays(1, &_overlayArray);
  glGenBuffers(1, &_overlayVertices);
  glGenBuffers(1, &_overlayIndices);
  // The array remembers the index buffer bound while it is active, so DrawOverlay need not bind
  // that again.
  glBindVertexArray(_overlayArray);
  glBindBuffer(GL_ARRAY_BUFFER, _overlayVertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _overlayIndices);
  Gpu::SetVertexInputs(sizeof(OverlayVertex), {{2, GL_FLOAT, offsetof(OverlayVertex, position)},
                                               {2, GL_FLOAT, offsetof(OverlayVertex, extra)},
                                               {2, GL_FLOAT, offsetof(OverlayVertex, uv)},
                                               {4, GL_UNSIGNED_BYTE, offsetof(OverlayVertex, color)}});
}

void Painter::DrawOverlay() {
  constexpr double clockPeriod = 3600;  // seconds
  std::vector<uint32_t> indices;
  for (const OverlayLayer& layer : OverlayLayers()) {
    const RenderTexture& target = TargetOf(layer) ? *TargetOf(layer) : *_shown;
    // A block of its own leaves the camera's `_frame` untouched, though both go into the same
    // buffer.
    FrameBlock block;
    block.eye.w = static_cast<float>(std::fmod(Time::RealNow(), clockPeriod));
    block.screen = {static_cast<float>(target.Width()), static_cast<float>(target.Height()), 0, 0};
    indices.clear();
    const std::vector<Rect> all{{0, 0, block.screen.x, block.screen.y}};
    // The changed areas are those of the screen, so a layer with its own target is drawn whole.
    const std::vector<OverlayPart> parts =
        PartsWithin(layer, _screenChanges && !TargetOf(layer) ? *_screenChanges : all, indices);
    if (parts.empty()) continue;
    UploadFrame(block);
    Gpu::BindTarget(target);
    glBindVertexArray(_overlayArray);
    glBindBuffer(GL_ARRAY_BUFFER, _overlayVertices);
    // All vertices go up even if few triangles do, since the indices keep their numbering.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(layer.vertices.size() * sizeof(OverlayVertex)),
                 layer.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)),
                 indices.data(), GL_STREAM_DRAW);
    const OverlayBatch* bound = nullptr;
    for (const auto& [part, limit, firstIndex, indexCount] : parts) {
      const OverlayBatch& batch = *part;
      Material& material = batch.material ? *batch.material : *_plainOverlay;
      if (std::exchange(bound, part) != part) {
        // The plain material is shared, so it is set even to no texture, or it would keep the
        // previous batch's. A batch's own material keeps its texture if the batch brings none.
        if (batch.texture || !batch.material) material.Set(Shader::MainTextureId(), batch.texture);
        Shading shading = Shading::Of(material);
        if (!material.shader) shading.shader = _plainOverlay->shader.get();
        // Null makes the check below skip this part, and the next part tries to bind again.
        if (!Gpu::Bind(shading, _defaults)) bound = nullptr;
        glDisable(GL_DEPTH_TEST);  // the interface lies over everything, whatever its material says
      }
      if (!bound) continue;
      Gpu::LimitTo(&limit);
      // The offset is in bytes: first index 6 starts at byte 24.
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indexCount), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(firstIndex * sizeof(uint32_t)));
      ++figures.drawCalls;
    }
    // Lifted so that the last part's limit does not crop what is drawn next.
    Gpu::LimitTo(nullptr);
  }
}

}  // namespace zr
