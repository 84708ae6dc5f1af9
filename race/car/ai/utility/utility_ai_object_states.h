/*
 * Declares the bot states that react to objects on the track; each scores its candidates in
 * EstimateWeight(), remembers one as its target and acts on it in Process() or ProcessNetwork().
 * Their tuning lies in nested Settings, which the constructors take by reference and do not copy.
 */
#pragma once

#include <vector>

#include "foundation/settings/power_up_reward.h"
#include "platform/maths/curve.h"
#include "race/car/ai/utility/utility_ai_obstacle.h"
#include "race/car/ai/utility/utility_ai_state.h"

namespace zr {

class GateScore;
class PowerUp;

// Drives through power-ups.
class UtilityAIStateCollect : public UtilityAITargetState<PowerUp> {
 public:
  struct Settings : UtilityStateSettings {
    struct WeightData {
      PowerUpReward itemType = PowerUpReward::None;
      float weight = 0;  // 0 leaves the kind alone, like those that are not listed
      static void Describe(FieldTable& table);
    };
    Curve weightOverDistance;  // metres
    Curve weightOverAngle;     // degrees
    // Limits of the first search; the follow-up search uses half of each, at most 10.
    float maxTargetAngle = 30, maxTargetDistance = 50;
    // Searched from the front, so of two entries for one kind the first counts.
    std::vector<WeightData> weightOverItemType;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateCollect(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Collect, 4), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  // Replaces _target, also with nothing, and returns the blurred weight.
  float FindTarget(const View& view, float maxDistance, float maxAngle);
  void FindFollowUp();
  bool DropInactiveTarget();  // whether there is none left
  static float SteerTo(float ahead, float side);

  // Must outlive the state; changes to it show in the next estimate.
  const Settings& _settings;
};

// Passes scoring gates, by aiming for their lane.
class UtilityAIStateGate : public UtilityAITargetState<GateScore> {
 public:
  struct Settings : UtilityStateSettings {
    float maxTargetDistance = 50;  // metres
    // Read at the distance divided by maxTargetDistance, so 20 m of 50 is read at 0.4.
    Curve weightOverDistanceNormalized;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateGate(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Gate, 4), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  float GateDifficulty() const;
  void AimForTarget(const Vec3& forward);

  const Settings& _settings;
  double _intelligenceTimeout = 0;  // no gates before this time, seconds
};

// Steers round what stands in the way.
class UtilityAIStateObstacle : public UtilityAITargetState<UtilityAiObstacle> {
 public:
  struct Settings : UtilityStateSettings {
    struct WeightOverType {
      UtilityAiObstacle::ObstacleType type = UtilityAiObstacle::ObstacleType::Obstalce;
      // A weight of 0 can't beat the starting best of 0, so such obstacles are ignored.
      float weight = 0;
      static void Describe(FieldTable& table);
    };
    float maxTargetDistance = 50;  // metres
    float maxTargetAngle = 5;      // degrees
    Curve weightOverDistanceNormalized;
    // Types that are not listed are not steered round.
    std::vector<WeightOverType> weightMaxOverType;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateObstacle(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Obstacle, 4), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  // roadRight measures the distance to the side, right picks the side; the result is positive to
  // the right.
  float SteerRound(const Vec3& position, const Vec3& roadRight, const Vec3& right) const;

  const Settings& _settings;
};

}  // namespace zr
