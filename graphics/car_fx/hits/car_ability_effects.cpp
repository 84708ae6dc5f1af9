/*
 * Takes effects from the pool for the lightning and mine abilities and gives each a time to live.
 * Those that belong to a car's state, the charge, the bolt and the blast, are kept in a slot of
 * its VfxData, which holds one at a time and is emptied when the timer ends; the Have methods read
 * these slots. The puff of a dropped mine and bolts placed in the world are not kept, so several
 * can show at once. Stray bolts run as coroutines, each with its own random delay and spot.
 */
#include "graphics/car_fx/hits/car_ability_effects.h"

#include <utility>

#include "foundation/time/coroutine_starter.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/maths/random.h"
#include "race/gameplay/pickup_abilities/car_ability_manager.h"

namespace zr {

namespace {

using AbilitySlot = Ref<CarPoolVfxWithTimer> VfxData::Abilities::*;

// Fills one slot of the car's VfxData, ending what was there. If the pool yields nothing the slot
// stays empty, so the effect counts as not shown.
void ReplaceAbilityVfx(CarController& car, AbilitySlot slot, Ref<CarPoolVfxWithTimer> prototype,
                       float seconds) {
  VfxData& data = VfxData::Of(car);
  Ref<CarPoolVfxWithTimer>& kept = data.abilities.*slot;
  // The slot is emptied before the old effect is deactivated, so it never refers to one that is on
  // its way out.
  if (kept) std::exchange(kept, {})->Deactivate();
  kept = TakeFromPool(prototype);
  if (!kept) return;
  kept->AttachTo(car.Object());
  kept->Setup(car, seconds);
  // Without this the slot would still hold the effect after its time, and HasAbilityVfx would go
  // on answering true.
  kept->OnTimerDeactivate.Add(&data, [&kept](CarPoolVfxWithTimer&, CarController&) { kept = {}; });
}

bool HasAbilityVfx(const CarController& car, AbilitySlot slot) {
  const Ref<VfxData> data = car.Get<VfxData>();
  return data && data->abilities.*slot;
}

void PlaceBolt(Ref<CarPoolVfxWithTimer> prototype, const Vec3& position, const Quat& rotation,
               float seconds) {
  const Ref<CarPoolVfxWithTimer> bolt = TakeFromPool(prototype);
  if (!bolt) return;
  // A bolt stands in the world and must not move with a parent, so it is detached before its pose
  // is set.
  bolt->Object().SetParent({});
  bolt->Object().SetPose(position, rotation);
  bolt->Setup(seconds);
}

}  // namespace

bool CarAbilityLightningEffect::HaveChargeVfx(const CarController& car) const {
  return HasAbilityVfx(car, &VfxData::Abilities::lightningCharge);
}

bool CarAbilityLightningEffect::HaveBoltVfx(const CarController& car) const {
  return HasAbilityVfx(car, &VfxData::Abilities::lightningBolt);
}

void CarAbilityLightningEffect::ActivateCharge(CarController& car) const {
  ReplaceAbilityVfx(car, &VfxData::Abilities::lightningCharge, _lightningChargeVfx,
                    CarAbilityManager::Settings().lightning.applyDelay);
}

void CarAbilityLightningEffect::ActivateBolt(CarController& car) const {
  ReplaceAbilityVfx(car, &VfxData::Abilities::lightningBolt, _lightningBoltVfx, _boltDuration);
}

void CarAbilityLightningEffect::ActivateBolt(const Vec3& position, const Quat& rotation) const {
  PlaceBolt(_lightningBoltCarMissVfx, position, rotation, _boltDuration);
}

void CarAbilityLightningEffect::ActivateMiss(CarController& car) const {
  for (int i = 0; i < _missVfxCountDesired; ++i)
    CoroutineStarter::StartCoroutine(
        Miss(car, _lightningBoltCarMissVfx, EffectsRandom().Range(0.0f, _missDelayMax), _missDuration));
}

// Takes its arguments by value, because it outlives the call that starts it. The car may vanish or
// be spent during the delay and is checked again afterwards.
Routine CarAbilityLightningEffect::Miss(Ref<CarController> car, Ref<CarPoolVfxWithTimer> prototype,
                                        float delay, float seconds) {
  constexpr float clearance = 5;  // metres from any car
  co_await Seconds(delay);
  if (!car || VfxData::IsSpent(*car)) co_return;
  const auto& lightning = CarAbilityManager::Settings().lightning;
  // With a distance of 30 and a radius of 4, the bolt lands 26 to 34 ahead and up to 4 to either
  // side.
  const float ahead =
      lightning.effectDistance + EffectsRandom().Range(-lightning.effectRadius, lightning.effectRadius);
  const float aside = EffectsRandom().Range(-lightning.effectRadius, lightning.effectRadius);
  const RoadPositionStatic::Sample spot =
      RoadPositionStatic::TraceExperimental2(car->RoadState(), ahead, aside, car->Object().Rotation());
  // The car that was missed is in this list too. A spot too near to a car is dropped without a
  // second try, so fewer bolts than desired may appear.
  for (const CarController* other : CarController::Instances())
    if (Distance(other->Object().Position(), spot.position) < clearance) co_return;
  PlaceBolt(prototype, spot.position, Quat::LookAlong(spot.forward, spot.up), seconds);
}

void CarAbilityMineEffect::ActivateDrop(CarController& car) const {
  constexpr float seconds = 0.5f;
  const Ref<CarPoolVfxWithTimer> drop = TakeFromPool(_dropVfx);
  if (!drop) return;
  drop->AttachTo(car.Object(), {0, 0, -_offsetFromCarCenter});
  drop->Setup(car, seconds);
}

void CarAbilityMineEffect::ActivateExplosion(CarController& car) const {
  constexpr float seconds = 2;
  ReplaceAbilityVfx(car, &VfxData::Abilities::mineExplosion, _explosionVfx, seconds);
}

void CarAbilityLightningEffect::Describe(FieldTable& table) {
  using T = CarAbilityLightningEffect;
  table.Field("lightningBoltVfx", &T::_lightningBoltVfx);
  // Times the hits on a car and the bolts placed by position; missDuration times only those of
  // Miss.
  table.Field("boltDuration", &T::_boltDuration);
  table.Field("lightningChargeVfx", &T::_lightningChargeVfx);
  table.Field("missVfxCountDesired", &T::_missVfxCountDesired);
  table.Field("lightningBoltCarMissVfx", &T::_lightningBoltCarMissVfx);
  table.Field("missDuration", &T::_missDuration);
  table.Field("missDelayMax", &T::_missDelayMax);
}

void CarAbilityMineEffect::Describe(FieldTable& table) {
  using T = CarAbilityMineEffect;
  table.Field("dropVfx", &T::_dropVfx);
  table.Field("explosionVfx", &T::_explosionVfx);
  table.Field("offsetFromCarCenter", &T::_offsetFromCarCenter);
}

}  // namespace zr
