/*
 * Drives the league page and the screens around it in a running game with a server, where a second
 * account plays the friend, the host or the guest. The fixture starts in mid-game, and its helpers
 * open the page, make a friend and bring him into the party. To earn a promotion, a test adds
 * trophies by a cheat, waits for the answer and then asks for the league's status, from which the
 * game learns of the new league. What lies on top of the screen stack at that moment decides when
 * the promotion may show, and many tests differ just in that. Use taps and waits for the server;
 * Click only taps, for states that have to be seen before an answer.
 */
#include <algorithm>
#include <cmath>

#include "foundation/upward/features.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/blocks/tutorial_initializer.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "race/session/participants/team_competition_manager.h"
#include "schema/types/cheats.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/tutorial.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/boxes/info/lootbox_info_popup.h"
#include "ui/screens/leagues/home/league_promotion_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/info/league_info_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/leagues/party/league_group_popups.h"
#include "ui/screens/leagues/standings/leaderboards_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/matching_screen.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"
#include "ui/screens/startup/reconnect_window.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using schema::TRpcMethod;

// Gives each test a game with a freshly requested league status, so that it doesn't begin with
// that request still open.
struct LeagueScreens : ScreenTest {
  void SetUp() override {
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    LeagueManager::Instance()->UpdateStatus();
    Settle();
  }

  // A control that doesn't exist counts as not shown, just like a hidden one.
  static bool IsShown(std::string_view control) {
    return Find(control) && Find(control)->IsActiveInHierarchy();
  }
  // Needs a control that exists, so where it may be missing, IsShown has to be asked first.
  static std::string TextOf(std::string_view control) { return Find(control)->Get<Label>()->PlainText(); }
  static FriendGroup& Party() { return *FriendGroup::Instance(); }

  void Settle() {
    // Two frames let a request caused by the last step begin; otherwise the wait below could end
    // before it was even sent.
    Frames(2);
    // On a timeout the test is marked as failed, but only this helper is left.
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(0.7f);
  }

  // Not for use while the server is on hold, since Settle would wait for an answer that can't
  // come.
  void Use(std::string_view control) {
    Click(control);
    Settle();
  }

  void OpenLeague() {
    Use("LeaguesButtonUnlockedView.button");
    Pass(2);
    // The first tap on a newly opened mode collects its gift.
    for (int tap = 0; tap < 2 && !Stack().IsTop<LeagueScreenV4>(); ++tap) {
      // Returns to the list of modes from whatever lies above it, so that a second tap finds the
      // button again.
      Stack().PopScreenTo<LeagueModeScreen>();
      Pass(2);
      Use("LeagueModeView.button");  // it has only team races
    }
    // Stops here if neither tap has led to the page; callers wrap the call so that the test ends
    // too.
    ASSERT_TRUE(FramesUntil([] { return Stack().IsTop<LeagueScreenV4>(); }));
  }

  // The leagues are open, but the tutorial isn't over, and alone this player would still race against bots.
  static void BecomeNewPlayer() {
    Profile::Client().tutorialComplete = false;
    Profile::Server().tutorialProfile.Edit().offlineRacesCompleted = false;
  }

  // The other account sends the request, the player accepts it, and the function returns once the
  // friend is in the client's list. The caller owns the account and has to keep it for as long as
  // the friend should act. EXPECT is used because ASSERT can't stand in a function that returns a
  // value.
  std::unique_ptr<OtherPlayer> NewFriend() {
    auto other = OtherPlayer::Join();
    other->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
    FriendList::AnswerInvite(other->id, true);
    EXPECT_TRUE(FramesUntil([&] { return FriendList::GetFriendByProfileId(other->id) != nullptr; }));
    return other;
  }

  // Needs the league page on top and a friend to invite. The player invites through the screens,
  // the guest accepts by a direct call, and the page is on top again at the end.
  void Welcome(OtherPlayer& guest) {
    Use("LeagueGroupPlayerCard.button");
    Use("LeagueGroupSelectFriendToInviteCard.inviteBtn");
    // The group's id reaches the guest with the invitation, so he can't accept before he has seen
    // it.
    ASSERT_TRUE(guest.Sees([&] { return guest.invitation.groupId.IsSet(); }));
    guest.Call<TRpcMethod::group_accept_invite>(
        {.groupId = guest.invitation.groupId, .gameServerVersion = "1.240"});
    // The guest's call has been made, but the player's own client has to learn of the new member
    // as well.
    ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(guest.id); }));
    Stack().PopScreenTo<LeagueScreenV4>();
    Settle();
  }
};

TEST_F(LeagueScreens, APromotionIsShownOnce) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  const std::string league = TextOf("LeagueScreenV4.leagueName");
  server::CheatAdd("LeagueTrophies#600");
  // The trophies have to be granted before the status is asked for, or the answer could still name
  // the old league.
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  ASSERT_TRUE(FramesUntil([] { return Stack().IsTop<LeaguePromotionScreen>(); }));
  Pass(3);
  Use("LeaguePromotionScreen.btnContinue");
  // With the promotion closed the page is on top, so it hasn't opened a second one.
  EXPECT_TRUE(Stack().IsTop<LeagueScreenV4>());
  EXPECT_NE(TextOf("LeagueScreenV4.leagueName"), league);
}

// On a slow line, the wait for the new status covers the page, too.
TEST_F(LeagueScreens, APromotionThatBecomesKnownBelowAPopupIsShownOnceAfterIt) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  // Covers the page, so that the new status arrives while something else is on top.
  MessageBox::Open({});
  server::CheatAdd("LeagueTrophies#600");
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  Settle();
  // The promotion must not push itself over the open popup.
  ASSERT_TRUE(Stack().IsTop<MessageBox>());
  Use("MessageBox.closeBtn");
  ASSERT_TRUE(Stack().IsTop<LeaguePromotionScreen>());
  Pass(3);
  Use("LeaguePromotionScreen.btnContinue");
  EXPECT_TRUE(Stack().IsTop<LeagueScreenV4>());
}

TEST_F(LeagueScreens, APromotionWaitsForWhoeverClosesAPopupToRace) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  // Opens the popup before the race, below which the page then learns of the promotion.
  Use("LeagueScreenV4.playBtn");
  server::CheatAdd("LeagueTrophies#600");
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  Settle();
  // Click and not Use, because the search has to be caught while it runs.
  Click("BeforeRacePopup.raceBtn");
  ASSERT_TRUE(FramesUntil(&MatchingScreen::IsActive));
  EXPECT_FALSE(LeaguePromotionScreen::InStack()) << "the race would take it away";
  // With the search cancelled the player is back on the page, and the promotion that was held back
  // is due.
  Stack().GetScreen<MatchingScreen>()->Cancel();
  EXPECT_TRUE(FramesUntil([] { return Stack().IsTop<LeaguePromotionScreen>(); }, 5));
}

TEST_F(LeagueScreens, APromotionStaysInSightWhenTheFriendHasLetThePlayerIn) {
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  // The friend is the host here, so the player gets an invitation that covers the page.
  host->Call<TRpcMethod::group_create>(
      {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
  host->Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil(LeagueGroupInvitePopup::IsActive));
  // The promotion is earned while the invitation is open and so has to wait until it is answered.
  server::CheatAdd("LeagueTrophies#600");
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  Settle();
  Use("LeagueGroupInvitePopup.yesBtn");
  // Joining the party could bring the page forward, so the check waits until the membership is
  // known.
  ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
  EXPECT_TRUE(Stack().IsTop<LeaguePromotionScreen>());
}

// The account is erased in the settings, above the page.
TEST_F(LeagueScreens, WhoeverBeginsAnewIsNotToldOfTheLeagueThatHeHadBefore) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  MessageBox::Open({});
  // Has to come before the new trophies: the page must drop the league it knew, or the next one
  // would count as a promotion, as in the tests above.
  LeagueScreenV4::ForgetPlayer();
  Settle();
  server::CheatAdd("LeagueTrophies#600");  // for another league
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  Settle();
  Use("MessageBox.closeBtn");
  EXPECT_TRUE(Stack().IsTop<LeagueScreenV4>());
}

// After a race the new status is there before the screen is.
TEST_F(LeagueScreens, APromotionEarnedElsewhereIsShownOnReturning) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  // Takes the page off the stack, so that it isn't there to see the status change.
  Stack().PopScreenTo<LeagueModeScreen>();
  server::CheatAdd("LeagueTrophies#600");
  Settle();
  LeagueManager::Instance()->UpdateStatus();
  Settle();
  LeagueScreenV4::OpenAsync();
  Pass(3);
  Use("LeaguePromotionScreen.btnContinue");
  EXPECT_TRUE(Stack().IsTop<LeagueScreenV4>());
  // Nothing may be left that keeps the play button from being tapped.
  EXPECT_NO_THROW(NamedControls::TapPoint("LeagueScreenV4.playBtn"));
}

// The notice stops the game's time, and the page that waits for the league's status covers it with the wait popup.
TEST_F(LeagueScreens, TheNoticeOfALostRaceCanBeLeftOnceTheServerIsBack) {
  // Losing the connection on purpose brings these messages, so they are declared as expected.
  for (const char* noise : {"call failed", "track id request failed"}) log.Allow(noise);
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  NetworkReconnectWindow::ShowGameServerDissconnect();
  // Puts the end of the league's season into the past, so that the page wants a new status.
  LeagueManager::Instance()->LeagueStatus()->endsAtSeconds = 0;
  // One frame for the page to notice this before the connection goes.
  Frames(1);
  NetworkServiceManager::Instance()->Disconnect(false);
  // With the server gone the status can't arrive, so the wait popup has to come up over the
  // notice.
  ASSERT_TRUE(FramesUntil(&WaitPopupScreen::IsActive));
  NetworkServiceManager::Instance()->Connect();
  ASSERT_TRUE(FramesUntil([] { return !WaitPopupScreen::IsActive(); }));
  Click("NetworkReconnectWindow.buttonExitToGarage");
  // A scale of 1 means that leaving the notice has set the game's time running again.
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(LeagueScreens, TheLogoOpensTheLeaguesAndEachOfThemItsPage) {
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  Use("ShowScreenButton.selectable");
  Use("LootboxRewardInfo.button");
  ASSERT_TRUE(Stack().IsTop<LootboxInfoPopup>());
  LootboxInfoPopup::Hide();
  Pass(1);
  // Both titles are read before the tap, as the block is left behind once the page opens.
  const std::string league = TextOf("LeagueInfoBlock.title[1]"),
                    nextLeague = TextOf("LeagueInfoBlock.title[2]");
  Use("LeagueInfoBlock.button[1]");
  ASSERT_TRUE(Stack().IsTop<LeagueInfoScreen>());
  // Returns the title of the page whose centre lies within one unit of x = 640, or an empty string
  // if none does, as in the middle of a swipe.
  const auto titleInTheMiddle = [] {
    for (const auto& page : Stack().Top()->Object().GetAllInChildren<LeagueInfoScrollItem>())
      if (std::fabs(page->Rect().ScreenRect().Center().x - 640) < 1)
        return page->Object().GetInChildren<Label>()->text;
    return std::string();
  };
  EXPECT_EQ(titleInTheMiddle(), league);

  // A swipe turns one page, also a long one over its list of cars.
  const Vec2 onTheList{800, 250};
  Input::PushTouch(0, Touch::Phase::Began, onTheList);
  Frames(1);
  for (const auto phase : {Touch::Phase::Moved, Touch::Phase::Ended}) {
    // The finger goes from x 800 to 300 in a single step and is lifted there a frame later.
    Input::PushTouch(0, phase, onTheList - Vec2{500, 0});
    Frames(1);
  }
  Pass(2);
  EXPECT_EQ(titleInTheMiddle(), nextLeague);
  const Vec2 besideTheTitle{1000, 520};
  // One step of the wheel turns back by one page, to the league that was opened first.
  Input::PushScroll(1, besideTheTitle);
  Pass(2);
  EXPECT_EQ(titleInTheMiddle(), league);
}

TEST_F(LeagueScreens, TheLeaderboardShowsThePlayerAmongTheOtherAccounts) {
  const auto other = OtherPlayer::Join();
  other->Call<TRpcMethod::cheat_add>({.itemId = "LeagueTrophies#600"});
  // Asked for after the grant and before the player's own status, whose standings have to include
  // this account.
  other->Call<TRpcMethod::league_status>();
  LeagueManager::Instance()->UpdateStatus();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  Use("LeagueScreenV4.leaderboardBtn");

  const auto& standings = LeagueManager::Instance()->LeagueStatus()->standings;
  EXPECT_TRUE(
      std::ranges::any_of(standings, [&](const auto& player) { return *player->profileId == other->id; }));
  // Counts those strictly ahead, so equal trophies don't push the player down: with two ahead, the
  // place is 3.
  const auto ahead = std::ranges::count_if(
      standings, [](const auto& player) { return *player->trophies > LeagueManager::Cups(); });
  // The first label found in the player's own row has to be the one with the place.
  const Ref<Label> ownPlace = Find("LeaderboardsScreen.resulItem")->GetInChildren<Label>();
  EXPECT_EQ(ownPlace->PlainText(), std::to_string(ahead + 1));
}

TEST_F(LeagueScreens, TwoFriendsWhoAreNewFormAPartyGetReadyAndStartTogether) {
  const auto guest = NewFriend();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  BecomeNewPlayer();
  // Opens the page again now that the player counts as new.
  LeagueScreenV4::OpenAsync();
  Settle();
  ASSERT_NO_FATAL_FAILURE(Welcome(*guest));
  // In a party the ready button takes the place of the one that starts a race alone.
  EXPECT_FALSE(IsShown("LeagueScreenV4.playBtn"));

  // Holds the answers back, so that the state between the tap and its answer can be looked at.
  SetServerOnHold(true);
  Click("LeagueGroupPlay.readyBtn");
  Pass(0.5f);
  if (BeforeRacePopup::InStack()) Click("BeforeRacePopup.raceBtn");
  Pass(0.5f);
  // Until the answer comes, a second tap must not be possible.
  EXPECT_FALSE(Find("LeagueGroupPlay.readyBtn")->Get<Button>()->interactable);
  WaitPopupScreen::Open(false);  // as for the league's status on a slow line
  // Another wait that begins and ends meanwhile must not lose the pending tap for ready.
  WaitPopupScreen::Close();
  SetServerOnHold(false);
  ASSERT_TRUE(FramesUntil([] { return IsShown("LeagueGroupPlay.notReadyBtn"); }));
  Settle();
  // Whoever is ready can't change the car until he takes it back.
  EXPECT_FALSE(Find("LeagueScreenV4.changeCarButton")->Get<Button>()->interactable);

  // Registered before the guest gets ready, so that the event can't be missed. His client hears it
  // only while the last wait runs its Update in each frame.
  bool isSearchOver = false;
  guest->client.RegisterEvent<schema::TEventType::race_search_result>([&](auto&) { isSearchOver = true; });
  guest->Call<TRpcMethod::group_set_ready>(
      {.gameServerVersion = "1.240", .state = FriendGroup::ReadyState::league_screen_ready});
  ASSERT_TRUE(FramesUntil([] { return Party().ReadyToStartMatch(); }));
  EXPECT_FALSE(IsShown("LeagueGroupPlay.notReadyBtn"));
  // Alone he could still start the tutorial's race, so it is the party that leads to the search.
  EXPECT_TRUE(LeagueManager::Instance()->OfflineRaces().CanStartTutorialOfflineRace());
  // Each member hears how the party's search has ended; here there are no race servers.
  EXPECT_TRUE(FramesUntil([&] { return guest->client.Update(0.016f), isSearchOver; }));
}

TEST_F(LeagueScreens, ATapForReadyDoesNotBecomeARaceAloneWhenTheFriendLeaves) {
  const auto guest = NewFriend();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  ASSERT_NO_FATAL_FAILURE(Welcome(*guest));
  // Kept while the button is there, since the tap comes after it has gone.
  const Vec2 ready = NamedControls::TapPoint("LeagueGroupPlay.readyBtn");
  guest->Call<TRpcMethod::group_remove>();
  ASSERT_TRUE(FramesUntil([] { return !IsShown("LeagueGroupPlay.readyBtn"); }));
  // Hits the same spot, where a play button that came back too early would start a race.
  Tap(ready);
  EXPECT_TRUE(Stack().IsTop<LeagueScreenV4>());
  EXPECT_TRUE(FramesUntil([] {
    return IsShown("ToastNotification.label") &&
           TextOf("ToastNotification.label").ends_with(" has left the party");
  }));
  // Only after a while does the button for racing alone return.
  EXPECT_TRUE(FramesUntil([] { return IsShown("LeagueScreenV4.playBtn"); }));
}

TEST_F(LeagueScreens, TheLeadersMenuOfAFriendLiesBelowTheTopBar) {
  const auto guest = NewFriend();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  ASSERT_NO_FATAL_FAILURE(Welcome(*guest));
  Use("LeagueGroupPlayerCard.button");
  const Rect menu = Find("UIContextMenu.content")->Get<AnchoredRect>()->ScreenRect();
  EXPECT_EQ(Find("UIContextMenu.content")->GetAllInChildren<Button>().size(), 4u);
  // The screen's y grows upwards, so the bar's y is its lower edge, which the menu's top may touch
  // but not pass.
  EXPECT_LE(menu.Top(), Find("WidgetsTopInfoController.topBkg")->Get<AnchoredRect>()->ScreenRect().y);
}

TEST_F(LeagueScreens, AMemberWhoseLeaderFindsNoRaceComesBack) {
  using enum FriendGroup::ReadyState;
  const std::string version = "1.240";
  const auto leader = NewFriend();
  BecomeNewPlayer();
  leader->Call<TRpcMethod::group_create>(
      {.gameServerVersion = version, .groupRace = schema::TGroupRace{.slotIdx = 1}});
  leader->Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil(LeagueGroupInvitePopup::IsActive));
  Settle();
  // No test step opens the page here; accepting the invitation has to do it.
  Use("LeagueGroupInvitePopup.yesBtn");
  ASSERT_TRUE(FramesUntil(LeagueScreenV4::IsActive));
  EXPECT_TRUE(
      FramesUntil([] { return !LeagueScreenV4::IsOnlineLeaguesEnabled(); }));  // by which it tells why

  // The player is ready first, so the leader's own ready completes the party and starts the
  // search.
  Party().SetReady(league_screen_ready);
  leader->Call<TRpcMethod::group_set_ready>({.gameServerVersion = version, .state = league_screen_ready});
  ASSERT_TRUE(FramesUntil(MatchingScreen::IsActive));
  // The leader goes back to not ready without a race, which has to end the member's search too.
  leader->Call<TRpcMethod::group_set_ready>({.gameServerVersion = version, .state = league_screen});
  ASSERT_TRUE(FramesUntil([] { return Stack().IsTop<MessageBox>(); }));  // it tells why
  Pass(0.7f);
  Use("MessageBox.closeBtn");
  EXPECT_TRUE(FramesUntil([] { return Stack().IsTop<LeagueScreenV4>(); }));
  EXPECT_TRUE(TeamCompetitionManager::Instance()->Players().empty());  // the next race has others
}

// The lesson's race is for one, so the friends would wait in vain.
TEST_F(LeagueScreens, ANewPlayersLessonWaitsUntilHeHasLeftHisParty) {
  const auto guest = NewFriend();
  ASSERT_NO_FATAL_FAILURE(OpenLeague());
  ASSERT_NO_FATAL_FAILURE(Welcome(*guest));
  // Makes the lesson due: the tutorial is unfinished, nothing of it is done, and the leagues count
  // as newly unlocked.
  Profile::Client().tutorialComplete = false;
  Profile::Client().tutorialProgress = {};
  Profile::Client().newFeatureUnlocks.Edit() |= int32_t(Feature::Leagues);
  // Leaves the page but not the party, so the party alone stands in the lesson's way.
  Stack().PopScreenTo<LeagueModeScreen>();
  Settle();
  const DynamicTutorialBlocks lessons = DynamicTutorialInitializer::CreateBlocks();
  // The result points into the list above, which therefore has to last until the final check.
  const auto lesson =
      std::ranges::find(lessons, DynamicTutorialBlockType::Leagues, &IDynamicTutorialBlock::Type);
  EXPECT_FALSE((*lesson)->CanRun());
  Party().LeaveGroup();
  Settle();
  EXPECT_TRUE((*lesson)->CanRun());
}

// Earlier versions could end the tutorial, with the trophy road's lesson, before it.
TEST_F(LeagueScreens, ALessonThatCantComeAnyMoreUnlocksTheDailyTasks) {
  schema::ClientProfile& client = Profile::Client();
  client.tutorialProgress = {};
  // Sets and clears single bits, so the other features keep their state.
  client.newFeatureUnlocks.Edit() |= int32_t(Feature::Leagues);
  client.featureLocks.Edit() &= ~int32_t(Feature::DailyTasks);
  // Raised by hand after the edits; its listeners have to put the unlocks right before the checks.
  Profile::onProfileUpdate.SafetyInvoke();
  EXPECT_TRUE(FeaturesLocker::IsUnlocked(Feature::DailyTasks));
  EXPECT_FALSE(FeaturesLocker::IsNewUnlock(Feature::Leagues));
}

TEST_F(LeagueScreens, AStrangersInvitationIsNotShown) {
  LeagueGroupInvitePopup::Open({.inviterId = schema::Bytes{1}},
                               UnbiasedTime::Now() + std::chrono::seconds(45));
  Settle();
  EXPECT_FALSE(LeagueGroupInvitePopup::InStack());
}

}  // namespace
}  // namespace zr
