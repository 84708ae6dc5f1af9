#pragma once

#include <memory>
#include <string>

#include "meta/achievements/race_watch.h"
#include "schema/enumerations/achievements.h"

namespace zr::schema {
struct AchievementPrefab;
struct AchievementState;
}  // namespace zr::schema

namespace zr {

// Counts one kind of fact for a platform achievement or a bingo task, straight into its state, which the owner saves.
// The levels of a chain share one running count, and each shows the part above the levels before it. A definition that
// has to be reached in one race keeps the count of the best race.
class AchievementMechanic {
 public:
  AchievementMechanic(std::shared_ptr<schema::AchievementPrefab> data,
                      std::shared_ptr<schema::AchievementState> state);
  AchievementMechanic(const AchievementMechanic&) = delete;

  void Init();           // starts counting, unless the target is reached already
  void FinishConfirm();  // the player takes a bingo task that has succeeded
  void DeInit();         // stops counting, as destroying it does

  const std::string& Id() const;
  schema::AchievementMechanicType MechanicType() const;
  const std::string& Name() const;
  std::string Description() const;  // in the player's language
  const std::string& Icon() const;

  int Count() const;    // the target
  int Current() const;  // 0 up to that
  float Progress() const { return Count() > 0 ? float(Current()) / float(Count()) : 1; }
  bool Success() const { return Progress() >= 1; }
  bool IsFinished() const { return _isFinished; }

 private:
  bool ListenAlways();  // false for a mechanic that counts in races
  void ListenInRace(const Living* listener);
  int CountAtFinish() const;
  void Add(int amount);
  void AddInRace(int amount);

  std::shared_ptr<schema::AchievementPrefab> _data;
  std::shared_ptr<schema::AchievementState> _state;
  int _prevAchievValue = 0;  // the targets of the chain's earlier levels
  bool _isFinished = false;

  int _raceCount = 0;                 // in the running race
  float _uncountedAirSeconds = 0;     // less than one
  std::unique_ptr<Living> _listener;  // or a RaceWatch; none while it doesn't count
};

}  // namespace zr
