/*
 * Builds Bullet shapes from collider components and enters them in the physics world. A solid
 * collider below an enabled body becomes a part of that body's compound, while a solid one without
 * a body gets a fixed collision object. A trigger gets its own object in either case and, below a
 * body, is also listed there. Changes of size or kind go through Rebuild, which takes the collider
 * out and enters it again.
 */
#include <algorithm>

#include "platform/physics/physics_native.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// Removes the first match and accepts that there is none, so OnDisabled can try lists that the
// collider may not be in.
template <class List, class Item>
void EraseOne(List& list, const Item& item) {
  if (auto found = std::find(list.begin(), list.end(), item); found != list.end()) list.erase(found);
}

Vec3 Absolute(const Vec3& v) { return {std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)}; }
float Largest(const Vec3& v) { return std::max({v.x, v.y, v.z}); }

// Bullet's shapes sit around their own origin, so the collider's centre is kept beside the shape,
// in `place`.
std::shared_ptr<PhysicsShape> MakeShape(std::unique_ptr<btCollisionShape> shape, const Vec3& center) {
  auto made = std::make_shared<PhysicsShape>();
  made->shape = std::move(shape);
  made->place.setOrigin(ToBullet(center));
  return made;
}

}  // namespace

btTransform Collider::Native::WorldTransform() const {
  // The body must be asked first: a solid part has no collision object, and the object of a
  // trigger below a body is not what decides its place.
  return body ? body->ObjectTransform() * inBody : object->getWorldTransform();
}

void Collider::Native::UpdateBounds() {
  place = WorldTransform();
  btVector3 low, high, reach(contactMargin, contactMargin, contactMargin);
  shape->shape->getAabb(place, low, high);
  min = FromBullet(low - reach);
  max = FromBullet(high + reach);
  // Stricter than the name: it is true only without an offset as well as without a turn.
  isUnturned = place == btTransform::getIdentity();
}

void Collider::Native::NotePose() {
  const SceneObject& object = collider->Object();
  // True only when the collider's object is an immediate child of the body's object; a collider on
  // the body's own object doesn't count.
  isDirectPart = body && object.Parent() == body->owner->Object();
  localPosition = object.LocalPosition();
  localRotation = object.LocalRotation();
  poseVersion = object.PoseVersion();
}

void Collider::OnEnabled() {
  SceneObject& owner = Object();
  std::shared_ptr<PhysicsShape> shape = BuildShape(owner.WorldScale());
  // Without a shape the collider stays out of the world. Rebuild then does nothing, so only
  // another OnEnabled tries again.
  if (!shape) return;
  _native = std::make_shared<Native>();
  _native->owner = &owner;
  _native->collider = this;
  _native->world = owner.InScene().Physics()._native.get();
  _native->shape = std::move(shape);
  _native->layer = owner.layer;
  _native->isTrigger = isTrigger;
  _native->seenByTriggers = _seenByTriggers;
  _native->scale = owner.WorldScale();
  // One count for all worlds. A rebuilt collider takes a new number and so comes after those that
  // were there before.
  static uint64_t created = 0;
  _native->order = ++created;
  _native->shape->shape->setUserPointer(_native.get());

  btTransform place(ToBullet(owner.Rotation()), ToBullet(owner.Position()));
  if (Ref<Body> body = AttachedBody()) {
    _native->body = body->_native.get();
    SceneObject& moved = body->Object();
    btTransform bodyPlace(ToBullet(moved.Rotation()), ToBullet(moved.Position()));
    // Includes the shape's own centre: without turns, a body at x = 5, a collider object at x = 7
    // and a centre of 1 give x = 3.
    _native->inBody = bodyPlace.inverseTimes(place) * _native->shape->place;
    // Only solid parts enter the compound and count for mass and inertia, so a trigger needs no
    // change of the body.
    if (!isTrigger) {
      _native->body->parts.push_back(_native.get());
      _native->body->MarkChanged();
    } else {
      _native->body->triggers.push_back(_native.get());
    }
  }
  _native->isMoving = _native->body != nullptr;
  _native->NotePose();
  _native->world->colliders.push_back(_native.get());
  _native->world->NoteChange(*_native);
  // The body's compound already stands for a solid part; with an object of its own it would be in
  // the world twice.
  if (_native->body && !isTrigger) return;

  _native->object = std::make_unique<btCollisionObject>();
  btCollisionObject& object = *_native->object;
  object.setCollisionShape(_native->shape->shape.get());
  object.setWorldTransform(place * _native->shape->place);
  object.setUserPointer(_native.get());
  int flags = btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
  // Contacts are still found, but the solver doesn't push anything away.
  if (isTrigger) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
  object.setCollisionFlags(flags);
  if (isTrigger && !_native->body) _native->world->newTriggers.push_back(_native.get());
  // Bullet passes over pairs in which neither object is active, so a trigger stays awake to meet
  // bodies that sleep.
  object.forceActivationState(isTrigger ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
  // After the transform is set, because a collider without a body reads its place from the object.
  _native->UpdateBounds();
  _native->world->world.addCollisionObject(&object);
}

void Collider::OnDisabled() {
  if (!_native) return;
  if (PhysicsWorld::Native* world = _native->world) {
    // The world and the body hold plain pointers to the native part, so each of them lets go
    // before it is released at the end.
    world->Forget(*_native);
    if (_native->object) world->world.removeCollisionObject(_native->object.get());
    EraseOne(world->colliders, _native.get());
    world->NoteChange(*_native);
    EraseOne(world->newTriggers, _native.get());
    if (Body::Native* body = _native->body) {
      EraseOne(body->parts, _native.get());
      EraseOne(body->triggers, _native.get());
      if (!_native->isTrigger) body->Rebuild();  // at once, because it points at the shape
    }
  }
  _native = nullptr;
}

void Collider::Rebuild() {
  if (!_native) return;
  // Named with the class, so that overrides in derived classes don't run for a mere rebuild.
  Collider::OnDisabled();
  Collider::OnEnabled();
}

void Collider::SetTrigger(bool trigger) {
  if (isTrigger == trigger) return;
  isTrigger = trigger;
  Rebuild();
}

// Needs no Rebuild, as neither the shape nor the collision object is built from the material.
void Collider::SetMaterial(std::shared_ptr<SurfaceMaterial> value) { material = std::move(value); }

void Collider::SetSeenByTriggers(bool seen) {
  if (_seenByTriggers == seen) return;
  _seenByTriggers = seen;
  Rebuild();
}

Ref<Body> Collider::AttachedBody() const {
  // Climbs from the collider's own object, and the nearest enabled body wins. Bodies without a
  // native part are skipped, which Body::OnDisabled relies on to hand its colliders on.
  for (SceneObject* object = &Object(); object; object = object->Parent().Get())
    if (Ref<Body> body = object->Get<Body>(); body && body->_native) return body;
  return {};
}

Bounds Collider::WorldBounds() const {
  // A disabled collider gives a box without size at its object.
  if (!_native) return {Object().Position(), {}};
  // Brings in poses that were set since the last query, before the shape is measured.
  Object().InScene().Physics().Prepare();
  btVector3 min, max;
  _native->shape->shape->getAabb(_native->WorldTransform(), min, max);
  return Bounds::Between(FromBullet(min), FromBullet(max));
}

void Collider::Describe(FieldTable& table) {
  table.Field("isTrigger", &Collider::isTrigger).Field("material", &Collider::material);
  table.Priority(-900);  // after the bodies, before those who ask for them
}

std::shared_ptr<PhysicsShape> BoxCollider::BuildShape(const Vec3& scale) const {
  // Half sizes stay positive under a mirrored scale and are at least a millimetre: (2, 0, 4) at
  // scale 1 gives 1, 0.001 and 2. The centre keeps the sign of the scale and is mirrored with it.
  Vec3 half = Absolute(Scale(size, scale)) / 2;
  auto box = std::make_unique<btBoxShape>(ToBullet(Max(half, Vec3::One() * 0.001f)));
  return MakeShape(std::move(box), Scale(center, scale));
}

void BoxCollider::SetBox(const Vec3& newCenter, const Vec3& newSize) {
  center = newCenter;
  size = newSize;
  Rebuild();
}

void BoxCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("center", &BoxCollider::center).Field("size", &BoxCollider::size);
}
template struct Registered<BoxCollider>;

std::shared_ptr<PhysicsShape> SphereCollider::BuildShape(const Vec3& scale) const {
  // A sphere can't be stretched, so the largest scale counts: radius 0.5 with scale (1, -3, 2)
  // becomes 1.5.
  return MakeShape(std::make_unique<btSphereShape>(radius * Largest(Absolute(scale))), Scale(center, scale));
}

void SphereCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("center", &SphereCollider::center).Field("radius", &SphereCollider::radius);
}
template struct Registered<SphereCollider>;

std::shared_ptr<PhysicsShape> CapsuleCollider::BuildShape(const Vec3& scale) const {
  Vec3 size = Absolute(scale), across = size;
  float along = axis == Axis::X ? size.x : axis == Axis::Y ? size.y : size.z;
  (axis == Axis::X ? across.x : axis == Axis::Y ? across.y : across.z) = 0;
  // The capsule's own axis was set to 0 in `across`, so only the two scales across it widen the
  // radius.
  float scaledRadius = radius * Largest(across);
  // Bullet wants the length between the centres of the caps: height 2 with radius 0.5 gives 1.
  // When the caps alone are higher than the capsule, 0 remains and it is a sphere.
  float straight = std::max(height * along - 2 * scaledRadius, 0.0f);
  std::unique_ptr<btCollisionShape> shape;
  switch (axis) {
    case Axis::X: shape = std::make_unique<btCapsuleShapeX>(scaledRadius, straight); break;
    case Axis::Y: shape = std::make_unique<btCapsuleShape>(scaledRadius, straight); break;
    case Axis::Z: shape = std::make_unique<btCapsuleShapeZ>(scaledRadius, straight); break;
  }
  return MakeShape(std::move(shape), Scale(center, scale));
}

void CapsuleCollider::Describe(FieldTable& table) {
  Collider::Describe(table);
  table.Field("center", &CapsuleCollider::center).Field("radius", &CapsuleCollider::radius);
  table.Field("height", &CapsuleCollider::height).Field("axis", &CapsuleCollider::axis);
}
template struct Registered<CapsuleCollider>;

}  // namespace zr
