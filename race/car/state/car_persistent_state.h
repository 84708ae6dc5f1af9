#pragma once

#include <memory>

#include "race/car/rating/collection_bonuses.h"
#include "schema/enumerations/common.h"

namespace zr {

class AccelerationCurve;

// What stays fixed for one car during a race: its geometry and the figures of its model, upgrades and
// collections. The simulation reads it in every tick and never changes it, so it doesn't travel: server and
// clients build the same one.
struct CarPersistentState {
  float WheelBase() const { return _wheelBase; }  // metres between the axles
  float WheelBaseInv() const { return _wheelBaseInv; }
  void SetWheelBase(float metres) {
    _wheelBase = metres;
    _wheelBaseInv = 1 / metres;
  }

  float wheelBaseForWheelOffset = 0;  // metres
  float flotationFactor = 0;          // on loose surfaces, a whole number
  float nitroChargeTime = 0;          // seconds for one nitro while none burns
  float nitroActiveChargeTime = 0;    // seconds for one nitro while one burns
  float nitroSpendTime = 0;           // seconds that one burns
  float boostPower = 0;               // m/s² before the factor of its step
  float power = 0;                    // of the engine, against slopes
  float accelCurveSpeedFactor = 1;
  float accelCurveAccelFactor = 1;
  std::shared_ptr<AccelerationCurve> accelCurve;
  schema::CarClass pseudoCarClass = schema::CarClass::None;  // that the road surfaces take the car for
  CollectionBonuses bonuses;

 private:
  float _wheelBase = 0, _wheelBaseInv = 0;
};

}  // namespace zr
