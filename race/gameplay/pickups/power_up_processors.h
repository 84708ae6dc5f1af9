#pragma once

#include "foundation/settings/power_up_reward.h"

// What a collected pick-up does to its car over time. A receiver has one processor for each kind.

namespace zr {

class CarController;
class PowerUpReceiver;

class PowerUpProcessorAbstract {
 public:
  explicit PowerUpProcessorAbstract(PowerUpReceiver& receiver) : _receiver(receiver) {}
  virtual ~PowerUpProcessorAbstract() = default;

  virtual PowerUpReward ProcessorType() const = 0;
  virtual void Init() {}  // for a car that comes onto the track
  virtual bool Activate(float seconds, float value) = 0;
  virtual void Process() {}  // every frame
  virtual bool IsActive() const { return false; }
  virtual float Value() const { return 0; }

 protected:
  CarController& Car() const;
  void OnActivate() const;
  void OnDeactivate() const;

 private:
  PowerUpReceiver& _receiver;  // owns this
};

// Scores in a contest for coins, and pleases a bot.
class PowerUpProcessorCoin : public PowerUpProcessorAbstract {
 public:
  using PowerUpProcessorAbstract::PowerUpProcessorAbstract;
  PowerUpReward ProcessorType() const override { return PowerUpReward::Coin; }
  bool Activate(float seconds, float value) override;
};

// Makes the car undamageable. Another shield replaces the time that is left.
class PowerUpProcessorShield : public PowerUpProcessorAbstract {
 public:
  using PowerUpProcessorAbstract::PowerUpProcessorAbstract;
  PowerUpReward ProcessorType() const override { return PowerUpReward::Shield; }
  void Init() override;
  bool Activate(float seconds, float value) override;
  void Process() override;
  bool IsActive() const override { return _isActive; }

 private:
  bool _isActive = false;
  double _endTime = 0;  // game time
};

// Accelerates the car. Another zone restarts the time, but never shortens it.
class PowerUpProcessorSpeedUpZone : public PowerUpProcessorAbstract {
 public:
  using PowerUpProcessorAbstract::PowerUpProcessorAbstract;
  PowerUpReward ProcessorType() const override { return PowerUpReward::SpeedUpZone; }
  void Init() override;
  bool Activate(float seconds, float value) override;
  void Process() override;
  void ProcessStep();  // before the car's tick, so that the push doesn't depend on the frame rate
  bool IsActive() const override;
  float Value() const override { return IsActive() ? _speedUpAccel : 0; }

 private:
  bool _wasActive = false;
  double _speedUpTime = -1;  // step time of its end
  float _speedUpAccel = 0;   // m/s²
};

}  // namespace zr
