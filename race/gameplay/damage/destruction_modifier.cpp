/*
 * Decides whether a wreck may go before its delay is over. Init sets the start time for each
 * destruction, and CanRemoveInstantly is a condition of the other answers, so a request made too
 * early counts once the minimum has passed.
 */
#include "race/gameplay/damage/destruction_modifier.h"

#include <algorithm>

#include "platform/core/time.h"

namespace zr {

void DestructionModifier::Init(double destructionTime) {
  _destructionTime = destructionTime;
  _instantRemove = false;
}

bool DestructionModifier::CanRemoveInstantly() const {
  constexpr double shortestWreckSeconds = 0.2;
  // Destroyed at 10.0, a wreck may go at 10.3 but not yet at 10.1, unless removeInstantly skips
  // the minimum.
  return Time::Now() - _destructionTime > shortestWreckSeconds || removeInstantly;
}

void DestructionModifier::AddInstantRemoveTargets(CollidableType type) {
  if (std::ranges::count(_instantRemoveTargets, type) == 0) _instantRemoveTargets.push_back(type);
}

bool DestructionModifier::IsInstantRemoveTarget(CollidableType type) const {
  return CanRemoveInstantly() && std::ranges::count(_instantRemoveTargets, type) > 0;
}

void DestructionModifier::Describe(FieldTable& table) {
  table.Field("removeOnAngularVelocity", &DestructionModifier::removeOnAngularVelocity);
  table.Field("instantRemoveTargets", &DestructionModifier::_instantRemoveTargets);
  table.Field("oneHitDestruction", &DestructionModifier::isOneHitDestruction);
}

}  // namespace zr
