/*
 * Builds one flat-shaded strip of triangles per enabled road segment, all in a single mesh, by
 * cutting across the segment at even steps and joining each cut to the one before.
 */
#include "ui/hud/map/roads_from_above.h"

#include <algorithm>

#include "platform/drawing/meshes/mesh.h"
#include "race/track/road.h"
#include "race/track/road_segment.h"
#include "race/track/spline_curve.h"

namespace zr {

std::shared_ptr<Mesh> RoadsFromAbove(float width, float step) {
  const auto mesh = std::make_shared<Mesh>();
  // Ids start at 1, and the first one without a segment ends the walk.
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
    if (segment->IsDisabled()) continue;
    const RoadLane &left = segment->Lanes().front(), &right = segment->Lanes().back();
    // A lane of 20 metres with a step of 6 gives 3 pieces and 4 cuts; a very short one still gets
    // one piece.
    const int pieces = std::max(ToInt(left.Length() / step), 1);
    for (int i = 0; i <= pieces; ++i) {
      const float share = float(i) / float(pieces);
      const CurvePointFast point = left.GetPositionOnSpline(share * left.Length());
      const Vec3 middle = (point.position + right.GetPositionOnSpline(share * right.Length()).position) / 2;
      const Vec3 across = point.rotation * Vec3::Right() * (width / 2);
      const auto next = uint32_t(mesh->vertices.size());
      for (const Vec3& edge : {middle - across, middle + across})
        mesh->vertices.push_back({edge, Vec3::Up(), {}});
      if (i > 0)
        mesh->indices.insert(mesh->indices.end(), {next - 2, next, next + 1, next - 2, next + 1, next - 1});
    }
  }
  mesh->Changed();
  return mesh;
}

}  // namespace zr
