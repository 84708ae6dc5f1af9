/*
 * Registers ready-made openings of the social screens, so that each can be viewed in a known
 * state. An opening shows its screen, waits for the server where needed, and may replace the
 * friend list with invented people placed around the player's own trophies. The replacement goes
 * through the same FriendList that the screens read, so they draw it like real data.
 */
#include "foundation/time/unbiased_time.h"
#include "meta/leagues/league_manager.h"
#include "schema/enumerations/friends.h"
#include "server/facade/network_service_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/profile/token_info_popup.h"
#include "ui/screens/social/community/community_screen.h"
#include "ui/screens/social/community/find_player_popup.h"
#include "ui/screens/social/community/friend_profile_popup.h"

namespace zr {
namespace {

Routine AwaitServer() {
  // At least one frame passes before the first check, which gives a request time to begin.
  do co_await NextFrame();
  while (NetworkServiceManager::IsAwaitingServer());
}

// Six friends around the player's trophies, some of them close together, and two requests.
void MakeUpFriends() {
  const int cups = LeagueManager::Cups();
  // Each entry holds a name, the lead over the player's trophies and the seconds since last seen.
  // The times cover the wordings of the status: 0 is online, 300 is 5 minutes, 4000 is 1 hour,
  // 200000 is 2 days and 9000000 is 104 days, beyond the limit of 90.
  const std::tuple<const char*, int, int> people[] = {
      {"BraveComet7", 140, 0},       {"TurboLynx42", 40, 300},   {"NeonFalcon3", -90, 4000},
      {"SwiftOtter18", -95, 200000}, {"LuckyPiston9", -100, 20}, {"RapidMango55", 400, 9000000},
      {"WildRocket21", 0, 0},        {"IronPanda64", 70, 0}};
  std::vector<std::shared_ptr<schema::TFriendship>> records;
  for (const auto& [name, lead, secondsAway] : people) {
    const FriendList::ItemPtr item = FriendList::debug_GetRandomFriend();
    // The record is a copy of the random friend's friendship, so the changes below do not touch
    // the item it came from.
    schema::TFriendship& record =
        *records.emplace_back(std::make_shared<schema::TFriendship>(item->friendship));
    record.initiator = item->profileId;
    record.target = FriendList::PlayerId();
    record.generatedName = name;
    // A player with 50 trophies and a lead of -90 would give -40, which becomes 0.
    record.trophies = std::max(cups + lead, 0);
    record.lastOnline = UnbiasedTime::ToUnixSeconds() - secondsAway;
    // The size already includes this record, so the seventh and eighth become the open requests.
    if (records.size() > 6) record.state = schema::TFriendshipState::not_confirmed;
  }
  FriendList::SetList(records);
}

Routine OpenCommunity(int tab, bool hasFriends) {
  CommunityScreen::Show();
  co_await AwaitServer();
  // The invented list comes after the wait, or a late answer from the server could overwrite it.
  if (hasFriends) MakeUpFriends();
  NamedControls::Find(Format("ToggleBaseGroup.toggles[{0}]", tab))->Get<ToggleBase>()->HandlePointerClick();
}

Routine OpenRoad(int trophies) {
  MakeUpFriends();
  co_return ProfileScreen::OpenAndCenterOnTracker(trophies);
}

// The constant exists for its initialiser, which adds the examples when the program starts.
const bool socialExamplesAdded = AddScreenExamples({
    {"CommunityScreen", "", [] { return OpenCommunity(0, true); }},
    {"CommunityScreen", "requests", [] { return OpenCommunity(1, true); }},
    {"CommunityScreen", "empty", [] { return OpenCommunity(0, false); }},
    {"FindPlayer_PopUp", "", []() -> Routine { co_return FindPlayerPopup::Show(); }},
    {"PlayerProfile", "",
     []() -> Routine {
       FriendProfilePopup::Open(FriendList::PlayerId());
       co_await AwaitServer();
     }},
    {"ProfileScreen", "start", [] { return OpenRoad(0); }},
    {"ProfileScreen", "player", [] { return OpenRoad(LeagueManager::Cups()); }},
    {"VehicleTokenInfo_PopUp", "",
     []() -> Routine {
       TarnelTokenInfoPopup::Show(ScreenController::Instance().Top());
       co_await Seconds(2);
     },
     true},
});

}  // namespace

}  // namespace zr
