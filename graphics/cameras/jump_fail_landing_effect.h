#pragma once

#include "platform/maths/curve.h"

namespace zr {

// A roll of the chase camera that plays once, beginning a second after each reset.
class PlayerCameraJumpFailLandingEffect {
 public:
  void Reset() {
    _time = -1;
    _invDuration = 1 / _landingFailEffectDuration;
  }

  // Returns the roll in degrees.
  float Process(float dt) {
    if (_time >= _landingFailEffectDuration) return 0;
    _time += dt;
    return Clamp(_powerOverCarSpeed * _carSpeedKmph * 0.01f, _powerMin, _powerMax) *
           _landingFailEffectAngle.Evaluate(_invDuration * _time);
  }

  static void Describe(FieldTable& table) {
    using T = PlayerCameraJumpFailLandingEffect;
    table.Field("landingFailEffectAngle", &T::_landingFailEffectAngle);
    table.Field("landingFailEffectDuration", &T::_landingFailEffectDuration);
    table.Field("powerOverCarSpeed", &T::_powerOverCarSpeed);
    table.Field("powerMin", &T::_powerMin).Field("powerMax", &T::_powerMax);
  }

 private:
  Curve _landingFailEffectAngle;         // degrees over 0..1 of the duration
  float _landingFailEffectDuration = 1;  // seconds
  float _powerOverCarSpeed = 1;          // for each 100 km/h
  float _powerMin = 0.5f, _powerMax = 1;

  float _invDuration = -1;
  float _time = 0;  // seconds
  float _carSpeedKmph = 0;
};

}  // namespace zr
