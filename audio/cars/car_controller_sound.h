#pragma once

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

class CarController;

bool IsAllWheelsOffGround(const CarController& car);

// What the engine sound reads of a car.
struct CarSoundValues {
  bool isStarted = false;     // the launch has started
  bool isAccelerate = false;  // in the launch minigame
  bool boostIsActive = false;
  bool isInTheAir = false, isAllWheelsOffGround = false;
  bool isHumanPlayer = false, isRaceEnded = false;
  bool forceIsHuman = false;                   // it sounds like the player's car, whoever drives it
  float maxSpeed = 0, currentSpeedKmh = 0;     // km/h
  float lastAccelForward = 0, slopeAccel = 0;  // m/s²
  float rpmFactor = 0;                         // the needle of the launch minigame

  static void Describe(FieldTable& table);
};

// The source of those values.
class ICarControllerSoundDecorator {
 public:
  virtual ~ICarControllerSoundDecorator() = default;

  Ref<CarController> carController;

  virtual CarSoundValues Values() = 0;
};

// Answers from the live car, and with false and 0 while there is none.
class CarControllerSound : public ICarControllerSoundDecorator {
 public:
  CarSoundValues Values() override;
};

// Answers with fixed values and a speed that follows a curve, for tuning an engine without driving.
class CarControllerSoundFake : public Asset, public ICarControllerSoundDecorator {
 public:
  CarSoundValues values;
  bool isBot = false;
  Curve currentSpeedKmhCurve;  // over the real seconds since the first read

  CarSoundValues Values() override;

  static void Describe(FieldTable& table);

 private:
  double _startTime = 0;  // real seconds
};

}  // namespace zr
