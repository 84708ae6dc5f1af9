#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/claimable.h"
#include "platform/core/notification.h"

namespace zr::schema {
struct CollectorLevel;
}

namespace zr {

// The player's rank in the collections. Every claim brings collector points; the levels that they reach are then claimed
// one at a time, each with bonuses for every car. Level and points are the server's and follow the profile.
class CollectorLevelManager : public Living {
 public:
  struct LevelWithBonus {
    int level = 0;
    std::string bonusId;
  };

  Notification<> onCollectorLevelClaimed;

  void Init();   // enrols the bonuses of the claimed levels
  void Reset();  // and stops following the profile

  // --- the player ---
  int CollectorLevel() const { return _collectorLevel; }  // claimed
  int FutureLevel() const { return _futureLevel; }        // reached
  int CollectorPoints() const { return _collectorPoints; }
  bool HasNextLevel() const { return _collectorLevel < _futureLevel; }
  float ProgressAtCurrentLevel() const { return GetProgressAtLevel(_collectorLevel, _collectorPoints); }
  // As the configuration writes them; empty unless it is reached.
  std::vector<std::string> GetBonusesForNextLevel() const;
  // One of a kind that the player has none of.
  std::optional<LevelWithBonus> TryFindNextLevelWithNewBonus() const;
  void ClaimNextLevel(ClaimCallbacks callbacks);

  // --- the table ---
  int MaxLevel() const { return _maxLevel; }
  static std::shared_ptr<schema::CollectorLevel> GetCollectorLevelByLevel(int level);  // may be none
  static int GetPointsForLevelUp(int level);  // that the next level needs in all; -1 when there is none
  static float GetProgressAtLevel(int level, int points);  // towards the next; above 1 when that is passed
  static std::vector<BonusReward> GetBonusesForLevel(int level);

 private:
  void LoadPointsAndLevel();
  void EnrolClaimedLevels();

  int _collectorLevel = 1, _futureLevel = 1, _maxLevel = 1;
  int _collectorPoints = 0;
  int _enrolledLevel = -1;  // the highest whose bonuses count
};

}  // namespace zr
