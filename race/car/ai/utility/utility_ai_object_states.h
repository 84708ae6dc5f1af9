#pragma once

#include <vector>

#include "foundation/settings/race_kinds.h"
#include "platform/maths/curve.h"
#include "race/car/ai/utility/utility_ai_obstacle.h"
#include "race/car/ai/utility/utility_ai_state.h"

namespace zr {

class GateScore;
class PowerUp;

// Drives through power-ups.
class UtilityAIStateCollect : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    struct WeightData {
      PowerUpReward itemType = PowerUpReward::None;
      float weight = 0;  // 0 leaves the kind alone, like those that are not listed
      static void Describe(FieldTable& table);
    };
    Curve weightOverDistance;  // metres
    Curve weightOverAngle;     // degrees
    float maxTargetAngle = 30, maxTargetDistance = 50;
    std::vector<WeightData> weightOverItemType;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateCollect(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings), _settings(settings) {}

  UtilityAIType AIType() const override { return UtilityAIType::Collect; }
  int ProcessingPeriod() const override { return 4; }
  bool IsBusy() const override { return static_cast<bool>(_target); }
  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  float FindTarget(const View& view, float maxDistance, float maxAngle);
  void FindFollowUp();
  bool DropInactiveTarget();  // whether there is none left
  static float SteerTo(float ahead, float side);

  const Settings& _settings;
  Ref<PowerUp> _target;
};

// Passes scoring gates, by aiming for their lane.
class UtilityAIStateGate : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    float maxTargetDistance = 50;  // metres
    Curve weightOverDistanceNormalized;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateGate(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings), _settings(settings) {}

  UtilityAIType AIType() const override { return UtilityAIType::Gate; }
  int ProcessingPeriod() const override { return 4; }
  bool IsBusy() const override { return static_cast<bool>(_target); }
  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  float GateDifficulty() const;
  void AimForTarget(const Vec3& forward);

  const Settings& _settings;
  Ref<GateScore> _target;
  double _intelligenceTimeout = 0;  // no gates before this time, seconds
};

// Steers round what stands in the way.
class UtilityAIStateObstacle : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    struct WeightOverType {
      UtilityAiObstacle::ObstacleType type = UtilityAiObstacle::ObstacleType::Obstalce;
      float weight = 0;
      static void Describe(FieldTable& table);
    };
    float maxTargetDistance = 50;  // metres
    float maxTargetAngle = 5;      // degrees
    Curve weightOverDistanceNormalized;
    std::vector<WeightOverType> weightMaxOverType;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateObstacle(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings), _settings(settings) {}

  UtilityAIType AIType() const override { return UtilityAIType::Obstacle; }
  int ProcessingPeriod() const override { return 4; }
  bool IsBusy() const override { return static_cast<bool>(_target); }
  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  float SteerRound(const Vec3& position, const Vec3& roadRight, const Vec3& right) const;

  const Settings& _settings;
  Ref<UtilityAiObstacle> _target;
};

}  // namespace zr
