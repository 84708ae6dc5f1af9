#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/challenges/daily_challenge_table.h"
#include "race/upward/modes/daily_challenge_races.h"
#include "schema/enumerations/common.h"
#include "server/upward/daily_challenge_state.h"

namespace zr {

class DailyChallengeRaceNormal;

// The daily challenge: every server day offers one race for each difficulty of one car class, or of all. This keeps the
// server's state of the day, builds the table of races from it, and asks for the next state when the day is over.
// Every state that is asked for makes a new table; a race that is running keeps its old object.
class DailyChallengeManager : public SingletonDontdestroy<DailyChallengeManager>,
                              public DailyChallengeState,
                              public DailyChallengeRaces {
 public:
  using Difficulty = schema::DailyChallengeDifficulty;
  static constexpr schema::CarClass tutorialClass = schema::CarClass::Muscle;
  static constexpr schema::CarBaseId tutorialCar = schema::CarBaseId::Slugward_V02;

  // --- settings ---
  int carLevelToUnlockMode = 4;

  static inline Notification<> onNewDay;           // a new table, or another class of the day
  static inline Notification<> onProgressUpdated;  // a race has changed the state

  // --- the day ---
  void GetStateFromServer() override;
  void UpdateProgress(std::shared_ptr<schema::TDailyChallengeState> state);  // from a reply; the table stays
  schema::CarClass ActiveClass() const { return _progress.ActiveClass(); }
  bool CanSelectClass() const { return ActiveClass() == schema::CarClass::None; }
  bool IsOnOffer(schema::CarClass carClass) const { return CanSelectClass() || ActiveClass() == carClass; }
  int TripleRewardsLeft() const { return _progress.TripleRewardsLeft(); }
  int TripleRewardsMaxCount() const { return _progress.TripleRewardsMaxCount(); }
  int32_t NextDayTimestamp() const { return _endOfDayUnixTimestamp; }  // 0 before the first state
  bool HasNotification() const;
  void ResetNotification() { _notViewed = false; }
  static bool ModeCanBeUnlocked();

  // --- the table; what isn't found is none ---
  const std::vector<DailyClassPtr>& AllClassRaces() const { return _carClasses; }
  // The first when all may be chosen.
  const DailyClassPtr& CurrentClassRaces() const { return _currentClassRaces; }
  Difficulty MaxDifficultyForCurrentClass() const;
  // The hardest that is unlocked, in a class that has some left to unlock.
  DailyRacePtr GetDefaultRace() const;
  DailyRacePtr GetDefaultRace(schema::CarClass carClass) const;
  DailyRacePtr GetRaceById(std::string_view eventId) const;
  DailyRacePtr GetRaceByClassAndDifficulty(schema::CarClass carClass, Difficulty difficulty) const;

  // --- races; nothing happens without one ---
  void StartRace(const DailyRacePtr& race);
  void StartTutorialRace(const DailyRacePtr& race);
  void CompleteAutoRace(const DailyRacePtr& race, std::function<void()> onResult);  // without driving it
  void TryToRestartRace(std::function<void()> onRestart);
  void EndRace(std::function<void()> onResult) override;
  DailyRacePtr CurrentRace() const;  // being played, or played last
  int RestartCost() const;           // in tickets
  bool CanRestart() const;           // what it costs aside
  bool IsAnyGoalReached() const override;
  std::optional<int> RecommendedRank() const override;
  float GoalProgress() const;  // for the HUD
  static void CheatWin();

  // --- the lesson ---
  static bool IsTutorial();
  void SetTutorialClass();
  void ClearTutorialClass();

  DailyChallengeManager();
  ~DailyChallengeManager() override;
  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void OnGetState(std::shared_ptr<schema::TDailyChallengeState> state);
  void SelectCurrentClass();
  void WaitForNewDay(int32_t endOfDay);
  void RetryLater();
  DailyClassPtr FindClass(schema::CarClass carClass) const;
  bool IsAskingServer() const;

  DailyChallengeProgress _progress;
  std::vector<DailyClassPtr> _carClasses;
  DailyClassPtr _currentClassRaces;
  std::unique_ptr<DailyChallengeRaceNormal> _currentRace;
  int32_t _endOfDayUnixTimestamp = 0;
  bool _notViewed = true;  // today's challenge
};

}  // namespace zr
