/*
 * Implements the shared life cycle of an ability and the three abilities built on it. ApplyBegin
 * turns a fired block active, ProcessCooldown counts it down and asks GoesOn whether it continues,
 * and each ability fills in what happens meanwhile. The gameplay state lives in the cars' blocks,
 * so past ticks can be run again from states alone. ProcessVfx comes after the countdown and thus
 * sees a cooldown one lower than UpdateTick did in the same step.
 */
#include "race/gameplay/pickup_abilities/car_ability_processors.h"

#include <algorithm>

#include "foundation/maths/math_utils.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/gameplay/pickup_abilities/mines_manager.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/camera_shakes.h"
#include "race/upward/looks/car_vfx.h"
#include "rendering/screen_effects/full_screen_fx.h"

namespace zr {

namespace {

// A step later, because the list of living cars is being walked now.
Routine KillDelayed(Ref<CarController> attacker, Ref<CarController> victim) {
  constexpr float upwardImpulse = 5;
  co_await EndOfStep();
  // Either car may have been removed or destroyed during the wait, so both are checked again.
  if (!attacker || !victim || !attacker->Destructible()->IsAlive() || !victim->Destructible()->IsAlive())
    co_return;
  const SceneObject& struck = victim->Object();
  Upward<CarVfx>::Get().ActivateLightningBolt(struck.Position(), struck.Rotation());
  // A pure client shows the bolt but leaves the kill to the server.
  if (!UNetwork::IsPureClient())
    CollisionProcessor::Instance()->Kill(attacker->GetCollidable(), *victim->GetCollidable(),
                                         struck.Position(), struck.Up() * upwardImpulse,
                                         CarHitDirection::None, DamageType::Collision);
}

}  // namespace

// With a step of 0.02 s, 2 s become 100 steps.
int CarAbilityProcessorAbstract::Steps(float seconds) { return ToInt(seconds / Time::Step()); }

bool CarAbilityProcessorAbstract::NeedToActivateAbility(const Block& block) const {
  return block.type == Type() && block.isAvailable && !block.isActive && block.applyInput;
}

void CarAbilityProcessorAbstract::ApplyBegin(Block& block) const {
  if (!NeedToActivateAbility(block)) return;
  block.isAvailable = false;
  block.isActive = true;
  OnActivated(block);
}

// Clears the input even if nothing was activated, so a press made while the ability was running or
// spent can't fire it later.
void CarAbilityProcessorAbstract::ApplyEnd(Block& block) const {
  if (block.type == Type()) block.applyInput = false;
}

// Also counts the step in which the ability was fired: a cooldown set to 100 leaves that step as
// 99. Once GoesOn refuses, both flags are false, which marks the ability as spent.
void CarAbilityProcessorAbstract::ProcessCooldown(Block& block) const {
  if (!IsRunning(block)) return;
  --block.cooldown;
  if (!GoesOn(block)) block.isAvailable = block.isActive = false;
}

// --- lightning ---

void CarAbilityProcessorLightning::OnActivated(Block& block) const {
  // Must come to at least one step, because the strike happens when UpdateTick sees a cooldown of
  // 1; starting from 0 the ability would end without striking.
  block.cooldown = Steps(_settings.applyDelay);
  if (_settings.cameraSettings) _settings.cameraSettings->Play();
}

// With the default settings the strike is a sphere of 15 m around a point 30 m ahead, so it covers
// cars 15 to 45 m straight in front. It reads positions from the states, not the scene, and so
// works for past ticks too.
bool CarAbilityProcessorLightning::IsInStrike(const CarState& attacker, const CarState& victim) const {
  const RigidbodyState& body = attacker.physics.rigidbodyInput;
  const Vec3 strike = body.position + body.rotation * Vec3::Forward() * _settings.effectDistance;
  return Distance2(victim.physics.rigidbodyInput.position, strike) <=
         _settings.effectRadius * _settings.effectRadius;
}

void CarAbilityProcessorLightning::UpdateTick(std::span<CarState* const> states,
                                              std::span<const Ref<CarController>> cars) const {
  // Old marks are counted down before any strike, so a mark set in this step keeps its full
  // length.
  for (CarState* state : states) {
    int32_t& marker = state->ability.effects.lightningTickDuration;
    marker = std::max(marker - 1, 0);
  }
  for (size_t i = 0; i < states.size(); ++i) {
    const CarState& attacker = *states[i];
    // A cooldown of 1 occurs in one step of each charge, since ProcessCooldown then takes it to 0
    // and ends the ability.
    if (!IsRunning(attacker.ability) || attacker.ability.cooldown != 1) continue;
    for (size_t j = 0; j < states.size(); ++j) {
      CarState& victim = *states[j];
      const bool isGhost = victim.ability.type == CarAbilityType::Ghost && victim.ability.isActive;
      if (i == j || isGhost || AreTeamMates(attacker.ability.team, victim.ability.team) ||
          !IsInStrike(attacker, victim))
        continue;
      Strike(victim);
      // When past ticks are run again there are no cars, so ambient traffic isn't destroyed a
      // second time. Otherwise `cars` must match `states` index by index.
      if (cars.empty() || !cars[j]->IsStatist()) continue;
      // With the mark gone, ProcessVfx shows no bolt of its own on top of the one from
      // KillDelayed.
      victim.ability.effects.lightningTickDuration = 0;
      CoroutineStarter::StartCoroutine(KillDelayed(cars[i], cars[j]));
    }
  }
}

// A car on the road that isn't marked yet goes into a failed drift.
void CarAbilityProcessorLightning::Strike(CarState& victim) const {
  constexpr float spinSeconds = 1, spinAngle = 30;
  int32_t& marker = victim.ability.effects.lightningTickDuration;
  if (victim.physics.simulationType == SimulationType::Road && marker < 1) {
    CarState::Drift& drift = victim.drift;
    drift.restart = drift.fail = true;
    drift.applyAccel = drift.checkSpeed = drift.clearAngleOnCurvedRoad = false;
    drift.duration = spinSeconds;
    drift.setAngle = spinAngle;
  }
  // Set after the check above, so a car struck while still marked has its mark renewed but isn't
  // sent into another spin.
  marker = Steps(_settings.effectDuration);
}

void CarAbilityProcessorLightning::ProcessVfx(CarController& car, const Block& block) const {
  CarVfx& vfx = Upward<CarVfx>::Get();
  if (block.type == Type() && block.cooldown > 0 && !vfx.HaveLightningChargeVfx(car))
    vfx.ActivateLightningCharge(car);
  // The countdown has already run, so a 1 here is the one on which UpdateTick strikes in the next
  // step.
  if (block.type == Type() && block.cooldown == 1) vfx.ActivateLightningMiss(car);
  // The mark stays above 0 for many steps; asking for an existing bolt keeps the effect and the
  // shake from starting again in each of them.
  if (block.effects.lightningTickDuration > 0 && !vfx.HaveLightningBoltVfx(car)) {
    vfx.ActivateLightningBolt(car);
    if (car.IsPlayer() && _settings.shake) Upward<CameraShakes>::Get().AddShake(*_settings.shake);
  }

  if (!car.IsPlayer()) return;
  for (const CarController* other : CarController::Instances()) {
    if (other == &car || (other->Player() && AreTeamMates(other->Player()->team, car.Player()->team)))
      continue;
    if (IsRunning(other->State().ability) && IsInStrike(other->State(), car.State()))
      onWarning.SafetyInvoke();
  }
}

void CarAbilityProcessorLightning::Settings::Describe(FieldTable& table) {
  table.Field("applyDelay", &Settings::applyDelay).Field("effectDistance", &Settings::effectDistance);
  table.Field("effectRadius", &Settings::effectRadius).Field("effectDuration", &Settings::effectDuration);
  table.Field("shake", &Settings::shake).Field("cameraSettings", &Settings::cameraSettings);
}

// --- mines: one is dropped in every step that ends with a cooldown of 0 ---

void CarAbilityProcessorMines::OnActivated(Block& block) const {
  // At least 1, because the countdown of this same step makes it 0 and the first mine then drops
  // at once. A start at 0 would become -1, and GoesOn would count a mine that never fell.
  block.cooldown = std::max(Steps(_settings.delayBeforeFirstMine), 1);
  block.counter = 0;
}

// The mine drops at 0, and the next step reaches -1, counts it and sets the interval anew. With an
// interval of 25 steps, mines therefore fall 26 steps apart.
bool CarAbilityProcessorMines::GoesOn(Block& block) const {
  if (block.cooldown >= 0) return true;
  if (++block.counter >= _settings.minesNumber) return false;
  block.cooldown = Steps(_settings.dropIntervalInSeconds);
  return true;
}

void CarAbilityProcessorMines::ProcessVfx(CarController& car, const Block& block) const {
  constexpr float warningDistance = 100;  // metres
  const Ref<MinesManager> mines = MinesManager::Instance();
  if (!mines) return;
  // Dropping here, outside the state passes, keeps past ticks that are run again from laying mines
  // twice.
  if (IsRunning(block) && block.cooldown == 0) {
    mines->SpawnMine(car);
    Upward<CarVfx>::Get().ActivateMineDrop(car);
  }
  if (car.IsPlayer() && mines->DistanceToClosestSqr(car) <= warningDistance * warningDistance)
    onWarning.SafetyInvoke();
}

void CarAbilityProcessorMines::Settings::Describe(FieldTable& table) {
  table.Field("minesNumber", &Settings::minesNumber)
      .Field("delayBeforeFirstMine", &Settings::delayBeforeFirstMine);
  table.Field("dropIntervalInSeconds", &Settings::dropIntervalInSeconds);
}

// --- the ghost ---

void CarAbilityProcessorGhost::OnActivated(Block& block) const {
  block.cooldown = _maxCooldownValue;
  if (_settings.cameraSettings) _settings.cameraSettings->Play();
}

// A cooldown of 0 still counts as running, so the ghost lasts one step longer than its starting
// value. Wiping the marks in each step also cures hits taken before it was fired.
bool CarAbilityProcessorGhost::GoesOn(Block& block) const {
  if (block.cooldown < 0) return false;
  block.effects.lightningTickDuration = block.effects.mineImpactDuration = 0;
  return true;
}

void CarAbilityProcessorGhost::ProcessVfx(CarController& car, const Block& block) const {
  if (!IsRunning(block)) return;
  // True just at the end of the firing step, when a cooldown of 100 has become 99, so the look is
  // switched on once.
  if (block.cooldown + 1 == _maxCooldownValue)
    Upward<CarVfx>::Get().SetGhostModeActive(car, true, _settings.activeTimeInSeconds);
  if (car.IsPlayer() && block.cooldown <= _maxWarningValue) onWarning.SafetyInvoke();
}

void CarAbilityProcessorGhost::Settings::Describe(FieldTable& table) {
  table.Field("activeTimeInSeconds", &Settings::activeTimeInSeconds)
      .Field("warningTimeInSeconds", &Settings::warningTimeInSeconds);
  table.Field("cameraSettings", &Settings::cameraSettings);
}

}  // namespace zr
