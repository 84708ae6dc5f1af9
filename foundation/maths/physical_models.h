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

// A point that trails its parent sideways, on a spring, and sticks to it in the other two directions. Its offset tilts
// what moves along a road.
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
  float _outputGain = 5;    // of the output per metre
  float _outputClamp = 50;  // 0 or less: none

  Vec3 _worldPosition, _worldVelocity, _worldAttachPosition;
  Ref<SceneObject> _parent;
  int _iterCount = 1;
};

// Where a body's box touches what stands around it: the mean of up to eight rays in its horizontal plane.
struct ContactPointUtil {
  struct Contact {
    Vec3 point, normal;
  };
  static std::optional<Contact> FindContactPointOnConstrain(Body& body, const Bounds& bounds);
};

}  // namespace zr
