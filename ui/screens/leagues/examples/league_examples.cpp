/*
 * Registers example set-ups for the league screens, each a routine that brings one screen or popup
 * into a fixed state. The routines open the real screens, pause until no server answer is awaited,
 * and put made-up friends into the shared friend list where other players are needed. The party
 * example builds on the plain league example and then sends out a made-up group as a group change.
 */
#include "meta/leagues/league_manager.h"
#include "server/facade/network_service_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/leagues/home/league_promotion_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/info/league_info_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/leagues/party/league_group_friend_picker.h"
#include "ui/screens/leagues/party/league_group_popups.h"
#include "ui/screens/leagues/standings/leaderboards_screen.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {
namespace {

constexpr std::chrono::seconds invitationTime{45};

// Waits at least once before the first check, so a request made just before the call has time to
// count as awaited. With the check first, the loop could end before the request was noticed.
Routine AwaitLeagueServer() {
  do co_await Seconds(0.2f);
  while (NetworkServiceManager::IsAwaitingServer());
}

Routine OpenLeague() {
  LeagueManager::Instance()->UpdateStatus();
  co_await AwaitLeagueServer();
  LeagueModeScreen::Open();
  LeagueModeScreen::SelectMode({.index = 1});
  co_await AwaitLeagueServer();
}

// Three made-up friends who are online; gives the first one's id.
schema::Bytes MakeUpOnlineFriends() {
  std::vector<std::shared_ptr<schema::TFriendship>> records;
  for (const char* name : {"BraveComet7", "TurboLynx42", "NeonFalcon3"}) {
    const FriendList::ItemPtr item = FriendList::debug_GetRandomFriend();
    // Each record is a copy of a random friend's friendship, so the fields that aren't set below,
    // such as the trophies that the party reads, keep that friend's values.
    schema::TFriendship& record =
        *records.emplace_back(std::make_shared<schema::TFriendship>(item->friendship));
    // The friend is the initiator and the player the target. The return below relies on it: it
    // takes the initiator of the first record as the friend's id.
    record.initiator = item->profileId;
    record.target = FriendList::PlayerId();
    record.generatedName = name;
    record.lastOnline = UnbiasedTime::ToUnixSeconds();
  }
  FriendList::SetList(records);
  return *records.front()->initiator;
}

// The player leads a party with a member who is ready and one who is not.
Routine OpenLeagueWithParty() {
  using enum FriendGroup::ReadyState;
  co_await OpenLeague();
  MakeUpOnlineFriends();
  FriendGroup& party = *FriendGroup::Instance();
  // Read only after the made-up records have replaced the list, because member() below takes
  // entries 0 and 1 without a check of the size.
  const FriendList::Items friends = FriendList::GetFriendsList();
  const auto member = [&](size_t index, const char* car, FriendGroup::ReadyState state) {
    return std::make_shared<schema::TGroupPlayerInfo>(
        schema::TGroupPlayerInfo{.name = *friends[index]->friendship.generatedName,
                                 .trophies = int32_t(*friends[index]->friendship.trophies),
                                 .car = car,
                                 .playerId = friends[index]->profileId,
                                 .state = state});
  };
  schema::TGroupInfo group;
  group.groupRace = schema::TGroupRace{.slotIdx = 1};
  group.players.Edit() = {party.GetMyInfo(), member(0, "Gillrider_V01", league_screen_ready),
                          member(1, "Rattlecrag_V01", league_screen)};
  // Sent through the event for group changes, so its listeners take the made-up group in without a
  // real party on the server.
  NetworkServiceManager::onGroupChanged.SafetyInvoke(group);
  co_await AwaitLeagueServer();
}

// The constant is there for its initializer, which adds the examples during static initialization.
// Entries may share a screen's name and differ in the second text, as the two for LeaguesScreen_V4
// do.
const bool leagueExamplesAdded = AddScreenExamples({
    {"LeaguesScreen_V4Mode", "",
     []() -> Routine {
       LeagueModeScreen::Open();
       co_await Seconds(1);
     }},
    {"LeaguesScreen_V4", "", &OpenLeague},
    {"LeaguesScreen_V4", "party", &OpenLeagueWithParty},
    {"LeaderboardScreen", "",
     []() -> Routine {
       co_await OpenLeague();
       LeaderboardsScreen::Show();
     }},
    {"LeaguePromotionScreen", "",
     []() -> Routine {
       co_await OpenLeague();
       LeaguePromotionScreen::Open(true, "league_3", "league_2");
       co_await Seconds(2);
     }},
    {"LeagueInfoScreen", "",
     []() -> Routine { co_return LeagueInfoScreen::Show(LeagueManager::LeaguesCount() - 2); }},
    {"FriendInvitation_PopUp", "",
     []() -> Routine {
       // The friends are made up while the arguments are evaluated, so the inviter is in the
       // friend list before the popup opens.
       co_return LeagueGroupInvitePopup::Open({.inviterId = MakeUpOnlineFriends()},
                                              UnbiasedTime::Now() + invitationTime);
     }},
    {"RequestToJoinGroup_PopUp", "",
     []() -> Routine {
       co_return LeagueGroupRequestPopup::Open({.requestPlayerId = MakeUpOnlineFriends()},
                                               UnbiasedTime::Now() + invitationTime);
     }},
    {"FriendInviteTeam", "empty", []() -> Routine { co_return LeagueGroupSelectFriendToInvite::Show(); }},
    {"FriendInviteTeam", "",
     []() -> Routine {
       LeagueGroupSelectFriendToInvite::Show();
       co_await AwaitLeagueServer();
       // Comes after the wait, so an answer that was still awaited when the picker opened can't
       // replace the made-up list.
       MakeUpOnlineFriends();
       FriendGroup::UpdateState();
     }},
});

}  // namespace
}  // namespace zr
