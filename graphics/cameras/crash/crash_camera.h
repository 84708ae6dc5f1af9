#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarController;
class RoadLane;

// Base of the cameras that show the player's wreck. Each has an object of its own, which is active while it shows.
class CrashCameraAbstract : public Component {
 public:
  uint32_t layerMask = 0;  // of what blocks the view

  virtual bool Allow(const CarController& /*player*/, Ref<CarController> /*opponent*/) const { return true; }
  virtual void SetCar(CarController& player, Ref<CarController> opponent) = 0;
  static void Describe(FieldTable& table);

 protected:
  float FreeWay(const Vec3& start, const Vec3& end) const;  // metres until something blocks the view
  bool IshaveCameraBarrier(const Vec3& start, const Vec3& end) const;
  Quat LookingAt(const Vec3& point, const Vec3& up = Vec3::Up()) const;

  Ref<CarController> _player, _opponent;
};

// Cuts to the side from which the car was hit, stays there and looks after the wreck.
class TakedownCrashCamera : public CrashCameraAbstract {
 public:
  void SetCar(CarController& player, Ref<CarController> opponent) override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  float OffsetAngle(const Vec3& raceCameraPosition) const;  // degrees
  void ChoosePlace(const Vec3& offset, float angle);
  Vec3 Middle() const;  // of the wreck

  float _lookAngleInDegrees = 30;                // to the side, when the point of the hit is unknown
  float _cameraHeight = 2, _cameraDistance = 6;  // metres

  Vec3 _upVector = Vec3::Up();
  Vec3 _place;
};

// Circles above the wreck, and draws closer where something is in the way.
class CrashCamera : public CrashCameraAbstract {
 public:
  void SetCar(CarController& player, Ref<CarController> opponent) override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  float ChooseAngleDelta() const;
  Vec3 OrbitPoint(float angle) const;
  bool IsBlocked(const Vec3& point) const;

  float _minOrbit = 1, _maxOrbit = 15, _initialOrbit = 7, _startCameraHeight = 7;  // metres
  float _cameraPositionSpeed = 2;                                                  // per real second
  float _orbitShrinkSpeed = 2.5f, _orbitExpandSpeed = 1;                           // metres per real second

  Vec3 _targetPosition;
  float _cameraOnRailAngle = 0, _angleDelta = 0;  // radians
  float _orbitRadius = 0;                         // metres
};

// Stands low on the road near the wreck and slides sideways.
class CrashCameraOnRoad : public CrashCameraAbstract {
 public:
  bool Allow(const CarController& player, Ref<CarController> opponent) const override;
  void SetCar(CarController& player, Ref<CarController> opponent) override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 BetweenCars() const;
  bool IsFree(const RoadLane& lane, float parameter, const Vec3& point) const;

  float _shiftBtweenPlayerAndOpponent = 0.4f;          // 0 looks at the player, 1 at the opponent
  float _maxDistanceBeetwenPlayerAndOpponentSqr = 10;  // square metres; beyond it only the player counts
  float _shiftOnSpline = 7, _cameraHeight = 0.5f;      // metres
  float _targetSpeed = 4, _cameraPositionSpeed = 2, _cameraRotationSpeed = 10;  // per second
  float _maxAngleByRoad = 5;                                                    // degrees

  Vec3 _cameraRailsEndPosition, _targetPosition;
};

// Marks an object as an obstacle for the crash cameras.
class CrashCameraCollidable : public Component {
 public:
  static void Describe(FieldTable&) {}
};

}  // namespace zr
