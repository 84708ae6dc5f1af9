/*
 * Turns normalised time into eased progress by picking a basic shape and mirroring it where
 * needed. After Linear, the enumeration must hold three members for each entry of the table, in
 * the order in, out, in-out, because Evaluate finds both shape and form by division.
 */
#include "platform/animation/ease.h"

#include <cmath>

#include "platform/maths/maths.h"

namespace zr {
namespace {

float Bounce(float t) {  // ends with a bounce
  if (t < 1 / 2.75f) return 7.5625f * t * t;
  float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
  float height = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
  t -= middle / 2.75f;
  return 7.5625f * t * t + height;
}

// The shapes of the "in" forms, in the order of the enumeration. The others are mirrored from them.
using Shape = float (*)(float);
constexpr Shape shapes[] = {
    [](float t) { return 1 - std::cos(t * pi / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t * t * t * t * t; },
    [](float t) { return std::pow(2.0f, 10 * (t - 1)); },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },
    [](float t) { return -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f); },
    [](float t) { return 1 - Bounce(1 - t); },
};

}  // namespace

float Evaluate(Ease ease, float time) {
  // Negated so that a NaN ends here too.
  if (!(time > 0)) return 0;
  if (time >= 1) return 1;
  // InOutQuad is 6, so index 5 gives shape 1 and form 2; at time 0.25 that is in(0.5) / 2 = 0.125.
  int index = static_cast<int>(ease) - 1;
  if (index < 0) return time;
  Shape in = shapes[index / 3];
  switch (index % 3) {
    case 0: return in(time);
    case 1: return 1 - in(1 - time);
    default: return time < 0.5f ? in(time * 2) / 2 : 1 - in(2 - time * 2) / 2;
  }
}

}  // namespace zr
