#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// Makes the collider on its object a trigger, and reports what enters it.
class ColliderTrigger : public Component {
 public:
  Notification<Collider&> onEnter;

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override { onEnter.SafetyInvoke(other); }
};

}  // namespace zr
