/*
 * Inverts curves by halving an interval of time until the value is met, and prints curves for the
 * log. GetTimeByValue halves the whole duration and therefore needs a rising curve.
 * FindTimeByValue first looks for two neighbouring keys that enclose the value, so it copes with
 * falling stretches as well.
 */
#include "foundation/maths/curve_extensions.h"

#include <charconv>

#include "platform/core/log.h"

namespace zr {

float Duration(const Curve& curve) {
  return curve.Keys().empty() ? 0 : curve.Keys().back().time - curve.Keys().front().time;
}

float GetTimeByValue(const Curve& curve, float value, int iterations) {
  float low = 0, high = Duration(curve);
  // Sixteen halvings narrow a duration of 1 to 1/65536. A value outside a rising curve's range
  // ends up next to the nearer end.
  for (int i = 0; i < iterations; i++) {
    float middle = (low + high) * 0.5f;
    (curve.Evaluate(middle) > value ? high : low) = middle;
  }
  return (low + high) * 0.5f;
}

std::optional<float> FindTimeByValue(const Curve& curve, float value, float precision, int maxIterations) {
  const std::vector<CurveKey>& keys = curve.Keys();
  for (size_t i = 0; i < keys.size(); i++) {
    float away = keys[i].value - value;
    if (std::fabs(away) <= precision) return keys[i].time;
    if (i + 1 == keys.size()) break;
    const float nextAway = keys[i + 1].value - value;
    // A hit on the next key is left to the next round, which returns its exact time. Otherwise the
    // signs must differ: for 5 between keys of 0 and 10 the product is -5 * 5 = -25.
    if (std::fabs(nextAway) <= precision || away * nextAway >= 0) continue;

    float low = keys[i].time, high = keys[i + 1].time, middle = low;
    for (int step = 0; step <= maxIterations; step++) {
      middle = low + (high - low) * 0.5f;
      // A distance with the sign of the left key's moves the left bound, whether the curve rises
      // or falls.
      float distance = curve.Evaluate(middle) - value;
      if (std::fabs(distance) <= precision) return middle;
      (distance * away > 0 ? low : high) = middle;
    }
    LogWarning("Animation curve point precision requirements not met! Desired value: {0} found value: {1}",
               value, curve.Evaluate(middle));
    return middle;
  }
  LogWarning("Animation curve point not found! 2 keys above and below value of interest required.");
  return std::nullopt;
}

std::string ToCustomString(const Curve& curve) {
  constexpr int significantDigits = 7;
  char duration[16];
  const char* end = std::to_chars(duration, std::end(duration), Duration(curve), std::chars_format::general,
                                  significantDigits)
                        .ptr;
  std::string text = Format("{{duration={0} ", std::string_view(duration, end));
  for (const CurveKey& key : curve.Keys())
    text += Format("[time={0:0.00},value={1:0.00}];", key.time, key.value);
  return text + "}";
}

void AnimationCurveAsset::Describe(FieldTable& table) { table.Field("curve", &AnimationCurveAsset::curve); }
template struct Registered<AnimationCurveAsset>;

}  // namespace zr
