/*
 * Feeds race events into running sums for the local player. Most of the classes here listen to the
 * event bus or the race statistics, pick out what the player did and pass an amount to Count,
 * which compares the sum with ProgressMax. The lead challenge uses events just to switch a flag
 * and adds up time in its frame update.
 */
#include "race/session/challenges/counting_chalenges.h"

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"

namespace zr {

// The event that reaches the goal reports success and no progress. With a damage goal of 500, hits
// of 120 and 80 report progress at 200, and a takedown worth 300 then finishes it at 500.
void CountingChalenge::Count(float amount) {
  if (IsChallengeFinished()) return;
  _amount += amount;
  if (_amount < ProgressMax())
    ChalengeProgress();
  else
    ChalengeFinished(true);
}

// The bus tells of the damage that a car survives, which may cost it no hit points, and of a takedown by itself.
void CauseCertainDamageController::OnCreated() {
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  bus.onDamageInflictedByPlayer.Add(this, [this](const Vec3&, float damage) { Count(damage); });
  bus.onTakedownByCar.Add(this, [this](Ref<CarController> attacker, Ref<CarController> victim) {
    if (attacker && attacker->IsPlayer() && victim) Count(victim->Destructible()->maxHp);
  });
}
template struct Registered<CauseCertainDamageController>;

void ActivateTrapsOnTrackController::OnCreated() {
  // The listener is added at creation, whether or not the component is enabled, so it has to test
  // that itself.
  RaceEventsMediator::Instance()->onActivateTrap.Add(this, [this](Participant& activator) {
    if (IsActiveAndEnabled() && PlayerContext::IsPlayer(activator)) Count(1);
  });
}
template struct Registered<ActivateTrapsOnTrackController>;

void PerformNumberOfJumpsController::SecondaryStart() {
  // The statistics of other participants arrive here as well, hence the test of the id. The amount
  // is added as it comes, so one jump worth 3 counts as 3.
  RaceStats::onStatsChange.Add(
      this, [this](const std::string& participantId, RaceStatsType type, int amount) {
        const bool isJump = type == RaceStatsType::BigRampJump || type == RaceStatsType::SmallRampJump ||
                            type == RaceStatsType::FireRingJump;
        if (isJump && participantId == PlayerContext::PlayerId()) Count(static_cast<float>(amount));
      });
}
template struct Registered<PerformNumberOfJumpsController>;

void DestroyNumberOfOpponentsController::OnCreated() {
  RaceEventsMediator::Instance()->onTakedownByCar.Add(
      this, [this](Ref<CarController> attacker, Ref<CarController>) {
        if (IsActiveAndEnabled() && attacker && attacker->IsPlayer()) Count(1);
      });
}
template struct Registered<DestroyNumberOfOpponentsController>;

void LeadForSetTimeController::OnCreated() {
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  bus.onPlayerBecomeALeader.Add(this, [this] { _isTheLeader = true; });
  bus.onPlayerLoseLeadership.Add(this, [this] { _isTheLeader = false; });
}

void LeadForSetTimeController::SecondaryUpdate() {
  // Losing the lead pauses the sum and does not reset it: 4 s and later 3 s in the lead make 7.
  if (_isTheLeader) _timeCount += Time::Delta();
  // Reaching the required time exactly is not enough, unlike in Count. Progress is reported even
  // in frames without the lead.
  if (_timeCount > ProgressMax())
    ChalengeFinished(true);
  else
    ChalengeProgress();
}
template struct Registered<LeadForSetTimeController>;

}  // namespace zr
