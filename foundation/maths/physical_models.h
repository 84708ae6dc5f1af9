#pragma once

#include <optional>

#include "platform/physics/physics.h"

namespace zr {

// A point that follows a target on a spring with a damper.
class SpringDamperModel {
 public:
  static void Describe(FieldTable& table);

  void Init(const Vec3& position, int iterCount);  // at rest
  void SetInputs(const Vec3& desiredPosition) { _desiredPosition = desiredPosition; }
  void Process(float dt);
  const Vec3& Output() const { return _currentPosition; }

 private:
  float _damping = 3;     // per second
  float _stiffness = 15;  // per second squared

  Vec3 _desiredPosition, _currentPosition, _currentVelocity;
  int _iterCount = 1;  // sub-steps; without any the point stays
};

// A point that follows its parent rigidly, except sideways, where it lags on a spring. Its offset is used to tilt
// things that move along a road.
class LateralInertiaModel {
 public:
  static void Describe(FieldTable& table);

  void Init(Ref<SceneObject> parent, int iterCount);
  void Process(float dt, float disturbance);
  float Output() const;

 private:
  float _springForce = 10;  // per second squared
  float _dampingForce = 1;  // per second
  float _maxDistance = 10;  // metres; 0 or less: no limit
  float _externalDisturbanceGain = 0;
  float _outputGain = 5;    // output per metre of offset
  float _outputClamp = 50;  // the largest output; 0 or less means no limit

  Vec3 _worldPosition, _worldVelocity, _worldAttachPosition;
  Ref<SceneObject> _parent;
  int _iterCount = 1;
};

// Estimates where a body's box touches its surroundings, triggers included, as the mean hit point of up to eight
// horizontal rays.
struct ContactPointUtil {
  struct Contact {
    Vec3 point, normal;
  };
  static std::optional<Contact> FindContactPointOnConstrain(Body& body, const Bounds& bounds);
};

}  // namespace zr
