#pragma once

namespace zr {

// How a value animation runs from start to end. Back and Elastic overshoot.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
};

// Maps normalised time, clamped to 0..1, to normalised progress. The result is exactly 0 at 0 and 1 at 1.
float Evaluate(Ease ease, float time);

}  // namespace zr
