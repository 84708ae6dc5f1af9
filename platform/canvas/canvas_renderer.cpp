/*
 * Turns the flat drawing of a canvas into a mesh with one section for each batch, which the scene
 * can draw like any other. The copy is made anew only when the drawing's version differs from the
 * one copied last.
 */
#include "platform/canvas/canvas_renderer.h"

#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/painter.h"
#include "platform/drawing/material.h"

namespace zr {

template struct Registered<CanvasRenderer>;

// Graphics may reach beyond the canvas's own rectangle.
Bounds CanvasRenderer::LocalBounds() const {
  const Rect area = Get<AnchoredRect>()->LocalRect();
  Bounds bounds = Bounds::Between({area.x, area.y, 0}, {area.Right(), area.Top(), 0});
  bounds.Include(_geometry.LocalBounds());
  return bounds;
}

void CanvasRenderer::Prepare(const Camera&) {
  const Ref<Canvas> canvas = Get<Canvas>();
  if (!canvas || !canvas->IsEnabled()) {
    // Forgets the copied version along with the geometry. Otherwise a canvas that is switched on
    // again with an unchanged drawing would keep an empty mesh.
    _drawingVersion = 0;
    return _geometry.Clear();
  }
  const CanvasDrawing& drawing = canvas->Drawing();
  if (std::exchange(_drawingVersion, drawing.version) == drawing.version) return;

  _geometry.Clear();
  for (const OverlayVertex& vertex : drawing.vertices)
    _geometry.vertices.push_back(
        {{vertex.position.x, vertex.position.y, 0}, -Vec3::Forward(), vertex.uv, vertex.color});
  _geometry.indices = drawing.indices;
  const std::shared_ptr<Material> plain = Resources::Load<Material>("materials/sprite");
  // A section, its material and its properties share one index, so both lists get exactly as many
  // entries as there are batches.
  materials.resize(drawing.batches.size());
  sectionProperties.resize(drawing.batches.size());
  for (size_t i = 0; i < drawing.batches.size(); ++i) {
    const OverlayBatch& batch = drawing.batches[i];
    _geometry.sections.push_back({"", batch.firstIndex, batch.indexCount});
    materials[i] = batch.material ? batch.material : plain;
    sectionProperties[i].Set(Shader::MainTextureId(), batch.texture);
  }
  _geometry.Changed();
}

}  // namespace zr
