/*
 * Holds the daily challenge: the server's state for the day, a table of races per car class built
 * from it, and the one race being played. GetStateFromServer fills the table through OnGetState,
 * which starts a routine that asks again at the end of the day, so the cycle keeps itself going; a
 * failed request comes back by way of RetryLater. The race calls put a normal, tutorial or
 * automatic race object into _currentRace, and restarting, ending and the questions about the race
 * are passed on to it.
 */
#include "meta/challenges/daily_challenge_manager.h"

#include "foundation/containers/lists.h"
#include "meta/challenges/challenge_schedule.h"
#include "meta/challenges/daily_challenge_race.h"
#include "meta/features/features_locker.h"
#include "race/session/scene/race_trial.h"
#include "schema/types/challenges.h"
#include "schema/types/challenges_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<DailyChallengeManager>;

DailyChallengeManager::DailyChallengeManager() = default;
DailyChallengeManager::~DailyChallengeManager() = default;

void DailyChallengeManager::Describe(FieldTable& table) {
  table.Field("carLevelToUnlockMode", &DailyChallengeManager::carLevelToUnlockMode);
}

void DailyChallengeManager::Init() {
  SingletonDontdestroy::Init();
  Upward<DailyChallengeState>::Offer(this);
  Upward<DailyChallengeRaces>::Offer(this);
}

// --- the day ---

void DailyChallengeManager::GetStateFromServer() {
  server::GetDailyChallengeState()
      .OnResult(this,
                [this](const schema::TGetDailyChallengeStateResponse& reply) { OnGetState(reply.state); })
      .OnError(this, [this] { RetryLater(); });
}

void DailyChallengeManager::OnGetState(std::shared_ptr<schema::TDailyChallengeState> state) {
  _progress.state = state;
  _carClasses.clear();
  for (schema::CarClass carClass : DailyChallengeHelper::carClasses)
    _carClasses.push_back(ActiveDailyChallengeCarClass::Create(carClass, _progress));
  LogInfo("=== InitAllClasses: {0} car classes inited", _carClasses.size());
  // Needs the new table, and must come before onNewDay so that listeners find the new class
  // selected.
  SelectCurrentClass();
  if (state) WaitForNewDay(state->nextDayTimestamp);
  onNewDay.SafetyInvoke();
}

void DailyChallengeManager::SelectCurrentClass() {
  if (!_progress.state)
    return LogError("DailyChallengeManager: Can't set current class races: progress is not initialized!");
  _currentClassRaces = CanSelectClass() ? At(_carClasses, 0) : FindClass(ActiveClass());
}

void DailyChallengeManager::WaitForNewDay(int32_t endOfDay) {
  LogInfo("[DailyChallenges] OnGetState");
  // Stores the new end and compares it with the old: 2000 after 1000 is a new day, 2000 again is
  // not.
  const bool isNewDay = std::exchange(_endOfDayUnixTimestamp, endOfDay) < endOfDay;
  // A repeated answer for the same day leaves the mark as it is.
  _notViewed |= isNewDay;
  // The same day again, already over: a countdown would ask at once and could loop without a
  // pause. A new day that is already over does go on to the countdown, which asks at once; if the
  // answer then repeats, it ends here.
  if (!isNewDay && SecondsUntil(endOfDay) < 1) {
    LogError(
        "[DailyChallenge] Something went wrong: current time is ahead end of day timestamp returned by server!");
    return RetryLater();
  }
  // Keeps a single wait alive; otherwise each answer would leave one more routine sending
  // requests.
  StopAllRoutines();
  LogInfo("[DailyChallenges] CountdownToEndOfDay started. Seconds to next day: {0}", SecondsUntil(endOfDay));
  StartRoutine(RequestWhenDue(endOfDay, [this] {
    LogInfo("[DailyChallenges] CountdownToEndOfDay: calling GetStateFromServer");
    GetStateFromServer();
  }));
}

void DailyChallengeManager::RetryLater() {
  StopAllRoutines();
  StartRoutine(RequestAfterPause([this] { GetStateFromServer(); }));
}

// Refreshes the races in place, unlike OnGetState, which builds new ones, and leaves the countdown
// running.
void DailyChallengeManager::UpdateProgress(std::shared_ptr<schema::TDailyChallengeState> state) {
  _progress.state = std::move(state);
  for (const DailyClassPtr& races : _carClasses) races->UpdateProgress(_progress);
  onProgressUpdated.SafetyInvoke();
}

bool DailyChallengeManager::HasNotification() const {
  return FeaturesLocker::IsUnlocked(Feature::Events) && TripleRewardsLeft() > 0 && _notViewed;
}

bool DailyChallengeManager::ModeCanBeUnlocked() {
  // The call is static and may come before the manager exists, when the mode counts as locked.
  return _instance && HasCarOfLevel(_instance->carLevelToUnlockMode);
}

// --- the table ---

DailyClassPtr DailyChallengeManager::FindClass(schema::CarClass carClass) const {
  auto found = std::ranges::find(_carClasses, carClass, &ActiveDailyChallengeCarClass::Class);
  return found == _carClasses.end() ? nullptr : *found;
}

DailyChallengeManager::Difficulty DailyChallengeManager::MaxDifficultyForCurrentClass() const {
  return _currentClassRaces ? _currentClassRaces->MaxDifficulty() : DailyChallengeHelper::maxDifficulty;
}

DailyRacePtr DailyChallengeManager::GetDefaultRace() const {
  // Also guards the dereference at the end, since max_element of an empty range gives no element.
  if (_carClasses.empty()) return nullptr;
  if (!CanSelectClass() && _currentClassRaces) return _currentClassRaces->GetMaxUnlockedDifficultyRace();
  const Ref<Profile> profile = Profile::Instance();
  const Profile::CarPtr car = profile ? profile->GetPlayerSelectedCar() : nullptr;
  const auto appeal = [&](const DailyClassPtr& races) {
    // Compared from left to right: owning a car of the class outweighs an unlocked difficulty,
    // which outweighs the selected car. So (true, true, false) beats (true, false, true). Among
    // equals the first class in the table wins; without a profile only the unlocked difficulty
    // counts.
    return std::tuple(profile && profile->HasCarClass(races->Class()), races->HaveUnlockedDifficulty(),
                      car && car->data->carClass == races->Class());
  };
  return (*std::ranges::max_element(_carClasses, {}, appeal))->GetMaxUnlockedDifficultyRace();
}

DailyRacePtr DailyChallengeManager::GetDefaultRace(schema::CarClass carClass) const {
  DailyClassPtr races = FindClass(carClass);
  return races ? races->GetMaxUnlockedDifficultyRace() : nullptr;
}

DailyRacePtr DailyChallengeManager::GetRaceById(std::string_view eventId) const {
  for (const DailyClassPtr& races : _carClasses)
    if (DailyRacePtr race = races->GetRaceById(eventId)) return race;
  return nullptr;
}

DailyRacePtr DailyChallengeManager::GetRaceByClassAndDifficulty(schema::CarClass carClass,
                                                                Difficulty difficulty) const {
  DailyClassPtr races = FindClass(carClass);
  return races ? races->GetRaceByDifficulty(difficulty) : nullptr;
}

// --- races ---

// Another race in its place would pay again, and nobody would hear the answer. A trial never gets one.
bool DailyChallengeManager::IsAskingServer() const {
  return !RaceTrial::IsRunning() &&
         (StartRequest::Current().IsAwaited() || (_currentRace && _currentRace->IsAwaitingResult()));
}

void DailyChallengeManager::StartRace(const DailyRacePtr& race) {
  if (!race || IsAskingServer()) return;
  // Replacing the object drops the former race and what it was waiting for, hence the check above.
  _currentRace = std::make_unique<DailyChallengeRaceNormal>(race);
  _currentRace->StartRace();
}

void DailyChallengeManager::StartTutorialRace(const DailyRacePtr& race) {
  if (!race || IsAskingServer()) return;
  _currentRace = std::make_unique<DailyChallengeRaceTutorial>(race);
  _currentRace->StartRace();
}

void DailyChallengeManager::CompleteAutoRace(const DailyRacePtr& race, std::function<void()> onResult) {
  // When turned away, onResult is never called.
  if (!race || IsAskingServer()) return;
  _currentRace = std::make_unique<DailyChallengeRaceAuto>(race);
  // Goes straight to the end, with no StartRace before it.
  _currentRace->EndRace(std::move(onResult));
}

void DailyChallengeManager::TryToRestartRace(std::function<void()> onRestart) {
  if (_currentRace) _currentRace->Restart(std::move(onRestart));
}

void DailyChallengeManager::EndRace(std::function<void()> onResult) {
  if (_currentRace) _currentRace->EndRace(std::move(onResult));
}

DailyRacePtr DailyChallengeManager::CurrentRace() const {
  return _currentRace ? _currentRace->GetActiveRace() : nullptr;
}

int DailyChallengeManager::RestartCost() const { return _currentRace ? _currentRace->CostInTickets() : 0; }

bool DailyChallengeManager::CanRestart() const { return _currentRace && _currentRace->IsOnOffer(); }

bool DailyChallengeManager::IsAnyGoalReached() const {
  return _currentRace && CurrentRace()->IsAnyGoalReached();
}

std::optional<int> DailyChallengeManager::RecommendedRank() const {
  return _currentRace ? std::optional(CurrentRace()->RecommendedRank()) : std::nullopt;
}

float DailyChallengeManager::GoalProgress() const {
  // Either the race or its goal may be lacking; both count as no progress.
  const ActiveGameEventGoal* goal = _currentRace ? CurrentRace()->Goal() : nullptr;
  return goal ? GameEventGoalsHelper::GetMainGoalProgress(goal->raceGoal.type, goal->raceGoal, goal->raceGoal)
              : 0;
}

void DailyChallengeManager::CheatWin() {
  if (_instance && _instance->_currentRace) _instance->_currentRace->CheatWin();
}

// --- the lesson ---

bool DailyChallengeManager::IsTutorial() { return FeaturesLocker::IsNewUnlock(Feature::Events); }

void DailyChallengeManager::SetTutorialClass() {
  if (!IsTutorial()) return;
  // OnGetState and UpdateProgress replace only the state, so the override lasts through new
  // answers until ClearTutorialClass.
  _progress.overrideClass = tutorialClass;
  SelectCurrentClass();
  onNewDay.SafetyInvoke();
}

// Doesn't ask IsTutorial, so the override can still be removed once the feature is no longer new.
void DailyChallengeManager::ClearTutorialClass() {
  _progress.overrideClass.reset();
  SelectCurrentClass();
  onNewDay.SafetyInvoke();
}

}  // namespace zr
