/*
 * Keeps the last weekly challenge state from the server in _state, which the getters read
 * directly. Each accepted state goes through UpdateProgress, whether it was asked for here or came
 * with the result of a race: it replaces the old one, rebuilds today's race if the challenge is
 * active, and sets a timer that asks for the next state. Starting a race wraps today's race in
 * _activeRace, which later states leave alone, so a race begun before a day change can still be
 * reported.
 */
#include "meta/challenges/weekly_challenge_manager.h"

#include "foundation/localization/localization.h"
#include "meta/challenges/challenge_schedule.h"
#include "meta/challenges/weekly_challenge_race.h"
#include "meta/features/features_locker.h"
#include "schema/rows.h"
#include "schema/types/challenges.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

template struct Registered<WeeklyChallengeManager>;

// An empty, inactive state stands in until the first reply, so the getters can dereference _state
// without a check.
WeeklyChallengeManager::WeeklyChallengeManager() : _state(std::make_shared<schema::TWeeklyChallengeState>()) {
  _state->activeCarTier = schema::CarTier::None;
}

WeeklyChallengeManager::~WeeklyChallengeManager() = default;

void WeeklyChallengeManager::Describe(FieldTable& table) {
  table.Field("carLevelToUnlockMode", &WeeklyChallengeManager::carLevelToUnlockMode);
}

void WeeklyChallengeManager::Init() {
  SingletonDontdestroy::Init();
  Upward<WeeklyChallengeState>::Offer(this);
  Upward<WeeklyChallengeRaces>::Offer(this);
}

// --- the state ---

void WeeklyChallengeManager::GetStateFromServer() {
  // A reply leads through UpdateProgress to a new timer, and an error leads to RetryLater, so
  // either way another request follows. Listeners are told last, when the state and today's race
  // are already in place.
  server::GetWeeklyChallengeState()
      .OnResult(this,
                [this](const schema::TGetWeeklyChallengeStateResponse& reply) {
                  UpdateProgress(reply.state);
                  onUpdateState.SafetyInvoke();
                })
      .OnError(this, [this] { RetryLater(); });
}

void WeeklyChallengeManager::UpdateProgress(std::shared_ptr<schema::TWeeklyChallengeState> state) {
  if (!state) return;
  // This has to run before _state is replaced, because it compares the new state with the old one.
  // Only a change from inactive to active raises the mark; a further active state leaves it as it
  // was, so a notification that was reset stays away until the next challenge begins.
  _notViewed |= state->isActive && !IsChallengeActive();
  _state = std::move(state);
  // An inactive state builds no race and leaves _todayRace as it was.
  if (IsChallengeActive()) InitCurrentRace();
  StartWaitForNextStateTimer();
}

void WeeklyChallengeManager::InitCurrentRace() {
  // Both error paths return before _todayRace is assigned, so the race of the previous state
  // remains.
  if (_state->eventId.empty())
    return LogError("[WeeklyChallengeManager] Init: cant init race. eventId is null or empty!");
  auto record = FindRow(RemotePrefabsManager::Prefabs().gameEventPrefabs, &schema::TGameEventPrefab::id,
                        _state->eventId);
  if (!record)
    return LogError(
        "[WeeklyChallengeManager] Init: cant init race. Event with id = {0} NOT found in prefabs!",
        _state->eventId);
  _todayRace = std::make_shared<ActiveGameEvent>(record);
  // dailyProgress is indexed by the state's dayIndex here and by the ISO weekday in
  // BestScoresByDay.
  _todayRace->InitWeeklyChallengeInstantRewards(_state->dailyProgress[*_state->dayIndex].get());
}

void WeeklyChallengeManager::StartWaitForNextStateTimer() {
  LogInfo("[WeeklyChallenges] StartWaitForNextStateTimer");
  // While the challenge runs, the nearer of the two changes counts: with the end at 1000 and the
  // next day at 900 the timer aims at 900, and on the last day the end can come first. Otherwise
  // the next start is awaited.
  const int32_t due = IsChallengeActive() ? std::min(EndOfChallengeTimeStamp(), NextDayTimeStamp())
                                          : StartOfChallengeTimeStamp();
  // A moment that has already passed would make the timer fire at once and ask in a tight loop, so
  // the request is put off by a pause instead.
  if (SecondsUntil(due) <= 0) {
    LogError(
        "[WeeklyChallenge] Something went wrong: current time is ahead end of week timestamp returned by server!");
    return RetryLater();
  }
  // Every state comes through here, also after a race, so the previous wait is stopped first;
  // otherwise several timers would run side by side and each would send its own request.
  StopAllRoutines();
  LogInfo("[WeeklyChallenges] CheckNextStateTimer started. Seconds to next state: {0}", SecondsUntil(due));
  StartRoutine(RequestWhenDue(due, [this] {
    LogInfo("[WeeklyChallenges] CheckNextStateTimer: calling GetStateFromServer");
    GetStateFromServer();
  }));
}

void WeeklyChallengeManager::RetryLater() {
  StopAllRoutines();
  StartRoutine(RequestAfterPause([this] { GetStateFromServer(); }));
}

bool WeeklyChallengeManager::IsChallengeActive() const { return _state->isActive; }
schema::CarTier WeeklyChallengeManager::ActiveTier() const { return _state->activeCarTier; }
int WeeklyChallengeManager::TotalPoints() const { return _state->totalPoints; }
int WeeklyChallengeManager::GetPlayerLeaderboardPosition() const { return _state->leaderBoardPos; }
int WeeklyChallengeManager::GetLeaderboardPlayersCount() const { return _state->leaderBoardSize; }
int32_t WeeklyChallengeManager::StartOfChallengeTimeStamp() const { return _state->startChallengeTimestamp; }
int32_t WeeklyChallengeManager::EndOfChallengeTimeStamp() const { return _state->endChallengeTimestamp; }
int32_t WeeklyChallengeManager::NextDayTimeStamp() const { return _state->nextDayTimestamp; }

std::vector<std::shared_ptr<schema::TWeeklyChallengeBestResult>> WeeklyChallengeManager::BestScoresByDay(
    std::chrono::weekday day) const {
  const auto progress = _state->dailyProgress[int32_t(day.iso_encoding())];  // Monday is 1, Sunday 7
  if (!progress) return {};
  return progress->bestResults;
}

// Static, so it can be asked before the manager exists; the answer is then false.
bool WeeklyChallengeManager::ModeCanBeUnlocked() {
  return _instance && _instance->IsChallengeActive() && HasCarOfLevel(_instance->carLevelToUnlockMode);
}

bool WeeklyChallengeManager::HasNotification() const {
  return FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges) && IsChallengeActive() && _notViewed;
}

WeeklyChallengeHubModel WeeklyChallengeManager::GetWeeklyChallengeHubModel() const {
  return {.nextTimestamp = IsChallengeActive() ? EndOfChallengeTimeStamp() : StartOfChallengeTimeStamp(),
          .isAvailable = IsChallengeActive(),
          .isUnlocked = FeaturesLocker::IsUnlocked(Feature::WeeklyChallenges),
          .allowedTier = ActiveTier(),
          .newChallengeAvaliable = HasNotification()};
}

// --- races ---

GameEventPtr WeeklyChallengeManager::StartedRace() const {
  // Null until a race has been started. The other race getters test _activeRace themselves before
  // they dereference this.
  return _activeRace ? _activeRace->GetActiveRace() : nullptr;
}

std::string WeeklyChallengeManager::StartedRaceName() const {
  return _activeRace ? Localize(StartedRace()->EventPrefab()->nameInGame) : std::string();
}

void WeeklyChallengeManager::StartRace() {
  if (!_todayRace) return LogError("====> Can't start weekly challenge race: there is none today");
  // While a start is still awaited, a second call must not go on: assigning _activeRace would
  // destroy the race whose start is pending.
  if (StartRequest::Current().IsAwaited()) return;
  // Shares today's race object. When a later state puts a new object into _todayRace, this one
  // keeps the old one alive together with its goals and result.
  _activeRace = std::make_unique<WeeklyChallengeRaceNormal>(_todayRace);
  _activeRace->StartRace();
}

void WeeklyChallengeManager::TryToRestartRace(std::function<void()> onRestart) {
  if (_activeRace) _activeRace->Restart(std::move(onRestart));
}

bool WeeklyChallengeManager::CanRestart() const {
  // Compares the started race with the event of the latest state. If race A was started and the
  // state now names race B, A can't be restarted, though it can still be ended.
  return IsChallengeActive() && _activeRace && StartedRace()->Id() == *_state->eventId;
}

void WeeklyChallengeManager::EndRace(std::function<void()> onResult) {
  // Taken before the report, because the reply replaces _state and with it the total. With 120
  // points before and 150 in the reply, BeforeRaceTotalPoints stays 120 and the gain of 30 can be
  // shown.
  _beforeRaceTotalPoints = TotalPoints();
  if (_activeRace) _activeRace->EndRace(std::move(onResult));
}

bool WeeklyChallengeManager::IsRaceActive() const { return _activeRace && _activeRace->IsSelectedRace(); }
// The result response is set when the server has answered EndRace, so a race that is finished but
// not yet answered doesn't count as complete.
bool WeeklyChallengeManager::RaceIsComplete() const { return _activeRace && StartedRace()->ResultResponse(); }
bool WeeklyChallengeManager::IsAnyGoalReached() const {
  return _activeRace && StartedRace()->IsAnyGoalReached();
}

std::optional<int> WeeklyChallengeManager::RecommendedRank() const {
  // Other events run in the same mode, and the race is kept until the next one.
  return IsRaceActive() ? std::optional(*StartedRace()->EventPrefab()->recommendedRank) : std::nullopt;
}

}  // namespace zr
