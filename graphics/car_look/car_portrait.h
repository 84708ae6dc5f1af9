#pragma once

#include <optional>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

class CarGlass;
class CarPaint;
class CarWheels;
class MeshRenderer;
class Texture;

// What the shaders of cars would make of one renderer, for pictures that are painted on the processor. It also works on
// a template, whose hooks have never run.
class CarPortrait {
 public:
  struct Finish {
    Color color;
    float gloss = 0, reflection = 0, glow = 0;  // as in the lit shader
    const Texture* map = nullptr;               // multiplies the colour
  };

  static std::optional<CarPortrait> Of(const MeshRenderer& renderer);  // none for what is no part of a car

  const Mesh& GetMesh() const;
  // Both hold for the whole triangle of which this is a corner.
  Finish FinishAt(size_t section, const Vertex& vertex) const;
  Matrix PoseAt(const Vertex& vertex) const;

 private:
  explicit CarPortrait(const MeshRenderer& renderer) : _renderer(&renderer) {}

  const MeshRenderer* _renderer;
  Ref<CarPaint> _paint;
  Ref<CarGlass> _glass;
  Ref<CarWheels> _wheels;
};

}  // namespace zr
