/*
 * Answers whether a point or a hit direction is covered while the shield is active. Points are
 * tested against the boxes unless the type is Full, whereas directions go by the type alone, so
 * the two answers rest on different data.
 */
#include "race/gameplay/component_abilities/car_ability_shield.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "platform/physics/physics.h"

namespace zr {

void CarAbilityShield::Show(bool on) { SetActiveSafe(shieldFx, on); }

bool CarAbilityShield::IsPointShielded(const Vec3& worldPoint) const {
  // The point is taken into the box's own frame, so a turned car needs no special care. With a
  // size of 2, half is 1: an offset of 0.9 is inside, while one of exactly 1 is not.
  auto holdsPoint = [&](const Ref<BoxCollider>& box) {
    const Vec3 local = box->Object().WorldToLocal().Point(worldPoint) - box->center, half = box->size / 2;
    return std::fabs(local.x) < half.x && std::fabs(local.y) < half.y && std::fabs(local.z) < half.z;
  };
  return IsUndamagable() || (IsActive() && std::ranges::any_of(shieldVolume, holdsPoint));
}

bool CarAbilityShield::IsDirectoinShielded(CarHitDirection hitDirection) const {
  if (!IsActive()) return false;
  switch (shieldType) {
    case ShieldAbilityType::Full: return true;
    case ShieldAbilityType::Front: return hitDirection == CarHitDirection::Front;
    case ShieldAbilityType::Rear: return hitDirection == CarHitDirection::Rear;
    case ShieldAbilityType::LeftRight:
      return hitDirection == CarHitDirection::Left || hitDirection == CarHitDirection::Right;
    default: return false;
  }
}

void CarAbilityShield::Describe(FieldTable& table) {
  using T = CarAbilityShield;
  ComponentAbility::Describe(table);
  table.Field("shieldType", &T::shieldType)
      .Field("shieldFx", &T::shieldFx)
      .Field("shieldVolume", &T::shieldVolume);
}
template struct Registered<CarAbilityShield>;

}  // namespace zr
