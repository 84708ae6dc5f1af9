#pragma once

#include <vector>

#include "race/traps/effects/effects_manager.h"

// The traps that stand on a track. Each watches the trigger volume on its object, animates itself, and leaves the harm to
// the EffectsManager.
namespace zr {

class Animator;

// A burner or a nitrogen jet. The first car opens it for good.
class TrapController : public Component {
 public:
  // --- settings ---
  EffectsManager::EffectType effectType = EffectsManager::EffectType::Burner;
  Ref<Animator> animator;                 // may be none
  std::vector<Ref<SceneObject>> vfxList;  // shown when a car enters

  void ActivateVFXs(bool state) const;

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  bool _isOpen = false;
};

// Its effect lasts for as long as the car is inside.
class SawController : public TrapController {
 public:
  void OnTriggerExit(Collider& other) override;
};

// A sprung plate that jolts one car and then needs a while to sink back.
class LauncherController : public Component {
 public:
  Ref<Animator> animator;

  void OnTriggerEnter(Collider& other) override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _carToLaunch;
  double _timeReady = 0;  // game time
  bool _idle = true;
};

// Fires a ball at once, and again in fixed intervals for as long as any car is inside.
class FireballSourceController : public Component {
 public:
  // --- settings ---
  Ref<SceneObject> spawnPoint;
  Ref<Animator> animator;  // may be none
  bool isOpened = false;   // it needn't open for a car

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerStay(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  float _ballSpawnDelay = 0;  // seconds
  double _nextBallTime = 0;   // game time
};

}  // namespace zr
