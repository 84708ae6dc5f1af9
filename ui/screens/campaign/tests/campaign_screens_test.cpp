/*
 * Plays the campaign through its screens as a player would, with a running game and server, and
 * checks the screen stack, the announced rewards and what was paid or gained. The fixture starts
 * the game and clears the stack. Its helpers press controls by name and let frames and time pass
 * until the server has answered. Helpers that can fail only leave themselves, so tests wrap them
 * in ASSERT_NO_FATAL_FAILURE to stop as well. Tests about rewards first complete a chapter by a
 * cheat, then open it and follow the popups. The last two tests need no game.
 */
#include "foundation/dev/automatic_popups.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "gameserver/config/page_check.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "platform/controls/button.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/cars.h"
#include "schema/types/cheats.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/account_calls.h"
#include "server/calls/developer_calls.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/screens/campaign/chapter/campaign_chapter_race_view.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/campaign/race_info/campaign_race_info_view_model.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/campaign/result/campaign_result_screen_view.h"
#include "ui/screens/campaign/rewards/campaign_reward_popups.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/tests/screen_driver.h"
#include "ui/tests/unboxing.h"

namespace zr {
namespace {

struct CampaignScreens : ScreenTest {
  void SetUp() override {
    ASSERT_NO_FATAL_FAILURE(StartGame());
    server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});
    Settle();
    Stack().PopScreen(Stack().ActiveScreenCount());  // whatever greets a new player
  }

  static CampaignManager& Campaign() { return *CampaignManager::Instance(); }
  static CampaignChapterPtr Chapter() { return Campaign().GetChapterById("chapter_1"); }
  static int Tickets() { return Profile::Instance()->Tickets().Current(); }
  // A control that doesn't exist counts as not shown, so a misspelt name passes an EXPECT_FALSE.
  static bool IsShown(std::string_view control) {
    return Find(control) && Find(control)->IsActiveInHierarchy();
  }

  void Settle() {
    // The frames come first so that a click can send its request. Without them the wait could end
    // before the call has begun.
    Frames(2);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(0.7f);
  }

  // For clicks whose effect is complete once the server has answered. Where a race or another
  // scene has to load, tests use Click and then one of the Await helpers.
  void Use(std::string_view control) {
    Click(control);
    Settle();
  }

  template <class Screen>
  void Await() {
    // Being on top isn't enough, since a screen can be there while its scene still loads. The
    // message names the screen that was found instead.
    ASSERT_TRUE(FramesUntil([] { return Stack().IsTop<Screen>() && !LoadingSceneManager::IsLoading(); }))
        << "on top: " << Stack().Top()->Name();
    Settle();
  }

  void CompleteChapter(const std::string& id = "chapter_1", const std::string& raceLeftOut = "") {
    // The goal of the race left out is taken back in the reply, before the reply is stored, so the
    // campaign sees every race complete but that one.
    server::Campaign_CheatCompleteAllRaces({.chapterId = id}).OnResult([=](const auto& reply) {
      if (const auto* race = reply.campaignProgress->racesProgress->Find(raceLeftOut))
        (*race)->additionalGoalReached = false;
      Campaign().SetProgress(reply.campaignProgress);
      Campaign().UpdateChapterAndRacesProgress(id, reply.campaignProgress);
    });
    Settle();
  }

  void StartFirstRace() {
    CampaignMainScreen::Open();
    Pass(1.5f);
    Use("CampaignChapterView.button");
    Use("CampaignChapterRaceView.button");
    Click("CampaignRaceInfoPopUpView.raceButton");
    // This popup may or may not come between the race info and the race, so its button is pressed
    // only if it is there.
    if (BeforeRacePopup::InStack()) {
      Pass(1);
      Click("BeforeRacePopup.raceBtn");
    }
    AwaitRaceStart();
  }

  void LoseFirstRace() {
    ASSERT_NO_FATAL_FAILURE(StartFirstRace());
    // The opponents end the race before the player, and the result screen then opens on its "fail"
    // tab.
    for (const ParticipantPtr& racer : Race::Instance()->Opponents())
      RaceEndController::Instance()->CarEndRace(*racer, true);
    RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), false);
    Await<CampaignResultScreen>();
  }

  void AwaitRaceStart() {
    // Loading is checked first and the car last, so a test that goes on can use the race, its
    // clock and the player's car at once.
    ASSERT_TRUE(FramesUntil([] {
      return !LoadingSceneManager::IsLoading() && RaceEndController::IsRaceActive() &&
             RaceEndController::IsGameStarted() && PlayerContext::Car();
    }));
  }

  // Valid only while a chapter reward popup is on top, because the tier popup has another model.
  // The reference points into that popup, so a value needed after the claim must be copied.
  static const CampaignChapterRewardViewModel& Announced() {
    return *Stack().Top()->GetViewModel<CampaignChapterRewardViewModel>();
  }
};

TEST_F(CampaignScreens, ANewPlayerWinsARaceSeesItsStarsAndAutoRacesIt) {
  const int tickets = Tickets();
  ASSERT_NO_FATAL_FAILURE(StartFirstRace());
  // The ticket is paid at the start, whatever the result will be.
  EXPECT_EQ(Tickets(), tickets - 1);
  CampaignManager::CheatWin();
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  ASSERT_NO_FATAL_FAILURE(Await<CampaignResultScreen>());

  const auto result = Stack().GetScreen<CampaignResultScreen>();
  EXPECT_TRUE(IsShown("UIThreeStars.stars[2]"));
  // The pages of the two prizes go on by themselves. A tap that comes too late for them must not start a break.
  EXPECT_EQ(result->CurrentTabName(), "extra_goal");
  EXPECT_TRUE(result->EnableCanvas());
  ASSERT_TRUE(FramesUntil([&] { return result->CurrentTabName() == "main_goal"; }));
  // The last page offers nothing to tap at first, so a late tap meant for the prizes can't press
  // anything.
  EXPECT_TRUE(NamedControls::Tappable().empty());
  Pass(4);  // until the way past the ad has faded in
  // Switched on just for the steps where the game may open a popup by itself, and off again before
  // the test presses controls on the map.
  AutomaticPopups::SetOn(true);
  Click("WatchAdActionButton.cancelButton");

  ASSERT_NO_FATAL_FAILURE(Await<CampaignRaceInfoPopUp>());
  // Races count from 0: the first one is won, so the second is offered.
  EXPECT_EQ(CampaignRaceInfoPopUp::SelectedCampaignRace(), Chapter()->Races()[1]);
  Use("CampaignRaceInfoPopUpView.closeButton");
  Pass(2);
  ASSERT_TRUE(Stack().IsTop<CampaignChapterScreen>());  // offered once
  AutomaticPopups::SetOn(false);
  const auto& map = *Stack().Top()->GetViewModel<CampaignChapterScreenViewModel>();
  EXPECT_EQ(map.races[0].starsCount, 3);
  EXPECT_TRUE(map.races[1].newVfx);
  EXPECT_EQ(map.unlockedRacesCount, 2);

  AutomaticPopups::SetOn(true);
  const CampaignRacePtr& race = Campaign().CurrentRace();
  race->resultResponse = std::make_shared<schema::TCampaignRaceResultResponse>();  // as if repeated and lost
  CommonScreensManager::Instance()->GotoGarage("CampaignChapterScreen", race);
  ASSERT_NO_FATAL_FAILURE(Await<CampaignChapterScreen>());
  Pass(2);
  // Unlike the return after the win, this one must offer no race, so the map stays on top.
  ASSERT_TRUE(Stack().IsTop<CampaignChapterScreen>());
  AutomaticPopups::SetOn(false);

  server::CheatAdd("AutoraceTicket#2");
  Settle();
  // Read after the cheat has settled, so the two added tickets are already in it.
  const int autoTickets = Profile::GetCashByType(schema::TCashType::AutoraceTicket);
  Use("CampaignChapterRaceView.button");
  // The point is taken once, so the second tap lands on the same spot even if the first has
  // changed the screen. Both together may cost one ticket.
  const Vec2 autoRace = NamedControls::TapPoint("CampaignRaceInfoPopUpView.autoRaceButton");
  Tap(autoRace);
  Tap(autoRace);
  Settle();
  Pass(4);
  Use("WatchAdActionButton.cancelButton");
  EXPECT_EQ(Profile::GetCashByType(schema::TCashType::AutoraceTicket), autoTickets - 1);

  // The popup is back, over its map.
  EXPECT_TRUE(Stack().IsTop<CampaignRaceInfoPopUp>());
  EXPECT_TRUE(CampaignChapterScreen::IsActive());
  Use("CampaignRaceInfoPopUpView.closeButton");
  EXPECT_TRUE(Stack().IsTop<CampaignChapterScreen>());
}

TEST_F(CampaignScreens, ALostRaceIsRestartedForOneTicket) {
  ASSERT_NO_FATAL_FAILURE(LoseFirstRace());
  EXPECT_EQ(Stack().GetScreen<CampaignResultScreen>()->CurrentTabName(), "fail");
  // A changed copy of the model is painted straight into the view, which shows the finished tricks
  // without a race in which they were done. The hidden object stays undone and checks the opposite
  // case.
  CampaignResultScreenViewModel reached = *Stack().Top()->GetViewModel<CampaignResultScreenViewModel>();
  reached.isTricksCompleted = true;
  Stack().Top()->Object().GetInChildren<CampaignResultScreenFailView>()->Repaint(reached);
  EXPECT_TRUE(IsShown("CampaignResultScreenFailView.tricksDone"));
  EXPECT_FALSE(IsShown("CampaignResultScreenFailView.hiddenObjectDone"));
  FuelPopup::OpenFromResultScreen({}, 1);
  Settle();
  // The first press has to close the fuel popup, and the second must not close the result below
  // it.
  for (int i = 0; i < 2; ++i) {  // the result stays
    PressBackKey();
    EXPECT_TRUE(Stack().IsTop<CampaignResultScreen>());
  }

  const int tickets = Tickets();
  const Ref<Button> restart = Find("CampaignResultScreenFailView.restartBtn")->Get<Button>();
  // The second click comes before any frame has passed, and still only one ticket may be spent.
  restart->Click();
  restart->Click();
  // The Ref tests false once the old result screen is destroyed. Only then is it certain that the
  // race awaited next is the new one.
  ASSERT_TRUE(FramesUntil([&] { return !restart; }));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  EXPECT_EQ(Tickets(), tickets - 1);
}

TEST_F(CampaignScreens, ALostRaceLeadsToTheWorkshopIfTheCarCanBeUpgraded) {
  // Gears and parts together make an upgrade possible, so the upgrade button appears instead of
  // the shop button. The next test leaves them out and gets the shop.
  for (const char* item : {"Gear#5000", "MuscleBasic#100"}) server::CheatAdd(item);
  Settle();
  FeaturesLocker::Unlock(Feature::CarUpgradeScreen);
  ASSERT_NO_FATAL_FAILURE(LoseFirstRace());
  EXPECT_FALSE(IsShown("CampaignResultScreenFailView.shopBtn"));
  Click("CampaignResultScreenFailView.upgradeBtn");
  ASSERT_NO_FATAL_FAILURE(Await<UpgradeScreen>());
  EXPECT_EQ(UpgradeScreen::CurrentCarId(), server::CurrentCarBaseId());
}

TEST_F(CampaignScreens, ALostRaceLeadsToThePartsThatItsCarLacks) {
  FeaturesLocker::Unlock(Feature::CarUpgradeScreen);
  ASSERT_NO_FATAL_FAILURE(LoseFirstRace());
  Click("CampaignResultScreenFailView.shopBtn");
  ASSERT_NO_FATAL_FAILURE(Await<WaysToEarnResourcePopup>());
  EXPECT_EQ(UpgradeScreen::CurrentCarId(), server::CurrentCarBaseId());
}

TEST_F(CampaignScreens, ALostRaceSendsACarAtItsLastLevelForStarsAndAFullyUpgradedOneNowhere) {
  FeaturesLocker::Unlock(Feature::CarUpgradeScreen);
  ASSERT_NO_FATAL_FAILURE(LoseFirstRace());
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(server::CurrentCarBaseId());
  RemotePrefabsManager::Prefabs().campaignRacesPrefab[0]->recommendedRank = 1000;
  // No race is run here. The level and the stars are written into the local profile, and the open
  // result screen is repainted to choose its buttons anew.
  const auto raceWithStars = [&](int stars) {
    Profile::GetPlayerModelUpgradeInfo(model)->level = UpgradeManager::MaxCarLevel();
    Profile::GetPlayerModelUpgradeInfo(model)->stars = stars;
    Stack().GetScreen<CampaignResultScreen>()->StartRepaintAsync();
    Settle();
  };
  // With all stars there is nothing left to improve, so neither button may show. With one star the
  // shop button is back and asks for the car itself, not for a part, which the resource id below
  // confirms.
  raceWithStars(maxStars);
  EXPECT_FALSE(IsShown("CampaignResultScreenFailView.shopBtn"));
  EXPECT_FALSE(IsShown("CampaignResultScreenFailView.upgradeBtn"));
  raceWithStars(1);
  Click("CampaignResultScreenFailView.shopBtn");
  ASSERT_NO_FATAL_FAILURE(Await<WaysToEarnResourcePopup>());
  EXPECT_EQ(WaysToEarnResourcePopup::ResourceId(), ToText(model));
}

TEST_F(CampaignScreens, ARestartThatIsAskedForCannotBeResumedMeanwhile) {
  ASSERT_NO_FATAL_FAILURE(StartFirstRace());
  const int tickets = Tickets();
  const Ref<Race> first = Race::Instance();
  HUDScreen::Pause(true);
  // Gives the pause popup a frame to appear before its button is looked up.
  world.Frame();
  Find("PausePopupBackgroundView.restartBtn")->Get<Button>()->Click();
  // The back key would normally resume the race. After the restart has been asked for, the game
  // must stay paused.
  CommonScreensManager::Instance()->onAndroidBackPressed.SafetyInvoke();
  EXPECT_TRUE(HUDScreen::IsPause());
  // The old race is still active and started, so without this wait AwaitRaceStart would be content
  // with it at once.
  ASSERT_TRUE(FramesUntil([&] { return !first; }));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  EXPECT_EQ(Tickets(), tickets - 1);
}

TEST_F(CampaignScreens, ARestartWithoutTheGameServerIsRefusedAloudAndCanBeAskedForAgain) {
  // Messages to be expected in the log once the server has stopped.
  for (const char* noise : {"failed", "DISCONNECT"}) log.Allow(noise);
  ASSERT_NO_FATAL_FAILURE(StartFirstRace());
  HUDScreen::Pause(true);
  world.Frame();
  StopServer();
  const Ref<Button> restart = Find("PausePopupBackgroundView.restartBtn")->Get<Button>();
  restart->Click();
  // Locked from the click until the refusal, so a second request can't be sent meanwhile. Once the
  // message box is up, the button must work again.
  EXPECT_FALSE(restart->IsInteractable());
  EXPECT_TRUE(FramesUntil([] { return Stack().IsTop<MessageBox>(); }));
  EXPECT_TRUE(restart->IsInteractable());
}

// A race goes on without the connection, so nothing else asks for it.
TEST_F(CampaignScreens, ARestartBringsALostConnectionBack) {
  ASSERT_NO_FATAL_FAILURE(StartFirstRace());
  const NetworkServiceManager& server = *NetworkServiceManager::Instance();
  const Profile& profile = *Profile::Instance();
  HUDScreen::Pause(true);
  // The profile must be saved and no call under way before the connection is cut. Otherwise the
  // ticket count read next could still change.
  ASSERT_TRUE(FramesUntil([&] {
    return profile.Saved() && profile.SavingAllowed() && !NetworkServiceManager::IsAwaitingServer();
  }));
  const int tickets = Tickets();
  const Ref<Race> first = Race::Instance();
  NetworkServiceManager::Instance()->ForceReconnect();  // as after a ping that got no answer
  Pass(1);
  // Makes sure that the connection hasn't come back by itself, so that its return can be put down
  // to the restart.
  ASSERT_FALSE(server.IsClientConnected());

  Click("PausePopupBackgroundView.restartBtn");
  ASSERT_TRUE(FramesUntil([&] { return !first; }));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  EXPECT_EQ(Tickets(), tickets - 1);
}

TEST_F(CampaignScreens, TheNextRewardFollowsWhenThePlayerKeepsTheUniversalParts) {
  CompleteChapter();
  CampaignMainScreen::OpenChapter("chapter_1");
  Settle();
  Use("CampaignChapterRewardView.buttonClaim");
  Settle();
  // The rewards screen may already be gone after the settling, so it is collected only if it is
  // still there.
  if (IsShown("RewardsScreenView.collectBtn")) Use("RewardsScreenView.collectBtn");
  ASSERT_EQ(Announced().reward, "Tier1Parts#15");
  Use("CampaignChapterRewardView.buttonClaim");
  ASSERT_TRUE(ConversionPopup::IsActive()) << "there is only one car to choose";
  // Going back from the choice keeps the parts unclaimed. The sequence notes the refusal and goes
  // on with the third star reward.
  Stack().Top()->HandleBackPressed({});
  Settle();
  EXPECT_EQ(Announced().reward, "Slugward_V01");

  // From now on he is asked only if he picks the chapter, which keeps its badge, or taps the reward.
  Stack().PopScreen(2);
  // The map opens here without the player picking the chapter, so the refusal still holds and the
  // parts are skipped.
  CampaignMainScreen::OpenRace("race_1_1", false);
  Settle();
  EXPECT_EQ(Announced().reward, "Slugward_V01");
  Stack().PopScreenTo<CampaignMainScreen>();
  Settle();
  Use("CampaignChapterView.button");
  EXPECT_EQ(Announced().reward, "Tier1Parts#15");

  // Drops each popup without a claim and repaints the map, which brings up the next one. As a
  // reward is announced at most once in a visit, this comes to an end.
  while (CampaignChapterScreen::IsActiveAndShowingRewardSequence()) {
    Stack().PopScreenTo<CampaignChapterScreen>();
    Stack().Top()->StartRepaintAsync();
    Settle();
  }
  // Index 1 is the second star reward, the parts that were declined above.
  Use("CampaignChapterScreenView.starProgressRewards[1]");
  EXPECT_EQ(Announced().reward, "Tier1Parts#15");
}

TEST_F(CampaignScreens, QuickTapsClaimRewardAfterRewardUpToAChoice) {
  CompleteChapter();
  CampaignMainScreen::OpenChapter("chapter_1");
  Settle();
  const int gears = Profile::Gears();
  const Vec2 claim = NamedControls::TapPoint("CampaignChapterRewardView.buttonClaim");
  // Eight taps, 0.15 seconds apart, all at one spot. They claim the gears, get past the screen
  // that shows them and claim the parts, but must not answer the question that follows. The gears
  // may be added only once, hence exactly 400.
  for (int tap = 0; tap < 8; tap++, Pass(0.15f)) Tap(claim);
  EXPECT_EQ(Profile::Gears(), gears + 400);
  EXPECT_TRUE(ConversionPopup::IsActive());  // whether the universal parts may go to the only car
}

TEST_F(CampaignScreens, UniversalPartsWaitForACarOfTheirTier) {
  // This chapter has universal parts for tier 2, of which a new player has no car. They must be
  // passed over without a popup.
  CompleteChapter("chapter_3");
  CampaignMainScreen::OpenChapter("chapter_3");
  Settle();
  EXPECT_EQ(Announced().reward, "Gear#1200");
  Use("CampaignChapterRewardView.buttonClaim");
  Settle();
  EXPECT_EQ(Announced().reward, "Gillrider_V02");  // not the parts for tier 2
}

TEST_F(CampaignScreens, AFinishedChapterHandsOutItsRewardsInOrderAndUnlocksTheNext) {
  CompleteChapter("chapter_1", "race_1_4_1");
  EXPECT_TRUE(CampaignMainScreen::ChapterHasRewardsForClaim(*Chapter()));
  FeaturesManager::campaign.OpenActual();  // not with the bonus race, which would cover the map
  Settle();

  std::vector<std::string> announced;
  // Six rewards are expected. The limit of ten ends the loop if a popup keeps coming back, and the
  // comparison below then fails with the list.
  while (Stack().IsTop<CampaignChapterRewardPopup>() && announced.size() < 10) {
    EXPECT_TRUE(CampaignChapterScreen::IsActiveAndShowingSequence());
    announced.push_back(Announced().reward);
    // New progress arrives while the popup is open, and the claim that follows must still work and
    // lead on to the right reward.
    Campaign().GetProgressFromServer();  // as after a login
    Settle();
    Use("CampaignChapterRewardView.buttonClaim");
    // The ways to finish a claim differ by reward: universal parts ask for a conversion, cars are
    // unboxed, and the rest is collected. Each round therefore goes through them all.
    if (ConversionPopup::IsActive()) Use("ConversionPopup.btnConvert");
    FinishUnboxing(world);
    Settle();
    if (IsShown("RewardsScreenView.collectBtn")) Use("RewardsScreenView.collectBtn");
  }
  // The three star rewards come first, then the one for hidden objects, the one for tricks and
  // last the one for the completed chapter, as PickChapterReward tries them.
  EXPECT_EQ(announced, (ItemList{"Gear#400", "Tier1Parts#15", "Slugward_V01", "Coin#40", "SteelToken#5",
                                 "Whiskdash_V01"}));
  // This chapter is half of its tier.
  ASSERT_TRUE(Stack().IsTop<CampaignTierRewardPopup>());
  // The chapter's own rewards are all claimed, but the tier reward is still open and keeps the
  // notification. It has to be gone after the claim below.
  EXPECT_TRUE(CampaignMainScreen::ChapterHasNotification(*Chapter()));
  const int gears = Profile::GetCashByType(schema::TCashType::Gear);
  const Vec2 claim = NamedControls::TapPoint("CampaignTierRewardView.buttonClaim");
  Tap(claim);
  Pass(0.3f);
  Tap(claim);  // doesn't open the race that lies behind the button
  Settle();
  // Two taps, one payment: the tier reward is 500 gears.
  EXPECT_EQ(Profile::GetCashByType(schema::TCashType::Gear), gears + 500);
  EXPECT_TRUE(Stack().IsTop<CampaignChapterScreen>());
  EXPECT_FALSE(CampaignMainScreen::ChapterHasNotification(*Chapter()));
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Whiskdash_V01));
  EXPECT_TRUE(Campaign().GetChapterById("chapter_2")->IsUnlocked());
  EXPECT_EQ(CampaignChapterScreenViewModelHelper::CountChapterProgressPercent(*Chapter()), 100);
}

TEST_F(CampaignScreens, AClaimWithoutAnAnswerLeavesTheMapUsable) {
  CompleteChapter();
  CampaignMainScreen::OpenChapter("chapter_1");
  ASSERT_NO_FATAL_FAILURE(Await<CampaignChapterRewardPopup>());
  const auto map = Stack().GetScreen<CampaignChapterScreen>();

  for (const char* noise : {"call failed", "DISCONNECT"}) log.Allow(noise);
  Find("CampaignChapterRewardView.buttonClaim")
      ->Get<Button>()
      ->Click();  // no frame, in which an answer could come
  // The claim blocks the map within the click itself, before any answer.
  EXPECT_FALSE(map->AcceptInput());
  // Cutting the connection turns the open call into an error. This has to give the input back and
  // go on, so the popup awaited next announces the second reward although the first wasn't
  // granted.
  NetworkServiceManager::Instance()->Disconnect(false);
  NetworkServiceManager::Instance()->Connect();
  ASSERT_NO_FATAL_FAILURE(Await<CampaignChapterRewardPopup>());
  EXPECT_EQ(Announced().reward, "Tier1Parts#15");  // the next one

  // The back key claims as well: here it asks whether the parts may go to the only car.
  Stack().Top()->HandleBackPressed({});
  Settle();
  EXPECT_TRUE(ConversionPopup::IsActive());
}

TEST_F(CampaignScreens, LockedTiersAndChaptersOnlySayWhy) {
  CampaignMainScreen::Open();
  Pass(1.5f);
  // The second chapter is locked. The tap leaves the player on the same screen, and the toast
  // names the chapter.
  Use("CampaignChapterView.button[1]");
  EXPECT_TRUE(Stack().IsTop<CampaignMainScreen>());
  EXPECT_NE(Find("ToastNotification.label")->Get<Label>()->text.find("chapter 2"), std::string::npos);

  // The second tier is locked, so the first, with index 0, stays open. A tap on the open tier
  // itself closes it, which gives -1, while the last opened tier is still remembered as 0.
  Use("CampaignBlockView.button[1]");
  EXPECT_EQ(CampaignMainScreen::CurrentTierOpened(), 0);
  Use("CampaignBlockView.button");
  EXPECT_EQ(CampaignMainScreen::CurrentTierOpened(), -1);
  EXPECT_EQ(CampaignMainScreen::LastOpenedCampaignTier(), 0);
}

// The configuration may have as many races in a chapter, and no more.
TEST(CampaignMap, HasThePlacesThatTheConfigurationCountsOn) {
  World world;
  const Ref<SceneObject> map = Resources::LoadTemplate("ui/screens/CampaignMap");
  // Ties the constant to the map template, so a place can't be added or removed in one of them
  // alone.
  EXPECT_EQ(map->GetAllInChildren<CampaignChapterRaceView>(true).size(), placesOnCampaignMap);
}

TEST(CampaignRaceStatus, FollowsStarsAndExtraGoals) {
  using enum CampaignRaceInfoPopUpViewModel::Status;
  // Each row holds the stars, the hidden object, the tricks and the expected status. Full stars or
  // one extra goal alone give Good. Three stars with one extra goal give Great, and so do two
  // stars with both. AllClear needs three stars and both goals.
  const std::tuple<int, bool, bool, CampaignRaceInfoPopUpViewModel::Status> cases[] = {
      {0, false, false, New},  {0, true, false, Good}, {3, false, false, Good},
      {3, false, true, Great}, {2, true, true, Great}, {3, true, true, AllClear}};
  for (const auto& [stars, hidden, tricks, status] : cases)
    EXPECT_EQ(CampaignRaceInfoPopUpViewModelHelper::GetStatus(
                  true, {.hiddenGoalReached = hidden, .tricksGoalReached = tricks, .numStars = stars}),
              status);
}

}  // namespace
}  // namespace zr
