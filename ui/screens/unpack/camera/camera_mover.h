#pragma once

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

// A place on a sphere around a point of interest.
struct Orbit {
  float distance = 0;            // metres
  float polar = 0, azimuth = 0;  // degrees; a positive polar angle is above the point
};

// Places a camera on its orbit in every frame, and lets that orbit fade towards a desired one.
class CameraMover : public Component {
 public:
  Ref<Camera> mainCamera;

  void Init(const Vec3& poi, const Orbit& orbit);  // at once
  void SetDesired(const Vec3& poi,
                  Orbit& orbit);  // takes whole turns out of the azimuth, also out of the caller's
  void TweenTo(const Vec3& poi, const Orbit& orbit, float seconds);
  void MinimizeAzimuth(float target);  // so that the fade takes the shorter way there
  void EndMove() { UpdateCamera(1, 1); }
  void UpdateCamera(float polarShare, float share);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  float _positionFadeTime = 0.5f;  // seconds
  bool _fadeOnlyPolar = false, _useMoveSpeed = false;
  Ref<SceneObject> _rotationCacheTransform;  // with one, the camera turns smoothly
  float _rotationSpeed = 5, _moveSpeed = 5;  // shares a second

  // --- state ---
  Vec3 _poi, _desiredPoi;
  Orbit _orbit, _desired;
  Tween _tween;
};

}  // namespace zr
