/*
 * Moves a sideways and an upward offset independently; FixedUpdate advances both and the owner
 * reads the results. Each part runs its own clock and draws a new target through RandomTarget when
 * that clock passes its limit.
 */
#include "graphics/cameras/car_camera_random_wobbler.h"

#include "platform/maths/random.h"

namespace zr {

namespace {

// With a farthest of 0.5 and an offset of 0.1, a draw of 0.4 is kept, while 0.9 is 0.8 away and
// becomes 0.5.
float RandomTarget(float low, float high, float offset, float farthest) {
  const float target = Random::Shared().Range(low, high);
  return std::fabs(target - offset) > farthest ? Sign(target) * farthest : target;
}

}  // namespace

void CarCameraRandomWobbler::FloatSpring::Update(float dt) {
  // Velocity moves before offset, with the acceleration from the last call. At stiffness 25, a
  // resting offset 0.2 below its target gets an acceleration of 5.
  _velocity += _acceleration * dt;
  _offset += _velocity * dt;
  _acceleration = -_stiffness * (_offset - _targetValue) - _velocity * _damping;
  _animationTime += dt;
  // The duration starts at 0, so without a Reset the first step with a positive dt draws a target.
  if (_animationTime <= _animationDuration) return;
  _animationTime = 0;
  _animationDuration = Random::Shared().Range(_minSpringAnimationSeconds, _maxSpringAnimationSeconds);
  _velocity = 0;
  _targetValue = RandomTarget(_minValue, _maxValue, _offset, _maxOffset);
}

// After this the spring rests at 0 until more than a second has passed.
void CarCameraRandomWobbler::FloatSpring::Reset() {
  _acceleration = _targetValue = _offset = _velocity = 0;
  _animationDuration = 1;
  _animationTime = 0;
}

void CarCameraRandomWobbler::FloatInterpolator::Update(float dt) {
  _animationTime += dt;
  // During the pause the ratio is above 1, so the curve has to hold its end value there. The
  // duration must not be 0.
  _offset = _startValue +
            _animationCurve.Evaluate(_animationTime / _animationDuration) * (_targetValue - _startValue);
  if (_animationTime <= _animationDuration + _currentDelay) return;
  _animationTime = 0;
  _currentDelay = Random::Shared().Range(_minDelay, _maxDelay);
  _targetValue = RandomTarget(_minValue, _maxValue, _offset, _maxDistance);
  // Starting from the present offset keeps the next glide free of a jump.
  _startValue = _offset;
}

// Time and pause go on: the first glide after a reset leads from 0 to 0.
void CarCameraRandomWobbler::FloatInterpolator::Reset() {
  _offset = _targetValue = _startValue = 0;
  _animationDuration = 1;
}

void CarCameraRandomWobbler::FixedUpdate(float dt) {
  _ySpring.Update(dt);
  _xAnimator.Update(dt);
}

void CarCameraRandomWobbler::Reset() {
  _ySpring.Reset();
  _xAnimator.Reset();
}

void CarCameraRandomWobbler::FloatSpring::Describe(FieldTable& table) {
  table.Field("stiffness", &FloatSpring::_stiffness);
  table.Field("damping", &FloatSpring::_damping);
  table.Field("minValue", &FloatSpring::_minValue);
  table.Field("maxValue", &FloatSpring::_maxValue);
  table.Field("minSpringAnimationSeconds", &FloatSpring::_minSpringAnimationSeconds);
  table.Field("maxSpringAnimationSeconds", &FloatSpring::_maxSpringAnimationSeconds);
  table.Field("maxOffset", &FloatSpring::_maxOffset);
}

void CarCameraRandomWobbler::FloatInterpolator::Describe(FieldTable& table) {
  table.Field("minValue", &FloatInterpolator::_minValue);
  table.Field("maxValue", &FloatInterpolator::_maxValue);
  table.Field("animationCurve", &FloatInterpolator::_animationCurve);
  table.Field("animationDuration", &FloatInterpolator::_animationDuration);
  table.Field("minDelay", &FloatInterpolator::_minDelay);
  table.Field("maxDelay", &FloatInterpolator::_maxDelay);
  table.Field("maxDistance", &FloatInterpolator::_maxDistance);
}

void CarCameraRandomWobbler::Describe(FieldTable& table) {
  table.Field("ySpring", &CarCameraRandomWobbler::_ySpring);
  table.Field("xAnimator", &CarCameraRandomWobbler::_xAnimator);
}

}  // namespace zr
