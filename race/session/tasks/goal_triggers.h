#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"

// Volumes on the track that count for a goal. Each stands on a collider, and reports every contact with a car.
namespace zr {

class CarController;

class GoalVolumeTrigger : public Component {
 public:
  static inline Notification<CarController&> onEnter;

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
};

class HiddenObjectTrigger : public Component {
 public:
  static inline Notification<CarController&> onEnter;

  // In the campaign only main races have a hidden object, and only until it has been found.
  void DestroyIfNeedToHide();

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace zr
