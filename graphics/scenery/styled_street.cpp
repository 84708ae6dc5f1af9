/*
 * Measures a road segment from wall to wall and builds the strips of its style along it. Each row
 * of a strip joins two neighbouring sections with quads, mirrored for the left side, in positions
 * of the world. The land is asked about each quad beside the road, so that none closes off a
 * branch.
 */
#include "graphics/scenery/styled_street.h"

#include <array>

#include "graphics/scenery/land.h"
#include "platform/drawing/meshes/mesh.h"
#include "race/track/track.h"

namespace zr {
namespace {

// Corners clockwise seen from the front; texture coordinates are metres along the road and along the strip.
void AddStripQuad(Mesh& mesh, const std::array<Vec3, 4>& corners, Vec2 along, Vec2 across, bool isMirrored,
                  const Color& color) {
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  const Vec3 normal =
      Normalized(Cross(corners[1] - corners[0], corners[3] - corners[0])) * (isMirrored ? -1.f : 1.f);
  const std::array<Vec2, 4> uv{
      {{along.x, across.x}, {along.y, across.x}, {along.y, across.y}, {along.x, across.y}}};
  for (size_t i = 0; i < corners.size(); ++i)
    mesh.vertices.push_back({corners[i], normal, uv[i], PackColor(color)});
  // Mirrored corners run the other way round, so the triangles become 0, 3, 2 and 0, 2, 1. Order
  // and normal have to flip together, or the visible side would be lit from behind.
  for (uint32_t corner : {0, 1, 2, 0, 2, 3})
    mesh.indices.push_back(first + (isMirrored ? (4 - corner) % 4 : corner));
}

}  // namespace

float StyledStreet::Length() const { return segment->Lanes().front().Length(); }

StyledStreet::Section StyledStreet::At(float distance) const {
  const SplineSurface& surface = segment->Surfaces().front();
  const Vec3 left = surface.EvaluatePosition(distance, 0),
             lanes = surface.EvaluatePosition(distance, 1) - left;
  const Vec3 right = Normalized(Vec3{lanes.x, 0, lanes.z});
  // The walls stand outside the lanes by the inset, along the road's own slope. Forward and right
  // are level, so what stands beside a banked road doesn't lean.
  return {left + lanes / 2, lanes / 2 + Normalized(lanes) * Track::laneInset, Cross(right, Vec3::Up()),
          right};
}

std::shared_ptr<Mesh> StyledStreet::BuildStrips(const Land& land) const {
  constexpr float rowLength = 8;  // metres
  // Rows are stretched to end exactly at the street's end: 90 metres give 11 rows of about 8.18. A
  // very short street still gets one.
  const int rows = std::max(RoundToInt(Length() / rowLength), 1);
  const float step = Length() / static_cast<float>(rows);
  auto mesh = std::make_shared<Mesh>();
  for (const CityPlan::Strip& strip : style.strips) {
    const auto firstIndex = static_cast<uint32_t>(mesh->indices.size());
    for (int row = 0; row < rows; ++row) {
      const Vec2 along = Vec2{static_cast<float>(row), static_cast<float>(row + 1)} * step;
      const Section near = At(along.x), far = At(along.y);
      const Vec2 first = strip.points.front();
      // Joins the first points of both sides into one surface over the road. Mirrored, it faces
      // downwards.
      if (strip.spans)
        AddStripQuad(
            *mesh,
            {near.Beside(-1, first), far.Beside(-1, first), far.Beside(1, first), near.Beside(1, first)},
            along, {0, 2 * near.HalfWidth()}, true, strip.color);
      for (float side : {-1.0f, 1.0f}) {
        float across = 0;
        for (size_t i = 0; i + 1 < strip.points.size(); ++i) {
          const Vec2 from = strip.points[i], to = strip.points[i + 1];
          const std::array corners{near.Beside(side, from), far.Beside(side, from), far.Beside(side, to),
                                   near.Beside(side, to)};
          const float next = across + Distance(from, to);
          if (!land.IsOnBranchOf(*this, corners))
            AddStripQuad(*mesh, corners, along, {across, next}, side < 0, strip.color);
          // Advances even where the quad was left out, so the texture stays in place on the next
          // one.
          across = next;
        }
      }
    }
    const auto count = static_cast<uint32_t>(mesh->indices.size()) - firstIndex;
    // Strips are built one after another, so neighbours of one material have adjoining indices and
    // can share a section.
    if (!mesh->sections.empty() && mesh->sections.back().material == strip.material)
      mesh->sections.back().indexCount += count;
    else
      mesh->sections.push_back({strip.material, firstIndex, count});
  }
  mesh->Changed();
  return mesh;
}

}  // namespace zr
