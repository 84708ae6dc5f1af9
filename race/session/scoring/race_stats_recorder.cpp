/*
 * Turns race events into entries in RaceStats. The constructor attaches the functions below to the
 * event bus in four groups. They keep no state of their own: each works out a statistic and an
 * amount, and RaceStats stores it and tells its listeners. Whether a function passes a participant
 * or just its id matters, because the id also works for somebody whose car is already destroyed.
 */
#include "race/session/scoring/race_stats_recorder.h"

#include <cmath>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/session/events/car_lookup.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/scoring/race_stats_change_trigger.h"

namespace zr {

namespace {

using Stat = RaceStatsType;

float MultiplierOf(Stat type) { return GameplaySettings::Score().GetScoreStatData(type).multiplier; }

// The multiplier plus a share of the victim's score, which reads -1 for a victim outside the standings.
float WorthOf(Stat type, float ScoreSettings::*share, const Participant& victim) {
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  const int score = scores ? scores->GetScore(victim.id) : -1;
  // With a multiplier of 10, a share of 0.1 and a victim's score of 250 the worth is 35. A score
  // of -1, also used when there is no score manager, makes it 9.9.
  return MultiplierOf(type) + GameplaySettings::Score().*share * static_cast<float>(score);
}

// The receiver is a participant, which needs a living car, or an id, which doesn't.
void BookGain(const auto& receiver, Stat type, float ScoreSettings::*share, const Participant& victim) {
  RaceStats::AddStatWithCostForCar(receiver, type, ToInt(std::ceil(WorthOf(type, share, victim))));
}

void BookLoss(const auto& receiver, Stat type, float ScoreSettings::*share, const Participant& victim) {
  // Rounds down where BookGain rounds up. A worth of 9.9 is booked as 9 here and as 10 there, and
  // a negative one of -12.3 becomes -13, so the fraction goes against the victim.
  RaceStats::AddStatWithCostForCar(receiver, type, ToInt(std::floor(WorthOf(type, share, victim))));
}

// Listeners that add 1 to a statistic.
auto CountForParticipant(Stat type) {
  return [type](Participant& participant) { RaceStats::AddStatsForCar(participant, type); };
}

auto CountForPlayableCar(Stat type) {
  // The trailing pack swallows whatever else an event passes, so one listener fits events with
  // different arguments.
  return [type](CarController& car, auto&&...) {
    if (car.Player() && !car.Player()->isNotPlayable) RaceStats::AddStatsForCar(*car.Player(), type);
  };
}

void RecordLaunch() {
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  // The zone is read at the moment the race starts and for the local player's car alone. Both
  // perfect zones count as the same start.
  const LaunchZone zone = car->LaunchGameStartupManager().GetCurrentZone();
  if (zone == LaunchZone::PerfectFall || zone == LaunchZone::PerfectRise)
    RaceStats::AddStatsForCar(PlayerContext::Player(), Stat::StartPerfect);
}

void RecordSpeed(CarController& car) {
  const Ref<Participant> driver = car.Player();
  if (!driver || driver->isNotPlayable) return;
  const int mph = car.CurrentSpeedometerValueMph();
  // The statistic holds a maximum, not a sum. After 180 a reading of 175 changes nothing, and 190
  // replaces the value and tells listeners a change of 10.
  if (mph > RaceStats::GetValueByAllCars(driver->id, Stat::TopSpeed))
    RaceStats::SetStatsForCar(*driver, Stat::TopSpeed, mph);
  // Gets each reading, also those below the top speed.
  driver->AddSpeedStat(mph);
}

void RecordLap(CarController& car) {
  // The car drives on while its player is on the reward page already.
  if (const Ref<Participant> driver = car.Player()) RaceStats::AddStatsForCar(*driver, Stat::CompleteLap);
}

void RecordPowerUp(Participant& participant, const PowerUpData& data) {
  constexpr int tripleNitro = 3;
  const Stat type = data.StatType();
  const int amount = ToInt(data.rewardAmount);
  // A nitro pickup with an amount of 3 is booked twice: once as a triple, and below as nitro with
  // its amount.
  if (type == Stat::Nitro && amount == tripleNitro)
    RaceStats::AddStatsForCar(participant, Stat::TripleNitroCollect);
  // The amount goes into the value through the multiplier, while the count grows by 1 for the
  // pickup.
  RaceStats::AddStatsForCar(participant, type, amount, false);
}

void RecordDamage(Participant& attacker, Participant& victim) {
  // Both sides are passed as participants, so a victim whose car is no longer alive gets no entry
  // for the damage, and neither does such an attacker.
  BookLoss(victim, Stat::ReceiveDamage, &ScoreSettings::damageFromOpponent, victim);
  BookGain(attacker, Stat::InflictedDamage, &ScoreSettings::opponentDamage, victim);
}

void RecordTakedown(Ref<CarController> attackerCar, Ref<CarController> victimCar) {
  const Ref<Participant> attacker = attackerCar ? attackerCar->Player() : nullptr;
  const Ref<Participant> victim = victimCar ? victimCar->Player() : nullptr;
  // A takedown without a known victim books nothing, since the worth depends on the victim's
  // score. A missing attacker still leaves the victim's loss to be booked.
  if (!victim) return;
  if (attacker && !attacker->isNotPlayable) {
    RaceStats::AddStatsForCar(*attacker, Stat::DestroyCar);
    // Goes by id, so an attacker wrecked in the same crash still gets the takedown, though
    // DestroyCar above needs a living car.
    BookGain(attacker->id, Stat::Takedown, &ScoreSettings::opponentDestruction, *victim);
  }
  // The victim's car is destroyed by now, so the form that takes a participant would drop this
  // entry.
  if (!victim->isNotPlayable)
    BookLoss(victim->id, Stat::ReceiveTakedown, &ScoreSettings::destructionByOpponent, *victim);
}

void RecordLeaderTakedown(Participant& attacker, Participant& victim) {
  BookGain(attacker, Stat::DestroyLeader, &ScoreSettings::leaderDestruction, victim);
}

void RecordNemesisTakedown(Participant& attacker, Participant& victim) {
  BookGain(attacker, Stat::DestroyNemesis, &ScoreSettings::nemesisDestruction, victim);
}

void RecordStatistTakedown(Participant& attacker) {
  // There is no victim to take a share from, so the worth is the multiplier alone, rounded down:
  // 12.5 gives 12.
  RaceStats::AddStatWithCostForCar(attacker.id, Stat::StatistTakedown,
                                   ToInt(std::floor(MultiplierOf(Stat::StatistTakedown))));
}

void RecordTakedownByEnvironment(Collidable& wreck, Ref<Collidable>) {
  const Ref<Participant> victim = ParticipantOf(wreck);
  // Unlike a takedown by a car, this is booked for victims that aren't playable, too. The id is
  // needed because the car is a wreck.
  if (victim)
    BookLoss(victim->id, Stat::TakedownByEnvironment, &ScoreSettings::destructionByEnvironment, *victim);
}

void RecordTrapDamage(Participant&, Ref<Participant> activator) {
  // A trap that nobody set off gives no credit.
  if (activator) RaceStats::AddStatsForCar(*activator, Stat::DamagedOpponentByTrap);
}

void RecordTrapTakedown(TrapTypes, Participant& victim, Ref<Participant> activator) {
  // Shares its statistic with takedowns by cars, so ReceiveTakedown covers both. The victim goes
  // by id for its destroyed car, whereas the activator below needs a living one.
  BookLoss(victim.id, Stat::ReceiveTakedown, &ScoreSettings::destructionByOpponent, victim);
  if (activator)
    BookGain(*activator, Stat::DestroyedOpponentByTrap, &ScoreSettings::opponentDestruction, victim);
}

void RecordObstacleChain(Participant& participant, int hits) {
  // With a multiplier of 2.5 a chain of 3 hits is worth 7.5 and booked as 8, with a count of 1 for
  // the whole chain. The multiplier is applied without the fallback to the plain count that
  // AddStatsForCar has.
  const float worth = MultiplierOf(Stat::ObstacleHitChain) * static_cast<float>(hits);
  RaceStats::AddStatWithCostForCar(participant, Stat::ObstacleHitChain, ToInt(std::ceil(worth)));
}

void RecordInstantTask(Participant& participant, const InstantTaskSettings& task) {
  // The reward still passes through the statistic's multiplier, and the task counts once whatever
  // it pays.
  RaceStats::AddStatsForCar(participant, Stat::InstantTaskComplete, task.scoreReward, false);
}

}  // namespace

RaceStatsRecorder::RaceStatsRecorder() {
  // Comes before the check for the bus because the triggers have a notification of their own.
  // Without a bus they are still recorded.
  RaceStatsChangeTrigger::onRaceStatsTriggerEnter.Add(
      this, [](Stat type, Participant& participant) { RaceStats::AddStatsForCar(participant, type); });
  const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance();
  if (!bus) return;
  RecordDriving(*bus);
  RecordFights(*bus);
  RecordTraps(*bus);
  RecordTrackObjects(*bus);
}

void RaceStatsRecorder::RecordDriving(RaceEventsMediator& bus) {
  bus.onRaceStart.Add(this, RecordLaunch);
  bus.onCarTickSimulated.Add(this, RecordSpeed);
  bus.onCarLapComplete.Add(this, RecordLap);
  bus.onNearMiss.Add(this, CountForParticipant(Stat::NearMiss));
  bus.onPitStopEnter.Add(this, CountForParticipant(Stat::PitStop));
}

void RaceStatsRecorder::RecordFights(RaceEventsMediator& bus) {
  bus.onDamageByCar.Add(this, RecordDamage);
  bus.onTakedownByCar.Add(this, RecordTakedown);
  bus.onLeaderTakedownByOpponent.Add(this, RecordLeaderTakedown);
  // Both leader events share one function, so the statistic doesn't tell who brought the leader
  // down.
  bus.onLeaderTakedownByPlayer.Add(this, RecordLeaderTakedown);
  bus.onNemesisTakedownByPlayer.Add(this, RecordNemesisTakedown);
  bus.onStatistTakedown.Add(this, RecordStatistTakedown);
  bus.onTakedownByEvironment.Add(this, RecordTakedownByEnvironment);
}

void RaceStatsRecorder::RecordTraps(RaceEventsMediator& bus) {
  bus.onDamagedByTrap.Add(this, RecordTrapDamage);
  bus.onDestructedByTrap.Add(this, RecordTrapTakedown);
  bus.onActivateTrap.Add(this, CountForParticipant(Stat::TrapActivation));
  bus.onActivateTaxiTrap.Add(this, CountForParticipant(Stat::TaxiTrapActivation));
  bus.onActivateGorvakTrap.Add(this, CountForParticipant(Stat::GorvakTrapActivation));
  bus.onActivateGiantGatorTrap.Add(this, CountForParticipant(Stat::GiantGatorTrapActivation));
}

void RaceStatsRecorder::RecordTrackObjects(RaceEventsMediator& bus) {
  bus.onCollectPowerUp.Add(this, RecordPowerUp);
  bus.onSimpleObstacleDestructByCar.Add(this, CountForPlayableCar(Stat::DestructSimpleObstacle));
  // Breaking an obstacle and destroying a simple one add to the same statistic.
  bus.onObstacleBreakByCar.Add(this, CountForPlayableCar(Stat::DestructSimpleObstacle));
  bus.onObstacleHitChain.Add(this, RecordObstacleChain);
  bus.onInstantTaskComplete.Add(this, RecordInstantTask);
  bus.onEnterGoalVolume.Add(this, CountForPlayableCar(Stat::GoalVolume));
  bus.onEnterHiddenObject.Add(this, CountForPlayableCar(Stat::HiddenObject));
}

}  // namespace zr
