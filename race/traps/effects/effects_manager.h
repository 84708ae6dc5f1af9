#pragma once

#include <memory>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;
class IEffect;
struct EffectData;

// Keeps and advances the effects that traps have given to cars. Traps hurt nobody themselves. A dedicated race server
// switches the manager off, and a client may deal no damage, so these effects hurt only in offline races.
class EffectsManager : public SingletonDestructible<EffectsManager> {
 public:
  enum class EffectType { Burner, Fireball, Nitrogen, Saw, Launcher };

  // The animator triggers of all traps.
  static constexpr std::string_view triggerOn = "On", triggerIdle = "Idle";

  // Neither is raised for a launch, or for the effects of a car that returns to the pool.
  static inline Notification<const EffectData&> onAddEffect, onRemoveEffect;

  static Ref<CarController> CarOf(const Collider& collider);  // none unless it is on the layer of driven cars

  // Both do nothing without a manager. `parent` is where a fireball starts.
  static void ApplyEffect(CarController& car, EffectType type, Ref<SceneObject> parent = {});
  static void TryRemoveEffect(CarController& car, EffectType type);  // the car's first of that type

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  using Effects = std::vector<std::shared_ptr<IEffect>>;

  Effects::iterator Find(const CarController& car, EffectType type);
  void Remove(Effects::iterator effect);
  void OnCarRelease(CarController& car);

  Effects _effects;  // of all cars, oldest first
};

struct EffectData {
  Ref<CarController> carController;
  EffectsManager::EffectType effectType = EffectsManager::EffectType::Burner;
  Ref<SceneObject> parent;
};

}  // namespace zr
