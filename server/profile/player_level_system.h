#pragma once

#include <memory>

#include "platform/core/life.h"
#include "schema/enumerations/common.h"
#include "schema/types/progress.h"

namespace zr {

// The player's level and the way to the next one. The server raises it; here it is read against the configuration's
// table, and the level-up screen opens when the experience is enough.
class PlayerLevelSystem : public Living {
 public:
  struct Level {
    int number = 0, experience = 0;  // needed within the level before to reach this one
  };
  struct LevelInfo {
    Level current, previous, next;  // at the ends of the table its last or first level again
  };

  static PlayerLevelSystem& Instance();

  static int CurrentLevel();  // from 1
  static int CurrentExp();    // within the level
  static LevelInfo GetPlayerLevelInfo();
  static std::shared_ptr<schema::PlayerLevel> GetLevelInfoByLevel(int level);  // held within the table
  static bool IsCanLevelUp();
  // Experience earned since an earlier moment.
  static int GetXpGained(int previousXp, int previousLevel);
  static int GetLevelForUnlock(schema::TUnlockByLevel unlock);

  // Shows what the game server has paid for each level after `earlier`. It raises a level in the middle of an upgrade or an
  // unboxing, so the player is told at once, in passing.
  static void TellOfLevelsSince(int earlier);

  void Init();
  void CheckNewLevel();
  void DoLevelUp() { CheckNewLevel(); }

 private:
  void OnChangedCash(schema::TCashType type);
};

}  // namespace zr
