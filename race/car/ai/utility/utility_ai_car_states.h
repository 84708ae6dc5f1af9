#pragma once

#include "platform/maths/curve.h"
#include "race/car/ai/utility/utility_ai_state.h"

namespace zr {

// Passes a car ahead, on the side where the bot already is.
class UtilityAIStateOvertake : public UtilityAITargetState<CarController> {
 public:
  struct Settings : UtilityStateSettings {
    float weightPower = 1;
    float overtakeDistance = 25, sideDistance = 10, trackPredictionDistance = 50;  // metres
    Curve turnFactorOverAngle;           // bend of the road ahead of the opponent, degrees
    Curve climbFactorOverSlope;          // degrees
    Curve speedFactorOverDeltaSpeedKmh;  // own speed less the opponent's
    Curve distanceFactorOverDistanceNormalized;
    float nitroApplySpeedLimitKmph = 20;  // burns nitro when the speeds differ by less
    static void Describe(FieldTable& table);
  };
  UtilityAIStateOvertake(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Overtake, 5), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  float RoadFactor(const CarController& opponent) const;
  void BoostPast(float lateral);

  const Settings& _settings;
};

// Moves in front of a car that comes from behind.
class UtilityAIStateBlock : public UtilityAITargetState<CarController> {
 public:
  struct Settings : UtilityStateSettings {
    Settings() { cooldown = 2; }
    float weightPower = 1;
    float blockDistanceMin = 3, blockDistanceMax = 20, sideDistance = 10;  // metres
    Curve distanceFactorOverDistanceNormalized;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateBlock(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Block, 4), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  const Settings& _settings;
};

// Rams a car ahead with all the nitro there is. Gets angrier with time.
class UtilityAIStateAttack : public UtilityAITargetState<CarController> {
 public:
  struct Settings : UtilityStateSettings {
    float targetDistanceMax = 20;                                    // metres
    float statistWeight = 1, botWeight = 0.9f, playerWeight = 0.6f;  // by the victim
    float agressionFillTime = 5;                                     // seconds
    static void Describe(FieldTable& table);
  };
  UtilityAIStateAttack(CarController& car, const Settings& settings);

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  void UpdateAggressionLevel();
  void CalmDown();
  bool IsInReach(const CarController& victim) const;
  void BurnAllNitro();

  const Settings& _settings;
  float _aggressionLevel = 0;        // 0..1
  double _aggressionUpdateTime = 0;  // seconds
};

}  // namespace zr
