/*
 * Decides when a car takes off from a ramp, when it has missed it, and what becomes of one that
 * leaves its landing area in the air. Enabled volumes and collision bodies enter themselves in
 * lists kept per world, which the static lookups and UpdateTick go through. ProcessEnter hands the
 * car the id of a volume, and GetVolume finds the volume for such an id among the enabled ones.
 * The trigger volumes act when a collider leaves them and ignore colliders that belong to no car.
 */
#include "race/car/jumps/car_jump_volume.h"

#include <algorithm>

#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"

namespace zr {
namespace {

struct JumpVolumes {
  std::vector<CarJumpVolume*> active;
  int layer = 0;
};
using JumpCollisions = std::vector<CarJumpCollision*>;

// Null for a collider without a body as well as for a body that is no car, so callers have one
// check to make.
Ref<CarController> CarOf(Collider& collider) {
  Ref<Body> body = collider.AttachedBody();
  return body ? body->Get<CarController>() : Ref<CarController>();
}

}  // namespace

const std::vector<CarJumpVolume*>& CarJumpVolume::ActiveInstances() {
  return WorldState<JumpVolumes>().active;
}
int CarJumpVolume::Layer() { return WorldState<JumpVolumes>().layer; }

CarJumpVolume* CarJumpVolume::GetVolume(int id) {
  for (CarJumpVolume* volume : ActiveInstances())
    if (volume->id == id) return volume;
  return nullptr;
}

void CarJumpVolume::OnCreated() {
  // Layer 0 stands for not yet known. The first volume on another layer sets it, and later ones
  // leave it alone.
  if (Layer() == 0) WorldState<JumpVolumes>().layer = Object().layer;
}

void CarJumpVolume::OnEnabled() {
  // In a network race a secondary volume switches its object off before it gets an id or a place
  // in the list.
  if (UNetwork::IsConnected() && primaryVolume) return Object().SetActive(false);
  _collider = Get<Collider>();
  constexpr int firstOwnId = 1000;  // behind all ramps of a track
  // With 3 volumes active the next one without an id becomes 1003. It keeps that number when it is
  // enabled again, since its id is no longer 0.
  if (id == 0) id = firstOwnId + static_cast<int>(ActiveInstances().size());
  WorldState<JumpVolumes>().active.push_back(this);
}

void CarJumpVolume::OnDisabled() { std::erase(WorldState<JumpVolumes>().active, this); }

bool CarJumpVolume::Overlaps(const Vec3& center, const Vec3& halfSize, const Quat& rotation) const {
  // At most 20 colliders are looked at, all on this volume's own layer: the mask for layer 9 is
  // 512.
  std::array<Ref<Collider>, 20> found;
  int count =
      Object().InScene().Physics().OverlapBox(center, halfSize, rotation, 1u << Object().layer, found, true);
  return std::find(found.begin(), found.begin() + count, _collider) != found.begin() + count;
}

void CarJumpVolume::ProcessEnter(CarController& car) {
  const JumpSpline& launch = *spline;
  Vec3 up = launch.Object().Up();
  float angle = SignedAngle(car.State().physics.forward, launch.Object().Forward(), up);
  const CarNetworkProcessor& processor = car.NetworkProcessor();
  // The engine's speed and the speed along the car's nose differ by more than 10 when the wheels
  // spin or the car slips sideways.
  bool isSliding = std::fabs(processor.Engine_SpeedInMps() - processor.CarPhysics_ForwardSpeed()) > 10;
  // A car that slides into the ramp more than 45 degrees off its direction is destroyed. One that
  // is drifting or already in the air is spared.
  if (car.Destructible()->IsAlive() && !car.IsInTheAir() && !car.IsDrifting() && std::fabs(angle) > 45 &&
      isSliding)
    TellOthers([&] {
      CollisionProcessor::Instance()->Kill(car.GetCollidable(), *car.GetCollidable(), _position, Vec3::Up(),
                                           CarHitDirection::None, DamageType::Collision);
    });

  // A car outside this ramp's entry angle may still fit the primary volume's, and then jumps with
  // that one's id. If neither fits, no jump volume is set.
  if (launch.IsInsideEntryAngle(car))
    car.SetJumpVolume(id);
  else if (!launch.isPrimary && primaryVolume && primaryVolume->spline->IsInsideEntryAngle(car))
    car.SetJumpVolume(primaryVolume->id);
}

void CarJumpVolume::Describe(FieldTable& table) {
  table.Field("id", &CarJumpVolume::id).Field("spline", &CarJumpVolume::spline);
  table.Field("orientOnSplineDirection", &CarJumpVolume::orientOnSplineDirection);
  table.Field("trick", &CarJumpVolume::trick).Field("tricksCount", &CarJumpVolume::tricksCount);
  table.Field("processSplineOffset", &CarJumpVolume::processSplineOffset);
  table.Field("isScoringJumpCollider", &CarJumpVolume::isScoringJumpCollider);
  table.Field("primaryVolume", &CarJumpVolume::primaryVolume);
}
template struct Registered<CarJumpVolume>;

void CarJumpCollision::Init(CarController& car, BoxCollider& collider) {
  _car = car;
  _collider = collider;
  collider.SetEnabled(false);
}

void CarJumpCollision::OnEnabled() { WorldState<JumpCollisions>().push_back(this); }
void CarJumpCollision::OnDisabled() { std::erase(WorldState<JumpCollisions>(), this); }

void CarJumpCollision::UpdateTick() {
  const JumpCollisions& all = WorldState<JumpCollisions>();
  // Goes by index and reads the size anew each time, as switching colliders could change the list,
  // and an iterator would not survive its growth.
  for (size_t i = 0; i < all.size(); ++i) all[i]->Process();
}

void CarJumpCollision::Process() {
  bool isLanding = _car && _car->IsInTheAir() && _car->State().physics.traceRoad;
  // Touches the collider only when the state changes, not in every physics step.
  if (_collider && _collider->IsEnabled() != isLanding) _collider->SetEnabled(isLanding);
}
template struct Registered<CarJumpCollision>;

void CarJumpExitValidationVolume::OnTriggerExit(Collider& other) {
  Ref<CarController> car = CarOf(other);
  if (!car || !car->IsInTheAir() || !car->State().physics.traceRoad) return;
  // A pure client does not destroy the car itself. It only puts its own player back on the track,
  // and only once his race has ended.
  if (UNetwork::IsPureClient()) {
    if (car->IsPlayer() && car->Player() && car->Player()->isRaceEnded)
      Race::Debug_ResetPlayerAtNearestSpawnPoint(*car->Player(), true);
    return;
  }
  // The shield goes first, then the damage takes all the hit points that are left.
  car->Destructible()->ActivateShield(false);
  car->Destructible()->DoDamage(car->Destructible()->Hp());
}
template struct Registered<CarJumpExitValidationVolume>;

void CarJumpMissVolume::OnTriggerExit(Collider& other) {
  Ref<CarController> car = CarOf(other);
  if (car && !car->IsInTheAir()) car->NetworkProcessor().CarPhysics_FailJumpEntry();
}
template struct Registered<CarJumpMissVolume>;

}  // namespace zr
