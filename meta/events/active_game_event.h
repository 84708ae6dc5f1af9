#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/saves/local_saves.h"
#include "meta/events/game_event_goals.h"
#include "server/rules/car_limitation.h"

namespace zr::schema {
struct TChampionshipEvent;
struct TGameEvent;
struct TWeeklyChallengeDailyProgress;
struct TWeeklyChallengeEndRaceResponse;
}  // namespace zr::schema

namespace zr {

struct WeeklyChallengeInstantReward {
  std::string id;
  int points = 0;  // needed on that day
  std::vector<std::string> rewards;
  bool received = false;
};

// One game event, championship or race of the weekly challenge: the server's schedule and progress joined with the
// event's record and goals. It shows the state in which it was made; the next list from the server has new objects.
class ActiveGameEvent {
 public:
  using EventStates = LocalSavesData::EventState::State;
  struct Points {
    int score = 0, bonusScore = 0;
  };

  explicit ActiveGameEvent(const schema::TGameEvent& event);
  explicit ActiveGameEvent(const schema::TChampionshipEvent& event);  // never endless
  // A weekly race: without schedule, progress or car limitations.
  explicit ActiveGameEvent(std::shared_ptr<schema::TGameEventPrefab> eventPrefab);

  // --- the player's standing in a championship ---
  float score = 0;
  int place = 0;     // percent of the field
  int placeAbs = 0;  // from 1

  // --- kept for the animations of the event list ---
  bool requirePlayNewEventAnim = false, requirePlayFinishedAnim = false;
  std::shared_ptr<ActiveGameEvent> requirePlayChangeAnimationFrom;

  const std::string& Id() const { return _id; }
  const std::shared_ptr<schema::TGameEventPrefab>& EventPrefab() const { return _eventPrefab; }
  bool IsChampionship() const { return _isChampionship; }

  // --- schedule; started and finished as of the moment in which the object was made ---
  int32_t StartsAtSeconds() const { return _startsAtSeconds; }
  int32_t EndsAtSeconds() const { return _endsAtSeconds; }
  bool IsEndless() const { return _endless; }
  bool IsStarted() const { return _isStarted; }
  bool IsFinished() const { return _isFinished; }
  void CheckStartedAndFinished();  // only ever switches them on
  bool IsViewed() const { return _isViewed; }
  void SetViewed() { _isViewed = true; }
  EventStates GetCurrentState() const;

  // --- goals ---
  const ActiveGameEventGoals& Goals() const { return _goals; }
  // Of the record's main type, by rising need.
  const ActiveGameEventGoals& MainGoals() const { return _mainGoals; }
  const GoalProgressList& GoalProgress() const { return _goalProgress; }
  float GoalsProgress() const;  // the share of the goals' rewards that was paid, 0 to 1
  bool HasRewardsLeft() const;
  bool HasCompletedGoals() const;      // a main goal has paid as often as it can
  int GetTasksLeftToComplete() const;  // how often the goals can still pay
  // In the running race.
  bool IsAnyGoalReached() const { return GameEventGoalsHelper::IsAnyGoalReached(_goals); }
  float MainGoalProgress() const;  // for the HUD; the lowest float without main goals

  // --- which cars ---
  const std::vector<InternalCarLimitation>& CarLimitations() const { return _carLimitations; }
  schema::CarClass ClassRecommendation() const;  // of its track
  schema::CarClass ClassLimitation() const;
  std::vector<schema::CarTier> TierLimitation() const;
  std::vector<schema::CarModel> ModelsLimitation() const;

  // --- of a weekly race ---
  void InitWeeklyChallengeInstantRewards(const schema::TWeeklyChallengeDailyProgress* todaysProgress);
  const std::vector<WeeklyChallengeInstantReward>& InstantRewards() const { return _wcInstantRewards; }
  void SetResultResponse(std::shared_ptr<schema::TWeeklyChallengeEndRaceResponse> response);
  const std::shared_ptr<schema::TWeeklyChallengeEndRaceResponse>& ResultResponse() const {
    return _resultResponse;
  }
  bool IsAnyGoalReachedByResultResponse() const;
  Points GetPointsDataOfResultResponse() const;  // of the goals that were reached

 private:
  template <class Scheduled>
  void InitScheduled(const Scheduled& event);
  void PopulateGoalsList();

  std::string _id;
  std::shared_ptr<schema::TGameEventPrefab> _eventPrefab;
  bool _isChampionship = false;
  int32_t _startsAtSeconds = 0, _endsAtSeconds = 0;  // Unix time
  bool _endless = false;
  bool _isStarted = false, _isFinished = false, _isViewed = false;
  std::vector<InternalCarLimitation> _carLimitations;
  GoalProgressList _goalProgress;
  ActiveGameEventGoals _goals, _mainGoals;
  std::vector<WeeklyChallengeInstantReward> _wcInstantRewards;
  std::shared_ptr<schema::TWeeklyChallengeEndRaceResponse> _resultResponse;
};

using GameEventPtr = std::shared_ptr<ActiveGameEvent>;
using GameEventList = std::vector<GameEventPtr>;

}  // namespace zr
