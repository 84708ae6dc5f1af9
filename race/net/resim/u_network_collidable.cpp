/*
 * Turns the contacts of a sample's body into changes of that sample's state. ProcessContact first
 * binds the car's network processor to the state, then sends the contact to the car branch if the
 * other object has a UNetworkCollidable too, and otherwise to the wall branch, which reacts to
 * bounce walls alone.
 */
#include "race/net/resim/u_network_collidable.h"

#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/net/resim/sample.h"

namespace zr {

void UNetworkCollidable::ProcessContact(const Contact& contact, bool isFirst) {
  if (!sample || !sample->Car()) return;
  // Held until the return, so both branches run inside it: the car branch hands on no state of its
  // own.
  const ScopedStateBinding binding(sample->Car()->NetworkProcessor(), sample->State());
  if (const Ref<UNetworkCollidable> other = OtherObjectOf(contact).Get<UNetworkCollidable>())
    ProcessCarContact(contact, *other->sample);
  else
    ProcessWallContact(contact, isFirst);
}

void UNetworkCollidable::ProcessCarContact(const Contact& contact, UNetworkPhysics::Sample& other) {
  if (!other.Car()) return;
  CarController& car = *sample->Car();
  // These are the poses of the two samples' bodies, not of the cars whose physics go along with
  // them.
  const PredictionTransform myTransform{Object().Position(), Object().Rotation()};
  const PredictionTransform otherTransform{other.Object().Position(), other.Object().Rotation()};
  const CarHitDirection side = HitDirectionProcessor::HitDirectionExtended(
      car.Physics(), other.Car()->Physics(), FirstPointOf(&contact), Normalized(contact.impulse),
      &myTransform, &otherTransform);
  CollisionProcessor::ProcessCollisionReaction(contact, car, side);
}

void UNetworkCollidable::ProcessWallContact(const Contact& contact, bool isFirst) {
  const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance();
  const Ref<Collidable> other = Collidable::GetCollidableByGameObject(OtherObjectOf(contact));
  if (!collisions || !other || other->type != CollidableType::BounceWall) return;
  CarController& car = *sample->Car();
  const Wall& wall = *other->GetWall();
  // A wall is resolved at the first contact only, and not if the car already counts as colliding
  // with this wall's id. The effects below run at each contact with a bounce wall.
  if (isFirst && !car.NetworkProcessor().CarCollisionProcessor_IsCollidingWithWall(wall.id))
    collisions->ResolveWallCollisionPrediction(car, contact);
  CollisionProcessor::ProcessWallCollisionEffects(car, wall, contact, &sample->State());
  car.NetworkProcessor().CarCollisionProcessor_SynchronizeRbModel();
}

template struct Registered<UNetworkCollidable>;

}  // namespace zr
