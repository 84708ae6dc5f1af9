/*
 * Shows the car's boost while the ability is active, and in the shake variant adds a scaled blast,
 * a shield at the front and a camera shake for the local player. ProcessInternal keeps the boost
 * up to date for both variants. The shake tracks its two effects by reference, and ReleaseEffects
 * empties both on a new activation, at the end of the ability and when the car is no longer alive.
 */
#include "race/gameplay/fill_abilities/car_ability_power_blast.h"

#include "foundation/maths/math_utils.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"
#include "race/upward/looks/camera_shakes.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

// Sets the scale rather than multiplying the old one, so a pooled effect doesn't grow with reuse.
// At 0.2 per metre, a range of 20 gives a scale of 4 on each axis.
void PowerExplolsionEffect::SetupScale(float metres) const {
  for (const Ref<SceneObject>& target : scaleTargets)
    target->SetLocalScale(Vec3::One() * (scaleTo1Meter * metres));
}

void PowerExplolsionEffect::Describe(FieldTable& table) {
  VFXParticlesController::Describe(table);
  table.Field("scaleTo1Meter", &PowerExplolsionEffect::scaleTo1Meter)
      .Field("scaleTargets", &PowerExplolsionEffect::scaleTargets);
}
template struct Registered<PowerExplolsionEffect>;

// --- the explosion ---

void CarAbilityPowerExplosion::SetupInternal() {
  if (settings) TerminateOnSpawn();
}

void CarAbilityPowerExplosion::ProcessInternal(float) {
  CarController& car = Car();
  const bool isFastAnyway = car.NetworkProcessor().Boost_HaveAcceleration() ||
                            car.GetPowerUpReceiver()->IsActive(PowerUpReward::SpeedUpZone);
  // While the ability is idle, the boost is switched off unless an acceleration or a speed-up zone
  // is also at work. Switching it off then would hide a boost that this ability didn't start.
  if (IsActive() || !isFastAnyway) Upward<CarVfx>::Get().SetBoostActive(car, IsActive());
}

void CarAbilitySettingsPowerExplosion::Describe(FieldTable& table) {
  table.Field("blastRadius", &CarAbilitySettingsPowerExplosion::blastRadius);
}
template struct Registered<CarAbilitySettingsPowerExplosion>;

void CarAbilityPowerExplosion::Describe(FieldTable& table) {
  CarAbilityAbstract::Describe(table);
  table.Field("settings", &CarAbilityPowerExplosion::settings);
}
template struct Registered<CarAbilityPowerExplosion>;

// --- the shake ---

bool CarAbilityPowerShake::ApplyInternal() {
  // The cast throws std::bad_cast if the settings are those of the plain explosion.
  const auto& own = dynamic_cast<const CarAbilitySettingsPowerShake&>(*settings);
  // A server has no local camera to shake, so the player stays null there and canFeelIt is false.
  const Ref<CarController> player = UNetwork::IsServer() ? nullptr : PlayerContext::Car();
  const bool canFeelIt = player && player != Ref(Car()) && player->Destructible()->IsAlive() &&
                         !IsTeamMate(*player) && CarSuspension::IsAnyWheelOnGround(player->State().physics);
  // The range is inclusive: with 20 m, a player 12 m aside and 16 m ahead gives 144 + 256 = 400
  // and still feels it.
  if (canFeelIt && own.shake &&
      Distance2(player->Object().Position(), Object().Position()) <= Range() * Range())
    Upward<CameraShakes>::Get().AddLandingShake(*own.shake);

  // Lets go of the last activation's effects before their references are overwritten. A shield
  // that lost its reference would never be deactivated from here.
  ReleaseEffects();
  if (own.shakePrefab) {
    _blastEffect = SceneObjectPool::Create(own.shakePrefab);
    _blastEffect->AttachTo(Object());
    _blastEffect->SetupScale(Range());
    _blastEffect->Play();
    _blastEffect->Deactivate();
  }
  if (own.frontShieldPrefab) {
    _shieldEffect = SceneObjectPool::Create(own.frontShieldPrefab);
    // Half the body's length ahead of the car's origin: 2.2 m for a body of 4.4 m. Unlike the
    // blast, the shield isn't deactivated after Play, but held until ReleaseEffects.
    _shieldEffect->AttachTo(Object(), Vec3::Forward() * (Car().Physics().BodySize().z / 2));
    _shieldEffect->Play();
  }
  return true;
}

void CarAbilityPowerShake::ProcessInternal(float dt) {
  CarAbilityPowerExplosion::ProcessInternal(dt);
  // A car that dies loses its effects even if the ability is still active. Once the references are
  // empty, further calls do nothing.
  if (!IsActive() || !Car().Destructible()->IsAlive()) ReleaseEffects();
}

void CarAbilityPowerShake::Terminate() {
  // CarAbilityPowerExplosion has no Terminate of its own. If it gets one, this call would bypass
  // it.
  CarAbilityAbstract::Terminate();
  ReleaseEffects();
}

// The shield plays to its end. A blast that has finished is back in the pool, and may play on another car by now.
void CarAbilityPowerShake::ReleaseEffects() {
  if (const auto shield = std::exchange(_shieldEffect, {})) shield->Deactivate();
  if (const auto blast = std::exchange(_blastEffect, {}); blast && blast->Object().IsChildOf(Object())) {
    blast->Stop();
    blast->Deactivate();
  }
}

void CarAbilitySettingsPowerShake::Describe(FieldTable& table) {
  using T = CarAbilitySettingsPowerShake;
  CarAbilitySettingsPowerExplosion::Describe(table);
  table.Field("shakePrefab", &T::shakePrefab)
      .Field("frontShieldPrefab", &T::frontShieldPrefab)
      .Field("shake", &T::shake);
}
template struct Registered<CarAbilitySettingsPowerShake>;
// The inherited Describe lists the settings under their base type, which is why ApplyInternal has
// to cast them.
template struct Registered<CarAbilityPowerShake>;

}  // namespace zr
