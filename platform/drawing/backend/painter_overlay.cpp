#include <epoxy/gl.h>

#include "platform/core/time.h"
#include "platform/drawing/backend/overlay_layers.h"
#include "platform/drawing/backend/painter.h"

namespace zr {

void Painter::OpenOverlay() {
  glGenVertexArrays(1, &_overlayArray);
  glGenBuffers(1, &_overlayVertices);
  glGenBuffers(1, &_overlayIndices);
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
  for (const OverlayLayer& layer : OverlayLayers()) {
    const RenderTexture& target = TargetOf(layer) ? *TargetOf(layer) : *_shown;
    FrameBlock block;
    block.eye.w = static_cast<float>(std::fmod(Time::RealNow(), clockPeriod));
    block.screen = {static_cast<float>(target.Width()), static_cast<float>(target.Height()), 0, 0};
    UploadFrame(block);
    Gpu::BindTarget(target);
    glBindVertexArray(_overlayArray);
    glBindBuffer(GL_ARRAY_BUFFER, _overlayVertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(layer.vertices.size() * sizeof(OverlayVertex)),
                 layer.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(layer.indices.size() * sizeof(uint32_t)),
                 layer.indices.data(), GL_STREAM_DRAW);
    for (const OverlayBatch& batch : layer.batches) {
      Material& material = batch.material ? *batch.material : *_plainOverlay;
      if (batch.texture || !batch.material) material.Set(Shader::MainTextureId(), batch.texture);
      Shading shading = Shading::Of(material);
      if (!material.shader) shading.shader = _plainOverlay->shader.get();
      if (!Gpu::Bind(shading, _defaults)) continue;
      glDisable(GL_DEPTH_TEST);  // the interface lies over everything, whatever its material says
      if (batch.clipped) {
        glEnable(GL_SCISSOR_TEST);
        const int left = RoundToInt(batch.clip.x), bottom = RoundToInt(batch.clip.y);
        glScissor(left, bottom, std::max(RoundToInt(batch.clip.Right()) - left, 0),
                  std::max(RoundToInt(batch.clip.Top()) - bottom, 0));
      }
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                     reinterpret_cast<void*>(batch.firstIndex * sizeof(uint32_t)));
      glDisable(GL_SCISSOR_TEST);
      ++figures.drawCalls;
    }
  }
}

}  // namespace zr
