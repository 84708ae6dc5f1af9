#pragma once

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"

namespace zr {

class Sprite;

// A flat, unlit picture in the scene, centred on its object and read by who looks along the object's forward axis.
// Without a material of its own it uses materials/sprite.
class SpriteRenderer : public Renderer {
 public:
  SpriteRenderer() { castsShadow = false; }

  std::shared_ptr<Sprite> sprite;
  float pixelsPerUnit = 100;  // of the picture, per metre

  const Mesh* DrawnMesh() const override { return sprite ? &_quad : nullptr; }
  Bounds LocalBounds() const override;
  void Prepare(const Camera& camera) override;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Mesh _quad;
};

}  // namespace zr
