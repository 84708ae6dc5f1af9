#pragma once

#include "platform/core/enumeration.h"

namespace zr {

// What a pick-up gives. The values are stored and sent over the network, so they must not change.
enum class PowerUpReward {
  Coin = 20,
  SpeedUpZone = 40,
  Shield = 80,
  Nitro = 120,
  AbilityLightning = 130,
  AbilityMines = 140,
  AbilityGhost = 150,
  None = 254,
  Unknown = 255,
};
template <>
struct EnumRange<PowerUpReward> {
  static constexpr int first = 0, last = 255;
};

}  // namespace zr
