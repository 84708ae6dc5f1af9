#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;

// A finish line: tells of the cars that reach it. Stands on a trigger.
class RaceEndCollider : public Component {
 public:
  Notification<CarController&> onFinishColliderEnter;

  static const std::vector<RaceEndCollider*>& Colliders() { return _colliders; }

  void OnEnabled() override { _colliders.push_back(this); }
  void OnDisabled() override { std::erase(_colliders, this); }
  void OnTriggerEnter(Collider& other) override;

 private:
  static inline std::vector<RaceEndCollider*> _colliders;  // in the order in which they were enabled
};

}  // namespace zr
