/*
 * Keeps a Bullet rigid body in line with its component and the colliders below it. Setters that
 * touch mass, centre or inertia store the value and mark the native body as changed; Rebuild then
 * makes the compound shape and mass properties anew, at the latest when a getter or a push needs
 * them. Bullet's pose is that of the centre of mass, so `center` converts between it and the
 * object's pose. While the component is disabled there is no native body, and getters fall back on
 * stored values, the scene object or defaults.
 */
#include <algorithm>
#include <utility>

#include "platform/physics/physics_native.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// Where the solid colliders have their centre of mass: each weighs as much as the box around it is large.
btVector3 CenterOf(const std::vector<Collider::Native*>& parts, std::vector<float>& shares) {
  // `shares` gets one entry per part, in the same order, which InertiaOf uses to divide the mass.
  // Boxes of 1 and 3 cubic metres at x = 0 and x = 4 give the shares 0.25 and 0.75 and a centre at
  // x = 3.
  btVector3 sum(0, 0, 0);
  float whole = 0;
  for (const Collider::Native* part : parts) {
    btVector3 min, max;
    // Measured in the shape's own frame, so that turning a part doesn't change its weight.
    part->shape->shape->getAabb(btTransform::getIdentity(), min, max);
    btVector3 size = max - min;
    shares.push_back(size.x() * size.y() * size.z());
    sum += part->inBody.getOrigin() * shares.back();
    whole += shares.back();
  }
  for (float& share : shares) share /= whole;
  // Without parts the centre is the object's origin, and the division by zero is avoided.
  return parts.empty() ? sum : sum / whole;
}

// About the centre of mass, along the axes of the object.
Vec3 InertiaOf(const std::vector<Collider::Native*>& parts, const std::vector<float>& shares, float mass,
               const btVector3& center) {
  Vec3 sum;
  for (size_t i = 0; i < parts.size(); ++i) {
    float partMass = mass * shares[i];
    btVector3 own;
    parts[i]->shape->shape->calculateLocalInertia(partMass, own);
    const btMatrix3x3& turn = parts[i]->inBody.getBasis();
    // Turns the part's own moments from its axes to those of the object. Only the diagonal of the
    // result is used.
    btMatrix3x3 turned = turn.scaled(own) * turn.transpose();
    btVector3 arm = parts[i]->inBody.getOrigin() - center;
    // The parallel axis rule: 2 kilograms at 3 metres along x add 18 to the moments about y and z
    // and nothing to that about x.
    btVector3 squares = arm * arm * partMass;
    sum += {turned[0][0] + squares.y() + squares.z(), turned[1][1] + squares.x() + squares.z(),
            turned[2][2] + squares.x() + squares.y()};
  }
  return parts.empty() ? Vec3::One() : sum;
}

}  // namespace

// Only raises flags, so a run of setters can share one Rebuild.
void Body::Native::MarkChanged() { partsChanged = world->bodiesChanged = true; }

void Body::Native::Rebuild() {
  partsChanged = false;
  // The object's pose is taken before the centre changes and combined with the new centre below,
  // so the object stays put while its centre of mass moves.
  btTransform object = ObjectTransform();
  std::vector<float> shares;
  btVector3 center = CenterOf(parts, shares);
  // A centre that was set wins over the computed one, and the inertia below is then computed about
  // it.
  if (owner->_centerOfMass) center = ToBullet(*owner->_centerOfMass);
  this->center.setOrigin(center);

  while (compound.getNumChildShapes() > 0) compound.removeChildShapeByIndex(compound.getNumChildShapes() - 1);
  // Bullet takes the origin of the compound for the centre of mass, so each part is placed
  // relative to that.
  for (const Collider::Native* part : parts)
    compound.addChildShape(this->center.inverseTimes(part->inBody), part->shape->shape.get());
  compound.recalculateLocalAabb();

  // Bullet treats mass 0 as immovable. The lower limit keeps a dynamic body whose mass is 0 from
  // turning into a fixed one.
  float mass = owner->isKinematic ? 0 : std::max(owner->mass, 1e-6f);
  Vec3 inertia = owner->_inertia ? *owner->_inertia : InertiaOf(parts, shares, mass, center);
  rigid->setMassProps(mass, owner->isKinematic ? btVector3(0, 0, 0) : ToBullet(inertia));
  int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
  if (owner->isKinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
  rigid->setCollisionFlags(flags);
  rigid->setLinearFactor(ToBullet(owner->_freeMove));
  rigid->setAngularFactor(ToBullet(owner->freezeRotation ? Vec3() : owner->_freeTurn));
  // Forced, because Bullet's plain setter can't leave DISABLE_DEACTIVATION, and a body may become
  // dynamic or be allowed to sleep again.
  rigid->forceActivationState(owner->isKinematic || !owner->canSleep ? DISABLE_DEACTIVATION : ACTIVE_TAG);
  rigid->setWorldTransform(object * this->center);
  rigid->setInterpolationWorldTransform(rigid->getWorldTransform());
  rigid->updateInertiaTensor();

  // The body keeps its number in the broad phase. The numbers decide which body of a pair is solved as the first, and
  // that shows in the last bits of a contact.
  const btBroadphaseProxy* proxy = rigid->getBroadphaseHandle();
  if (!proxy) return;
  // Bullet raises the counter before it numbers a new proxy. For a body with number 7 it is set to
  // 6, the refresh hands out 7 again, and the old count is then restored.
  const int lastNumber = std::exchange(world->broadphase.m_gid, proxy->m_uniqueId - 1);
  world->world.refreshBroadphaseProxy(rigid.get());
  world->broadphase.m_gid = lastNumber;
}

// Moves the rigid body only; SetPose writes the scene object.
void Body::Native::Place(const Vec3& position, const Quat& rotation) {
  rigid->setWorldTransform(btTransform(ToBullet(rotation), ToBullet(position)) * center);
  // Both poses are set alike, so that the jump leaves no difference that could pass for movement.
  rigid->setInterpolationWorldTransform(rigid->getWorldTransform());
  rigid->updateInertiaTensor();
  rigid->activate();
  // The pose to show from starts here too and a waiting MoveTo is dropped, so the object doesn't
  // glide out of its old place.
  this->rotation = shownRotationFrom = rotation;
  shownFrom = position;
  hasTarget = isShownBetweenSteps = false;
  // Lets the broad phase find the body at its new place without waiting for a step.
  world->world.updateSingleAabb(rigid.get());
}

void Body::Native::Show(const Vec3& position, const Quat& rotation) {
  owner->Object().SetPose(position, rotation);
  // Read after the write, so that the body can tell this pose from one that others set on the
  // object.
  poseVersion = owner->Object().PoseVersion();
}

void Body::OnEnabled() {
  _native = std::make_shared<Native>();
  _native->owner = this;
  _native->world = Object().InScene().Physics()._native.get();
  _native->poseVersion = Object().PoseVersion();
  _native->rotation = _native->shownRotationFrom = Object().Rotation();
  _native->shownFrom = Object().Position();
  // Mass and inertia of 1 only serve until the first Rebuild, which MarkChanged requests below.
  // There is no motion state, since poses are passed on by Place and Show.
  btRigidBody::btRigidBodyConstructionInfo info(1, nullptr, &_native->compound, btVector3(1, 1, 1));
  info.m_startWorldTransform = btTransform(ToBullet(Object().Rotation()), ToBullet(Object().Position()));
  // Speeds below 0.1 metres or radians per second count as rest.
  info.m_linearSleepingThreshold = info.m_angularSleepingThreshold = 0.1f;
  _native->rigid = std::make_unique<btRigidBody>(info);
  _native->rigid->setFlags(BT_DISABLE_WORLD_GRAVITY);  // and no gyroscopic term, which is on by default
  _native->rigid->setUserPointer(_native.get());
  _native->rigid->setUserIndex(1);  // tells bodies from colliders
  _native->world->world.addRigidBody(_native->rigid.get());
  _native->world->bodies.push_back(_native.get());
  _native->MarkChanged();
  // Those that were enabled before.
  for (Ref<Collider> collider : Object().GetAllInChildren<Collider>()) collider->Rebuild();
}

// Carries everything below `root` into the world of its present scene, so it has to run after the
// object has changed scenes. Velocities live in the rigid body, which is made anew, and are
// therefore saved and set again.
void ChangePhysicsWorld(SceneObject& root) {
  for (Ref<Body> body : root.GetAllInChildren<Body>()) {
    if (!body->IsActiveAndEnabled()) continue;
    Vec3 velocity = body->Velocity(), angularVelocity = body->AngularVelocity();
    body->OnDisabled();
    body->OnEnabled();
    body->SetVelocity(velocity);
    body->SetAngularVelocity(angularVelocity);
  }
  // Colliders below a body were rebuilt by its OnEnabled; this leaves the fixed ones.
  for (Ref<Collider> collider : root.GetAllInChildren<Collider>())
    if (!collider->AttachedBody()) collider->Rebuild();
}

void Body::OnDisabled() {
  if (!_native) return;
  // `_native` is emptied first, so that AttachedBody passes over this body when the colliders look
  // for another. `old` keeps the native part alive meanwhile, because each solid collider that
  // leaves still calls Rebuild on it.
  std::shared_ptr<Native> old = std::move(_native);
  _native = nullptr;
  // The lists below are copied before the walk, because each collider erases itself from the
  // original.
  if (!old->world) return;
  // The colliders below belong to another body now, or are fixed.
  for (std::vector<Collider::Native*>* list : {&old->parts, &old->triggers})
    for (Collider::Native* part : std::vector(*list)) part->collider->Rebuild();
  // Only after the colliders have left, since their leaving still refreshes this body in the
  // world.
  old->world->world.removeRigidBody(old->rigid.get());
  std::erase(old->world->bodies, old.get());
}

Vec3 Body::Velocity() const { return _native ? FromBullet(_native->rigid->getLinearVelocity()) : Vec3(); }
Vec3 Body::AngularVelocity() const {
  return _native ? FromBullet(_native->rigid->getAngularVelocity()) : Vec3();
}

// Ignored, not kept for later, while the body is disabled or kinematic. A sleeping body is woken,
// as Bullet wouldn't move it.
void Body::SetVelocity(const Vec3& velocity) {
  if (!_native || isKinematic) return;
  _native->rigid->setLinearVelocity(ToBullet(velocity));
  _native->rigid->activate();
}

void Body::SetAngularVelocity(const Vec3& velocity) {
  if (!_native || isKinematic) return;
  _native->rigid->setAngularVelocity(ToBullet(velocity));
  _native->rigid->activate();
}

Vec3 Body::Position() const {
  return _native ? FromBullet(_native->ObjectTransform().getOrigin()) : Object().Position();
}

Quat Body::Rotation() const { return _native ? _native->rotation : Object().Rotation(); }

void Body::SetPose(const Vec3& position, const Quat& rotation) {
  Object().SetPose(position, rotation);
  if (!_native) return;
  _native->Place(position, rotation);
  _native->poseVersion = Object().PoseVersion();
}

void Body::MoveTo(const Vec3& position, const Quat& rotation) {
  // Only an enabled kinematic body can sweep; the others are teleported at once.
  if (!_native || !isKinematic) return SetPose(position, rotation);
  _native->target = btTransform(ToBullet(rotation), ToBullet(position));
  _native->hasTarget = true;
}

Vec3 Body::CenterOfMass() const {
  if (_centerOfMass || !_native) return _centerOfMass.value_or(Vec3());
  // A getter may have to rebuild first, or it would answer for the colliders as they were before
  // the last change.
  if (_native->partsChanged) _native->Rebuild();
  return FromBullet(_native->center.getOrigin());
}

Vec3 Body::Inertia() const {
  if (_inertia || !_native) return _inertia.value_or(Vec3::One());
  if (_native->partsChanged) _native->Rebuild();
  // Bullet keeps only the inverse: a moment of 4 is stored as 0.25 and turned back here. A stored
  // 0 stays 0, as for a kinematic body.
  btVector3 inverse = _native->rigid->getInvInertiaDiagLocal();
  auto invert = [](float value) { return value == 0 ? 0 : 1 / value; };
  return {invert(inverse.x()), invert(inverse.y()), invert(inverse.z())};
}

// Holds until ResetCenterOfMass, whatever colliders come or go.
void Body::SetCenterOfMass(const Vec3& local) {
  _centerOfMass = local;
  if (_native) _native->MarkChanged();
}
void Body::SetInertia(const Vec3& moments) {
  _inertia = moments;
  if (_native) _native->MarkChanged();
}
void Body::ResetCenterOfMass() {
  _centerOfMass.reset();
  if (_native) _native->MarkChanged();
}
void Body::ResetInertia() {
  _inertia.reset();
  if (_native) _native->MarkChanged();
}
void Body::SetMass(float kilograms) {
  mass = kilograms;
  if (_native) _native->MarkChanged();
}
// The plain fields are copied first and reach the rigid body through the change that the setters
// mark. The other's centre and inertia become set values here even if it had computed them, so
// later changes of this body's colliders don't alter them. Whether it is kinematic or has gravity
// stays its own.
void Body::CopyDynamicsFrom(const Body& other) {
  linearDamping = other.linearDamping;
  angularDamping = other.angularDamping;
  maxAngularSpeed = other.maxAngularSpeed;
  interpolate = other.interpolate;
  canSleep = other.canSleep;
  SetMass(other.mass);
  SetCenterOfMass(other.CenterOfMass());
  SetInertia(other.Inertia());
}

void Body::SetKinematic(bool kinematic) {
  if (isKinematic == kinematic) return;
  isKinematic = kinematic;
  if (_native) _native->MarkChanged();
}

void Body::SetFreeAxes(const Vec3& move, const Vec3& turn) {
  _freeMove = move;
  _freeTurn = turn;
  // Held axes lose their speed at once: (3, 2, 0) with `move` (1, 0, 1) becomes (3, 0, 0). The
  // factors that hold them reach Bullet in the next Rebuild.
  SetVelocity(Scale(Velocity(), move));
  SetAngularVelocity(Scale(AngularVelocity(), turn));
  if (_native) _native->MarkChanged();
}

void Body::Add(const Vec3& push, Push kind) {
  if (!_native || isKinematic) return;
  if (_native->partsChanged) _native->Rebuild();  // an impulse meets the mass at once
  btRigidBody& rigid = *_native->rigid;
  rigid.activate();
  // A force gathers until the step, while an impulse acts immediately: 10 newton seconds on 2
  // kilograms add 5 metres per second. Accelerations gather in the native body, apart from
  // Bullet's forces, because they don't depend on the mass.
  switch (kind) {
    case Push::Force: rigid.applyCentralForce(ToBullet(push)); break;
    case Push::Acceleration: _native->acceleration += ToBullet(push); break;
    case Push::Impulse: rigid.applyCentralImpulse(ToBullet(push)); break;
    case Push::VelocityChange: rigid.setLinearVelocity(rigid.getLinearVelocity() + ToBullet(push)); break;
  }
}

void Body::AddTorque(const Vec3& push, Push kind) {
  if (!_native || isKinematic) return;
  if (_native->partsChanged) _native->Rebuild();  // an impulse meets the mass at once
  btRigidBody& rigid = *_native->rigid;
  btVector3 value = ToBullet(push);
  rigid.activate();
  // As in Add, but with the inertia in place of the mass and about the axes of the world.
  switch (kind) {
    case Push::Force: rigid.applyTorque(value); break;
    case Push::Acceleration: _native->angularAcceleration += value; break;
    case Push::Impulse: rigid.applyTorqueImpulse(value); break;
    case Push::VelocityChange: rigid.setAngularVelocity(rigid.getAngularVelocity() + value); break;
  }
}

void Body::AddExplosion(float strength, const Vec3& center, float radius, Push kind) {
  // The offset to the centre of mass is local, so it is turned into the world before it is added.
  // As the push acts on that centre, it causes no spin.
  const Vec3 away = Position() + Rotation() * CenterOfMass() - center;
  // Exactly at the centre there is no direction away from it, so the push goes up.
  const Vec3 direction = Normalized(away) == Vec3() ? Vec3::Up() : Normalized(away);
  // The fall is linear: strength 100 with radius 10 leaves 60 at a distance of 4 metres.
  Add(direction * (strength * (1 - InverseLerp(0, radius, Length(away)))), kind);
}

void Body::Describe(FieldTable& table) {
  table.Field("mass", &Body::mass)
      .Field("useGravity", &Body::useGravity)
      .Field("isKinematic", &Body::isKinematic);
  table.Field("linearDamping", &Body::linearDamping).Field("angularDamping", &Body::angularDamping);
  table.Field("freezeRotation", &Body::freezeRotation).Field("canSleep", &Body::canSleep);
  table.Field("maxAngularSpeed", &Body::maxAngularSpeed).Field("interpolate", &Body::interpolate);
  table.Priority(-1000);  // before the colliders
}
template struct Registered<Body>;

}  // namespace zr
