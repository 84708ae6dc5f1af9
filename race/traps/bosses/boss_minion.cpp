/*
 * Moves small hovering minions from the place where they emerge to a destination, lets them drift
 * around it and removes them when they are touched or no longer needed. Init or SetVictim names
 * the destination, and until then OnFrame does nothing. Each frame then settles the height over
 * the road first, and after that either flies in world space or, once near enough, wanders in the
 * destination's local space. Destinations in use stand in one shared list, through which others
 * can ask whether a car is already pursued.
 */
#include "race/traps/bosses/boss_minion.h"

#include "foundation/containers/lists.h"
#include "foundation/maths/random_points.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/car_lookup.h"
#include "race/track/road.h"
#include "race/traps/bosses/boss_nyc_controller.h"

namespace zr {

template struct Registered<BossMinionCarVolume>;
template struct Registered<BossMinionControllerV2>;

namespace {

using BossPhase = BossNYCController::BehaviourPhase;

BossPhase CurrentBossPhase() {
  return BossNYCController::Instance() ? BossNYCController::Instance()->Phase() : BossPhase::None;
}

// Those that some minion is heading for.
std::vector<Ref<SceneObject>>& TakenDestinations() {
  struct Taken {
    std::vector<Ref<SceneObject>> destinations;
  };
  return WorldState<Taken>().destinations;
}

}  // namespace

void BossMinionCarVolume::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = CarOf(other);
  const Ref<BossNYCController> encounter = BossNYCController::Instance();
  if (car && encounter && car != encounter->Car()) onCarEnter.SafetyInvoke(*car);
}

void BossMinionControllerV2::OnCreated() {
  carVolume->onCarEnter.Add(this, &BossMinionControllerV2::OnCarEnter);
  // It must not go into the pool of cars with its victim.
  CarController::onRelease.Add(this, [this](CarController& car) {
    // Init makes the minion a child of its destination, so this finds the one that rides on the
    // released car.
    if (IsActive() && Object().IsChildOf(car.Object())) Deactivate();
  });
}

bool BossMinionControllerV2::IsDestinationBusy(const SceneObject& destination) {
  return std::ranges::count(TakenDestinations(), &destination, &Ref<SceneObject>::Get) > 0;
}

void BossMinionControllerV2::ReleaseDestination() {
  std::erase_if(TakenDestinations(),
                [this](const Ref<SceneObject>& taken) { return !taken || taken == _destination; });
  _destination = {};
}

void BossMinionControllerV2::Activate() {
  ReleaseDestination();
  _victim = {};
  // _isAttached is left as it was, since Init clears it before any movement can happen.
  _reachedDestination = false;
  Object().SetActive(true);
  SetVisual();
}

void BossMinionControllerV2::Deactivate() {
  ReleaseDestination();
  _victim = {};
  Object().SetParent({});
  SceneObjectPool::Destroy(*this);
  Object().SetActive(false);
}

void BossMinionControllerV2::Init(SceneObject& destination) {
  // The old entry is found by _destination, so it has to go before the new one is stored;
  // otherwise the old place would stay busy.
  ReleaseDestination();
  Object().SetParent(destination);
  _destination = destination;
  _reachedDestination = _isAttached = false;
  TakenDestinations().push_back(destination);
}

void BossMinionControllerV2::SetVictim(CarController& car) {
  _victim = car;
  // After wandering, this velocity is in the old destination's frame. The flight reads it as a
  // world velocity, so it starts again from zero.
  _velocityFilt.SetCurrent(_velocityFilt.desired = {});
  Init(car.Object());
}

void BossMinionControllerV2::OnFrame() {
  if (!_destination) return;
  if (!_destination->IsActive() || CurrentBossPhase() == BossPhase::None ||
      (_victim && !_victim->Destructible()->IsAlive()))
    return Deactivate();
  ProcessMovement(Time::Delta());
  SetVisual();
}

void BossMinionControllerV2::SetVisual() const {
  effectGuard->SetActive(CurrentBossPhase() == BossPhase::Guard);
  effectAttack->SetActive(CurrentBossPhase() == BossPhase::Attack);
}

void BossMinionControllerV2::ProcessMovement(float seconds) {
  constexpr float farthest = 50;  // metres from its destination
  const Vec3 normal = Hover(seconds);
  // Only the distance along the road surface counts, so the hover height doesn't keep it from
  // arriving.
  const Vec3 way = ProjectOnPlane(_destination->Position() - Object().Position(), normal);
  const float distance = Length(way);
  if (distance > farthest) return Deactivate();
  _previousDestinationPosition = _destination->Position();

  if (distance < attachRadius || _isAttached) {
    _reachedDestination |= distance < destinationReachRadius;
    return Wander(normal, seconds);
  }
  // A pull against a drag. At 20 m with a radius of 5 m the curve is read at 4; if it gives 80
  // m/s² there, a damping of 10 levels the speed off at 8 m/s.
  const Vec3 force =
      Normalized(way) * attractionForceOverDistanceNormalized.Evaluate(distance / attachRadius) -
      _velocityFilt.Current() * attractionDampingFactor;
  _velocityFilt.SetCurrent(_velocityFilt.Current() + force * seconds);
  Object().SetPosition(Object().Position() + _velocityFilt.Current() * seconds);
}

// It rises at once and sinks slowly. Without a road below, it keeps its height.
Vec3 BossMinionControllerV2::Hover(float seconds) {
  constexpr float height = 0.6f, rayLength = 20;  // metres
  constexpr float sinkTime = 0.1f;                // seconds
  const Vec3 up = _destination->Up();
  RayHit hit;
  // The ray starts one metre above the minion, so one that has sunk a little into the road still
  // finds it.
  if (!PhysicsWorld::Main().RayCast({Object().Position() + up, -up}, rayLength, Road::LayerMask(), hit))
    return up;
  // The metre at the start is taken off again. A hit at 1.2 m means 0.2 m over the road, so it has
  // 0.4 m to rise; a hit at 2 m gives -0.4 m, and it sinks.
  _gravityFilter.desired = height - (hit.distance - 1);
  if (_gravityFilter.desired > 0) _gravityFilter.current = _gravityFilter.desired;
  _gravityFilter.SetT(_gravityFilter.desired > 0 ? 0 : sinkTime);
  _gravityFilter.Apply(seconds);
  Object().SetPosition(Object().Position() + up * _gravityFilter.current);
  return hit.normal;
}

void BossMinionControllerV2::Wander(const Vec3& normal, float seconds) {
  constexpr float firstPause = 0.5f, pause = 0.25f;  // seconds
  constexpr float speed = 2;                         // metres per second, at most
  constexpr float pull = 0.95f;                      // share of its offset that it keeps in each frame
  // Runs on the first call after Init only. From here on the local position is moved, so the
  // velocity is turned into the destination's frame.
  if (!std::exchange(_isAttached, true)) {
    _velocityFilt.SetCurrent(Inverse(_destination->Rotation()) * _velocityFilt.Current());
    _velocityFilt.desired = {};
    _randomTimer = firstPause;
  }
  if ((_randomTimer -= seconds) <= 0) {
    _randomTimer = pause;
    _velocityFilt.desired = InsideUnitSphere() * speed;
  }
  _velocityFilt.Apply(seconds);
  // The shrinking offset draws it in and holds it there. From 5 m, wandering aside, it takes about
  // 45 frames to come within 0.5 m.
  Object().SetLocalPosition(
      (Object().LocalPosition() + ProjectOnPlane(_velocityFilt.Current() * seconds, normal)) * pull);
}

void BossMinionControllerV2::OnTriggerEnter(Collider& other) {
  if (other.Object().layer == Wall::WallLayer()) Pop();
}

// Its destruction effect listens on its object.
void BossMinionControllerV2::Pop() {
  // The car volume and a wall can both report a touch, so a second call finds it inactive and does
  // nothing.
  if (!IsActive()) return;
  for (const Ref<IOnStartDestructListener>& effect : Object().GetAll<IOnStartDestructListener>())
    effect->OnStartDestruct(*Get<Collidable>(), DestructReason::HitPointsOver, {}, nullptr);
  Deactivate();
}

void BossMinionControllerV2::Describe(FieldTable& table) {
  using Own = BossMinionControllerV2;
  table.Field("attractionForceOverDistanceNormalized", &Own::attractionForceOverDistanceNormalized)
      .Field("attractionDampingFactor", &Own::attractionDampingFactor)
      .Field("attachRadius", &Own::attachRadius)
      .Field("destinationReachRadius", &Own::destinationReachRadius)
      .Field("speedLossOnCollision", &Own::speedLossOnCollision)
      .Field("randomOffset", &Own::randomOffset)
      .Field("carVolume", &Own::carVolume)
      .Field("effectGuard", &Own::effectGuard)
      .Field("effectAttack", &Own::effectAttack);
}

}  // namespace zr
