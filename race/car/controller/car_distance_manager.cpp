/*
 * Adds up the car's way frame by frame and turns it into score about once a second. OnFrame
 * restarts the count when the contest or the car's part in it begins or ends, then measures, then
 * pays. What is due is the difference between the distance travelled and the distance paid for.
 */
#include "race/car/controller/car_distance_manager.h"

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/session/modes/competition_manager.h"

namespace zr {
namespace {

constexpr double payInterval = 1;    // seconds
constexpr float longestDrive = 100;  // metres in that time; whoever goes farther was moved

}  // namespace

float CarDistanceManager::ConvertDistance(float metres, DistanceUnits units) {
  switch (units) {
    case DistanceUnits::Kilometers: return metres / 1000;
    case DistanceUnits::Miles: return metres / 1609.34f;
    case DistanceUnits::Yards: return metres / 0.9144f;
    case DistanceUnits::Meters: break;
  }
  return metres;
}

void CarDistanceManager::OnCreated() {
  _carController = Get<CarController>();
  _carController->onSpawn.Add(this, &CarDistanceManager::Restart);
}

// Metres not yet paid for are dropped. Counting is enabled only if the contest is running, so
// _isRunning must be up to date before the call.
void CarDistanceManager::Restart() {
  _distanceTravelled = _lastDistanceTravelled = 0;
  _lastPosition = Object().Position();
  _distanceCountEnabled = _isRunning;
}

void CarDistanceManager::OnFrame() {
  const bool isRunning =
      CompetitionManager::CurrentCompetitionType() == CompetitionType::DriveLongestDistance &&
      !_carController->IsDestroy();
  // The exchange stores the new value before Restart reads it, and restarts on both edges, start
  // and end.
  if (std::exchange(_isRunning, isRunning) != isRunning) Restart();
  if (!_distanceCountEnabled || !_carController->Player()) return;
  Measure();
  if (Time::Now() >= _updateTimer + payInterval) Pay();
}

void CarDistanceManager::Measure() {
  const Vec3 position = Object().Position();
  _distanceTravelled += Distance(position, std::exchange(_lastPosition, position));
}

void CarDistanceManager::Pay() {
  // 55 metres since the last payment give 55 / 0.9144, about 60.1 yards. From 100 metres on
  // nothing is paid and counting stops until the next Restart, which also forgets the jump.
  const float gain = _distanceTravelled - _lastDistanceTravelled;
  if (gain >= longestDrive) {
    LogError("Abnormal car position detected.\nCarname:{0}\nPosition: ({1}, {2}, {3})", Name(),
             _lastPosition.x, _lastPosition.y, _lastPosition.z);
    _distanceCountEnabled = false;
    return;
  }
  CompetitionManager::Instance()->ChangeScore(*_carController->Player(),
                                              ConvertDistance(gain, DistanceUnits::Yards));
  _lastDistanceTravelled = _distanceTravelled;
  _updateTimer = Time::Now();
}

template struct Registered<CarDistanceManager>;

}  // namespace zr
