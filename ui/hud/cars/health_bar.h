#pragma once

#include <optional>
#include <vector>

#include "platform/scene/object.h"
#include "race/gameplay/damage/damage_types.h"
#include "schema/enumerations/common.h"

namespace zr {

class Animator;
class CarController;
class Collidable;
class DamageDealer;
class GameplayDestructible;
class Image;

// One segment of a health bar, with three filled layers on top of each other.
class CarHealthBarElement : public Component {
 public:
  enum class HealthBarLevel { High, Middle, Low };  // the names are the animator's triggers

  Ref<Image> baseLayer, blinkLayer, redLayer;
  Ref<Animator> baseLayerAnimator;

  void SetLevel(HealthBarLevel level);

  static void Describe(FieldTable& table);

 private:
  HealthBarLevel _level = HealthBarLevel::High;
};

// A row of segments that share the width of the first by their hit points.
struct CarHealthBar {
  enum class Layer { Base, Blink, Red };

  Ref<CarHealthBarElement> healthBarElement;  // the first segment, with its pivot at the left
  float healthPerElement = 25;
  float lowLevelHPPercent = 0.25f, middleLevelHPPercent = 0.5f;  // shares of the maximum

  void Clear();
  void Create(float maxHp);
  // For a car that isn't on the track: a full bar is 1.
  void CreateFromBaseCarId(schema::CarBaseId, int /*level*/) { Create(1); }
  void Update(float hp) const;  // all layers
  void UpdateHp(Layer layer, float hp) const;

  static void Describe(FieldTable& table);

 private:
  struct HealthElement {
    float hpCapacity = 0;
    Ref<CarHealthBarElement> element;
  };

  std::optional<float> _baseWidth;  // canvas units, from the first Clear on
  std::vector<HealthElement> _elements;
  float _maxHp = 1;
};

// Keeps a health bar at a car's hit points. After a hit the base layer drops at once, the blink layer follows, and then
// the red layer slides down. Predicted damage shows before it is confirmed.
class CarHealthBarController : public Component {
 public:
  CarHealthBar healthBar;
  float blinkTime = 0.25f, decreaseTime = 0.25f;  // seconds
  Ref<Animator> heavyDamageAnimation;

  void SetTarget(CarController& car, float maxHp = -1);  // negative: the car's own
  void Show() const;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class State { WaitingForHit, WaitingForBlink, WaitingForDecrease };

  void OnHpChanged(float hp);
  void OnHit(Collidable& sender, float damage, DamageType type, Ref<DamageDealer> dealer);

  Ref<GameplayDestructible> _destructible;
  float _currentHp = 0, _prevHp = 0, _currPredictedDamage = 0;
  State _state = State::WaitingForHit;
  float _timer = 0;  // seconds left in the state
};

}  // namespace zr
