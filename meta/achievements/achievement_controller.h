#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/achievements/achievement_mechanic.h"

namespace zr {

// One level of a chain of achievements, as the achievements' list shows it.
class Achievement {
 public:
  Achievement(std::shared_ptr<schema::AchievementPrefab> data,
              std::shared_ptr<schema::AchievementState> state);

  int prevValue = 0;  // the count that its row showed last

  const schema::AchievementPrefab& Data() const { return *_data; }
  const std::string& Id() const { return _mechanic.Id(); }
  int Current() const { return _mechanic.Current(); }
  float Progress() const { return _mechanic.Progress(); }
  bool Success() const { return _mechanic.Success(); }
  bool IsCollected() const;
  bool CanBeCollected() const { return !IsCollected() && Success(); }
  std::vector<std::string> GetPrizes() const;  // empty once they are collected

  // A login may replace the profile's records in mid-race. Keeps its own in their place, with the higher count.
  void KeepStateIn(std::vector<std::shared_ptr<schema::AchievementState>>& states) const;
  void SetupCollected();  // after the prizes were paid; makes the controller's list anew
  void DeInit() { _mechanic.DeInit(); }

 private:
  std::shared_ptr<schema::AchievementPrefab> _data;
  std::shared_ptr<schema::AchievementState> _state;
  AchievementMechanic _mechanic;
};

// Counts for the configuration's chains of achievements, and mirrors their progress to the platform's games service.
class AchievementController : public SingletonDontdestroy<AchievementController> {
 public:
  using List = std::vector<std::shared_ptr<Achievement>>;

  List achievementList;  // made anew by every login, during a race at its end
  std::vector<std::shared_ptr<schema::AchievementPrefab>> achievementCollectedList;
  Notification<> onUpdateAchievementList;

  void CheckPlatformAchievements();  // raises the platform's percentages to the profile's

  // Those that are next in their chains and not collected. First marks what the server has paid as collected.
  List GetActivateAchievementList() const;
  std::shared_ptr<Achievement> GetNextLevelAchievement(const Achievement& current) const;  // may be none
  std::shared_ptr<Achievement> GetAchievementById(std::string_view id) const;              // likewise
  void RestartAchievements();
  void ClearAchievements();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnSync();
  void OnRaceLeft();

  bool _isRestartDue = false;
};

}  // namespace zr
