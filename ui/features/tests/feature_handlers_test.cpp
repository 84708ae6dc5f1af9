/*
 * Starts a game through ScreenTest and checks where feature handlers lead and which race and car
 * the campaign chooses. Handlers are reached by type through FeaturesManager or as its named
 * members, and OpenActual does the work in each case. The start-up helpers stand in
 * ASSERT_NO_FATAL_FAILURE, because a fatal failure inside a helper ends only the helper and the
 * test would go on without a game.
 */
#include "ui/features/feature_handlers.h"

#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "server/cars/car_limitations.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using FeatureHandlers = ScreenTest;

TEST_F(FeatureHandlers, EachLeadsToItsScreenUnlessItIsLocked) {
  using enum FeatureHandlerType;
  const std::pair<FeatureHandlerType, const char*> places[] = {
      {Campaign, "CampaignRaceInfoPopUp"},        {DailyChallenge, "DailyChallengeScreen"},
      {WeeklyChallenge, "WeeklyChallengeScreen"}, {Leagues, "LeagueScreenV4"},
      {Collections, "CollectionsMainScreen"},     {ShopLootbox, "ShopScreenWithTabs"},
      {ShopDailyDeals, "ShopScreenWithTabs"}};
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  for (const auto& [type, screen] : places) {
    FeaturesManager::GetFeatureHandler(type)->OpenActual();
    EXPECT_TRUE(FramesUntil([screen] { return ScreensByName::IsActive(screen); }, 10)) << screen;
    Pass(1);
    // Every handler starts from the garage, so a screen left open by the previous one can't
    // satisfy the next check. Both shop entries expect the same screen and depend on this.
    ScreensByName::PopTo("GarageScreen");
    Pass(1);
  }
  EXPECT_FALSE(FeaturesManager::GetFeatureHandler(Unknown));

  // The mask clears only the bit of the leagues and leaves the other features as they were.
  Profile::Client().featureLocks = *Profile::Client().featureLocks & ~int(Feature::Leagues);
  FeaturesManager::leagues.OpenActual();
  EXPECT_TRUE(log.Take("Can`t open locked League"));
}

TEST_F(FeatureHandlers, TheCampaignGoesOnWithTheNextRaceInACarThatMayDriveItAndKeepsItsPaint) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  const CampaignRacePtr next = CampaignFeatureHandler::GetNextRace();
  ASSERT_TRUE(next && !next->AlreadyWon());
  const InternalCarLimitation& rule = next->Chapter()->CarLimitation();
  Profile& profile = *Profile::Instance();
  Fleet& fleet = profile.Fleets().CurrentFleet();
  // Moves the player into a car that the chapter forbids. It walks over a copy of the list, so
  // that selecting a car can't disturb the loop, and the last forbidden car stays selected.
  const auto takeAnother = [&] {
    for (const Profile::CarPtr& car : std::vector(profile.CarList()))
      if (!IsCarAllowed(rule, *car)) fleet.SelectCurrentCar(car->BaseId());
  };
  takeAnother();
  // The last skin of an allowed model is taken, and the check at the end compares the skin's id,
  // so another paint of the same model would fail.
  const schema::CarBaseId painted = CarInfo::GetBaseIdsByModel(FindAllowedCar(rule)->ModelId()).back();
  profile.AddCar(painted);
  ASSERT_TRUE(fleet.SelectCurrentCar(painted));
  // The painted car has been selected once and is now left again, so the campaign has to find its
  // way back to that very skin.
  takeAnother();
  ASSERT_FALSE(IsCarAllowed(rule, *profile.GetPlayerSelectedCar()));
  FeaturesManager::campaign.OpenActual();
  EXPECT_EQ(profile.GetPlayerSelectedCar()->BaseId(), painted);
}

TEST_F(FeatureHandlers, TheCampaignFindsAResourceInAnyLetterCase) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  EXPECT_EQ(CampaignFeatureHandler::GetFirstNonPlayedRaceForResource("musclebasic")->Id(), "race_1_1");
  EXPECT_FALSE(CampaignFeatureHandler::GetLastWonMainRaceForResource("MuscleBasic"));
  EXPECT_FALSE(CampaignFeatureHandler::GetFirstRaceForResource("ToolCommon"));  // its race is still locked
  const auto [chapter, stars] = CampaignFeatureHandler::GetFirstChapterAndStarsForResource("gear");
  EXPECT_EQ(chapter->Id(), "chapter_1");
  EXPECT_EQ(stars, 6);
}

}  // namespace
}  // namespace zr
