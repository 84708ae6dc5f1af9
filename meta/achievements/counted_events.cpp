/*
 * Turns events of the race, the profile and the network into amounts for a caller's callback, so
 * that the callers agree on what a coin, a wreck or a launch is worth. The race's own events come
 * over its bus, which has to exist by then; launches, cash and lootboxes have static events. What
 * must be remembered between events sits in the callbacks themselves, except for the fraction of
 * air time, which the caller owns. The functions at the end subscribe to nothing: they answer
 * about the mode and the result of a race.
 */
#include "meta/achievements/counted_events.h"

#include "foundation/containers/lists.h"
#include "meta/events/game_events_manager.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "schema/types/events.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"

namespace zr::counted_events {
namespace {

// Without a manager or a current event the answer is no. The mode is checked as well, so a current
// Christmas event doesn't make a race of another mode count.
bool IsChristmasRace() {
  Ref<GameEventsManager> events = GameEventsManager::Instance();
  const auto event = events ? events->CurrentEventPrefab() : nullptr;
  return RaceEndController::CurrentMode() == schema::TRaceMode::Event && event &&
         event->globalEvent == schema::UniqueEvent::Christmas2019;
}

}  // namespace

void Coins(const Living* listener, Add add) {
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  bus.onCollectPowerUp.Add(listener, [add](Participant& collector, const PowerUpData& powerUp) {
    if (PlayerContext::IsPlayer(collector) && powerUp.reward == PowerUpReward::Coin) add(1);
  });
  // Decided once, at the subscription, so the mode has to be set before this is called. One event
  // may add more than 1: a multiplier of 3 adds 3.
  if (IsChristmasRace())
    bus.onPlayerStatistTakeDown.Add(listener, [add](int multiplier, auto&&...) { add(multiplier); });
}

void AirTricks(const Living* listener, Add add) {
  // The number that comes with the event is ignored, because one event is one trick, whatever it
  // scored.
  RaceEventsMediator::Instance()->onPlayerScoreChange.Add(listener,
                                                          [add](int, RaceStatsType type, auto&&...) {
                                                            if (type == RaceStatsType::AirTrick) add(1);
                                                          });
}

void OpponentTakedowns(const Living* listener, std::function<void(const Participant& victim)> count) {
  RaceEventsMediator::Instance()->onTakedownByCar.Add(
      listener, [count](Ref<CarController> attackerCar, Ref<CarController> victimCar) {
        const Ref<Participant> attacker = attackerCar ? attackerCar->Player() : nullptr;
        const Ref<Participant> victim = victimCar ? victimCar->Player() : nullptr;
        // A car may have no controller or no driver, so both are checked before use. Wrecking
        // oneself or a statist doesn't count either.
        if (attacker && PlayerContext::IsPlayer(*attacker) && victim && victim != attacker &&
            !victim->isNotPlayable && !AreTeamMates(attacker->team, victim->team))
          count(*victim);
      });
}

void FirstLaunchIn(std::vector<LaunchZone> zones, const Living* listener, Add add) {
  // The flag lives in the callback, so each subscription has a first launch of its own. It is used
  // up before the zone is looked at: a poor first launch followed by a perfect one adds nothing.
  CarStartupRpmManager::onPlayerLaunched.Add(listener, [zones, add, isFirst = true](LaunchZone zone) mutable {
    if (std::exchange(isFirst, false) && Contains(zones, zone)) add(1);
  });
}

void AirTime(float& uncountedSeconds, const Living* listener, Add add) {
  RaceEventsMediator::Instance()->onPlayerStatUpdateInProgress.Add(
      listener, [&uncountedSeconds, add](int hundredths, RaceStatsType type, auto&&...) {
        if (type != RaceStatsType::JumpDuration) return;
        // Jumps come in hundredths of a second. One of 60 and one of 70 make 1.3 seconds, which
        // adds 1 in total and leaves 0.3 for the next.
        uncountedSeconds += float(hundredths) * 0.01f;
        const int whole = ToInt(uncountedSeconds);
        if (whole < 1) return;
        uncountedSeconds -= float(whole);
        add(whole);
      });
}

void CashGains(schema::TCashType type, const Living* listener, Add add, std::function<bool()> counts) {
  Profile::onChangedCash.Add(listener,
                             [=, last = Profile::GetCashByType(type)](schema::TCashType changed) mutable {
                               if (changed != type || (counts && !counts())) return;
                               const int now = Profile::GetCashByType(type);
                               // `last` follows the balance down too, so that a gain after
                               // spending counts in full: from 500 to 600, 570 and 590 this adds
                               // 100, 0 and 20.
                               add(std::max(0, now - std::exchange(last, now)));
                             });
}

void LootboxPickUps(const Living* listener, Add add, std::function<bool()> counts) {
  NetworkServiceManager::onPickUpLootbox.Add(listener, [add, counts] {
    if (counts && !counts()) return;
    add(1);
    GlobalEventManager::GlobalEvents().SaveToProfile();  // their bingo tasks count boxes
  });
}

bool IsLeagueRace() {
  return RaceEndController::CurrentMode() == schema::TRaceMode::League && !RaceEndController::IsIntroRace();
}

// Has to be asked when the result is known. RaceProcessor therefore lets LEAGUE_WIN_COUNT wait for
// it, while the other mechanics count at the finish.
bool IsLeagueRaceWon() { return IsLeagueRace() && RaceEndController::Instance()->IsRaceWon(); }

bool IsChallenge() {
  using enum schema::TRaceMode;
  return RaceEndController::CurrentMode() == Event || RaceEndController::CurrentMode() == DailyChallenge;
}

}  // namespace zr::counted_events
