#pragma once

#include "platform/scene/object.h"

namespace zr {

class Body;
class PowerUp;

// A coin that flies onto the road, bounces a few times, settles, and can be picked up until its time is over. Its child
// is a disposable PowerUp. It comes from OnCrashCoinsPool, and whoever takes it places and pushes it.
class OnCrashCoin : public Component {
 public:
  Ref<Collider> triggerCollider;  // of the pick-up; off during the first second
  Ref<SceneObject> shadow;        // shown from the first bounce
  float disableAfterTime = 20;    // seconds
  int bounceCount = 3;
  float maxBounceForce = 8;  // newton seconds of the first bounce; the second has half of it, and so on

  Body& Rigidbody() const;

  void OnEnabled() override;
  void OnFrame() override;
  void OnContactBegin(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  PowerUp& Coin() const;
  void StartAdjustToRoad(const Vec3& roadNormal);
  void OnAdjustToRoad(float dt);

  double _enabledAt = 0;  // game time
  int _currentBounceCount = 0;
  bool _isAdjustingToRoadActive = false;
  float _adjustingProgress = 0;  // 0..1
  Quat _startRotation, _rotationOnRoad;
};

}  // namespace zr
