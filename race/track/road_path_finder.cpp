/*
 * Works out the shortest ways from each edge to all others on construction, with Dijkstra's
 * algorithm, so that GetPathTo merely has to follow stored parents. Edges become nodes, numbered
 * in the order in which they are first met, and _nodes translates an edge's indexInRoad into that
 * number. Pointers to the edges are kept, so the segments must stay where they are.
 */
#include "race/track/road_path_finder.h"

#include <algorithm>

#include "race/track/road_segment.h"

namespace zr {

// Expects the edges as left and right in turn, each at the place that its indexInRoad names.
RoadPathFinder::RoadPathFinder(std::span<RoadSegmentEdge* const> edges)
    : _nodes(edges.size(), -1), _arcs(edges.size()), _parents(edges.size()) {
  // A path holds an edge once at most, so _path never has to grow during a query.
  _path.reserve(edges.size());
  // The order in which nodes and arcs are made settles which of two equally long ways wins.
  for (size_t i = 0; i < edges.size(); i += 2) {
    const RoadSegmentEdge &left = *edges[i], &right = *edges[i + 1];
    const int from = NodeOf(left), to = NodeOf(right);
    _arcs[from].push_back({to, left.segment->Lanes().front().Length()});
    auto add = [&](const RoadSegmentEdge& next) {
      _arcs[to].push_back({NodeOf(next), next.segment->Lanes().front().Length()});
    };
    if (right.defaultSegment) add(*right.defaultSegment);
    for (size_t link = right.linkSegments.size(); link-- > 0;)
      if (right.linkSegments[link] != right.defaultSegment) add(*right.linkSegments[link]);
  }
  for (size_t start = 0; start < edges.size(); ++start) BuildPathways(static_cast<int>(start));
}

int RoadPathFinder::NodeOf(const RoadSegmentEdge& edge) {
  int& node = _nodes[edge.indexInRoad];
  if (node < 0) {
    node = static_cast<int>(_edges.size());
    _edges.push_back(&edge);
  }
  return node;
}

void RoadPathFinder::BuildPathways(int start) {
  std::vector<float>& weights = _weights;
  weights.assign(_edges.size(), farthest);
  std::vector<bool> visited(_edges.size());
  std::vector<int>& parents = _parents[start];
  parents.assign(_edges.size(), unreached);
  weights[start] = 0;
  for (int current = start; current >= 0;) {
    visited[current] = true;
    for (const Arc& arc : _arcs[current]) {
      const float weight = weights[current] + arc.length;
      // An equal weight passes, so of two equally long ways the one looked at later replaces the
      // earlier.
      if (visited[arc.to] || weight > weights[arc.to]) continue;
      weights[arc.to] = weight;
      parents[arc.to] = current;
      // Marks where GetPathTo has to stop. An edge that no arc leaves keeps `unreached`, so even
      // the path to itself is empty.
      parents[start] = isStart;
    }
    // Picks the closest node not yet visited, the lowest number on a tie. Nodes still at
    // `farthest` are never picked, which ends the search once the rest can't be reached.
    int next = -1;
    for (size_t node = 0; node < weights.size(); ++node)
      if (!visited[node] && weights[node] < (next < 0 ? farthest : weights[next]))
        next = static_cast<int>(node);
    current = next;
  }
}

bool RoadPathFinder::IsKnown(const RoadSegmentEdge& edge) const {
  return edge.indexInRoad >= 0 && edge.indexInRoad < static_cast<int>(_nodes.size());
}

float RoadPathFinder::GetDistanceTo(const RoadSegmentEdge& target) const {
  return IsKnown(target) ? _weights[_nodes[target.indexInRoad]] : farthest;
}

std::span<const RoadSegmentEdge* const> RoadPathFinder::GetPathTo(const RoadSegmentEdge& start,
                                                                  const RoadSegmentEdge& target) const {
  _path.clear();
  if (!IsKnown(start) || !IsKnown(target)) return _path;
  const std::vector<int>& parents = _parents[_nodes[start.indexInRoad]];
  // Parents lead from the target backwards, which gives the path its reversed order.
  for (int node = _nodes[target.indexInRoad]; node != isStart; node = parents[node]) {
    if (parents[node] == unreached) return {};
    _path.push_back(_edges[node]);
  }
  return _path;
}

}  // namespace zr
