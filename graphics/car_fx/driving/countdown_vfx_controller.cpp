/*
 * Turns the launch zone last reported into a wheel speed and an exhaust intensity, and applies
 * both to one car. Init comes first, and SetOn must follow before OnRpmUpdate has an effect. On
 * the grid a report changes only the exhaust, while the wheel speed is just stored. OnStartRace
 * starts the clock and the smoke, and from then on OnStep turns the rear wheels until the start
 * duration has passed. For a car that is a statist _carController stays null, and no effect is
 * started.
 */
#include "graphics/car_fx/driving/countdown_vfx_controller.h"

#include <ranges>
#include <utility>

#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/core/time.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/session/scene/race.h"

namespace zr {

void CountdownVFXController::Init(CarController& car) {
  _carController = car.IsStatist() ? nullptr : &car;
  if (!_carController) return;
  if (Race::Instance()) _raceStartDuration = Race::Instance()->countdownPostStartDuration;
  _isStarted = false;
  _activeWheels.clear();
  for (const size_t wheel : rearWheels) _activeWheels.push_back(car.Physics().wheels.at(wheel));
  SetEffectsOff();
}

void CountdownVFXController::OnRpmUpdate(LaunchZone zone, bool isAccelerating) {
  if (!_carController || !_isStarted) return;
  _currentLaunchZone = zone;
  CalculateWheelsRotateSpeedAndTime(isAccelerating);
  UpdateExhaust();
}

void CountdownVFXController::OnStartRace() {
  if (!_carController) return;
  // The last reported zone decides the spin. With false, a launch in the Good zone turns the
  // wheels at 5 but shows no flames.
  CalculateWheelsRotateSpeedAndTime(false);
  _isRaceStarted = true;
  _raceStartTime = Time::RealNow();
  SetWheelSmoke(true);
}

void CountdownVFXController::SetEffectsOff() {
  _currentLaunchZone = LaunchZone::Bad;
  CalculateWheelsRotateSpeedAndTime(false);
  UpdateExhaust();
}

void CountdownVFXController::CalculateWheelsRotateSpeedAndTime(bool isAccelerating) {
  const auto spin = [this](float speed, Intensity exhaust) {
    _needToRotateWheels = true;
    _wheelsRotateSpeed = speed;
    _exhaustIntensity = exhaust;
  };
  switch (_currentLaunchZone) {
    case LaunchZone::Bad:
      _needToRotateWheels = false;
      _exhaustIntensity = Intensity::None;
      break;
    case LaunchZone::Good: spin(5, isAccelerating ? Intensity::Low : Intensity::None); break;
    case LaunchZone::PerfectFall:
    case LaunchZone::PerfectRise: spin(20, Intensity::Low); break;
    case LaunchZone::Overrev: spin(80, Intensity::High); break;
  }
}

void CountdownVFXController::UpdateExhaust() const {
  if (_carController)
    CarVfxManager::CountdownEffect().SetExhaustActive(*_carController, true, _exhaustIntensity);
}

void CountdownVFXController::SetWheelSmoke(bool on) {
  // Lets only a change through, so OnStep can ask for no smoke in every step once the time is up.
  if (std::exchange(_wheelSmokesAreOn, on) != on)
    CarVfxManager::CountdownEffect().SetWheelSmokeActive(*_carController, on);
}

void CountdownVFXController::OnStep() {
  if (!_isRaceStarted) return;
  if (Time::RealNow() - _raceStartTime > _raceStartDuration) {
    _needToRotateWheels = false;
    _exhaustIntensity = Intensity::None;
    SetWheelSmoke(false);
  }
  if (_needToRotateWheels)
    for (const Ref<CarWheelPhysics>& wheel : _activeWheels | std::views::reverse) {
      wheel->UpdateRollSpeed(_wheelsRotateSpeed);
      wheel->UpdateRollAngle();
    }
  UpdateExhaust();
}

void CountdownVFXController::OnDestroyed() {
  // The manager or the VfxData may be gone before this component is, and then there is nothing to
  // switch off.
  if (!_carController || !CarVfxManager::Instance() || !Get<VfxData>()) return;
  CarVfxManager::CountdownEffect().SetExhaustActive(*_carController, false, Intensity::None);
  SetWheelSmoke(false);
}

}  // namespace zr
