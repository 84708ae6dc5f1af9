#pragma once

#include <memory>
#include <vector>

#include "platform/core/notification.h"
#include "race/traffic/scripted/drive_curve.h"
#include "race/traffic/scripted/pooled_vehicle.h"

namespace zr {

struct DriveCurveSet {
  std::vector<DriveCurve> driveCurves;

  std::shared_ptr<const SplineCurve> ChooseCurve(const SceneObject& owner) const;  // any of them
  static void Describe(FieldTable& table);
};

// A tractor with a trailer that follows one curve from its start to its end, and bends at the hitch.
class TruckCar : public PooledVehicle {
 public:
  float speedKmph = 50;
  float truckLength = 4, trailerLength = 9;  // metres from the front to the hitch, and from there to the tail
  Ref<SceneObject> trailerPivot;

  Notification<TruckCar&> onSplineEndReached;

  // It goes only while no human is within the distance, and waits at its curve's end until then.
  void Init(const DriveCurveSet& curves, const SceneObject& owner, float sightDistance);
  void ProcessMovement(float speed);  // metres per second, for this frame

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<const SplineCurve> _activeSpline;
  float _splineParam = 0;    // metres, of the front
  float _sightDistance = 0;  // metres
};

// Keeps a number of trucks on one route, and releases one in each period.
class GameplayTruck : public Component {
 public:
  std::vector<DriveCurveSet> driveSettings;  // only the first is driven
  Ref<TruckCar> truckPrototype;
  int countDesired = 2;
  float spawnPeriod = 5;      // seconds
  float sightDistance = 200;  // metres from every human at which trucks may come and go

  void OnTruckReachEnd(TruckCar& truck);

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _nextSpawnTime = 0;  // game time
  int _countCurrent = 0;
};

}  // namespace zr
