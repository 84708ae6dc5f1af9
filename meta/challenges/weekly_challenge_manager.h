#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/events/active_game_event.h"
#include "race/upward/modes/weekly_challenge_races.h"
#include "server/upward/weekly_challenge_state.h"

namespace zr::schema {
struct TWeeklyChallengeBestResult;
struct TWeeklyChallengeState;
}  // namespace zr::schema

namespace zr {

class WeeklyChallengeRaceNormal;

struct WeeklyChallengeHubModel {
  int32_t nextTimestamp = 0;  // of its end while it runs, else of its start
  bool isAvailable = false, isUnlocked = false;
  schema::CarTier allowedTier = schema::CarTier::None;
  bool newChallengeAvaliable = false;
};

// The weekly challenge: each of its days offers one race for the cars of one tier. The race's goals give points, which
// earn instant rewards during the day and a place on the week's leader board. This keeps the server's state, builds the
// day's race from it, and asks again when the day or the week is over. See also weekly_challenge_screen_model.h.
class WeeklyChallengeManager : public SingletonDontdestroy<WeeklyChallengeManager>,
                               public WeeklyChallengeState,
                               public WeeklyChallengeRaces {
 public:
  // --- settings ---
  int carLevelToUnlockMode = 8;

  bool raceStartedFromWeeklyChallengeScreen = false;  // set by that screen; the result then leads back to it

  static inline Notification<> onUpdateState;  // a state that was asked for has come; not after a race

  // --- the state; inactive and all 0 before the first ---
  void GetStateFromServer() override;
  void UpdateProgress(std::shared_ptr<schema::TWeeklyChallengeState> state);  // none is ignored
  bool IsChallengeActive() const;
  schema::CarTier ActiveTier() const;
  int TotalPoints() const;
  int BeforeRaceTotalPoints() const { return _beforeRaceTotalPoints; }  // when the last race was reported
  int GetPlayerLeaderboardPosition() const;                             // from 1; 0 without a place
  int GetLeaderboardPlayersCount() const;
  int32_t StartOfChallengeTimeStamp() const;  // of the next one
  int32_t EndOfChallengeTimeStamp() const;
  int32_t NextDayTimeStamp() const;
  std::vector<std::shared_ptr<schema::TWeeklyChallengeBestResult>> BestScoresByDay(
      std::chrono::weekday day) const;

  static bool ModeCanBeUnlocked();
  bool HasNotification() const;
  void ResetNotification() { _notViewed = false; }
  WeeklyChallengeHubModel GetWeeklyChallengeHubModel() const;

  // --- races. Every state makes today's race anew; the started one stays and gets the result. ---
  const GameEventPtr& TodayRace() const { return _todayRace; }  // none before the challenge was active
  GameEventPtr StartedRace() const;                             // being played, or played last
  std::string StartedRaceName() const;
  void StartRace();
  void TryToRestartRace(std::function<void()> onRestart);
  bool CanRestart() const;  // what it costs aside: not once another race's day has begun
  void EndRace(std::function<void()> onResult) override;
  bool IsRaceActive() const override;  // until another race is launched
  bool RaceIsComplete() const;
  bool IsAnyGoalReached() const override;
  std::optional<int> RecommendedRank() const override;
  float MainGoalProgress() const { return _activeRace ? StartedRace()->MainGoalProgress() : 0; }
  bool StartedRaceHasCompletedGoals() const { return _activeRace && StartedRace()->HasCompletedGoals(); }
  int GetActiveRaceTasksLeftToComplete() const {
    return _activeRace ? StartedRace()->GetTasksLeftToComplete() : 0;
  }

  WeeklyChallengeManager();
  ~WeeklyChallengeManager() override;
  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void InitCurrentRace();
  void StartWaitForNextStateTimer();
  void RetryLater();

  std::shared_ptr<schema::TWeeklyChallengeState> _state;  // never none
  GameEventPtr _todayRace;
  std::unique_ptr<WeeklyChallengeRaceNormal> _activeRace;
  int _beforeRaceTotalPoints = 0;
  bool _notViewed = true;  // since the challenge became active
};

}  // namespace zr
