/*
 * Builds the diagram as one triangle for each corner, from the centre to that corner and the next.
 * Set changes the values and rebuilds at once.
 */
#include "ui/widgets/display/ui_radial_diagram.h"

#include <algorithm>
#include <cmath>

namespace zr {

template struct Registered<UIRadialDiagram>;

void UIRadialDiagram::Set(const std::vector<float>& progress) {
  // Does not resize: surplus values are ignored, and corners beyond a short list keep their old
  // ones.
  std::copy_n(progress.begin(), std::min(progress.size(), _progress.size()), _progress.begin());
  Rebuild();
}

Vec2 UIRadialDiagram::PointOnCircle(float radius, float degrees) {
  const float angle = degrees * pi / 180;
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vec2 UIRadialDiagram::GetVertex(int index) const {
  const auto i = size_t(index);
  const Vec2 corner = PointOnCircle(_radius, 360 / float(_vertexCount) * float(index)) +
                      (i < _shift.size() ? _shift[i] : Vec2{});
  // The shift is part of the corner, so it shrinks with the value. At radius 100 without a shift,
  // corner 0 with 0.5 lies at (50, 0); a corner without a value lies at the centre.
  return Lerp(Vec2{}, corner, i < _progress.size() ? _progress[i] : 0.0f);
}

void UIRadialDiagram::Rebuild() {
  triangles.clear();
  // The remainder closes the fan: of five corners, the last is joined to corner 0.
  for (int i = 0; i < _vertexCount; ++i)
    triangles.push_back({{{}, GetVertex(i), GetVertex((i + 1) % _vertexCount)}, {}});
}

void UIRadialDiagram::Describe(FieldTable& table) {
  ShapeGraphic::Describe(table);
  table.Field("vertexCount", &UIRadialDiagram::_vertexCount);
  table.Field("radius", &UIRadialDiagram::_radius);
  table.Field("progress", &UIRadialDiagram::_progress);
  table.Field("shift", &UIRadialDiagram::_shift);
}

}  // namespace zr
