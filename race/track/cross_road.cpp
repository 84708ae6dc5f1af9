/*
 * Connects the road segments that meet at a crossroad and decides which of them a car may go on
 * to. Collect turns the named ends into edges, and Init builds a table of rules from them, then
 * the neighbours of each edge, then the nodes that link lane to lane. A RoadSegmentDisable closes
 * segments of the crossroad nearest to it: it registers itself in a list kept per world, which the
 * table consults while it is built. So it has to be registered before the rules are made.
 */
#include "race/track/cross_road.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/track/road.h"

namespace zr {

template struct Registered<RoadSegmentDisable>;

// Edges and crossroad point at each other afterwards, so neither the segments nor this object may
// move in memory while the links are in use.
void CrossRoad::Collect(std::span<RoadSegment> segments) {
  _edges.clear();
  for (const End& end : ends) {
    const auto segment = std::find_if(segments.begin(), segments.end(), [&](const RoadSegment& candidate) {
      return candidate.name == end.segment;
    });
    // An unknown segment is left out, so _edges can be shorter than ends. The indices below count
    // _edges: if the second of three ends is missing, the third gets index 1.
    if (segment != segments.end())
      _edges.push_back(&segment->Edge(end.side));
    else
      LogError("Crossroad {0} joins {1}, which the road doesn't have", name, end.segment);
  }
  for (size_t i = 0; i < _edges.size(); ++i) {
    _edges[i]->crossRoad = this;
    _edges[i]->indexInCrossRoad = static_cast<int>(i);
  }
}

void CrossRoad::Init() {
  // Comes first, because the neighbours and LinkingAllLanes2 both read the table.
  CreateRulesForRuntime();
  for (RoadSegmentEdge* edge : _edges) ValidateNeighbors(*edge);
  const bool atMostTwoLanes = std::all_of(_edges.begin(), _edges.end(), [](const RoadSegmentEdge* edge) {
    return edge->segment->Lanes().size() < 3;
  });
  // With few lanes the lane index is enough to pair them; from three lanes on, the positions of
  // the lane ends decide. Without edges this takes the first branch, which then does nothing.
  if (atMostTwoLanes)
    LinkingAllLanes2();
  else
    LinkingAllLanes();
}

RoadSelectionRule CrossRoad::GetRoadSelectionRule(const RoadSegmentEdge& from,
                                                  const RoadSegmentEdge& to) const {
  // One row for each edge that is left, one column for each edge that is entered: with three
  // edges, from 1 to 2 is entry 5. The way back is a separate entry and may have another rule.
  return _rulesForRuntime[from.indexInCrossRoad * _edges.size() + to.indexInCrossRoad];
}

int CrossRoad::IndexOfSegmentByName(std::string_view segment) const {
  for (size_t i = 0; i < _edges.size(); ++i)
    if (_edges[i]->segment->name == segment) return static_cast<int>(i);
  return -1;
}

void CrossRoad::CreateRulesForRuntime() {
  // Pairs that no entry names stay None, which means no way through.
  _rulesForRuntime.assign(_edges.size() * _edges.size(), RoadSelectionRule::None);
  for (const RoadSelectionRuleEntry& entry : rules) {
    const int from = IndexOfSegmentByName(entry.segmentFrom), to = IndexOfSegmentByName(entry.segmentTo);
    if (from < 0 || to < 0) continue;
    const bool isOff = RoadSegmentDisable::IsDisabled(*this, entry.segmentFrom) ||
                       RoadSegmentDisable::IsDisabled(*this, entry.segmentTo);
    // One closed segment is enough to block the pair, whichever way it is driven. If a pair is
    // listed twice, the later entry wins.
    _rulesForRuntime[from * _edges.size() + to] = isOff ? RoadSelectionRule::None : entry.rule;
  }
}

// Collects where a car can go from this edge. firstSegment is simply the first other edge, even if
// no rule leads there; linkSegments holds the permitted ones.
void CrossRoad::ValidateNeighbors(RoadSegmentEdge& edge) {
  edge.firstSegment = edge.defaultSegment = nullptr;
  edge.linkSegments.clear();
  for (const RoadSegmentEdge* other : _edges) {
    if (other == &edge) continue;
    if (!edge.firstSegment) edge.firstSegment = other;
    const RoadSelectionRule rule = GetRoadSelectionRule(edge, *other);
    if (rule == RoadSelectionRule::Link) {
      edge.linkSegments.push_back(other);
    } else if (rule == RoadSelectionRule::Default && !edge.defaultSegment) {
      edge.defaultSegment = other;
      // The default goes to the front, the links keep their order: Link to B, Default to C and
      // Link to D give C, B, D. A second Default is ignored.
      edge.linkSegments.insert(edge.linkSegments.begin(), other);
    }
  }
  // Only a real choice makes a crossroad. Where A leads to B or C, the lanes of B and C are
  // marked; B, which leads back to A alone, marks nothing.
  if (edge.linkSegments.size() < 2) return;
  for (RoadSegmentEdge* other : _edges)
    if (other != &edge)
      for (RoadLane& lane : other->segment->Lanes()) lane.isCrossRoadLane = true;
}

// Stores the node at the end of the lane that touches this crossroad. The index is the lane's own
// place in the node, so the other entries are the lanes it can go on to.
static void Link(RoadLane& lane, const RoadSegmentEdge& edge, std::shared_ptr<const RoadLane::Node> node,
                 int index) {
  (edge.side == Side::Right ? lane.rightEdge : lane.leftEdge) =
      RoadLane::Edge{&lane, &edge, std::move(node), index};
}

// Lane i goes on as lane i of every segment that the rules allow. The rules count from the edge that a lane leaves by,
// so each of them gets a node of its own.
void CrossRoad::LinkingAllLanes2() {
  const bool isOneSegment = std::all_of(_edges.begin(), _edges.end(), [&](const RoadSegmentEdge* edge) {
    return edge->segment == _edges.front()->segment;
  });
  // A segment that only meets itself gets no links here.
  if (isOneSegment) return;
  for (RoadSegmentEdge* from : _edges) {
    for (RoadLane& lane : from->segment->Lanes()) {
      RoadLane::Node linked;
      int indexInNode = 0;
      for (const RoadSegmentEdge* edge : _edges) {
        // Noted just before the lane itself is added. From B with A and C both permitted, the node
        // is A, B, C and the index 1; without A it is B, C and the index 0.
        if (edge == from) indexInNode = static_cast<int>(linked.size());
        if (edge != from && GetRoadSelectionRule(*from, *edge) == RoadSelectionRule::None) continue;
        const std::vector<RoadLane>& lanes = edge->segment->Lanes();
        // A narrower segment has no lane with this index and is skipped. Lane 1 of a two-lane
        // segment that leads only into a single lane is thus left alone in its node and gets the
        // error below.
        if (lane.indexInSegment < static_cast<int>(lanes.size()))
          linked.push_back(&lanes[lane.indexInSegment]);
      }
      if (linked.size() < 2)
        LogError("Cannot create node {0}", name);
      else
        Link(lane, *from, std::make_shared<const RoadLane::Node>(std::move(linked)), indexInNode);
    }
  }
}

// Lanes that end at the same point belong together, whatever the rules say.
void CrossRoad::LinkingAllLanes() {
  constexpr float reach = 0.8f;  // metres between lane ends
  struct Entry {
    RoadLane* lane;
    const RoadSegmentEdge* edge;
    Vec3 end;
  };
  std::vector<Entry> pool;
  for (RoadSegmentEdge* edge : _edges)
    for (RoadLane& lane : edge->segment->Lanes())
      pool.push_back(
          {&lane, edge, edge->side == Side::Right ? lane.RightEdgePosition() : lane.LeftEdgePosition()});

  while (!pool.empty()) {
    // A copy, because the partition reorders the pool.
    const Entry first = pool.front();
    const auto rest = std::stable_partition(pool.begin(), pool.end(), [&](const Entry& entry) {
      // Measured from the first end, not from neighbour to neighbour: of ends in a row at 0, 0.7
      // and 1.4 m, the first two form a group and the third stays. The first entry matches itself,
      // so every round shrinks the pool and the loop ends.
      return entry.lane == first.lane || LengthSquared(entry.end - first.end) <= reach * reach;
    });
    const std::vector<Entry> group(pool.begin(), rest);
    pool.erase(pool.begin(), rest);
    if (group.size() < 2) {
      LogError("Cannot create node {0}", name);
      // Gives up on the rest of the pool. Groups linked before this keep their node.
      return;
    }
    // Unlike in LinkingAllLanes2, the whole group shares one node, filled completely before any
    // lane gets it.
    auto node = std::make_shared<RoadLane::Node>();
    for (const Entry& entry : group) node->push_back(entry.lane);
    for (const Entry& entry : group) {
      const auto index = std::find(node->begin(), node->end(), entry.lane) - node->begin();
      Link(*entry.lane, *entry.edge, node, static_cast<int>(index));
    }
  }
}

// The enabled ones, in the order of enabling.
using SegmentDisablers = std::vector<const RoadSegmentDisable*>;

bool RoadSegmentDisable::IsDisabled(const CrossRoad& crossRoad, std::string_view segment) {
  for (const RoadSegmentDisable* instance : WorldState<SegmentDisablers>()) {
    if (instance->_crossRoad != &crossRoad) continue;
    // The first match decides, even if it says that the segment is open; disablers enabled later
    // are not asked about it.
    for (const SegmentState& state : instance->_segmentStates)
      if (const RoadSegment* own = state.segment.Segment(); own && own->name == segment) return state.disable;
  }
  return false;
}

void RoadSegmentDisable::OnEnabled() {
  _crossRoad = nullptr;
  if (Ref<Road> road = World::Current().FindAny<Road>()) {
    // Fills the edges of the crossroads, which the pairing below needs.
    road->Collect();
    // Starting at the reach, squared like the distances, leaves _crossRoad null if no crossroad is
    // closer than that. IsDisabled then skips this object.
    float nearest = reach * reach;
    for (const CrossRoad& crossRoad : road->CrossRoads()) {
      const float distance = LengthSquared(crossRoad.position - Object().Position());
      if (distance >= nearest) continue;
      nearest = distance;
      _crossRoad = &crossRoad;
    }
  }
  if (_crossRoad)
    for (size_t i = 0; i < std::min(_segmentStates.size(), _crossRoad->Edges().size()); ++i)
      _segmentStates[i].segment = _crossRoad->Edges()[i]->segment;
  WorldState<SegmentDisablers>().push_back(this);
  for (const SegmentState& state : _segmentStates)
    if (RoadSegment* segment = state.segment.Segment(); segment && state.disable) segment->MarkDisabled();
}

void RoadSegmentDisable::OnStarted() {
  // Runs the road's setup after OnEnabled has registered this object, since rules are checked
  // against the disablers only when the table is built.
  if (Ref<Road> road = World::Current().FindAny<Road>()) road->Init();
}

void RoadSegmentDisable::OnDisabled() {
  std::erase(WorldState<SegmentDisablers>(), this);
  // Takes back the marks set in OnEnabled, one for one, so the segments and disable flags must not
  // change in between.
  for (const SegmentState& state : _segmentStates)
    if (RoadSegment* segment = state.segment.Segment(); segment && state.disable) segment->UnmarkDisabled();
}

void RoadSegmentDisable::SegmentState::Describe(FieldTable& table) {
  // The segment is not a field of the data, because OnEnabled assigns it by position.
  table.Field("disable", &SegmentState::disable);
}

void RoadSegmentDisable::Describe(FieldTable& table) {
  table.Field("segmentStates", &RoadSegmentDisable::_segmentStates);
}

}  // namespace zr
