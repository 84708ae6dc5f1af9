#pragma once

#include <vector>

#include "platform/scene/object.h"
#include "race/car/controller/road_position.h"

namespace zr {

// A gate on the road that gives points or time to the cars that pass it.
class GateScore : public Component {
 public:
  static const std::vector<GateScore*>& Gates() { return _gates; }
  const RoadPosition& GetRoadPosition() const { return _roadPosition; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static inline std::vector<GateScore*> _gates;

  RoadPosition _roadPosition;
};

}  // namespace zr
