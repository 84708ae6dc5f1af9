/*
 * Finds the gameplay identity behind a collider or an object, and passes physics contacts on to
 * the CollisionProcessor. OnCreated gathers the object's components and enters a car's collider in
 * one index; OnEnabled and OnDisabled keep the object in the other. The contact methods look up
 * their counterpart in that second index through CanProcessCollision, so an object that is not
 * enabled takes no part. Both indexes belong to the world state and are swept when static
 * resources are cleared.
 */
#include "race/gameplay/collidables/collidable.h"

#include <unordered_map>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/collidables/collision_receiver.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/component_abilities/car_ability.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/pickups/power_up_receiver.h"

namespace zr {

namespace {

// Keys are lives, which are never used again, so an entry can't be taken for that of a later object.
struct CollidableIndex {
  std::unordered_map<uint64_t, Ref<Collidable>> byCarCollider, byObject;
};

uint64_t IndexKey(const Living& living) {
  // The generation is widened to 64 bits before the shift and fills the upper half: generation 1
  // and slot 5 give 4294967301.
  return uint64_t{living.Life().generation} << 32 | living.Life().slot;
}

Ref<Collidable> LookUp(const std::unordered_map<uint64_t, Ref<Collidable>>& index, const Living& key) {
  const auto found = index.find(IndexKey(key));
  return found == index.end() ? Ref<Collidable>() : found->second;
}

// The constant is there for its initialiser, which subscribes the sweep.
const auto indexEndsWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&Collidable::ClearStaticResources);

}  // namespace

Ref<Collidable> Collidable::GetCarCollidable(const Collider& collider) {
  // A disabled car is still found by its collider, since OnDisabled removes only the entry by
  // object.
  return LookUp(WorldState<CollidableIndex>().byCarCollider, collider);
}

Ref<Collidable> Collidable::GetCollidableByGameObject(const SceneObject& object) {
  return LookUp(WorldState<CollidableIndex>().byObject, object);
}

void Collidable::RegisterCarCollider(const Collider& collider) {
  // An existing entry is left alone, so the first car keeps the collider and the second is only
  // reported.
  if (!WorldState<CollidableIndex>().byCarCollider.emplace(IndexKey(collider), this).second)
    LogError("The collider of {0} is already registered for a car", collider.Name());
}

// Entries of cars that survive the scene stay.
void Collidable::ClearStaticResources() {
  CollidableIndex& index = WorldState<CollidableIndex>();
  // A Ref tests false once its object is gone, and just those entries are dropped.
  for (auto* entries : {&index.byCarCollider, &index.byObject})
    std::erase_if(*entries, [](const auto& entry) { return !entry.second; });
}

// The components are looked up once, so one added later goes unnoticed; only the body can be
// replaced, through SetRigidbody.
void Collidable::OnCreated() {
  _damageDealer = Get<DamageDealer>();
  _destructible = Get<GameplayDestructible>();
  _rigidbody = Get<Body>();
  _carController = Get<CarController>();
  _carPhysics = Get<CarPhysics>();
  _powerUpReceiver = Get<PowerUpReceiver>();
  _boxCollider = Get<BoxCollider>();
  _collisionParam = Get<CollisionParam>();
  _wall = Get<Wall>();
  _shieldAbility = Get<ICarShieldAbility>();
  _obstacle = Get<DestructibleObstacle>();

  // A car needs a collider on its own object. Any further ones have to be handed to
  // RegisterCarCollider separately.
  if (_carController) RegisterCarCollider(*Get<Collider>());
  if (!_wall) return;
  // A material chosen by hand is kept. A surface other than air, concrete or metal leaves it at
  // Default.
  if (material == MaterialType::Default) material = GetMaterialTypeFromSurface(_wall->surfaceType);
  if (size == SizeType::Default) size = SizeType::Big;
}

void Collidable::OnEnabled() {
  // With two on one object, the first to be enabled is the one that contacts find.
  if (!WorldState<CollidableIndex>().byObject.emplace(IndexKey(Object()), this).second)
    LogError("{0} has more than one Collidable", Name());
}

void Collidable::OnDisabled() { WorldState<CollidableIndex>().byObject.erase(IndexKey(Object())); }

bool Collidable::IsPlayerCar() const { return _carController && _carController->IsPlayer(); }
Ref<Participant> Collidable::Driver() const {
  return _carController ? _carController->Player() : Ref<Participant>();
}
// An object without a destructible is neither alive nor destroyed, so the two are not opposites.
bool Collidable::IsAlive() const { return _destructible && _destructible->IsAlive(); }
bool Collidable::IsOneHit() const {
  return _destructible && _destructible->destructionModifier.isOneHitDestruction;
}
bool Collidable::IsShieldActive() const {
  // This asks for the power-up only; the shield ability of the car is not considered.
  return _powerUpReceiver && _powerUpReceiver->IsActive(PowerUpReward::Shield);
}

Collidable::MaterialType Collidable::GetMaterialTypeFromSurface(Wall::SurfaceType surface) {
  switch (surface) {
    case Wall::SurfaceType::Air: return MaterialType::Air;
    case Wall::SurfaceType::Concrete: return MaterialType::Concrete;
    case Wall::SurfaceType::Metal: return MaterialType::Metal;
    default: return MaterialType::Default;
  }
}

// --- contacts: each is reported to both objects, and the processor resolves the pair once ---

bool Collidable::IsCollisionParticipantTrapped(const Collidable& lhs, const Collidable& rhs) {
  // An object of type Car must have a CarController, which is used here without a check. A
  // HeavyCar does not count as a car here.
  auto isTrapped = [](const Collidable& one) { return one.IsCar() && one._carController->IsCarTrapped(); };
  return isTrapped(lhs) || isTrapped(rhs);
}

Ref<Collidable> Collidable::CanProcessCollision(const SceneObject& other) const {
  if (!CollisionProcessor::Instance()) return {};
  const Ref<Collidable> found = GetCollidableByGameObject(other);
  // One trapped car is enough to drop the contact for both sides.
  return found && !IsCollisionParticipantTrapped(*this, *found) ? found : Ref<Collidable>();
}

void Collidable::OnContactBegin(const Contact& contact) {
  const Ref<Collidable> other = CanProcessCollision(OtherObjectOf(contact));
  if (!other) return;
  CollisionProcessor& processor = *CollisionProcessor::Instance();
  // A wreck that touches one of these types is marked for instant removal, and the collision
  // itself is not resolved.
  if (IsDestroyed() && _destructible->destructionModifier.IsInstantRemoveTarget(other->type)) {
    _destructible->destructionModifier.SetInstantRemove(true);
  } else {
    processor.ResolveCollision(*this, *other, contact);
    // Resolving may have destroyed the other object, which empties the Ref, so it is tested again
    // here and below.
    if (other) processor.CarPairs().ResolveCarColisionEnter(*this, *other);
  }

  if (!IsCar() || !other) return;
  // Each of two cars gets its own call, with itself as the first. Against a wreck there is no
  // reaction.
  if (other->IsCar() && other->IsAlive()) {
    processor.ProcessCollisionReactionExperimental(contact, *this, *other);
  } else if (other->type == CollidableType::BounceWall) {
    _carController->NetworkProcessor().CarCollisionProcessor_SynchronizeRbModel();
    // An object of type BounceWall needs a Wall beside its Collidable.
    processor.ProcessWallCollisionEffects(*_carController, *other->_wall, contact);
  }
}

void Collidable::OnContactStay(const Contact& contact) {
  if (!IsCar()) return;
  const Ref<Collidable> other = CanProcessCollision(OtherObjectOf(contact));
  if (!other) return;
  CollisionProcessor& processor = *CollisionProcessor::Instance();
  // Registered for whatever the car touches, wrecks and obstacles included, before the special
  // cases below.
  processor.Register().RegisterCollision(*this, *other, contact);
  if (other->IsCar() && other->IsAlive()) {
    processor.ProcessCollisionReactionExperimental(contact, *this, *other);
  } else if (other->type == CollidableType::BounceWall) {
    processor.UpdateCarWallCollision(*this, *other, contact);
    _carController->NetworkProcessor().CarCollisionProcessor_SynchronizeRbModel();
  }
}

// Unlike a lasting contact, the end is passed on by objects that are not cars too.
void Collidable::OnContactEnd(const Contact& contact) {
  const Ref<Collidable> other = CanProcessCollision(OtherObjectOf(contact));
  if (!other) return;
  CollisionProcessor& processor = *CollisionProcessor::Instance();
  processor.ResolveCollisionExit(*this, *other);
  processor.CarPairs().ResolveCarColisionExit(*this, *other);
}

void Collidable::Describe(FieldTable& table) {
  table.Field("type", &Collidable::type).Field("material", &Collidable::material);
  table.Field("size", &Collidable::size).Field("obstacleType", &Collidable::obstacleType);
  table.Priority(-800);  // before those who ask it
}
template struct Registered<Collidable>;
template struct Registered<CollisionReceiver>;

}  // namespace zr
