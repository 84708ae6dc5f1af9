/*
 * Answers sphere sweeps, overlaps and closest-point questions. Sweeps and overlaps hand a callback
 * to the library's world, which first asks needsCollision for a whole object and then reports
 * single hits, where the exact collider is found and tested again. Closest points are worked out
 * in the shape's own frame without the world. The public methods call Prepare before they read the
 * native state.
 */
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include <algorithm>

#include "platform/physics/physics_native.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// A null collider, such as a probe's, is not wanted. A trigger needs both its layer bit and the
// triggers flag.
bool Wanted(const Collider::Native* collider, uint32_t layers, bool triggers) {
  return collider && layers >> collider->layer & 1 && (triggers || !collider->isTrigger);
}

// Whether any collider of the object is wanted.
bool Wanted(const btBroadphaseProxy* proxy, uint32_t layers, bool triggers) {
  const auto& object = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
  // User index 1 marks a body, whose pointer leads to several parts that may be on different
  // layers. One wanted part lets the whole body through here, so the callbacks must test the part
  // that was really hit.
  if (object.getUserIndex() != 1) return Wanted(ColliderOf(object, 0), layers, triggers);
  for (const Collider::Native* part : static_cast<Body::Native*>(object.getUserPointer())->parts)
    if (Wanted(part, layers, triggers)) return true;
  return false;
}

// Keeps the nearest wanted hit of one sweep. The result goes through the reference hit, so it
// reaches the caller even though Sweep takes this callback by value.
struct NearestOnSweep : btCollisionWorld::ConvexResultCallback {
  RayHit& hit;
  float distance;
  uint32_t layers;
  bool triggers;
  std::span<const RayHit> known;  // their colliders are passed through

  NearestOnSweep(RayHit& into, float length, uint32_t mask, bool withTriggers)
      : hit(into), distance(length), layers(mask), triggers(withTriggers) {}

  bool needsCollision(btBroadphaseProxy* proxy) const override { return Wanted(proxy, layers, triggers); }

  btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool isNormalInWorld) override {
    const btCollisionObject& object = *result.m_hitCollisionObject;
    int index = result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1;
    const Collider::Native* collider = ColliderOf(object, index);
    // Returning the fraction unchanged passes over this collider, and the sweep goes on to what
    // lies behind it.
    if (!Wanted(collider, layers, triggers) ||
        std::ranges::count(known, Ref(collider->collider), &RayHit::collider) > 0)
      return m_closestHitFraction;
    btVector3 normal = result.m_hitNormalLocal;
    // The library says in which frame it gives the normal; a local one is turned into the world
    // here.
    if (!isNormalInWorld) normal = object.getWorldTransform().getBasis() * normal;
    m_closestHitFraction = result.m_hitFraction;
    // The distance is how far the sphere's centre has moved: a fraction of 0.25 on a sweep of 8
    // gives 2. For a body the index names a part of the compound and not a triangle, so -1 is
    // stored.
    hit = {collider->collider, FromBullet(result.m_hitPointLocal), FromBullet(normal),
           result.m_hitFraction * distance, object.getUserIndex() == 1 ? -1 : index};
    return m_closestHitFraction;
  }
};

bool Sweep(PhysicsWorld::Native& native, const Ray& ray, float radius, NearestOnSweep nearest) {
  // Written this way round, the test turns away NaN as well as zero and negative lengths.
  if (!(nearest.distance > 0)) return false;
  btSphereShape sphere(radius);
  btTransform from(btQuaternion::getIdentity(), ToBullet(ray.origin));
  btTransform to(btQuaternion::getIdentity(), ToBullet(ray.At(nearest.distance)));
  native.world.convexSweepTest(&sphere, from, to, nearest);
  return nearest.hasHit();
}

// Gathers each collider that a probe overlaps once.
struct Overlapping : btCollisionWorld::ContactResultCallback {
  const btCollisionObject& probe;
  std::span<Ref<Collider>> found;
  uint32_t layers;
  bool triggers;
  int count = 0;

  Overlapping(const btCollisionObject& object, std::span<Ref<Collider>> into, uint32_t mask,
              bool withTriggers)
      : probe(object), found(into), layers(mask), triggers(withTriggers) {}

  bool needsCollision(btBroadphaseProxy* proxy) const override { return Wanted(proxy, layers, triggers); }

  btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int indexA,
                           const btCollisionObjectWrapper* b, int, int indexB) override {
    // The library also reports points that are near but apart. Only a distance of zero or less
    // counts as overlap.
    if (point.getDistance() > 0) return 0;
    // The probe may come as either side of the pair, so the other object and its index are chosen
    // together.
    bool isFirst = a->getCollisionObject() == &probe;
    const Collider::Native* native =
        ColliderOf(*(isFirst ? b : a)->getCollisionObject(), isFirst ? indexB : indexA);
    if (!Wanted(native, layers, triggers)) return 0;
    std::span<Ref<Collider>> sofar = found.first(static_cast<size_t>(count));
    Ref<Collider> collider = native->collider;
    // One collider can report many contact points, so those already found are skipped. Once the
    // span is full, further colliders are dropped, and count never passes its size.
    if (sofar.size() < found.size() && std::find(sofar.begin(), sofar.end(), collider) == sofar.end())
      found[static_cast<size_t>(count++)] = collider;
    return 0;
  }
};

int Overlap(PhysicsWorld::Native& native, btCollisionShape& shape, const btTransform& place, uint32_t layers,
            std::span<Ref<Collider>> found, bool triggers) {
  btCollisionObject probe;
  probe.setCollisionShape(&shape);
  probe.setWorldTransform(place);
  Overlapping result(probe, found, layers, triggers);
  native.world.contactTest(&probe, result);
  return result.count;
}

// If p lies over the triangle, the answer is its projection on the plane; otherwise it is the
// nearest point on the three edges. With corners (0,0,0), (1,0,0), (0,1,0), the point
// (0.25,0.25,3) gives (0.25,0.25,0), while (2,0,3) fails the test against the second edge and
// gives (1,0,0).
Vec3 ClosestOnTriangle(const Vec3& p, const Vec3& a, const Vec3& b, const Vec3& c) {
  Vec3 normal = Normalized(Cross(b - a, c - a));
  auto isLeftOf = [&](const Vec3& from, const Vec3& to) {
    // The normal comes from the same corner order as the edges, so the test holds for either
    // winding.
    return Dot(Cross(to - from, p - from), normal) >= 0;
  };
  if (isLeftOf(a, b) && isLeftOf(b, c) && isLeftOf(c, a)) return p - normal * Dot(p - a, normal);
  Vec3 best = a;
  float nearest = std::numeric_limits<float>::max();
  for (auto [from, to] : {std::pair{a, b}, {b, c}, {c, a}}) {
    Vec3 edge = to - from;
    // The lower bound avoids dividing by zero on an edge without length, which then gives its
    // start.
    Vec3 point = from + edge * Clamp01(Dot(p - from, edge) / std::max(LengthSquared(edge), 1e-12f));
    if (float distance = LengthSquared(p - point); distance < nearest) nearest = distance, best = point;
  }
  return best;
}

struct NearestTriangle : btTriangleCallback {
  Vec3 point, best;
  float nearest = std::numeric_limits<float>::max();
  void processTriangle(btVector3* corners, int, int) override {
    Vec3 found =
        ClosestOnTriangle(point, FromBullet(corners[0]), FromBullet(corners[1]), FromBullet(corners[2]));
    if (float distance = LengthSquared(point - found); distance < nearest) nearest = distance, best = found;
  }
};

// In the shape's own frame.
Vec3 ClosestInShape(const btCollisionShape& shape, const Vec3& point) {
  switch (shape.getShapeType()) {
    case BOX_SHAPE_PROXYTYPE: {
      // The size with margin is the full box. A point inside comes back unchanged; with half sizes
      // of 1, (3,0.5,0) gives (1,0.5,0).
      Vec3 half = FromBullet(static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin());
      return Max(-half, Min(half, point));
    }
    case SPHERE_SHAPE_PROXYTYPE:
      return ClampLength(point, static_cast<const btSphereShape&>(shape).getRadius());
    case CAPSULE_SHAPE_PROXYTYPE: {
      const auto& capsule = static_cast<const btCapsuleShape&>(shape);
      float half = capsule.getHalfHeight();
      Vec3 axis = capsule.getUpAxis() == 0   ? Vec3::Right()
                  : capsule.getUpAxis() == 1 ? Vec3::Up()
                                             : Vec3::Forward();
      // The nearest point on the inner segment comes first, then at most one radius from there.
      // With half 1, radius 0.5 and the axis up, (2,3,0) gives (0,1,0) on the axis and about
      // (0.35,1.35,0) on the surface.
      Vec3 onAxis = axis * Clamp(Dot(point, axis), -half, half);
      return onAxis + ClampLength(point - onAxis, capsule.getRadius());
    }
    case CONVEX_HULL_SHAPE_PROXYTYPE: {
      // A sphere of radius zero stands for the point, so the library's distance test between
      // convex shapes can be used.
      btSphereShape dot(0);
      btVoronoiSimplexSolver simplex;
      btGjkEpaPenetrationDepthSolver penetration;
      btGjkPairDetector detector(static_cast<const btConvexShape*>(&shape), &dot, &simplex, &penetration);
      btGjkPairDetector::ClosestPointInput input;
      input.m_transformA = btTransform::getIdentity();
      input.m_transformB = btTransform(btQuaternion::getIdentity(), ToBullet(point));
      btPointCollector found;
      detector.getClosestPoints(input, found, nullptr);
      // A point that touches the hull or lies in it is its own answer, as with the other solid
      // shapes.
      if (!found.m_hasResult || found.m_distance <= 0) return point;
      // The reported point is on the dot and the normal points from there to the hull, so going
      // the distance along it reaches the hull.
      return FromBullet(found.m_pointInWorld + found.m_normalOnBInWorld * found.m_distance);
    }
    default: {
      NearestTriangle nearest;
      // Starting with the point itself makes it the answer for a mesh without triangles.
      nearest.point = nearest.best = point;
      // The box takes in all triangles, so the cost grows with the size of the mesh.
      btVector3 everywhere(BT_LARGE_FLOAT, BT_LARGE_FLOAT, BT_LARGE_FLOAT);
      static_cast<const btConcaveShape&>(shape).processAllTriangles(&nearest, -everywhere, everywhere);
      return nearest.best;
    }
  }
}

}  // namespace

bool PhysicsWorld::SphereCast(const Ray& ray, float radius, float distance, uint32_t layers, RayHit& hit,
                              bool triggers) const {
  Prepare();
  return Sweep(*_native, ray, radius, {hit, distance, layers, triggers});
}

int PhysicsWorld::SphereCastAll(const Ray& ray, float radius, float distance, uint32_t layers,
                                std::span<RayHit> hits) const {
  Prepare();
  size_t count = 0;
  // Each pass is a full sweep that ignores the colliders found before, so hits come nearest first
  // and each collider appears once. The first miss ends the search.
  for (; count < hits.size(); ++count) {
    NearestOnSweep next(hits[count], distance, layers, false);
    next.known = hits.first(count);
    if (!Sweep(*_native, ray, radius, next)) break;
  }
  return static_cast<int>(count);
}

int PhysicsWorld::OverlapBox(const Vec3& center, const Vec3& halfSize, const Quat& rotation, uint32_t layers,
                             std::span<Ref<Collider>> found, bool triggers) const {
  Prepare();
  btBoxShape box(ToBullet(halfSize));
  return Overlap(*_native, box, btTransform(ToBullet(rotation), ToBullet(center)), layers, found, triggers);
}

int PhysicsWorld::OverlapSphere(const Vec3& center, float radius, uint32_t layers,
                                std::span<Ref<Collider>> found, bool triggers) const {
  Prepare();
  btSphereShape sphere(radius);
  return Overlap(*_native, sphere, btTransform(btQuaternion::getIdentity(), ToBullet(center)), layers, found,
                 triggers);
}

Vec3 Collider::ClosestPoint(const Vec3& point) const {
  // Without its native part, a collider gives the point back.
  if (!_native) return point;
  Object().InScene().Physics().Prepare();
  btTransform place = _native->WorldTransform();
  // The shape already includes the scale, so the way in and out only turns and moves. Distances
  // stay the same, and the nearest point stays nearest.
  return FromBullet(
      place * ToBullet(ClosestInShape(*_native->shape->shape, FromBullet(place.invXform(ToBullet(point))))));
}

}  // namespace zr
