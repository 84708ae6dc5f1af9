#pragma once

#include "platform/core/notification.h"
#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

class ClipPlayer;
class Random;

// Effects draw from this generator, so that what is shown never changes how a race goes.
Random& EffectsRandom();

// None without a prototype, and in a scene without a pool.
template <class T>
Ref<T> TakeFromPool(Ref<T> prototype) {
  return prototype ? SceneObjectPool::Create(prototype) : nullptr;
}

// Base of the pooled effects that hang on a car. One whose car is switched off counts as idle.
class CarPoolVfx : public PooledEffect {
 public:
  bool IsActive() const override { return Object().IsActiveInHierarchy(); }
};

// Hands every effect of the list back, and empties it.
template <class T>
void DeactivateAndClear(std::vector<Ref<T>>& effects) {
  std::vector<Ref<T>> taken;
  taken.swap(effects);
  for (size_t i = taken.size(); i-- > 0;)
    if (taken[i]) taken[i]->Deactivate();
}

// A car effect that ends by itself, in the first frame after its time has run out.
class CarPoolVfxWithTimer : public CarPoolVfx {
 public:
  struct Extensions {
    Ref<ClipPlayer> animation;  // may be none
  };

  Notification<CarPoolVfxWithTimer&, CarController&> OnTimerDeactivate;  // only for one that has a car
  Notification<CarPoolVfxWithTimer&, Ref<CarController>> OnDisableVfx;   // the car is none after Deactivate

  void Setup(CarController& car, float seconds);
  void Setup(float seconds);
  const Extensions& Extentions() const { return _extensions; }

  void Deactivate() override;
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  float _timer = 0;  // seconds left
  Ref<CarController> _car;
  Extensions _extensions;
};

// A piece of the nitro minigame's display. Whoever takes it from the pool also hands it back.
class CarMinigameVfx : public PoolObject {
 public:
  void Activate() override { Object().SetActive(true); }
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }
};

}  // namespace zr
