/*
 * Turns a touched pick-up into an effect on the car. A reward that maps to an ability goes to the
 * network processor, nitro is left to the listeners, and the rest starts the processor whose type
 * matches. The announcement comes last, so a reward refused on the way is not announced. Enabling
 * the component initialises the processors, each frame advances them, and the queries find them by
 * reward.
 */
#include "race/gameplay/pickups/power_up_receiver.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

void PowerUpReceiver::OnCreated() {
  _carController = Get<CarController>();
  _carController->onCarStarted.Add(this, &PowerUpReceiver::OnCarStarted);
}

void PowerUpReceiver::OnEnabled() {
  for (PowerUpProcessorAbstract* processor : _processors) processor->Init();
}

void PowerUpReceiver::OnFrame() {
  for (PowerUpProcessorAbstract* processor : _processors) processor->Process();
}

void PowerUpReceiver::OnCarStarted() {
  const Participant& driver = *_carController->Player();
  // Nobody is shielded while the race clock is still below 0. After that, bots go without outside
  // multiplayer. In multiplayer only the not-playable flag counts, so a bot without it gets the
  // shield.
  if (RaceEndController::RaceTime() < 0 ||
      (RaceEndController::IsMultiplayer() ? driver.isNotPlayable : driver.isBot))
    return;
  _shield.Activate(GameplaySettings::RaceJoinSettings().invulnerabilityDuration, 0);
  // Gives the processors a pass right away, so the new shield need not wait for the next frame.
  OnFrame();
}

bool PowerUpReceiver::CollectPowerUp(const PowerUpData& data) {
  CarController& car = *_carController;
  const Ref<Participant> driver = car.Player();
  if (!driver || driver->isNotPlayable || !car.Destructible()->IsAlive()) return false;

  bool isTaken = true;
  if (const CarAbilityType ability = PowerUp::PowerUpToAbility(data.reward);
      ability != CarAbilityType::None) {
    if (!car.NetworkProcessor().Ability_TryPickup(ability)) return false;
  } else if (data.reward == PowerUpReward::Nitro) {
    Upward<CarVfx>::Get().ActivateNitroCollect(car);
    // Must be asked before the announcement: a listener adds the energy, and a tank that it fills
    // would then count as full and leave the pick-up lying. For a bot the pick-up goes in any
    // case.
    isTaken = car.BoostManager().CanRefillCapacity() || driver->isBot;
  } else if (!UsePowerUp(data)) {
    return false;
  }
  onCollectPowerUp.SafetyInvoke(*driver, data);
  return isTaken;
}

bool PowerUpReceiver::UsePowerUp(const PowerUpData& data) {
  if (PowerUpProcessorAbstract* processor = GetProcessor(data.reward))
    return processor->Activate(data.effectTime, data.rewardAmount);
  LogError("Use unrecognized powerup: {0}", ToText(data.reward));
  return false;
}

PowerUpProcessorAbstract* PowerUpReceiver::GetProcessor(PowerUpReward reward) const {
  for (PowerUpProcessorAbstract* processor : _processors)
    if (processor->ProcessorType() == reward) return processor;
  return nullptr;
}

// A reward without a processor reads as inactive here and as 0 in GetValue, so callers need not
// know which kinds have one.
bool PowerUpReceiver::IsActive(PowerUpReward reward) const {
  const PowerUpProcessorAbstract* processor = GetProcessor(reward);
  return processor && processor->IsActive();
}

float PowerUpReceiver::GetValue(PowerUpReward reward) const {
  const PowerUpProcessorAbstract* processor = GetProcessor(reward);
  return processor ? processor->Value() : 0;
}

void PowerUpReceiver::Describe(FieldTable& table) { table.Priority(-50); }  // steps before the cars
template struct Registered<PowerUpReceiver>;

}  // namespace zr
