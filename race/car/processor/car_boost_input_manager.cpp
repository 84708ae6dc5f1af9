/*
 * Runs a car's nitro as a fixed sequence on each physics step: Process adds charge, carries out
 * the requests collected since the last step, burns what is active and prepares the decision that
 * BoostInput encodes. Slots fill from the lowest index and are lit from the highest. The steps
 * share _capacities and _generateInput, which is raised when what burns changes and which
 * UpdateInput consumes. Init must come first, since the durations read the car.
 */
#include "race/car/processor/car_boost_input_manager.h"

#include <algorithm>

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/car/state/car_persistent_state.h"
#include "race/car/state/car_state.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

void CarBoostInputManager::EnergyBoostCapacity::Activate(int delayTicks) {
  spendDelayTicks = delayTicks;
  isActive = delayTicks == 0;
}

void CarBoostInputManager::EnergyBoostCapacity::ProcessDelayTicks() {
  if (spendDelayTicks > 0 && --spendDelayTicks == 0) isActive = true;
}

void CarBoostInputManager::EnergyBoostCapacity::Spend(float amount) {
  value = Clamp01(value - amount);
  // Clamp01 ends at exactly 0, so the comparison needs no tolerance; what the last step takes
  // beyond that is lost.
  if (value == 0) isActive = false;
}

void CarBoostInputManager::Init(CarController& car, float spendDuration, float rechargeDuration,
                                float activeRechargeDuration) {
  _car = car;
  _durationBasic = spendDuration;
  _rechargeDurationBasic = rechargeDuration;
  _rechargeActiveDurationBasic = activeRechargeDuration;
  _minigameRange = GameplaySettings::Nitro().charge.superBoostLevel;
  ResetState();
  onActivate.RemoveAll();
  onAddBoost.RemoveAll();
  onDeactivate.RemoveAll();
  onActivateFail.RemoveAll();
  onMinigameActivate.RemoveAll();
}

void CarBoostInputManager::ResetState(bool validate) {
  if (validate && !ValidateCall()) return;
  _capacities = {};
  _applyBoost = 0;
  _generateInput = false;
  // -1 stands for no decision; 0 would be the decision that nothing burns.
  _inputModeCached = -1;
  _inputTicksCached = 0;
  _accumulationAdd = _lastAccumulationTickCapacity = _accumulationCapacity = 0;
  _isMinigameActive = false;
}

// The reserve lies in this object and not in CarState, so steps that are run again would charge
// and burn it twice; hence the refusal during resimulation.
bool CarBoostInputManager::ValidateCall() const {
  if (!_car || _car->IsStatist()) return false;
  if (!UNetwork::IsSimulation()) return _car->IsBoostNetworkValidPlayer();
  LogError("BoostInputManager calls disabled during resimulation");
  return false;
}

void CarBoostInputManager::Apply(int count) {
  // A negative count takes requests back, and no more than three can wait.
  if (ValidateCall()) _applyBoost = std::clamp(_applyBoost + count, 0, boostCapacities);
}
void CarBoostInputManager::AddCharge(int count) { AddEnergy(static_cast<float>(count)); }
void CarBoostInputManager::AddEnergy(float value) {
  if (ValidateCall()) _accumulationAdd += value;
}

void CarBoostInputManager::Process() {
  if (!ValidateCall()) return;
  Refill();
  ApplyRequests();
  Spend();
  UpdateInput();
  onActivate.InvokeIfNeeded(IsActive(), *_car);
  onDeactivate.InvokeIfNeeded(IsActive(), *_car);
}

void CarBoostInputManager::Refill() {
  float charge = 0;
  // Time charges nothing while a capacity waits out its delay or all are full; energy from events
  // counts regardless.
  if (RaceEndController::IsDrivingTime() && !IsDelayed() && !IsAllFull())
    charge = Time::Step() / (IsActive() ? ChargeActiveDuration() : ChargeDuration());
  _lastAccumulationTickCapacity = charge;
  // With 0.75 stored and 0.5 from events, one capacity fills and 0.25 stays for the next. The
  // exchange keeps an event from counting twice.
  float total = _accumulationCapacity + charge + std::exchange(_accumulationAdd, 0.0f);
  int whole = ToInt(total);
  _accumulationCapacity = total - static_cast<float>(whole);
  for (size_t i = 0; i < _capacities.size() && whole > 0; ++i) {
    if (_capacities[i].IsFull()) continue;
    --whole;
    if (!_capacities[i].isActive) {
      _capacities[i].Recharge();
      continue;
    }
    // What burns moves up and leaves a full one below.
    std::copy_backward(_capacities.begin() + static_cast<std::ptrdiff_t>(i), _capacities.end() - 1,
                       _capacities.end());
    // For example, {1, 0.4 burning, 0} has become {1, 1, 0.4 burning} after this.
    _capacities[i].Recharge();
    // From the last slot nothing can move up, so a full capacity replaces the burning rest and has
    // to be lit again for the nitro to go on.
    if (i + 1 == _capacities.size()) ActivateCapacity();
    _generateInput = true;
    _isMinigameActive = false;
  }
  if (IsAllFull()) _lastAccumulationTickCapacity = _accumulationCapacity = 0;
}

void CarBoostInputManager::ApplyRequests() {
  // Read before the loop, so that a nitro lit by the first request doesn't pass for an older one
  // at the second.
  bool wasActive = IsActive();
  while (_applyBoost > 0) {
    --_applyBoost;
    // With a range of 0.5, a further request starts the minigame when the single nitro is down to
    // 0.4, but lights a second capacity, if one is ready, at 0.6. Requests left over wait for the
    // next step.
    if (CanActivateMinigame()) {
      _isMinigameActive = _generateInput = true;
      onMinigameActivate.SafetyInvoke(*_car);
      Upward<CarVfx>::Get().ShowNitroMinigame(*_car);
      onAddBoost.InvokeIfNeeded(wasActive, *_car);
      return;
    }
    if (!CanActivateCapacity() && !IsActive())
      onActivateFail.InvokeIfNeeded(false, true, *_car);
    else if (!IsMinigameActive()) {
      if (ActivateCapacity())
        onAddBoost.InvokeIfNeeded(wasActive, *_car);
      else
        LogInfo("Cannot activate capacity!");
    }
  }
}

bool CarBoostInputManager::ActivateCapacity() {
  for (size_t i = _capacities.size(); i-- > 0;) {
    if (!_capacities[i].IsReady()) continue;
    _capacities[i].Activate(0);
    return _generateInput = true;
  }
  return false;
}

void CarBoostInputManager::Spend() {
  int before = TriggeredCount();
  float amount = Time::Step() / SpendDuration();
  for (size_t i = _capacities.size(); i-- > 0;) {
    _capacities[i].ProcessDelayTicks();
    if (_capacities[i].isActive) _capacities[i].Spend(amount);
  }
  if (TriggeredCount() != before) _generateInput = true;
  auto burns = [](const EnergyBoostCapacity& capacity) { return capacity.isActive; };
  // The minigame ends when nothing burns any more. The flag falls first so that UpdateInput sends
  // the count, and the capacity lit here begins to burn in the next step.
  if (_isMinigameActive && std::none_of(_capacities.begin(), _capacities.end(), burns)) {
    _isMinigameActive = false;
    ActivateCapacity();
  }
}

// A decision goes out on four ticks. Each names the tick in which it applies by the ticks that are left until then.
void CarBoostInputManager::UpdateInput() {
  // If the line breaks then, the race server misses the end of a single nitro, which lasts until the next decision.
  const CarState::Boost& boost = _car->State().boost;
  if (UNetwork::IsPureClient() && TriggeredCount() == 0 && boost.queue[0].IsDefault() &&
      boost.current.mode == static_cast<uint8_t>(Mode::Single))
    _generateInput = true;
  // The ticks run 20, 19, 18, 17 and are cleared at 16; a new decision in between starts again at
  // 20.
  if (std::exchange(_generateInput, false)) {
    _inputTicksCached = physicsDelayTicks;
    _inputModeCached = _isMinigameActive ? static_cast<int>(Mode::Minigame) : TriggeredCount();
  } else if (_inputTicksCached != 0 && --_inputTicksCached < physicsDelayTicks - sendRepeat) {
    _inputModeCached = -1;
    _inputTicksCached = 0;
  }
}

uint8_t CarBoostInputManager::BoostInput() const {
  if (_inputModeCached < 0 || !RaceEndController::IsDrivingTime()) return inputDefaultValue;
  // Mode in the upper three bits, ticks in the lower five: Triple with 20 ticks left is 3 * 32 +
  // 20 = 116. Even the highest mode, 4, stays below the 255 of no decision.
  return static_cast<uint8_t>(_inputModeCached << 5 | (_inputTicksCached & 31));
}

CarBoostInputManager::Mode CarBoostInputManager::BoostMode() const {
  if (_isMinigameActive) return Mode::Minigame;
  int count = 0;
  for (const EnergyBoostCapacity& capacity : _capacities) count += capacity.isActive;
  // Works because Disabled to Triple are numbered 0 to 3.
  return static_cast<Mode>(count);
}

int CarBoostInputManager::TriggeredCount() const {
  int count = 0;
  for (const EnergyBoostCapacity& capacity : _capacities) count += capacity.isActive || capacity.IsDelayed();
  return count;
}

bool CarBoostInputManager::IsDelayed() const {
  return std::any_of(_capacities.begin(), _capacities.end(), [](const auto& c) { return c.IsDelayed(); });
}
bool CarBoostInputManager::IsAllFull() const {
  return std::all_of(_capacities.begin(), _capacities.end(), [](const auto& c) { return c.IsFull(); });
}
int CarBoostInputManager::AvailableCapacities() const {
  return static_cast<int>(
      std::count_if(_capacities.begin(), _capacities.end(), [](const auto& c) { return c.IsReady(); }));
}
bool CarBoostInputManager::CanActivateCapacity() const {
  return !IsMinigameActive() && AvailableCapacities() > 0;
}
bool CarBoostInputManager::CanActivateMinigame() const {
  return BoostMode() == Mode::Single &&
         std::any_of(_capacities.begin(), _capacities.end(),
                     [this](const auto& c) { return c.isActive && c.value <= _minigameRange; });
}

// Balancing stretches or shortens all three.
float CarBoostInputManager::SpendDuration() const {
  // A basic 5 s with a bonus of 1.2 and a balance of 1.5 gives 5 * 1.2 / 1.5 = 4 s.
  return _durationBasic * _car->PersistentState().bonuses.nitroTime / Balance();
}
float CarBoostInputManager::ChargeDuration() const {
  return _rechargeDurationBasic * _car->PersistentState().bonuses.nitroRestoreTime / Balance();
}
float CarBoostInputManager::ChargeActiveDuration() const {
  return _rechargeActiveDurationBasic * _car->PersistentState().bonuses.nitroRecoveryOnNitro / Balance();
}
float CarBoostInputManager::Balance() const { return _car->State().parametersMutator.currentValue; }

}  // namespace zr
