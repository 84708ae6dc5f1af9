/*
 * Keeps a small state machine that looks for a car ahead, pursues it and overtakes it. OnFrame
 * counts down a random reaction time and then lets Decide make at most one change of state, using
 * the distances of the VantorAIManager singleton. _targetCar links the states: Cruise chooses it,
 * and the other two measure against it.
 */
#include "race/car/ai/vantor_ai.h"

#include <limits>

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/track/road_position_static.h"

namespace zr {

template struct Registered<VantorAIManager>;
template struct Registered<VantorAI>;

void VantorAIManager::Describe(FieldTable& table) {
  table.Field("targetScanRadius", &VantorAIManager::targetScanRadius);
  table.Field("pursueStartDistance", &VantorAIManager::pursueStartDistance);
  table.Field("pursueEndDistance", &VantorAIManager::pursueEndDistance);
  table.Field("overtakeStartDistance", &VantorAIManager::overtakeStartDistance);
  table.Field("overtakeEndDistance", &VantorAIManager::overtakeEndDistance);
}

void VantorAI::Init(float minReactionTime, float maxReactionTime) {
  _minReactionTime = minReactionTime;
  _maxReactionTime = maxReactionTime;
}

void VantorAI::OnCreated() {
  _car = Get<CarController>();
  // The first wait uses the limits known by now; those that Init sets later count from the next
  // draw on.
  _timeToNextDecision = Random::Shared().Range(_minReactionTime, _maxReactionTime);
}

void VantorAI::OnFrame() {
  _timeToNextDecision -= Time::Delta();
  // Without a manager the timer just runs on below zero, so the decision falls in the first frame
  // that has one.
  if (_timeToNextDecision >= 0 || !VantorAIManager::Instance()) return;
  _timeToNextDecision = Random::Shared().Range(_minReactionTime, _maxReactionTime);
  Decide();
}

float VantorAI::GetDistance(const CarController& car) const {
  const Vec3 offset = car.Object().Position() - Object().Position();
  const float radius = VantorAIManager::Instance()->targetScanRadius;
  // The radius tests the full distance, but the result is only the part along the car's nose: a
  // car 3 m ahead and 4 m aside is 5 m off and yields 3. Cars behind yield negative values.
  return Length(offset) > radius ? std::numeric_limits<float>::infinity() : Dot(offset, Object().Forward());
}

void VantorAI::Decide() {
  const VantorAIManager& distances = *VantorAIManager::Instance();
  // The target may have gone since the last decision. This must come first, as the code below
  // dereferences it.
  if (_state != State::Cruise && !_targetCar) _state = State::Cruise;
  if (_state == State::Cruise) {
    float nearest = std::numeric_limits<float>::infinity();
    for (CarController* other : CarController::Instances()) {
      const float distance = GetDistance(*other);
      // Cars out of the radius drop out here as well, because infinity is not below the initial
      // nearest.
      if (_car == other || distance <= 0 || distance >= nearest) continue;
      nearest = distance;
      _targetCar = other;
      _state = State::Pursue;
    }
    return;
  }
  const float distance = GetDistance(*_targetCar);
  if (_state == State::Pursue) {
    if (distance < 0 || distance > distances.pursueEndDistance) {
      _state = State::Cruise;
    } else if (distance < distances.overtakeStartDistance) {
      _overtakeSide = !RoadPositionStatic::GetCurrentLane(_targetCar->RoadState()).LeftLane();
      _state = State::Overtake;
    }
  } else if (distance < -distances.overtakeEndDistance) {
    _state = State::Cruise;
  }
}

}  // namespace zr
