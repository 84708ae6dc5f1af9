#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"

namespace zr {

class Collidable;

// Timed effects that a collision or an ability starts on a car, at most one of each type for a car. The only type that
// anybody starts changes the car's forward speed at once, and then stays for its steps so that it can be found and
// ended.
class CarCollisionEffectManager : public SingletonDestructible<CarCollisionEffectManager> {
 public:
  enum class EffectType {
    Side,
    Strafe,
    Velocity,
    Spin,
    DisableFwdAccel,
    DisableFwdDeccel,
    ClampStrafeLeft,
    ClampStrafeRight,
    EdgeSideHitSuspension,
    VerticalHitSuspension,
    DisableCrossTurn,
    Impact,
    None
  };

  // `speedDelta` in m/s, negative to slow down; `duration` in seconds. Restarts an effect that runs.
  void StartForwardVelocityEffect(Collidable& target, const Collidable& other, float speedDelta,
                                  const Vec3& contactPoint, float duration);
  // Ends the target's effect of the type once it has run for so many seconds.
  void TerminateAllEffects(const Collidable& target, EffectType type, float timePassedRequirement = 0);
  bool EffectIsActive(const Collidable& target, EffectType type) const;
  void UpdateTick(float dt);  // once in every physics step, before the cars

 private:
  struct Effect {
    Ref<Collidable> collidable;
    EffectType type = EffectType::None;
    int iterationsCount = 1, iterationIndex = 0;  // physics steps: in all, and done
    float time = 0;                               // seconds it has run

    bool Is(const Collidable& target, EffectType kind) const {
      return collidable.Get() == &target && type == kind;
    }
  };

  std::vector<Effect> _effects;
};

}  // namespace zr
