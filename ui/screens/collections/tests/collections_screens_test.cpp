/*
 * Plays through the collection screens by tapping named controls, then compares view models, label
 * texts and balances with what each step should bring. OpenFromMenu, SelectTab and Claim end by
 * waiting for the main screen, so the next tap meets a screen that takes input; ClaimSecondLevel
 * builds on them and leaves the waiting to its caller. Balances are copied just before the step
 * under test, because rewards are checked as differences. Some tests skip the controls and call
 * the collections or the server directly to reach a state sooner. The last test needs no screen
 * and checks the number helpers alone.
 */
#include "foundation/saves/local_saves.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/collections_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_persistent_state.h"
#include "race/session/participants/player_context.h"
#include "schema/enumerations/events.h"
#include "schema/types/achievements.h"
#include "schema/types/ads.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/calls/car_calls.h"
#include "server/calls/developer_calls.h"
#include "server/calls/shop_calls.h"
#include "server/cars/car_utils.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/achievement_lists/achievements_screens.h"
#include "ui/screens/collections/achievement_lists/collections_screen.h"
#include "ui/screens/collections/examples/example_chains.h"
#include "ui/screens/collections/levels/level_up_ads_screen.h"
#include "ui/screens/collections/levels/level_up_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/collections/synergy/bonus_collections_screen.h"
#include "ui/screens/collections/synergy/synergy_panel.h"
#include "ui/screens/collections/upgrade_sets/collection_bonus_popup.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/profile/token_info_popup.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"
#include "ui/screens/social/friends/friend_list.h"
#include "ui/screens/social/tests/other_player.h"

namespace zr {
namespace {

// Points and Model read the live state on each call, so a comparison of before and after has to
// copy the old value first. Main looks its screen up in the stack, not at the top, which lets a
// test read Model while a popup covers the main screen. Both Main and Model dereference what they
// find, so the screen and its view model must exist by then.
class CollectionScreens : public ResultsTest {
 protected:
  static CollectionsManager& Collections() { return CollectionsManager::Instance(); }
  static int Points() { return Collections().CollectorLevels().CollectorPoints(); }
  static CollectionsMainScreen& Main() { return *Stack().GetScreen<CollectionsMainScreen>(); }
  static const CollectionsMainScreenViewModel& Model() { return *Main().CurrentViewModel(); }

  using ResultsTest::Await;
  // The using declaration above keeps the base's Await overloads visible; this template would
  // otherwise hide them, and the race test awaits its race through one.
  template <class TScreen>
  void Await() {
    // Being on top is not enough: a tap could still be lost while the screen refuses input, and a
    // check could still see old values while a server call is pending. A failed ASSERT leaves only
    // this helper, not the test that called it. The message names the screen that was on top
    // instead.
    ASSERT_TRUE(FramesUntil(
        [] {
          return Stack().IsTop<TScreen>() && Stack().Top()->AcceptInput() &&
                 !NetworkServiceManager::IsAwaitingServer();
        },
        20))
        << Stack().Top()->Name();
    Pass(1);
  }
  // Needs the garage in the stack already. It is repainted first, so that its button reflects what
  // the test has set up.
  void OpenFromMenu() {
    Stack().GetScreen<GarageScreen>()->StartRepaintAsync();
    Await<GarageScreen>();
    Click("CollectionButtonView.button");
    Await<CollectionsMainScreen>();
  }
  void SelectTab(const std::string& tab) {
    // The tab is reached through its notification control: "cars" becomes
    // "CollectionsMainScreenView.carsNotification".
    Click(Format("CollectionsMainScreenView.{0}Notification", tab));
    Await<CollectionsMainScreen>();
  }
  // Taps twice, waits for the effect, and closes the popup that shows the bonus.
  void Claim(const std::string& control) {
    // The point is looked up once, before the first tap, so that the second tap lands on the same
    // place whatever the first one changes there.
    const Vec2 place = NamedControls::TapPoint(control);
    Tap(place);
    Tap(place);
    ASSERT_TRUE(FramesUntil([] { return !Main().IsClaimingReward(); }, 20));
    Pass(2);
    // Goes back only if something covers the main screen. A claim that opens no popup would
    // otherwise leave the collections altogether.
    if (!Stack().IsTop<CollectionsMainScreen>()) ScreenController::BackScreen();
    Await<CollectionsMainScreen>();
  }
  void ClaimFirstCar() {
    SelectTab("cars");
    const auto& cars = Model().zrCollection.cars;
    // The position in the model's list serves as the index of the button, so this relies on the
    // icons standing in the order of the cars.
    Claim(Format("CollectionsZRCarIconView.btn[{0}]",
                 IndexOf(cars, &ZRCollectionTabViewModel::CarIcon::carModel, schema::CarModel::Slugward)));
  }

  // Ends with the offer of a video on the screen.
  void ClaimSecondLevel() {
    OpenFromMenu();
    // The second level has to be earned before it can be claimed, and the 20 points of the first
    // car are enough for it.
    ClaimFirstCar();
    SelectTab("profile");
    Click("CollectionsProfileTabView.levelUpButton");
    Await<CollectionsProfileLevelUpScreen>();
    Click("CollectionsProfileLevelUpView.button");
  }

  // The buttons of the menu beside the other player, in the friends' leaderboard (0) or the world's (1).
  std::vector<Ref<Button>> OpenMenuOfOtherRow(int leaderboard) {
    Press(*Find("CollectionsProfileTabView.leaderboradTabs")->Child(leaderboard).Get<AnchoredRect>());
    Await<CollectionsMainScreen>();
    // Picks a row that is not the selected one: if row 0 is selected, row 1 is clicked, and in any
    // other case row 0. The leaderboard therefore needs at least two rows.
    Click(Format("CollectionsProfileLeaderboardItemView.button[{0}]",
                 Model().profile.selectedLeaderbordItem == 0 ? 1 : 0));
    // Lets the menu appear before its buttons are collected.
    Pass(0.5f);
    return Find("UIContextMenu.content")->GetAllInChildren<Button>();
  }
  void Press(const Component& control) { Tap(control.Get<AnchoredRect>()->ScreenRect().Center()); }
  void Press(const std::string& control) {
    // Unlike a plain Click, this first waits until the control can be tapped, which suits buttons
    // that fade in or belong to a screen still opening. If it never comes, the failure ends only
    // this helper, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop the test as well.
    ASSERT_TRUE(FramesUntil([&] { return std::ranges::count(NamedControls::Tappable(), control) > 0; }, 20))
        << control << " on " << Stack().Top()->Name();
    Click(control);
  }
};

TEST_F(CollectionScreens, AClaimedCarRaisesTheCollectorLevelAndTheBonuses) {
  // With the explanation of the token marked as shown, the offer of a video comes to the top by
  // itself. Without this, Await would meet the explanation, which other tests close with its own
  // button.
  LocalSaves::Saves().isTarnelTokenInfoPopupShown = true;
  OpenFromMenu();
  EXPECT_EQ(Model().profile.selectedLeaderbordItem, 0);
  EXPECT_TRUE(Model().carsNotification);
  ClaimFirstCar();
  EXPECT_EQ(Points(), 20);
  EXPECT_EQ(TextOf("CollectionsZRTabView.vehicleCountLabel"), "Cars 1/20");
  // The 20 points make a level claimable, which the profile tab has to announce.
  EXPECT_TRUE(Model().profileNotification);

  SelectTab("profile");
  // Read before the level is claimed. The video is declined below, so the 500 gears checked later
  // are the reward of the level itself.
  const int gears = Profile::Gears();
  Click("CollectionsProfileTabView.levelUpButton");
  Await<CollectionsProfileLevelUpScreen>();
  Click("CollectionsProfileLevelUpView.button");
  Await<CollectionsProfileLevelUpAdsScreen>();
  Pass(5);  // The way to decline fades in late.
  Click("WatchAdActionButton.cancelButton");
  Await<CollectionsMainScreen>();
  EXPECT_EQ(TextOf("CollectionsProfileTabView.playerLevelLabel"), "2");
  EXPECT_EQ(Profile::Gears(), gears + 500);
  EXPECT_EQ(Model().profile.speedValue, 2);
  EXPECT_EQ(BonusManager::Instance().GetBonus("TopSpeed"), 1);
}

TEST_F(CollectionScreens, ABonusActsInTheNextRaceWhichEarnsAnAchievement) {
  OpenFromMenu();
  ClaimFirstCar();
  ScreenController::BackScreen();
  Await<GarageScreen>();
  const AchievementPtr finishes = Collections().Achievements().GetAchievementById("finishes");
  // Leaves the counter one short of its stage, so that the single race below completes it.
  finishes->SetCount(*finishes->Stage().count - 1);

  // The race is driven with a car of the model that was claimed, since its bonus is what the car's
  // state is checked for.
  Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(schema::CarBaseId::Slugward_V01);
  Await(ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup, Outcome::Win));
  EXPECT_EQ(PlayerContext::Car()->PersistentState().bonuses.topSpeed, 0.5f);
  Click("LeagueSoloBottomView.nextButton");
  Press("LeaguesRewardScreen_V2.btnNext");
  AwaitGarage();
  Pass(3);

  CollectionsMainScreen::OpenAchievementTab("finishes");
  Await<CollectionsMainScreen>();
  Claim("CollectionsAchievementView.button");
  EXPECT_EQ(Collections().Achievements().GetAchievementById("finishes")->ClaimedStageIndex(), 0);
  // 20 points for the car and 5 for the achievement.
  EXPECT_EQ(Points(), 25);
}

TEST_F(CollectionScreens, ABoxAsTheVideosRewardOpensAtOnceAndLeadsBack) {
  // The prefabs are handed out as const, hence the cast. The write changes the settings that the
  // client reads, so it has to come before the level's offer is opened.
  const_cast<schema::TAdsRewardsSettings&>(*RemotePrefabsManager::Prefabs().adsRewardsSettings)
      .levelUpRewardLootboxId = "supply_box";
  server::CheatAdd("supply_box");  // The game server pays what its own configuration says.
  ClaimSecondLevel();
  Await<CollectionsProfileLevelUpAdsScreen>();
  const int gears = Profile::Gears();
  WatchAd("WatchAdActionButton.actionButton");
  ASSERT_NO_FATAL_FAILURE(Press("LootboxOpeningScreen.openBtn"));
  // Opening a box can take several steps, so the button is clicked until it disappears or another
  // screen takes the top. The short pass after each click gives the screen time to move on.
  for (; IsShown("LootboxOpeningScreen.proceedBtn") && ScreensByName::IsTop("LootboxOpeningScreen");
       Pass(0.1f))
    Click("LootboxOpeningScreen.proceedBtn");
  // After the box the offer is on the screen again and has to be left by its own button. Press
  // waits for that button, because it may not be there at once.
  ASSERT_NO_FATAL_FAILURE(Press("WatchAdActionButton.cancelButton"));
  Await<CollectionsMainScreen>();
  // Asks only for more gears than before, not for an exact amount, as the content of the box is
  // not what is tested.
  EXPECT_GT(Profile::Gears(), gears);
}

TEST_F(CollectionScreens, TheTokenOfALevelsVideoIsExplainedOnce) {
  ClaimSecondLevel();
  // The saved flag for the explanation is not set here, so the popup comes first and has to be
  // confirmed before the offer can be reached.
  ASSERT_NO_FATAL_FAILURE(Press("TarnelTokenInfoView.buttonOk"));
  Await<CollectionsProfileLevelUpAdsScreen>();
  // Read after the explanation is closed, so that a token paid for reading it does not count as
  // the reward of the video.
  const int tokens = Profile::GetCashByType(schema::TCashType::TarnelToken);
  WatchAd("WatchAdActionButton.actionButton");
  Await<CollectionsMainScreen>();
  EXPECT_GT(Profile::GetCashByType(schema::TCashType::TarnelToken), tokens);
}

// On another device the explanation comes again, without its reward.
TEST_F(CollectionScreens, AfterARepeatedExplanationTheVideoCanBeDeclined) {
  // Puts the server into the state after an earlier explanation: the one-time reward is taken,
  // while the local flag is still unset. The sync brings this to the client's profile, and the
  // assertion below makes sure of it before any screen opens.
  server::AddOneTimeReward(std::string(TarnelTokenInfoPopup::rewardForToket));
  NetworkServiceManager::Instance()->Sync();
  AwaitServer();
  ASSERT_TRUE(Profile::HasOneTimeReward(TarnelTokenInfoPopup::rewardForToket));
  ClaimSecondLevel();
  ASSERT_NO_FATAL_FAILURE(Press("TarnelTokenInfoView.buttonOk"));
  ASSERT_NO_FATAL_FAILURE(Press("WatchAdActionButton.cancelButton"));
  Await<CollectionsMainScreen>();
}

TEST_F(CollectionScreens, ARowOfTheWorldsLeaderboardLeadsToThatPlayersProfile) {
  // The result is kept in a variable so that it lives until the test ends, even though nothing
  // below uses it.
  const auto other = OtherPlayer::Join();
  OpenFromMenu();
  Press(*OpenMenuOfOtherRow(1).at(0));
  EXPECT_TRUE(FramesUntil([] { return ScreensByName::IsTop("FriendProfilePopup"); }));
}

TEST_F(CollectionScreens, WhoeverIsAcceptedAsAFriendJoinsTheFriendsLeaderboard) {
  const auto other = OtherPlayer::Join();
  // The other player sends the invitation, so this client must have received it before the menu is
  // opened. The second button of the menu then accepts it.
  other->Call<schema::TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([] { return !FriendList::GetInvitesList().empty(); }));
  OpenFromMenu();
  Press(*OpenMenuOfOtherRow(1).at(1));
  // The friends' list counts the player too, so one accepted friend makes two rows.
  EXPECT_TRUE(FramesUntil([] { return Model().profile.friends.size() == 2; }));
  Await<CollectionsMainScreen>();
  EXPECT_EQ(OpenMenuOfOtherRow(0).size(), 1u);  // A friend can't be added again.
}

TEST_F(CollectionScreens, OpenOnAGivenCarSkinOrSet) {
  CollectionsMainScreen::OpenZRTab(schema::CarBaseId::Finsnap_V01);
  Await<CollectionsMainScreen>();
  EXPECT_EQ(Model().zrCollection.selectedCar, schema::CarBaseId::Finsnap_V01);
  CollectionsMainScreen::OpenSkinTab(schema::CarBaseId::Finsnap_V02);
  Await<CollectionsMainScreen>();
  EXPECT_EQ(Model().skins.skinDescription.car, schema::CarBaseId::Finsnap_V02);
  CollectionsMainScreen::OpenUpgradeTab("elite_set", schema::CarModel::Finsnap, true);
  Await<CollectionBonusPopup>();
  // Both numbers count from 0: the third set and the second car in it. They are read from the main
  // screen although the popup lies on top.
  EXPECT_EQ(std::pair(Model().upgrade.selectedSet, Model().upgrade.selectedCar), std::pair(2, 1));
}

// The points add up along the test: 10 for the set, 5 more for the achievement make 15, and 10
// more for the skin make 25. A step that paid twice would break the next total.
TEST_F(CollectionScreens, SetsSkinsAndAchievementsPayOnce) {
  OpenFromMenu();
  SelectTab("upgrades");
  Claim("CollectionsUpgradeBottomView.btnCollect");
  EXPECT_EQ(Points(), 10);
  EXPECT_EQ(TextOf("CollectionsUpgradeTopView.title"), "Set level 2");
  // A copy by value, so that moving it to its last level leaves the set in the collection as it
  // is.
  CarsSet atLastLevel = *Collections().Upgrades().Sets().at(0);
  atLastLevel.claimedLevel = atLastLevel.maxUnlockedLevel = int(atLastLevel.levels.size());
  EXPECT_FLOAT_EQ(CollectionsUpgradeTab::CreateUpgradeSetModel(atLastLevel).progressAtLevel, 9.0f / 15);

  CollectionsMainScreen::OpenAchievementTab("cars");  // while another tab is shown
  Await<CollectionsMainScreen>();
  const int gears = Profile::Gears();
  Claim("CollectionsAchievementView.button");
  EXPECT_EQ(Points(), 15);
  EXPECT_EQ(Profile::Gears(), gears + 200);
  // What can be claimed next moves to the top.
  EXPECT_EQ(TextOf("CollectionsAchievementView.stageLabel[1]"), "Stage 2 of 3");

  SelectTab("skins");
  const auto& skins = Model().skins.skinGroups.at(0).skins;
  Claim(Format(
      "CollectionsSkinsGroupItemView.button[{0}]",
      IndexOf(skins, &SkinsTabViewModel::SkinsGroupSkinDesc::skinId, schema::CarBaseId::Slugward_V01)));
  EXPECT_EQ(Points(), 25);

  Click("CollectionsSkinsTabView.toggleByTier[2]");
  Pass(1.5f);
  // The toggles count from 0, so number 2 stands for Tier3.
  EXPECT_EQ(Model().skins.selectedTier, schema::CarTier::Tier3);
  // Choosing a tier has to scroll its group into view as well, and a large offset shows that the
  // list really moved.
  EXPECT_GT(Find("CollectionsSkinsGroupsView.scroll")->Get<ScrollView>()->content->anchoredPosition.y, 1000);
}

TEST_F(CollectionScreens, ARefusedLevelClosesItsScreenAndGivesTheInputBack) {
  // The client believes that the second level needs no points; the game server knows better.
  CollectorLevelManager::GetCollectorLevelByLevel(2)->points = 0;
  // The collections are set up again so that they take in the changed points. The level-up button
  // can then be used without anything having been claimed.
  Collections().Init();
  CollectionsMainScreen::Open();
  Await<CollectionsMainScreen>();
  Click("CollectionsProfileTabView.levelUpButton");
  Await<CollectionsProfileLevelUpScreen>();
  Click("CollectionsProfileLevelUpView.button");
  // Await also demands that the screen accepts input and that no server call is pending, so it
  // fails if the refusal leaves the input locked.
  Await<CollectionsMainScreen>();
  EXPECT_TRUE(log.Take("not_enough_points"));
  EXPECT_EQ(Collections().CollectorLevels().CollectorLevel(), 1);
  // Being on top proves little for the main screen if the level's screen is still below it, so the
  // stack is asked too.
  EXPECT_FALSE(CollectionsProfileLevelUpScreen::InStack());
}

// A friend's late answer opens the party's page over whatever is there.
TEST_F(CollectionScreens, APartysPageLeavesALevelToClaimAndASetsBonusesToRead) {
  // Puts an unrelated screen on top of whatever is open, without closing it.
  const auto cover = [this] {
    ScreensByName::Push("LeagueScreenV4");
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueScreenV4"); }));
    Pass(1);
  };
  // Opens the announcement of the level but does not claim it, so the level must still be there
  // afterwards.
  const auto announceLevel = [this] {
    Click("CollectionsProfileTabView.levelUpButton");
    Await<CollectionsProfileLevelUpScreen>();
  };
  OpenFromMenu();
  ClaimFirstCar();
  SelectTab("profile");
  announceLevel();
  cover();
  // First way out: everything above the garage goes, and the announcement with it. The level was
  // not claimed, so announceLevel has to work a second time.
  Stack().PopScreenTo<GarageScreen>();
  Await<GarageScreen>();
  CollectionsMainScreen::Open();
  Await<CollectionsMainScreen>();
  announceLevel();
  cover();
  // Second way out: only the covering screen goes. The announcement below is repainted and its
  // button must still claim the level.
  Stack().PopScreen();
  Await<CollectionsProfileLevelUpScreen>();
  Click("CollectionsProfileLevelUpView.button");
  Await<CollectionsProfileLevelUpAdsScreen>();
  EXPECT_EQ(Collections().CollectorLevels().CollectorLevel(), 2);
  CollectionsProfileLevelUpAdsScreen::Close();

  const auto countRows = [] {
    return Stack().Top()->Object().GetAllInChildren<CollectionBonusPopupItemView>().size();
  };
  CollectionsMainScreen::OpenUpgradeTab("elite_set", schema::CarModel::Finsnap, true);
  Await<CollectionBonusPopup>();
  const size_t rows = countRows();
  // With a single row or none, the comparison after the cover would say little.
  ASSERT_GT(rows, 1u);
  cover();
  Stack().PopScreen();
  Await<CollectionBonusPopup>();
  // The popup is repainted when the cover goes, but by then it has let go of its set. The rows
  // must survive that repaint unchanged.
  EXPECT_EQ(countRows(), rows);
}

TEST_F(CollectionScreens, ASetThatIsClaimedWhileTheGameSynchronisesNamesItsNewBonus) {
  // Pays for the six upgrades that follow. They carry the car far enough for the first set to have
  // a second level left after the first is claimed.
  for (const char* item : {"Gear#100000", "MuscleBasic#1000"}) server::CheatAdd(item);
  for (int level = 0; level < 6; level++) server::LevelUpCar({.carId = schema::CarBaseId::Slugward_V01});
  AwaitServer();
  OpenFromMenu();
  SelectTab("upgrades");
  Claim("CollectionsUpgradeBottomView.btnCollect");
  ASSERT_TRUE(Collections().Upgrades().Sets().at(0)->CanBeClaimed());
  NetworkServiceManager::Instance()->Sync();
  // Clicks the button object itself, as the helpers that wait for the server would miss the moment
  // this test is about.
  Find("CollectionsUpgradeBottomView.btnCollect")->Get<Button>()->Click();  // before the answer
  ASSERT_TRUE(FramesUntil([] { return ReceivingRewardsPopup::InStack(); }));
  Pass(0.5f);
  EXPECT_EQ(TextOf("ReceivingRewardsView.value"), "2%");  // that of the second level
}

TEST_F(CollectionScreens, ABonusPromisesTheRankThatItBrings) {
  // The player gets the cars and skins first, so that a bonus has cars whose rank it can raise.
  for (const auto& car : CarUtils::GetAllAvailableDefaultCars()) server::CheatAdd(ToText(car->BaseId()));
  for (const auto& skin : Collections().Skins().Collection()) server::CheatAdd(ToText(skin->carBaseId));
  AwaitServer();
  for (const auto& car : Collections().Cars().Collection()) {
    // Claiming the cars collects the points for the four levels below. Each claim is answered
    // before the next one is sent.
    Collections().Cars().ClaimCar(car->carModel, {});
    AwaitServer();
  }
  const auto rankOfAll = [] {
    return BonusManager::Instance().GetOverallBonusCarRankGain(schema::CarModel::None);
  };
  for (int level = 2; level <= 5; level++) {
    // The promise has to be read before the claim, because it describes the next level; after the
    // claim it would speak of the one after that.
    const int promised = CollectionsProfileLevelUpScreen::GetDescription().rank, before = rankOfAll();
    Collections().CollectorLevels().ClaimNextLevel({});
    AwaitServer();
    EXPECT_EQ(promised, rankOfAll() - before) << "level " << level;
  }
  for (const auto& skin : Collections().Skins().Collection()) {
    const auto rank = [&] { return BonusManager::Instance().GetOverallBonusCarRankGain(skin->carBaseId); };
    const int before = rank();
    Collections().Skins().ClaimCar(skin->carBaseId, {});
    AwaitServer();
    ASSERT_TRUE(skin->isClaimed);
    ReceivingRewardsPopup::Open(*skin, {});
    Await<ReceivingRewardsPopup>();
    const std::string shown = Find("CarCardRankUpView.rankView")->GetInChildren<Label>()->text;
    // The label must end with the gain that was measured: if the rank gain went from 3 to 5, the
    // text has to close with " +2</color>".
    EXPECT_TRUE(shown.ends_with(Format(" +{0}</color>", rank() - before)))
        << ToText(skin->carBaseId) << ": " << shown << ", but " << before << " became " << rank();
    ScreenController::BackScreen();
  }
}

TEST_F(CollectionScreens, TheTicketLimitGrowsWithTheCollectorLevel) {
  // Copied into an int, so that it keeps the old limit while the claims change the profile.
  const int limit = Profile::Server().clientValues->maxTickets;
  for (const auto& car : Collections().Cars().Collection()) {
    Collections().Cars().ClaimCar(car->carModel, {});
    AwaitServer();
  }
  for (int level = 2; level <= 3; level++) {
    Collections().CollectorLevels().ClaimNextLevel({});
    AwaitServer();
  }
  EXPECT_EQ(*Profile::Server().clientValues->maxTickets, limit + 1);
}

TEST_F(CollectionScreens, AChainMovesOnOnlyOnceItIsPaid) {
  StartExampleChains(4);
  CollectionsScreen::Show();
  Await<CollectionsScreen>();
  const int coins = Profile::Coins();
  // The chain's first step is held on to, because the list shows the next step as soon as this one
  // is collected.
  const auto first = AchievementController::Instance()->GetAchievementById("wins_1");
  Find("AchievementListItem.btnCollect")->Get<Button>()->onClick.SafetyInvoke();
  // Checked right after the click, with no frame in between: the step must not count as collected
  // before the server has answered. Await then waits for that answer.
  EXPECT_FALSE(first->IsCollected());
  Await<CollectionsScreen>();
  EXPECT_TRUE(first->IsCollected());
  EXPECT_EQ(Profile::Coins(), coins + 5);
  EXPECT_EQ(TextOf("AchievementListItem.nameLabel"), "Come first in 10 more league or event races");
  EXPECT_FLOAT_EQ(Find("AchievementListItem.progress")->Get<Image>()->fillAmount, 0.3f);
}

TEST_F(CollectionScreens, AnAchievementPaysThePrizeThatItsRowShows) {
  StartExampleChains(1);
  AchievementsScreen::Show();
  Await<AchievementsScreen>();
  const int coins = Profile::Coins();
  const auto first = AchievementController::Instance()->GetAchievementById("wins_1");
  // The row's own text is compared first, so that the 5 coins paid below are the same 5 that were
  // promised.
  EXPECT_EQ(TextOf("AchievementRecord.coinsValue"), "5");
  Click("AchievementRecord.collectPrizes");
  AwaitServer();
  EXPECT_EQ(Profile::Coins(), coins + 5);
  EXPECT_TRUE(first->IsCollected());
}

TEST_F(CollectionScreens, ASynergyStageIsCollectedByATap) {
  BonusCollectionsScreen::Show();
  Await<BonusCollectionsScreen>();
  Click("BonusCollectionsItem.collectBtn");
  Pass(0.5f);
  // Once a stage is collected, the same item goes on to show the next one.
  EXPECT_EQ(TextOf("BonusCollectionsItem.collectionStageLabel"), "Stage 2");

  Click("UISynergyPanel.btn");
  Await<BonusDetailsScreen>();
  EXPECT_EQ(TextOf("UISynergyDetailsItem.currentValue"), "Current value: 2.00 %");
}

TEST(CollectionNumbers, AreRoundedAndScrolledAsShown) {
  // Percentages are cut off, not rounded up, so nothing looks further along than it is. But 29 of
  // 100 has no exact binary form and must still not drop to 28.
  EXPECT_EQ(PercentText(0.379f), "37%");
  EXPECT_EQ(PercentText(ShareOf(29, 100)), "29%");
  // Seven rows fit into view, so 10 collected of 20 leave 3 to scroll past out of 13. With 5
  // collected, all of them fit and the list stays at the top.
  EXPECT_FLOAT_EQ(CollectionBonusPopupView::GetScrollPosition(10, 20), 1 - 3.0f / 13);
  EXPECT_EQ(CollectionBonusPopupView::GetScrollPosition(5, 20), 1);
  // A maximum of 0 means there is nothing to count towards, so only the points are shown.
  EXPECT_EQ(CollectorPointsText("{0}/{1}", 40, 0), "40");
}

}  // namespace
}  // namespace zr
