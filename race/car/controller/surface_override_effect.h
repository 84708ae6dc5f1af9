#pragma once

#include "platform/core/time.h"
#include "race/track/road_surface_type.h"

namespace zr {

// Lets an ability ask for another road surface under its car. The wish is noted and not granted: the actual surface
// stays None.
class SurfaceOverrideEffect {
 public:
  void ApplyDesired(RoadSurfaceType type) {
    _desiredType = type;
    _applyTime = Time::StepNow();
  }
  RoadSurfaceType GetActual() const { return _actualType; }

 private:
  RoadSurfaceType _actualType = RoadSurfaceType::None, _desiredType = RoadSurfaceType::None;
  double _applyTime = -1;  // step time
};

}  // namespace zr
