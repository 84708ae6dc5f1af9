/*
 * Holds the running trap effects of all cars and drives them once a frame. ApplyEffect creates an
 * effect or restarts a running one, OnFrame processes each and drops those that are completed, and
 * TryRemoveEffect ends one early. When a car is released, its effects are abandoned and dropped.
 * Listeners follow the list through two static notifications.
 */
#include "race/traps/effects/effects_manager.h"

#include <algorithm>

#include "foundation/scenes/race_role.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_layers.h"
#include "race/traps/effects/trap_effects.h"

namespace zr {

template struct Registered<EffectsManager>;

void EffectsManager::OnCreated() {
  // A host, which is server and client at once, keeps its manager.
  if (RaceRole::Current().isServer && !RaceRole::Current().isClient) SetEnabled(false);
}
void EffectsManager::OnEnabled() { CarController::onRelease.Add(this, &EffectsManager::OnCarRelease); }
void EffectsManager::OnDisabled() { CarController::onRelease.Remove(this, &EffectsManager::OnCarRelease); }

Ref<CarController> EffectsManager::CarOf(const Collider& collider) {
  return collider.Object().layer == CarLayers::Car() ? collider.Get<CarController>() : nullptr;
}

// A car burns or is frozen at most once, so a second trap of those kinds only restarts the effect. Nitrogen and a launch
// put a fire out.
void EffectsManager::ApplyEffect(CarController& car, EffectType type, Ref<SceneObject> parent) {
  const Ref<EffectsManager> manager = Instance();
  if (!manager || !manager->IsEnabled()) return;
  const EffectData data{car, type, parent};
  if (type == EffectType::Launcher) {
    // A launch is processed once on the spot and never enters the list.
    IEffect::Create(data)->Process(Time::Delta());
  } else {
    const bool stacks = type == EffectType::Fireball || type == EffectType::Saw;
    if (const auto running = manager->Find(car, type); !stacks && running != manager->_effects.end())
      (*running)->Reset();
    else
      manager->_effects.push_back(IEffect::Create(data));
    // This is raised for a restart too. A car that meets two burners in a row causes two additions
    // but one removal, so listeners can't count them in pairs.
    onAddEffect.SafetyInvoke(data);
  }
  if (type == EffectType::Nitrogen || type == EffectType::Launcher) TryRemoveEffect(car, EffectType::Burner);
}

void EffectsManager::TryRemoveEffect(CarController& car, EffectType type) {
  if (const Ref<EffectsManager> manager = Instance()) manager->Remove(manager->Find(car, type));
}

EffectsManager::Effects::iterator EffectsManager::Find(const CarController& car, EffectType type) {
  return std::ranges::find_if(_effects, [&](const auto& effect) {
    return effect->Data().carController.Get() == &car && effect->Data().effectType == type;
  });
}

void EffectsManager::Remove(Effects::iterator effect) {
  if (effect == _effects.end()) return;
  // The data is copied before the erase, which may destroy the effect. Listeners are called last
  // and find the list already without it; the parent is left empty.
  const EffectData removed{(*effect)->Data().carController, (*effect)->Data().effectType, {}};
  _effects.erase(effect);
  onRemoveEffect.SafetyInvoke(removed);
}

// It walks a copy, because an effect's damage can release the car and with it all its effects.
void EffectsManager::OnFrame() {
  for (const std::shared_ptr<IEffect>& effect : Effects(_effects)) {
    // The copy keeps an effect alive while it is processed, but an earlier one may have caused its
    // removal from the real list, so it is looked up again.
    const auto listed = std::ranges::find(_effects, effect);
    if (listed == _effects.end()) continue;
    // An effect that completes in Process stays listed until the next frame.
    effect->IsCompleted() ? Remove(listed) : effect->Process(Time::Delta());
  }
}

void EffectsManager::OnCarRelease(CarController& car) {
  std::erase_if(_effects, [&car](const std::shared_ptr<IEffect>& effect) {
    if (effect->Data().carController.Get() != &car) return false;
    // Erasing alone wouldn't hand back what the effect holds, such as a fireball's ball.
    effect->Abandon();
    return true;
  });
}

}  // namespace zr
