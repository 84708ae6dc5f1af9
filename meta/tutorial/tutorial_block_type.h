#pragma once

#include "platform/core/enumeration.h"

namespace zr {

// The lessons of the block tutorial. Profiles, the configuration and unlock conditions name them by their names.
// clang-format off
enum class DynamicTutorialBlockType {
  None = -1,
  CollectionsHomeScreen, CollectionsVehicleTab, CollectionsSkinTab, CollectionsUpgradeSetTab,
  CollectionCoilerAchievementsTab, CollectionExplorerTab, CollectionAchievementsTab, CollectionLevelUp,
  CampaignSimple, CampaignRequiredClass, CarUpgrade, Challenges, Leagues, CampaignRaceRpmMinigame, DailyTasks,
  LeaguesBox, LeaguesTrophies, SeasonsPass, WeeklyChallenge, WeeklyChallengeAfterRaceInstantRewards,
  WeeklyChallengeAfterRaceWeeklyScore, CarUpgradeOnCampaignRaceInfoPopup, CarUpgradeOnCarList,
  CarUpgradeOnUpgradeScreen, CarUpgradeFingerOnSelectButton, WeeklyChallengeBeforeRaceChangeCar,
  WeeklyChallengeBeforeRaceGoRace,
  VehicleBox = 40, DailyVaziruru,
  CollectionsUnlock = 100,
  TestBlock1 = 1000, TestBlock2 = 2000, TestBlock3 = 3000, TestBlock4 = 4000, TestBlock5 = 5000,
};
// clang-format on

template <>
const EnumInfo& EnumOf<DynamicTutorialBlockType>();

}  // namespace zr
