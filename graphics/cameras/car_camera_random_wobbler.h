#pragma once

#include "platform/maths/curve.h"

namespace zr {

// Two slow offsets that make a camera look held by hand: a spring that chases random heights, and a glide between
// random places to the side with pauses. A new target that lies too far off is replaced by the limit, measured from 0.
class CarCameraRandomWobbler {
 public:
  class FloatSpring {
   public:
    void Update(float dt);
    void Reset();
    float Offset() const { return _offset; }
    static void Describe(FieldTable& table);

   private:
    float _stiffness = 25;
    float _damping = 1.2f;
    float _minValue = 0, _maxValue = 0;  // of random targets
    float _minSpringAnimationSeconds = 1, _maxSpringAnimationSeconds = 3;
    float _maxOffset = 0.5f;  // farthest target from the offset

    float _offset = 0, _velocity = 0, _acceleration = 0;
    float _targetValue = 0;
    float _animationDuration = 0, _animationTime = 0;  // seconds until the next target, and since the last
  };

  class FloatInterpolator {
   public:
    void Update(float dt);
    void Reset();
    float Offset() const { return _offset; }
    static void Describe(FieldTable& table);

   private:
    float _minValue = 0, _maxValue = 0;        // of random targets
    Curve _animationCurve;                     // 0 at the start, 1 at the target, over 0..1
    float _animationDuration = 1;              // seconds of a glide
    float _minDelay = 0.1f, _maxDelay = 0.8f;  // seconds of the pause behind it
    float _maxDistance = 0.2f;                 // farthest target from the offset

    float _offset = 0, _targetValue = 0, _startValue = 0;
    float _animationTime = 0, _currentDelay = 0;  // seconds
  };

  void FixedUpdate(float dt);
  void Reset();
  float OffsetX() const { return _xAnimator.Offset(); }
  float OffsetY() const { return _ySpring.Offset(); }
  static void Describe(FieldTable& table);

 private:
  FloatSpring _ySpring;
  FloatInterpolator _xAnimator;
};

}  // namespace zr
