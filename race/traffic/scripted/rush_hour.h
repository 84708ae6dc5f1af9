#pragma once

#include <memory>
#include <vector>

#include "platform/core/notification.h"
#include "race/gameplay/damage/destruct_listeners.h"
#include "race/traffic/scripted/drive_curve.h"
#include "race/traffic/scripted/pooled_vehicle.h"

namespace zr {

// A plain car that glides along a curve, until that ends or the car is destroyed.
class RushHourTrafficCar : public PooledVehicle, public IOnDestructListener {
 public:
  static constexpr float startDistance = 900;  // metres into its curve

  float speedKmph = 60;
  Notification<RushHourTrafficCar&> onDeactivated;

  void Init(std::shared_ptr<const SplineCurve> spline, bool inverseDirection);
  bool IsComplete() const { return _splineParam >= _spline->Length(); }

  void Activate() override;
  void Deactivate() override;
  void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<const SplineCurve> _spline;  // null while it is in the pool
  float _splineParam = 0;                      // metres
  bool _inverseDirection = false;
};

// Releases rush-hour cars one by one, for as long as a human racer is near.
class RushHourTrafficSpawner : public Component {
 public:
  std::vector<DriveCurve> driveCurves;
  int desiredNumberOfCars = 4;
  float spawnInterval = 1;  // seconds
  bool inverseDirection = false;
  float distanceToActivate = 200;  // metres

  void Init(std::vector<Ref<RushHourTrafficCar>> carTemplates) { _carTemplates = std::move(carTemplates); }
  void CheckIfShouldActivate() { _isActive = _isActive || HasPlayersInVicinity(); }
  void CheckIfShouldDeactivate() { _isActive = _isActive && HasPlayersInVicinity(); }

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool HasPlayersInVicinity() const;
  void ReleaseIfDue();
  void OnCarDeactivated(RushHourTrafficCar& car);

  std::vector<Ref<RushHourTrafficCar>> _carTemplates;
  double _nextSpawnTime = 0;  // game time
  int _numActiveCars = 0;
  bool _isActive = false;
};

// Hands its car templates to its spawners.
class RushHourTrafficManager : public Component {
 public:
  std::vector<Ref<RushHourTrafficCar>> cars;
  std::vector<Ref<RushHourTrafficSpawner>> spawners;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
