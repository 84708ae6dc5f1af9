/*
 * Drives one pooled taxi along a curve while a routine draws another one from time to time.
 * RunDrive must come first: it chooses the curve that UpdateMove and IsComplete read, and starts
 * ChangeCurves. From then on the owner calls UpdateMove with the seconds of each frame. The
 * distance it adds up carries over when ChangeCurves swaps the curve, so the taxi goes on at the
 * same metre of the new one.
 */
#include "race/traffic/scripted/taxi_car.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"

namespace zr {

template struct Registered<TaxiCar>;

void TaxiCar::Activate() {
  PooledVehicle::Activate();
  _distancePassed = 0;
  _isBroken = false;
  Get<DestructibleObstacle>()->Respawn();
  ShowSignals(false, false);
}

// Only hides the taxi. GameplayTaxi::OnFrame then finds it inactive and gives it to the pool.
void TaxiCar::Deactivate() {
  ShowSignals(false, false);
  Object().SetActive(false);
}

void TaxiCar::RunDrive(Curves curves) {
  _curves = std::move(curves);
  _currentCurve = AtRandom(_curves);
  StartRoutine(ChangeCurves());
  _isBroken = false;
  _distancePassed = speed < 0 ? _currentCurve->Length() : 0;
  // The pose is set in full here, because UpdateMove closes only part of the gap and a reused taxi
  // would glide in from its last place.
  const CurvePointFast start = _currentCurve->GetPointByDistance(_distancePassed);
  Object().SetPose(start.position, Quat::LookAlong(start.Forward() * Sign(speed), start.Up()));
}

// It trails its point on the curve, and so swings over smoothly when the curve changes.
void TaxiCar::UpdateMove(float seconds) {
  if (_isBroken) return;
  _distancePassed += speed * seconds;
  if (IsComplete()) return Deactivate();
  const CurvePointFast target = _currentCurve->GetPointByDistance(_distancePassed);
  const Vec3 position = Object().Position();
  const Vec3 direction = Lerp(target.Forward() * Sign(speed), target.position - position, steepnessRotate);
  // Each frame closes the share "seconds" of the gap. At 20 m/s and 0.02 s the point moves 0.4 m,
  // which is 2% of 20 m, so the taxi settles about 20 m behind it.
  Object().SetPose(Lerp(position, target.position, seconds),
                   Lerp(Object().Rotation(), Quat::LookAlong(direction), seconds));
}

Routine TaxiCar::ChangeCurves() {
  for (;;) {
    const std::shared_ptr<const SplineCurve> next = AtRandom(_curves);
    co_await Seconds(timeToChangeCurve);
    _blinking.Stop();
    // The exchange returns the former curve; if the same one was drawn again, there is no turn to
    // signal.
    if (std::exchange(_currentCurve, next) == next) continue;
    const Vec3 way = Normalized(next->GetPointByDistance(_distancePassed).position - Object().Position());
    _blinking = StartRoutine(Blink(Cross(way, Object().Forward()).y > 0 ? Turn::Left : Turn::Right));
  }
}

Routine TaxiCar::Blink(Turn turn) {
  ShowSignals(false, false);
  // Four switchings of 0.5 s light the lamps at 0.5 and 1.5 s and darken them at 1 and 2 s.
  for (int i = 0; i < countTurnSignals; ++i) {
    co_await Seconds(timeTurnSignal);
    const bool isLit = i % 2 == 0;
    ShowSignals(isLit && turn == Turn::Left, isLit && turn == Turn::Right);
  }
  ShowSignals(false, false);
}

void TaxiCar::ShowSignals(bool left, bool right) const {
  SetActiveSafe(std::vector{leftFrontSignal, leftBackSignal}, left);
  SetActiveSafe(std::vector{rightFrontSignal, rightBackSignal}, right);
}

void TaxiCar::CreateFlare(Ref<SceneObject> flare, SceneObject& holder) {
  Copy(flare, holder)->SetLocalPose({}, {});
}

void TaxiCar::Describe(FieldTable& table) {
  table.Field("timeToChangeCurve", &TaxiCar::timeToChangeCurve)
      .Field("timeTurnSignal", &TaxiCar::timeTurnSignal);
  table.Field("countTurnSignals", &TaxiCar::countTurnSignals).Field("speed", &TaxiCar::speed);
  table.Field("steepnessRotate", &TaxiCar::steepnessRotate);
  table.Field("leftFrontSignal", &TaxiCar::leftFrontSignal)
      .Field("rightFrontSignal", &TaxiCar::rightFrontSignal);
  table.Field("leftBackSignal", &TaxiCar::leftBackSignal).Field("rightBackSignal", &TaxiCar::rightBackSignal);
}

}  // namespace zr
