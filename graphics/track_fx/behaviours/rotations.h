#pragma once

#include "platform/scene/object.h"

namespace zr {

// Keeps the world rotation that its object has in the first frame after being enabled, whatever the parents do.
class PreserveRotationAfterEnabled : public Component {
 public:
  void OnEnabled() override { _isInitialized = false; }
  void OnFrame() override;

 private:
  Quat _initialRotation;
  bool _isInitialized = false;
};

// Turns an object by a random angle, so that copies of a prop don't look alike.
class SetRandomRotationOnStart : public Component {
 public:
  Vec3 axis;                   // shares of that angle about the object's own axes
  Ref<SceneObject> transform;  // its own object when not set

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// Gives an object the rotation of the first car that touches the collider, once for each time that it is enabled.
class SetRotationOnCarCollision : public Component {
 public:
  Ref<SceneObject> target;
  Ref<Collider> collider;  // its object's when not set

  void OnEnabled() override;
  void OnTriggerEnter(Collider& other) override;
  void OnContactBegin(const Contact& contact) override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
