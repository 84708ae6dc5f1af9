/*
 * Walks a point along chords of the unit circle, each line starting where the last one ended.
 */
#include "graphics/cameras/jitter.h"

#include "platform/maths/random.h"

namespace zr {

template struct Registered<PlayerCameraJitter>;

namespace {

Vec2 PointOnCircle() {
  const float angle = Random::Shared().Range(0.0f, 2 * pi);
  return {std::cos(angle), std::sin(angle)};
}

}  // namespace

void Jitter::Init() {
  // NextPoint moves this into _currentPoint, so it must be filled first.
  _nextPoint = PointOnCircle();
  NextPoint();
}

void Jitter::NextPoint() {
  _currentPoint = _nextPoint;
  _nextPoint = PointOnCircle();
  _distance = Distance(_currentPoint, _nextPoint);
  _t = 0;
}

void Jitter::Update(float shift, int segments) {
  for (int i = 0; i < segments; ++i) {
    const float remaining = _distance * (1 - _t);
    if (shift < remaining) {
      // On a line of length 1.5, a shift of 0.3 from its start gives 0.2. A zero length never gets
      // here.
      _t = 1 - (remaining - shift) / _distance;
      return;
    }
    NextPoint();
    shift -= remaining;
  }
}

void PlayerCameraJitter::Describe(FieldTable& table) {
  table.Field("jitterAmount", &PlayerCameraJitter::jitterAmount);
  table.Field("jitterAmp", &PlayerCameraJitter::jitterAmp);
  table.Field("jitterSpeed", &PlayerCameraJitter::jitterSpeed);
}

}  // namespace zr
