/*
 * Translates between what dealt the damage and why an object was destroyed, and gives the reasons
 * their names. Both directions search the same table, so a pair entered there works both ways.
 */
#include "race/gameplay/damage/damage_types.h"

#include <algorithm>
#include <array>
#include <utility>

namespace zr {

namespace {

using TypeAndReason = std::pair<DamageType, DestructReason>;
// Each type and each reason may stand here once, because a search stops at its first match. Types
// that are left out don't survive the way there and back: Trap becomes HitPointsOver, and that
// becomes Default.
constexpr std::array<TypeAndReason, 5> typesWithReason{{
    {DamageType::Ability, DestructReason::Ability},
    {DamageType::JamCollision, DestructReason::JamCollision},
    {DamageType::BooostCollision, DestructReason::BoostCollision},
    {DamageType::VerticalCollision, DestructReason::VerticalCollision},
    {DamageType::TrapGator, DestructReason::TrapGator},
}};

}  // namespace

template <>
const EnumInfo& EnumOf<DestructReason>() {
  // Names and numbers are written out a second time here, so a change to the enum has to be made
  // in this list too.
  static const EnumInfo info("DestructReason", {{"HitPointsOver", 0},
                                                {"Picking", 10},
                                                {"LifeTimeExpired", 20},
                                                {"Flipped", 30},
                                                {"JamCollision", 40},
                                                {"BoostCollision", 50},
                                                {"VerticalCollision", 60},
                                                {"TrapGator", 70},
                                                {"Ability", 71},
                                                {"None", 10000}});
  return info;
}

DestructReason ToDestructReason(DamageType type) {
  const auto found = std::ranges::find(typesWithReason, type, &TypeAndReason::first);
  return found == typesWithReason.end() ? DestructReason::HitPointsOver : found->second;
}

DamageType ToDamageType(DestructReason reason) {
  const auto found = std::ranges::find(typesWithReason, reason, &TypeAndReason::second);
  return found == typesWithReason.end() ? DamageType::Default : found->first;
}

}  // namespace zr
