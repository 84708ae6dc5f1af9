#pragma once

#include "graphics/car_fx/driving/car_countdown_effect.h"
#include "race/car/controller/car_startup_rpm_manager.h"

namespace zr {

class CarWheelPhysics;

// Turns the revs of a car on the grid into exhaust flames, and its launch into spinning, smoking rear wheels. A car has
// one from the beginning of the countdown until shortly after the start.
class CountdownVFXController : public Component {
 public:
  void Init(CarController& car);  // for ambient traffic it does nothing from then on
  void SetOn() { _isStarted = static_cast<bool>(_carController); }
  void OnRpmUpdate(LaunchZone zone, bool isAccelerating);
  void OnStartRace();
  void SetEffectsOff();
  float TimeStayAliveAfterRaceStart() const { return _raceStartDuration + 1; }  // seconds

  void OnStep() override;
  void OnDestroyed() override;

 private:
  using Intensity = OverrevExhaustEffect::Intensity;

  void CalculateWheelsRotateSpeedAndTime(bool isAccelerating);
  void UpdateExhaust() const;
  void SetWheelSmoke(bool on);

  Ref<CarController> _carController;
  std::vector<Ref<CarWheelPhysics>> _activeWheels;
  bool _needToRotateWheels = false;
  float _wheelsRotateSpeed = 0;  // metres per second
  Intensity _exhaustIntensity = Intensity::None;
  LaunchZone _currentLaunchZone = LaunchZone::Bad;
  bool _isStarted = false, _isRaceStarted = false, _wheelSmokesAreOn = false;
  double _raceStartTime = 0;     // real time
  float _raceStartDuration = 2;  // real seconds
};

}  // namespace zr
