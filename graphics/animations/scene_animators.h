#pragma once

#include "platform/scene/object.h"

namespace zr {

// Starts one of a dragon model's animations, on the animator of its object.
class DragonAnimation : public Component {
 public:
  enum class CurrentAnimationIs { Idle, Fly, Path_01, Path_02, Path_03, Path_04, Path_05 };

  CurrentAnimationIs currentAnimationIs = CurrentAnimationIs::Idle;

  void SetAnimation(int num);  // by its value; others do nothing

  void OnStarted() override { SetAnimation(int(currentAnimationIs)); }
  static void Describe(FieldTable& table);
};

// Moves and turns its object steadily, in its own space.
class ObjectMover : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _movementSpeedMps;
  Vec3 _rotationSpeedDps;  // degrees per second about each axis
};

}  // namespace zr
