#pragma once

#include "platform/scene/object.h"

namespace zr {

// Something that can come back after it was destroyed or collected.
class IRespawnable {
 public:
  virtual ~IRespawnable() = default;
  virtual void Respawn() = 0;
};

// Does something to an object a while after it was enabled, then disables itself. It stands on another object than the
// one it acts on, which is inactive meanwhile. The first time it is enabled, it acts without the delay.
class DelayedAction : public Component {
 public:
  enum class ActionType { DEACTIVATION = 0, ACTIVATION = 19, DESTRUCTION = 40, RESPAWN = 60 };

  ActionType actionType = ActionType::DEACTIVATION;
  Ref<SceneObject> target;
  float delaySeconds = 0;

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual bool IsConditionReady() const;

 private:
  void Act() const;

  bool _isFirstTime = true;
  double _actionTime = 0;  // game time
};

}  // namespace zr
