/*
 * Builds the meshes of roads, borders, ramps and the finish line from quads. For a segment,
 * SegmentBuilder samples the spline surface in rows and draws a cross-section out from row to row,
 * leaving out borders where another branch's road covers them. AddQuad only appends vertices and
 * indices; EndSection then gives a material to whatever was added since the last section, so it
 * has to follow the quads of one material before those of the next begin. Changed() is called once
 * a mesh is complete. The barrier mesh gets no sections at all.
 */
#include "race/track/scenery/road_meshes.h"

#include <algorithm>
#include <cmath>

#include "foundation/containers/lists.h"
#include "race/track/cross_road.h"

namespace zr {

namespace {

constexpr float rowLength = 2;  // metres along the road between two rows of vertices

// A corner of the cross-section that is drawn out along the road: metres outwards from a side's lane, and upwards.
struct ProfilePoint {
  // In a profile the points go from left to right, because their order decides which way the faces
  // look.
  Side side;
  float out, up;
};

constexpr Color plain{}, red{0.85f, 0.16f, 0.12f}, white{0.95f, 0.95f, 0.93f}, orange{1, 0.55f, 0.1f},
    yellow{1, 0.8f, 0.05f}, black{0.06f, 0.06f, 0.07f};
constexpr float paintHeight = 0.02f;  // metres above the road, so that it doesn't flicker

// From the road outwards.
constexpr float kerbWidth = 1.0f;
constexpr std::array<ProfilePoint, 2> kerb{
    {{Side::Right, Track::laneInset - kerbWidth, paintHeight}, {Side::Right, Track::laneInset, paintHeight}}};
// Inner face, top and outer face, in this order.
constexpr std::array<ProfilePoint, 4> wall{
    {{Side::Right, Track::laneInset, 0},
     {Side::Right, Track::laneInset, 0.9f},
     {Side::Right, Track::laneInset + 0.4f, 0.9f},
     {Side::Right, Track::laneInset + 0.4f, -3}}};  // down into the ground
// The wall that cars meet is far higher than the one that is seen: it keeps wrecks, and the camera that follows them,
// above the road and out of the houses.
constexpr float barrierHeight = 20;  // metres
// Starts half a metre below the road, so that no gap is left at its foot.
constexpr std::array<ProfilePoint, 2> barrier{
    {{Side::Right, Track::laneInset, -0.5f}, {Side::Right, Track::laneInset, barrierHeight}}};

// Clockwise seen from its front. `forward` of both ends makes neighbouring quads shade as one surface.
void AddQuad(Mesh& mesh, const std::array<Vec3, 4>& corners, const Vec3& nearForward, const Vec3& farForward,
             const std::array<Vec2, 4>& uv, const Color& color) {
  // Corners come as near left, far left, far right, near right. Each quad has four vertices of its
  // own, so colours change sharply from one to the next.
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  // For a flat road, forward (0, 0, 1) and across (1, 0, 0) give (0, 1, 0), which is up. Swapping
  // the two would turn the light to the other side.
  const Vec3 nearNormal = Normalized(Cross(nearForward, corners[3] - corners[0]));
  const Vec3 farNormal = Normalized(Cross(farForward, corners[2] - corners[1]));
  for (int i = 0; i < 4; ++i)
    mesh.vertices.push_back({corners[i], i == 0 || i == 3 ? nearNormal : farNormal, uv[i], PackColor(color)});
  for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}

// All triangles since the last section, if there are any.
void EndSection(Mesh& mesh, std::string material) {
  // Sections lie end to end: after one that starts at 0 and has 12 indices, the next starts at 12.
  const uint32_t first =
      mesh.sections.empty() ? 0 : mesh.sections.back().firstIndex + mesh.sections.back().indexCount;
  if (first == mesh.indices.size()) return;
  mesh.sections.push_back({std::move(material), first, static_cast<uint32_t>(mesh.indices.size()) - first});
}

class SegmentBuilder {
 public:
  // Keeps references into the segment, which must outlive the builder. Length and shape come from
  // its first lane and first surface.
  explicit SegmentBuilder(const RoadSegment& segment)
      : _segment(segment), _surface(segment.Surfaces().front()), _length(segment.Lanes().front().Length()) {
    // Edges of the same side at one crossing belong to segments that all start there or all end
    // there. A segment that shares both crossings is listed once.
    for (const RoadSegmentEdge* own : {&segment.LeftEdge(), &segment.RightEdge()})
      for (const RoadSegmentEdge* edge : own->crossRoad->Edges())
        if (edge != own && edge->side == own->side) AddOnce(_branches, edge->segment);
  }

  std::shared_ptr<Mesh> BuildRoad(RoadSurfaceType type) const {
    auto mesh = std::make_shared<Mesh>();
    const std::array<ProfilePoint, 2> road{
        {{Side::Left, Track::laneInset, 0}, {Side::Right, Track::laneInset, 0}}};
    Extrude(*mesh, Rows(), road, plain, plain, true);
    EndSection(*mesh, type == RoadSurfaceType::Street ? "road" : ToText(type));
    mesh->Changed();
    return mesh;
  }

  // The fine mesh calls this once more for its coarse version, which makes none of its own, so the
  // recursion ends there.
  std::shared_ptr<Mesh> BuildBorders(Wall::SurfaceType type, bool isCoarse = false) const {
    constexpr float fineTolerance = 0.02f, coarseTolerance = 0.3f;  // metres
    auto mesh = std::make_shared<Mesh>();
    if (isCoarse) {
      mesh->isPooled = true;
      // Thinned rows would make stripes of uneven length, so the coarse kerb has the mean of both
      // colours: a red channel of 0.85 and 0.95 becomes 0.9.
      ExtrudeBorders(*mesh, kerb, Lerp(red, white, 0.5f), Lerp(red, white, 0.5f), coarseTolerance);
    } else {
      mesh->SetCoarse(BuildBorders(type, true));
      // Without a tolerance no row is dropped, which keeps the stripes about 2 m long. The dashes
      // added next fall into the same section.
      ExtrudeBorders(*mesh, kerb, red, white);
      for (float share : {0.3f, 0.7f}) AddDashes(*mesh, share);
    }
    EndSection(*mesh, "kerb");
    ExtrudeBorders(*mesh, wall, plain, plain, isCoarse ? coarseTolerance : fineTolerance);
    EndSection(*mesh, type == Wall::SurfaceType::Concrete ? "wall" : "walls/" + ToText(type));
    // The height has to match the top of the wall profile.
    AddNoses(*mesh, 0.9f, 2);
    EndSection(*mesh, "ramp");
    mesh->Changed();
    return mesh;
  }

  std::shared_ptr<Mesh> BuildBarriers() const {
    auto mesh = std::make_shared<Mesh>();
    ExtrudeBorders(*mesh, barrier, plain, plain);
    // With the whole length as stripe length, long faces are not split: on a segment of 100 m a
    // face of 14 m gives 0.14, rounded to 0 and raised to 1 stripe.
    AddNoses(*mesh, barrierHeight, _length);
    mesh->Changed();
    return mesh;
  }

 private:
  Vec3 PointAt(float distance, const ProfilePoint& point) const {
    // Shares 0 and 1 are the outermost lanes. With these at x = -4 and 4, a point 1 m out lies at
    // -5 or 5. Height is added along the world's up, even where the road banks.
    const Vec3 left = _surface.EvaluatePosition(distance, 0), right = _surface.EvaluatePosition(distance, 1);
    const Vec3 across = Normalized(right - left);
    return (point.side == Side::Left ? left - across * point.out : right + across * point.out) +
           Vec3::Up() * point.up;
  }

  // Whether another segment's road covers the point: where branches part and where they meet again.
  bool IsShared(const Vec3& point, int belowId = Track::mostSegments + 1) const {
    constexpr float sameLevel = 2, tolerance = 0.02f;  // metres
    for (const RoadSegment* other : _branches) {
      // The default lets every branch through; Extrude passes its own id to ask about the earlier
      // ones only.
      if (other->Id() >= belowId) continue;
      const SplineSurface& surface = other->Surfaces().front();
      SplineSurface::Place place;
      if (!surface.GetClosestPoint(point, 20, place)) continue;
      // A closest place at the very start or end means that the point may lie past the other road,
      // so it doesn't count as covered.
      const bool isBeyondEnd = place.splineParameter < tolerance ||
                               place.splineParameter > other->Lanes().front().Length() - tolerance;
      const Vec3 away = point - surface.EvaluatePosition(place.splineParameter, place.interpolation);
      // Height is compared apart from the distance on the ground, so that a road passing 2 m or
      // more above or below doesn't open the border. The tolerance keeps borders that merely
      // touch.
      if (!isBeyondEnd && std::fabs(away.y) < sameLevel &&
          Length(Vec2{away.x, away.z}) < Track::laneInset - tolerance)
        return true;
    }
    return false;
  }

  std::vector<float> Rows() const {
    // The spacing is stretched to fit the length: 25.6 m gives 12.8, so 13 steps of about 1.97 m
    // and 14 rows. Even the shortest segment has two rows.
    const int count = std::max(RoundToInt(_length / rowLength), 1);
    std::vector<float> rows;
    for (int i = 0; i <= count; ++i)
      rows.push_back(_length * static_cast<float>(i) / static_cast<float>(count));
    return rows;
  }

  // The stretches on which one side has a border of its own.
  std::vector<std::vector<float>> BorderRows(Side side) const {
    // Open means that another road covers the border here, so none is drawn.
    auto isOpen = [&](float distance) { return IsShared(PointAt(distance, {side, Track::laneInset, 0})); };
    std::vector<std::vector<float>> stretches;
    std::vector<float> stretch;
    float last = 0;
    // Starting as open lets a border that is closed at 0 begin there, without a search for a
    // crossing before the first row.
    bool wasOpen = true;
    for (float row : Rows()) {
      const bool open = isOpen(row);
      if (open != wasOpen && row > 0) {
        // Both branches' walls end where they cross, and leave no gap.
        float closed = open ? last : row, shared = open ? row : last;
        for (int i = 0; i < 12; ++i) {
          const float middle = (closed + shared) / 2;
          (isOpen(middle) ? shared : closed) = middle;
        }
        stretch.push_back(closed);
      }
      if (!open) stretch.push_back(row);
      if (open && !stretch.empty()) stretches.push_back(std::exchange(stretch, {}));
      wasOpen = open;
      last = row;
    }
    // This stretch reaches the end of the segment, so no open row has closed it off.
    if (!stretch.empty()) stretches.push_back(std::move(stretch));
    return stretches;
  }

  // Draws a cross-section, given from left to right, out along the road. The colours take turns.
  void Extrude(Mesh& mesh, std::span<const float> rows, std::span<const ProfilePoint> profile,
               const Color& even, const Color& odd, bool isRoad) const {
    // Where branches share their ground the later one lies a little lower, so that nothing flickers.
    auto place = [&](float distance, const ProfilePoint& point) {
      const Vec3 at = PointAt(distance, point);
      // Of segments 3 and 5 only 5 is lowered, since 3 doesn't ask about higher ids. The test
      // takes the middle of the road, so that a whole row sinks together.
      return isRoad && IsShared(_surface.EvaluatePosition(distance, 0.5f), _segment.Id())
                 ? at - Vec3::Up() * 0.01f
                 : at;
    };
    // Written as a sum because size() - 1 would wrap round for an empty list. Fewer than two rows
    // draw nothing.
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
      const float from = rows[row], to = rows[row + 1];
      const Vec3 nearForward = _surface.Evaluate(from, 0.5f).Forward(),
                 farForward = _surface.Evaluate(to, 0.5f).Forward();
      float across = 0;
      for (size_t i = 0; i + 1 < profile.size(); ++i) {
        const std::array<Vec3, 4> corners{place(from, profile[i]), place(to, profile[i]),
                                          place(to, profile[i + 1]), place(from, profile[i + 1])};
        // Texture coordinates run on around the profile: on the wall they go from 0 to 0.9, 1.3
        // and 5.2 m, as its faces measure 0.9, 0.4 and 3.9 m.
        const float next = across + Distance(corners[0], corners[3]);
        AddQuad(mesh, corners, nearForward, farForward,
                {{{across, from}, {across, to}, {next, to}, {next, from}}}, row % 2 == 0 ? even : odd);
        across = next;
      }
    }
  }

  // A broken line, at a share of the way from the left lane to the right one.
  void AddDashes(Mesh& mesh, float share) const {
    constexpr float length = 3, gap = 7, halfWidth = 0.11f;  // metres
    // On 30 m, dashes start at 3.5, 13.5 and 23.5; one that would reach the end is left out.
    for (float distance = gap / 2; distance + length < _length; distance += length + gap) {
      const CurvePointFast from = _surface.Evaluate(distance, share),
                           to = _surface.Evaluate(distance + length, share);
      auto at = [&](const CurvePointFast& point, float side) {
        return point.position + point.Right() * side + point.Up() * paintHeight;
      };
      AddQuad(mesh, {at(from, -halfWidth), at(to, -halfWidth), at(to, halfWidth), at(from, halfWidth)},
              from.Forward(), to.Forward(), {}, white);
    }
  }

  // Closes the gap between the walls of this branch and the next one to its right. Where they part it is a wedge that
  // points at the traffic and pushes aside who can't decide. Its stripes, so many metres long, warn from afar.
  void AddNoses(Mesh& mesh, float height, float stripeLength) const {
    constexpr float wedgeLength = 14, tipWidth = 0.1f;  // metres
    const Vec3 up = Vec3::Up() * height;
    // The face looks to the left of the way from `from` to `to`, so swapping the ends turns it
    // round.
    auto wall = [&](const Vec3& from, const Vec3& to) {
      const int stripes = std::max(RoundToInt(Distance(from, to) / stripeLength), 1);
      for (int i = 0; i < stripes; ++i) {
        const auto at = [&](int stripe) {
          return Lerp(from, to, static_cast<float>(stripe) / static_cast<float>(stripes));
        };
        AddQuad(mesh, {at(i), at(i + 1), at(i + 1) + up, at(i) + up}, to - from, to - from, {},
                i % 2 == 0 ? yellow : black);
      }
    };
    for (Side side : {Side::Left, Side::Right}) {
      const RoadSegmentEdge& own = side == Side::Left ? _segment.LeftEdge() : _segment.RightEdge();
      for (const RoadSegmentEdge* edge : own.crossRoad->Edges()) {
        if (edge == &own || edge->side != side) continue;
        const Vec3 left = EndOfWall(own, Side::Right),
                   right = SegmentBuilder(*edge->segment).EndOfWall(*edge, Side::Left);
        // Only a neighbour directly to the right has its left wall this close to the right wall
        // here, so the branch on the left builds the nose for both.
        if (Distance(left, right) > Track::noseWidth + 0.1f) continue;
        // Where branches meet again, a flat face between the ends of the walls is enough.
        if (side == Side::Right) {
          wall(left, right);
          continue;
        }
        // The first segment that ends at this crossing is the road before the fork, on which the
        // wedge stands. There has to be one.
        const auto before = std::ranges::find(own.crossRoad->Edges(), Side::Right, &RoadSegmentEdge::side);
        const SplineSurface& road = (*before)->segment->Surfaces().front();
        SplineSurface::Place joint;
        road.GetClosestPoint((left + right) / 2, 50, joint);
        // Goes back along that road from the fork, at the same share of its width, so the wedge
        // follows a bend.
        const Vec3 tip = road.EvaluatePosition(joint.splineParameter - wedgeLength, joint.interpolation);
        const Vec3 half = Normalized(right - left) * (tipWidth / 2);
        wall(tip - half, left);
        wall(right, tip + half);
        wall(tip + half, tip - half);
        // The lid, without which one could look into the wedge from above.
        AddQuad(mesh, {tip - half + up, left + up, right + up, tip + half + up}, left - tip, left - tip, {},
                yellow);
      }
    }
  }

  Vec3 EndOfWall(const RoadSegmentEdge& edge, Side side) const {
    // An edge's side tells the start from the end of the segment, while `side` picks the left or
    // right border.
    return PointAt(edge.side == Side::Left ? 0 : _length, {side, Track::laneInset, 0});
  }

  // Leaves out the rows without which the border moves by less than the tolerance, in metres.
  std::vector<float> Thinned(const std::vector<float>& rows, Side side, float tolerance) const {
    constexpr float longest = 24;  // metres, because fog is worked out for the corners
    const auto at = [&](float distance) { return PointAt(distance, {side, Track::laneInset, 0}); };
    // Needs at least one row, which each stretch from BorderRows has.
    std::vector<float> kept{rows.front()};
    for (size_t i = 1; i + 1 < rows.size(); ++i) {
      const float from = kept.back(), to = rows[i + 1];
      // Tests the straight line from the last kept row to the one after this. On a straight road
      // with rows every 2 m, 24 is kept because reaching 26 would be too long, then 48.
      if (to - from > longest || Distance(at((from + to) / 2), (at(from) + at(to)) / 2) >= tolerance)
        kept.push_back(rows[i]);
    }
    if (rows.size() > 1) kept.push_back(rows.back());
    return kept;
  }

  void ExtrudeBorders(Mesh& mesh, std::span<const ProfilePoint> profile, const Color& even, const Color& odd,
                      float tolerance = 0) const {
    // Reversed as well as moved to the other side, so that the profile still runs from left to
    // right and its faces don't turn inside out.
    std::vector<ProfilePoint> mirrored(profile.rbegin(), profile.rend());
    for (ProfilePoint& point : mirrored) point.side = Side::Left;
    for (const std::vector<float>& rows : BorderRows(Side::Left))
      Extrude(mesh, Thinned(rows, Side::Left, tolerance), mirrored, even, odd, false);
    for (const std::vector<float>& rows : BorderRows(Side::Right))
      Extrude(mesh, Thinned(rows, Side::Right, tolerance), profile, even, odd, false);
  }

  const RoadSegment& _segment;
  const SplineSurface& _surface;
  float _length;
  std::vector<RoadSegment*> _branches;  // that start or end beside it
};

}  // namespace

std::shared_ptr<Mesh> BuildRoadMesh(const RoadSegment& segment, RoadSurfaceType type) {
  return SegmentBuilder(segment).BuildRoad(type);
}

std::shared_ptr<Mesh> BuildBorderMesh(const RoadSegment& segment, Wall::SurfaceType type) {
  return SegmentBuilder(segment).BuildBorders(type);
}

std::shared_ptr<Mesh> BuildBarrierMesh(const RoadSegment& segment) {
  return SegmentBuilder(segment).BuildBarriers();
}

std::shared_ptr<Mesh> BuildRampMesh(const Track::Ramp& ramp, const TrackPlaces::Place& place) {
  constexpr int steps = 8;
  auto mesh = std::make_shared<Mesh>();
  const Matrix pose = Matrix::Pose(place.position, place.rotation);
  const float half = ramp.width / 2;
  auto at = [&](float side, int step, bool isTop) {
    const float share = static_cast<float>(step) / steps;
    // The square makes the foot flat: at a height of 2 m, the middle is at 0.5 m and the lip at 2
    // m. The lower corners lie in the ground, so no gap shows below the sides.
    return pose.Point({side, isTop ? ramp.height * share * share : -0.5f, ramp.length * share});
  };
  const Vec3 forward = place.rotation * Vec3::Forward(), down = -Vec3::Up();
  const std::array<Vec2, 4> uv{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
  for (int step = 0; step < steps; ++step) {
    const Color& color = step % 2 == 0 ? orange : white;
    const int next = step + 1;
    AddQuad(*mesh, {at(-half, step, true), at(-half, next, true), at(half, next, true), at(half, step, true)},
            forward, forward, uv, color);
    AddQuad(*mesh, {at(half, step, true), at(half, next, true), at(half, next, false), at(half, step, false)},
            forward, forward, uv, color);
    AddQuad(*mesh,
            {at(-half, step, false), at(-half, next, false), at(-half, next, true), at(-half, step, true)},
            forward, forward, uv, color);
  }
  // The upright back below the lip. Its forward is down, because down and across give a normal
  // that points away from the ramp.
  AddQuad(*mesh,
          {at(-half, steps, true), at(-half, steps, false), at(half, steps, false), at(half, steps, true)},
          down, down, uv, orange);
  EndSection(*mesh, "ramp");
  mesh->Changed();
  return mesh;
}

std::shared_ptr<Mesh> BuildFinishLineMesh(float width) {
  constexpr int columns = 20, rows = 3;
  constexpr float lineHeight = 2 * paintHeight;  // over the kerbs and the lanes' lines
  auto mesh = std::make_shared<Mesh>();
  // Squares as deep as they are wide: a width of 20 m gives 1 m each and a band 3 m deep, which is
  // centred across and starts at 0 along the road.
  const float size = width / columns;
  auto at = [&](int column, int row) {
    return Vec3{(static_cast<float>(column) - columns / 2.0f) * size, lineHeight,
                static_cast<float>(row) * size};
  };
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column)
      AddQuad(*mesh, {at(column, row), at(column, row + 1), at(column + 1, row + 1), at(column + 1, row)},
              Vec3::Forward(), Vec3::Forward(), {}, (row + column) % 2 == 0 ? black : white);
  EndSection(*mesh, "finish_line");
  mesh->Changed();
  return mesh;
}

}  // namespace zr
