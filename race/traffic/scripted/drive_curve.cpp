/*
 * Samples the road from the owner's position into a curve at about one point per 2 metres, and
 * keeps it for later calls.
 */
#include "race/traffic/scripted/drive_curve.h"

#include <algorithm>

#include "race/track/road_position_static.h"

namespace zr {

const std::shared_ptr<const SplineCurve>& DriveCurve::Curve(const SceneObject& owner) const {
  constexpr float spacing = 2, middle = 0.5f;  // metres, and the share of the road's width
  // Once built, the curve stays the same even if the owner moves or the settings change.
  if (_curve) return _curve;
  RoadPosition road;
  RoadPositionStatic::AttachToRoad(road, owner.Position(), owner.Forward(), false, middle);
  if (!RoadPositionStatic::IsValid(road)) throw std::runtime_error("No road is near " + owner.name);

  // A length of 100 without a lead-in makes 50 pieces and 51 points. At least one piece keeps the
  // division below valid.
  const int pieces = std::max(RoundToInt((leadIn + length) / spacing), 1);
  std::vector<CurvePoint> points;
  for (int i = 0; i <= pieces; ++i) {
    // This runs from -leadIn to length. Below 0 the road is sampled at the start, and the point is
    // moved straight back from there, so -4 lies 4 metres behind it.
    const float along = (leadIn + length) * float(i) / float(pieces) - leadIn;
    const RoadPositionStatic::Sample sample =
        RoadPositionStatic::Trace(road, start + std::max(along, 0.0f), 0);
    points.emplace_back(sample.position + sample.right * Lerp(fromSide, toSide, along / length) +
                            sample.forward * std::min(along, 0.0f),
                        Quat::LookAlong(sample.forward, sample.up));
  }
  return _curve = std::make_shared<SplineCurve>(std::move(points), leadIn + length);
}

void DriveCurve::Describe(FieldTable& table) {
  table.Field("start", &DriveCurve::start)
      .Field("length", &DriveCurve::length)
      .Field("leadIn", &DriveCurve::leadIn);
  table.Field("fromSide", &DriveCurve::fromSide).Field("toSide", &DriveCurve::toSide);
}

}  // namespace zr
