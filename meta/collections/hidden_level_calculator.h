#pragma once

#include "platform/core/life.h"

namespace zr {

class AchievementsManager;
class CarsCollection;
class CollectorLevelManager;
class UpgradesCollection;

// Holds the collector level that the points would reach if everything were claimed. No screen shows that level, so it is
// never computed: it only returns to its invalid state with every change of the profile.
class HiddenCoilerLevelCalculator : public Living {
 public:
  struct Level {
    bool isValid = false;
    int points = 0, level = 1;
  };

  // The four belong to the collections manager, as this does.
  void Init(CollectorLevelManager& collectorLevelManager, CarsCollection& cars, UpgradesCollection& upgrades,
            AchievementsManager& achievementsManager);
  void Reset();  // and stops following the profile
  void InvalidateHiddenCollectorLevel() { _hidden = {}; }

 private:
  Level _hidden;
  CollectorLevelManager* _collectorLevelManager = nullptr;
  CarsCollection* _cars = nullptr;
  UpgradesCollection* _upgrades = nullptr;
  AchievementsManager* _achievementsManager = nullptr;
};

}  // namespace zr
