#pragma once

#include <span>

#include "platform/drawing/textures/texture.h"
#include "platform/particles/gradient.h"

namespace zr {

// A picture of all directions, which shaders read with a samplerCube. Its smaller levels are made by the graphics card
// and serve as blurred versions. Code writes its faces; a content file describes what surrounds the viewer.
class Cubemap : public Texture {
 public:
  static constexpr int faceCount = 6;  // in the order +X, -X, +Y, -Y, +Z, -Z

  // A rectangle on the surroundings: a lamp, a window, or with `count` a row of houses all around.
  struct Panel {
    Vec2 center;        // degrees clockwise from forward, and above the horizon
    Vec2 size{20, 20};  // degrees
    Color color;        // its alpha is the strength
    int count = 1;      // spread evenly around the vertical axis
    float scatter = 0;  // 0..1: how much lower than `size` each of them may be
    static void Describe(FieldTable& table);
  };

  explicit Cubemap(int size = 1);  // transparent black

  int Size() const { return _width; }
  std::span<uint32_t> Face(int face);  // row by row; call Changed() after writing
  // The unit direction through a face at `place`, which runs from -1 to 1 along its rows (x) and from row to row (y).
  static Vec3 Direction(int face, Vec2 place);

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  Color ColorAt(const Vec3& direction) const;

  int _size = 64;     // texels along an edge
  Gradient _heights;  // from straight down at 0 over the horizon at 0.5 to straight up
  std::vector<Panel> _panels;
};

}  // namespace zr
