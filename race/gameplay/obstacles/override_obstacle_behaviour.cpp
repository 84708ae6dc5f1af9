/*
 * Keeps a count of the enabled volumes in the world state, so that a search for one can be skipped
 * while there are none, and hands a volume's drag to a prop.
 */
#include "race/gameplay/obstacles/override_obstacle_behaviour.h"

#include "platform/core/world_state.h"
#include "platform/physics/physics.h"

namespace zr {

namespace {

struct OverrideVolumes {
  int enabled = 0;
};

}  // namespace

bool OverrideObstacleBehaviour::HaveInstances() { return WorldState<OverrideVolumes>().enabled > 0; }
void OverrideObstacleBehaviour::OnEnabled() { ++WorldState<OverrideVolumes>().enabled; }
void OverrideObstacleBehaviour::OnDisabled() { --WorldState<OverrideVolumes>().enabled; }

Ref<OverrideObstacleBehaviour> OverrideObstacleBehaviour::Check(const Collider& collider) {
  if (!HaveInstances()) return {};
  const Ref<OverrideObstacleBehaviour> volume = collider.Get<OverrideObstacleBehaviour>();
  // The count only tells that some volume is enabled, so this one still has to be checked itself.
  return volume && volume->IsActiveAndEnabled() ? volume : nullptr;
}

void OverrideObstacleBehaviour::ApplyDrag(Body& prop) const {
  // Replaces both dampings of the body instead of adding to them.
  prop.linearDamping = drag;
  prop.angularDamping = angularDrag;
}

void OverrideObstacleBehaviour::Describe(FieldTable& table) {
  using T = OverrideObstacleBehaviour;
  table.Field("gravityFactor", &T::gravityFactor)
      .Field("drag", &T::drag)
      .Field("angularDrag", &T::angularDrag);
}
template struct Registered<OverrideObstacleBehaviour>;

}  // namespace zr
