#include "graphics/car_fx/registry/car_vfx_manager.h"

#include "graphics/car_fx/driving/car_trails.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/core/time.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {

template struct Registered<CarVfxManager>;

void CarVfxManager::Init() {
  SingletonDestructible::Init();
  CarController::onCompleteInitialization.Add(this, &CarVfxManager::OnCompleteInitialization);
  CarController::onCarDisabled.Add(this, &CarVfxManager::OnCarDisabled);
}

void CarVfxManager::OnBeforeDestroy() {
  CarController::onCompleteInitialization.Remove(this, &CarVfxManager::OnCompleteInitialization);
  CarController::onCarDisabled.Remove(this, &CarVfxManager::OnCarDisabled);
}

// The player's flames follow the button at once; those of the others follow their simulated state.
void CarVfxManager::OnCompleteInitialization(CarController& car) {
  OnCarDisabled(car);  // a car may get a new driver without having been switched off
  if (UNetwork::IsServer() || !car.IsPlayer()) {
    car.NetworkProcessor().Boost_OnActivate.Add(this, &CarVfxManager::OnBoostActivate);
    car.NetworkProcessor().Boost_OnDeactivate.Add(this, &CarVfxManager::OnBoostDeactivate);
  } else {
    car.BoostManager().onActivate.Add(this, &CarVfxManager::OnBoostActivate);
    car.BoostManager().onDeactivate.Add(this, &CarVfxManager::OnBoostDeactivate);
    car.BoostManager().onActivateFail.Add(this, &CarVfxManager::OnBoostFail);
  }

  // Any pooled car may have faded out under its last driver.
  if (const Ref<CarDisolve> disolve = car.Get<CarDisolve>()) {
    if (disolve->turnOffAtTheEnd) disolve->SetEnabled(false);
    if (!disolve->IsEnabled()) disolve->ResetMesh();
  }
  if (!car.IsStatist()) {
    if (RaceEndController::IsGameStarted())
      _disolveEffect.Start(car);  // it respawns
    else
      StartRoutine(Rehearse(car));
  }
  for (const Ref<CarTrailController>& trail : car.Object().GetAllInChildren<CarTrailController>())
    trail->Init(car);
}

// Cars come back with a dissolve, the player's with a shield too, which stays for a while. Drivers finish a shader when
// it first draws with the textures of the real thing, which can take up to a second: better while the race loads, and in
// each frame only one of these looks.
Routine CarVfxManager::Rehearse(Ref<CarController> car) {
  for (const bool isShielded : {false, true})
    for (const bool dissolves : {false, true}) {
      co_await NextFrame();  // by then the car has its look
      while (std::exchange(_lastRehearsal, Time::Frame()) == Time::Frame()) co_await NextFrame();
      const Ref<CarDisolve> disolve = car ? car->Get<CarDisolve>() : nullptr;
      if (!disolve) co_return;
      if (isShielded) _shieldEffect.SetActive(*car, true);
      disolve->Rehearse(dissolves);
      if (isShielded && !car->Destructible()->IsUndamageable()) _shieldEffect.SetActive(*car, false);
    }
}

void CarVfxManager::OnCarDisabled(CarController& car) {
  car.NetworkProcessor().Boost_OnActivate.Remove(this, &CarVfxManager::OnBoostActivate);
  car.NetworkProcessor().Boost_OnDeactivate.Remove(this, &CarVfxManager::OnBoostDeactivate);
  car.BoostManager().onActivate.Remove(this, &CarVfxManager::OnBoostActivate);
  car.BoostManager().onDeactivate.Remove(this, &CarVfxManager::OnBoostDeactivate);
  car.BoostManager().onActivateFail.Remove(this, &CarVfxManager::OnBoostFail);
}

void CarVfxManager::Describe(FieldTable& table) {
  using T = CarVfxManager;
  table.Field("boostEffect", &T::_boostEffect);
  table.Field("countdownEffect", &T::_countdownEffect);
  table.Field("shieldEffect", &T::_shieldEffect);
  table.Field("nitroCollectEffect", &T::_nitroCollectEffect);
  table.Field("nitroMinigameEffect", &T::_nitroMinigameEffect);
  table.Field("carBottomSparkEffect", &T::_carBottomSparkEffect);
  table.Field("abilityLightningEffect", &T::_abilityLightningEffect);
  table.Field("abilityMineDropEffect", &T::_abilityMineDropEffect);
  table.Field("abilityGhostModeEffect", &T::_abilityGhostModeEffect);
  table.Field("driftEffect", &T::_driftEffect);
  table.Field("explosionEffect", &T::_explosionEffect);
  table.Field("speedUpZoneEffect", &T::_speedUpZoneEffect);
}

}  // namespace zr
