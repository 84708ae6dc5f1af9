/*
 * Lays a grid of ground heights around a route, answers where there is water, road or free room,
 * and builds the ground's meshes. The constructor turns the streets into road points first,
 * because Survey needs all of them to work out a node's height and nearest street. Queries and
 * meshes then read these nodes, while TryToTake checks a plot against those already taken, so the
 * order of its calls decides who gets a place.
 */
#include "graphics/scenery/land.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/drawing/meshes/mesh.h"
#include "race/track/road_segment.h"

namespace zr {
namespace {

constexpr float cellSize = 25;         // metres
constexpr float roadPointSpacing = 6;  // metres
constexpr float belowRoad = 0.35f;     // metres

float LevelDistanceSquared(const Vec3& a, const Vec3& b) { return LengthSquared(Vec2{a.x - b.x, a.z - b.z}); }
float OnGrid(float metres) { return Round(metres / cellSize) * cellSize; }

}  // namespace

// Measured in the plot's own axes and zero inside it. With half sides of 10 and 5, a point 13 to
// the right and 9 ahead is 3 and 4 outside, so 5 away.
float Land::Plot::DistanceTo(const Vec3& point) const {
  const Vec3 way = point - center;
  return Length(Vec2{std::max(std::fabs(Dot(way, Right())) - half.x, 0.0f),
                     std::max(std::fabs(Dot(way, forward)) - half.y, 0.0f)});
}

// Two rectangles are apart when one of their four axes separates them.
bool Land::Plot::Overlaps(const Plot& other) const {
  // No two plots farther apart than the sum of their half sides can meet, which spares the axis
  // tests for most distant pairs.
  const float farthest = half.x + half.y + other.half.x + other.half.y;
  if (LevelDistanceSquared(center, other.center) > farthest * farthest) return false;
  const auto reach = [](const Plot& plot, const Vec3& axis) {
    return std::fabs(Dot(plot.Right(), axis)) * plot.half.x +
           std::fabs(Dot(plot.forward, axis)) * plot.half.y;
  };
  return std::ranges::all_of(
      std::array{forward, Right(), other.forward, other.Right()}, [&](const Vec3& axis) {
        // Half sides of 5 and 8 along one axis overlap at 12 between the centres but not at 13, so
        // plots may stand wall to wall.
        return std::fabs(Dot(other.center - center, axis)) < reach(*this, axis) + reach(other, axis);
      });
}

// There must be at least one street with a road point. The road points and nodes keep pointers to
// the streets, which must therefore outlive the land.
Land::Land(std::span<const StyledStreet> streets, std::span<const Rect> waters) {
  constexpr float margin = 700;  // metres of land around the route
  Bounds bounds{streets.front().At(0).middle, {}};
  for (const StyledStreet& street : streets) {
    for (float at = 0; at < street.Length(); at += roadPointSpacing) {
      const StyledStreet::Section section = street.At(at);
      // Where the road tilts, the point is lowered by the rise of its across vector, so that the
      // land stays below the lower edge too.
      _road.push_back(
          {section.middle - Vec3::Up() * std::fabs(section.across.y), section.HalfWidth(), &street});
      bounds.Include(section.middle);
    }
  }
  // Waters and origin lie on the same grid, so a cell is wholly wet or wholly dry and testing its
  // middle is enough.
  for (const Rect& water : waters)
    _waters.push_back({OnGrid(water.x), OnGrid(water.y), OnGrid(water.width), OnGrid(water.height)});

  _origin = {OnGrid(bounds.Min().x - margin), 0, OnGrid(bounds.Min().z - margin)};
  _columns = RoundToInt(2 * (bounds.extents.x + margin) / cellSize);
  _rows = RoundToInt(2 * (bounds.extents.z + margin) / cellSize);
  // There is one more node than cells each way. NodeAt relies on this order, row after row.
  for (int row = 0; row <= _rows; ++row)
    for (int column = 0; column <= _columns; ++column)
      _nodes.push_back(
          Survey(_origin + Vec3{static_cast<float>(column), 0, static_cast<float>(row)} * cellSize));
}

// The height is a mean of the streets' heights in which near ones count far more, and stays below every road that one of
// the node's cells touches.
Land::Node Land::Survey(const Vec3& place) const {
  constexpr float levelWeight = 1e-7f;  // pulls the land to height 0 from about 100 m on
  float sum = 0, weights = levelWeight, highest = std::numeric_limits<float>::infinity(), least = highest;
  const RoadPoint* nearest = nullptr;
  for (const RoadPoint& point : _road) {
    // A cell's diagonal is 35.4 m, so 37.5 m beyond the road's half width takes in the far corners
    // of a cell that it touches.
    const float squared = LevelDistanceSquared(place, point.position),
                reach = point.halfWidth + cellSize * 1.5f;
    if (squared < least) least = squared, nearest = &point;
    if (squared < reach * reach) highest = std::min(highest, point.position.y);
    // An elevated street doesn't pull the land up to it, but it has already counted as a possible
    // nearest street and as an upper limit.
    if (point.street->style.isElevated) continue;
    // Falls with the fourth power of the distance: a point 10 m away counts about 16 times as much
    // as one at 20 m. The 1 keeps the weight finite at the point itself.
    const float weight = 1 / (squared * squared + 1);
    sum += point.position.y * weight;
    weights += weight;
  }
  // The distance is measured from the road's edge and is negative on the road.
  return {std::min(sum / weights, highest) - belowRoad,
          {nearest->street, std::sqrt(least) - nearest->halfWidth}};
}

Rect Land::Area() const {
  return {_origin.x, _origin.z, static_cast<float>(_columns) * cellSize,
          static_cast<float>(_rows) * cellSize};
}

// Places beyond the land get the outermost node, so callers needn't check the range.
const Land::Node& Land::NodeAt(int column, int row) const {
  return _nodes[static_cast<size_t>(std::clamp(row, 0, _rows) * (_columns + 1) +
                                    std::clamp(column, 0, _columns))];
}

Vec3 Land::NodePosition(int column, int row) const {
  return _origin + Vec3{static_cast<float>(column) * cellSize, NodeAt(column, row).height,
                        static_cast<float>(row) * cellSize};
}

// Blends the four nodes around the place: at 3.25 cells, a quarter of the way from column 3 to
// column 4, on two rows, and then between the rows.
float Land::HeightAt(const Vec3& place) const {
  const Vec3 cells = (place - _origin) / cellSize;
  const int column = ToInt(cells.x), row = ToInt(cells.z);
  const auto along = [&](int line) {
    return Lerp(NodeAt(column, line).height, NodeAt(column + 1, line).height, Repeat(cells.x, 1));
  };
  return Lerp(along(row), along(row + 1), Repeat(cells.z, 1));
}

// Takes the answer of the closest node, which within the land is up to 17.7 m away, instead of
// searching the road again.
Land::Nearest Land::NearestStreet(const Vec3& place) const {
  const Vec3 cells = (place - _origin) / cellSize;
  return NodeAt(RoundToInt(cells.x), RoundToInt(cells.z)).nearest;
}

bool Land::IsWater(const Vec3& place) const {
  return std::ranges::any_of(_waters, [&](const Rect& water) { return water.Contains({place.x, place.z}); });
}

bool Land::IsOnRoad(const Vec3& place, float margin) const {
  return std::ranges::any_of(_road, [&](const RoadPoint& point) {
    return LevelDistanceSquared(place, point.position) <
           (point.halfWidth + margin) * (point.halfWidth + margin);
  });
}

bool Land::IsOnBranchOf(const StyledStreet& street, std::span<const Vec3> points) const {
  // Points 6 m apart with a half width of 5 m would cover only 4 m to either side midway between
  // them; with the margin it is 5.2 m.
  constexpr float margin = 1;  // metres; closes the gaps between the road's points
  const CrossRoad* start = street.segment->LeftEdge().crossRoad;
  for (const RoadPoint& other : _road) {
    if (other.street == &street || other.street->segment->LeftEdge().crossRoad != start) continue;
    const float reach = other.halfWidth + margin;
    for (const Vec3& point : points)
      if (LevelDistanceSquared(point, other.position) < reach * reach) return true;
  }
  return false;
}

// Water is tested at the plot's four corners. A refused plot leaves the land as it was.
bool Land::TryToTake(const Plot& plot, float margin) {
  for (float right : {-plot.half.x, plot.half.x})
    for (float forward : {-plot.half.y, plot.half.y})
      if (IsWater(plot.center + plot.Right() * right + plot.forward * forward)) return false;
  const auto isTooNear = [&](const RoadPoint& point) {
    return plot.DistanceTo(point.position) < point.halfWidth + margin;
  };
  if (std::ranges::any_of(_taken, [&](const Plot& other) { return plot.Overlaps(other); }) ||
      std::ranges::any_of(_road, isTooNear))
    return false;
  Take(plot);
  return true;
}

static constexpr int tileSide = 20;  // cells

// A square that reaches a shore or the land's end is made of its quarters.
void Land::AddCell(Mesh& mesh, int column, int row, int cells) const {
  constexpr Color quay{0.62f, 0.58f, 0.52f};
  constexpr std::array<std::array<int, 2>, 4> corners{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
  if (column >= _columns || row >= _rows) return;
  const Vec3 middle = NodePosition(column, row) + Vec3{cellSize / 2, 0, cellSize / 2};
  // A single cell gets past this with true, as its column and row were checked above, and that
  // ends the recursion.
  bool isPlain = column + cells <= _columns && row + cells <= _rows;
  // Looks one cell beyond the square as well, because quays are built only for single cells and a
  // large square beside water would get none.
  for (int north = -1; north <= cells && isPlain && cells > 1; ++north)
    for (int east = -1; east <= cells && isPlain; ++east)
      isPlain = !IsWater(middle + Vec3{static_cast<float>(east), 0, static_cast<float>(north)} * cellSize);
  if (!isPlain) {
    for (const auto& [east, north] : corners)
      AddCell(mesh, column + east * cells / 2, row + north * cells / 2, cells / 2);
    return;
  }
  if (IsWater(middle)) return;
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  // The corners run around the square, so each and the next one form an edge, as the quays below
  // need.
  for (const auto& [east, north] : corners) {
    const Vec3 position = NodePosition(column + east * cells, row + north * cells);
    const Color& color = NodeAt(column + east * cells, row + north * cells).nearest.street->style.ground;
    mesh.vertices.push_back({position, Vec3::Up(), {position.x, position.z}, PackColor(color)});
  }
  for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);

  for (uint32_t i = 0; cells == 1 && i < corners.size(); ++i) {
    const Vec3 from = mesh.vertices[first + i].position, to = mesh.vertices[first + (i + 1) % 4].position;
    // This mirrors the middle across the edge into the neighbouring cell: from 12.5, 12.5 across
    // the edge at x = 25 it gives 37.5, 12.5.
    if (!IsWater(from + to - middle)) continue;
    // Half the wall's height. A level edge 3 m above the water gives 2.5, so the wall is 5 m high
    // and ends 2 m below the surface.
    const Vec3 down = Vec3::Up() * ((std::max(from.y, to.y) - waterLevel) / 2 + 1);
    mesh.AddQuad((from + to) / 2 - down, (from - to) / 2, down, PackColor(quay));
  }
}

std::shared_ptr<Mesh> Land::BuildTile(int left, int top, int cells) const {
  auto mesh = std::make_shared<Mesh>();
  for (int row = top; row < top + tileSide; row += cells)
    for (int column = left; column < left + tileSide; column += cells) AddCell(*mesh, column, row, cells);
  mesh->sections = {{"ground", 0, static_cast<uint32_t>(mesh->indices.size())}};
  mesh->Changed();
  return mesh;
}

std::vector<std::shared_ptr<Mesh>> Land::BuildTiles() const {
  // Must divide tileSide, so that coarse and fine tiles cover the same square, and be a power of
  // two, so that AddCell can halve it down to single cells.
  constexpr int coarseCells = 4;
  std::vector<std::shared_ptr<Mesh>> tiles;
  for (int top = 0; top < _rows; top += tileSide)
    for (int left = 0; left < _columns; left += tileSide) {
      const std::shared_ptr<Mesh> coarse = BuildTile(left, top, coarseCells);
      coarse->isPooled = true;
      tiles.emplace_back(BuildTile(left, top, 1))->SetCoarse(coarse);
    }
  return tiles;
}

}  // namespace zr
