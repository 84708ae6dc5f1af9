#pragma once

#include <memory>

#include "schema/enumerations/common.h"

namespace zr {

class OwnedCar;
struct MinigameCarLaunchData;

// The figures of one owned car with its upgrades, as races need them. The profile's car gives them.
struct CarStats {
  schema::CarBaseId baseId = schema::CarBaseId::None;
  schema::CarModel model = schema::CarModel::None;
  schema::CarClass pseudoCarClass = schema::CarClass::Sport;  // that road surfaces take it for
  schema::CarClass carClass = schema::CarClass::Sport;
  bool isAlive = true;  // its hit points, kept between races

  // Upgrade parameters.
  float wheelBase = 2.5f;                     // metres
  float flotation = 1;                        // on loose surfaces
  float flotationMin = 0, flotationMax = 10;  // configured range
  float nitroRestoreTime = 8;                 // seconds for one charge
  float nitroActiveRestoreTime = 16;          // while one burns
  float nitroDuration = 2;                    // seconds
  float nitroPower = 6;                       // m/s²
  float power = 5;                            // of the engine, against slopes
  float handlingLossSpeedKmh = 0;
  float maxSpeed = 200;                                     // km/h
  std::shared_ptr<const MinigameCarLaunchData> launchData;  // of its model; none: that of its class
  float acceleration = 12;                                  // m/s² from standstill

  static CarStats Of(const OwnedCar& car);  // what its configuration lacks stays as it is above
};

}  // namespace zr
