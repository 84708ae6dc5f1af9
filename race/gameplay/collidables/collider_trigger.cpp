/*
 * Switches the collider to a trigger at creation, so one must exist.
 */
#include "race/gameplay/collidables/collider_trigger.h"

#include "platform/physics/physics.h"

namespace zr {

void ColliderTrigger::OnCreated() { Get<Collider>()->SetTrigger(true); }

template struct Registered<ColliderTrigger>;

}  // namespace zr
