/*
 * Derives the race's higher-level events from simpler ones: takedowns, damage, statistics,
 * pick-ups, broken obstacles and the current standings. The On... methods react to a single
 * occurrence, while CheckLeadership and CloseObstacleChains compare stored times with the clock
 * and therefore have to be called repeatedly. Between calls the mediator remembers the last
 * takedown, the current and last announced leader, the player's nemesis and the open obstacle
 * chains. Stage events fire when a count or a duration meets thresholds from the settings.
 */
#include <ranges>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/time.h"
#include "race/car/ai/car_ai.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/session/events/car_lookup.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"

// The rules by which the event bus derives the race's higher-level events from what passes through it.
namespace zr {

namespace {

// Raises the event with the last stage whose threshold is exactly the amount, if there is one.
void RaiseStage(const RaceEventsMediator::StageReached& event, const std::vector<int>& stages, int amount) {
  // Searching backwards finds the last of equal thresholds, and the distance to rend() turns it
  // into a forward index: with stages 3, 5, 5 and an amount of 5, that is 3 - 1 = 2. An amount
  // that jumps over a threshold raises nothing.
  const auto found = std::ranges::find(stages | std::views::reverse, amount);
  if (found != stages.rend()) event.SafetyInvoke(static_cast<int>(stages.rend() - found) - 1, amount);
}

void RaiseScoreText(const RaceEventsMediator::ScoreText& event, const std::string& participantId,
                    RaceStatsType type, int amount) {
  // Only the local player's statistics that affect the score produce a text. Without listeners the
  // method stops before looking anything up.
  const ScoreSettings& settings = GameplaySettings::Score();
  if (event.IsEmpty() || participantId != PlayerContext::PlayerId() || !settings.RaceStatAffectScore(type))
    return;
  const ScoreSettings::ScoreStatData& stat = settings.GetScoreStatData(type);
  event.SafetyInvoke(amount, type, stat.text, stat.textSingle);
}

Ref<Participant> ScoreLeader() {
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  return scores ? scores->Leader() : nullptr;
}

Ref<Participant> PlayerNemesis() {
  const Ref<CarController> car = PlayerContext::Car();
  const Ref<CarController> nemesis = car ? NemesisManager::GetNemesisForCar(car) : nullptr;
  return nemesis ? nemesis->Player() : nullptr;
}

// The collidable must belong to a car, since the controller is dereferenced unchecked;
// OnDamageInflicted makes sure of that first. Having an AI isn't enough: it must also have a
// current processor.
bool IsDrivenByAI(Collidable& collidable) {
  const Ref<CarAI> ai = CarAIManager::GetAI(*collidable.GetCarController());
  return ai && ai->GetCurrentProcessor();
}

}  // namespace

// --- takedowns and damage ---

void RaceEventsMediator::OnTakedownByCar(Participant& attacker, Participant& victim) {
  const bool isPlayer = &attacker == &PlayerContext::Player();
  if (isPlayer) {
    CheckTakedownsCount();
    CheckTakedownsInARow();
  }
  // Returns whether the victim was the wanted participant, even if nobody listens to the event.
  // Any attacker other than the local player counts as an opponent.
  const auto raiseWhenVictimIs = [&](Ref<Participant> wanted, const AttackerVictimPair& byPlayer,
                                     const AttackerVictimPair& byOpponent) {
    if (!wanted || wanted->id != victim.id) return false;
    (attacker.id == PlayerContext::PlayerId() ? byPlayer : byOpponent).SafetyInvoke(attacker, victim);
    return true;
  };
  const bool wasLeader =
      raiseWhenVictimIs(ScoreLeader(), onLeaderTakedownByPlayer, onLeaderTakedownByOpponent);
  // Evaluated separately from the leader's case, so a victim who is both leader and nemesis raises
  // both events.
  const bool wasNemesis =
      raiseWhenVictimIs(PlayerNemesis(), onNemesisTakedownByPlayer, onNemesisTakedownByOpponent);
  // The plain bot events are for victims without a special role. A human attacker other than the
  // local player raises neither of them.
  if (!wasLeader && !wasNemesis && victim.isBot) {
    if (isPlayer)
      onBotTakedownByPlayer.SafetyInvoke(attacker, victim);
    else if (attacker.isBot)
      onBotTakedownByBot.SafetyInvoke(attacker, victim);
  }
  onTakedownByCar.SafetyInvoke(attacker.currentCarController, victim.currentCarController);
}

// The statistics haven't counted the present takedown yet.
void RaceEventsMediator::CheckTakedownsCount() {
  // The amount is therefore one short: a threshold of 3 is met when the fourth takedown arrives.
  RaiseStage(onPlayerTakedownsCountNewStage, GameplaySettings::RaceEvents().takedownsCountStages,
             RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), RaceStatsType::Takedown));
}

// The interval runs from the previous takedown, not from the first of the row. With 5 seconds,
// takedowns at 10, 14 and 18 count 1, 2 and 3, and one at 24 starts again at 1.
void RaceEventsMediator::CheckTakedownsInARow() {
  const RaceEventsSettings& settings = GameplaySettings::RaceEvents();
  const double now = Time::Now();
  if (now > _lastTakedownTime + settings.takedownsInARowInterval) {
    _lastTakedownTime = never;
    _takedownsInARow = 0;
  }
  ++_takedownsInARow;
  if (now < _lastTakedownTime + settings.takedownsInARowInterval)
    RaiseStage(onPlayerTakedownsInARowNewStage, settings.takedownsInARowStages, _takedownsInARow);
  _lastTakedownTime = now;
}

// A hit between a human and a car that no AI drives, such as another human's, raises nothing at all.
void RaceEventsMediator::OnDamageInflicted(Collidable& attacker, Collidable& victim, const Vec3& point,
                                           float damage) {
  const Ref<Participant> attackerDriver = ParticipantOf(attacker), victimDriver = ParticipantOf(victim);
  // Leaves before IsDrivenByAI when either side isn't a driven car, as that helper needs a
  // controller.
  if (!attackerDriver || !victimDriver) return;
  if (!attackerDriver->isBot) {
    if (!IsDrivenByAI(victim)) return;
    onDamageInflictedByPlayer.SafetyInvoke(point, damage);
  } else if (!victimDriver->isBot) {
    if (!IsDrivenByAI(attacker)) return;
    onDamageInflictedByOpponent.SafetyInvoke(point, damage);
  }
  // Bots hitting each other skip both branches above and raise only this event.
  onDamageByCar.SafetyInvoke(*attackerDriver, *victimDriver);
}

void RaceEventsMediator::OnDestroyStatist(Participant& attacker) {
  onStatistTakedown.SafetyInvoke(attacker);
  if (&attacker != &PlayerContext::Player()) return;
  constexpr RaceStatsType type = RaceStatsType::StatistTakedown;
  const ScoreSettings::ScoreStatData& stat = GameplaySettings::Score().GetScoreStatData(type);
  // The amount passed on is the statistic's multiplier, not a count of destroyed cars.
  onPlayerStatistTakeDown.SafetyInvoke(ToInt(stat.multiplier), type, stat.text, stat.textSingle);
}

// --- standings ---

// The player gains and loses the lead only with a score: leading a field of zeros means nothing.
void RaceEventsMediator::CheckLeadership() {
  const Ref<Participant> leader = ScoreLeader();
  if (!leader) {
    // Dropped without the event for a lost lead; when the player leads again, that is announced as
    // a new lead.
    _wasPlayerLeader = false;
    return;
  }
  // In a close race the lead changes hands many times, and most of that isn't worth a word.
  if (leader->id != _scoreLeader) {
    _scoreLeader = leader->id;
    _scoreLeaderTime = Time::Now();
  }
  // Each change of leader restarts the wait. With 2 seconds, a lead lost at 10 and regained at 11
  // leaves everything untouched until 13, and then onNewLeader stays silent because the leader
  // equals the last one announced.
  if (Time::Now() - _scoreLeaderTime < GameplaySettings::RaceEvents().leadershipSettleTime) return;
  if (leader->id != _prevLeader) {
    _prevLeader = leader->id;
    onNewLeader.SafetyInvoke(leader->name);
  }
  // Before the first points, somebody stands first without leading.
  const bool isPlayerLeader = leader->id == PlayerContext::PlayerId() &&
                              RaceScoreManager::Instance()->GetScore(PlayerContext::PlayerId()) >= 1;
  if (isPlayerLeader != _wasPlayerLeader) {
    if (isPlayerLeader) {
      // The time in the lead counts from this announcement, so the settling time before it isn't
      // included. It must be set before CheckLeadingTime runs below.
      _leadingStartTime = Time::Now();
      onPlayerBecomeALeader.SafetyInvoke();
    } else {
      _leadingStartTime = never;
      // Lets the next lead announce its stages from the first one again.
      _prevLeadingStage = -1;
      onPlayerLoseLeadership.SafetyInvoke();
    }
  }
  if (isPlayerLeader) CheckLeadingTime();
  _wasPlayerLeader = isPlayerLeader;
}

// Announces the highest stage reached; lower ones that were passed over are never announced.
void RaceEventsMediator::CheckLeadingTime() {
  const std::vector<float>& stages = GameplaySettings::RaceEvents().leadershipTimeStages;
  const double timeLed = Time::Now() - _leadingStartTime;
  // Goes down from the highest stage. With stages at 10, 30 and 60 seconds and 35 seconds led,
  // stage 1 is raised; storing it as the previous stage then ends the loop, so stage 0 can't
  // follow.
  for (int stage = static_cast<int>(stages.size()) - 1; stage > _prevLeadingStage; --stage) {
    if (timeLed < stages[static_cast<size_t>(stage)]) continue;
    _prevLeadingStage = stage;
    onPlayerLeadingNewStage.SafetyInvoke(stage, ToInteger<int>(timeLed));
  }
}

void RaceEventsMediator::OnNemesisPotencialChange() {
  const Ref<Participant> nemesis = PlayerNemesis();
  // Having no nemesis for a while doesn't clear the remembered id, so the same one coming back
  // raises nothing.
  if (!nemesis || nemesis->id == _lastPlayerNemesisId) return;
  onPlayerNemesisChange.SafetyInvoke();
  _lastPlayerNemesisId = nemesis->id;
}

void RaceEventsMediator::OnRaceStatChange(const std::string& participantId, RaceStatsType type, int amount) {
  RaiseScoreText(onPlayerScoreChange, participantId, type, amount);
}

void RaceEventsMediator::OnStatUpdateInProgress(const std::string& participantId, RaceStatsType type,
                                                int amount) {
  RaiseScoreText(onPlayerStatUpdateInProgress, participantId, type, amount);
}

// --- pick-ups and obstacles ---

// The statistics haven't counted the present coin yet.
void RaceEventsMediator::OnCollectPowerUp(Participant& participant, const PowerUpData& data) {
  // Only the player's coins are checked for stages, whereas the general event below is raised for
  // any pick-up and participant.
  if (data.reward == PowerUpReward::Coin && participant.id == PlayerContext::PlayerId())
    RaiseStage(onPlayerCoinsCollectNewStage, GameplaySettings::RaceEvents().coinsCollectionStages,
               RaceStats::GetValueByAllCars(participant.id, RaceStatsType::Coin));
  onCollectPowerUp.SafetyInvoke(participant, data);
}

void RaceEventsMediator::OnObstacleBreakByCar(CarController& car, DestructibleObstacleType type) {
  if (const Ref<Participant> driver = car.Player()) {
    // Each driver has at most one open chain, created at the first break. Every further break adds
    // a hit and restarts the time frame.
    auto chain = std::ranges::find(_obstacleChains, driver, &ObstacleChain::participant);
    if (chain == _obstacleChains.end()) chain = _obstacleChains.insert(chain, {driver});
    ++chain->hits;
    chain->lastBreakTime = Time::Now();
  }
  // Raised even for a car without a driver, which builds no chain.
  onObstacleBreakByCar.SafetyInvoke(car, type);
}

void RaceEventsMediator::CloseObstacleChains() {
  const ScoreSettings& settings = GameplaySettings::Score();
  for (size_t i = 0; i < _obstacleChains.size();) {
    // A copy, because the entry is erased before its values are used.
    const ObstacleChain chain = _obstacleChains[i];
    // With a time frame of 2 seconds, breaks at 10, 11.5 and 13 form one chain of 3 hits, which
    // closes at the first call after 15.
    if (Time::Now() - chain.lastBreakTime <= settings.obstaclesHitChainTimeFrame) {
      ++i;
      continue;
    }
    // Erased before the event is raised, so a listener finds the chain already closed. The index
    // stays put, since the next chain has moved into this place.
    _obstacleChains.erase(_obstacleChains.begin() + static_cast<std::ptrdiff_t>(i));
    // Chains that are too short, or whose participant is gone, end without an event.
    if (chain.participant && static_cast<float>(chain.hits) >= settings.obstaclesMinHitsCountForChain)
      onObstacleHitChain.SafetyInvoke(*chain.participant, chain.hits);
  }
}

}  // namespace zr
