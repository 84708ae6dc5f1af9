#pragma once

#include <vector>

#include "platform/canvas/graphic.h"

namespace zr {

// A spider diagram: a fan of triangles whose corners lie between the centre and a circle.
class UIRadialDiagram : public ShapeGraphic {
 public:
  int VertexCount() const { return _vertexCount; }
  void Set(const std::vector<float>& progress);  // as many values as both have
  // Counter-clockwise from the positive x axis.
  static Vec2 PointOnCircle(float radius, float degrees);
  Vec2 GetVertex(int index) const;

  void OnEnabled() override { Rebuild(); }
  static void Describe(FieldTable& table);

 private:
  void Rebuild();

  int _vertexCount = 5;
  float _radius = 100;           // canvas units
  std::vector<float> _progress;  // for each corner: 0 is the centre, 1 the circle
  std::vector<Vec2> _shift;      // for each corner, of its point on the circle
};

}  // namespace zr
