/*
 * Waits after being enabled, then acts once on its target and disables itself. Enabling it again
 * starts a new wait.
 */
#include "race/gameplay/obstacles/delayed_action.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

void DelayedAction::OnEnabled() {
  // The flag makes one enabling act without delay and is cleared by it. With a delay of 3 seconds,
  // a later enabling at time 10 acts at 13.
  _actionTime = Time::Now() + (std::exchange(_isFirstTime, false) ? 0 : delaySeconds);
}

bool DelayedAction::IsConditionReady() const { return Time::Now() >= _actionTime; }

void DelayedAction::OnFrame() {
  if (!IsConditionReady()) return;
  // Disabled before acting, so that an action which enables this component again isn't undone. A
  // missing target uses up the wait all the same.
  SetEnabled(false);
  if (target) Act();
}

void DelayedAction::Act() const {
  switch (actionType) {
    case ActionType::DEACTIVATION: return target->SetActive(false);
    case ActionType::ACTIVATION:
      target->SetActive(true);
      // Activating an object doesn't enable a component that was disabled by itself, so the
      // destructible is enabled separately.
      return SetEnableComponentSafety<GameplayDestructible>(*target, true);
    case ActionType::DESTRUCTION: return Destroy(target);
    case ActionType::RESPAWN:
      if (const Ref<IRespawnable> respawnable = target->Get<IRespawnable>()) return respawnable->Respawn();
      return LogError("Object delayed action try to respawn haven't respawn method! {0}", target->name);
  }
}

void DelayedAction::Describe(FieldTable& table) {
  table.Field("type", &DelayedAction::actionType).Field("object", &DelayedAction::target);
  table.Field("delaySeconds", &DelayedAction::delaySeconds);
}
template struct Registered<DelayedAction>;

}  // namespace zr
