#pragma once

#include <memory>
#include <span>

#include "platform/core/notification.h"
#include "race/car/state/car_state.h"

// The three abilities that live in a car's state, and so advance, travel and are predicted with it. A state holds one
// (its type, available), fires it (applyInput for one step), runs it (active, counting its cooldown in physics steps)
// and has spent it.

namespace zr {

class CarController;
struct FullScreenFX;
struct PlayerCameraShake;

class CarAbilityProcessorAbstract {
 public:
  using Block = CarState::Ability;

  virtual ~CarAbilityProcessorAbstract() = default;
  virtual CarAbilityType Type() const = 0;

  // --- the passes of a step, in their order ---
  void ApplyBegin(Block& block) const;
  // `cars` are those of the states, or empty when past ticks are run again.
  virtual void UpdateTick(std::span<CarState* const> /*states*/,
                          std::span<const Ref<CarController>> /*cars*/) const {}
  void ApplyEnd(Block& block) const;
  void ProcessCooldown(Block& block) const;
  virtual void ProcessVfx(CarController& car, const Block& block) const = 0;

  bool NeedToActivateAbility(const Block& block) const;

 protected:
  virtual void OnActivated(Block& block) const = 0;
  virtual bool GoesOn(Block& block) const = 0;  // asked after every step has been counted down
  bool IsRunning(const Block& block) const { return block.type == Type() && block.isActive; }
  static int Steps(float seconds);
};

// Charges, then strikes ahead of the car: cars there spin out, and ambient traffic is destroyed.
class CarAbilityProcessorLightning : public CarAbilityProcessorAbstract {
 public:
  struct Settings {
    float applyDelay = 2;                          // seconds of charging
    float effectDistance = 30;                     // metres from the car to the strike
    float effectRadius = 15;                       // metres
    float effectDuration = 10;                     // seconds for which a car is marked as struck
    std::shared_ptr<PlayerCameraShake> shake;      // when the player's car is struck
    std::shared_ptr<FullScreenFX> cameraSettings;  // when anybody fires one
    static void Describe(FieldTable& table);
  };

  static inline Notification<> onWarning;  // in every step, for each opponent who aims at the player

  explicit CarAbilityProcessorLightning(const Settings& settings) : _settings(settings) {}
  CarAbilityType Type() const override { return CarAbilityType::Lighting; }
  void UpdateTick(std::span<CarState* const> states, std::span<const Ref<CarController>> cars) const override;
  void ProcessVfx(CarController& car, const Block& block) const override;

 private:
  void OnActivated(Block& block) const override;
  bool GoesOn(Block& block) const override { return block.cooldown > 0; }
  bool IsInStrike(const CarState& attacker, const CarState& victim) const;
  void Strike(CarState& victim) const;

  const Settings& _settings;
};

// Drops a row of mines.
class CarAbilityProcessorMines : public CarAbilityProcessorAbstract {
 public:
  struct Settings {
    int minesNumber = 20;
    float delayBeforeFirstMine = 0;  // seconds
    float dropIntervalInSeconds = 0.5f;
    static void Describe(FieldTable& table);
  };

  static inline Notification<> onWarning;  // in every step in which a hostile mine lies ahead of the player

  explicit CarAbilityProcessorMines(const Settings& settings) : _settings(settings) {}
  CarAbilityType Type() const override { return CarAbilityType::Mines; }
  void ProcessVfx(CarController& car, const Block& block) const override;

 private:
  void OnActivated(Block& block) const override;
  bool GoesOn(Block& block) const override;

  const Settings& _settings;
};

// Lets the car pass through others, and keeps lightning and mines off it.
class CarAbilityProcessorGhost : public CarAbilityProcessorAbstract {
 public:
  struct Settings {
    float activeTimeInSeconds = 2;
    float warningTimeInSeconds = 1;                // before its end
    std::shared_ptr<FullScreenFX> cameraSettings;  // when anybody fires one
    static void Describe(FieldTable& table);
  };

  static inline Notification<> onWarning;  // in every step in which the player's is about to end

  explicit CarAbilityProcessorGhost(const Settings& settings)
      : _settings(settings),
        _maxCooldownValue(Steps(settings.activeTimeInSeconds)),
        _maxWarningValue(Steps(settings.warningTimeInSeconds)) {}
  CarAbilityType Type() const override { return CarAbilityType::Ghost; }
  void ProcessVfx(CarController& car, const Block& block) const override;

 private:
  void OnActivated(Block& block) const override;
  bool GoesOn(Block& block) const override;

  const Settings& _settings;
  int _maxCooldownValue, _maxWarningValue;  // steps
};

}  // namespace zr
