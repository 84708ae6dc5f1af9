#pragma once

#include "foundation/maths/rigidbody_state.h"
#include "platform/core/life.h"

namespace zr {

class Body;

// The car simulation moves the pose of this model. The model converts the movement of each step into velocities and
// accelerates the real body to match them, so that collisions still act on the car.
//
// One step: Read or ReadFromState, move the pose, RecalculateDesireVelocity, WriteToState, Apply.
class RigidbodyModel {
 public:
  explicit RigidbodyModel(Ref<Body> body);

  Ref<Body> Rigidbody() const { return _body; }
  const Vec3& Position() const { return _state.position; }
  const Quat& Rotation() const { return _state.rotation; }
  const Vec3& PositionPrev() const { return _statePrev.position; }
  const Quat& RotationPrev() const { return _statePrev.rotation; }
  const Matrix& LocalToWorld() const;

  // --- the state record: the body as the step found it, and the simulated result ---
  void ReadFromState(const RigidbodyState& input, const RigidbodyState& output);
  void WriteToState(RigidbodyState& input, RigidbodyState& output) const;
  void ApplyState(const RigidbodyState& input, const RigidbodyState& output);  // also puts the body there
  // Takes pose and velocities from the body.
  void Read();
  RigidbodyState ReadFromRigidbody() const;

  // --- moving the pose ---
  void Translate(const Vec3& offset);
  void Rotate(const Quat& rotation);  // in the body's own frame
  void SetRotation(const Quat& rotation);
  void Transform(const Matrix& matrix);

  // `follow`, 0..1: how far horizontal speed and yaw rate come from the pose rather than from the body's own motion,
  // after a collision. Climb, pitch and roll always follow the pose.
  void RecalculateDesireVelocity(float follow);
  Vec3 GetAngularVelocityDesired(const Quat& change) const;
  void Apply(const RigidbodyState& input, const RigidbodyState& output);
  const Vec3& Acceleration() const { return _accel; }  // of the last Apply

 private:
  Ref<Body> _body;
  float _invDt;  // 1 / the physics step at normal time scale; slow motion does not change it
  RigidbodyState _statePrev, _state;
  mutable Matrix _localToWorld;
  mutable bool _isLocalToWorldValid = false;
  Vec3 _accel;
};

}  // namespace zr
