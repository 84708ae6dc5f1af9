#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Collidable;
class ParticleSystem;

// A prop that the first touch of a car swaps for its broken look, such as a window pane. Stands on a trigger.
class ReplaceObstacle : public Component {
 public:
  Ref<SceneObject> whole, replacement;
  Ref<ParticleSystem> particleSystem;  // may be none
  bool ignoreStatists = false;

  Notification<Collidable& /*car*/> onReplace;

  void Replace(const Collider& touching);

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

// A group of window panes. Reports each car that breaks any of them, once.
class DestructibleWindows : public Component {
 public:
  std::vector<Ref<ReplaceObstacle>> replaceObstacles;

  static inline Notification<Collidable& /*car*/> onDestroyWindow;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnReplaced(Collidable& car);

  std::vector<Ref<Collidable>> _collidables;  // reported
};

}  // namespace zr
