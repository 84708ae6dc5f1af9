#pragma once

#include <vector>

#include "meta/achievements/achievements_manager.h"
#include "meta/collections/cars_collection.h"
#include "meta/collections/collector_level_manager.h"
#include "meta/collections/hidden_level_calculator.h"
#include "meta/collections/skins_collection.h"
#include "meta/collections/upgrades_collection.h"
#include "server/upward/collection_updates.h"

namespace zr {

// How many things wait to be claimed, for the badges.
struct CollectionsNotificationInfo {
  int cars = 0, skins = 0, upgrades = 0, achievements = 0;
  int collectorLevel = 0;  // 1, however many levels wait

  int NotificationCount() const { return cars + skins + upgrades + achievements + collectorLevel; }
  bool HasNotifications() const { return NotificationCount() > 0; }
};

// The collections reward the player for what the garage holds and for what was achieved: every claim brings collector
// points and a bonus, which BonusManager adds up. The registry of services has all parts rebuilt from the configuration
// and the profile after every login. Who keeps an element over that holds an old object, which no longer changes.
class CollectionsManager : public Living, public CollectionUpdates {
 public:
  static CollectionsManager& Instance();  // empty until the first login
  CollectionsManager();

  // During a race this waits until the race is over, because new achievements would begin in the middle of it.
  void Init();
  void Reset();

  CarsCollection& Cars() { return _carsCollection; }
  SkinsCollection& Skins() { return _skinsCollection; }
  UpgradesCollection& Upgrades() { return _upgradesCollection; }
  AchievementsManager& Achievements() { return _achievementsManager; }
  CollectorLevelManager& CollectorLevels() { return _collectorLevelManager; }
  CollectionsNotificationInfo NotificationInfo() const;

  void OnCarAdded(schema::CarBaseId car);
  void OnCarsAdded(const std::vector<schema::CarBaseId>& cars) override;
  void OnCarLevelUpgrade(schema::CarModel model) { _upgradesCollection.OnCarAddedOrLevelIncreased(model); }

  static bool ModeCanBeUnlocked();  // the campaign race that the configuration names is won

 private:
  void OnRaceLeft();

  CollectorLevelManager _collectorLevelManager;
  AchievementsManager _achievementsManager;
  CarsCollection _carsCollection;
  SkinsCollection _skinsCollection;
  UpgradesCollection _upgradesCollection;
  HiddenCoilerLevelCalculator _hiddenCoilerLevelCalculator;
  bool _isInRace = false;
  bool _isRebuildDue = false;
};

}  // namespace zr
