/*
 * Gives a pooled object the shape, mass and motion of a real car and records the other targets
 * that it touches. Setup may run on the same object again and again: it reuses the colliders and
 * body and drops the old notes. Contacts are then collected while the manager steps the scene,
 * each with the step that the manager has set.
 */
#include "race/gameplay/prediction/collision_prediction_target.h"

#include "foundation/objects/object_extensions.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/capsule_copy.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"

namespace zr {

namespace {

void CopyCapsule(const CapsuleCollider& from, SceneObject& to) {
  CapsuleCollider& capsule =
      to.Get<CapsuleCollider>() ? *to.Get<CapsuleCollider>() : to.Add<CapsuleCollider>();
  CopyCapsuleShape(from, capsule);
}

}  // namespace

// Like the car, it meets other cars with one capsule and the walls with a second.
void CollisionPredictionTarget::Setup(CarController& car) {
  const CarPhysics& physics = car.Physics();
  const Body& original = *physics.Rigidbody();
  SceneObject& own = Object();
  _car = car.GetCollidable();
  _collisions.clear();
  own.name = car.Name();
  own.SetPose(original.Position(), original.Rotation());
  CopyCapsule(*physics.CarCollider(), own);
  if (physics.WallCollider())
    CopyCapsule(*physics.WallCollider(),
                own.ChildCount() > 0 ? own.Child(0) : SceneObject::Create("WallCollider", own));

  Body& body = *GetOrCreate<Body>(this);
  body.useGravity = false;
  body.SetMass(original.mass);
  body.SetInertia(original.Inertia());
  own.SetActive(true);
  // Only the speed along the nose is taken over, so sideways drift is left out, and a negative
  // speed makes the copy roll backwards.
  body.SetVelocity(own.Forward() * car.CurrentSpeedMs());
}

void CollisionPredictionTarget::OnContactBegin(const Contact& contact) {
  const SceneObject& other = OtherObjectOf(contact);
  // Walls carry no target and are passed over. Both poses are stored by value, because the copies
  // move on in the steps that follow.
  if (const Ref<CollisionPredictionTarget> target = other.Get<CollisionPredictionTarget>())
    _collisions.push_back({step,
                           contact,
                           target->_car,
                           {Object().Position(), Object().Rotation()},
                           {other.Position(), other.Rotation()}});
}

}  // namespace zr
