#pragma once

#include <array>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/gameplay/pickups/power_up_processors.h"

namespace zr {

class Participant;

// Takes pick-ups for its car: decides whether the car may have one, starts the processor of its kind and announces it.
// Whoever listens gives the reward its further effect, such as nitro energy and statistics. Also shields a car that
// comes onto the track during the race.
class PowerUpReceiver : public Component {
 public:
  static inline Notification<Participant&, const PowerUpData&> onCollectPowerUp;
  // A shield or a speed-up begins and ends.
  Notification<PowerUpReward> onPowerUpActivation, onPowerUpDeactivation;

  // False when the pick-up is to stay on the track. Nitro for a full tank stays, but is announced all the same.
  bool CollectPowerUp(const PowerUpData& data);
  bool UsePowerUp(const PowerUpData& data);  // only starts its processor

  bool IsActive(PowerUpReward reward) const;
  float GetValue(PowerUpReward reward) const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override { _speedUpZone.ProcessStep(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  PowerUpProcessorAbstract* GetProcessor(PowerUpReward reward) const;  // null for a reward without one
  void OnCarStarted();

  Ref<CarController> _carController;
  PowerUpProcessorCoin _coin{*this};
  PowerUpProcessorShield _shield{*this};
  PowerUpProcessorSpeedUpZone _speedUpZone{*this};
  std::array<PowerUpProcessorAbstract*, 3> _processors{&_coin, &_shield, &_speedUpZone};
};

}  // namespace zr
