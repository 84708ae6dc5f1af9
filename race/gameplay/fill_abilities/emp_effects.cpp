/*
 * Runs the shield's life as one routine: wait, trigger the closing animation, let it play,
 * deactivate. Stop restarts that routine without the wait, while StopNow skips the animation.
 */
#include "race/gameplay/fill_abilities/emp_effects.h"

#include "platform/animation/animator.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collidables/collider_trigger.h"

namespace zr {

template struct Registered<EmpBlastEffect>;
template struct Registered<EmpEngineDisableEffect>;

void EmpShieldEffect::Init(float lifeTime) {
  // It has to meet pick-ups, which are triggers too.
  effectVolumeTrigger->Get<Collider>()->SetSeenByTriggers(true);
  _vfxCoroutine.Stop();
  // The animation counts towards the lifetime: with 10 seconds and an animation of 1, closing
  // starts at 9. Init(0) gives -1, so CloseAfter doesn't wait at all.
  _vfxCoroutine = StartRoutine(CloseAfter(lifeTime - offAnimDuration));
}

void EmpShieldEffect::Stop() {
  if (_vfxCoroutine.IsRunning()) Init(0);
}

Routine EmpShieldEffect::CloseAfter(float seconds) {
  if (seconds > 0) co_await Seconds(seconds);
  vfxAnimator->SetTrigger("Off");
  co_await Seconds(offAnimDuration);
  Deactivate();
}

void EmpShieldEffect::Deactivate() {
  // Listeners are told before the base call, while the effect is still active, and a second
  // Deactivate doesn't tell them again.
  if (IsActive()) onDeactivate.SafetyInvoke(*this);
  PooledEffect::Deactivate();
}

void EmpShieldEffect::Describe(FieldTable& table) {
  table.Field("effectVolumeTrigger", &EmpShieldEffect::effectVolumeTrigger)
      .Field("vfxAnimator", &EmpShieldEffect::vfxAnimator);
  table.Field("offAnimDuration", &EmpShieldEffect::offAnimDuration);
}
template struct Registered<EmpShieldEffect>;

}  // namespace zr
