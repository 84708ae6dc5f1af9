/*
 * Finds by ray casts when a paw lands on the road, and leaves a burning print there. A landing
 * raises a static notification, which the controller answers with a burst of particles and a
 * damage volume from the pool. The volume calls back for a collider that stays in it, which deals
 * the damage, and again at its deactivation, when the controller takes its handlers off.
 */
#include "race/creatures/phantom_dog/phantom_dog_footprints.h"

#include <utility>

#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/component_abilities/car_ability_damage_volume.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/track/road.h"

namespace zr {

template struct Registered<PhantomDogFootTrailActivator>;
template struct Registered<PhantomDogFootprintController>;

// Neither the paw nor the road has a body, so no trigger event would come.
void PhantomDogFootTrailActivator::OnLateFrame() {
  const float radius = collider->radius;
  // The ray spans the sphere from top to bottom: with a radius of 0.1 it starts 0.1 above the paw
  // and ends 0.1 below. Starting above also finds the road when the paw has sunk in a little.
  const Ray down{Object().Position() + Vec3::Up() * radius, -Vec3::Up()};
  RayHit hit;
  const bool isOnRoad = PhysicsWorld::Main().RayCast(down, 2 * radius, Road::LayerMask(), hit);
  // The exchange stores the new state and yields the old one, so only the change from air to road
  // reports; a resting paw leaves no further prints.
  if (!std::exchange(_isOnRoad, isOnRoad) && isOnRoad) onFootOnRoad.SafetyInvoke(*this);
}

void PhantomDogFootTrailActivator::Describe(FieldTable& table) {
  table.Field("collider", &PhantomDogFootTrailActivator::collider);
}

void PhantomDogFootprintController::OnStarted() {
  _damageDealer = Get<DamageDealer>();
  PhantomDogFootTrailActivator::onFootOnRoad.Add(this, &PhantomDogFootprintController::SpawnFootPrint);
}

void PhantomDogFootprintController::Activate(bool state) const {
  for (const Ref<PhantomDogFootTrailActivator>& foot : foots) foot->SetEnabled(state);
}

void PhantomDogFootprintController::SpawnFootPrint(PhantomDogFootTrailActivator& foot) {
  constexpr int particles = 10;
  const Vec3 place = foot.Object().Position();
  footprintEmitter->Object().SetPosition(place);
  // Set before Emit, since particles take their lifetime when they are born. The volume gets the
  // same one, so that sight and damage match.
  footprintEmitter->startLifetime = footprintLifetime;
  footprintEmitter->Emit(particles);

  CarAbilityDamageVolume& volume = *SceneObjectPool::Create(damageVolumePrefab);
  volume.lifeTime = footprintLifetime;
  volume.Setup();
  volume.Object().SetPose(place, {});
  volume.onDamageVolumeStay.Add(this, &PhantomDogFootprintController::OnDamageVolumeStay);
  volume.onDamageVolumeDeactivate.Add(this, &PhantomDogFootprintController::OnDamageVolumeDeactivate);
}

void PhantomDogFootprintController::OnDamageVolumeStay(Collider& other) const {
  // Scaled from seconds to one physics step: 5 per second at a step of 0.02 s takes 0.1 for each
  // call.
  if (const Ref<Collidable> car = Collidable::GetCarCollidable(other))
    car->Destructible()->DoDamage(footprintDamagePerSecond * Time::Step(), _damageDealer, DamageType::Trap);
}

void PhantomDogFootprintController::OnDamageVolumeDeactivate(CarAbilityDamageVolume& volume) {
  // The volume is pooled and may serve a later print; handlers left on it would then deal the
  // damage twice.
  volume.onDamageVolumeStay.Remove(this, &PhantomDogFootprintController::OnDamageVolumeStay);
  volume.onDamageVolumeDeactivate.Remove(this, &PhantomDogFootprintController::OnDamageVolumeDeactivate);
}

void PhantomDogFootprintController::Describe(FieldTable& table) {
  using T = PhantomDogFootprintController;
  table.Field("damageVolumePrefab", &T::damageVolumePrefab).Field("footprintEmitter", &T::footprintEmitter);
  table.Field("footprintDamagePerSecond", &T::footprintDamagePerSecond);
  table.Field("footprintLifetime", &T::footprintLifetime).Field("foots", &T::foots);
}

}  // namespace zr
