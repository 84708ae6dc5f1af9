#include "meta/tutorial/tutorial_block_type.h"

namespace zr {

// The values lie too far apart to be found by trying a range, so the members are named.
template <>
const EnumInfo& EnumOf<DynamicTutorialBlockType>() {
  using enum DynamicTutorialBlockType;
// clang-format off
#define MEMBER(name) {#name, static_cast<int32_t>(name)}
  static const EnumInfo info("DynamicTutorialBlockType", {
      MEMBER(CollectionsHomeScreen), MEMBER(CollectionsVehicleTab), MEMBER(CollectionsSkinTab),
      MEMBER(CollectionsUpgradeSetTab), MEMBER(CollectionCoilerAchievementsTab), MEMBER(CollectionExplorerTab),
      MEMBER(CollectionAchievementsTab), MEMBER(CollectionLevelUp), MEMBER(CampaignSimple),
      MEMBER(CampaignRequiredClass), MEMBER(CarUpgrade), MEMBER(Challenges), MEMBER(Leagues),
      MEMBER(CampaignRaceRpmMinigame), MEMBER(DailyTasks), MEMBER(LeaguesBox), MEMBER(LeaguesTrophies),
      MEMBER(SeasonsPass), MEMBER(WeeklyChallenge), MEMBER(WeeklyChallengeAfterRaceInstantRewards),
      MEMBER(WeeklyChallengeAfterRaceWeeklyScore), MEMBER(CarUpgradeOnCampaignRaceInfoPopup),
      MEMBER(CarUpgradeOnCarList), MEMBER(CarUpgradeOnUpgradeScreen), MEMBER(CarUpgradeFingerOnSelectButton),
      MEMBER(WeeklyChallengeBeforeRaceChangeCar), MEMBER(WeeklyChallengeBeforeRaceGoRace), MEMBER(VehicleBox),
      MEMBER(DailyVaziruru), MEMBER(CollectionsUnlock), MEMBER(TestBlock1), MEMBER(TestBlock2), MEMBER(TestBlock3),
      MEMBER(TestBlock4), MEMBER(TestBlock5), MEMBER(None)});
#undef MEMBER
  // clang-format on
  return info;
}

}  // namespace zr
