#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;

// Distances of all VantorAI, in metres.
class VantorAIManager : public SingletonDestructible<VantorAIManager> {
 public:
  float targetScanRadius = 25;
  float pursueStartDistance = 15, pursueEndDistance = 20;
  float overtakeStartDistance = 5, overtakeEndDistance = 5;
  static void Describe(FieldTable& table);
};

// Tells what a stock car is about with the cars around it. Steers nothing: for whoever looks on.
class VantorAI : public Component {
 public:
  enum class State { Cruise, Pursue, Overtake, SmallManeuver };

  void Init(float minReactionTime, float maxReactionTime);  // seconds between two decisions
  State CurrentState() const { return _state; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void Decide();
  float GetDistance(const CarController& car) const;  // ahead, metres; infinite out of sight

  State _state = State::Cruise;
  float _timeToNextDecision = 0;
  float _minReactionTime = 0, _maxReactionTime = 1;
  Ref<CarController> _car, _targetCar;
  bool _overtakeSide = false;  // the target has no lane to its left
};

}  // namespace zr
