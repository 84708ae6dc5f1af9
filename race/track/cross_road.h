#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"
#include "race/track/road_segment.h"

namespace zr {

enum class RoadSelectionRule : uint8_t {
  None,     // no passage
  Default,  // where a car goes that makes no choice
  Link,     // allowed
};

struct RoadSelectionRuleEntry {
  std::string segmentFrom, segmentTo;  // names
  RoadSelectionRule rule = RoadSelectionRule::Default;
};

// Joins the ends of segments: two in a plain join, three or more in a junction. Its rules say which ends a car may go
// on into from each end. Part of the Road.
class CrossRoad {
 public:
  enum class CrossRoadType : uint8_t { Base, VType };
  struct End {
    std::string segment;
    Side side = Side::Left;
  };

  std::string name;
  CrossRoadType type = CrossRoadType::Base;
  Vec3 position;
  std::vector<End> ends;
  std::vector<RoadSelectionRuleEntry> rules;
  float entryCrossRadius = 10;  // metres along the road within which a car comes to be in the junction
  float exitCrossRadius = 10;   // and beyond which it has left it

  // Finds the ends among the road's segments. Those of dropped segments are left out.
  void Collect(std::span<RoadSegment> segments);
  // Builds the rules with the switches that are on now, then the links of segments and lanes.
  void Init();

  const std::vector<RoadSegmentEdge*>& Edges() const { return _edges; }
  bool HaveEntryRange() const { return _edges.size() >= 3 && entryCrossRadius > 0; }
  float EntryRange() const { return _edges.size() < 3 ? 0 : entryCrossRadius; }
  float ExitRange() const { return _edges.size() < 3 ? 0 : exitCrossRadius; }
  RoadSelectionRule GetRoadSelectionRule(const RoadSegmentEdge& from, const RoadSegmentEdge& to) const;
  int IndexOfSegmentByName(std::string_view segment) const;  // -1 when absent

 private:
  void CreateRulesForRuntime();
  void ValidateNeighbors(RoadSegmentEdge& edge);
  void LinkingAllLanes2();
  void LinkingAllLanes();

  std::vector<RoadSegmentEdge*> _edges;
  std::vector<RoadSelectionRule> _rulesForRuntime;  // [from * edges + to]
};

// Switches branches of the nearest crossroad off while it is enabled. Only switches that are enabled before the road is
// initialised change where cars may go; later ones still keep cars from being placed there.
class RoadSegmentDisable : public Component {
 public:
  struct SegmentState {
    bool disable = false;
    RoadSegmentRef segment;  // of the crossroad's edge at the same place
    static void Describe(FieldTable& table);
  };

  static constexpr float reach = 30;  // metres to the crossroad

  static bool IsDisabled(const CrossRoad& crossRoad, std::string_view segment);

  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<SegmentState> _segmentStates;
  const CrossRoad* _crossRoad = nullptr;
};

}  // namespace zr
