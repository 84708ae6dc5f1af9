/*
 * Decides the challenges that depend on where the player drives. Path detectors and trigger points
 * report cars of all kinds, so each listener here first checks for the player's car. The results
 * go through ChalengeFinished, which ignores any that come after the first, and so the handlers
 * need not check whether the challenge is already decided.
 */
#include "race/session/challenges/route_chalenges.h"

#include "platform/animation/animator.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_units.h"
#include "race/session/modes/track_path_detector.h"
#include "race/session/participants/player_context.h"

namespace zr {

void CoverCertainRouteChalengeController::OnCreated() {
  certainPathDetector->onCarPathComplete.Add(this, [this](CarController& car) {
    if (car.IsPlayer()) ChalengeFinished(true);
  });
}

void CoverCertainRouteChalengeController::Describe(FieldTable& table) {
  // This Describe hides the base class's, so without the call chalengeSettings would be missing
  // from the table.
  ChalengeAbstract::Describe(table);
  table.Field("certainPathDetector", &CoverCertainRouteChalengeController::certainPathDetector);
}
template struct Registered<CoverCertainRouteChalengeController>;

void ReachSpeedMarkerInSectionChalengeController::OnCreated() {
  // The detector is dereferenced unchecked, so it must sit on the same object.
  TrackCertainPathDetector& section = *Get<TrackCertainPathDetector>();
  // With |= an opponent that enters the section later does not clear the player's start.
  section.onCarPathStart.Add(this, [this](CarController& car) { _isPathStarted |= car.IsPlayer(); });
  section.onCarPathComplete.Add(this, [this](CarController& car) {
    // Leaving the section counts as failure only if the speed was not reached before, since an
    // earlier success stands.
    if (car.IsPlayer()) ChalengeFinished(false);
  });
}

void ReachSpeedMarkerInSectionChalengeController::OnFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  // The setting is in km/h and the car's speed in m/s, so a marker of 72 is met at 20 m/s. There
  // may be no player car yet.
  if (_isPathStarted && car && car->CurrentSpeedMs() >= chalengeSettings->speedInKmh * mpsPerKmh)
    ChalengeFinished(true);
}
template struct Registered<ReachSpeedMarkerInSectionChalengeController>;

void CertainPointController::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  // Colliders that belong to no car are ignored.
  if (!car) return;
  onPointVisit.SafetyInvoke(*car, *this);
  if (const Ref<Animator> animator = Get<Animator>()) animator->SetTrigger(animatorPlayerVisitKey);
}

void CertainPointController::Describe(FieldTable& table) {
  table.Field("animatorPlayerVisitKey", &CertainPointController::animatorPlayerVisitKey);
  table.Field("animatorOpponentVisitKey", &CertainPointController::animatorOpponentVisitKey);
}
template struct Registered<CertainPointController>;

void VisitCertainPointsChallengeController::OnCreated() {
  _pointsLeft = Object().GetAllInChildren<CertainPointController>(true);
  for (const Ref<CertainPointController>& point : _pointsLeft)
    point->onPointVisit.Add(this, &VisitCertainPointsChallengeController::OnPointVisit);
}

void VisitCertainPointsChallengeController::OnPointVisit(CarController& car, CertainPointController& point) {
  if (!car.IsPlayer()) return;
  // A repeated visit finds nothing to erase. With points A, B and C, the visits A, B, A, C leave
  // 2, 1, 1 and 0, and the last one succeeds.
  std::erase(_pointsLeft, Ref(point));
  if (_pointsLeft.empty()) ChalengeFinished(true);
}
template struct Registered<VisitCertainPointsChallengeController>;

}  // namespace zr
