#pragma once

#include <vector>

#include "platform/content/fields.h"
#include "race/gameplay/collidables/collidable_types.h"

namespace zr {

// Ways in which the wait between the start of a destruction and its end is cut short.
class DestructionModifier {
 public:
  // --- settings ---
  // Degrees per second; above 0, a wreck that turns more slowly is removed.
  float removeOnAngularVelocity = 0;
  bool isOneHitDestruction = false;  // any touch of another car destroys it, also on a client

  bool removeInstantly = false;  // ends the wait at once: a crushed or swallowed car

  void Init(double destructionTime);
  bool CanRemoveInstantly() const;  // a wreck is shown for a moment at least
  bool InstantRemove() const { return CanRemoveInstantly() && _instantRemove; }
  void SetInstantRemove(bool value) { _instantRemove = value; }

  // Kinds of objects whose touch removes the wreck.
  void AddInstantRemoveTargets(CollidableType type);
  bool IsInstantRemoveTarget(CollidableType type) const;

  static void Describe(FieldTable& table);

 private:
  std::vector<CollidableType> _instantRemoveTargets;
  bool _instantRemove = false;
  double _destructionTime = 0;  // game time
};

}  // namespace zr
