/*
 * These tests make one piece of content new by editing the client's profile, tutorial progress or
 * local saves, then check which announcement opens and what stays locked. Most go through
 * UnlockContentManager: the baseline is taken with ResetUnlockObservers, and a server call makes
 * the manager look again. Three ask a single observer directly, so that list order and turns play
 * no part, and the last opens UnlockScreen itself. Where a baseline matters, the edits and the
 * reset must keep their order, or the change is taken for something old.
 */
#include "foundation/dev/automatic_popups.h"
#include "foundation/saves/local_saves.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/content/storage.h"
#include "schema/types/cars.h"
#include "server/calls/developer_calls.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/unlock/content_observers.h"
#include "ui/screens/unlock/features_observer.h"
#include "ui/screens/unlock/unlock_content_manager.h"
#include "ui/screens/unlock/unlock_screen.h"

namespace zr {
namespace {

// Away from the main menu, where offers and news would open too.
struct Unlocks : Garage {
  // Announcements need automatic popups: with them off, UnlockScreen::Open runs its callback at
  // once and shows nothing. They are turned on last, so that none opens on the way to the league
  // screen.
  void StartAwayFromMenu() {
    StartInMenu();
    LeagueModeScreen::Open();
    Await<LeagueModeScreen>();
    SeasonsManager::Instance()->SetSeasonIsSeen();  // or its popup may come in between
    AutomaticPopups::SetOn(true);
  }
};

TEST_F(Unlocks, AFeatureIsAnnouncedOnceAndUnlockedWhenThePlayerLeaves) {
  StartAwayFromMenu();
  // The locks are cleared before the reset, because an UnlockObserver whose baseline found its
  // feature unlocked stays silent until the next Init.
  Profile::Client().featureLocks.Edit() &= ~(int32_t(Feature::Events) | int32_t(Feature::InboxButton));
  UnlockContentManager::Instance()->ResetUnlockObservers();
  server::CheatAdd("Gear#1");
  Await<UnlockScreen>();
  EXPECT_TRUE(Find("UnlockScreenView.unlockChallengeModeView")->IsActive());
  EXPECT_FALSE(FeaturesLocker::IsUnlocked(Feature::Events));
  // The manager acts on the first observer with news, and the one for challenges stands before the
  // one for the inbox button. Events itself stays locked too, since its unlocking hangs on the
  // closing callback.
  EXPECT_FALSE(FeaturesLocker::IsUnlocked(Feature::InboxButton)) << "one thing at a time";

  // A synchronisation resets the observers while the announcement is open. It must neither close
  // the screen nor make the feature count as unlocked already.
  NetworkServiceManager::Instance()->Sync();
  Await<UnlockScreen>();
  Click("UnlockScreenView.goNowButton");
  Await<EventHUBScreen>();
  EXPECT_TRUE(FeaturesLocker::IsUnlockedPersistent(Feature::Events));
  // Closing the announcement changes the screen stack, so the manager looks again. An observer
  // without an announcement unlocks its feature right in ShowNotification.
  EXPECT_TRUE(FeaturesLocker::IsUnlockedPersistent(Feature::InboxButton)) << "it needs no screen";

  // Another reset must not bring the announcement back, now that the feature is unlocked for good.
  NetworkServiceManager::Instance()->Sync();
  Await<EventHUBScreen>();
  EXPECT_FALSE(UnlockScreen::InStack());
}

// A friend's answer covers it with their party's page, from which the player goes into a race.
TEST_F(Unlocks, AnAnnouncementThatARaceTakesAwayComesAgain) {
  StartAwayFromMenu();
  UnlockContentManager& manager = *UnlockContentManager::Instance();
  // Starts and ends on the league screen, so that the calls can follow one another. The content
  // must already be new when it is called.
  const auto expectItTwice = [&](const char* content) {
    SCOPED_TRACE(content);
    AutomaticPopups::SetOn(true);
    server::CheatAdd("Gear#1");
    Await<UnlockScreen>();
    ScreensByName::Push("LeagueScreenV4");
    // This makes the manager look while the announcement lies covered. It is still in the stack,
    // so no second one may open above the league screen.
    server::CheatAdd("Gear#1");
    Pass(3);
    EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
    // The closing callback has not run yet, so the content still counts as new although it has
    // been shown.
    EXPECT_TRUE(manager.IsAnyUnlockAvailable());

    // With popups off, the next ShowNotification gets its callback run at once, which is what ends
    // the wait below.
    AutomaticPopups::SetOn(false);  // then the second time needs no tap
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    EXPECT_TRUE(FramesUntil([&] { return !manager.IsAnyUnlockAvailable(); }));
    Await<GarageScreen>();
    LeagueModeScreen::Open();
    Await<LeagueModeScreen>();
  };
  Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::Events);
  manager.ResetUnlockObservers();
  expectItTwice("challenges");

  // The race pass is new only while its lesson is incomplete, so the lesson is reset before the
  // feature's bit is set.
  TutorialManager::Instance()->SaveService().Complete(DynamicTutorialBlockType::SeasonsPass, false);
  Profile::Client().newFeatureUnlocks.Edit() |= int32_t(Feature::Seasons);
  expectItTwice("race pass");

  Profile::Client().stats.Edit().leagueCupsCountRecord = 0;
  // The reset belongs between the two edits: the baseline is taken at a record of 0, and the rise
  // to 200 is the news. After the second edit it would take 200 as the baseline, and nothing would
  // be announced.
  manager.ResetUnlockObservers();
  Profile::Client().stats.Edit().leagueCupsCountRecord = 200;
  expectItTwice("league slot");
}

TEST_F(Unlocks, WhatThePlayerHasEarnedOpensByATapAndIsNotAnnouncedAfterwards) {
  const struct {
    Feature feature;
    const char *button, *screen;
  } cases[] = {{Feature::Leagues, "LeaguesButtonLockedView.button", "LeagueModeScreen"},
               {Feature::WeeklyChallenges, "EventHUBView.weeklyChalenge", "EventHUBScreen"},
               {Feature::Events, "ChallengesButtonView.lockedButton", "EventHUBScreen"}};
  StartInMenu();
  for (const auto& [feature, button, screen] : cases) {
    AutomaticPopups::SetOn(true);
    // Another name holds the turn, so that no announcement gets in before the tap.
    AutomaticPopups::TakeTurn("Offer");
    Profile::Client().featureLocks.Edit() &= ~int32_t(feature);
    UnlockContentManager::Instance()->ResetUnlockObservers();
    // The profile was edited directly, so the garage is repainted before its locked buttons are
    // tapped.
    Stack().GetScreen<GarageScreen>()->StartRepaintAsync();
    Await<GarageScreen>();
    // The weekly challenges are entered from inside the hub, which has to be opened first.
    if (feature == Feature::WeeklyChallenges) {
      Click("ChallengesButtonView.button");
      Await<EventHUBScreen>();
    }
    Click(button);
    ASSERT_TRUE(FramesUntil([&] { return ScreensByName::IsTop(screen); })) << screen;
    EXPECT_TRUE(FeaturesLocker::IsUnlockedPersistent(feature));

    // Starting a race ends the turn taken above. Otherwise the missing announcement could be due
    // to that turn and would prove nothing about the feature.
    AutomaticPopups::OnRaceStarted();
    server::CheatAdd("Gear#1");
    // The manager waits at least a frame before it shows anything, so a check made right away
    // would pass in any case.
    Pass(3);
    EXPECT_FALSE(UnlockScreen::InStack()) << screen;
    AutomaticPopups::SetOn(false);
    Stack().PopScreenTo<GarageScreen>();
    Await<GarageScreen>();
  }
}

// The device remembers the day on which the daily rewards open, also when the account that had earned them is gone.
TEST_F(Unlocks, TheDailyRewardsWaitForThisAccountsLesson) {
  StartMidGame();
  const auto completeLesson = [](bool isComplete) {
    TutorialManager::Instance()->SaveService().Complete(DynamicTutorialBlockType::CampaignSimple, isComplete);
  };
  Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::DailyRewards);
  // The value is compared with Unix seconds below, so 1 stands for a moment long past: going by
  // the device alone, the rewards would be due.
  Preferences::Set("DailyRewards", 1);
  completeLesson(false);
  FeaturesObserver::UnlockDailyRewards observer;
  EXPECT_FALSE(observer.IsNewContentUnlocked());
  completeLesson(true);
  // The finished lesson does not open the rewards at once. By now the stored time has moved from 1
  // to a moment still ahead.
  EXPECT_FALSE(observer.IsNewContentUnlocked());
  EXPECT_GT(Preferences::GetInteger("DailyRewards"), UnbiasedTime::ToUnixSeconds()) << "they open tomorrow";
}

// Whoever closed the game before the announcement can find the pass, and its lesson, by himself.
TEST_F(Unlocks, TheRacePassIsNotAnnouncedAfterItsLesson) {
  StartMidGame();
  const auto completeLesson = [](bool isComplete) {
    TutorialManager::Instance()->SaveService().Complete(DynamicTutorialBlockType::SeasonsPass, isComplete);
  };
  completeLesson(false);
  Profile::Client().newFeatureUnlocks.Edit() |= int32_t(Feature::Seasons);
  UnlockSeasonPassPopupObserver observer;
  EXPECT_TRUE(observer.IsNewContentUnlocked());
  // The same observer has just said yes and must take that back without a new Init.
  completeLesson(true);
  EXPECT_FALSE(observer.IsNewContentUnlocked());
}

TEST_F(Unlocks, ANewLeagueSlotIsAnnouncedAndACallerAlwaysHearsBack) {
  StartAwayFromMenu();
  Profile::Client().stats.Edit().leagueCupsCountRecord = 0;
  UnlockContentManager::Instance()->ResetUnlockObservers();
  Profile::Client().stats.Edit().leagueCupsCountRecord = 200;
  server::CheatAdd("Gear#1");
  Await<UnlockScreen>();
  EXPECT_TRUE(Find("UnlockScreenView.unlockLeagueSlotView")->IsActive());

  int calls = 0;
  // The open announcement blocks another, so the callback runs inside this call and the count is 1
  // before the next line.
  UnlockContentManager::Instance()->TryUnlockContent([&] { calls++; });
  EXPECT_EQ(calls, 1) << "a popup is on top";
  Click("UnlockScreenView.laterButton");
  Await<LeagueModeScreen>();
  // Nothing blocks this time, so a routine starts and the callback waits with it. When no observer
  // has news, the closing CheckContentUnlock runs it, and the count goes from 1 to 2.
  UnlockContentManager::Instance()->TryUnlockContent([&] { calls++; });
  Await<LeagueModeScreen>();
  EXPECT_EQ(calls, 2) << "nothing is new";
  EXPECT_FALSE(UnlockScreen::InStack());
}

TEST_F(Unlocks, ATierIsNewOnceItCanBePlayedAndTheMapOpensAtTheNextRace) {
  StartInMenu();
  const auto& tiers = CampaignManager::Instance()->Tiers();
  // The test needs a last tier that cannot be played yet; without one the checks below would mean
  // nothing.
  ASSERT_FALSE(tiers.back()->Chapters().front()->IsUnlocked());
  auto& marks = LocalSaves::Saves().unlockedCampaignTiers;
  marks.clear();
  UnlockCampaignBlockObserver observer;
  EXPECT_FALSE(observer.IsNewContentUnlocked());
  // A mark alone is not enough: the last tier is marked but locked, so it is not new. The first
  // tier, marked further down, can be played and is.
  marks = {tiers.back()->Id()};
  EXPECT_FALSE(observer.IsNewContentUnlocked());
  // The last tier is remembered as the one opened last, yet the map must open at the tier that
  // holds the next race.
  CampaignMainScreen::SetLastOpenedCampaignTier(int(tiers.size()) - 1);
  CampaignMainScreen::Open();
  Await<CampaignMainScreen>();
  const auto next = CampaignFeatureHandler::GetNextRace();
  EXPECT_TRUE(
      tiers.at(size_t(CampaignMainScreen::CurrentTierOpened()))->GetChapterById(next->Chapter()->Id()));
  EXPECT_EQ(marks.size(), 1u) << "its turn comes later";
  marks = {tiers.front()->Id()};
  EXPECT_TRUE(observer.IsNewContentUnlocked());
}

TEST_F(Unlocks, EachAnnouncementLeadsToItsContent) {
  using enum UnlockScreen::Mode;
  StartInMenu();
  const ActiveCampaignTier& tier = *CampaignManager::Instance()->Tiers().at(1);
  const struct {
    UnlockScreen::Mode mode;
    std::string param, screen;
  } cases[] = {{CampaignBlock, tier.Id(), "CampaignMainScreen"},
               {CampaignChapter, tier.Chapters().front()->Id(), "CampaignChapterScreen"},
               {LeagueSlot, "", "LeagueModeScreen"},
               {LeagueMode, "", "LeagueModeScreen"},
               {RacePass, "", "SeasonsScreen"}};
  for (const auto& c : cases) {
    int closings = 0;
    SeasonsManager::Instance()->SetSeasonIsSeen();  // or its popup may come in between
    // Open looks at this switch during the call, so popups are on just for that moment. Afterwards
    // nothing else can open by itself and take the taps.
    AutomaticPopups::SetOn(true);
    UnlockScreen::Open(c.mode, c.param, [&] { closings++; });
    AutomaticPopups::SetOn(false);
    Await<UnlockScreen>();
    if (c.mode == CampaignBlock) {
      EXPECT_TRUE(Find("CampaignBlockView.sectionIcon")->IsActive());
    }
    Click("UnlockScreenView.goNowButton");
    // The race pass is reached by a deep link, so its screen in the stack is not enough: the
    // loading must be over too.
    ASSERT_TRUE(FramesUntil([&] {
      return ScreensByName::InStack(c.screen) && !DeepLinkManager::IsLoading();
    })) << c.screen;
    Pass(2);
    // A second run of the callback would show here as 2, a lost one as 0.
    EXPECT_EQ(closings, 1);
    EXPECT_FALSE(UnlockScreen::InStack());
  }
}

}  // namespace
}  // namespace zr
