/*
 * Holds an ordered list of behaviours for a background car and runs them on each tick until one
 * claims it.
 */
#include "race/car/ai/statist_ai.h"

#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<StatistAI>;

void StatistAI::StatistAIRace::Init(CarController& car) {
  _car = car;
  _desiredFLane = car.RoadState().LanePosition();
}

void StatistAI::Init(CarController& car) {
  // Cleared first, so that another Init replaces the behaviours instead of stacking them.
  _ai.clear();
  _ai.emplace_back(std::make_unique<StatistAIRace>())->Init(car);
}

void StatistAI::UpdateTick() {
  for (const std::unique_ptr<SimpleAI>& behaviour : _ai)
    if (behaviour->Validate() && behaviour->Process()) return;
}

}  // namespace zr
