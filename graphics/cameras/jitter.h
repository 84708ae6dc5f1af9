#pragma once

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "platform/maths/maths.h"

namespace zr {

// A point that walks along straight lines between random points of the unit circle: the trembling of a camera.
class Jitter {
 public:
  void Init();
  // Walks on by `shift`, at most to the end of `segments` lines; what is left then is dropped.
  void Update(float shift, int segments);
  Vec2 Position() const { return _currentPoint * (1 - _t) + _nextPoint * _t; }

 private:
  void NextPoint();

  Vec2 _currentPoint, _nextPoint;
  float _distance = 0;  // between them
  float _t = 0;         // 0..1 on the way
};

// How a road surface, or the air, makes the chase camera tremble.
struct PlayerCameraJitter : Asset {
  Curve jitterAmount;       // strength over the speed in km/h
  float jitterAmp = 0.05f;  // offset of the look direction for each unit of strength
  float jitterSpeed = 60;   // way per second for each unit of strength

  float GetAmount(float speedKmh) const { return jitterAmount.Evaluate(speedKmh); }
  float Amp() const { return jitterAmp; }
  float Speed() const { return jitterSpeed; }
  static void Describe(FieldTable& table);
};

}  // namespace zr
