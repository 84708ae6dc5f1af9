#pragma once

#include <array>
#include <cstdint>

#include "race/car/state/state_view.h"

namespace zr {

class CarController;

// A car's nitro reserve: three capacities that charge over time and from events, and that the driver burns one, two or
// three at a time. Decides only; each change of what burns goes out as one byte of the car's input, so that the race
// server and every client apply it in the same tick.
class CarBoostInputManager {
 public:
  static constexpr int boostCapacities = 3;
  static constexpr uint8_t inputDefaultValue = 255;  // no decision
  static constexpr int physicsDelayTicks = 20;       // from a decision to its effect
  static constexpr int sendRepeat = 3;               // further ticks on which it is sent

  enum class Mode : uint8_t { Disabled, Single, Double, Triple, Minigame };

  struct EnergyBoostCapacity {
    float value = 0;          // 0..1
    bool isActive = false;    // burns
    int spendDelayTicks = 0;  // until it burns

    bool IsFull() const { return value == 1; }
    bool IsDelayed() const { return spendDelayTicks > 0; }
    bool IsReady() const { return !isActive && spendDelayTicks <= 0 && IsFull(); }
    void Activate(int delayTicks);
    void ProcessDelayTicks();
    void Spend(float amount);
    void Recharge() { *this = {1}; }
    void Reset() { *this = {}; }
  };

  // Init ends all of these subscriptions: a car out of the pool has new listeners.
  StateView<StateChange::OnActivate, CarController&> onActivate;
  StateView<StateChange::OnAddBoost, CarController&> onAddBoost;
  StateView<StateChange::OnDeactivate, CarController&> onDeactivate;
  StateView<StateChange::OnActivate, CarController&> onActivateFail;
  Notification<CarController&> onMinigameActivate;

  // Seconds to burn a capacity, and to charge one while none burns or while one does.
  void Init(CarController& car, float spendDuration, float rechargeDuration, float activeRechargeDuration);
  void ResetState(bool validate = false);
  void Process();             // once per physics step
  bool ValidateCall() const;  // this program decides about the car's nitro

  // --- requests for the next step ---
  void Apply(int count);        // burn that many more
  void AddCharge(int count);    // whole capacities
  void AddEnergy(float value);  // a share of one
  void MinigameStop() { _isMinigameActive = false; }

  uint8_t BoostInput() const;  // for CarClientInput::boost

  // --- what the HUD, cameras, sounds and AI ask ---
  bool IsApply() const { return _applyBoost > 0; }
  Mode BoostMode() const;
  bool IsActive() const { return BoostMode() != Mode::Disabled; }
  bool IsMinigameActive() const { return BoostMode() == Mode::Minigame; }
  int TriggeredCount() const;  // burning or about to
  bool IsDelayed() const;
  bool IsAllFull() const;
  bool CanRefillCapacity() const { return !IsAllFull(); }
  int AvailableCapacities() const;  // ready to burn
  bool CanActivateCapacity() const;
  bool CanActivateMinigame() const;
  float CapacityValue(int index) const { return _capacities[static_cast<size_t>(index)].value; }
  bool Capacity_IsActive(int index) const { return _capacities[static_cast<size_t>(index)].isActive; }
  float LastAccumulationTickValue() const { return _lastAccumulationTickCapacity; }
  float AccumulationValue() const { return _accumulationCapacity; }
  float SpendDuration() const;  // seconds, with the car's bonuses
  float ChargeDuration() const;
  float ChargeActiveDuration() const;

 private:
  void Refill();
  void ApplyRequests();
  void Spend();
  void UpdateInput();
  bool ActivateCapacity();
  float Balance() const;

  std::array<EnergyBoostCapacity, boostCapacities> _capacities;
  float _lastAccumulationTickCapacity = 0;
  float _accumulationCapacity = 0;  // 0..1 of the next capacity
  float _accumulationAdd = 0;       // from events since the last step
  bool _isMinigameActive = false;
  Ref<CarController> _car;
  float _minigameRange = 0;
  float _durationBasic = 1, _rechargeDurationBasic = 1, _rechargeActiveDurationBasic = 1;  // seconds
  int _applyBoost = 0;
  int _inputModeCached = -1, _inputTicksCached = 0;
  bool _generateInput = false;
};

}  // namespace zr
