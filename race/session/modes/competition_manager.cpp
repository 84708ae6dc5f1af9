/*
 * Alternates contests and cool-downs in one routine that compares two end times with the game
 * clock every frame. Activate starts the routine and Deactivate stops it. In between, the optional
 * contest tells the phase: while it has a value a contest runs, otherwise the cool-down does.
 * Score changes from outside go into the running contest and are dropped in a cool-down. Results
 * are copied out before the contest is destroyed, so they can still be read during the next one.
 */
#include "race/session/modes/competition_manager.h"

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "race/session/modes/vantor_runer_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/upward/car_emotions.h"

namespace zr {

void CompetitionManager::Activate(float delaySeconds) {
  _coolDownEndTime = Time::Now() + delaySeconds;
  _nextCompetitionType = GenerateNextCompetitionType();
  // A second call while the routine runs must not start another. It only sets a new cool-down end
  // and a new next kind, and a running contest goes on.
  if (!_competitionController.IsRunning()) _competitionController = StartRoutine(RunCompetitions());
  _isActive = true;
}

void CompetitionManager::Deactivate() {
  // Stopping comes first, so that the routine can't begin another contest after the reset. No
  // notification is sent.
  _competitionController.Stop();
  _competition.reset();
  _isActive = false;
}

CompetitionType CompetitionManager::CurrentCompetitionType() {
  const Ref<CompetitionManager> manager = Instance();
  return manager && manager->_competition ? manager->_competition->GetCompetitionType()
                                          : CompetitionType::None;
}

float CompetitionManager::GetTimeLeftValueSeconds() const {
  const Ref<Race> race = Race::Instance();
  if (!race) return 0;
  if (race->raceType == RaceType::VantorRuner) return VantorRunerManager::Instance()->GetTimeSeconds();
  // The subtraction is done in double and only the small difference becomes a float, which keeps
  // its precision late in a long session.
  return static_cast<float>((_competition ? _competitionEndTime : _coolDownEndTime) - Time::Now());
}

CompetitionType CompetitionManager::GenerateNextCompetitionType() {
  switch (Race::Instance()->raceType) {
    case RaceType::Main:
      return AtRandom<CompetitionType>(
          {CompetitionType::CollectCoins, CompetitionType::DriveLongestDistance});
    case RaceType::Vantor:
    case RaceType::VantorRuner: return CompetitionType::Vantor;
    case RaceType::LineRace: return CompetitionType::LineRace;
    default: return CompetitionType::None;
  }
}

// A race type without contests starts none.
Routine CompetitionManager::RunCompetitions() {
  constexpr float startDelay = 1;  // seconds
  co_await Seconds(startDelay);
  for (;;) {
    // Finishing is tested before starting, but even a cool-down of 0 seconds lasts until a later
    // frame: its end is the present time, and the test below asks for a later one.
    if (_competition && Time::Now() > _competitionEndTime) FinishCompetition();
    if (!_competition && _nextCompetitionType != CompetitionType::None && Time::Now() > _coolDownEndTime)
      StartCompetition();
    co_await NextFrame();
  }
}

void CompetitionManager::StartCompetition() {
  // The kind was chosen when the cool-down began, so it can be announced before the contest
  // exists.
  _competition.emplace(PlayerContext::Player(), Race::Instance()->Opponents(), _nextCompetitionType);
  // Set before the notification, so that listeners already read the right time left.
  _competitionEndTime = Time::Now() + _competition->DurationSeconds();
  onCompetitionStart.SafetyInvoke();
}

// The order matters to listeners. Results are stored before the first notification, the contest
// outlives it, and the second comes when the contest is gone and the next kind is known. The
// second one also resets the achievement stages.
void CompetitionManager::FinishCompetition() {
  _lastCompetitionResults = _competition->Standings();
  _lastCompetitionPlayerStanding = _competition->PlayerStanding();
  _coolDownEndTime = Time::Now() + _competition->CoolDownSeconds();
  onCompetitionResultsReady.SafetyInvoke();
  ApplyEmotions();
  _competition.reset();
  _nextCompetitionType = GenerateNextCompetitionType();
  onCompetitionFinish.SafetyInvoke();
}

// Only the bots that have beaten every human show how they feel about their place.
void CompetitionManager::ApplyEmotions() const {
  using enum CarEmotions::Situation;
  constexpr std::array byPlace{CompetitionWin,
                               CompetitionFinishOnPodium,
                               CompetitionFinishOnPodium,
                               CompetitionFinishInMiddle,
                               CompetitionFinishInMiddle,
                               CompetitionFinishInMiddle,
                               CompetitionFinishInBottom,
                               CompetitionFinishInBottom};
  // The shorter of the two lists sets the limit. With the order bot, bot, player, bot, the first
  // shows a win, the second a podium, and the loop ends at the player.
  for (size_t place = 0; place < std::min(byPlace.size(), _lastCompetitionResults.size()); ++place) {
    const Ref<Participant> participant = _lastCompetitionResults[place].participant;
    if (!participant) continue;
    if (!participant->isBot) break;
    Upward<CarEmotions>::Get().ActivateEmotion(*participant, byPlace[place]);
  }
}

void CompetitionManager::ChangeScore(Participant& participant, float amount) {
  if (!_competition || !_isActive) return;
  const float score = _competition->AddScore(participant, amount);
  // Comes after the score is added, because stages are measured against the total and not the
  // amount. Listeners below find the standings already sorted.
  if (!participant.isBot) TrackAchievements(score);
  onScoreChange.SafetyInvoke();
}

void CompetitionManager::TrackAchievements(float score) const {
  const Ref<CompetitionAchievements> achievements = CompetitionAchievements::Instance();
  if (!achievements) return;
  const CompetitionType type = _competition->GetCompetitionType();
  // The other kinds of contest have no stages.
  if (type == CompetitionType::CollectCoins)
    achievements->Track(CompetitionAchievements::Type::CoinsCount, score);
  if (type == CompetitionType::DriveLongestDistance)
    achievements->Track(CompetitionAchievements::Type::DistanceTravelled, score);
}

template struct Registered<CompetitionManager>;

}  // namespace zr
