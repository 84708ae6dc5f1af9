#pragma once

#include <optional>
#include <string>
#include <vector>

#include "meta/seasons/season_progress.h"

namespace zr {

// The levels of the running season's race pass with their rewards, and what the player has claimed of them. Levels
// count from 1. After the configured ones the same extra level repeats for ever.
class SeasonLevels {
 public:
  struct Reward {
    std::string reward;  // the item string
    bool premium = false, collected = false, exclusive = false;
    bool isLocked = false;  // premium, and the player has only the basic pass
  };
  struct Level {
    int level = 0;
    int exp = 0;                  // needed from the level before
    std::vector<Reward> rewards;  // the free ones first
  };

  explicit SeasonLevels(const SeasonProgress& progress) : _progress(progress) {}
  void UpdateLevelsSeason();  // from the configuration and the progress

  const std::vector<Level>& Levels() const { return _seasonLevels; }
  const std::vector<Reward>& PlusLevelRewards() const { return _extraLevel.rewards; }
  std::optional<Level> GetLevel(int number) const;  // null below 1
  std::optional<Level> CurrentLevel() const { return GetLevel(_progress.Level()); }
  std::optional<Level> NextLevel() const { return GetLevel(_progress.Level() + 1); }
  std::optional<Level> NextLevelOrNull(int index) const;  // the configured one after that place in Levels
  int GetExpToNextLevel() const;

  std::vector<Reward> GetRewards(int number) const { return GetLevel(number).value_or(Level()).rewards; }
  std::vector<Reward> GetCurrentRewards() const { return GetRewards(_progress.Level()); }
  std::optional<Reward> GetRewardById(int number, int index) const;
  bool IsRewardClaimed(int number, const std::string& reward) const;  // on either track

  int GetSeasonPassNotificationsCount() const;  // rewards that can be claimed now
  bool HasSeasonPassNotification() const { return GetSeasonPassNotificationsCount() > 0; }

 private:
  const SeasonProgress& _progress;
  std::vector<Level> _seasonLevels;
  Level _extraLevel;
};

}  // namespace zr
