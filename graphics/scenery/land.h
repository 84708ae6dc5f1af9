#pragma once

#include <memory>
#include <span>
#include <vector>

#include "graphics/scenery/styled_street.h"

namespace zr {

// The ground around a route: its height, its waters, and which of it is taken by streets and houses. It rises and falls
// with the streets that aren't elevated, and is level far from them.
class Land {
 public:
  static constexpr float waterLevel = -3.5f;  // metres

  // The ground that something stands on.
  struct Plot {
    Vec3 center;
    Vec3 forward = Vec3::Forward();  // level
    Vec2 half;                       // metres to the right and forwards

    Vec3 Right() const { return Cross(Vec3::Up(), forward); }
    float DistanceTo(const Vec3& point) const;  // as seen from above
    bool Overlaps(const Plot& other) const;
  };
  struct Nearest {
    const StyledStreet* street = nullptr;
    float distance = 0;  // metres from its edge
  };

  // The streets have to outlive it. The shores of the waters move to the nearest lines of its grid.
  Land(std::span<const StyledStreet> streets, std::span<const Rect> waters);

  Rect Area() const;  // east and north
  float HeightAt(const Vec3& place) const;
  Nearest NearestStreet(const Vec3& place) const;  // to within a cell of the grid
  bool IsOnRoad(const Vec3& place, float margin) const;
  // Whether one of the points lies on a road that starts or ends beside this one.
  bool IsOnBranchOf(const StyledStreet& street, std::span<const Vec3> points) const;

  // Takes the plot if it is dry, free and at least `margin` metres from every road.
  bool TryToTake(const Plot& plot, float margin);
  void Take(const Plot& plot) { _taken.push_back(plot); }

  std::vector<std::shared_ptr<Mesh>> BuildTiles() const;  // with a quay wall along every shore

 private:
  struct RoadPoint {
    Vec3 position;  // of the middle, at the height of the lower edge
    float halfWidth;
    const StyledStreet* street;
  };
  struct Node {
    float height = 0;
    Nearest nearest;
  };

  Node Survey(const Vec3& place) const;
  Vec3 NodePosition(int column, int row) const;
  const Node& NodeAt(int column, int row) const;  // the nearest one for what lies outside
  bool IsWater(const Vec3& place) const;
  void AddCell(Mesh& mesh, int column, int row, int cells) const;  // a square of so many cells
  std::shared_ptr<Mesh> BuildTile(int left, int top, int cells) const;

  std::vector<RoadPoint> _road;
  std::vector<Rect> _waters;
  std::vector<Plot> _taken;
  Vec3 _origin;                 // of the grid
  int _columns = 0, _rows = 0;  // of cells
  std::vector<Node> _nodes;     // at their corners, row by row
};

}  // namespace zr
