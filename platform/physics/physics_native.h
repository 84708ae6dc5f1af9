#pragma once

#include <BulletCollision/CollisionShapes/btTriangleInfoMap.h>
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "platform/maths/box_tree.h"
#include "platform/physics/physics.h"

// The internals behind physics.h, included only by its sources. The library's rotations and cross products use the same
// formulas as ours, so numbers need no conversion for handedness.

namespace zr {

inline btVector3 ToBullet(const Vec3& v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quat& q) { return {q.x, q.y, q.z, q.w}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

// The triangles of a mesh, scaled, with what is needed to find them. All colliders of that mesh and scale share them.
// They are copies, so the mesh may change or be freed. The winding is the same as for drawing.
struct CollisionMesh {
  Vec3 scale;
  std::vector<Vec3> points;
  std::vector<uint32_t> indices;
  btTriangleIndexVertexArray triangles;
  btTriangleInfoMap edges;
  std::unique_ptr<btBvhTriangleMeshShape> shape;  // owns the library's tree; no collider has it
  BoxTree tree;

  CollisionMesh(const Mesh& mesh, const Vec3& scale);
  void Prepare();
};

struct PhysicsShape {
  std::unique_ptr<btCollisionShape> shape;
  // In the object's frame; the shape already includes the object's world scale.
  btTransform place = btTransform::getIdentity();
  std::shared_ptr<CollisionMesh> mesh;  // of a mesh that isn't convex
};

struct ShapeHit {
  float distance;
  Vec3 normal;
  int triangle = -1;
};
// In the shape's own frame. A ray that starts inside a solid shape, or behind a triangle, misses it.
bool CastRay(const PhysicsShape& shape, const Ray& ray, float distance, ShapeHit& hit);

// A collider that is enabled. It is part of its body's shape, or an object of its own: fixed in the world, or a trigger
// that follows its body.
struct Collider::Native {
  static constexpr float contactMargin = 0.1f;  // metres, in which the library already keeps contacts

  // What SyncPoses reads of each collider in every step comes first, side by side.
  SceneObject* owner;
  Body::Native* body = nullptr;
  int layer;
  uint32_t poseVersion;  // of the object, when its pose was last taken over
  bool isDirectPart = false;

  Collider* collider;
  PhysicsWorld::Native* world = nullptr;
  std::shared_ptr<PhysicsShape> shape;
  std::unique_ptr<btCollisionObject> object;  // declared before the shape that it points at
  btTransform inBody;                         // of the shape in the frame of the body's object
  uint64_t order;                             // of creation: callbacks come in this order
  Vec3 localPosition;                         // the same as poseVersion, for a child of the body's object
  Quat localRotation;
  Vec3 scale;
  bool isTrigger;
  bool seenByTriggers = false;
  btTransform place;        // in the world, when the running step began; a body that sleeps keeps it
  Vec3 min, max;            // its bounding box at that pose, with a margin
  bool isUnturned = false;  // true for a static collider without rotation
  bool isMoving = false;    // true if it has a body, or its object has moved since it was enabled

  btTransform WorldTransform() const;
  void NotePose();
  void UpdateBounds();
  bool CastRay(const Ray& ray, float distance, RayHit& hit) const;
};

struct Body::Native {
  Body* owner;
  PhysicsWorld::Native* world;
  std::vector<Collider::Native*> parts;  // solid colliders
  std::vector<Collider::Native*> triggers;
  btCompoundShape compound{false};
  std::unique_ptr<btRigidBody> rigid;
  btTransform center = btTransform::getIdentity();  // of mass, in the object's frame
  btTransform target;                               // of MoveTo
  bool hasTarget = false;
  bool partsChanged = true;  // MarkChanged
  uint32_t poseVersion;
  // The rotation as last reported, so that reading a pose and setting it again changes no result.
  Quat rotation;
  // Pushes of the coming step that ignore the mass.
  btVector3 acceleration{0, 0, 0}, angularAcceleration{0, 0, 0};
  btVector3 velocityBefore;  // the velocity before the solver's step
  btQuaternion rotationBefore;

  // The object's pose before the last step; after a teleport, its new pose.
  Vec3 shownFrom;
  Quat shownRotationFrom;
  bool isShownBetweenSteps = false;  // its object isn't where the solver has it

  void Show(const Vec3& position, const Quat& rotation);  // moves the object alone

  void MarkChanged();  // rebuilt before the next step or query
  void Rebuild();
  void Place(const Vec3& position, const Quat& rotation);  // a teleport
  btTransform ObjectTransform() const {
    const btTransform& place = rigid->getWorldTransform();  // the centre is moved, never turned
    return btTransform(place.getBasis(), place(-center.getOrigin()));
  }
};

struct PhysicsWorld::Native {
  // Decides which pairs of colliders are tested at all.
  struct PairFilter : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
  };
  // Two colliders that touched in the last step.
  struct Pair {
    Collider::Native *a, *b;  // in order of creation
    bool operator<(const Pair& o) const {
      return a->order != o.a->order ? a->order < o.a->order : b->order < o.b->order;
    }
    bool operator==(const Pair& o) const { return a == o.a && b == o.b; }
  };
  struct Touch : Pair {
    const btPersistentManifold* manifold;  // null for an enclosed pair
    int point;
  };
  struct Event {
    enum Kind { Enter, Stay, Exit } kind;
    bool isTrigger;
    Ref<Collider> receiver, other;
    Ref<Body> body;  // of the receiver
    size_t contact;  // in `contacts`
  };

  btDefaultCollisionConfiguration configuration{SmallPools()};
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  PairFilter filter;
  btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};

  std::vector<Collider::Native*> colliders;  // all that are enabled
  std::vector<Body::Native*> bodies;
  // Awake until the next step, to notice bodies that rest in them.
  std::vector<Collider::Native*> newTriggers;
  std::vector<Pair> pairs;
  std::vector<Pair>
      enclosed;  // of the running step: a trigger and what lies inside it, found without the library
  bool bodiesChanged = false;
  // For ray casts, solid colliders are kept in a tree while they stand still and in a list once they move. Triggers
  // are in neither: they come and go all the time, and few rays ask for them.
  BoxTree fixedTree;
  std::vector<Collider::Native*> fixedColliders, movingColliders;
  uint32_t movingLayers = 0;
  bool fixedChanged = false, movingChanged = false;
  uint64_t syncedAt = 0;  // SceneObject::PoseChanges

  Native();
  ~Native();
  void Forget(Collider::Native& collider);  // removes its contacts without raising exit hooks
  void Solve(float seconds, const Vec3& gravity);
  void SyncPoses();
  void NoteChange(const Collider::Native& collider);  // it comes or goes
  void BuildRayTree();
  void ListMovingColliders();
  void Report();  // triggers, then contacts

 private:
  static btDefaultCollisionConstructionInfo SmallPools();
  void Collect();
  void Raise(Event::Kind kind, const Pair& pair, size_t firstTouch, size_t touchCount);
  Contact MakeContact(const Collider::Native& own, const Collider::Native& other, size_t firstTouch,
                      size_t touchCount);

  std::vector<Touch> _touches;  // reused from step to step
  std::vector<Pair> _newPairs;
  std::vector<Event> _events;
  std::vector<Contact> _contacts;
};

// The collider behind one side of a contact or a query; null for a probe.
Collider::Native* ColliderOf(const btCollisionObject& object, int child);
bool CanTouch(const Collider::Native& a, const Collider::Native& b);

}  // namespace zr
