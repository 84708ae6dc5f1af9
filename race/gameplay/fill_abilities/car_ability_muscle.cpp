/*
 * Plays a one-off burst and runs a ground trail that is replayed on later activations.
 * ApplyInternal starts both, ProcessInternal stops the trail once the ability is no longer active,
 * and Terminate cuts both short.
 */
#include "race/gameplay/fill_abilities/car_ability_muscle.h"

#include <utility>

namespace zr {

bool CarAbilityMuscle::ApplyInternal() {
  if (settings->burstPrefab) {
    _burstEffect = SceneObjectPool::Create(settings->burstPrefab);
    _burstEffect->AttachTo(Object());
    _burstEffect->Play();
    // The burst isn't held for the ability's duration, so _burstEffect can outlast its stay on
    // this car. Terminate therefore checks the parent before touching it.
    _burstEffect->Deactivate();
  }
  if (_groundEffect) {
    _groundEffect->Play();
  } else {
    _groundEffect = SceneObjectPool::Create(settings->groundEffectPrefab);
    // The trail takes the car and the flotation just here, when it is made. A flotation changed
    // later doesn't reach it.
    _groundEffect->Setup(Car(), settings->trailFlotation);
  }
  return true;
}

void CarAbilityMuscle::ProcessInternal(float) {
  // Stop is repeated on each pass while the ability is idle.
  if (!IsActive() && _groundEffect) _groundEffect->Stop();
}

void CarAbilityMuscle::Terminate() {
  CarAbilityAbstract::Terminate();
  // A burst that has finished is back in the pool, and may play on another car by now.
  if (const auto burst = std::exchange(_burstEffect, {}); burst && burst->Object().IsChildOf(Object())) {
    burst->Stop();
    burst->Deactivate();
  }
  if (_groundEffect) _groundEffect->Stop();
}

void CarAbilitySettingsMuscle::Describe(FieldTable& table) {
  using T = CarAbilitySettingsMuscle;
  table.Field("burstPrefab", &T::burstPrefab)
      .Field("groundEffectPrefab", &T::groundEffectPrefab)
      .Field("trailFlotation", &T::trailFlotation);
}
template struct Registered<CarAbilitySettingsMuscle>;

void CarAbilityMuscle::Describe(FieldTable& table) {
  CarAbilityAbstract::Describe(table);
  table.Field("settings", &CarAbilityMuscle::settings);
}
template struct Registered<CarAbilityMuscle>;

}  // namespace zr
