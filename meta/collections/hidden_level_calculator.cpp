/*
 * Ties the hidden level to the profile: Init stores the managers and subscribes, and from then on
 * a profile update invalidates the level until Reset unsubscribes.
 */
#include "meta/collections/hidden_level_calculator.h"

#include "server/profile/profile.h"

namespace zr {

void HiddenCoilerLevelCalculator::Init(CollectorLevelManager& collectorLevelManager, CarsCollection& cars,
                                       UpgradesCollection& upgrades,
                                       AchievementsManager& achievementsManager) {
  // Removes the handler of an earlier Init, so that a second one doesn't subscribe twice.
  Reset();
  _collectorLevelManager = &collectorLevelManager;
  _cars = &cars;
  _upgrades = &upgrades;
  _achievementsManager = &achievementsManager;
  Profile::onProfileUpdate.Add(this, &HiddenCoilerLevelCalculator::InvalidateHiddenCollectorLevel);
}

void HiddenCoilerLevelCalculator::Reset() {
  Profile::onProfileUpdate.Remove(this, &HiddenCoilerLevelCalculator::InvalidateHiddenCollectorLevel);
  InvalidateHiddenCollectorLevel();
}

}  // namespace zr
