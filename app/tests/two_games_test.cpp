#include <thread>

#include "app/tests/game_process.h"
#include "foundation/settings/network_settings.h"
#include "meta/leagues/league_manager.h"
#include "platform/controls/button.h"
#include "race/net/session/u_network_players.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/cheats.h"
#include "schema/types/progress_calls.h"
#include "server/calls/account_calls.h"
#include "server/calls/developer_calls.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/tests/screen_driver.h"

// This test's world is one game, and a process that follows a script is the other. Both use only what a player can tap.
namespace zr {
namespace {

// The pixel is that of the first age below the middle of the open list.
constexpr std::string_view firstStart = R"(
  await CoppaScreenV4.ageDropdown
  tap CoppaScreenV4.ageDropdown
  wait 0.5
  touch 0 began 640 340
  wait 0.1
  touch 0 ended 640 340
  await CoppaScreenV4.acceptAgeAndPrivacyBtn
  tap CoppaScreenV4.acceptAgeAndPrivacyBtn
  wait GarageScreen
  wait 1
)";

class TwoGames : public ScreenTest {
 protected:
  void StartOther(std::string_view script) {
    folder.Write("script", script);
    other.emplace(std::vector<std::string>{"--undrawn", "--server", NetworkSettings::Instance().ServerUrl(),
                                           "--data", folder.Path() / "data", "--script",
                                           folder.Path() / "script"});
  }

  // By the wall clock, as the other game runs. The limit only ends a test that has failed.
  testing::AssertionResult Await(const std::function<bool()>& condition) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (!condition()) {
      if (other->Status().value_or(0) != 0 || std::chrono::steady_clock::now() > limit)
        return testing::AssertionFailure() << other->Output();
      std::this_thread::sleep_for(std::chrono::duration<double>(frameSeconds));
      world.Frame(frameSeconds);
    }
    return testing::AssertionSuccess();
  }
  testing::AssertionResult AwaitEnd() {
    return Await([this] { return other->Status() == 0; });
  }

  void Use(const std::string& control) {
    ASSERT_TRUE(Await([&] { return std::ranges::count(NamedControls::Tappable(), control) > 0; })) << control;
    Pass(0.5f);
    Click(control);
    Pass(0.5f);
  }

  // A script's lines for the same.
  static std::string Uses(std::initializer_list<std::string_view> controls) {
    std::string lines;
    for (const std::string_view control : controls)
      lines += Format("await {0}\nwait 0.5\nawait {0}\ntap {0}\n", control);
    return lines;
  }

  static FriendGroup& Party() { return *FriendGroup::Instance(); }

  // The other game's lines, which end when this player has accepted.
  static std::string AsksForFriendship() {
    return Uses({"WidgetsTopInfoController.btnCommunity", "CommunityScreen.friendListEmpty",
                 "FindPlayerPopup.inputField"}) +
           Format("type {0}\n", *Profile::Instance()->profile.playerTag) +
           Uses({"FindPlayerPopup.submitBtn", "FindPlayerPopup.acceptButton"}) +
           "await CommunityScreenFriendListItem.contextMenuBtn[1]\nsay befriended\n";
  }

  void AcceptFriend() {
    Use("WidgetsTopInfoController.btnCommunity");
    ASSERT_TRUE(Await([] { return Find("CommunityScreen.inviteListNotification")->IsActive(); }));
    Use("ToggleBaseGroup.toggles[1]");
    Use("CommunityScreenInviteListItem.acceptButton");
    ASSERT_TRUE(Await([] { return FriendList::GetFriendsList().size() == 1; }));
    // An invitation would cover the list in which the other game looks for its friend.
    ASSERT_TRUE(Await([this] { return other->Output().find("befriended") != std::string::npos; }));
  }

  void InviteAndWelcome(const schema::Bytes& guest) {
    Use("LeagueGroupPlayerCard.button");
    Use("LeagueGroupSelectFriendToInviteCard.inviteBtn");
    ASSERT_TRUE(Await([&] { return Party().PlayerInTeam(guest); }));
    while (Stack().Top()->Type().name != "LeagueScreenV4") Stack().PopScreen();
  }

  TemporaryFolder folder;
  std::optional<GameProcess> other;
};

TEST_F(TwoGames, ANewPlayerComesBackBecomesAFriendJoinsLeavesAndIsKicked) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  StartOther(firstStart);
  ASSERT_TRUE(AwaitEnd());

  // Its second start asks nothing.
  StartOther("wait GarageScreen\n" + AsksForFriendship() + Uses({"LeagueGroupInvitePopup.yesBtn"}) +
             "wait LeagueScreenV4\nwait 2\nback\n" +
             Uses({"WarningPopup.okBtn", "LeagueGroupInvitePopup.yesBtn"}) + "await MessageBox.closeBtn\n");
  ASSERT_NO_FATAL_FAILURE(AcceptFriend());
  const schema::Bytes guest = FriendList::GetFriendsList().front()->profileId;

  Stack().PopScreen();
  ScreensByName::Push("LeagueScreenV4");
  ASSERT_NO_FATAL_FAILURE(InviteAndWelcome(guest));
  ASSERT_TRUE(Await([&] { return !Party().PlayerInTeam(guest); }));
  ASSERT_NO_FATAL_FAILURE(InviteAndWelcome(guest));

  Party().OpenKickPopup(*Party().GetSlots()[1].playerInfo);
  Use("WarningPopup.okBtn");
  EXPECT_TRUE(Await([&] { return !Party().PlayerInTeam(guest); }));
  EXPECT_TRUE(AwaitEnd());  // with the notice that it was kicked
}

TEST_F(TwoGames, APartyGetsReadyAndRacesInOneTeam) {
  ASSERT_NO_FATAL_FAILURE(StartGame({"--race-servers", "1", "--search-time", "1"}));
  server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});
  Stack().PopScreen(Stack().ActiveScreenCount());  // whatever greets a new player
  StartOther(std::string(firstStart) + AsksForFriendship() +
             Uses({"LeagueGroupInvitePopup.yesBtn", "LeagueGroupPlay.readyBtn"}) +
             "race-time 1\nsay racing\nstandings\n");
  ASSERT_NO_FATAL_FAILURE(AcceptFriend());

  Stack().PopScreen();
  LeagueModeScreen::SelectMode({.index = 1});  // a new player has no other, and at any hour it is a team race
  ASSERT_NO_FATAL_FAILURE(InviteAndWelcome(FriendList::GetFriendsList().front()->profileId));
  Use("LeagueGroupPlay.readyBtn");
  if (ScreensByName::InStack("BeforeRacePopup")) Use("BeforeRacePopup.raceBtn");
  ASSERT_TRUE(Await(
      [&] { return UNetworkPlayers::IsAuth() && other->Output().find("racing") != std::string::npos; }));

  std::vector<ParticipantPtr> humans;
  for (const auto& player : UNetworkPlayers::Players())
    if (player->participant->IsHuman()) humans.push_back(player->participant);
  ASSERT_EQ(humans.size(), 2u);
  EXPECT_EQ(humans[0]->team, humans[1]->team);
  UNetwork::Shutdown();
}

}  // namespace
}  // namespace zr
