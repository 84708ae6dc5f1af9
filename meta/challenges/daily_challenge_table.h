#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "meta/events/game_event_goals.h"
#include "schema/enumerations/challenges.h"
#include "server/rules/car_limitation.h"

namespace zr::schema {
struct TDailyChallengeAutoraceResponse;
struct TDailyChallengeEndRaceResponse;
struct TDailyChallengeState;
}  // namespace zr::schema

// The daily challenge's table of races: one for each car class and difficulty.
namespace zr {

struct DailyChallengeHelper {
  using Difficulty = schema::DailyChallengeDifficulty;

  static constexpr std::array difficulties{Difficulty::Rookie, Difficulty::Racer,   Difficulty::SemiPro,
                                           Difficulty::Pro,    Difficulty::Veteran, Difficulty::Master,
                                           Difficulty::Coiler};
  static constexpr Difficulty defaultDifficulty = difficulties.front(), maxDifficulty = difficulties.back();
  static constexpr std::array carClasses{schema::CarClass::Racing, schema::CarClass::Truck,
                                         schema::CarClass::Sport, schema::CarClass::Muscle,
                                         schema::CarClass::Experimental};

  static int GetDifficultyOrder(Difficulty difficulty);  // from 0; -1 for None
  // Its first, from 0 for Monday; -1 without one.
  static int GetDayOfTheWeekForClass(schema::CarClass carClass);
};

// The server's state of the day, and the class that the lesson puts in the place of the day's.
struct DailyChallengeProgress {
  std::shared_ptr<schema::TDailyChallengeState> state;  // none until the first answer
  std::optional<schema::CarClass> overrideClass;

  schema::CarClass ActiveClass() const;  // None: the player may choose
  int TripleRewardsLeft() const;
  int TripleRewardsMaxCount() const;
  schema::DailyChallengeDifficulty GetMaxUnlockedDifficultyForClass(schema::CarClass carClass) const;
  schema::DailyChallengeDifficulty GetMaxEnabledAutoRaceDifficultyForClass(schema::CarClass carClass) const;
};

class ActiveDailyChallengeCarClass;

struct ActiveDailyChallengeRace {
  std::string id;  // of its game event
  std::shared_ptr<schema::TGameEventPrefab> gameEventPrefab;
  std::weak_ptr<ActiveDailyChallengeCarClass> classRaces;  // gone once the table was rebuilt
  schema::DailyChallengeDifficulty difficulty = schema::DailyChallengeDifficulty::None;
  InternalCarLimitation carLimitation;
  ActiveGameEventGoals goals;  // at most one
  // The server's last answers, for the result screens.
  std::shared_ptr<schema::TDailyChallengeEndRaceResponse> resultResponse;
  std::shared_ptr<schema::TDailyChallengeAutoraceResponse> autoResultResponse;

  schema::CarClass Class() const { return carLimitation.allowedCarClass; }
  int RecommendedRank() const { return carLimitation.allowedCarRank; }
  const ActiveGameEventGoal* Goal() const { return goals.empty() ? nullptr : &goals.front(); }
  // In the running race.
  bool IsAnyGoalReached() const { return GameEventGoalsHelper::IsAnyGoalReached(goals); }
  bool IsAnyResultResponseGoalReached() const;
};
using DailyRacePtr = std::shared_ptr<ActiveDailyChallengeRace>;

// The races of one class, by rising difficulty. Those that the configuration lacks are logged and left out.
class ActiveDailyChallengeCarClass {
 public:
  using Difficulty = schema::DailyChallengeDifficulty;

  static std::shared_ptr<ActiveDailyChallengeCarClass> Create(schema::CarClass carClass,
                                                              const DailyChallengeProgress& progress);
  void UpdateProgress(const DailyChallengeProgress& progress);

  schema::CarClass Class() const { return _carClass; }
  Difficulty MaxDifficulty() const { return _maxDifficulty; }  // that is unlocked
  // That can be had without driving.
  Difficulty MaxAutoRaceDifficulty() const { return _maxAutoRaceDifficulty; }
  bool HaveUnlockedDifficulty() const { return _maxDifficulty != DailyChallengeHelper::maxDifficulty; }

  // Those that aren't found are none.
  const std::vector<DailyRacePtr>& Races() const { return _races; }
  DailyRacePtr GetRaceByDifficulty(Difficulty difficulty) const;
  DailyRacePtr GetMaxUnlockedDifficultyRace() const { return GetRaceByDifficulty(_maxDifficulty); }
  DailyRacePtr GetRaceById(std::string_view eventId) const;

 private:
  schema::CarClass _carClass = schema::CarClass::None;
  Difficulty _maxDifficulty = Difficulty::None, _maxAutoRaceDifficulty = Difficulty::None;
  std::vector<DailyRacePtr> _races;
};
using DailyClassPtr = std::shared_ptr<ActiveDailyChallengeCarClass>;

}  // namespace zr
