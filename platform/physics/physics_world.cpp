/*
 * Runs one Bullet world per instance: poses changed by scripts go in, the solver steps, solved
 * poses go back to the objects, and components hear what started, kept or stopped touching.
 * Advance does this through Prepare, Solve and Report, in that order. While Solve steps, Bullet
 * calls back into OnNear, which settles simple pairs itself and notes them in `enclosed`; Report
 * joins those with the library's manifolds and compares the result with `pairs` from the step
 * before. Between steps, bodies may be shown at blended poses, which have to be taken back before
 * the next step.
 */
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include <algorithm>
#include <utility>

#include "platform/core/time.h"
#include "platform/physics/physics_native.h"
#include "platform/scene/frame.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// A surface of the default material when there is none.
std::pair<float, float> FrictionAndBounce(const Collider::Native* collider) {
  static const SurfaceMaterial standard;
  const SurfaceMaterial* own = collider ? collider->collider->material.get() : nullptr;
  const SurfaceMaterial& material = own ? *own : standard;
  return {material.dynamicFriction, material.bounciness};  // the library knows one friction
}

// In a compound the wrapper holds the child's shape, whose user pointer names the collider. A
// triangle of a mesh carries no such pointer, so the object itself is asked.
Collider::Native* ColliderOf(const btCollisionObjectWrapper* side) {
  if (void* native = side->getCollisionShape()->getUserPointer())
    return static_cast<Collider::Native*>(native);
  return zr::ColliderOf(*side->getCollisionObject(), 0);  // the shape is one triangle
}

// Mixes the materials, and straightens normals at the seams of a mesh, where bodies would trip.
bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA,
                    const btCollisionObjectWrapper* b, int partB, int indexB) {
  // Each call adjusts the point only if its first wrapper is a triangle, and the mesh may be on
  // either side, so both orders are needed.
  btAdjustInternalEdgeContacts(point, a, b, partA, indexA);
  btAdjustInternalEdgeContacts(point, b, a, partB, indexB);
  auto [frictionA, bounceA] = FrictionAndBounce(ColliderOf(a));
  auto [frictionB, bounceB] = FrictionAndBounce(ColliderOf(b));
  // Replaces the library's own mix with the mean: frictions of 0.6 and 0.2 give 0.4.
  point.m_combinedFriction = (frictionA + frictionB) / 2;
  point.m_combinedRestitution = (bounceA + bounceB) / 2;
  return true;
}

// Bullet asks this for each pair of child shapes in compounds. The broadphase filter lets two
// objects through as soon as one pair of their parts may touch, so the other pairs must be turned
// away here.
bool FilterParts(const btCollisionShape* a, const btCollisionShape* b) {
  auto* colliderA = static_cast<Collider::Native*>(a->getUserPointer());
  auto* colliderB = static_cast<Collider::Native*>(b->getUserPointer());
  return !colliderA || !colliderB || CanTouch(*colliderA, *colliderB);
}

// User index 1 marks the object of a body, whose pointer leads to its parts; otherwise the pointer
// is the one collider. In that case the span points at `own`, which must therefore outlive it.
std::span<Collider::Native* const> PartsOf(const btCollisionObject& object, Collider::Native*& own) {
  if (object.getUserIndex() == 1) return static_cast<Body::Native*>(object.getUserPointer())->parts;
  own = static_cast<Collider::Native*>(object.getUserPointer());
  return {&own, 1};
}

// Whether one of the mesh's triangles cuts the box around the other collider, and its plane the other's shape. Most of
// what the library would try lies beside a bend's wall, inside the box around it.
bool CanMeet(const CollisionMesh& mesh, const Collider::Native& other) {
  // The mesh's points are compared directly with the other's bounds and place, without any
  // transform of the mesh. That is why callers must check isUnturned first.
  const Vec3 center = (other.min + other.max) / 2, half = (other.max - other.min) / 2;
  const btCollisionShape& shape = *other.shape->shape;
  return mesh.tree.Find(other.min, other.max, 1, [&](uint32_t triangle) {
    const uint32_t* corners = &mesh.indices[triangle * 3];
    const Vec3& start = mesh.points[corners[0]];
    // The normal is left unscaled, so height and the box's reach below both carry its length and
    // compare without a square root. With normal (0, 2, 0), a centre 0.8 above the plane and
    // half.y of 0.5, the height is 1.6 against a reach of 1.0, and the triangle is rejected.
    Vec3 normal = Cross(mesh.points[corners[1]] - start, mesh.points[corners[2]] - start);
    float height = Dot(normal, center - start);
    if (std::fabs(height) >
        std::fabs(normal.x) * half.x + std::fabs(normal.y) * half.y + std::fabs(normal.z) * half.z)
      return false;
    // Only convex shapes have a support point, so for others the box test has to do.
    if (!shape.isConvex()) return true;
    btVector3 down = ToBullet(height > 0 ? -normal : normal);
    // Multiplying the vector by the basis from the left turns the direction into the shape's own
    // space; place then brings the support point back out. The result is the shape's furthest
    // point towards the plane.
    btVector3 lowest = other.place(static_cast<const btConvexShape&>(shape).localGetSupportVertexNonVirtual(
        down * other.place.getBasis()));
    // A point short of the plane by up to the margin still counts. The margin is multiplied by the
    // normal's length because the dot product contains it: a gap of 0.01 with a normal of length 2
    // gives -0.02, which passes if contactMargin is at least 0.01.
    return down.dot(lowest - ToBullet(start)) >= -Collider::Native::contactMargin * Length(normal);
  });
}

// True means only that the two may meet. The comparisons are strict, so boxes that just touch go
// on to the finer test, which exists only for unturned meshes.
bool CanMeet(const Collider::Native& a, const Collider::Native& b) {
  if (a.min.x > b.max.x || a.max.x < b.min.x || a.min.z > b.max.z || a.max.z < b.min.z || a.min.y > b.max.y ||
      a.max.y < b.min.y)
    return false;
  if (a.shape->mesh && a.isUnturned) return CanMeet(*a.shape->mesh, b);
  if (b.shape->mesh && b.isUnturned) return CanMeet(*b.shape->mesh, a);
  return true;
}

// Tests only the other's origin, in the trigger's own space, so a body that sticks out of the zone
// still counts while one whose origin lies on the border is left to the library. Meshes are
// excluded because their origin need not be near any triangle.
bool IsInsideBoxTrigger(const Collider::Native& trigger, const Collider::Native& other) {
  const btCollisionShape& shape = *trigger.shape->shape;
  if (!trigger.isTrigger || shape.getShapeType() != BOX_SHAPE_PROXYTYPE || other.shape->mesh) return false;
  const btVector3 offset = trigger.place.invXform(other.place.getOrigin()).absolute();
  const btVector3& half = static_cast<const btBoxShape&>(shape).getHalfExtentsWithoutMargin();
  return offset.x() < half.x() && offset.y() < half.y() && offset.z() < half.z();
}

// Spares the library the two common cases. Boxes around bodies and meshes overlap nearly always, although the shapes
// don't. And a body deep inside a large zone touches it, which the library would find by its slowest method.
void OnNear(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
  Collider::Native *ownA = nullptr, *ownB = nullptr;
  for (Collider::Native* a : PartsOf(*static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject), ownA))
    for (Collider::Native* b :
         PartsOf(*static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject), ownB)) {
      if (!CanTouch(*a, *b) || !CanMeet(*a, *b)) continue;
      // The first pair of parts that needs the library hands over both whole objects. Pairs
      // already put into `enclosed` may then turn up in a manifold as well, which does no harm
      // because Report groups equal pairs.
      if (!IsInsideBoxTrigger(*a, *b) && !IsInsideBoxTrigger(*b, *a))
        return btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
      a->world->enclosed.push_back(a->order < b->order ? PhysicsWorld::Native::Pair{a, b}
                                                       : PhysicsWorld::Native::Pair{b, a});
    }
  // No pair of parts needs the library now. An algorithm left from an earlier step would keep its
  // old manifold, and Collect would go on reporting it. The memory belongs to the dispatcher,
  // hence the explicit destructor call before it is given back.
  if (!pair.m_algorithm) return;
  pair.m_algorithm->~btCollisionAlgorithm();  // and its contacts
  dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
  pair.m_algorithm = nullptr;
}

// The objects whose components hear of a collider's triggers and contacts.
template <class Action>
void ForListeners(Collider& collider, Ref<Body> body, bool isTrigger, Component::Hook hook, Action action) {
  // Contacts go only to the body's object, or to the collider's own if there is no body. Triggers
  // go to both, but just once when they are the same object.
  SceneObject* own = &collider.Object();
  SceneObject* moved = body ? &body->Object() : own;
  for (SceneObject* object : {moved, isTrigger && own != moved ? own : nullptr}) {
    if (!object) continue;
    // A hook may add or remove components.
    for (size_t i = 0; i < object->Components().size(); ++i) {
      Component* component = object->Components()[i];
      if (component->Type().hooks & hook && component->IsActiveAndEnabled()) action(*component);
    }
  }
}

Ref<Body> BodyOf(const Collider::Native& collider) { return collider.body ? collider.body->owner : nullptr; }

// Uses the same walk as the delivery in Report, so no event or contact is built that nobody would
// receive at this moment.
bool HasListener(Collider::Native& collider, bool isTrigger, Component::Hook hook) {
  bool found = false;
  ForListeners(*collider.collider, BodyOf(collider), isTrigger, hook, [&](Component&) { found = true; });
  return found;
}

}  // namespace

// For a body, `child` is an index into its compound, and one out of range gives null, which
// callers must expect. For a lone collider the index is ignored, as it may number a triangle.
Collider::Native* ColliderOf(const btCollisionObject& object, int child) {
  if (object.getUserIndex() != 1) return static_cast<Collider::Native*>(object.getUserPointer());
  const auto& compound = static_cast<const btCompoundShape&>(*object.getCollisionShape());
  if (child < 0 || child >= compound.getNumChildShapes()) return nullptr;
  return static_cast<Collider::Native*>(compound.getChildShape(child)->getUserPointer());
}

// Parts of the same body don't touch each other, but two colliders without a body pass that check.
// Two triggers notice each other only if at least one has seenByTriggers set.
bool CanTouch(const Collider::Native& a, const Collider::Native& b) {
  return Layers::Collide(a.layer, b.layer) && (!a.body || a.body != b.body) &&
         (!a.isTrigger || !b.isTrigger || a.seenByTriggers || b.seenByTriggers);
}

// Pairs in which neither side has a body are dropped here, so fixed colliders and bodiless
// triggers cost nothing against each other. One suitable pair of parts is enough to keep the
// objects paired.
bool PhysicsWorld::Native::PairFilter::needBroadphaseCollision(btBroadphaseProxy* a,
                                                               btBroadphaseProxy* b) const {
  Collider::Native *ownA = nullptr, *ownB = nullptr;
  for (Collider::Native* partA : PartsOf(*static_cast<btCollisionObject*>(a->m_clientObject), ownA))
    for (Collider::Native* partB : PartsOf(*static_cast<btCollisionObject*>(b->m_clientObject), ownB))
      if ((partA->body || partB->body) && CanTouch(*partA, *partB)) return true;
  return false;
}

// The library's own sizes take 4 MB for each world. What doesn't fit into a pool comes from the heap.
btDefaultCollisionConstructionInfo PhysicsWorld::Native::SmallPools() {
  constexpr int touchingPairs = 128;
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = touchingPairs;
  return info;
}

PhysicsWorld::Native::Native() {
  // Both callbacks are globals of the library and thus shared by all worlds; each world sets the
  // same functions.
  gContactAddedCallback = OnContactAdded;
  gCompoundChildShapePairCallback = FilterParts;
  broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
  // From here on Bullet refreshes only the boxes of active objects. Whoever moves another object
  // must call updateSingleAabb, as SyncPoses does.
  world.setForceUpdateAllAabbs(false);
  // The order in which contacts are solved shows in the last bits, and must not depend on earlier contacts.
  world.getDispatchInfo().m_deterministicOverlappingPairs = true;
  dispatcher.setNearCallback(OnNear);
}

PhysicsWorld::Native::~Native() {
  // Whoever is still there is told that it has no world any more.
  for (Collider::Native* collider : colliders) {
    // A collider may have no collision object of its own, but its link to the world must be cut
    // all the same.
    if (collider->object) world.removeCollisionObject(collider->object.get());
    collider->world = nullptr;
  }
  for (Body::Native* body : bodies) {
    world.removeRigidBody(body->rigid.get());
    body->world = nullptr;
  }
}

// Pairs hold bare pointers, so a collider has to be taken out before it goes, or the next Report
// would compare against a dangling one. No exit event is raised for the pairs dropped here.
void PhysicsWorld::Native::Forget(Collider::Native& collider) {
  std::erase_if(pairs, [&](const Pair& pair) { return pair.a == &collider || pair.b == &collider; });
}

void PhysicsWorld::Native::Solve(float seconds, const Vec3& gravity) {
  for (Body::Native* body : bodies) {
    btRigidBody& rigid = *body->rigid;
    if (!rigid.isActive()) {  // asleep: it has neither moved nor been pushed
      // MakeContact reads this for sleeping bodies too, since another body may hit them during the
      // step.
      body->velocityBefore = rigid.getLinearVelocity();
      continue;
    }
    const Body& owner = *body->owner;
    // ShowPosesBetweenSteps blends from this pose to the one that the coming step finds.
    body->shownFrom = owner.Position();
    body->shownRotationFrom = body->rotation;
    if (owner.isKinematic) {
      // The library works out the speed from the way between the two poses.
      rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
      // The target is a pose of the object, while the solver's transform sits at the body's
      // centre, hence the second factor. Without a target both poses are equal and the speed comes
      // out as zero.
      if (body->hasTarget) rigid.setWorldTransform(body->target * body->center);
    } else {
      rigid.setGravity(owner.useGravity ? ToBullet(gravity) : btVector3(0, 0, 0));
      // The factor stops at zero so that strong damping can't reverse the motion. In a step of
      // 0.02, a damping of 0.5 keeps 0.99 of the speed, while 60 would give -0.2 and stops the
      // body instead.
      auto slow = [&](const btVector3& speed, float damping) {
        return speed * std::max(1 - damping * seconds, 0.0f);
      };
      rigid.setLinearVelocity(slow(rigid.getLinearVelocity(), owner.linearDamping) +
                              body->acceleration * seconds);
      rigid.setAngularVelocity(slow(rigid.getAngularVelocity(), owner.angularDamping) +
                               body->angularAcceleration * seconds);
      // A limit of zero or less means no limit.
      if (owner.maxAngularSpeed > 0)
        rigid.setAngularVelocity(
            ToBullet(ClampLength(FromBullet(rigid.getAngularVelocity()), owner.maxAngularSpeed)));
    }
    // The accelerations have gone into the speeds above; clearing them makes each push last for
    // one step.
    body->acceleration = body->angularAcceleration = btVector3(0, 0, 0);
    // Taken after damping and pushes but before the solver changes it, so contacts can report the
    // speed with which things met.
    body->velocityBefore = rigid.getLinearVelocity();
    body->rotationBefore = rigid.getWorldTransform().getRotation();
    // OnNear compares these bounds during the step, so they must already fit the new poses,
    // including a kinematic body's target.
    for (Collider::Native* part : body->parts) part->UpdateBounds();
    for (Collider::Native* trigger : body->triggers) trigger->UpdateBounds();
  }

  // OnNear fills this list again during the step, so it must be emptied before and not after.
  enclosed.clear();
  // With zero substeps Bullet makes exactly one step of the given length instead of dividing it
  // into its own fixed ones.
  world.stepSimulation(seconds, 0);

  for (Body::Native* body : bodies) {
    btRigidBody& rigid = *body->rigid;
    if (body->owner->isKinematic ? !body->hasTarget : !rigid.isActive()) continue;
    body->hasTarget = false;
    // The library turns no body by more than 45 degrees in a step.
    btVector3 turn = rigid.getAngularVelocity() * seconds;
    // The full turn is applied again from the rotation before the step: 50 radians per second over
    // 0.02 seconds is 1 radian, above the limit of about 0.785. The comparison also keeps the
    // division by angle away from zero.
    if (float angle = turn.length(); angle > SIMD_HALF_PI / 2 && !body->owner->isKinematic) {
      btTransform place = rigid.getWorldTransform();
      place.setRotation((btQuaternion(turn / angle, angle) * body->rotationBefore).normalized());
      rigid.setWorldTransform(place);
      rigid.setInterpolationWorldTransform(place);
    }
    btQuaternion rotation = rigid.getWorldTransform().getRotation();
    // The matrix is made anew from the quaternion that is also kept in body->rotation, so it
    // doesn't differ in the last bits from one restored from it.
    rigid.getWorldTransform().setRotation(rotation);
    rigid.updateInertiaTensor();  // as when it is put there, so that a saved pose meets the same forces
    body->rotation = FromBullet(rotation);
    btTransform place = body->ObjectTransform();
    body->Show(FromBullet(place.getOrigin()), body->rotation);
    // Triggers of a body are objects of their own, which the solver doesn't carry along with it.
    for (Collider::Native* trigger : body->triggers)
      trigger->object->setWorldTransform(place * trigger->inBody);
  }
  // Bullet tests no pair in which both objects are inactive. Putting new triggers to sleep only
  // after a step leaves that step free to find bodies already at rest inside them.
  for (Collider::Native* trigger : newTriggers) trigger->object->forceActivationState(ISLAND_SLEEPING);
  newTriggers.clear();
}

// What touches now, sorted by pair.
void PhysicsWorld::Native::Collect() {
  _touches.clear();
  // These have no manifold. That is allowed because each such pair contains a trigger, and Raise
  // calls MakeContact only for pairs without one.
  for (const Pair& pair : enclosed) _touches.push_back({pair, nullptr, 0});
  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold* manifold = dispatcher.getManifoldByIndexInternal(i);
    for (int p = 0; p < manifold->getNumContacts(); ++p) {
      const btManifoldPoint& point = manifold->getContactPoint(p);
      // A manifold also keeps points that are merely close. A gap of 0.01 without an impulse is no
      // touch, but the same gap with an impulse is, because the solver pushed there.
      if (point.getDistance() > 0 && point.getAppliedImpulse() == 0) continue;
      Collider::Native* a = ColliderOf(*manifold->getBody0(), point.m_index0);
      Collider::Native* b = ColliderOf(*manifold->getBody1(), point.m_index1);
      if (!a || !b) continue;
      // The same order as in OnNear, so that a pair compares equal from step to step whichever way
      // round the library holds it.
      if (b->order < a->order) std::swap(a, b);
      _touches.push_back({{a, b}, manifold, p});
    }
  }
  std::sort(_touches.begin(), _touches.end());
}

// Describes the touch as `own` sees it. For an exit touchCount is zero, and the contact then has
// neither points nor impulse, only the colliders, the body and the speed.
Contact PhysicsWorld::Native::MakeContact(const Collider::Native& own, const Collider::Native& other,
                                          size_t firstTouch, size_t touchCount) {
  Contact contact;
  contact.own = own.collider;
  contact.other = other.collider;
  if (other.body) contact.otherBody = other.body->owner;
  auto velocity = [](const Collider::Native& c) {
    return c.body ? FromBullet(c.body->velocityBefore) : Vec3();
  };
  // Colliders without a body count as still: if own moves at 3 along x towards a wall, the result
  // is -3 along x.
  contact.relativeVelocity = velocity(other) - velocity(own);
  for (size_t i = firstTouch; i < firstTouch + touchCount; ++i) {
    const Touch& touch = _touches[i];
    const btManifoldPoint& point = touch.manifold->getContactPoint(touch.point);
    // Asked for each point, because sorting the pair by order says nothing about which side the
    // manifold calls its first.
    bool isFirst = ColliderOf(*touch.manifold->getBody0(), point.m_index0) == &own;
    float side = isFirst ? 1 : -1;  // the library's normal points towards the first
    Vec3 normal = FromBullet(point.m_normalWorldOnB) * side;
    contact.impulse += normal * point.m_appliedImpulse +
                       FromBullet(point.m_lateralFrictionDir1 * point.m_appliedImpulseLateral1 +
                                  point.m_lateralFrictionDir2 * point.m_appliedImpulseLateral2) *
                           side;
    // Points beyond the array's size are left out of the list, but their impulse has already been
    // added to the sum.
    if (static_cast<size_t>(contact.count) < contact.points.size())
      contact.points[static_cast<size_t>(contact.count++)] = {
          FromBullet(isFirst ? point.getPositionWorldOnA() : point.getPositionWorldOnB()), normal,
          point.getDistance()};
  }
  return contact;
}

void PhysicsWorld::Native::Raise(Event::Kind kind, const Pair& pair, size_t firstTouch, size_t touchCount) {
  bool isTrigger = pair.a->isTrigger || pair.b->isTrigger;
  Component::Hook hook = isTrigger ? Component::Trigger : Component::Contacts;
  for (auto [own, other] : {std::pair{pair.a, pair.b}, {pair.b, pair.a}}) {
    if (!HasListener(*own, isTrigger, hook)) continue;
    // The index is read before the push below, so it is that of the contact added next. For a
    // trigger it means nothing and must not be used.
    _events.push_back({kind, isTrigger, own->collider, other->collider, BodyOf(*own), _contacts.size()});
    if (!isTrigger) _contacts.push_back(MakeContact(*own, *other, firstTouch, touchCount));
  }
}

// Walks two sorted lists side by side, the old pairs and the present touches. If A and C touched
// before and B and C touch now, A leaves, B enters and C stays. The events are delivered only once
// all of them are collected.
void PhysicsWorld::Native::Report() {
  Collect();
  _newPairs.clear();
  _events.clear();
  _contacts.clear();
  auto old = pairs.begin();
  for (size_t first = 0, end = 0; first < _touches.size(); first = end) {
    const Pair& pair = _touches[first];
    while (end < _touches.size() && _touches[end] == pair) ++end;
    // Old pairs that sort before the present one were passed over by the touches, so they have
    // ended.
    for (; old != pairs.end() && *old < pair; ++old) Raise(Event::Exit, *old, 0, 0);
    bool isOld = old != pairs.end() && *old == pair;
    if (isOld) ++old;
    Raise(isOld ? Event::Stay : Event::Enter, pair, first, end - first);
    _newPairs.push_back(pair);
  }
  for (; old != pairs.end(); ++old) Raise(Event::Exit, *old, 0, 0);
  // Done before any hook runs, so that a Forget caused by a hook works on the new list. The pairs
  // were added in sorted order, which the next walk relies on.
  pairs.swap(_newPairs);

  // The hooks may do anything to the objects, and step another world.
  std::vector<Event> events = std::move(_events);
  std::vector<Contact> contacts = std::move(_contacts);
  // All trigger events go out before the first contact event.
  for (bool isTrigger : {true, false}) {
    for (const Event& event : events) {
      if (event.isTrigger != isTrigger) continue;
      // An earlier hook may have removed or switched off either collider, so this is asked at
      // delivery. It also means that no exit is delivered once one of the two is inactive.
      auto isThere = [](const Ref<Collider>& collider) { return collider && collider->IsActiveAndEnabled(); };
      if (!isThere(event.receiver) || !isThere(event.other)) continue;
      ForListeners(*event.receiver, event.body, isTrigger,
                   isTrigger ? Component::Trigger : Component::Contacts, [&](Component& component) {
                     // Asked again for each component, since the hook of the one before may have
                     // removed the other collider.
                     if (!isThere(event.other)) return;
                     Collider& other = *event.other;
                     if (isTrigger) {
                       if (event.kind == Event::Enter)
                         RunHook(component, "OnTriggerEnter", &Component::OnTriggerEnter, other);
                       if (event.kind == Event::Stay)
                         RunHook(component, "OnTriggerStay", &Component::OnTriggerStay, other);
                       if (event.kind == Event::Exit)
                         RunHook(component, "OnTriggerExit", &Component::OnTriggerExit, other);
                     } else {
                       const Contact& contact = contacts[event.contact];
                       if (event.kind == Event::Enter)
                         RunHook(component, "OnContactBegin", &Component::OnContactBegin, contact);
                       if (event.kind == Event::Stay)
                         RunHook(component, "OnContactStay", &Component::OnContactStay, contact);
                       if (event.kind == Event::Exit)
                         RunHook(component, "OnContactEnd", &Component::OnContactEnd, contact);
                     }
                   });
    }
  }
  // Given back so that the next step can reuse their memory.
  _events = std::move(events);
  _contacts = std::move(contacts);
}

// Takes over what scripts have done to the objects since the last time.
void PhysicsWorld::Native::SyncPoses() {
  // Read before the work begins, so that a pose changed during it makes the next Prepare sync
  // again.
  syncedAt = SceneObject::PoseChanges();
  for (Body::Native* body : bodies) {
    SceneObject& object = body->owner->Object();
    if (object.PoseVersion() == body->poseVersion) continue;
    body->poseVersion = object.PoseVersion();
    body->Place(object.Position(), object.Rotation());
  }
  const auto takeAlong = [this](Collider::Native& trigger) {
    trigger.object->setWorldTransform(trigger.WorldTransform());
    trigger.UpdateBounds();
    world.updateSingleAabb(trigger.object.get());
  };
  // By index, because a collider that has to be rebuilt goes to the end of the list.
  for (size_t i = 0; i < colliders.size(); ++i) {
    Collider::Native& collider = *colliders[i];
    const SceneObject& object = *collider.owner;
    // What hangs on a body directly moves against it only by its own pose.
    if (collider.layer == object.layer && collider.body && &object == &collider.body->owner->Object())
      continue;
    // A direct part is compared by its local pose, which stays the same while the body carries it.
    // For the rest the version tells.
    bool isMoved = collider.isDirectPart ? object.LocalPosition() != collider.localPosition ||
                                               object.LocalRotation() != collider.localRotation
                                         : object.PoseVersion() != collider.poseVersion;
    if (collider.layer != object.layer ||
        (isMoved && !collider.body && object.WorldScale() != collider.scale)) {
      collider.collider->Rebuild();
      // The next collider has moved into this place. At index 0 the unsigned value wraps around,
      // and the loop's increment brings it back to 0.
      --i;
      continue;
    }
    // A part of a body that is shown between two steps waits for the next one, when both are where the solver has them.
    if (!isMoved || (collider.body && collider.body->isShownBetweenSteps)) continue;
    collider.NotePose();
    btTransform place(ToBullet(object.Rotation()), ToBullet(object.Position()));
    if (!collider.body) {
      // Only the first move of a solid collider without a body sets the flags, for which Prepare
      // then builds the ray tree and the list of moving colliders anew. Later moves find isMoving
      // already set.
      if (!std::exchange(collider.isMoving, true) && !collider.isTrigger) fixedChanged = movingChanged = true;
      collider.object->setWorldTransform(place * collider.shape->place);
      collider.UpdateBounds();
      world.updateSingleAabb(collider.object.get());
    } else {
      btTransform inBody = collider.body->ObjectTransform().inverseTimes(place) * collider.shape->place;
      // Squared distances, so shifts below 0.001 count as rounding and don't cause a rebuild. Two
      // rows of the basis are enough, because in a rotation they determine the third.
      if (inBody.getOrigin().distance2(collider.inBody.getOrigin()) < 1e-6f &&
          inBody.getBasis()[0].distance2(collider.inBody.getBasis()[0]) < 1e-6f &&
          inBody.getBasis()[1].distance2(collider.inBody.getBasis()[1]) < 1e-6f)
        continue;
      collider.inBody = inBody;
      if (collider.isTrigger)
        takeAlong(collider);
      else
        collider.body->MarkChanged();
    }
  }
  // Solve has given these triggers only a new transform after the step; their bounds and
  // broadphase boxes follow here. Sleeping bodies have not moved theirs.
  for (Body::Native* body : bodies)
    if (body->rigid->isActive())
      for (Collider::Native* trigger : body->triggers) takeAlong(*trigger);
}

PhysicsWorld::PhysicsWorld() : _native(std::make_unique<Native>()) {}
PhysicsWorld::~PhysicsWorld() = default;

PhysicsWorld& PhysicsWorld::Main() { return World::Current().ActiveScene().Physics(); }

void PhysicsWorld::SyncPoses() { _native->SyncPoses(); }

// An object that somebody else has moved stays there, and SyncPoses takes the body along; so does one that is being
// carried. Who is shown is settled for all bodies first, because showing one moves those below it.
void PhysicsWorld::ShowPosesBetweenSteps(float share) {
  // A share of 0 shows the pose before the last step and 1 the solved one: between 2 and 4, a
  // share of 0.25 gives 2.5.
  if (!interpolates) return;
  for (Body::Native* body : _native->bodies) {
    const Body& owner = *body->owner;
    const bool isCarried = owner.isKinematic && owner.Object().Parent();
    body->isShownBetweenSteps =
        owner.interpolate && !isCarried && owner.Object().PoseVersion() == body->poseVersion;
  }
  for (Body::Native* body : _native->bodies)
    if (body->isShownBetweenSteps)
      body->Show(Lerp(body->shownFrom, body->owner->Position(), share),
                 Slerp(body->shownRotationFrom, body->rotation, share));
}

// Takes the blended poses back before the next step, except where somebody has moved the object
// meanwhile. As when showing, all bodies are settled first. Afterwards no flag is left set, and
// SyncPoses no longer holds back their parts.
void PhysicsWorld::ShowSolvedPoses() {
  for (Body::Native* body : _native->bodies)
    body->isShownBetweenSteps &= body->owner->Object().PoseVersion() == body->poseVersion;
  for (Body::Native* body : _native->bodies)
    if (std::exchange(body->isShownBetweenSteps, false)) body->Show(body->owner->Position(), body->rotation);
}

// The order matters: syncing may mark bodies and fixed colliders as changed, so bodies are rebuilt
// after it, and the ray tree and the list of moving colliders come last.
void PhysicsWorld::Prepare() const {
  if (autoSyncPoses && _native->syncedAt != SceneObject::PoseChanges()) _native->SyncPoses();
  if (_native->bodiesChanged) {
    _native->bodiesChanged = false;
    for (Body::Native* body : _native->bodies)
      if (body->partsChanged) body->Rebuild();
  }
  if (_native->fixedChanged) _native->BuildRayTree();
  if (_native->movingChanged) _native->ListMovingColliders();
}

std::shared_ptr<PhysicsWorld> MakePhysicsWorld() { return std::make_shared<PhysicsWorld>(); }

// A step on demand, which runs the step hooks itself; the frame's entry below calls only Advance.
// The guard puts the old value back, so a step within a step leaves Time as it was.
void PhysicsWorld::Step(float seconds) {
  struct InStep {  // for Time, as in a step of the frame
    bool before = std::exchange(Time::state.inStep, true);
    ~InStep() { Time::state.inStep = before; }
  } inStep;
  RunStepHooks(*this);
  Advance(seconds);
}

// Main is looked up on every call, so the scene that is active at that moment is advanced.
const bool physicsInFrame =
    JoinFrame(FramePhase::Step, [](World&) { PhysicsWorld::Main().Advance(Time::Step()); });

const bool interpolationInFrame =
    JoinFrame(FramePhase::WorldStart,
              [](World& world) { PhysicsWorld::Main().interpolates = world.GetSettings().drawing; }) &&
    JoinFrame(FramePhase::BeforeStep, [](World&) { PhysicsWorld::Main().ShowSolvedPoses(); }) &&
    JoinFrame(FramePhase::AfterSteps, [](World&) {
      // With Now at 1.005, StepNow at 1.0 and a step of 0.02, the share is 0.25.
      PhysicsWorld::Main().ShowPosesBetweenSteps(
          static_cast<float>((Time::Now() - Time::StepNow()) / Time::Step()));
    });

void PhysicsWorld::Advance(float seconds) {
  Prepare();
  _native->Solve(seconds, gravity);
  _native->Report();
}

}  // namespace zr
