#pragma once

#include "platform/core/enumeration.h"

namespace zr {

// What dealt the damage. The values travel over the race network.
enum class DamageType {
  Default,
  Collision,
  Ability,
  Trap,
  JamCollision,
  BooostCollision,
  Eliminate,
  VerticalCollision,
  TrapGator,
};

// Why an object was destroyed. The values travel over the race network.
enum class DestructReason {
  HitPointsOver = 0,
  Picking = 10,
  LifeTimeExpired = 20,
  Flipped = 30,
  JamCollision = 40,
  BoostCollision = 50,
  VerticalCollision = 60,
  TrapGator = 70,
  Ability = 71,
  None = 10000,
};
template <>
const EnumInfo& EnumOf<DestructReason>();

DestructReason ToDestructReason(DamageType type);  // HitPointsOver for types without a reason of their own
DamageType ToDamageType(DestructReason reason);    // Default for every other reason, also an unknown one

}  // namespace zr
