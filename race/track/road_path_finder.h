#pragma once

#include <span>
#include <string>
#include <vector>

#include "race/track/road_segment.h"

namespace zr {

// Shortest ways over segment ends. Cars cross a segment from its left edge to its right one only. All trees are
// built when the road is, so that a query walks up one of them.
class RoadPathFinder {
 public:
  RoadPathFinder() = default;
  explicit RoadPathFinder(std::span<RoadSegmentEdge* const> edges);

  // The edges from the target back to the start, both included; empty when there is no way. Holds until the next call.
  std::span<const RoadSegmentEdge* const> GetPathTo(const RoadSegmentEdge& start, const RoadSegmentEdge& target) const;

 private:
  struct Arc {
    float length;  // metres
    int to;
  };
  void BuildPathways(int start);

  std::vector<const RoadSegmentEdge*> _nodes;  // in order of creation
  std::vector<int> _nodeOfEdge;                // by RoadSegmentEdge::indexInRoad
  std::vector<std::vector<Arc>> _arcs;
  std::vector<std::vector<int>> _parents;      // by start node: each node's predecessor, -1 at the start, -2 unreached
  mutable std::vector<const RoadSegmentEdge*> _path;
};

}  // namespace zr
