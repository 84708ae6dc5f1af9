#pragma once

#include <limits>
#include <memory>

#include "race/gameplay/damage/damage_types.h"
#include "race/traps/effects/effects_manager.h"

// What traps do to a car. The figures are in content/settings/gameplay/traps.json.
namespace zr {

class FireballController;

// One effect on one car, which ends when its lifetime is over.
class IEffect : public Living {
 public:
  static std::shared_ptr<IEffect> Create(const EffectData& data);  // of the data's type, and initialised

  bool IsCompleted() const { return _isCompleted; }
  const EffectData& Data() const { return _effectData; }
  virtual void Process(float seconds);
  void Reset();              // its lifetime starts again
  virtual void Abandon() {}  // it gives back what it holds

 protected:
  static constexpr float endless = std::numeric_limits<float>::infinity();

  virtual float Init() = 0;  // reads the settings, and answers the lifetime in seconds
  void CheckLifeTime();

 private:
  void Start();

  EffectData _effectData;
  bool _isCompleted = false;
  double _lifeTimeEnd = 0;  // game time
  float _lifeTime = 0;      // seconds processed so far
};

// Hurts in ticks, the first at once. A reset leaves their schedule alone.
class DamagingEffect : public IEffect {
 public:
  void Process(float seconds) override;

 protected:
  void SetDamage(DamageType type, float damagePerSecond, float period);

 private:
  DamageType _type = DamageType::Default;
  float _oneTimeDamage = 0;    // hit points
  float _period = 0;           // seconds
  double _nextDamageTime = 0;  // game time
};

class EffectBurner : public DamagingEffect {
  float Init() override;
};

// It cuts until the saw takes it off again.
class EffectSaw : public DamagingEffect {
  float Init() override;
};

// It only shows on the screen; applying it puts a fire out.
class EffectNitrogen : public IEffect {
  float Init() override;
};

// Jolts the car towards a random side each time that it is processed.
class EffectLauncher : public IEffect {
 public:
  void Process(float) override { LaunchCar(); }
  void LaunchCar() const;

 private:
  float Init() override { return endless; }
};

// Holds a ball of the pool until that explodes on some car, or its time is over.
class EffectFireball : public IEffect {
 public:
  static float GetDamageByDistance(float metres);
  void Process(float seconds) override;
  void Abandon() override;

 private:
  float Init() override;
  void OnCarCollision(const Contact& contact);

  Ref<FireballController> _ball;
};

}  // namespace zr
