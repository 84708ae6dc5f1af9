#pragma once

#include <memory>
#include <string>
#include <vector>

#include "graphics/car_fx/hits/car_explosion_effect.h"

namespace zr {

class Animator;
class ClipPlayer;
struct FullScreenFX;

// Shows an effect for a while when the local player drives into its collider.
class VfxTriggerVolume : public Component {
 public:
  struct AnimationEntry {
    bool enabled = true;
    Ref<ClipPlayer> animation;
    std::vector<std::string> animationNames;

    bool IsValid() const { return enabled && animation && !animationNames.empty(); }
    static void Describe(FieldTable& table);
  };

  struct AnimatorTrigger {
    Ref<Animator> animator;
    std::string trigger;

    static void Describe(FieldTable& table);
  };

  std::vector<AnimationEntry> animations;         // one clip of one of them is played, at random
  std::vector<AnimatorTrigger> animatorTriggers;  // all are set

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  void MoveEffectTowards(const Vec3& visitor) const;
  void PlayRandomAnimation() const;
  Routine HideLater();

  Ref<SceneObject> _effect;  // may be none
  bool _deactivateOnStart = true;
  float _duration = 1,
        _cooldown = 1;  // seconds that it shows, and seconds after that until it can fire again
  bool _showAtContactPosition = false;
  bool _freezeX = false, _freezeY = false, _freezeZ = false;  // axes along which the effect then stays
  std::shared_ptr<FullScreenFX> _fullScreenFX;

  Ref<Collider> _collider;
  double _cooldownTimer = 0;  // game time from which it can fire
  bool _isActive = false;
};

// Cars that are destroyed within the bounds of its box explode in another way. The volume enabled first decides.
class OverrideCarDestructVfxVolume : public Component {
 public:
  static CarExplosionEffect::ExplosionType Check(const Vec3& position);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  CarExplosionEffect::ExplosionType _type = CarExplosionEffect::ExplosionType::Default;
};

}  // namespace zr
