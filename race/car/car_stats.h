#pragma once

namespace zr {

// The figures of one owned car with its upgrades, as races need them. The profile's car gives them.
struct CarStats {
  int baseId = -1;         // a CarBaseId
  int model = -1;          // a CarModel
  int pseudoCarClass = 1;  // the CarClass that road surfaces take it for
  bool isAlive = true;     // its hit points, kept between races

  // Upgrade parameters.
  float wheelBase = 2.5f;                     // metres
  float flotation = 0;                        // on loose surfaces
  float flotationMin = 0, flotationMax = 10;  // configured range
  float nitroRestoreTime = 8;                 // seconds for one charge
  float nitroActiveRestoreTime = 16;          // while one burns
  float nitroDuration = 2;                    // seconds
  float nitroPower = 6;                       // m/s²
  float power = 5;                            // of the engine, against slopes
  float handlingLossSpeedKmh = 0;
  float maxSpeed = 200;     // km/h
  float acceleration = 12;  // m/s² from standstill
};

}  // namespace zr
