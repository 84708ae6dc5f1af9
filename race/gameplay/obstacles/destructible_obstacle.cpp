/*
 * Throws a standing prop when a car touches it, has damage destroy it, and brings it back. A touch
 * arrives through OnTriggerEnter while the prop is a trigger, or through OnContactBegin once it is
 * solid, and both lead to TouchByCar, which deals the damage, marks the break and throws.
 * AfterBreak then steers the fall for as long as _isBroken holds and the body exists.
 * OnAfterDestructed hides the prop and lets its delayed action wait. Respawn puts it back at the
 * noted pose, and Reset undoes what the break changed.
 */
#include "race/gameplay/obstacles/destructible_obstacle.h"

#include <ranges>

#include "foundation/containers/containers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_layers.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/obstacles/override_obstacle_behaviour.h"

namespace zr {

namespace {

// Destroyed obstacles that wait for their delayed action. One more makes the oldest come back at once.
struct WaitingObstacles {
  // An obstacle isn't taken out when it comes back, so an entry may stand again already.
  // RespawnIfWaiting leaves such a one alone.
  RingBuffer<Ref<DestructibleObstacle>> ring{8};
};

const auto obstaclesEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&DestructibleObstacle::ClearStaticResources);

}  // namespace

ObstacleType ToObstacleType(DestructibleObstacleType type) {
  using enum DestructibleObstacleType;
  // None and every value without a case end as Unknown.
  switch (type) {
    case Column:
    case LightPost:
    case PedestrianLight:
    case SignOneWay:
    case TrafficLight: return ObstacleType::Pillar;
    case Firehydrant:
    case Roadworkstick: return ObstacleType::Barrier;
    case Pot: return ObstacleType::Furniture;
    case MailBoxBlue:
    case MailBoxGreen: return ObstacleType::ConnectionObject;
    default: return ObstacleType::Unknown;
  }
}

ObstacleType DestructibleObstacle::GetObstacleType() const {
  // A type set on the sender wins; the prop's own type counts only when the sender has None.
  return Sender().obstacleType != ObstacleType::None ? Sender().obstacleType : ToObstacleType(type);
}

int DestructibleObstacle::Layer() { return Layers::Find("Obstacles"); }
void DestructibleObstacle::ClearStaticResources() { WorldState<WaitingObstacles>().ring.Clear(); }

// --- standing ---

void DestructibleObstacle::OnCreated() {
  if (undamageable) ActivateShield(true);
  GameplayDestructible::OnCreated();
  // Looked up once, so a listener that is added to the object later isn't called.
  _onBrokenObstacleListeners = Object().GetAll<IOnBrokenObstacleListener>();
  _onRestoreObstacleListeners = Object().GetAll<IOnRestoreObstacle>();
  _rigidbody = Get<Body>();
  _localPosition = Object().LocalPosition();
  _localRotation = Object().LocalRotation();
  NoteSpawnPose();
  for (const Ref<DestructibleObstacle>& joined : joinedObstacles) {
    // Has to be marked before SetSolid, which switches the collider off only for a child.
    joined->_isChild = true;
    joined->SetSolid(false);
  }
  Object().layer = Layer();
}

void DestructibleObstacle::OnStarted() {
  GameplayDestructible::OnStarted();
  // Noted again, because the prop may have been moved between its creation and its start.
  NoteSpawnPose();
}

void DestructibleObstacle::NoteSpawnPose() {
  _spawnPosition = Object().Position();
  _spawnRotation = Object().Rotation();
}

void DestructibleObstacle::ResetLocalTransform() {
  // The local pose goes first: NoteSpawnPose reads the world pose that results from it.
  Object().SetLocalPose(_localPosition, _localRotation);
  NoteSpawnPose();
  for (const Ref<DestructibleObstacle>& joined : joinedObstacles) joined->ResetLocalTransform();
}

void DestructibleObstacle::OnEnabled() {
  // Reset comes before the listeners, so that they find the prop whole.
  Reset();
  for (const Ref<IOnRestoreObstacle>& listener : _onRestoreObstacleListeners)
    if (listener) listener->OnRestore();
}

void DestructibleObstacle::Reset() {
  StopAllRoutines();
  _isBroken = false;
  _breakTime = -1;
  // Takes back the scale that OnContactEnd has set.
  if (const Ref<CollisionParam> param = Sender().GetCollisionParam()) param->scaleDamage = 1;
  SetActiveSafe(shadow, true);
  // Removed at once: while a body is there, ValidateRigidbody does nothing, and the next touch
  // would not make the prop solid.
  if (_rigidbody && !notValidateRigidbody) DestroyNow(Ref<Component>(_rigidbody));
  SetSolid(false);
}

// Only the parent of joined props can be touched while they stand.
void DestructibleObstacle::SetSolid(bool solid) {
  if (notValidateCollider) return;
  Collider& collider = *Get<Collider>();
  collider.SetTrigger(!solid);
  if (_isChild) collider.SetEnabled(solid);
}

void DestructibleObstacle::ValidateRigidbody() {
  constexpr float lightMass = 0.01f;  // kilograms: a car doesn't feel it
  // With a body already there a repeated call changes nothing, so Break may call this at every
  // touch.
  if (_rigidbody || notValidateCollider) return;
  _rigidbody = Object().Add<Body>();
  _rigidbody->SetMass(reduceCarSpeedOnCollision ? Sender().GetCollisionParam()->mass : lightMass);
  _rigidbody->angularDamping = 0.01f;
  _rigidbody->interpolate = true;
  Sender().SetRigidbody(_rigidbody);
  SetSolid(true);
}

// --- breaking ---

void DestructibleObstacle::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (car && !(ignoreStatists && car->GetCarController()->IsStatist())) Break(*car->GetCarController());
}

void DestructibleObstacle::Break(CarController& car) {
  // The body has to exist first, as TouchByCar throws only a prop that has one.
  ValidateRigidbody();
  TouchByCar(car);
}

// The damage destroys it offline and on the race server. On a client it is only thrown.
void DestructibleObstacle::TouchByCar(CarController& car) {
  // An undamageable prop never becomes broken, so each touch restarts its time and shakes the
  // camera again.
  if (!_isBroken) {
    _breakTime = Time::StepNow();
    flight.PlayCameraShake(car);
  }
  if (IsAlive()) {
    if (_rigidbody) _rigidbody->useGravity = true;
    // The damage equals all remaining hit points, so a single touch is meant to be enough.
    if (const Ref<DamageDealer> dealer = car.Get<DamageDealer>())
      DoDamage(Hp(), dealer, DamageType::Collision);
  }
  // A broken prop that is touched again gets as far as the damage, but isn't broken or reported
  // twice.
  if (_isBroken) return;

  // Comes before the throw, which weighs the prop's mass against the car's and so needs the mass
  // set here.
  BreakProper(car);
  onBreak.SafetyInvoke();
  if (_rigidbody) {
    SlowDown(car);
    AddThrowImpulse(car);
    // Joined props get a body and a throw, but no BreakProper: their own _isBroken stays false
    // until a car touches them directly.
    for (const Ref<DestructibleObstacle>& joined : joinedObstacles) {
      if (joined->_isBroken) continue;
      joined->ValidateRigidbody();
      if (joined->_rigidbody) joined->_rigidbody->SetKinematic(false);
      joined->AddThrowImpulse(car);
    }
  }
  onObstacleBreakByCar.SafetyInvoke(car, type);
}

void DestructibleObstacle::BreakProper(CarController& car) {
  // Leaving _isBroken false lets TouchByCar throw the prop anew at every touch.
  if (undamageable) return;
  // Set before the routine starts, because its loop runs only while this is true.
  _isBroken = true;
  if (Object().IsActiveInHierarchy()) StartRoutine(AfterBreak());
  if (_rigidbody) {
    _rigidbody->SetKinematic(false);
    // A light prop weighs next to nothing when it is struck and gets real weight for its flight: a
    // collision mass of 40 with a scale of 0.5 makes 20.
    if (const Ref<CollisionParam> param = Sender().GetCollisionParam())
      _rigidbody->SetMass(param->mass * scaleMassAndDamageAfterBroken);
  }
  SetActiveSafe(shadow, false);
  for (const Ref<IOnBrokenObstacleListener>& listener : _onBrokenObstacleListeners)
    if (listener) listener->OnBroken(*this, car);
}

// The stronger the engine, the less speed the car loses.
void DestructibleObstacle::SlowDown(CarController& car) const {
  if (!reduceCarSpeedOnCollision || _isChild || scaleCarSpeed >= 1) return;
  CarNetworkProcessor& processor = car.NetworkProcessor();
  // With a power factor of 1000, an engine power of 750 gives a weakness of 0.25. At 20 m/s and a
  // scaleCarSpeed of 0.4 the car loses 0.25 * 20 * 0.4 = 2 m/s. From 1000 upwards it loses
  // nothing.
  const float weakness =
      Clamp01(1 - processor.Engine_Power() / GameplaySettings::CarDynamics().powerFactorObstacles);
  processor.EngineSpeedExternal_Add(-weakness * car.CurrentSpeedMs() * scaleCarSpeed);
}

void DestructibleObstacle::AddThrowImpulse(const CarController& car) {
  if (!_rigidbody) return;
  // The throw adds to the velocity, so the old motion is cleared first; otherwise a prop hit in
  // flight would keep it on top of the new throw.
  _rigidbody->SetVelocity({});
  _rigidbody->SetAngularVelocity({});
  flight.AddThrowImpulse(*_rigidbody, car);
}

// --- flying ---

float DestructibleObstacle::SecondsSinceBreak() const {
  // Means something only after a touch by a car. Callers check _isBroken or _breakTime first,
  // since with -1 the result would be far too large.
  return static_cast<float>(Time::StepNow() - _breakTime);
}

void DestructibleObstacle::OnContactBegin(const Contact& contact) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(*contact.other);
  if (car) TouchByCar(*car->GetCarController());
  // The touch that breaks the prop has just thrown it in TouchByCar; zero seconds have passed, so
  // it isn't thrown twice. A hit 0.3 seconds after the break gets through and throws it again.
  // Later throws don't move _breakTime, so the grace follows only the break.
  if (!_isBroken || !_rigidbody || SecondsSinceBreak() < ObstacleFlight::graceSeconds) return;
  if (car)
    AddThrowImpulse(*car->GetCarController());
  else
    flight.ProcessRoadBouncing(*_rigidbody, SecondsSinceBreak());
}

void DestructibleObstacle::OnContactStay(const Contact& contact) {
  // A joined prop that no car has touched itself still has a _breakTime of -1 and isn't pushed.
  if (_breakTime < 0 || undamageable || !_rigidbody) return;
  if (const Ref<Collidable> car = Collidable::GetCarCollidable(*contact.other))
    ObstacleFlight::PushAside(*_rigidbody, car->Object(), SecondsSinceBreak());
}

void DestructibleObstacle::OnContactEnd(const Contact&) {
  // Happens when any contact ends, not just one with a car. The contact that broke the prop
  // therefore still counts in full, and later ones by the scale until Reset.
  if (const Ref<CollisionParam> param = Sender().GetCollisionParam())
    param->scaleDamage = scaleMassAndDamageAfterBroken;
}

// Outside an override volume the drag grows during the first second, so that the prop doesn't fly far.
Routine DestructibleObstacle::AfterBreak() {
  constexpr float firstDrag = 0.25f, lastDrag = 0.75f;
  // Searched once, where the prop breaks: flying into or out of a volume later changes nothing.
  const Ref<OverrideObstacleBehaviour> volume = FindOverride();
  if (volume && _rigidbody) volume->ApplyDrag(*_rigidbody);
  const float gravityFactor = volume ? volume->gravityFactor : flight.gravityMultiplier;
  while (_isBroken && _rigidbody) {
    // 0.25 at the break and 0.5 half a second later. Inside a volume the drag from ApplyDrag
    // stays.
    if (!volume) _rigidbody->linearDamping = Lerp(firstDrag, lastDrag, SecondsSinceBreak());
    // The body already falls with normal gravity, so only the difference is added: a factor of 1.5
    // adds half of it, 1 adds nothing, and 0 cancels it.
    _rigidbody->Add(Object().InScene().Physics().gravity * (gravityFactor - 1), Body::Push::Acceleration);
    co_await EndOfStep();
  }
}

// Override volumes lie on the cars' layer.
Ref<OverrideObstacleBehaviour> DestructibleObstacle::FindOverride() const {
  // Spares the physics query when no volume is enabled.
  if (!OverrideObstacleBehaviour::HaveInstances()) return {};
  std::array<Ref<Collider>, 20> found;
  const int count =
      Object().InScene().Physics().OverlapBox(Object().Position(), Get<Collider>()->WorldBounds().extents,
                                              Object().Rotation(), CarLayers::LayerMask(), found, true);
  // Only the first count entries were filled by the query. The first enabled volume among them
  // wins.
  for (const Ref<Collider>& collider : found | std::views::take(count))
    if (const Ref<OverrideObstacleBehaviour> volume = OverrideObstacleBehaviour::Check(*collider))
      return volume;
  return {};
}

// --- coming back ---

void DestructibleObstacle::OnAfterDestructed(DestructReason, Ref<DamageDealer> dealer) {
  Object().SetActive(false);
  if (delayedAction) {
    auto& ring = WorldState<WaitingObstacles>().ring;
    // Brought back before Add can push it out of the ring. This obstacle may itself be the oldest
    // entry, from an earlier destruction; its action must still be disabled here, or it would come
    // back at once. That is why the action is enabled last.
    if (const Ref<DestructibleObstacle> oldest = ring[0]) oldest->RespawnIfWaiting();
    ring.Add(this);
    delayedAction->SetEnabled(true);
  }
  // Damage without a dealer, or from one that isn't on a car, isn't reported.
  if (const Ref<CarController> car = dealer ? dealer->Get<CarController>() : nullptr)
    onObstacleDestructByCar.SafetyInvoke(*car, *this);
}

void DestructibleObstacle::OnInvisible() { RespawnIfWaiting(); }

void DestructibleObstacle::RespawnIfWaiting() {
  // The enabled action is the mark of waiting. It is switched off before Respawn, so that it
  // doesn't act a second time later.
  if (!delayedAction || !delayedAction->IsEnabled()) return;
  delayedAction->SetEnabled(false);
  Respawn();
}

void DestructibleObstacle::Respawn() {
  Object().SetActive(true);
  ResetMaxHP(maxHp);
  Object().SetPose(_spawnPosition, _spawnRotation);
  // Each joined prop returns to its own noted pose, the last in the list first.
  for (const Ref<DestructibleObstacle>& joined : std::views::reverse(joinedObstacles)) joined->Respawn();
  // Needed besides the one in OnEnabled: a prop that was thrown but is still active isn't enabled
  // anew by SetActive.
  Reset();
  onRespawn.SafetyInvoke();
}

void DestructibleObstacle::Describe(FieldTable& table) {
  using T = DestructibleObstacle;
  GameplayDestructible::Describe(table);
  table.Field("type", &T::type).Field("undamageable", &T::undamageable).Field("flight", &T::flight);
  table.Field("scaleMassAndDamageAfterBroken", &T::scaleMassAndDamageAfterBroken);
  table.Field("reduceCarSpeedOnCollision", &T::reduceCarSpeedOnCollision)
      .Field("scaleCarSpeed", &T::scaleCarSpeed);
  table.Field("showSparksOnCollision", &T::showSparksOnCollision).Field("ignoreStatists", &T::ignoreStatists);
  table.Field("notValidateCollider", &T::notValidateCollider)
      .Field("notValidateRigidbody", &T::notValidateRigidbody);
  table.Field("joinedObstacles", &T::joinedObstacles)
      .Field("delayedAction", &T::delayedAction)
      .Field("shadow", &T::shadow);
}
template struct Registered<DestructibleObstacle>;

}  // namespace zr
