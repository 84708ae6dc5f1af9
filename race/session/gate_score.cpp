/*
 * Attaches a gate to the road by its position and direction, and keeps it in the shared list while
 * it is enabled.
 */
#include "race/session/gate_score.h"

#include "race/track/road_position_static.h"

namespace zr {

template struct Registered<GateScore>;

void GateScore::OnEnabled() {
  RoadPositionStatic::AttachToRoad(_roadPosition, Object().Position(), Object().Forward());
  _gates.push_back(this);
}

void GateScore::OnDisabled() { std::erase(_gates, this); }

}  // namespace zr
