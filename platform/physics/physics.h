#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/scene/object.h"

// Rigid bodies, colliders and queries. All units are metres, kilograms and seconds. Poses that were set in this frame
// are seen by the next query and step.

namespace zr {

class Body;
class Mesh;
struct PhysicsShape;  // of the physics library

// Named layers 0..31 of scene objects and which of them collide; content/settings/layers.json.
class Layers {
 public:
  static int Find(std::string_view name);  // -1 when there is none; logged once
  static std::string_view NameOf(int layer);
  static uint32_t Mask(std::initializer_list<std::string_view> names);
  static constexpr uint32_t all = 0xFFFFFFFF;
  static constexpr uint32_t allButIgnored = ~(1u << 2);  // layer 2 is left out of queries that name no mask
  static bool Collide(int a, int b);
};

struct SurfaceMaterial : Asset {
  float dynamicFriction = 0.6f;
  float bounciness = 0;  // 0..1
  static void Describe(FieldTable& table);
};

struct RayHit {
  Ref<Collider> collider;
  Vec3 point, normal;
  float distance = 0;  // metres along the ray or sweep
  int triangle = -1;   // of a mesh collider
};

struct ContactPoint {
  Vec3 point;
  Vec3 normal;           // towards the receiver
  float separation = 0;  // metres, negative when the shapes overlap
};

// Describes one contact. It is a plain value that may be kept after the hook returns.
struct Contact {
  Ref<Collider> own, other;
  Ref<Body> otherBody;    // null for a fixed collider
  Vec3 impulse;           // of this step, on the receiver, newton seconds
  Vec3 relativeVelocity;  // of the other against the receiver
  int count = 0;
  std::array<ContactPoint, 4> points;
};

// One world of bodies. Every scene that loads shares the main one; separate scenes have their own.
class PhysicsWorld {
 public:
  static PhysicsWorld& Main();

  // One step with all its hooks inside the call: OnStep, the solver, triggers, contacts. For worlds of separate scenes;
  // the frame steps the main one.
  void Step(float seconds);
  void Advance(float seconds);  // the same without OnStep

  Vec3 gravity{0, -9.81f, 0};
  // Off: poses set on scene objects reach the bodies only when SyncPoses is called.
  bool autoSyncPoses = true;
  void SyncPoses();

  // Whether bodies that ask for it are shown between their last two poses. On in a world that is drawn.
  bool interpolates = false;
  void ShowPosesBetweenSteps(float share);  // 0 the pose before the last step, 1 the one after it
  void ShowSolvedPoses();

  // Queries write the nearest hits first into the caller's buffer and give their count. They see triggers only when
  // asked, and never a collider that encloses the ray's start.
  bool RayCast(const Ray& ray, float distance, uint32_t layers, RayHit& hit, bool triggers = false) const;
  // Short rays that start close together, as those of a car's wheels do: like casting each, but much cheaper. The hit of
  // a ray that meets nothing has no collider.
  void RayCastParallel(std::span<const Vec3> origins, const Vec3& direction, float distance, uint32_t layers,
                       std::span<RayHit> hits) const;
  int RayCastAll(const Ray& ray, float distance, uint32_t layers, std::span<RayHit> hits,
                 bool triggers = false) const;
  bool SphereCast(const Ray& ray, float radius, float distance, uint32_t layers, RayHit& hit,
                  bool triggers = false) const;
  // Every collider that the sphere meets on its way, once each.
  int SphereCastAll(const Ray& ray, float radius, float distance, uint32_t layers,
                    std::span<RayHit> hits) const;
  int OverlapBox(const Vec3& center, const Vec3& halfSize, const Quat& rotation, uint32_t layers,
                 std::span<Ref<Collider>> found, bool triggers = false) const;
  int OverlapSphere(const Vec3& center, float radius, uint32_t layers, std::span<Ref<Collider>> found,
                    bool triggers = false) const;

  PhysicsWorld();
  ~PhysicsWorld();

  struct Native;  // of the physics library

 private:
  friend class Body;
  friend class Collider;
  void Prepare() const;  // before every query and step

  std::unique_ptr<Native> _native;
};

class Collider : public Component {
 public:
  bool isTrigger = false;
  std::shared_ptr<SurfaceMaterial> material;
  void SetTrigger(bool trigger);  // switching it on with a body inside raises OnTriggerEnter
  void SetMaterial(std::shared_ptr<SurfaceMaterial> value);

  void Rebuild();  // after a change of size

  Ref<Body> AttachedBody() const;
  Bounds WorldBounds() const;
  Vec3 ClosestPoint(const Vec3& point) const;  // on the surface, or the point itself when it lies inside
  bool RayCast(const Ray& ray, float distance, RayHit& hit) const;

  // Triggers ignore other triggers; one that is marked here is seen by them all the same (a ghost car's capsule).
  void SetSeenByTriggers(bool seen);

  void OnEnabled() override;
  void OnDisabled() override;  // raises no OnTriggerExit
  static void Describe(FieldTable& table);

  struct Native;

 protected:
  friend class Body;
  friend class PhysicsWorld;
  // Builds the shape in its object's frame, with the object's world scale applied.
  virtual std::shared_ptr<PhysicsShape> BuildShape(const Vec3& scale) const = 0;

 private:
  bool _seenByTriggers = false;
  std::shared_ptr<Native> _native;  // null while disabled
};

class BoxCollider : public Collider {
 public:
  Vec3 center, size = Vec3::One();
  void SetBox(const Vec3& newCenter, const Vec3& newSize);
  static void Describe(FieldTable& table);

 protected:
  std::shared_ptr<PhysicsShape> BuildShape(const Vec3& scale) const override;
};

class SphereCollider : public Collider {
 public:
  Vec3 center;
  float radius = 0.5f;
  static void Describe(FieldTable& table);

 protected:
  std::shared_ptr<PhysicsShape> BuildShape(const Vec3& scale) const override;
};

class CapsuleCollider : public Collider {
 public:
  enum class Axis { X, Y, Z };
  Vec3 center;
  float radius = 0.5f, height = 2;  // height includes both caps
  Axis axis = Axis::Y;
  static void Describe(FieldTable& table);

 protected:
  std::shared_ptr<PhysicsShape> BuildShape(const Vec3& scale) const override;
};

class MeshCollider : public Collider {
 public:
  std::shared_ptr<Mesh> mesh;
  bool convex = false;  // needed on moving bodies
  static void Describe(FieldTable& table);

 protected:
  std::shared_ptr<PhysicsShape> BuildShape(const Vec3& scale) const override;
};

// A rigid body that moves its object and all colliders below it. The solver updates velocity before position. There is
// no damping, gyroscopic term or limit on angular speed unless it is set here.
class Body : public Component {
 public:
  float mass = 1;
  bool useGravity = true;
  bool isKinematic = false;
  float linearDamping = 0, angularDamping = 0;  // share of the speed lost per second
  float maxAngularSpeed = 0;                    // radians per second; 0: none
  bool freezeRotation = false;
  // Between the steps its object moves evenly, one step behind the solver. Inside a step the object has the solver's pose.
  bool interpolate = false;
  bool canSleep = true;  // rests when it has hardly moved for two seconds

  Vec3 Velocity() const;         // of the centre of mass
  Vec3 AngularVelocity() const;  // radians per second
  void SetVelocity(const Vec3& velocity);
  void SetAngularVelocity(const Vec3& velocity);
  Vec3 Position() const;  // the pose that the solver has, without interpolation
  Quat Rotation() const;
  void SetPose(const Vec3& position, const Quat& rotation);  // a teleport
  void MoveTo(const Vec3& position, const Quat& rotation);   // kinematic: sweeps there in the next step

  // Centre of mass and inertia are computed from the colliders until they are set.
  Vec3 CenterOfMass() const;  // local
  void SetCenterOfMass(const Vec3& local);
  Vec3 Inertia() const;  // principal moments
  void SetInertia(const Vec3& moments);
  void ResetCenterOfMass();
  void ResetInertia();
  void SetMass(float kilograms);
  // Takes over mass, damping, limits, interpolation, centre of mass and inertia, so that it answers forces as the other does.
  void CopyDynamicsFrom(const Body& other);
  void SetKinematic(bool kinematic);
  // The axes of the world along which it may move, and about which it may turn: 1 free, 0 held. Stops what is held.
  void SetFreeAxes(const Vec3& move, const Vec3& turn);

  enum class Push {
    Force,
    Acceleration,
    Impulse,
    VelocityChange
  };  // Acceleration and VelocityChange ignore the mass
  void Add(const Vec3& push, Push kind = Push::Force);
  void AddTorque(const Vec3& push, Push kind = Push::Force);
  // Away from `center`, and weaker with the distance from it, down to nothing at `radius`.
  void AddExplosion(float strength, const Vec3& center, float radius, Push kind = Push::Force);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

  struct Native;

 private:
  friend class PhysicsWorld;
  friend class Collider;
  Vec3 _freeMove = Vec3::One(), _freeTurn = Vec3::One();
  std::optional<Vec3> _centerOfMass, _inertia;  // as set
  std::shared_ptr<Native> _native;              // null while disabled
};

}  // namespace zr
