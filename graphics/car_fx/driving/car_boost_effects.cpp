/*
 * Shows and ends the boost flames and the nitro bursts of cars. The effects hold only settings,
 * while the running effects and their timers live in the VfxData of each car. Visuals come from a
 * pool, are attached to locators on the car and are given up by deactivating them and clearing
 * their slot. Every start first stops the pending timer, so that an old one cannot end a new
 * effect, and clears the cars that are spent.
 */
#include "graphics/car_fx/driving/car_boost_effects.h"

#include <utility>

#include "graphics/car_fx/registry/car_vfx_locator.h"
#include "graphics/car_fx/registry/vfx_data.h"

namespace zr {

// --- flames ---

void CarBoostEffect::Prepare(CarController& car) {
  VfxData::Of(car).boostFailFlash.Stop();
  Validate();
}

void CarBoostEffect::Activate(CarController& car) const {
  Prepare(car);
  // The timer is stopped by now, but a car that has faded out gets no flames.
  if (VfxData::HasFadedOut(car)) return;
  for (const Ref<CarPoolVfx>& flame : GetVfx(car)) flame->Activate();
}

void CarBoostEffect::Deactivate(CarController& car) const {
  Prepare(car);
  RemoveVfx(car);
}

void CarBoostEffect::SetFailed(CarController& car) const {
  // Activate also stops the timer of an earlier failure, so a second one starts the full time
  // anew.
  Activate(car);
  VfxData& data = VfxData::Of(car);
  if (!data.boostVfx.empty()) data.boostFailFlash = data.Run(RemoveAfter(car, _failDuration));
}

Routine CarBoostEffect::RemoveAfter(Ref<CarController> car, float seconds) {
  // The parameters are taken by value because the coroutine outlives the call that started it.
  co_await Seconds(seconds);
  RemoveVfx(*car);
}

const std::vector<Ref<CarPoolVfx>>& CarBoostEffect::GetVfx(CarController& car) const {
  std::vector<Ref<CarPoolVfx>>& flames = VfxData::Of(car).boostVfx;
  // Flames are taken once and reused until RemoveVfx empties the list. A locator for which the
  // pool has nothing is passed over.
  if (!flames.empty()) return flames;
  for (const Ref<SceneObject>& locator : CarVfxLocator::GetLocators(car, CarVfxLocator::Type::Boost))
    if (const Ref<CarPoolVfx> flame = TakeFromPool(_boostVfxPrototype)) {
      flame->AttachTo(*locator);
      flames.push_back(flame);
    }
  return flames;
}

void CarBoostEffect::RemoveVfx(CarController& car) { DeactivateAndClear(VfxData::Of(car).boostVfx); }

void CarBoostEffect::Validate(CarController& car) {
  const Ref<VfxData> data = car.Get<VfxData>();
  // Cars without VfxData have nothing to clear.
  if (!data || !VfxData::IsSpent(car)) return;
  data->boostFailFlash.Stop();
  RemoveVfx(car);
}

void CarBoostEffect::Validate() {
  VfxData::ForAllCars([](CarController& car) { Validate(car); });
}

void CarBoostEffect::Describe(FieldTable& table) {
  using T = CarBoostEffect;
  table.Field("boostVfxPrototype", &T::_boostVfxPrototype);
  table.Field("failDuration", &T::_failDuration);
}

// --- bursts ---

CarNitroCollectEffect::CarNitroCollectEffect()
    : CarNitroBurstEffect(&VfxData::nitroCollect, &VfxData::nitroCollectEnd, 2) {}

// Both bursts share the code of the base and differ in prototype, time and slots. With slots of
// their own, one can restart without ending the other.
CarNitroMinigameEffect::CarNitroMinigameEffect()
    : CarNitroBurstEffect(&VfxData::nitroMinigame, &VfxData::nitroMinigameEnd, 3) {}

// Without `show` this only ends the running burst. The timer has to stop first: one of 2 seconds,
// restarted after 1.5, would otherwise end the new burst after 0.5.
void CarNitroBurstEffect::Restart(CarController& car, bool show) const {
  VfxData& data = VfxData::Of(car);
  (data.*_pendingEnd).Stop();
  Validate();
  RemoveVfx(car);
  const Ref<CarPoolVfx> burst = show ? GetVfx(car) : nullptr;
  if (!burst) return;
  burst->Activate();
  data.*_pendingEnd = data.Run(RemoveAfter(data, _entry, _seconds));
}

Routine CarNitroBurstEffect::RemoveAfter(Ref<VfxData> data, Entry entry, float seconds) {
  co_await Seconds(seconds);
  // The slot is emptied before the burst is deactivated, so GetVfx cannot hand out one that has
  // been given up.
  if (const Ref<CarPoolVfx> burst = std::exchange((*data).*entry, {})) burst->Deactivate();
}

Ref<CarPoolVfx> CarNitroBurstEffect::GetVfx(CarController& car) const {
  // A reference to the slot, so taking a burst below also stores it.
  Ref<CarPoolVfx>& burst = VfxData::Of(car).*_entry;
  const auto locators = CarVfxLocator::GetLocators(car, CarVfxLocator::Type::CollectNitro);
  if (burst || locators.empty()) return burst;
  burst = TakeFromPool(_prototype);
  // One burst is enough for a car, so only the first locator is used.
  if (burst) burst->AttachTo(*locators.front());
  return burst;
}

void CarNitroBurstEffect::RemoveVfx(CarController& car) const {
  if (const Ref<CarPoolVfx> burst = std::exchange(VfxData::Of(car).*_entry, {})) burst->Deactivate();
}

void CarNitroBurstEffect::Validate(CarController& car) const {
  if (VfxData::IsSpent(car)) RemoveVfx(car);
}

void CarNitroBurstEffect::Validate() const {
  VfxData::ForAllCars([this](CarController& car) { Validate(car); });
}

void CarNitroCollectEffect::Describe(FieldTable& table) {
  table.Field("nitroCollectVfx", &CarNitroCollectEffect::_prototype);
}

void CarNitroMinigameEffect::Describe(FieldTable& table) {
  table.Field("nitroMinigameVfx", &CarNitroMinigameEffect::_prototype);
}

}  // namespace zr
