/*
 * Plays the game through its real screens, with OtherPlayer objects acting as further players who
 * send their calls straight to the same server, and checks how friendships and parties look from
 * both sides. What the other side does reaches the client as a push some frames later, so a test
 * acts, runs frames until the client or the other player has noticed, and then looks at the
 * screen. FriendList, the party and the stack of screens are shared by the whole game, so tests
 * with several rounds leave the party and go back to the garage before the next one. Where nothing
 * should happen, a fixed pause gives a wrong popup or page the time to appear.
 */
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/league_slot_manager.h"
#include "platform/controls/text_input.h"
#include "platform/input/input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "schema/enumerations/friends_calls.h"
#include "schema/types/cheats.h"
#include "schema/types/matchmaking.h"
#include "server/calls/account_calls.h"
#include "server/calls/social_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/rules/generated_name.h"
#include "testing/fake_social_provider.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/screens/settings/settings_popup.h"
#include "ui/screens/social/community/community_screen.h"
#include "ui/screens/social/community/find_player_popup.h"
#include "ui/screens/social/community/friend_profile_popup.h"
#include "ui/screens/social/community/friend_status.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/social/tests/other_player.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using schema::TRpcMethod;
using SlotType = FriendGroup::Slot::Type;

// Begins each test in the middle of the game, and holds the steps that most of the party tests
// need. Helpers that return void may use ASSERT, but that ends only the helper; a test that can't
// go on without the result wraps the call in ASSERT_NO_FATAL_FAILURE.
struct FriendsTest : ScreenTest {
  FriendsTest() {
    StartMidGame();
    Pass(1);
  }

  // The other player asks and the game accepts, so both sides of the friendship go through the
  // server. The answer alone isn't enough: the list is replaced a little later, and tests that use
  // the friend's entry right away would get null. It returns a value, so it can check only with
  // EXPECT.
  std::unique_ptr<OtherPlayer> NewFriend() {
    auto other = OtherPlayer::Join();
    other->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
    FriendList::AnswerInvite(other->id, true);
    EXPECT_TRUE(FramesUntil([&] { return FriendList::GetFriendByProfileId(other->id) != nullptr; }));
    return other;
  }

  // For taps whose effect depends on an answer: it returns once no call is pending, plus half a
  // second for screens to open or close. It can't be used while the server is on hold, because the
  // answer that it waits for wouldn't come; such tests use Click.
  void Use(std::string_view control) {
    Click(control);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(0.5f);
  }

  // Needs the open popup. It sets the field's text directly, so whatever an earlier search has
  // left there is replaced.
  void Search(const std::string& tag) {
    Find("FindPlayerPopup.inputField")->Get<TextInput>()->SetText(tag);
    Use("FindPlayerPopup.submitBtn");
  }

  // The host makes his party first, because an invitation needs one to lead to. It doesn't wait
  // for the popup, since some tests want the invitation to arrive while something else is open.
  static void InviteBy(OtherPlayer& host) {
    host.Call<TRpcMethod::group_create>(
        {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
    host.Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
  }

  // Takes the whole way of an invited player: the popup, the tap on yes, and the push that puts
  // the host into the client's party. The second before the tap matters, as a popup that has only
  // just opened may ignore taps. Afterwards the player is a guest, and the host leads.
  void JoinPartyOf(OtherPlayer& host) {
    InviteBy(host);
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
    Pass(1);
    Use("LeagueGroupInvitePopup.yesBtn");
    ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host.id); }));
  }

  // The control has to exist, as the result of Find is used unchecked. Conditions that wait for a
  // toast therefore call Find on its label first.
  static std::string TextOf(std::string_view control) { return Find(control)->Get<Label>()->PlainText(); }
  static FriendGroup& Party() { return *FriendGroup::Instance(); }

  // The kinds alone, in the order of the slots, so that a test can compare the whole party at
  // once.
  static std::vector<SlotType> SlotTypes() {
    std::vector<SlotType> types;
    for (const FriendGroup::Slot& slot : Party().GetSlots()) types.push_back(slot.type);
    return types;
  }
};

TEST_F(FriendsTest, FindsAPlayerByTagBecomesFriendsAndPartsAgain) {
  const auto other = OtherPlayer::Join();
  Use("WidgetsTopInfoController.btnCommunity");
  Use("CommunityScreen.friendListEmpty");
  // The text reaches the field only if the popup has given it the focus by itself. The next frame
  // lets the input be read before the button is pressed.
  Input::PushText("NOBODY");  // without a tap into the field
  Frames(1);
  Use("FindPlayerPopup.submitBtn");
  EXPECT_TRUE(Find("FindPlayerPopup.notFoundNote")->IsActiveInHierarchy());
  Search(other->tag);
  Use("FindPlayerPopup.acceptButton");
  // The request has to arrive at the other player before he can confirm it.
  ASSERT_TRUE(other->Sees([&] { return bool(other->friendship.friendship); }));
  other->Call<TRpcMethod::confirm_friend_request>({.initiatorProfileId = FriendList::PlayerId()});
  // The header counts friends only, although the rows below also include the player. That is why
  // one friend gives "Friends (1)" but stands in row [1].
  ASSERT_TRUE(FramesUntil([] { return TextOf("CommunityScreen.friendListHeader") == "Friends (1)"; }));
  Pass(0.5f);

  Use("CommunityScreenFriendListItem.contextMenuBtn[1]");  // the player has more trophies
  Find("UIContextMenu.content")->GetInChildren<Button>()->Click();
  ASSERT_TRUE(FramesUntil(&FriendProfilePopup::IsActive));
  Pass(0.5f);
  Use("FriendProfilePopup.removeButton");
  Use("WarningPopup.okBtn");
  // No further wait is needed: Use has returned after the server's answer, and by then the page
  // must have been rebuilt. The other player learns of it by a push, so the next check does wait.
  EXPECT_EQ(TextOf("CommunityScreen.friendListHeader"), "Friends (0)");
  EXPECT_TRUE(other->Sees([&] { return other->friendship.type == schema::TFriendEventType::remove; }));
}

TEST_F(FriendsTest, MarksARequestUntilItIsSeenAndAcceptsIt) {
  Use("WidgetsTopInfoController.btnCommunity");
  const auto other = OtherPlayer::Join();
  other->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
  // The community screen was open before the request came, so this also shows that a push updates
  // the open page.
  ASSERT_TRUE(FramesUntil([] { return Find("CommunityScreen.inviteListNotification")->IsActive(); }));
  Use("ToggleBaseGroup.toggles[1]");
  // Seeing the request is enough to clear the mark; it is still unanswered here and is accepted
  // only in the next step.
  EXPECT_FALSE(FriendList::Instance()->HaveUnreadInvites());
  Use("CommunityScreenInviteListItem.acceptButton");
  EXPECT_EQ(FriendList::GetFriendsList().size(), 1u);
  EXPECT_TRUE(Find("CommunityScreen.inviteListEmpty")->IsActiveInHierarchy());
}

TEST_F(FriendsTest, QuickTapsDeclineOneRequestAndSteadyOnesTheNextOnceItCouldBeSeen) {
  const auto one = OtherPlayer::Join(), another = OtherPlayer::Join();
  for (const auto& player : {one.get(), another.get()})
    player->Call<TRpcMethod::add_to_friends>({.targetProfileId = FriendList::PlayerId()});
  Use("WidgetsTopInfoController.btnCommunity");
  Use("ToggleBaseGroup.toggles[1]");
  ASSERT_TRUE(FramesUntil([] { return FriendList::GetInvitesList().size() == 2; }));
  Pass(0.5f);
  // The point is taken once and kept. When a request is declined, the next one moves up under the
  // same point, which is just what a player who taps quickly would hit.
  const Vec2 decline = NamedControls::TapPoint("CommunityScreenInviteListItem.declineButton");
  // Each case holds the pause after a tap, the number of taps and the requests that remain. Eight
  // taps 0.15 seconds apart take two requests down to 1, since the row that moves up ignores taps
  // that follow so closely. Two taps 0.3 seconds apart then take that 1 to 0. The first case names
  // std::tuple so that the second can be given in bare braces.
  for (const auto& [pause, taps, left] : {std::tuple(0.15f, 8, 1u), {0.3f, 2, 0u}}) {
    for (int tap = 0; tap < taps; tap++, Pass(pause)) Tap(decline);
    EXPECT_TRUE(FramesUntil([&] { return FriendList::GetInvitesList().size() == left; }, 2));
  }
}

TEST_F(FriendsTest, QuickTapsDeclineOneInvitation) {
  const auto host = NewFriend(), another = NewFriend();
  // In the second round the first popup is already on top, so the wait ends at once and the pause
  // is what lets the second invitation arrive behind it.
  for (const auto& friendly : {host.get(), another.get()}) {
    InviteBy(*friendly);
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
    Pass(0.5f);
  }
  // Read from the screen instead of assuming whose invitation is shown first. Four taps within
  // about 0.6 seconds must close only this one: the popup is still there afterwards, but with
  // another name.
  const std::string first = TextOf("LeagueGroupInvitePopup.playerName");
  const Vec2 decline = NamedControls::TapPoint("LeagueGroupInvitePopup.noBtn");
  for (int tap = 0; tap < 4; tap++, Pass(0.15f)) Tap(decline);
  ASSERT_TRUE(ScreensByName::IsTop("LeagueGroupInvitePopup"));
  EXPECT_NE(TextOf("LeagueGroupInvitePopup.playerName"), first);
}

TEST_F(FriendsTest, AcceptsTheInvitationThatHeSeesAndNotTheNextOne) {
  const auto host = NewFriend(), another = NewFriend();
  // The trophies tell the two apart: the text "600" proves that the popup shows the host before
  // the second invitation comes.
  host->Call<TRpcMethod::cheat_add>({.itemId = "LeagueTrophies#600"});
  InviteBy(*host);
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
  EXPECT_TRUE(FramesUntil([] { return TextOf("LeagueGroupInvitePopup.trophy") == "600"; }));
  // Arrives while the first popup is open. Had it replaced what the popup refers to, the tap on
  // yes would lead into the wrong party.
  InviteBy(*another);
  Pass(1);
  Use("LeagueGroupInvitePopup.yesBtn");
  EXPECT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
  ASSERT_TRUE(ScreensByName::IsTop("LeagueGroupInvitePopup"));
  Pass(1);
  // The second invitation is shown after the first was accepted. Declining it uncovers the league
  // screen, so the party that he has joined stays in view.
  Use("LeagueGroupInvitePopup.noBtn");
  EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
}

TEST_F(FriendsTest, SkipsAForeignRecordAndOpensNoProfileOfAnUnknownPlayer) {
  const auto record = [](schema::Bytes target) {
    return std::make_shared<schema::TFriendship>(
        schema::TFriendship{.initiator = schema::Bytes{1}, .target = target});
  };
  // The first record names the players {1} and {2}, neither of them this one, so it is skipped
  // with one logged error. The second has the player as its target and becomes a request. One bad
  // record must not cost the rest of the list.
  FriendList::SetList({record({2}), record(FriendList::PlayerId())});
  EXPECT_EQ(log.Take("Cannot get friend profile"), 1);
  EXPECT_EQ(FriendList::GetInvitesList().size(), 1u);

  // The server doesn't know this id and answers with a null preview. The popup must stay out of
  // the stack, as it would have nothing to show.
  FriendProfilePopup::Open(schema::Bytes{1});
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  EXPECT_FALSE(FriendProfilePopup::InStack());
}

TEST_F(FriendsTest, SaysHowLongAgoAFriendWasSeen) {
  const Ref<SceneObject> label = Copy(Resources::LoadTemplate("ui/social/friend_status"));
  constexpr int hour = 3600, day = 24 * hour;
  // The ages are in seconds, and units are rounded down: 25 hours give "1 day ago", and 2 days and
  // 5 hours give "2 days ago". 50 seconds still count as online, while 61 are the first case with
  // a minute. From 91 days on, the text no longer counts.
  const std::pair<int, const char*> cases[] = {{50, "online"},
                                               {61, "1 min ago"},
                                               {hour + 60, "1 hour ago"},
                                               {25 * hour, "1 day ago"},
                                               {2 * day + 5 * hour, "2 days ago"},
                                               {91 * day, ">3 months ago"}};
  for (const auto& [seconds, text] : cases) {
    label->Get<CommunityScreenFriendStatus>()->Setup(UnbiasedTime::ToUnixSeconds() - seconds, false);
    EXPECT_EQ(label->Get<Label>()->PlainText(), text);
  }
}

TEST_F(FriendsTest, LinkingFacebookGoesOnWithTheAccountThatItKnows) {
  FakeSocialProvider::Install(schema::TSocialNetworkType::Facebook);
  const auto other = OtherPlayer::Join();
  // The account is tied to the other player before the settings offer the link, so the game finds
  // it taken and has to change over to that player's profile instead of linking its own. The tag
  // at the end tells which profile is loaded.
  other->Call<TRpcMethod::bind_socnet>({.type = schema::TSocialNetworkType::Facebook, .id = "me"});
  SettingsPopup::Show();
  Pass(0.5f);
  Click("UITabs.tabs[2]");
  Pass(1);
  Click("SettingsPopup_Account.facebookButton");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("CoppaScreenV4"); }));  // of the new account
  EXPECT_EQ(*Profile::Instance()->profile.playerTag, other->tag);
}

TEST_F(FriendsTest, InvitesToAPartyAndKicks) {
  using enum SlotType;
  const auto guest = NewFriend(), silent = NewFriend();
  EXPECT_EQ(SlotTypes(), (std::vector{PlayerInfo, Empty, Empty, Empty}));
  // Both taps come before the game server has made the party.
  const FriendList::ItemPtr invited[] = {FriendList::GetFriendByProfileId(guest->id),
                                         FriendList::GetFriendByProfileId(silent->id)};
  for (const FriendList::ItemPtr& item : invited) Party().SendInvite(item);
  for (const FriendList::ItemPtr& item : invited)
    ASSERT_TRUE(FramesUntil([&] { return Party().InviteFor(*item).has_value(); }));
  // The guest needs the id of the party from his invitation to accept it, so it must have reached
  // him first.
  ASSERT_TRUE(guest->Sees([&] { return guest->invitation.groupId.IsSet(); }));
  Use("WidgetsTopInfoController.btnCommunity");  // which stays open while the guest joins
  guest->Call<TRpcMethod::group_accept_invite>(
      {.groupId = guest->invitation.groupId, .gameServerVersion = "1.240"});
  ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(guest->id); }));
  // The guest takes the second slot, and the friend who hasn't answered moves on to the third. An
  // open invitation counts towards the size: two members and one invited make 3.
  EXPECT_EQ(SlotTypes(), (std::vector{PlayerInfo, PlayerInfo, SentInvite, Empty}));
  EXPECT_EQ(Party().GetGroupSize(), 3);
  EXPECT_TRUE(Party().ThisPlayerIsOwner());

  // The entry is looked up anew in each frame, because every push replaces the list; a pointer
  // kept from before would not show the group. The menus below are built from this state, so they
  // are opened only once it is there.
  ASSERT_TRUE(
      FramesUntil([&] { return bool(FriendList::GetFriendByProfileId(guest->id)->friendship.group); }));
  Pass(0.5f);
  for (const char* row : {"[1]", "[2]"}) {
    Use(std::string("CommunityScreenFriendListItem.contextMenuBtn") + row);
    EXPECT_EQ(Find("UIContextMenu.content")->GetAllInChildren<Button>().size(), 1u) << "no team to join";
    world.FindAny<UIContextMenu>()->Hide();
  }
  // The community screen has been open since before the guest joined, so its first row must take
  // the new name from the change alone.
  server::SetName({.name = "Newer"});  // as the settings do over this page
  EXPECT_TRUE(FramesUntil([] { return TextOf("CommunityScreenFriendListItem.ingameNameLabel") == "Newer"; }));

  constexpr auto ready = FriendGroup::ReadyState::league_screen_ready;
  Party().SetReady(ready);
  // The guest may as well be ready on the reward of his last race.
  for (const auto guests : {FriendGroup::ReadyState::result_screen_ready, ready}) {
    guest->Call<TRpcMethod::group_set_ready>({.gameServerVersion = "1.240", .state = guests});
    ASSERT_TRUE(FramesUntil(
        [&] { return Party().GetSlots()[1].playerInfo->state == guests && Party().ReadyToStartMatch(); }));
  }
  // Taking readiness back works at once, without waiting for the server. Giving it again counts
  // only after the answer, which is why the check after the next call waits.
  Party().SetReady(FriendGroup::ReadyState::league_screen);
  EXPECT_FALSE(Party().ReadyToStartMatch()) << "it would race before the answer is there";
  Party().SetReady(ready);
  ASSERT_TRUE(FramesUntil([] { return Party().ReadyToStartMatch(); }));

  Party().OpenKickPopup(*Party().GetSlots()[1].playerInfo);
  Pass(0.5f);
  Use("WarningPopup.okBtn");
  EXPECT_TRUE(guest->Sees([&] { return guest->wasKicked; }));
  // The leader was ready to race with the guest; once the guest is gone, that no longer holds, and
  // his state must fall back.
  EXPECT_TRUE(FramesUntil([&] { return Party().GetMyInfo()->state != ready; }));
}

TEST_F(FriendsTest, JoinsAFriendsPartyOnceAPopupMayOpenAndLeavesIt) {
  const auto host = NewFriend();
  Use("WidgetsTopInfoController.btnCommunity");
  Use("CommunityScreenLeftPanel.searchByPlayerTagBtn");
  InviteBy(*host);
  // Use waits for the answer and half a second more, which leaves the invitation time to try to
  // open. It has to stay behind the search popup, where the player is still typing.
  Search("NOBODY");  // its answer comes after the invitation
  EXPECT_TRUE(Stack().IsTop<FindPlayerPopup>());

  Use("FindPlayerPopup.closeBtn");
  // Only now may the waiting invitation open, and the pause lets it appear before the tap.
  Pass(1);
  Use("LeagueGroupInvitePopup.yesBtn");
  ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
  EXPECT_EQ(Stack().Top()->Type().name, "LeagueScreenV4");
  EXPECT_FALSE(Party().ThisPlayerIsOwner());
  ASSERT_TRUE(host->Sees([&] { return host->group.players.size() == 2; }));

  Pass(1);
  Party().ShowLeaveGroupPopUp();
  Pass(0.5f);
  Use("WarningPopup.okBtn");
  // The client leaves its party as soon as the call is answered; the host hears of it by a push
  // and is then alone.
  EXPECT_FALSE(Party().IsCreated());
  EXPECT_TRUE(host->Sees([&] { return host->group.players.size() == 1; }));
}

// He appears as online before his game has asked for his friends.
TEST_F(FriendsTest, WhoeverHasOnlyJustStartedHearsWhatAFriendAsks) {
  const auto other = NewFriend();
  // Clear raises nothing, so the game is as it would be before its first list has arrived: the
  // sender can't be found among the friends. The invitation must be shown all the same.
  FriendList::Clear();
  InviteBy(*other);
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
  Pass(1);
  Use("LeagueGroupInvitePopup.noBtn");

  Party().CreateGroup([] {});
  ASSERT_TRUE(FramesUntil([] { return Party().IsCreated(); }));
  // Cleared once more, because the list may have been loaded since. This time the other player
  // asks to be let in, which needs the party created just before.
  FriendList::Clear();
  other->Call<TRpcMethod::group_request>({.player = FriendList::PlayerId(), .gameServerVersion = "1.240"});
  EXPECT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupRequestPopup"); }));
}

TEST_F(FriendsTest, AMutedFriendsNextInvitationIsDroppedEvenIfItWaitsAlready) {
  const auto host = NewFriend();
  InviteBy(*host);
  // The host already has his party, so he only repeats the invitation. It waits behind the first
  // one, and muting must drop both: otherwise the second popup would cover the garage.
  host->Call<TRpcMethod::group_invite>({.player = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
  Pass(1);
  Use("LeagueGroupInvitePopup.muteBtn");
  EXPECT_TRUE(ScreensByName::IsTop("GarageScreen"));
}

TEST_F(FriendsTest, AnInvitationToThePartyThatHeHasReachedOtherwiseGoes) {
  const auto host = NewFriend();
  ScreensByName::Push("LeagueScreenV4");
  // The shop lies over the league screen, so that the test can tell going back to the page of the
  // party from merely closing the popup.
  ScreensByName::Push("ShopScreenWithTabs");
  InviteBy(*host);
  // The player asks for the same party that he is invited to. When the host accepts this request,
  // the open invitation has lost its purpose and must go by itself, and the shop with it.
  FriendGroup::AskToJoinTo(host->id);
  ASSERT_TRUE(FramesUntil([] {
    return ScreensByName::IsTop("LeagueGroupInvitePopup") && !NetworkServiceManager::IsAwaitingServer();
  }));
  host->Call<TRpcMethod::group_accept_request>({.player = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
  EXPECT_FALSE(ScreensByName::InStack("LeagueGroupInvitePopup"));
  EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
  EXPECT_TRUE(Find("WidgetsTopInfoController.btnCommunity")->IsActiveInHierarchy())
      << "the shop's top bar has stayed";
}

TEST_F(FriendsTest, WhoeverIsLetInWhileHeLooksAtHisFriendsIsLedToThePartyOnceNoPopupIsOpen) {
  const auto host = NewFriend();
  ScreensByName::Push("LeagueScreenV4");
  Party().CreateGroup([] {});  // as for a friend who didn't answer
  ASSERT_TRUE(FramesUntil([] { return Party().IsCreated(); }));
  Use("WidgetsTopInfoController.btnCommunity");
  host->Call<TRpcMethod::group_create>(
      {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
  // The player leads a party of his own while he asks for the host's, so being let in also means
  // changing parties.
  FriendGroup::AskToJoinTo(host->id);
  FriendProfilePopup::Open(host->id);
  ASSERT_TRUE(FramesUntil(&FriendProfilePopup::IsActive));
  host->Call<TRpcMethod::group_accept_request>({.player = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
  // Time for a wrong jump. The player is in the party by now, but the profile is still open and
  // must stay on top until he closes it.
  Pass(1);
  EXPECT_TRUE(Stack().IsTop<FriendProfilePopup>());
  Use("FriendProfilePopup.closeButton");
  EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
}

TEST_F(FriendsTest, AMembersFriendWhoIsAStrangerToTheLeaderCanBeLetIn) {
  const auto member = NewFriend(), stranger = OtherPlayer::Join(), next = OtherPlayer::Join();
  for (const auto& player : {stranger.get(), next.get()}) {
    // These friendships are made among the other players only; the leader's own list doesn't hold
    // the stranger or the next one.
    player->Call<TRpcMethod::add_to_friends>({.targetProfileId = member->id});
    member->Call<TRpcMethod::confirm_friend_request>({.initiatorProfileId = player->id});
  }
  const FriendList::ItemPtr invited = FriendList::GetFriendByProfileId(member->id);
  Party().SendInvite(invited);
  ASSERT_TRUE(FramesUntil([&] { return Party().InviteFor(*invited).has_value(); }));
  ASSERT_TRUE(member->Sees([&] { return member->invitation.groupId.IsSet(); }));
  member->Call<TRpcMethod::group_accept_invite>(
      {.groupId = member->invitation.groupId, .gameServerVersion = "1.240"});

  for (const char* page : {"LeagueScreenV4", "LeagueGroupSelectFriendToInvite"}) ScreensByName::Push(page);
  // The request is addressed to the member, but the popup opens for the leader, who decides for
  // the party.
  stranger->Call<TRpcMethod::group_request>({.player = member->id, .gameServerVersion = "1.240"});
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupRequestPopup"); }));
  next->Call<TRpcMethod::group_request>({.player = member->id, .gameServerVersion = "1.240"});
  Pass(1);
  const auto preview = stranger->Call<TRpcMethod::get_profile_preview>({.targetProfileId = stranger->id});
  // The leader's list can't supply the name, so the popup has to load the profile. The stranger's
  // own preview gives the name to compare with. It also shows that the request that came later
  // hasn't taken the place of the first.
  EXPECT_EQ(TextOf("LeagueGroupRequestPopup.playerName"), NameText(preview.preview->generatedName));
  Use("LeagueGroupRequestPopup.yesBtn");
  EXPECT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(stranger->id); }));
  Pass(1);
  // Answers the next player's request. After that the page for choosing friends must be gone from
  // the stack, not just covered.
  Use("LeagueGroupRequestPopup.noBtn");
  EXPECT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));
  EXPECT_FALSE(ScreensByName::InStack("LeagueGroupSelectFriendToInvite"))
      << "he would find it on his way back";
}

// The lesson has a race of its own, which he would drive alone while his friend waits.
TEST_F(FriendsTest, ANewPlayerIsAskedAfterTheLeaguesLesson) {
  const auto host = NewFriend();
  Profile::Client().tutorialComplete = false;
  // Sets the flag of one feature and keeps the others. Together with the unfinished tutorial it
  // makes the lesson of the leagues pending.
  Profile::Client().newFeatureUnlocks.Edit() |= int32_t(Feature::Leagues);
  InviteBy(*host);
  Pass(1);
  Use("LeaguesButtonUnlockedView.button");
  Pass(1);
  EXPECT_TRUE(ScreensByName::IsTop("LeagueModeScreen"));
  // Ends the lesson without playing it. The invitation has been waiting since before the lesson
  // and comes up once the player is back in the garage.
  FeaturesLocker::ClearNewUnlock(Feature::Leagues);
  ScreensByName::PopTo("GarageScreen");
  Pass(1);
  EXPECT_TRUE(ScreensByName::IsTop("LeagueGroupInvitePopup"));
}

// He began it when he was left alone in his party. Whoever is in another lesson, or in none, stays where he is.
TEST_F(FriendsTest, AFriendWhoJoinsBreaksOffTheLeaguesLesson) {
  const auto guest = NewFriend();
  Party().CreateGroup([] {});
  ASSERT_TRUE(FramesUntil([] { return Party().IsCreated(); }));
  struct Case {
    bool isInLesson, isLeaguesLesson;
  };
  // The cases are in no lesson, in another lesson, and in that of the leagues. Only the last one
  // leads to the league screen, and it has to come last: both the open page and the feature's flag
  // would otherwise carry over into the next round.
  for (const auto& [isInLesson, isLeaguesLesson] :
       {Case{false, false}, Case{true, false}, Case{true, true}}) {
    server::GroupInvite({.player = guest->id});
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    LeagueManager::Instance()->SetTutorial(isInLesson);
    if (isLeaguesLesson) Profile::Client().newFeatureUnlocks.Edit() |= int32_t(Feature::Leagues);
    guest->Call<TRpcMethod::group_accept_invite>(
        {.groupId = Party().groupInfo->id, .gameServerVersion = "1.240"});
    ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(guest->id); }));
    EXPECT_EQ(ScreensByName::IsTop("LeagueScreenV4"), isLeaguesLesson);
    // The guest leaves so that he can be invited and join again in the next round.
    guest->Call<TRpcMethod::group_remove>();
    ASSERT_TRUE(FramesUntil([&] { return !Party().PlayerInTeam(guest->id); }));
  }
}

// On a slow line the answer comes when the player has gone on into a race.
TEST_F(FriendsTest, WhoeverHasAcceptedAnInvitationDrivesTheRaceThatHeHasBegun) {
  const auto host = NewFriend();
  for (const bool isRacing : {false, true}) {
    InviteBy(*host);
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueGroupInvitePopup"); }));
    Pass(1);
    // Holds the answer back, so that the race begins between the tap on yes and the moment when
    // the player is in the party.
    SetServerOnHold(true);
    Click("LeagueGroupInvitePopup.yesBtn");
    RaceStarter::StartLocalRace(LeagueSlotManager::GetRaceEventForSlot(1));
    // In the first round this is true at once, and the answer is let through while the race is
    // still loading. In the second it waits until the race exists. Both moments must leave the
    // race alone.
    ASSERT_TRUE(FramesUntil([&] { return !isRacing || Race::Instance(); }));
    SetServerOnHold(false);
    ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && LoadingSceneManager::IsLoaded(); }));
    Pass(1);
    EXPECT_FALSE(ScreensByName::InStack("LeagueScreenV4"));

    // The party page was put off, not lost: it opens as soon as the garage is back.
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueScreenV4"); }));
    Pass(1);
    Party().LeaveGroup();
    ASSERT_TRUE(FramesUntil([] { return !Party().IsCreated(); }));
    ScreensByName::PopTo("GarageScreen");
  }
}

TEST_F(FriendsTest, StaysInThePartyThroughAShortLossAndHearsWhenItWentOnWithoutHim) {
  log.Allow("call failed");  // what a page that has just opened asks for
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(JoinPartyOf(*host));
  Pass(1);  // the league screen has told that he isn't ready
  // Cuts the connection, runs what others do or see in the meantime, and connects again. It first
  // waits until no call is pending, so that the loss doesn't fall into the middle of one. The
  // frame after the cut lets the game notice it.
  const auto loseConnection = [&](const std::function<void()>& meanwhile) {
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    NetworkServiceManager::Instance()->Disconnect(false);
    Frames(1);
    meanwhile();
    NetworkServiceManager::Instance()->Connect();
  };
  const auto isReady = [] {
    return Party().GetMyInfo()->state == FriendGroup::ReadyState::league_screen_ready;
  };
  Party().SetReady(FriendGroup::ReadyState::league_screen_ready);
  ASSERT_TRUE(FramesUntil(isReady));
  loseConnection([&] {
    // The server keeps the player in the party but no longer counts him as ready. He joined last,
    // so he is the last of the two members.
    ASSERT_TRUE(
        host->Sees([&] { return host->group.players.size() == 2 && !*host->group.players->back()->ready; }));
  });
  ASSERT_TRUE(FramesUntil([&] { return !isReady(); }));  // as the others see it
  EXPECT_TRUE(Party().PlayerInTeam(host->id));

  ScreensByName::PopTo("GarageScreen");
  // Empties only the client's party; the server still has him in it. After the connection returns,
  // the client must learn of the party from the server and open its page.
  Party().Clear();  // as in a game that was started anew
  loseConnection([] {});
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueScreenV4"); }));
  EXPECT_TRUE(Party().PlayerInTeam(host->id));

  loseConnection([&] {  // for so long that the game starts anew from its first screens
    LoadingSceneManager::ShowDisconnectWindow();
    Frames(2);
  });
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueScreenV4"); }));
  EXPECT_TRUE(Party().PlayerInTeam(host->id));

  // The kick comes while he can't hear it. He finds out from what the server reports after he is
  // back, and is told with a toast.
  loseConnection([&] { host->Call<TRpcMethod::group_kick>({.playerId = FriendList::PlayerId()}); });
  ASSERT_TRUE(FramesUntil([] { return !Party().IsCreated(); }));
  EXPECT_TRUE(FramesUntil([] {
    return Find("ToastNotification.label") &&
           TextOf("ToastNotification.label") == "You are no longer in the party";
  }));
}

// The party's page covers the main menu before that has started.
TEST_F(FriendsTest, WhoeverComesBackToHisPartyHearsOfTheRaceThatHeLeft) {
  log.Allow("call failed");  // what a page that has just opened asks for
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(JoinPartyOf(*host));
  // Makes the game believe that a league race is running without driving one. The calls below
  // start a race on the server and end it with the id from the first answer, so that a result is
  // left for the player to hear of.
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::onRaceStart.SafetyInvoke();
  using Network = NetworkServiceManager;
  Network::Send<TRpcMethod::start_league_race>({.priority = schema::TStartLeaguePriority::offline})
      .OnResult([](const schema::TStartLeagueRaceResponse& race) {
        Network::Send<TRpcMethod::offline_end_race>({.raceId = race.raceId, .positionInTeam = 3});
      });
  ASSERT_TRUE(FramesUntil([] { return !Network::IsAwaitingServer(); }));
  Pass(1);
  // Nothing has told him of that race yet. The restart below is what makes the game ask for it.
  ASSERT_TRUE(ScreensByName::IsTop("LeagueScreenV4"));

  Network::Instance()->Disconnect(false);
  LoadingSceneManager::ShowDisconnectWindow();
  Frames(2);
  Network::Instance()->Connect();
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("MessageBox"); }));
  // The message lies over the party's page, so both the way back to the party and the news of the
  // race have worked. Closing it leads on to the reward.
  EXPECT_TRUE(ScreensByName::InStack("LeagueScreenV4"));
  Pass(2);  // the loading screen fades
  Use("MessageBox.closeBtn");
  EXPECT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeaguesRewardScreen_V2"); }));
}

TEST_F(FriendsTest, AGuestWhoPicksAnotherRaceReadsThatTheLeaderDoes) {
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(JoinPartyOf(*host));
  host->Call<TRpcMethod::group_race_change>({.groupRace = schema::TGroupRace{.slotIdx = 2}});
  // The guest's selection follows the leader's. The guest then tries to go in by the button of
  // another race, which must open the party's page with a note and not change the race.
  ASSERT_TRUE(FramesUntil([] { return LeagueManager::Instance()->GetSelectedSlot() == 2; }));
  ScreensByName::PopTo("GarageScreen");
  Use("LeaguesButtonUnlockedView.button");
  Pass(1);
  // The first tap takes its gift. The other slots have races without teams at some hours, which a party can't pick.
  for (int tap = 0; tap < 2 && !ScreensByName::IsTop("LeagueScreenV4"); tap++) Use("LeagueModeView.button");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("LeagueScreenV4"); }));
  ASSERT_TRUE(Find("ToastNotification.label"));
  EXPECT_EQ(TextOf("ToastNotification.label"), "Only your party's leader can choose the race");
}

TEST_F(FriendsTest, WhoeverIsLetInWhileHeDrivesIsLedToThePartyAfterHisRaceIfAnybodyWaitsThere) {
  const auto host = NewFriend();
  // In the first round the host leaves again while the player is still driving, so nobody waits
  // and he stays in the garage. In the second the host stays, and the league screen must be in the
  // stack after the race.
  for (const bool isAwaited : {false, true}) {
    // Made anew in each round, since the host has left his party at the end of the first.
    host->Call<TRpcMethod::group_create>(
        {.gameServerVersion = "1.240", .groupRace = schema::TGroupRace{.slotIdx = 1}});
    RaceStarter::StartLocalRace(LeagueSlotManager::GetRaceEventForSlot(1));
    ASSERT_TRUE(FramesUntil([] { return Race::Instance() && LoadingSceneManager::IsLoaded(); }));
    FriendGroup::AskToJoinTo(host->id);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    host->Call<TRpcMethod::group_accept_request>({.player = FriendList::PlayerId()});
    ASSERT_TRUE(FramesUntil([&] { return Party().PlayerInTeam(host->id); }));
    if (!isAwaited) host->Call<TRpcMethod::group_remove>();
    ASSERT_TRUE(FramesUntil([&] { return isAwaited || !Party().PlayerInTeam(host->id); }));
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    ASSERT_TRUE(FramesUntil([] { return ScreensByName::InStack("GarageScreen"); }));
    Pass(1);
    EXPECT_EQ(ScreensByName::InStack("LeagueScreenV4"), isAwaited);
    // The player is still in the party even when the host has gone, so he has to leave it before
    // the next round.
    Party().LeaveGroup();
    ASSERT_TRUE(FramesUntil([] { return !Party().IsCreated(); }));
  }
}

TEST_F(FriendsTest, WhoeverIsKickedWhileHeDrivesIsToldOnceHisRaceIsOver) {
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(JoinPartyOf(*host));
  RaceStarter::StartLocalRace(LeagueSlotManager::GetRaceEventForSlot(1));
  ASSERT_TRUE(FramesUntil([] { return Race::Instance() && LoadingSceneManager::IsLoaded(); }));
  host->Call<TRpcMethod::group_kick>({.playerId = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([] { return !Party().IsCreated(); }));
  // The client already knows that it has no party. The pause shows that the note is really held
  // back during the race and isn't just late.
  Pass(1);
  EXPECT_FALSE(Find("ToastNotification.label"));
  RaceEndController::SetRaceActive(false);  // as its result does
  Pass(0.5f);
  ASSERT_TRUE(Find("ToastNotification.label"));
  EXPECT_EQ(TextOf("ToastNotification.label"), "You are no longer in the party");
}

TEST_F(FriendsTest, WhoeverIsKickedWhileHisGameStartsIsToldInTheGarage) {
  log.Allow("call failed");  // what a page that has just opened asks for
  const auto host = NewFriend();
  ASSERT_NO_FATAL_FAILURE(JoinPartyOf(*host));
  NetworkServiceManager::Instance()->Disconnect(false);
  LoadingSceneManager::ShowDisconnectWindow();
  Frames(2);
  NetworkServiceManager::Instance()->Connect();
  // Waits for the moment between the new connection and the garage: the client has its answers,
  // but the check below makes sure that the garage isn't there yet. A kick at this point has no
  // screen to be shown on and must be kept until there is one.
  ASSERT_TRUE(FramesUntil([] {
    return !NetworkServiceManager::IsWaitingForConnection() && !NetworkServiceManager::IsAwaitingServer();
  }));
  ASSERT_FALSE(ScreensByName::InStack("GarageScreen"));
  host->Call<TRpcMethod::group_kick>({.playerId = FriendList::PlayerId()});
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("GarageScreen"); }));
  EXPECT_TRUE(FramesUntil([] {
    return Find("ToastNotification.label") &&
           TextOf("ToastNotification.label") == "You are no longer in the party";
  }));
  // The party's page was due to open after the start. The pause catches it if it still comes for a
  // party that no longer exists.
  Pass(1);
  EXPECT_TRUE(ScreensByName::IsTop("GarageScreen"));
}

TEST_F(FriendsTest, APartyBlocksTheTopBarOfAnOpenPageOnlyAsLongAsItLasts) {
  const auto host = NewFriend();
  const auto isBlocked = [] { return Find("WidgetsTopInfoController.blocker")->IsActiveInHierarchy(); };
  // Each page is tried in both directions: opened while the party lasts, then left for the garage,
  // where the bar must be free again, and opened once more to see the block go when the host
  // leaves.
  for (const char* page : {"LeaderboardsScreen", "ProfileScreen"}) {
    SCOPED_TRACE(page);
    JoinPartyOf(*host);
    ScreensByName::Push(page);
    EXPECT_TRUE(FramesUntil(isBlocked, 3));
    ScreensByName::PopTo("GarageScreen");
    EXPECT_TRUE(FramesUntil([&] { return !isBlocked(); }, 3));
    ScreensByName::Push(page);
    EXPECT_TRUE(FramesUntil(isBlocked, 3));
    host->Call<TRpcMethod::group_remove>();
    EXPECT_TRUE(FramesUntil([&] { return !isBlocked(); }, 3));
    ScreensByName::PopTo("GarageScreen");
    Party().LeaveGroup();
    ASSERT_TRUE(FramesUntil([] { return !Party().IsCreated(); }));
    Pass(1);
  }
}

}  // namespace

}  // namespace zr
