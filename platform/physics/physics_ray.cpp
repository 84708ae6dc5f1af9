/*
 * Casts rays against single shapes, single colliders and the whole world. A world cast searches
 * the tree of fixed colliders, then the list of moving ones and, if asked, the triggers; each
 * candidate takes the ray into its own frame and goes to the routine for its shape. Hits shorten
 * the distance as they come in, so later candidates must be at least as near. NoteChange marks the
 * tree or the list as out of date, and BuildRayTree and ListMovingColliders make them anew.
 */
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>

#include "platform/physics/physics_native.h"
#include "platform/scene/world.h"

// Rays are what races ask for most: four for the wheels of each car in each step. So they go their own short way: exact
// for boxes, balls and capsules, through trees for meshes and for all that doesn't move.

namespace zr {
namespace {

// A triangle as rays of one direction see it.
class SeenTriangle {
 public:
  // Works out all that depends on the triangle and direction alone, so that many origins can share
  // it. The direction is kept by reference and must outlive this object. _size is positive only
  // when the ray runs against Cross(_ab, _ac).
  SeenTriangle(const CollisionMesh& mesh, uint32_t triangle, const Vec3& direction)
      : _direction(direction),
        _index(static_cast<int>(triangle)),
        _a(Corner(mesh, 0)),
        _ab(Corner(mesh, 1) - _a),
        _ac(Corner(mesh, 2) - _a),
        _across(Cross(direction, _ac)),
        _size(Dot(_ab, _across)) {}

  // u and v are the shares of the two edges, still multiplied by _size, so the division waits
  // until the ray is known to pass through. With edges (1,0,0) and (0,1,0) from the origin and
  // direction (0,0,-1), a start at (0.25,0.25,3) gives _size 1, u and v 0.25, and t 3.
  bool Cast(const Vec3& origin, float distance, ShapeHit& hit) const {
    if (_size <= 0) return false;  // from behind, or along it
    Vec3 start = origin - _a;
    float u = Dot(start, _across);
    if (u < 0 || u > _size) return false;
    Vec3 over = Cross(start, _ab);
    float v = Dot(_direction, over);
    if (v < 0 || u + v > _size) return false;
    float t = Dot(_ac, over) / _size;
    if (t < 0 || t > distance) return false;
    // The normal isn't of unit length yet; callers normalize it for the hits they keep.
    hit = {t, Cross(_ab, _ac), _index};
    return true;
  }

 private:
  const Vec3& Corner(const CollisionMesh& mesh, size_t corner) const {
    return mesh.points[mesh.indices[static_cast<size_t>(_index) * 3 + corner]];
  }

  const Vec3& _direction;
  // Members are set in the order of declaration, and Corner reads _index, so it must stay ahead of
  // the corners.
  int _index;
  Vec3 _a, _ab, _ac, _across;
  float _size;
};

bool CastMesh(const CollisionMesh& mesh, const Ray& ray, float distance, ShapeHit& hit) {
  // Only a hit sets the triangle, so -1 at the end means a miss.
  hit.triangle = -1;
  mesh.tree.Cast(ray, distance, 1, [&](uint32_t triangle) {
    if (SeenTriangle(mesh, triangle, ray.direction).Cast(ray.origin, distance, hit)) distance = hit.distance;
  });
  if (hit.triangle < 0) return false;
  hit.normal = Normalized(hit.normal);
  return true;
}

// The ray is inside the box while it is between both faces on all three axes: from the last entry
// to the first exit. With half sizes of 1, a start at (0,0,-5) and direction (0,0,1), it enters at
// 4 and would leave at 6, and the normal is (0,0,-1).
bool CastBox(const Vec3& half, const Ray& ray, float distance, ShapeHit& hit) {
  float enter = -1, leave = distance;
  int side = 0;
  for (int axis = 0; axis < 3; ++axis) {
    float size = (&half.x)[axis], origin = (&ray.origin.x)[axis], direction = (&ray.direction.x)[axis];
    // A ray parallel to these faces would divide by zero. It misses if it starts outside them;
    // otherwise this axis sets no limit.
    if (direction == 0) {
      if (std::fabs(origin) > size) return false;
      continue;
    }
    float reach = size / std::fabs(direction), middle = -origin / direction;
    if (middle - reach > enter) enter = middle - reach, side = axis;
    leave = std::min(leave, middle + reach);
  }
  // A start inside leaves enter negative. If enter is past leave, the ray misses the box or the
  // box is too far away.
  if (enter < 0 || enter > leave) return false;
  hit = {enter, {}};
  (&hit.normal.x)[side] = (&ray.direction.x)[side] > 0 ? -1.0f : 1.0f;
  return true;
}

// The direction must have unit length, as the squared term is left out of the equation. For radius
// 1 at the origin and a start 5 in front, along is 5, outside 24 and depth 1, so t is 4.
bool CastBall(const Vec3& center, float radius, const Ray& ray, float distance, ShapeHit& hit) {
  Vec3 start = ray.origin - center;
  float along = -Dot(start, ray.direction), outside = LengthSquared(start) - radius * radius;
  float depth = along * along - outside;
  // These are a start inside, a ball behind the start, and a line that passes by.
  if (outside < 0 || along < 0 || depth < 0) return false;
  float t = along - std::sqrt(depth);
  if (t > distance) return false;
  hit = {t, (start + ray.direction * t) / radius};
  return true;
}

bool CastCapsule(const btCapsuleShape& capsule, const Ray& ray, float distance, ShapeHit& hit) {
  int up = capsule.getUpAxis();
  float radius = capsule.getRadius(), half = capsule.getHalfHeight();
  Vec3 axis;
  (&axis.x)[up] = 1;
  float height = Dot(ray.origin, axis);
  Vec3 nearest = axis * Clamp(height, -half, half);
  if (LengthSquared(ray.origin - nearest) < radius * radius) return false;  // starts inside
  // The straight part first, seen along the axis.
  Vec3 start = ray.origin - axis * height, way = ray.direction - axis * Dot(ray.direction, axis);
  // Without its part along the axis, the direction is no longer of unit length, so a has to stay
  // in the equation. With radius 0.5, the axis up, a start at (-3,0.5,0) and direction (1,0,0), a
  // is 1, b -3 and c 8.75, which gives t 2.5.
  float a = LengthSquared(way), b = Dot(start, way), c = LengthSquared(start) - radius * radius;
  // A ray along the axis has no sideways part and can't meet the straight side; only the round
  // ends are left for it.
  if (float depth = b * b - a * c; a > 1e-12f && depth >= 0) {
    float t = (-b - std::sqrt(depth)) / a;
    float at = height + t * Dot(ray.direction, axis);
    // A hit on the endless cylinder counts only between the two ends. Beyond them the balls
    // decide.
    if (t >= 0 && t <= distance && std::fabs(at) <= half) {
      hit = {t, (start + way * t) / radius};
      return true;
    }
  }
  ShapeHit one, other;
  bool hitsOne = CastBall(axis * half, radius, ray, distance, one);
  bool hitsOther = CastBall(axis * -half, radius, ray, distance, other);
  if (!hitsOne && !hitsOther) return false;
  // The ray may pass through both balls, and the nearer one is where it enters.
  hit = hitsOne && (!hitsOther || one.distance <= other.distance) ? one : other;
  return true;
}

bool CastHull(btCollisionShape& shape, const Ray& ray, float distance, ShapeHit& hit) {
  btCollisionWorld::ClosestRayResultCallback result(ToBullet(ray.origin), ToBullet(ray.At(distance)));
  btCollisionObject probe;
  probe.setCollisionShape(&shape);
  btTransform from(btQuaternion::getIdentity(), result.m_rayFromWorld);
  btTransform to(btQuaternion::getIdentity(), result.m_rayToWorld);
  btCollisionWorld::rayTestSingle(from, to, &probe, &shape, btTransform::getIdentity(), result);
  // hit is written even on a miss, so only the return value tells whether it means something.
  hit = {result.m_closestHitFraction * distance, FromBullet(result.m_hitNormalWorld)};
  return result.hasHit();
}

}  // namespace

// The ray must be in the shape's frame and its direction of unit length. Triangle meshes use their
// own tree, and a shape without a case here goes to the library.
bool CastRay(const PhysicsShape& shape, const Ray& ray, float distance, ShapeHit& hit) {
  if (shape.mesh) return CastMesh(*shape.mesh, ray, distance, hit);
  btCollisionShape& own = *shape.shape;
  switch (own.getShapeType()) {
    case BOX_SHAPE_PROXYTYPE:
      return CastBox(FromBullet(static_cast<btBoxShape&>(own).getHalfExtentsWithMargin()), ray, distance,
                     hit);
    case SPHERE_SHAPE_PROXYTYPE:
      return CastBall({}, static_cast<btSphereShape&>(own).getRadius(), ray, distance, hit);
    case CAPSULE_SHAPE_PROXYTYPE: return CastCapsule(static_cast<btCapsuleShape&>(own), ray, distance, hit);
    default: return CastHull(own, ray, distance, hit);
  }
}

bool Collider::Native::CastRay(const Ray& ray, float distance, RayHit& hit) const {
  btTransform place = WorldTransform();
  Ray local{
      FromBullet(place.invXform(ToBullet(ray.origin))),
      FromBullet(ToBullet(ray.direction) * place.getBasis())};  // times the matrix from the left: turned back
  ShapeHit found;
  if (!zr::CastRay(*shape, local, distance, found)) return false;
  // The frame change has no scale, so the local distance holds in the world too, and only the
  // normal has to be turned.
  hit = {collider, ray.At(found.distance), FromBullet(place.getBasis() * ToBullet(found.normal)),
         found.distance, found.triangle};
  return true;
}

void PhysicsWorld::Native::NoteChange(const Collider::Native& collider) {
  if (!collider.isTrigger) (collider.isMoving ? movingChanged : fixedChanged) = true;
}

void PhysicsWorld::Native::ListMovingColliders() {
  movingChanged = false;
  movingColliders.clear();
  movingLayers = 0;
  for (Collider::Native* collider : colliders) {
    if (collider->isTrigger || !collider->isMoving) continue;
    movingColliders.push_back(collider);
    // The union of the layers lets a ray skip the whole list when it wants none of them.
    movingLayers |= 1u << collider->layer;
  }
}

void PhysicsWorld::Native::BuildRayTree() {
  fixedChanged = false;
  fixedColliders.clear();
  std::vector<BoxTree::Box> boxes;
  boxes.reserve(colliders.size());
  for (Collider::Native* collider : colliders) {
    if (collider->isTrigger || collider->isMoving) continue;
    btVector3 min, max;
    collider->shape->shape->getAabb(collider->WorldTransform(), min, max);
    // Colliders and boxes are added in step, so a number from the tree is also the place in
    // fixedColliders.
    fixedColliders.push_back(collider);
    boxes.push_back({FromBullet(min), FromBullet(max), 1u << collider->layer});
  }
  fixedTree.Build(boxes);
}

int PhysicsWorld::RayCastAll(const Ray& ray, float distance, uint32_t layers, std::span<RayHit> hits,
                             bool triggers) const {
  // Without room for a hit, count - 1 below would wrap around.
  if (hits.empty() || !(distance > 0)) return 0;
  Prepare();
  size_t count = 0;
  // Nothing behind the last hit that there is room for is of interest.
  auto cast = [&](const Collider::Native& collider) {
    RayHit hit;
    if (!collider.CastRay(ray, distance, hit)) return;
    // Hits are kept sorted, and once the span is full a new one takes the place of the last. With
    // room for two, hits at 5, 3 and 4 give first 5, then 3 and 5, then 3 and 4.
    size_t place = count < hits.size() ? count++ : count - 1;
    for (; place > 0 && hits[place - 1].distance > hit.distance; --place) hits[place] = hits[place - 1];
    hits[place] = hit;
    if (count == hits.size()) distance = hits[count - 1].distance;
  };
  _native->fixedTree.Cast(ray, distance, layers, [&](uint32_t i) {
    if (layers >> _native->fixedColliders[i]->layer & 1) cast(*_native->fixedColliders[i]);
  });
  if (_native->movingLayers & layers)
    for (const Collider::Native* collider : _native->movingColliders)
      if (layers >> collider->layer & 1) cast(*collider);
  // Triggers are in neither the tree nor the list, so asking for them walks through all colliders.
  if (triggers)
    for (const Collider::Native* collider : _native->colliders)
      if (collider->isTrigger && layers >> collider->layer & 1) cast(*collider);
  return static_cast<int>(count);
}

bool PhysicsWorld::RayCast(const Ray& ray, float distance, uint32_t layers, RayHit& hit,
                           bool triggers) const {
  // With room for one hit, the nearest is what remains. On a miss, hit stays untouched.
  return RayCastAll(ray, distance, layers, {&hit, 1}, triggers) > 0;
}

void PhysicsWorld::RayCastParallel(std::span<const Vec3> origins, const Vec3& direction, float distance,
                                   uint32_t layers, std::span<RayHit> hits) const {
  Prepare();
  // There must be at least one origin, and hits must have room for as many.
  Vec3 min = origins.front(), max = min;
  for (const Vec3& origin : origins) {
    min = Min(min, origin);
    max = Max(max, origin);
  }
  const Vec3 way = direction * distance;
  // The box around the origins is stretched along the way. Origins at (0,1,0) and (2,1,0), going
  // down by 3, give a box from (0,-2,0) to (2,1,0).
  min = Min(min, min + way);
  max = Max(max, max + way);
  // Each distance is both the limit for its ray and the result so far, so a ray that hits nothing
  // keeps the full distance.
  std::ranges::fill(hits, RayHit{.distance = distance});
  auto cast = [&](const Collider::Native& collider) {
    if (!(layers >> collider.layer & 1)) return false;
    const CollisionMesh* mesh = collider.shape->mesh.get();
    // Shapes other than triangle meshes, and colliders that move or are turned, take each ray by
    // itself through their own frame.
    if (!mesh || collider.isMoving || !collider.isUnturned) {
      RayHit hit;
      for (size_t i = 0; i < origins.size(); ++i)
        if (collider.CastRay({origins[i], direction}, hits[i].distance, hit)) hits[i] = hit;
      return false;
    }
    return mesh->tree.Find(min, max, 1, [&](uint32_t triangle) {
      const SeenTriangle seen(*mesh, triangle, direction);
      ShapeHit hit;
      for (size_t i = 0; i < origins.size(); ++i)
        if (seen.Cast(origins[i], hits[i].distance, hit))
          hits[i] = {collider.collider, origins[i] + direction * hit.distance, Normalized(hit.normal),
                     hit.distance, hit.triangle};
      return false;
    });
  };
  _native->fixedTree.Find(min, max, layers, [&](uint32_t i) { return cast(*_native->fixedColliders[i]); });
  if (_native->movingLayers & layers)
    for (const Collider::Native* collider : _native->movingColliders) cast(*collider);
}

bool Collider::RayCast(const Ray& ray, float distance, RayHit& hit) const {
  // Neither layer nor trigger state matters here, as the caller has chosen the collider. Without
  // its native part it can't be hit.
  if (!_native || !(distance > 0)) return false;
  Object().InScene().Physics().Prepare();
  return _native->CastRay(ray, distance, hit);
}

}  // namespace zr
