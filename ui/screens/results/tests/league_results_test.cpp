/*
 * Plays solo and team league races to the end and follows the player from the standings through
 * the reward to the garage or the next race. Many tests note cups, gears or boxes beforehand and
 * compare them with the numbers on the screen and in the profile afterwards, which shows both
 * missing and double payments. After a change on the server they wait for its answer before they
 * read a balance. The party tests add a second player, whose calls change the state of the shared
 * group while the first one looks at his reward. The score format at the end is checked without a
 * race.
 */
#include <algorithm>

#include "foundation/scenes/race_role.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/mail/inbox_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/types/ads.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "services/ads/ads_manager.h"
#include "sound/tests/sound_fixture.h"
#include "testing/team_points.h"
#include "ui/screens/league_results/reward/league_reward_bars.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/league_results/standings/league_result_views.h"
#include "ui/screens/league_results/standings/result_car_render.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"

namespace zr {

namespace {

using schema::TRpcMethod;

struct LeagueResults : ResultsTest {
  static constexpr auto solo = schema::TRaceGoalType::RaceCup, teams = schema::TRaceGoalType::RaceCup_MP;

  // The solo and the team result have bottom views of their own, so the caller names the one whose
  // button is tapped. The two seconds let the reward come to rest before a test reads numbers from
  // it.
  void ToReward(const std::string& bottomView) {
    Click(bottomView + ".nextButton");
    AwaitScreen("LeaguesRewardScreen_V2");
    Pass(2);
  }

  // std::stoi accepts a leading sign, so "+12" gives 12 and "-8" gives -8, and callers can tell a
  // win from a loss. A label that doesn't start with a number makes it throw.
  static int ShownTrophyChange() { return std::stoi(TextOf("LeaguesRewardScreenV2Header.trophiesLabel")); }
};

TEST_F(LeagueResults, ASoloWinShowsLateFinishersAndPaysWhatItShows) {
  // Noted before the race, as the checks at the end want exactly one payment on top of them.
  const int cups = LeagueManager::Cups(), boxes = LootboxStatus::GetFilledSlotsCount();
  Await(ExampleRaces::RaceLeague(solo, Outcome::Win));
  EXPECT_TRUE(IsShown("LeagueSoloTopView.winTitle"));
  EXPECT_EQ(TextOf("LeagueResultWinnerView.nameText"), PlayerContext::Player().name);
  EXPECT_TRUE(Find("LeagueResultWinnerView.carImage")->Get<Image>()->sprite);
  EXPECT_TRUE(IsShown("LeagueSoloBottomView.waitingPanel"));
  EXPECT_FALSE(IsShown("LeagueResultOneView.playerContent[4]"));

  // Brings home at once the cars still on the track, so that the waiting panel can go. Whoever has
  // finished is skipped, or he would finish twice.
  for (const ParticipantPtr& racer : Race::Instance()->Opponents())
    if (!racer->isRaceEnded && !racer->isNotPlayable) RaceEndController::Instance()->CarEndRace(*racer, true);
  EXPECT_TRUE(FramesUntil([] { return !IsShown("LeagueSoloBottomView.waitingPanel"); }, 10));
  EXPECT_TRUE(IsShown("LeagueResultOneView.playerContent[4]"));
  for (int line = 0; line < 5; ++line)  // below the podium's three places
    EXPECT_EQ(TextOf(Format("LeagueResultOneView.placeText[{0}]", line)), std::to_string(line + 4));

  ToReward("LeagueSoloBottomView");
  // The cars rendered for the standings must not live on behind the reward.
  EXPECT_FALSE(CarRenderLeagueTeamResult::Instance());
  const int change = ShownTrophyChange();
  EXPECT_GT(change, 0);
  // The road shows the total after the race: 100 cups and a change of +20 give "120".
  EXPECT_EQ(TextOf("LeagueRewardTrophyRoad.trophyRoadCupsLabel"), std::to_string(cups + change));
  EXPECT_TRUE(IsShown("LeaguesRewardScreen_V2.lootboxIcon"));
  ClickTo("LeaguesRewardScreen_V2.btnInfo", "LootboxInfoPopup");
  ClickTo("LootboxInfoPopupView.infoBtn", "DropRateScreen");
  ClickTo("DropRateScreenView.close[1]", "LootboxInfoPopup");
  Click("LootboxInfoPopupView.closBtns[1]");
  AwaitScreen("LeaguesRewardScreen_V2");
  Click("LeaguesRewardScreen_V2.btnNext");
  AwaitGarage();
  EXPECT_EQ(LeagueManager::Cups(), cups + change);
  EXPECT_EQ(LootboxStatus::GetFilledSlotsCount(), boxes + 1);
}

TEST_F(LeagueResults, TheFinishIsToldUntilTheResultIsThere) {
  // Started and not awaited, so that the test can look at the screen while the race is still
  // running.
  const Routine race = CoroutineStarter::StartCoroutine(ExampleRaces::RaceLeague(solo, Outcome::Win));
  const auto isTold = [] { return IsShown("HUDRaceEnd.titleLabels[0]"); };
  // The title has to be seen first; the wait for its end would otherwise be over at once.
  ASSERT_TRUE(FramesUntil(isTold, 120));
  EXPECT_TRUE(FramesUntil([&] { return !isTold(); }, 30));
  // No frame passes in between, so the result must already be there when the title goes.
  EXPECT_TRUE(IsShown("LeagueSoloBottomView.nextButton"));
}

TEST_F(LeagueResults, TheTuneComesWithTheResultAndOnce) {
  const Routine race = CoroutineStarter::StartCoroutine(ExampleRaces::RaceLeague(teams, Outcome::Win));
  ASSERT_TRUE(FramesUntil([] { return Heard("game_win").has_value(); }, 120));
  EXPECT_TRUE(IsShown("LeagueTeamBottomView.nextButton"));
  ToReward("LeagueTeamBottomView");
  // The tune must still sound on the reward, and once. A count of 2 would mean that the second
  // screen started it again, 0 that the change of screens cut it off.
  EXPECT_EQ(std::ranges::count(AudioEngine::AllSounding(), "game_win", &AudioEngine::Sounding::name), 1);
}

TEST_F(LeagueResults, NobodyIsAwaitedOnceTheRaceServerIsGone) {
  Await(ExampleRaces::RaceLeague(solo, Outcome::Win));
  EXPECT_TRUE(IsShown("LeagueSoloBottomView.waitingPanel"));
  EXPECT_TRUE(IsShown("LeagueResultOneView.loadingIndicator"));
  // The race counts as a client's for one frame, then the role is taken back and the stop event
  // fired, as when the connection to the race server ends.
  RaceRole::Current().isClient = true;
  Frames(1);
  RaceRole::Current().isClient = false;
  UNetwork::onStopClient.SafetyInvoke();
  Pass(1);
  EXPECT_FALSE(IsShown("LeagueSoloBottomView.waitingPanel"));
  EXPECT_FALSE(IsShown("LeagueResultOneView.loadingIndicator"));

  // Nor does anybody get a place for the line that his car crosses here.
  const Participant& last = *Race::Instance()->Opponents().back();
  RaceEndController::Instance()->FinishCollider()->FinishForCar(*last.currentCarController);
  EXPECT_EQ(last.positionOnFinish, 0);
}

TEST_F(LeagueResults, AnOpenTeamResultNamesThoseWhoStillRace) {
  // A named local, as it has to last until the end of the test and not just for this statement.
  const EvenTeamPoints points;
  // The race is started step by step, so that the test decides who finishes when: first the
  // player, then the last of his rivals.
  ExampleRaces::SelectLeagueRace(teams);
  LeagueScreenV4::GoToMatch(false);
  ASSERT_TRUE(FramesUntil([] { return Race::IsOn() && RaceEndController::IsGameStarted(); }, 60));
  RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  ASSERT_TRUE(FramesUntil([] { return IsShown("BgScreen.awaitedPlayers"); }, 30));
  Frames(2);
  // Reads the label anew at each call, so the same check serves before and after a rival finishes.
  const auto names = [](const Participant& rival) {
    return TextOf("BgScreen.awaitedPlayers").find(rival.name) != std::string::npos;
  };
  // A copy, so that front and back stay the same two racers whatever the race does with its own
  // list.
  const std::vector<ParticipantPtr> rivals = Race::Instance()->Opponents();
  EXPECT_TRUE(names(*rivals.back()));
  RaceEndController::Instance()->CarEndRace(*rivals.back(), true);
  Frames(2);
  EXPECT_FALSE(names(*rivals.back()));
  // The other rival is still out and must still be named; a label that was simply emptied would
  // pass the check before.
  EXPECT_TRUE(names(*rivals.front()));
}

TEST_F(LeagueResults, ATeamsLostTrophiesAreBoughtBackBeforeTheNextRace) {
  const int cups = LeagueManager::Cups();
  Await(ExampleRaces::RaceLeague(teams, Outcome::Loss));
  EXPECT_TRUE(IsShown("LeagueTeamTopView.defeatTitle"));
  EXPECT_TRUE(TextOf("LeagueTeamTopView.blueTeamScore").starts_with("Team -"));
  ToReward("LeagueTeamBottomView");
  EXPECT_LT(ShownTrophyChange(), 0);
  // The loss is already booked when the reward opens. Buying the trophies back therefore has to
  // add them again, not just cancel something pending.
  EXPECT_EQ(LeagueManager::Cups(), cups + ShownTrophyChange());

  const int gears = Profile::Gears();
  Click("LeagueRewardScreenBottom.btnAdd");
  AwaitScreen("SaveTrophiesScreen");
  const Vec2 restore = NamedControls::TapPoint("SaveTrophiesScreen.btnRestore");
  // The number is what follows the first space, and std::stoi skips that space: "X 50" gives 50. A
  // label without a space makes substr throw.
  const int price = std::stoi(
      TextOf("SaveTrophiesScreen.priceLabel").substr(TextOf("SaveTrophiesScreen.priceLabel").find(' ')));
  // A double tap, which may be charged only once: with 500 gears and a price of 100, 400 must be
  // left.
  Tap(restore), Tap(restore);
  AwaitScreen("LeaguesRewardScreen_V2");
  AwaitServer();
  EXPECT_EQ(ShownTrophyChange(), 0);
  EXPECT_EQ(LeagueManager::Cups(), cups);
  EXPECT_EQ(Profile::Gears(), gears - price);

  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
  EXPECT_TRUE(IsShown("LeagueTeamTopView.winTitle"));  // certain, though two racers are still on the track
  EXPECT_EQ(TextOf("LeagueResultTeammateView.bestPlaceText"), "7th at best");
  ToReward("LeagueTeamBottomView");
  EXPECT_GT(ShownTrophyChange(), 0);
  // The count from the start of the test still serves as the base, because the loss in between was
  // made good in full.
  EXPECT_EQ(LeagueManager::Cups(), cups + ShownTrophyChange());
}

// Adds a friend with a connection of his own, who acts through server calls alone. A test begins
// with WinTogether, which leaves the player on the reward with the party still together.
struct LeaguePartyResults : LeagueResults {
  using State = FriendGroup::ReadyState;

  // The friend's party wins a race, and the player looks at his reward.
  void WinTogether() {
    mate = OtherPlayer::Join();
    // The order follows what each step needs: the request before its answer, the friendship before
    // the party, and the group before the invitation to it.
    mate->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
    FriendList::AnswerInvite(mate->id, true);
    AwaitServer();
    mate->Call<TRpcMethod::group_create>(
        {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
    mate->Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
    AwaitScreen("LeagueGroupInvitePopup");
    ClickTo("LeagueGroupInvitePopup.yesBtn", "LeagueScreenV4");
    Await(ExampleRaces::RaceLeague(teams, Outcome::Win));
    ToReward("LeagueTeamBottomView");
  }
  // Reports the friend's state as his own game would. The player hears of it only later, so tests
  // wait for the effect with FramesUntil.
  void MateIs(State state) {
    mate->Call<schema::TRpcMethod::group_set_ready>({.gameServerVersion = "1.240", .state = state});
  }
  static bool MayRaceAgain() {
    return Find("LeaguesRewardScreen_V2.btnPlayAgain")->Get<Button>()->IsInteractable();
  }

  // Null until WinTogether has run, so MateIs may be called only after it.
  std::unique_ptr<OtherPlayer> mate;
};

TEST_F(LeaguePartyResults, WhoseFriendHasLeftThePartyIsToldAndRacesAgainAlone) {
  WinTogether();
  EXPECT_EQ(TextOf("ResultScreenFriendReadyCard.readyLabel"), "In the garage");  // not gone
  MateIs(State::result_screen);
  ASSERT_TRUE(FramesUntil(MayRaceAgain));
  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  ASSERT_TRUE(FramesUntil([] { return !MayRaceAgain(); }));  // it waits for the friend

  // The button was locked for the sake of the friend, so his leaving has to free it again.
  mate->Call<schema::TRpcMethod::group_remove>();
  ASSERT_TRUE(FramesUntil(MayRaceAgain));
  EXPECT_TRUE(TextOf("ToastNotification.label").ends_with(" has left the party"));
  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  // A mark that can't be a real number of trophies. Once the value is 0 or more again, the new
  // race has been started.
  LeagueManager::Instance()->SetLeagueRaceStartTrophies(-1);
  // Holding back the answers makes sure that the wait popup comes up, however fast the server is.
  SetServerOnHold(true);
  AwaitScreen("WaitPopupScreen");  // once it closes, the page below could take input again
  SetServerOnHold(false);
  ASSERT_TRUE(FramesUntil([] { return LeagueManager::Instance()->LeagueRaceStartTrophies() >= 0; }));
  EXPECT_TRUE(ScreensByName::IsTop("MatchingScreen"));  // nobody leaves the reward meanwhile
  Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
}

TEST_F(LeaguePartyResults, WhoseFriendIsReadyInTheLobbyRacesAgainWithHim) {
  WinTogether();
  // A friend in the shop blocks the next race, one on the league screen allows it, and one who is
  // ready there sets it going. The test goes through these three states in turn.
  MateIs(State::shop_screen);
  ASSERT_TRUE(FramesUntil([] { return !MayRaceAgain(); }));
  EXPECT_TRUE(Find("LeaguesRewardScreen_V2.btnAdd")->Get<Button>()->interactable);
  MateIs(State::league_screen);
  ASSERT_TRUE(FramesUntil(MayRaceAgain));
  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  ASSERT_TRUE(FramesUntil([] { return !MayRaceAgain(); }));
  MateIs(State::league_screen_ready);
  const Ref<CanvasGroup> reward = Find("LeaguesRewardScreen_V2.animator")->Get<CanvasGroup>();
  // The server may be held only once the page has begun to fade, so that the wait popup falls into
  // the change of screens.
  ASSERT_TRUE(FramesUntil([&] { return reward->alpha < 1; }));
  SetServerOnHold(true);  // the wait popup comes and goes first
  Pass(2);
  SetServerOnHold(false);
  ASSERT_EQ(reward->alpha, 0);
  // Ends on the bad outcome as well as on the good one: the reward shows again, or the next page
  // is up. The check after it tells which of the two it was, without running into the time limit.
  ASSERT_TRUE(FramesUntil([&] {
    return reward->alpha > 0 || (ScreensByName::IsTop("MatchingScreen") && Stack().Top()->EnableCanvas());
  }));
  EXPECT_EQ(reward->alpha, 0);  // it doesn't flash up before the next page
  AwaitScreen("MatchingScreen");
}

TEST_F(LeaguePartyResults, WhoeverLeavesTheRewardIsNoLongerReady) {
  WinTogether();
  // Looks at the group as the friend's side has received it. He never reports himself ready in
  // this test, so a ready member can only be the player.
  const auto isSeenReady = [&] {
    return std::ranges::any_of(*mate->group.players, [](const auto& member) { return *member->ready; });
  };
  MateIs(State::league_screen);
  ASSERT_TRUE(FramesUntil(MayRaceAgain));
  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  ASSERT_TRUE(mate->Sees(isSeenReady));
  Click("LeaguesRewardScreen_V2.btnNext");
  ASSERT_TRUE(FramesUntil([] { return LoadingSceneManager::IsLoading(); }));
  Frames(1);
  EXPECT_TRUE(mate->Sees([&] { return !isSeenReady(); }));  // long before his garage is there
}

TEST_F(LeaguePartyResults, WhoeverOpensTheRewardInTheGarageIsSeenThere) {
  WinTogether();
  const auto state = [] { return FriendGroup::Instance()->GetMyInfo()->state; };
  Click("LeaguesRewardScreen_V2.btnNext");
  AwaitScreen("LeagueScreenV4");
  ASSERT_TRUE(FramesUntil([&] { return state() == State::league_screen; }));
  log.Allow("Race finish mail is null");
  // Opened without a race and without a mail, so the new state can come only from the screen
  // itself. The missing mail is logged, which is why the message is allowed first.
  LeaguesRewardScreen_V2::Open(nullptr);
  EXPECT_TRUE(FramesUntil([&] { return state() == State::result_screen; }));
}

TEST_F(LeagueResults, LostTrophiesComeBackForAnAdAlsoAfterACancel) {
  const int cups = LeagueManager::Cups();
  Await(ExampleRaces::RaceLeague(solo, Outcome::Loss));
  ToReward("LeagueSoloBottomView");
  ASSERT_LT(ShownTrophyChange(), 0);
  Click("LeagueRewardScreenBottom.btnAdd");
  AwaitScreen("SaveTrophiesScreen");
  Click("SaveTrophiesScreen.closeBtns[1]");
  AwaitScreen("LeaguesRewardScreen_V2");

  // Without attempts there is a countdown, and at its end the same offer.
  const schema::TAdsRewards before = *Profile::Server().adsRewards;
  // All attempts are used and the interval starts now, so the ad can't be offered yet. The old
  // values are kept in a copy and put back below.
  Profile::Server().adsRewards = schema::TAdsRewards{
      .trophyInsuranceAttempts = AdsManager::GetAttemptsLimit(AdsManager::ShowFor::TrophiesInsurance),
      .trophyInsuranceIntervalStart = UnbiasedTime::ToUnixSeconds()};
  Find("LeaguesRewardScreen_V2.bottom")->Get<LeagueRewardScreenBottom>()->Reapint(true, 5, false);
  EXPECT_FALSE(IsShown("LeagueRewardScreenBottom.btnAdd"));
  EXPECT_FALSE(Find("LeagueRewardScreenBottom.watchAdBtn")->Get<Button>()->IsInteractable());
  Profile::Server().adsRewards = before;
  // A little more than a second, so that a countdown in whole seconds has moved on and seen the
  // restored attempts.
  Pass(1.1f);
  Click("LeagueRewardScreenBottom.watchAdBtn");
  AwaitScreen("SaveTrophiesScreen");
  // The popup was closed once before, and its second opening must be fully visible again.
  EXPECT_FLOAT_EQ(Stack().Top()->Get<CanvasGroup>()->alpha, 1);
  const int gears = Profile::Gears();
  WatchAd("SaveTrophiesScreen.btnWatchAd");
  AwaitScreen("LeaguesRewardScreen_V2");
  AwaitServer();
  EXPECT_EQ(ShownTrophyChange(), 0);
  EXPECT_EQ(LeagueManager::Cups(), cups);
  // This time the ad has paid, so the gears stay as they were.
  EXPECT_EQ(Profile::Gears(), gears);
}

TEST_F(LeagueResults, OnOfferIsWhatTheGameServerGivesBack) {
  const auto lastChange = [] { return int(*Profile::Server().league->lastTrophyChange); };
  const auto isOnOffer = [&] {
    return TextOf("LeagueRewardScreenBottom.infoLabel") ==
           Format("Get your {0} lost trophies back!", -lastChange());
  };
  Await(ExampleRaces::RaceLeague(solo, Outcome::Loss));
  // A race that was left has ended since this one began.
  LeagueManager& leagues = *LeagueManager::Instance();
  // Now the start of the race and the server's last change no longer agree. A loss of 8 looks like
  // 20 when counted from the raised start, but the offer must still speak of 8, the amount that
  // can be given back.
  leagues.SetLeagueRaceStartTrophies(leagues.LeagueRaceStartTrophies() + 12);
  ToReward("LeagueSoloBottomView");
  EXPECT_TRUE(isOnOffer());

  // Another one ends only now.
  const int shown = ShownTrophyChange(), lost = lastChange();
  ClickTo("LeagueRewardScreenBottom.btnAdd", "SaveTrophiesScreen");
  using Network = NetworkServiceManager;
  // Starts and ends a race on the server alone, without driving it. The end is sent from within
  // the answer, because it needs the id given there.
  Network::Send<TRpcMethod::start_league_race>({.priority = schema::TStartLeaguePriority::offline})
      .OnResult([](const schema::TStartLeagueRaceResponse& race) {
        Network::Send<TRpcMethod::offline_end_race>({.raceId = race.raceId, .positionInTeam = 6});
      });
  // Nothing was tapped: the popup must close by itself when the result of the other race arrives.
  AwaitScreen("LeaguesRewardScreen_V2");
  // The new loss comes on top of the one shown: -20 and a further -6 give -26, while the offer
  // turns to the 6.
  EXPECT_TRUE(FramesUntil([&] { return ShownTrophyChange() == shown + lastChange(); }));
  // If both losses were equal, an offer that still showed the old number would pass the next
  // check.
  EXPECT_NE(lastChange(), lost);
  EXPECT_TRUE(isOnOffer());
}

TEST_F(LeagueResults, LostTrophiesAreOnOfferForSomeMinutesOnly) {
  Await(ExampleRaces::RaceLeague(solo, Outcome::Loss));
  ToReward("LeagueSoloBottomView");
  ClickTo("LeagueRewardScreenBottom.btnAdd", "SaveTrophiesScreen");
  // Moves the end of the race back by the whole time limit instead of waiting for it. The pass of
  // about a second then lets the open popup notice.
  Profile::Server().league.Edit().lastRaceTimestamp.Edit() -=
      RemotePrefabsManager::Prefabs().adsRewardsSettings->trophyInsuranceTimeout;
  Pass(1.1f);
  AwaitScreen("LeaguesRewardScreen_V2");
  EXPECT_EQ(TextOf("ToastNotification.label"), "It is too late to get these trophies back.");
  EXPECT_LT(ShownTrophyChange(), 0);
  EXPECT_FALSE(IsShown("LeagueRewardScreenBottom.btnAdd"));
}

TEST_F(LeagueResults, ABoxWithoutASlotIsOpenedForItsPrice) {
  // The slots must be full before the race, so that its box finds no place.
  Await(ExampleRaces::FillBoxSlots());
  Await(ExampleRaces::RaceLeague(solo, Outcome::Win));
  ToReward("LeagueSoloBottomView");
  ClickTo("LeaguesRewardScreen_V2.btnInfo",
          "LootboxInfoPopup");  // a look into the box doesn't cost the offer
  Stack().Top()->HandleBackPressed({});
  AwaitScreen("LeaguesRewardScreen_V2");
  ClickTo("LeagueRewardScreenBottom.btnAdd", "NoFreeSlotAfterRacePopup");  // nor does one at the trophy road
  Stack().Top()->HandleBackPressed({});
  AwaitScreen("LeaguesRewardScreen_V2");
  // Takes away all coins: a balance of 500 gives "Coin#-500". What is there after the next opening
  // has therefore come from the trophy road.
  server::CheatAdd(Format("Coin#-{0}", Profile::Coins()));
  AwaitServer();
  ClickTo("LeagueRewardScreenBottom.btnAdd", "NoFreeSlotAfterRacePopup");
  EXPECT_GT(Profile::Coins(), 0);  // the road's come without a way there
  Stack().Top()->HandleBackPressed({});
  AwaitScreen("LeaguesRewardScreen_V2");
  Click("LeaguesRewardScreen_V2.openNowButton");
  AwaitScreen("NoFreeSlotAfterRacePopup");
  // Taken after the road's coins have arrived, so that a difference can come only from opening the
  // box.
  const std::pair balances{Profile::Coins(), Profile::Gears()};
  Click("NoFreeSlotAfterRacePopup.openBtn");
  AwaitScreen("RewardsScreen");
  Click("RewardsScreenView.collectBtn");
  AwaitScreen("LeaguesRewardScreen_V2");
  EXPECT_TRUE(LeaguesRewardScreen_V2::LootboxPickedUp());
  EXPECT_TRUE(IsShown("LeaguesRewardScreen_V2.openedMark"));
  EXPECT_FALSE(IsShown("LeaguesRewardScreen_V2.nomoreEmptySlots"));
  EXPECT_NE(std::pair(Profile::Coins(), Profile::Gears()),
            balances);  // the box may hold just its price in coins
  EXPECT_FALSE(Profile::Server().lootboxInventory->auxiliarySlot);
  EXPECT_FALSE(IsShown("LeaguesRewardScreen_V2.openNowButton"));

  // Opening the prize has freed none of the regular slots, so the warning must come up before this
  // race.
  Click("LeaguesRewardScreen_V2.btnPlayAgain");
  AwaitScreen("NoFreeSlotBeforeRacePopup");
  Click("NoFreeSlotBeforeRacePopup.raceBtn");
  Await(ExampleRaces::FinishLeagueRace(Outcome::Win));
  AwaitServer();
  size_t letters = 0;
  // The answer comes later and is written to the local by reference, so the count may be read only
  // after the wait for the server.
  InboxManager::Utils::GetOnlineRaceReward().OnResult(
      [&](const schema::TUnreadMailResponse& reply) { letters = reply.mails.size(); });
  AwaitServer();
  EXPECT_EQ(letters, 1u);  // that of the race before was taken
}

TEST_F(LeagueResults, APrizeThatTakesTheLastSlotLeavesNoneForTheNextRace) {
  // Leaves exactly one slot free: of 4 slots, 3 get filled. The count grows only with the server's
  // answer, so without the wait the loop would send for too many boxes.
  while (LootboxStatus::GetFilledSlotsCount() < LootboxStatus::slotsNumber - 1) {
    server::CheatAdd("small_box_1");
    AwaitServer();
  }
  Await(ExampleRaces::RaceLeague(solo, Outcome::Win));
  ToReward("LeagueSoloBottomView");
  // The prize still fits in, so there is no notice here. The warning before the next race shows
  // that it has taken the last slot.
  EXPECT_FALSE(IsShown("LeaguesRewardScreen_V2.nomoreEmptySlots"));
  EXPECT_TRUE(TextOf("LeaguesRewardScreen_V2.gearsLabel").ends_with("150"));
  ClickTo("LeaguesRewardScreen_V2.btnPlayAgain", "NoFreeSlotBeforeRacePopup");
  ClickTo("NoFreeSlotBeforeRacePopup.boxesBtn", "LootboxSceneScreen");
  EXPECT_FALSE(LootboxStatus::HasFreeSlots());
}

TEST_F(LeagueResults, WithTheServerAwayAtTheFinishThePlayerWaitsAndIsPaidOnce) {
  const int boxes = LootboxStatus::GetFilledSlotsCount();
  Await(ExampleRaces::RaceLeague(solo, Outcome::Win));
  // These messages are expected while the server is away. The shortened "onnect" matches both
  // "Connect" and "connect".
  for (const char* noise :
       {"call failed", "DISCONNECT", "Offline race finish failed", "track id request failed", "onnect"})
    log.Allow(noise);
  // The race is over, but its result hasn't been fetched by the next button yet, so this step
  // meets the gap.
  StopServer();
  Click("LeagueSoloBottomView.nextButton");
  Pass(5);
  StartServer();
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeaguesRewardScreen_V2"); }, 120));
  Pass(1);
  EXPECT_GT(ShownTrophyChange(), 0);
  Click("LeaguesRewardScreen_V2.btnNext");
  AwaitGarage();
  // One box more, not two: attempts repeated after the server's return must not pay again.
  EXPECT_EQ(LootboxStatus::GetFilledSlotsCount(), boxes + 1);
}

// It has no mail, and with that another way through the screen.
TEST_F(LeagueResults, ANewcomersFirstRewardShowsNoPlacesOfAParty) {
  LeagueManager& leagues = *LeagueManager::Instance();
  leagues.SetTutorial(true);
  leagues.GetLeagueSlotManager().SelectSlot(1);
  // No race is driven here, so the event that the reward belongs to has to be set by hand.
  RaceEndController::SetTargetEvent(leagues.GetLeagueSlotManager().GetCurrentRaceEvent());
  ASSERT_TRUE(Tutorial().IsFirstLeagueRace());
  LeaguesRewardScreen_V2::Open(nullptr)->RepaintTutorial(true);
  Pass(1);
  EXPECT_TRUE(IsShown("LeaguesRewardScreen_V2.lootboxIcon"));
  EXPECT_FALSE(IsShown("LeaguesRewardScreen_V2.friendsReadyState[0]"));
}

TEST_F(LeagueResults, ARewardScreenThatStaysHiddenDoesNotKeepTheWaitPopup) {
  log.Allow("Race finish mail is null");
  LeagueManager::Instance()->UpdateStatus();
  AwaitServer();
  WaitPopupScreen::Open(false);
  LeaguesRewardScreen_V2::Open(nullptr)->SetEnableCanvas(false);
  // Sets bounds for the release of the popup: it is still there after 4 seconds and must be gone
  // after 6, though the reward is never shown.
  Pass(4);
  EXPECT_TRUE(WaitPopupScreen::InStack());
  Pass(2);
  EXPECT_FALSE(WaitPopupScreen::InStack());
}

// With toInt the fraction is cut off, not rounded, so -3.9 gives "-3", and zero gets a plus.
// Without it the float error of 45 - 46.2 must not show, yet a lead of 0.02 must not shrink to
// zero.
TEST(LeagueTeamScore, HasASignAndForTimesEnoughDecimalsToSeeWhoWon) {
  const std::tuple<float, bool, const char*> cases[] = {
      {400, true, "+400"},   {-3.9f, true, "-3"},         {0, true, "+0"},
      {1.5f, false, "+1.5"}, {45 - 46.2f, false, "-1.2"}, {-0.02f, false, "-0.02"}};
  for (const auto& [value, toInt, text] : cases) EXPECT_EQ(LeagueTeamTopView::GetScore(value, toInt), text);
}

}  // namespace

}  // namespace zr
