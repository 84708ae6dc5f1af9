#pragma once

#include <memory>

#include "platform/scene/object.h"
#include "race/track/spline_curve.h"

namespace zr {

// A line along the road on which scripted vehicles drive. It is measured from the object that owns it, so that one
// template fits wherever a track puts it.
class DriveCurve {
 public:
  // --- settings, metres ---
  float start = 0;  // ahead of the owner
  float length = 100;
  float fromSide = 0, toSide = 0;  // to the right of the road's middle, at its start and at its end
  float leadIn = 0;                // a straight piece before the start, for vehicles that don't begin at 0

  // Built on first use, when the road exists. The vehicles share it, since they may outlive its owner.
  const std::shared_ptr<const SplineCurve>& Curve(const SceneObject& owner) const;
  static void Describe(FieldTable& table);

 private:
  mutable std::shared_ptr<const SplineCurve> _curve;
};

}  // namespace zr
