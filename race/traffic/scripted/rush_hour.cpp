/*
 * Sends pooled cars along curves while traffic is wanted, and takes them back when they finish or
 * are destroyed. The manager hands its car templates to the spawners. An active spawner releases
 * one car per interval until enough are driving, and listens for the end of each to lower its
 * count. A car follows a moving point on a curve that it shares with others, and holds that curve
 * from Init until Deactivate.
 */
#include "race/traffic/scripted/rush_hour.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"

namespace zr {

template struct Registered<RushHourTrafficCar>;
template struct Registered<RushHourTrafficSpawner>;
template struct Registered<RushHourTrafficManager>;

// --- RushHourTrafficCar ---

void RushHourTrafficCar::Activate() {
  PooledVehicle::Activate();
  Get<DestructibleObstacle>()->Respawn();  // It may have been smashed on its last drive.
}

void RushHourTrafficCar::Init(std::shared_ptr<const SplineCurve> spline, bool inverseDirection) {
  _spline = std::move(spline);
  _inverseDirection = inverseDirection;
  _splineParam = startDistance;
  const CurvePointFast start = _spline->GetPointByDistance(_splineParam);
  Object().SetPose(start.position, start.rotation);
  LogInfo("RHCar is spawned: {0}", Name());
}

// It trails its point on the curve by about a second. A smashed car flies off instead, until it is destroyed.
void RushHourTrafficCar::OnFrame() {
  // There is no curve before Init or after Deactivate.
  if (!_spline) return;
  // The distance grows for a smashed car too, so the check for completion below still applies to a
  // wreck.
  _splineParam += Time::Delta() * speedKmph * mpsPerKmh;
  if (PlayerContext::Player().positionOnFinish > 0 || IsComplete()) return Deactivate();
  if (!Get<DestructibleObstacle>()->IsAlive()) return;
  const Vec3 target =
      _spline->GetPointByDistance(_inverseDirection ? _spline->Length() - _splineParam : _splineParam)
          .position;
  // A frame closes a share of the gap equal to its time, about a sixtieth at 60 frames per second.
  // At a steady 60 km/h the car thus trails by about 17 metres.
  const Vec3 position = Lerp(Object().Position(), target, Time::Delta());
  Object().SetPosition(position);
  // Without any distance left there is no direction to look in.
  if (target != position)
    Object().SetRotation(Lerp(Object().Rotation(), Quat::LookAlong(target - position), Time::Delta()));
}

void RushHourTrafficCar::Deactivate() {
  // The exchange makes the event fire once per drive, even if Deactivate is called again. A second
  // call would lower the spawner's count twice.
  if (std::exchange(_spline, nullptr)) onDeactivated.SafetyInvoke(*this);
  PooledVehicle::Deactivate();
}

void RushHourTrafficCar::OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) {
  LogInfo("=== Car is dead! ===");
  Deactivate();
}

// --- RushHourTrafficSpawner ---

void RushHourTrafficSpawner::OnStarted() { _nextSpawnTime = Time::Now() + spawnInterval; }

void RushHourTrafficSpawner::OnFrame() {
  if (!_isActive) return CheckIfShouldActivate();
  ReleaseIfDue();
  CheckIfShouldDeactivate();
}

bool RushHourTrafficSpawner::HasPlayersInVicinity() const {
  return Race::IsHumanNear(Object().Position(), distanceToActivate);
}

void RushHourTrafficSpawner::ReleaseIfDue() {
  if (_numActiveCars >= desiredNumberOfCars) return;
  // Once the player has finished, the spawner switches its own object off and releases no more
  // cars.
  if (PlayerContext::Player().positionOnFinish > 0) return Object().SetActive(false);
  if (Time::Now() < _nextSpawnTime || _carTemplates.empty() || driveCurves.empty()) return;
  // The interval runs from one release to the next, so a car that is lost after a long full period
  // can be replaced at once.
  _nextSpawnTime = Time::Now() + spawnInterval;
  RushHourTrafficCar& car = *SceneObjectPool::Create(AtRandom(_carTemplates));
  // Curves are measured from the spawner's object, and those built before are reused.
  car.Init(driveCurves[Random::Shared().Range(0, int(driveCurves.size()))].Curve(Object()), inverseDirection);
  car.onDeactivated.Add(this, &RushHourTrafficSpawner::OnCarDeactivated);
  ++_numActiveCars;
}

void RushHourTrafficSpawner::OnCarDeactivated(RushHourTrafficCar& car) {
  // The car goes back to the pool and may be released again, here or by another spawner. A handler
  // left on it would then count its end once too often.
  car.onDeactivated.Remove(this, &RushHourTrafficSpawner::OnCarDeactivated);
  --_numActiveCars;
}

void RushHourTrafficManager::OnStarted() {
  // The spawners share the manager's templates, and one without templates releases nothing.
  for (const Ref<RushHourTrafficSpawner>& spawner : spawners) spawner->Init(cars);
}

void RushHourTrafficCar::Describe(FieldTable& table) {
  table.Field("speedKmph", &RushHourTrafficCar::speedKmph);
}

void RushHourTrafficSpawner::Describe(FieldTable& table) {
  using Own = RushHourTrafficSpawner;
  table.Field("driveCurves", &Own::driveCurves).Field("desiredNumberOfCars", &Own::desiredNumberOfCars);
  table.Field("spawnInterval", &Own::spawnInterval).Field("inverseDirection", &Own::inverseDirection);
  table.Field("distanceToActivate", &Own::distanceToActivate);
}

void RushHourTrafficManager::Describe(FieldTable& table) {
  table.Field("cars", &RushHourTrafficManager::cars).Field("spawners", &RushHourTrafficManager::spawners);
}

}  // namespace zr
