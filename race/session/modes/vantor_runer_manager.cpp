/*
 * Keeps the clock and the lap count of the lap-runner race. The clock starts when a human's car
 * first gets its participant, and each completed lap reported by the track's detector is passed on
 * as the race's own event, after the player's count where that applies.
 */
#include "race/session/modes/vantor_runer_manager.h"

#include <limits>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/modes/track_path_detector.h"

namespace zr {

float VantorRunerManager::GetTimeSeconds() const {
  return _startTime ? static_cast<float>(Time::Now() - *_startTime) : 0;
}

void VantorRunerManager::LateInit() {
  CarController::onAttachParticipant.Add(this, &VantorRunerManager::OnAttachParticipant);
  if (const Ref<TrackPathDetector> laps = TrackPathDetector::Instance())
    laps->onCarLapComplete.Add(this, &VantorRunerManager::OnCarLapComplete);
}

void VantorRunerManager::OnAttachParticipant(CarController& car, bool) {
  // Only the first human's car sets the time; later attachments, such as after a pit stop, leave
  // the clock running.
  if (car.IsHumanPlayer() && !_startTime) _startTime = Time::Now();
}

void VantorRunerManager::OnCarLapComplete(CarController& car) {
  // The count is raised only for the player's car and not on the race server, whereas the event
  // below goes out everywhere and for any car.
  if (!UNetwork::IsServer() && car.IsPlayer())
    onPlayerLapComplete.SafetyInvoke(++_playerLapsCount, std::numeric_limits<int>::max());
  onLapComplete.SafetyInvoke(car);
}

void VantorRunerManager::Describe(FieldTable& table) {
  table.Field("attackerCarCollisionSpeedPenalty", &VantorRunerManager::attackerCarCollisionSpeedPenalty);
}
template struct Registered<VantorRunerManager>;

}  // namespace zr
