#pragma once

#include "platform/core/notification.h"
#include "race/gameplay/effects/timed_effect.h"

namespace zr {

class Animator;
class ColliderTrigger;

// The wave of an EMP blast.
class EmpBlastEffect : public TimedEffect {};

// Shows on a car that the blast has slowed down.
class EmpEngineDisableEffect : public TimedEffect {};

// The shield that a car wears after its blast. It closes with an animation.
class EmpShieldEffect : public PooledEffect {
 public:
  Ref<ColliderTrigger> effectVolumeTrigger;  // reports what touches it
  Ref<Animator> vfxAnimator;
  float offAnimDuration = 0;  // seconds

  Notification<EmpShieldEffect&> onDeactivate;

  void Init(float lifeTime);  // it has closed after so many seconds
  void Stop();                // begins to close; nothing once it is gone
  void StopNow() { Deactivate(); }

  void Deactivate() override;
  static void Describe(FieldTable& table);

 private:
  Routine CloseAfter(float seconds);

  Routine _vfxCoroutine;
};

}  // namespace zr
