#pragma once

#include "platform/maths/curve.h"

namespace zr {

// One phase of a drone's flight: how it steers towards a goal, and when it has arrived.
class DroneMovement {
 public:
  enum class ChasingTypes {
    Prediction,  // steers against its own drift
    Spring,      // the farther, the harder
    Normal,
  };

  // A point that wanders inside a ball.
  class SmoothRandomValue {
   public:
    float amplitude = 0;  // metres
    float frequency = 0;  // new goals per second

    Vec3 Next();
    static void Describe(FieldTable& table);

   private:
    Vec3 _point0, _point1;
    double _lastTime = 0;  // game time
  };

  struct Motion {
    Vec3 position, velocity;
    Vec3 facing;  // zero: as before
  };

  ChasingTypes chasingType = ChasingTypes::Prediction;
  float acceleration = 1;
  float trajectoryPredictionRate = 2;
  float requiredDistanceToTarget = 1;  // metres within which it has arrived

  // --- optional steps ---
  bool useSpeedByDistance = false;
  Curve speedByDistance = Curve::Constant(1);  // scales the steering
  bool useFloatingRandom = false;
  SmoothRandomValue floatingRandom;  // moves the goal
  bool useDrag = false;
  float drag = 1;  // share of the speed lost per second
  bool useLerpToTarget = false;
  Curve lerpCurve = Curve::Linear(0, 0, 1, 1);  // share of the way that it is pulled along, over the seconds
  float timeForLerp = 1;                        // seconds after which it has arrived
  bool rotateByDirection = false;               // faces its goal, not along its velocity

  void Reset() { _tForLerp = 0; }
  bool Step(Motion& motion, Vec3 goal, float dt);  // true when it has arrived

  static void Describe(FieldTable& table);

 private:
  float _tForLerp = 0;  // seconds
};

}  // namespace zr
