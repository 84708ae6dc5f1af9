/*
 * Holds two states, the one a step started from and the simulated one, and turns their difference
 * into motion of the body. RecalculateDesireVelocity derives velocities from the change of pose,
 * and Apply derives accelerations from the change of velocity, both over the same fixed step.
 * Moving the pose leaves the body alone; only ApplyState and Apply act on it.
 */
#include "foundation/maths/rigidbody_model.h"

#include "foundation/maths/math_utils.h"
#include "foundation/time/slomo_manager.h"
#include "platform/physics/physics.h"

namespace zr {

RigidbodyModel::RigidbodyModel(Ref<Body> body) : _body(body), _invDt(1 / SloMoManager::DefaultStep()) {}

const Matrix& RigidbodyModel::LocalToWorld() const {
  // Built on demand, so several moves in a row cost one rebuild.
  if (!_isLocalToWorldValid) _localToWorld = Matrix::Pose(_state.position, _state.rotation);
  _isLocalToWorldValid = true;
  return _localToWorld;
}

void RigidbodyModel::ReadFromState(const RigidbodyState& input, const RigidbodyState& output) {
  _statePrev = input;
  _state = output;
  _isLocalToWorldValid = false;
}

void RigidbodyModel::WriteToState(RigidbodyState& input, RigidbodyState& output) const {
  input = _statePrev;
  output = _state;
}

void RigidbodyModel::ApplyState(const RigidbodyState& input, const RigidbodyState& output) {
  _body->SetPose(input.position, input.rotation);
  _body->SetVelocity(input.velocity);
  _body->SetAngularVelocity(input.angularVelocity);
  ReadFromState(input, output);
}

void RigidbodyModel::Read() {
  RigidbodyState state = ReadFromRigidbody();
  ReadFromState(state, state);
}

RigidbodyState RigidbodyModel::ReadFromRigidbody() const {
  return {_body->Position(), _body->Rotation(), _body->Velocity(), _body->AngularVelocity()};
}

void RigidbodyModel::Translate(const Vec3& offset) {
  _state.position += offset;
  _isLocalToWorldValid = false;
}

void RigidbodyModel::Rotate(const Quat& rotation) { SetRotation(_state.rotation * rotation); }

void RigidbodyModel::SetRotation(const Quat& rotation) {
  _state.rotation = rotation;
  _isLocalToWorldValid = false;
}

void RigidbodyModel::Transform(const Matrix& matrix) {
  // The matrix acts in world space, after the pose. LocalToWorld() has just marked the cache as
  // valid, and the product stored here matches the new pose, so the flag can stay set.
  _localToWorld = MatrixMultiply4x3(matrix, LocalToWorld());
  _state.position = _localToWorld.Translation();
  _state.rotation =
      Quat::LookAlong(_localToWorld.Direction(Vec3::Forward()), _localToWorld.Direction(Vec3::Up()));
}

void RigidbodyModel::RecalculateDesireVelocity(float follow) {
  const Vec3 up = _statePrev.rotation * Vec3::Up();
  auto replaceAlongUp = [&](const Vec3& v, float along) { return v - up * Dot(up, v) + up * along; };

  const Vec3 poseVelocity = (_state.position - _statePrev.position) * _invDt;
  // The part along up comes from the pose alone and the rest is blended. With a step of 0.02 s, a
  // rise of 0.1 m gives 5 m/s up whatever follow is.
  _state.velocity = replaceAlongUp(Lerp(_statePrev.velocity, poseVelocity, follow), Dot(up, poseVelocity));

  // Multiplying by the inverse on the right gives the turn in world axes, as the angular velocity
  // needs.
  const Vec3 poseSpin = GetAngularVelocityDesired(_state.rotation * Inverse(_statePrev.rotation));
  const float yaw = Lerp(Dot(up, _statePrev.angularVelocity), Dot(up, poseSpin), follow);
  _state.angularVelocity = replaceAlongUp(poseSpin, yaw);
}

Vec3 RigidbodyModel::GetAngularVelocityDesired(const Quat& change) const {
  float degrees;
  Vec3 axis;
  change.ToAngleAxis(degrees, axis);
  // Takes the shorter way round: 350 degrees becomes -10.
  if (degrees > 180) degrees -= 360;
  // Near zero the axis has no reliable direction, so the turn counts as none.
  if (std::fabs(degrees) <= 0.001f) return {};
  return axis * (degrees * radiansPerDegree * _invDt);
}

void RigidbodyModel::Apply(const RigidbodyState& input, const RigidbodyState& output) {
  _accel = (output.velocity - input.velocity) * _invDt;
  _body->Add(_accel, Body::Push::Acceleration);
  const Vec3 spin = (output.angularVelocity - input.angularVelocity) * _invDt;
  if (LengthSquared(spin) > 1e-9f) _body->AddTorque(spin, Body::Push::Acceleration);
}

}  // namespace zr
