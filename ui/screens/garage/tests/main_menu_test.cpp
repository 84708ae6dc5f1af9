/*
 * Plays through the garage menu with taps, profile edits and a calendar that can be moved, and
 * checks which popup, page, button or label follows. The tests begin with StartInMenu, bring about
 * one situation, and then wait with FramesUntil or Await, since repaints and replies take several
 * frames. Checks that something stays away come after such a wait, because right after the trigger
 * they would pass for nothing. Where popups are switched on, they are switched off again as soon
 * as the expected one is up, so that no other disturbs the steps after it.
 */
#include <algorithm>

#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/features/features_locker.h"
#include "meta/login/daily_reward_service.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/canvas/graphic.h"
#include "schema/types/analytics.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/settings.h"
#include "server/calls/developer_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "services/ads/ad_mediation_sdk.h"
#include "services/ads/ads_manager.h"
#include "testing/event_calendar.h"
#include "testing/sent_events.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/mailing_screen.h"

namespace zr {
namespace {

// Sets up both things the news popup is tested with, an unlocked feature and a session number of
// 5. It edits the profile of the running game, so the tests call it after StartInMenu.
void MakeNewsDue() {
  FeaturesLocker::UnlockNonPersistent(Feature::NewsPopup);
  Profile::Client().analyticsData.Edit().sessionNumber = 5;
}

// Returns a predicate instead of a bool, so that FramesUntil can ask anew while frames go by; for
// a check on the spot, add a second pair of parentheses. It keeps only a view of the name, whose
// characters must outlive it, as those of a literal do.
auto CanTap(std::string_view control) {
  return [=] { return std::ranges::count(NamedControls::Tappable(), control) > 0; };
}

// Two popups are due together, the shop items and the news. The first repaint may open only the
// mailing screen, and the news has to wait for the repaint after that is hidden.
TEST_F(Garage, EachRepaintOpensOneDuePopupAlsoAfterAFailedCall) {
  StartInMenu();
  MakeNewsDue();
  // One id that exists nowhere is paired with one made from a base id of the current car's model.
  // The first must be logged once and must not keep the second from being shown.
  const schema::CarBaseId skin = CarInfo::GetBaseIdsByModel(CurrentCar()->ModelId()).back();
  Profile::Client().playerNotSeeYet.Edit().shopItemsForActivatedPromoCodes.Edit() = {"gone",
                                                                                     ToText(skin) + "_skin"};
  // The game server knows nothing of these sweets, so they bring nothing that could be shown.
  const Living sweets;
  // The amount is written while the scene load clears its static resources, not at this point, so
  // it is in the server profile when the menu comes up again.
  LoadingSceneManager::onClearStaticResources.Add(
      &sweets, [] { Profile::Server().halloweenInfo.Edit().cash.Edit()[{}] = 5; });

  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  ASSERT_TRUE(FramesUntil([] { return MailingScreen::InStack(); }, 20));
  EXPECT_EQ(log.Take("Shop item remote prefab not found for id::gone"), 1);
  EXPECT_EQ(Pick(SentEvents("content_unlock").at(0), {"content_type"}), R"(["android_preregistration"])");
  Await<MailingScreen>();
  EXPECT_FALSE(InboxPopup::InStack());

  // With the season marked as seen, the news is what the next repaint is expected to open.
  SeasonsManager::Instance()->SetSeasonIsSeen();
  AutomaticPopups::SetOn(true);
  MailingScreen::Hide();
  ASSERT_TRUE(FramesUntil([] { return InboxPopup::InStack(); }, 5));
  AutomaticPopups::SetOn(false);
  Await<InboxPopup>();
  EXPECT_EQ(Stack().GetScreen<InboxPopup>()->CurrentTabName(), "news");
  InboxPopup::Hide();
  Await<GarageScreen>();
  Click("VehiclesButtonView.button");
}

// Here no scene is loaded: the popup has to come from going back to the menu. The item is entered
// and popups are switched on only once the car list is open, so nothing can appear before the back
// press.
TEST_F(Garage, TheWayBackToTheMenuOpensOneDuePopup) {
  StartInMenu();
  MakeNewsDue();
  SeasonsManager::Instance()->SetSeasonIsSeen();
  CarListScreen::OpenCommon();
  Await<CarListScreen>();
  const schema::CarBaseId skin = CarInfo::GetBaseIdsByModel(CurrentCar()->ModelId()).back();
  Profile::Client().playerNotSeeYet.Edit().shopItemsForActivatedPromoCodes.Edit() = {ToText(skin) + "_skin"};
  AutomaticPopups::SetOn(true);
  Stack().Top()->HandleBackPressed({});
  ASSERT_TRUE(FramesUntil([] { return MailingScreen::InStack(); }, 5));
  // Leaves a second popup time to show up before its absence is checked.
  Pass(1);
  AutomaticPopups::SetOn(false);
  EXPECT_FALSE(InboxPopup::InStack());
}

TEST_F(Garage, PagesAreFullWhenTheyAppear) {
  StartInMenu();
  // Stops at the first frame in which the screen is on top with its canvas enabled. The checks
  // after it do not wait, so a page that fills itself later fails them.
  const auto appears = [&](const std::string& button, const std::string& screen) {
    Click(button);
    return FramesUntil([&] { return ScreensByName::IsTop(screen) && Stack().Top()->EnableCanvas(); });
  };
  ASSERT_TRUE(appears("VehiclesButtonView.button", "CarListScreen"));
  EXPECT_TRUE(CanTap("CarListCardView.button")());
  Await<CarListScreen>();
  Stack().Top()->HandleBackPressed({});
  Await<GarageScreen>();
  ASSERT_TRUE(appears("LeaguesButtonUnlockedView.button", "LeagueModeScreen"));
  EXPECT_NE(Find("LeagueModeView.imageContainer")->Get<Image>()->sprite,
            Find("LeagueModeView.imageContainer[1]")->Get<Image>()->sprite);  // no longer the template's
  Stack().Top()->HandleBackPressed({});
  Await<GarageScreen>();
  ASSERT_TRUE(appears("UserTasksView.button", "NewUserTasksScreen"));
  EXPECT_TRUE(CanTap("NewUserTasksDayTaskItemView.buttonClaim")());
}

TEST_F(Garage, ANewLevelIsToldAtOnceWithWhatItPays) {
  StartInMenu();
  AutomaticPopups::SetOn(true);
  server::CheatAdd("Exp#10000");
  // The level is read again on each try, because the cheat changes it while frames pass. At level
  // 7, one label would have to begin with "Driver level 7", a line break and "+ ", so the level
  // and its pay stand together.
  ASSERT_TRUE(FramesUntil([&] {
    return std::ranges::any_of(world.FindAll<Label>(), [](const Ref<Label>& label) {
      return label->text.starts_with(Format("Driver level {0}\n+ ", Profile::Server().level));
    });
  }));
  AutomaticPopups::SetOn(false);
}

TEST_F(Garage, TheDailyRewardsPageThatStaysOpenOffersEachNewDay) {
  // Days count from Monday as 0, so the loop below runs over 4, 5, 6 and 7, from Friday to the
  // Monday after.
  constexpr int friday = 4;
  EventCalendar calendar(friday);
  StartInMenu();
  Click("DailyRewardsButtonView.button");
  for (int day = friday; day < friday + 4; day++) {  // at weekends, a second reward follows
    ASSERT_TRUE(FramesUntil(CanTap("DailyRewardScreen.buttonGet"), 10)) << day;
    Click("DailyRewardScreen.buttonGet");
    ASSERT_TRUE(FramesUntil(CanTap("DailyRewardScreen.buttonClose"), 20)) << day;
    // One second past midnight of the next day, while the page is still open. The next round finds
    // the get button only if the page notices the new day by itself.
    calendar.MoveTo(day + 1, std::chrono::seconds(1));
  }
}

TEST_F(Garage, TheSecondRewardOfAWeekendIsAnnouncedInTheMenu) {
  constexpr int saturday = 5;
  EventCalendar calendar(saturday);
  StartInMenu();
  Click("DailyRewardsButtonView.button");
  ASSERT_TRUE(FramesUntil(CanTap("DailyRewardScreen.buttonGet"), 10));
  const auto next = [&] { return Find("DailyRewardScreen.nextRewardLabel")->Get<Label>()->text; };
  // The prefix accepts 00:10 to 00:19, which fits a required playing time of a quarter of an hour.
  EXPECT_TRUE(next().starts_with("Next reward in 00:1")) << next() << " while the first one waits";
  // The game counts a session by a clock that no test moves.
  auto& prefabs = const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs());
  int32_t& secondsToPlay = prefabs.settingsGameplay.Edit().weekendLoginTimeSeconds.Edit();
  // A negative requirement is met at once, so both rewards are due and no countdown is left. The
  // configured value is kept and put back before the first reward is claimed, so that the second
  // has to wait again.
  const int32_t quarterOfAnHour = std::exchange(secondsToPlay, -60);
  EXPECT_TRUE(FramesUntil([&] { return next().empty(); }, 5)) << next() << " when both are due";
  secondsToPlay = quarterOfAnHour;
  Click("DailyRewardScreen.buttonGet");
  ASSERT_TRUE(FramesUntil(CanTap("DailyRewardScreen.buttonClose"), 20));
  // Midnight is now five minutes away and thus nearer than the quarter of an hour, so the
  // countdown drops to 00:04 and some seconds.
  calendar.MoveTo(saturday, std::chrono::hours(23) + std::chrono::minutes(55));
  EXPECT_TRUE(FramesUntil([&] { return next().starts_with("Next reward in 00:04:"); }, 5)) << next();
  Click("DailyRewardScreen.buttonClose");
  Await<GarageScreen>();
  DailyRewardService& service = *ServicesManager::GetDailyRewardService();
  EXPECT_FALSE(service.HasReward());
  calendar.MoveTo(saturday, std::chrono::hours(12) + std::chrono::minutes(16));
  secondsToPlay = -60;
  EXPECT_TRUE(FramesUntil([&] { return service.HasReward(); }, 10));

  // That leaves an interval of two days, whose rewards are out now.
  service.DailyLoginPrefabs()[saturday - 1]->endOfInterval = true;
  service.Init(true);
  Click("DailyRewardsButtonView.button");
  ASSERT_TRUE(FramesUntil(CanTap("DailyRewardScreen.buttonGet"), 10));
  // The calendar was set to Saturday 12:16. From there to Monday 00:00 it is 35 hours and 44
  // minutes, which is 1d 11h; a reward on Sunday would have given less than 12 hours.
  EXPECT_EQ(next(), "Next reward in 1d 11h") << "Sunday brings none";
}

TEST_F(Garage, TheCalendarThatStaysOpenOffersTheNextDay) {
  EventCalendar calendar(0);
  StartInMenu();
  Click("FirstDaysLoginRewardButtonView.button");
  ASSERT_TRUE(FramesUntil(CanTap("FirstDaysLoginRewardsView.btnClaim"), 5));
  Click("FirstDaysLoginRewardsView.btnClaim");
  Pass(1);
  Await<GarageScreen>();  // it closes by itself after a claim
  // Opened again on the same day, the page has only its close button to offer. It then stays open
  // over midnight, and the claim button must come back without another opening.
  Click("FirstDaysLoginRewardButtonView.button");
  ASSERT_TRUE(FramesUntil(CanTap("FirstDaysLoginRewardsView.btnClose"), 5));
  calendar.MoveTo(1, std::chrono::seconds(1));
  EXPECT_TRUE(FramesUntil(CanTap("FirstDaysLoginRewardsView.btnClaim"), 5));
}

// Counts the videos instead of playing them. The test itself fires onReceivedReward and onHidden
// and so decides how each video ends.
struct SkippableVideos : AdMediationSdk::Local {
  void ShowRewardedAd(const std::string&, const std::string&) override { shown++; }
  int shown = 0;
};

TEST_F(Garage, TheVideoButtonGoesOnAfterAVideoWasClosedEarly) {
  SkippableVideos& videos = Outside<AdMediationSdk>::Install<SkippableVideos>();
  StartInMenu();
  Click("GarageAdsView.button");
  ASSERT_TRUE(FramesUntil([&] { return videos.shown == 1; }, 5));
  // Hidden without a reward before it: this is how a video closed early looks to the game.
  videos.onHidden.SafetyInvoke();
  Await<GarageScreen>();

  // A reward that the button has no part in reaches it only through its updates.
  AdsManager::PlayAdAndClaimRewards(
      schema::AdsType::Garage, [](const AdVideoResult&) {}, [](auto&, auto&, auto done) { done(nullptr); });
  ASSERT_TRUE(FramesUntil([&] { return videos.shown == 2; }, 5));
  videos.onReceivedReward.SafetyInvoke();
  videos.onHidden.SafetyInvoke();
  EXPECT_TRUE(
      FramesUntil([] { return Find("GarageAdsView.progressBarCounter")->Get<Image>()->fillAmount > 0; }, 10));
}

TEST_F(Garage, TheVideoButtonStaysAwayFromTheMenuUntilThereAreVideosAgain) {
  StartInMenu();
  const Ref<SceneObject> button = Find("GarageAdsView.button");
  ASSERT_TRUE(button->IsActiveInHierarchy());
  // Points into the settings the game is using, so a new count takes effect without a reload.
  schema::TAdsSettings& videos = *AdsManager::GetAdsSettings(schema::AdsType::Garage);
  videos.count = 0;
  Pass(4);
  EXPECT_FALSE(button->IsActiveInHierarchy());
  // An explicit repaint must not bring the button back while the count is 0.
  Stack().GetScreen<GarageScreen>()->StartRepaintAsync();
  Frames(2);
  EXPECT_FALSE(button->IsActiveInHierarchy());
  videos.count = 1;
  // No repaint is asked for this time, so the button has to return through its own updates.
  Pass(11);
  EXPECT_TRUE(button->IsActiveInHierarchy());
}

}  // namespace
}  // namespace zr
