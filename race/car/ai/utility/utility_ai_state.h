#pragma once

#include "race/car/state/car_inputs.h"
#include "race/track/road_position_static.h"

namespace zr {

class CarController;

enum class UtilityAIType {
  None,
  Race,
  Drift,
  Branch,
  Block,
  Overtake,
  Attack,
  Ramp,
  Collect,
  Obstacle,
  Gate
};

struct UtilityStateSettings {
  bool enabled = true;
  float cooldown = 5;  // seconds for which the state stays selected while it is busy
  static void Describe(FieldTable& table);
};

// One thing that a bot can be about: racing, drifting, overtaking ... The processor asks every state for its weight, and
// the heaviest steers. Offline it writes the car's input in every physics step; a race server plans inputs ahead, so
// that all programs drive the bot by the same ones. Difficulty 1 decides exactly, 0 blurs weights, steering and reactions.
class UtilityAIState {
 public:
  UtilityAIState(CarController& car, const UtilityStateSettings& settings, UtilityAIType type,
                 int processingPeriod)
      : _car(car), _settings(settings), _type(type), _processingPeriod(processingPeriod) {}
  virtual ~UtilityAIState() = default;

  UtilityAIType AIType() const { return _type; }
  int ProcessingPeriod() const { return _processingPeriod; }  // physics steps between two decisions to steer
  virtual bool IsBusy() const { return true; }                // keeps control until its cooldown ends
  bool IsEnabled() const { return _settings.enabled; }
  float Cooldown() const { return _settings.cooldown; }

  virtual float EstimateWeight() = 0;  // 0..1; looks for the state's target
  virtual void Process() = 0;          // writes the car's input for this step
  virtual void ProcessNetwork(CarClientInput& input, int frameOffset) = 0;  // for that many ticks ahead

 protected:
  using Sample = RoadPositionStatic::Sample;

  float Difficulty(UtilityAIType type = UtilityAIType::None) const;  // 0..1
  static bool IsAttackEnabled();
  bool IsTeammate(const CarController& other) const;

  void BeginEstimate();                // forgets the steering; decides anew within one period
  float Blur(float weight) const;      // offline only
  void ApplyBoost();                   // burns one charge, if the bot is clever enough to
  void ProcessAttack();                // the same when a car is right ahead
  bool ValidateProcessingPeriod();     // it is time to decide about the steering
  void Steer(float steering);          // -1..1, kept until the next decision
  void ApplyCachedInput(bool isBusy);  // steers with what was decided last
  static int8_t ToStrafe(float steering);
  // The road where the car will be in that many ticks; for another car, where it would be with this one's speed.
  Sample PredictRoad(const CarController& car, int ticks) const;
  // Where the state looks for targets from: the car itself offline; on a race server, which decides ahead, where it will
  // be by then.
  struct View {
    Vec3 position, forward, right, up;
  };
  View LookAhead() const;

  CarController& _car;

 private:
  const UtilityStateSettings& _settings;
  const UtilityAIType _type;
  const int _processingPeriod;
  int _currentProcessingStep = 0;
  int8_t _strafeValueCached = 0;
};

// One that is after something, and busy for as long as that is there.
template <class Target>
class UtilityAITargetState : public UtilityAIState {
 public:
  using UtilityAIState::UtilityAIState;
  bool IsBusy() const override { return static_cast<bool>(_target); }

 protected:
  Ref<Target> _target;
};

}  // namespace zr
