#pragma once

#include <limits>
#include <span>
#include <vector>

namespace zr {

class RoadSegmentEdge;

// Shortest ways over segment ends. A car crosses a segment from its left edge to its right one only. The ways from
// every edge are found when the road is built; a query then walks up one tree.
class RoadPathFinder {
 public:
  RoadPathFinder() = default;
  // Of all segments: left, right, left, right ...
  explicit RoadPathFinder(std::span<RoadSegmentEdge* const> edges);

  // The edges from the target back to the start, both included; empty when there is no way. Holds until the next call.
  std::span<const RoadSegmentEdge* const> GetPathTo(const RoadSegmentEdge& start,
                                                    const RoadSegmentEdge& target) const;
  // Metres from the edge whose ways were found last; the largest number when there is no way.
  float GetDistanceTo(const RoadSegmentEdge& target) const;

 private:
  static constexpr float farthest = std::numeric_limits<float>::max();
  static constexpr int unreached = -2, isStart = -1;
  struct Arc {
    int to;        // node
    float length;  // metres
  };

  bool IsKnown(const RoadSegmentEdge& edge) const;
  int NodeOf(const RoadSegmentEdge& edge);  // created on first mention
  void BuildPathways(int start);

  std::vector<const RoadSegmentEdge*> _edges;  // by node
  std::vector<int> _nodes;                     // by RoadSegmentEdge::indexInRoad
  std::vector<std::vector<Arc>> _arcs;         // by node
  std::vector<std::vector<int>> _parents;      // by start node and node: where it is reached from
  std::vector<float> _weights;                 // by node: metres from the start of the last search
  mutable std::vector<const RoadSegmentEdge*> _path;
};

}  // namespace zr
