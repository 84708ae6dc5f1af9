#pragma once

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"

namespace zr {

// Draws the world canvas on its object as a part of the scene, where things in front of it hide it. Without one, a
// world canvas lies over the picture. Graphics with a material of their own keep it, which must then be one for the scene.
class CanvasRenderer : public Renderer {
 public:
  CanvasRenderer() { castsShadow = false; }

  const Mesh* DrawnMesh() const override { return &_geometry; }
  Bounds LocalBounds() const override;
  void Prepare(const Camera& camera) override;

 private:
  Mesh _geometry;
  uint32_t _drawingVersion = 0;
};

}  // namespace zr
