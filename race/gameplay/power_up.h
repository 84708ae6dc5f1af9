#pragma once

#include <vector>

#include "foundation/settings/race_kinds.h"
#include "platform/scene/object.h"

namespace zr {

// Lies on the road and rewards the car that drives through it.
class PowerUp : public Component {
 public:
  PowerUpReward reward = PowerUpReward::None;

  static const std::vector<PowerUp*>& ActiveInstances() { return _activeInstances; }

  void OnEnabled() override { _activeInstances.push_back(this); }
  void OnDisabled() override { std::erase(_activeInstances, this); }
  static void Describe(FieldTable& table) { table.Field("reward", &PowerUp::reward); }

 private:
  static inline std::vector<PowerUp*> _activeInstances;
};

}  // namespace zr
