/*
 * Starts a countdown whenever the effect is activated and hands it back at the end; a newer
 * countdown replaces the running one.
 */
#include "race/gameplay/effects/timed_effect.h"

namespace zr {

void TimedEffect::Activate() {
  PooledEffect::Activate();
  DeactivateAfter(lifeTime);
}

void TimedEffect::DeactivateAfter(float seconds) {
  StopAllRoutines();
  StartRoutine(WaitAndDeactivate(seconds));
}

Routine TimedEffect::WaitAndDeactivate(float seconds) {
  co_await Seconds(seconds);
  Deactivate();
}

void TimedEffect::OnDisabled() {
  // Still active in itself, it was switched off through a parent. Deactivate clears that flag
  // first, so it isn't entered twice.
  if (IsActive()) Deactivate();
}

void TimedEffect::Describe(FieldTable& table) { table.Field("lifeTime", &TimedEffect::lifeTime); }
template struct Registered<TimedEffect>;

}  // namespace zr
