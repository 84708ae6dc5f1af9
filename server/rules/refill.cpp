/*
 * Describes a refill as a curve of one or two points and reads it by linear interpolation.
 * GetValueOnSpline gives the amount and the end of the current piece, from which SecondsToNextUnit
 * works out the wait.
 */
#include "server/rules/refill.h"

#include <algorithm>
#include <cmath>

#include "platform/core/log.h"
#include "platform/maths/maths.h"

namespace zr {

schema::LinearSpline RefillCurve(double amount, int32_t timestamp, int max, double intervalMinutes) {
  schema::LinearSpline curve;
  auto add = [&](int32_t at, double value) {
    curve.values.Edit().push_back(std::make_shared<schema::ValueWithTimestamp>(
        schema::ValueWithTimestamp{.timestamp = at, .value = value}));
  };
  add(timestamp, amount);
  // From 3.5 to 5 at 10 minutes a unit takes 900 seconds. An amount already at `max` gets no
  // second point and stays constant.
  if (amount < max)
    add(static_cast<int32_t>(timestamp + std::ceil((max - amount) * intervalMinutes * 60)),
        static_cast<double>(max));
  return curve;
}

RefillPoint GetValueOnSpline(const schema::LinearSpline& curve, int32_t timestamp) {
  if (curve.values.empty()) {
    LogError("===== Spline length is zero!===== ");
    return {};
  }
  const auto& points = *curve.values;
  for (size_t i = 1; i < points.size(); i++) {
    int32_t from = points[i - 1]->timestamp, to = points[i]->timestamp;
    if (timestamp < from || timestamp > to) continue;
    // Subtracts in 64 bits against overflow. Two points at the same moment would divide by zero,
    // so the later one's value is taken.
    float way = to > from ? float(int64_t(timestamp) - from) / float(int64_t(to) - from) : 1;
    const float before = float(points[i - 1]->value), after = float(points[i]->value);
    return {Lerp(before, after, way), to, after};
  }
  return {float(timestamp < points.front()->timestamp ? points.front()->value : points.back()->value), 0};
}

int SecondsToNextUnit(RefillPoint point, int32_t timestamp, int max) {
  if (point.value >= float(max) || point.nextTimeUpdate <= timestamp) return 0;
  float rest = float(point.nextTimeUpdate - timestamp);
  // At 3.5 with 5 due in 900 seconds, half a unit is missing and a unit takes 600, which gives
  // 300. A whole amount waits for a full unit.
  float missing = 1 - std::fmod(point.value, 1.0f);
  return ToInt(std::ceil(missing * (rest / (point.nextValue - point.value))));
}

}  // namespace zr
