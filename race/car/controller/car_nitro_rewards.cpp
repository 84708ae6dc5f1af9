/*
 * Turns race events into boost energy for the car that caused them. Subscribe ties one
 * NitroRewards object, held by the world state, to the race's events and to near misses. Its
 * handlers choose the amount, from the settings or from the pickup, and hand it to Give.
 * Unsubscribe has to name the same handlers as Subscribe, so a new reward needs a line in both.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/participants/participant.h"

// The nitro that cars earn by hitting, smashing, collecting and passing closely.
namespace zr {

namespace {

class NitroRewards : public Living {
 public:
  void OnObstacleDestruct(CarController& car) { Give(car, Units().unitsPerObstacleDestruct); }

  void OnDamage(Participant& attacker, Participant&) {
    Give(attacker.currentCarController, Units().unitsPerEnemyHit);
  }

  void OnTakedown(Ref<CarController> attacker, Ref<CarController>) {
    Give(attacker, Units().unitsPerEnemyDestroy);
  }

  // A coin pays the amount from the settings, whatever its own rewardAmount; a nitro pickup pays
  // its rewardAmount. Other rewards give no nitro.
  void OnCollectPowerUp(Participant& participant, const PowerUpData& data) {
    if (data.reward == PowerUpReward::Coin)
      Give(participant.currentCarController, Units().unitsPerCoinCollect);
    if (data.reward == PowerUpReward::Nitro) Give(participant.currentCarController, data.rewardAmount);
  }

  void OnNearMiss(CarController& car) {
    // Only this reward is withheld when the boost is full; the others are passed on regardless.
    if (!car.BoostManager().IsAllFull()) Give(car, Units().unitsPerNearMiss);
  }

 private:
  static const decltype(CarNitroSettings::reward)& Units() { return GameplaySettings::Nitro().reward; }

  static void Give(Ref<CarController> car, float units) {
    // The check for all handlers: an attacker or a participant may have no car, and a disabled car
    // earns nothing.
    if (car && car->IsEnabled()) car->AddBoostEnergy(units);
  }
};

}  // namespace

void CarController::Subscribe(RaceEventsMediator& bus) {
  NitroRewards* rewards = &WorldState<NitroRewards>();
  bus.onObstacleDestructByCar.Add(rewards, &NitroRewards::OnObstacleDestruct);
  bus.onDamageByCar.Add(rewards, &NitroRewards::OnDamage);
  bus.onTakedownByCar.Add(rewards, &NitroRewards::OnTakedown);
  bus.onCollectPowerUp.Add(rewards, &NitroRewards::OnCollectPowerUp);
  // This notification is static and not part of the bus, so it has to be unhooked by itself in
  // Unsubscribe.
  NearMissProcessor::onNearMiss.Add(rewards, &NitroRewards::OnNearMiss);
}

void CarController::Unsubscribe(RaceEventsMediator& bus) {
  // The world state hands out the same object as in Subscribe, which is how the removals find
  // their handlers.
  NitroRewards* rewards = &WorldState<NitroRewards>();
  bus.onObstacleDestructByCar.Remove(rewards, &NitroRewards::OnObstacleDestruct);
  bus.onDamageByCar.Remove(rewards, &NitroRewards::OnDamage);
  bus.onTakedownByCar.Remove(rewards, &NitroRewards::OnTakedown);
  bus.onCollectPowerUp.Remove(rewards, &NitroRewards::OnCollectPowerUp);
  NearMissProcessor::onNearMiss.Remove(rewards, &NitroRewards::OnNearMiss);
}

}  // namespace zr
