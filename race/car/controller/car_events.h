#pragma once

#include "platform/core/notification.h"
#include "platform/physics/physics.h"
#include "race/gameplay/damage/destruct_listeners.h"

namespace zr {

// Tells others of what a car touches and of its end.
class CarEvents : public Component {
 public:
  Notification<const Contact&> onCollisionEnter, onCollisionStay, onCollisionExit;
  Notification<Collider&> onTriggerEnter, onTriggerExit;
  Notification<Collidable&, DestructReason, Ref<DamageDealer>, const Contact*> onStartDestruct;
  Notification<> onDisolveEffect;
  Notification<> onLaneSwitchLeft, onLaneSwitchRight;  // for turn signals; no step raises them

  void OnContactBegin(const Contact& contact) override { onCollisionEnter.SafetyInvoke(contact); }
  void OnContactStay(const Contact& contact) override { onCollisionStay.SafetyInvoke(contact); }
  void OnContactEnd(const Contact& contact) override { onCollisionExit.SafetyInvoke(contact); }
  void OnTriggerEnter(Collider& other) override { onTriggerEnter.SafetyInvoke(other); }
  void OnTriggerExit(Collider& other) override { onTriggerExit.SafetyInvoke(other); }
};

}  // namespace zr
