/*
 * Sends trucks with trailers along a curve and keeps their number up. GameplayTruck releases a
 * truck from the pool when one is wanted, the period is over and no human is near. The truck then
 * moves itself each frame, and at the end of its curve reports back through onSplineEndReached,
 * which makes room for the next one. Init must run before a truck can move, since it chooses the
 * curve.
 */
#include "race/traffic/scripted/truck_trap.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/state/car_units.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"

namespace zr {

template struct Registered<TruckCar>;
template struct Registered<GameplayTruck>;

// Where the two points coincide, the part keeps its rotation.
static void AlignBetween(SceneObject& part, const CurvePointFast& front, const CurvePointFast& back) {
  // Both ends share in the up direction, and the projection keeps the forward direction at a right
  // angle to it.
  const Vec3 up = Normalized(front.Up() + back.Up()),
             forward = Normalized(ProjectOnPlane(front.position - back.position, up));
  if (forward != Vec3::Zero()) part.SetRotation(Quat::LookAlong(forward, up));
}

// --- TruckCar ---

void TruckCar::Init(const DriveCurveSet& curves, const SceneObject& owner, float sightDistance) {
  _activeSpline = curves.ChooseCurve(owner);
  _splineParam = 0;
  _sightDistance = sightDistance;
  // At the start, the hitch and the tail lie at -4 and -13 m with the default lengths. Where the
  // curve gives one point for these and the front, AlignBetween changes nothing, so a reused truck
  // has to be straightened first.
  Object().SetRotation(_activeSpline->GetPointByDistance(0).rotation);
  trailerPivot->SetLocalRotation({});
  // A speed of 0 puts the truck in its place without using up any of the curve.
  ProcessMovement(0);
}

void TruckCar::OnFrame() {
  if (PlayerContext::Player().positionOnFinish > 0 && !Race::IsHumanNear(Object().Position(), _sightDistance))
    Deactivate();
  else if (_activeSpline)
    ProcessMovement(speedKmph * mpsPerKmh);
}

void TruckCar::ProcessMovement(float speed) {
  _splineParam = std::min(_splineParam + Time::Delta() * speed, _activeSpline->Length());
  // The minimum above yields exactly the length at the end, so the comparison is reliable. While a
  // human is near, the truck stands there and tries again in each frame.
  if (_splineParam == _activeSpline->Length() && !Race::IsHumanNear(Object().Position(), _sightDistance)) {
    onSplineEndReached.SafetyInvoke(*this);
    return Deactivate();
  }
  const CurvePointFast front = _activeSpline->GetPointByDistance(_splineParam);
  const CurvePointFast hitch = _activeSpline->GetPointByDistance(_splineParam - truckLength);
  Object().SetPosition(front.position);
  AlignBetween(Object(), front, hitch);
  // With the front at 100 m, the hitch is at 96 and the tail at 87. The trailer comes last,
  // because a pivot under the tractor turns along with it.
  AlignBetween(*trailerPivot, hitch,
               _activeSpline->GetPointByDistance(_splineParam - truckLength - trailerLength));
}

// --- GameplayTruck ---

void GameplayTruck::OnStarted() { _nextSpawnTime = Time::Now() + spawnPeriod; }

void GameplayTruck::OnFrame() {
  if (_countCurrent >= countDesired) return;
  if (PlayerContext::Player().positionOnFinish > 0) return Object().SetActive(false);
  if (Time::Now() < _nextSpawnTime || Race::IsHumanNear(Object().Position(), sightDistance)) return;
  // Set only on a release: after a long wait for humans to leave, one truck comes and not one for
  // each period missed.
  _nextSpawnTime = Time::Now() + spawnPeriod;
  TruckCar& truck = *SceneObjectPool::Create(truckPrototype);
  truck.Init(driveSettings.at(0), Object(), sightDistance);
  truck.onSplineEndReached.Add(this, &GameplayTruck::OnTruckReachEnd);
  ++_countCurrent;
}

void GameplayTruck::OnTruckReachEnd(TruckCar& truck) {
  // Each release adds the handler, so a reused truck that kept the old one would be counted out
  // twice.
  truck.onSplineEndReached.Remove(this, &GameplayTruck::OnTruckReachEnd);
  --_countCurrent;
}

std::shared_ptr<const SplineCurve> DriveCurveSet::ChooseCurve(const SceneObject& owner) const {
  // The size itself is no valid index, so the upper end of the range must be exclusive.
  return driveCurves.at(Random::Shared().Range(0, int(driveCurves.size()))).Curve(owner);
}

void DriveCurveSet::Describe(FieldTable& table) { table.Field("driveCurves", &DriveCurveSet::driveCurves); }

void TruckCar::Describe(FieldTable& table) {
  table.Field("speedKmph", &TruckCar::speedKmph).Field("truckLength", &TruckCar::truckLength);
  table.Field("trailerLength", &TruckCar::trailerLength).Field("trailerPivot", &TruckCar::trailerPivot);
}

void GameplayTruck::Describe(FieldTable& table) {
  table.Field("driveSettings", &GameplayTruck::driveSettings)
      .Field("truckPrototype", &GameplayTruck::truckPrototype);
  table.Field("countDesired", &GameplayTruck::countDesired).Field("spawnPeriod", &GameplayTruck::spawnPeriod);
  table.Field("sightDistance", &GameplayTruck::sightDistance);
}

}  // namespace zr
