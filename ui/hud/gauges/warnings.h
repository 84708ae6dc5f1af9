#pragma once

#include "platform/scene/object.h"

namespace zr {

class Animator;

// Warns when the connection to the race server has been slow or lossy for a while.
class HUDWrongConnection : public Component {
 public:
  float showDelay = 2;  // seconds
  Ref<SceneObject> holder;
  Ref<Animator> animator;

  bool IsShown() const { return _isEnable; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Sample();

  float _timer = 0, _showDelayTimer = 0;  // seconds since the last sample, and of bad samples
  bool _isEnable = false;
  int _lastCountIncomingPackage = 0;  // lost ones
};

// Warns when the player has been driving the wrong way for a while. The animations show and hide the holder.
class HUDWrongDirection : public Component {
 public:
  float showDelay = 1, updateDelay = 0.25f;  // seconds
  Ref<SceneObject> holder;
  Ref<Animator> animator;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _timer = 0, _showDelayTimer = 0;  // seconds
};

// Hides a warning as soon as the player has a car.
class HUDWarning : public Component {
 public:
  Ref<SceneObject> warningRoot;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
