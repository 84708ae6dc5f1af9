#pragma once

#include <functional>

#include "foundation/pools/scene_object_pool.h"

namespace zr {

// One flying reward icon. It follows a random curve to its goal, faster and faster, and then returns to its pool.
class RewardMover : public PoolObject {
 public:
  enum class Style { WithUp, MoreLiner };  // a wide swing, or nearly straight

  // `onFinish` runs exactly once: on landing, or when the icon is hidden before.
  void MoveTo(SceneObject& from, SceneObject& to, std::function<void()> onFinish);
  void SetPositions(SceneObject& from, SceneObject& to);

  void Activate() override { Object().SetActive(true); }
  void Deactivate() override;
  bool IsActive() const override { return Object().IsActive(); }
  void OnDisabled() override { Finish(); }
  static void Describe(FieldTable& table);

 private:
  static Routine Move(Ref<RewardMover> self);
  void Finish();

  // --- settings ---
  Style _style = Style::WithUp;
  float _speed = 1, _acceleration = 1;  // shares of the way per second, and per second squared
  float _rotationSpeed = 1;             // degrees per second
  // The control values of its size along the way.
  float _scaleFrom = 1, _scaleP1 = 1, _scaleP2 = 1, _scaleTo = 1;

  // --- the flight ---
  Ref<SceneObject> _to;
  Vec3 _start, _p1, _p2;
  Routine _flight;
  std::function<void()> _onFinish;
};

}  // namespace zr
