/*
 * Decides whether a car sets off a mine and what the blast does to it. Ambient cars are killed in
 * the owner's name, others are blasted, and the manager then removes the mine.
 */
#include "race/gameplay/pickup_abilities/mine.h"

#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/pickup_abilities/mines_manager.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

// A mine without an owner spares nobody. With an owner, a car without a driver is spared, which is
// why ambient traffic has to be tested before this is asked.
bool Mine::Spares(const CarController& car) const {
  const Ref<Participant> driver = car.Player();
  return owner && (!driver || driver->isNotPlayable || driver == owner || car.InGhostMode() ||
                   AreTeamMates(driver->team, owner->team));
}

// A client only shows the explosion, and waits for the race server to remove the mine.
void Mine::OnTriggerEnter(Collider& other) {
  constexpr float upwardImpulse = 30;
  const Ref<CarController> car = other.Get<CarController>();
  if (!car || (!car->IsStatist() && Spares(*car))) return;
  Upward<CarVfx>::Get().ActivateMineExplosion(*car);
  if (UNetwork::IsPureClient()) return;

  if (car->IsStatist()) {
    const Ref<CarController> ownersCar = owner ? owner->currentCarController : nullptr;
    CollisionProcessor::Instance()->Kill(
        ownersCar ? ownersCar->GetCollidable() : nullptr, *car->GetCollidable(), car->Object().Position(),
        car->Object().Up() * upwardImpulse, CarHitDirection::None, DamageType::Collision);
  } else {
    car->BlastedByMine();
  }
  // Comes last, because it hands this very mine back to the pool.
  MinesManager::Instance()->DestroyMine(index);
}

template struct Registered<Mine>;

}  // namespace zr
