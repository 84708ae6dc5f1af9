/*
 * Integrates two damped springs in small sub-steps and estimates a contact from ray casts. Both
 * models take Init first and then a Process per time step, after which Output reads the result
 * without changing it. The first chases a position set from outside, while the second reads its
 * parent's position and right axis anew on each Process. The contact search keeps no state between
 * calls.
 */
#include "foundation/maths/physical_models.h"

#include "platform/scene/world.h"

namespace zr {

void SpringDamperModel::Init(const Vec3& position, int iterCount) {
  _desiredPosition = _currentPosition = position;
  _currentVelocity = {};
  _iterCount = iterCount;
}

// The velocity is updated before the position, and the position moves with the new velocity, which
// keeps the spring steadier than the reverse order. From rest, 1 away from the target with a step
// of 0.01, the speed becomes 0.15 and the position 0.0015.
void SpringDamperModel::Process(float dt) {
  const float step = dt / static_cast<float>(_iterCount);
  for (int i = 0; i < _iterCount; i++) {
    Vec3 acceleration = (_desiredPosition - _currentPosition) * _stiffness - _currentVelocity * _damping;
    _currentVelocity += acceleration * step;
    _currentPosition += _currentVelocity * step;
  }
}

void SpringDamperModel::Describe(FieldTable& table) {
  table.Field("damping", &SpringDamperModel::_damping).Field("stiffness", &SpringDamperModel::_stiffness);
}

void LateralInertiaModel::Init(Ref<SceneObject> parent, int iterCount) {
  _parent = parent;
  _worldPosition = _worldAttachPosition = parent->Position();
  _iterCount = iterCount;
}

void LateralInertiaModel::Process(float dt, float disturbance) {
  // A dt of 0 would make the rate infinite and divide by zero at the end.
  if (dt <= 0) return;  // while time stands still
  const float step = dt / static_cast<float>(_iterCount), rate = 1 / step;
  const Vec3 side = _parent->Right();
  _worldAttachPosition = _parent->Position();
  Vec3 position = _worldPosition, velocity = _worldVelocity;
  for (int i = 0; i < _iterCount; i++) {
    const Vec3 offset = position - _worldAttachPosition;
    const float sideOffset = Dot(offset, side), sideSpeed = Dot(velocity, side);
    // Takes back the offset across the side axis within this one sub-step.
    Vec3 acceleration = (-ProjectOnPlane(offset, side) * rate - ProjectOnPlane(velocity, side)) * rate;
    // Past the limit, this cancels the sideways speed and takes back the excess in one sub-step.
    // With a limit of 10 and an offset of 12 the excess is 2; copysign keeps it right on both
    // sides.
    if (_maxDistance > 0 && std::fabs(sideOffset) > _maxDistance)
      acceleration +=
          side * ((-sideSpeed - rate * (sideOffset - std::copysign(_maxDistance, sideOffset))) * rate);
    acceleration -= side * (sideOffset * _springForce + sideSpeed * _dampingForce);
    acceleration += side * (disturbance * _externalDisturbanceGain);
    velocity += acceleration * step;
    position += velocity * step;
  }
  // The stored velocity is the mean over the whole call, not that of the last sub-step.
  _worldVelocity = (position - _worldPosition) / dt;
  _worldPosition = position;
}

float LateralInertiaModel::Output() const {
  float output = Dot(_worldPosition - _worldAttachPosition, _parent->Right()) * _outputGain;
  return _outputClamp > 0 ? Clamp(output, -_outputClamp, _outputClamp) : output;
}

void LateralInertiaModel::Describe(FieldTable& table) {
  using Model = LateralInertiaModel;
  table.Field("springForce", &Model::_springForce).Field("dampingForce", &Model::_dampingForce);
  table.Field("maxDistance", &Model::_maxDistance).Field("outputGain", &Model::_outputGain);
  table.Field("externalDisturbanceGain", &Model::_externalDisturbanceGain)
      .Field("outputClamp", &Model::_outputClamp);
}

std::optional<ContactPointUtil::Contact> ContactPointUtil::FindContactPointOnConstrain(Body& body,
                                                                                       const Bounds& bounds) {
  constexpr bool seesTriggers = true;  // the nose of a fork is one
  const float x = bounds.extents.x, z = bounds.extents.z;
  const Vec3 probes[] = {{z, 0, 0},  {-z, 0, 0}, {0, 0, x},   {0, 0, -x},
                         {-z, 0, x}, {z, 0, x},  {-z, 0, -x}, {z, 0, -x}};
  const PhysicsWorld& world = body.Object().InScene().Physics();
  Contact sum;
  float count = 0;
  for (const Vec3& probe : probes) {
    RayHit hit;
    // The direction has length 1, so the length of the probe is passed separately as the reach of
    // the ray.
    Ray ray{bounds.center, Normalized(body.Rotation() * probe)};
    if (!world.RayCast(ray, Length(probe), Layers::allButIgnored, hit, seesTriggers)) continue;
    sum.point += hit.point;
    sum.normal += hit.normal;
    count++;
  }
  if (count == 0) return std::nullopt;
  // The averaged normal is not scaled back to length 1: hits with normals (-1, 0, 0) and (0, 0,
  // -1) give a length of about 0.71.
  return Contact{bounds.ClosestPoint(sum.point / count), sum.normal / count};
}

}  // namespace zr
