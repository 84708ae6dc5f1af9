#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/traps/effects/effects_manager.h"

namespace zr {

class Animator;
class CarController;
class Collidable;
class DamageDealer;

// Flashes the edge of the screen at the side on which the player's car hit something or was hit. More damage makes the
// flash larger, stronger and slower.
class HUDCollisionFX : public SingletonDestructible<HUDCollisionFX> {
 public:
  enum class FXType { Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, BottomLeft };
  struct CollisionEffect {
    FXType type = FXType::Top;
    Ref<Animator> root;  // beside a canvas group

    float damage = 0;  // percent, of the hit that it showed last
    static void Describe(FieldTable& table);
  };

  // Each pair is for the least and the most damage that is told apart.
  float minDamagePercent = 1, maxDamagePercent = 10;  // of the car's hit points
  float minDamageScale = 1, maxDamageScale = 1;
  float minDamageSpeed = 5, maxDamageSpeed = 1;
  float minDamageIntensity = 0.2f, maxDamageIntensity = 1;
  std::vector<CollisionEffect> fxsList;

  static FXType SectorOf(const Vec3& localDirection);  // in the frame of the car
  void SetCarController(Ref<CarController> car);
  void Release() { SetCarController({}); }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnCollision(Collidable& first, Collidable& second, const Vec3& point, float damage);
  void OnHit(Collidable& sender, float damage, DamageType type, Ref<DamageDealer> dealer);
  void ShowVFX(const Vec3& contactPoint, float damage, bool isDealt);

  Ref<CarController> _carController;
};

// Flashes the whole screen whenever the player's car takes damage, or a hit that leaves a deep dent.
class HUDDamageFXController : public Component {
 public:
  Ref<Animator> animator;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void Follow(CarController& car, bool follow);
  void OnGetDamage(Collidable& victim);
};

// Plays an effect on the whole screen for as long as one kind of trap effect holds the player's car.
class HUDLastingFXController : public Component {
 public:
  EffectsManager::EffectType effectType = EffectsManager::EffectType::Burner;
  Ref<Animator> animator;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void SetEffect(bool isActive);

  bool _isActive = false;
};

class HUDDamageScrollItem : public Component {};

}  // namespace zr
