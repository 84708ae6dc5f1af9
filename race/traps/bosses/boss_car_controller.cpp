/*
 * Keeps a tally of the damage that each playable racer does to a boss car and turns it into score
 * statistics when the car is destroyed. Hits and the start of destruction arrive through the
 * handlers that OnCreated adds, and both end in the same bookkeeping. Setup has to run before the
 * fight, as it empties the tally and supplies the scores. An escape goes through the same
 * destruction, but a flag set beforehand turns the rewards off.
 */
#include "race/traps/bosses/boss_car_controller.h"

#include <algorithm>

#include "race/car/controller/car_events.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/participant.h"
#include "race/session/scoring/race_stats.h"

namespace zr {

void BossCarController::OnCreated() {
  CarController& car = *Get<CarController>();
  car.Events().onStartDestruct.Add(this, &BossCarController::OnStartDestruct);
  car.Destructible()->onHit.Add(this,
                                [this](Collidable&, float damage, DamageType type, Ref<DamageDealer> dealer) {
                                  // The destruction handler credits the last attacker from this
                                  // value, so it is refreshed on each hit, even one without
                                  // damage.
                                  _hitPointsLeft = Get<GameplayDestructible>()->Hp();
                                  if (damage > 0) OnGetDamage(damage, dealer, type);
                                });
}

void BossCarController::Setup(int scoreForLastAttacker, int scoreForMaxAttacker,
                              const Curve& scoreVsDamagePercents) {
  _attackers.clear();
  _scoreForLastAttacker = scoreForLastAttacker;
  _scoreForMaxAttacker = scoreForMaxAttacker;
  _scoreVsDamagePercents = scoreVsDamagePercents;
  // Read here so that a boss felled by its very first blow still credits its full health.
  _hitPointsLeft = Get<GameplayDestructible>()->Hp();
  _isEscaped = false;
  _lastAttacker = {};
  onBossArrived.SafetyInvoke();
}

void BossCarController::OnGetDamage(float damage, Ref<DamageDealer> dealer, DamageType) {
  const Ref<Participant> racer = dealer ? ParticipantOf(dealer->GetCollidable()) : nullptr;
  if (!racer || racer->isNotPlayable) return;
  _lastAttacker = racer;
  if (const auto known = std::ranges::find(_attackers, racer, &Attacker::racer); known != _attackers.end())
    known->damage += damage;
  else
    _attackers.push_back({racer, damage});
}

void BossCarController::Escape() {
  constexpr float lethalDamage = 10000;
  // Must be set before the damage, because the destruction handler reads the flag to choose
  // between reward and escape.
  _isEscaped = true;
  Get<GameplayDestructible>()->DoDamage(lethalDamage);
}

void BossCarController::OnStartDestruct(Collidable&, DestructReason reason, Ref<DamageDealer> dealer,
                                        const Contact*) {
  // The fatal blow is not reported as a hit. It counts for what it took, and one point more.
  OnGetDamage(_hitPointsLeft + 1, dealer, ToDamageType(reason));
  if (_isEscaped) return onBossEscaped.SafetyInvoke();
  GrantRewards();
  onBossDestructed.SafetyInvoke();
}

// Of equal totals the later attacker's counts as the largest. Who was wrecked in the fight is paid, too.
void BossCarController::GrantRewards() const {
  const auto award = [](const Ref<Participant>& racer, RaceStatsType type, int value) {
    if (racer) RaceStats::AddStatWithCostForCar(racer->id, type, value);
  };
  award(_lastAttacker, RaceStatsType::BossLastDamage, _scoreForLastAttacker);
  // Starting below zero lets the first entry replace it. With no attackers the racer stays null
  // and award skips it.
  Attacker best{{}, -1};
  for (const Attacker& attacker : _attackers) {
    // 250 damage to a boss with 1000 hit points reads the curve at 25.
    const float percent = attacker.damage / Get<GameplayDestructible>()->maxHp * 100;
    award(attacker.racer, RaceStatsType::BossDamage, ToInt(_scoreVsDamagePercents.Evaluate(percent)));
    if (attacker.damage >= best.damage) best = attacker;
  }
  award(best.racer, RaceStatsType::BossMaxDamage, _scoreForMaxAttacker);
}

}  // namespace zr
