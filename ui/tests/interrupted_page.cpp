/*
 * Compares what the top page shows before and after an interruption, and taps through pages that
 * ignore the back key. A look is a sorted list of lines for texts, tappable controls and the state
 * of input, so two looks can be subtracted from each other. Each interruption has to bring the
 * player back by itself; the comparison then waits for the page to settle, drops the differences
 * that the table of known changes allows, and reports the rest.
 */
#include "ui/tests/interrupted_page.h"

#include <algorithm>
#include <iterator>

#include "foundation/containers/lists.h"
#include "foundation/upward/current_race.h"
#include "schema/types/groups.h"
#include "server/facade/network_service_manager.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/tests/screen_inspection.h"

namespace zr {
namespace {

constexpr int longestUnrest = 5;  // seconds in which a page comes to rest

// A row applies to every example whose name begins with its first field, and several rows may
// apply to one: CarListScreen_V4_event gets both the "notification" row and the "/carCardProto/"
// one. An empty part is found in any line and so excuses the whole page. The reason is for readers
// only.
struct KnownChange {
  std::string_view examples;  // how their names begin
  std::string_view part;      // of the lines that may differ; empty for all
  std::string_view reason;
};
constexpr KnownChange knownChanges[] = {
    {"LoadingScreen", "", "it goes when the next scene is there"},
    {"WaitPopupScreen", "", "it goes when the game server has answered"},
    {"MatchingScreen", "Hint: ", "the hints are drawn"},
    {"LootboxScreen", "tooltip", "a tooltip closes by itself"},
    {"UnpackScreen_V2", "", "the unpacking begins anew, because its scene has ended"},
    {"CongSc_CampaignResult_Marketing_won", "", "its rewards follow each other by themselves"},
    {"Seasons_RacePass_RewardSequence", "", "the leagues' page opens the box that it announces"},
    {"CarListScreen", "notification", "a car is new until it was shown"},
    {"CollectionsScreen_cards", "", "it shows cards only to whoever comes back from one"},
    {"ProfileScreen", "UIContextMenuSpawner", "it belongs to a friend on the road"},
    {"ProfileScreen", "oadmap", "the road is centred anew, and the game server knows none of the friends"},
    {"CommunityScreen", "", "nor of these"},
    {"FriendInviteTeam", "", "nor of these"},
    {"LeaguesScreen_V4_party", "", "the player has left the party"},
    {"LeaderboardScreen", "", "the party has taken the leagues' page, from which the ranking opens"},
    {"InboxPopUp_longestLetter", "", "the game server doesn't know this letter"},
    {"CongSc_ReceivingRewards_PopUp_city", "", "the example has painted it itself"},
    {"CarListScreen_V4_event", "/carCardProto/", "cards that have left the view stay until others need them"},
};

// Their ways on aren't a single tap on a control.
constexpr std::string_view needMoreThanATap[] = {
    "CoppaScreen",         // asks for an age first
    "KnownServers_PopUp",  // asks for an account first
    "ResultScreenV",       // leads on after its animations
    "UnpackScreen",        // the box itself is tapped
};

}  // namespace

// Without a page the look is empty. An index such as "[3]" is cut from a control's name, so
// entries of a list give equal lines; they are kept as duplicates, and their number still counts.
// The sorting is what set_difference needs later.
InterruptedPageTest::Look InterruptedPageTest::LookAtTop() {
  const Ref<BaseScreen> top = Stack().Top();
  if (!top) return {};
  Look look = ListTexts(top->Object());
  look.push_back(top->Name() + (top->AcceptInput() ? " takes input" : " takes no input"));
  for (const std::string& control : NamedControls::Tappable())
    look.push_back(control.substr(0, control.find('[')) + " can be tapped");
  std::ranges::sort(look);
  return look;
}

// Two looks a second apart must agree. As the first is compared with an empty one, a page that
// shows anything gets at least one second. After five seconds the latest look is returned even if
// the page still moves.
InterruptedPageTest::Look InterruptedPageTest::LookAtRest() {
  Look last, now = LookAtTop();
  for (int i = 0; i < longestUnrest && last != now; i++) {
    last = now;
    Pass(1);
    now = LookAtTop();
  }
  return now;
}

// A friend lets the player into his party long after the player has asked.
void InterruptedPageTest::GoToPartyAndBack() {
  const FriendGroup::Member player = FriendGroup::GetMyInitialStatus();
  player->owner = false;
  const schema::TGroupPlayerInfo host{.name = "Friend", .owner = true, .playerId = schema::Bytes{1}};
  schema::TGroupInfo party;
  party.groupRace = schema::TGroupRace{.slotIdx = 1};
  party.players.Edit() = {player, std::make_shared<schema::TGroupPlayerInfo>(host)};
  const Ref<BaseScreen> page = Stack().Top();
  // The event is raised here directly, with a party made up on the spot, in place of an answer
  // from the game server.
  NetworkServiceManager::onGroupChanged.SafetyInvoke(party);
  Pass(1.5f);  // the party's page may open a box that waits
  // The leave button exists only on the party's page. When that page hasn't come to the top, the
  // group is left by a direct call and there is nothing to go back from.
  if (Stack().Top() == page || !ScreensByName::IsTop("LeagueScreenV4"))
    return FriendGroup::Instance()->LeaveGroup();
  Click("LeagueGroupPlay.leaveBtn");
  ASSERT_TRUE(FramesUntil([] { return !FriendGroup::Instance()->IsCreated(); }));
  Pass(0.5f);
  PressBackKey();
}

void InterruptedPageTest::LoseConnection() {
  bool isSynchronised = false;
  const Living listener;
  // The handler is added before the reconnection starts, so that a very quick answer is noticed
  // too.
  GameServerLink::onSyncSuccess.Add(&listener, [&] { isSynchronised = true; });
  NetworkServiceManager::Instance()->ForceReconnect();
  ASSERT_TRUE(FramesUntil([&] { return isSynchronised; }));
}

void InterruptedPageTest::ExpectSameAfterInterruptions(const ScreenExample& example) {
  if (Upward<CurrentRace>::Get().IsRaceActive()) return;  // both wait for its end
  const std::pair<const char*, void (InterruptedPageTest::*)()> interruptions[] = {
      {"a friend's party", &InterruptedPageTest::GoToPartyAndBack},
      {"a lost connection", &InterruptedPageTest::LoseConnection}};
  Look before = LookAtRest();
  for (const auto& [name, interrupt] : interruptions) {
    // A fatal failure inside the step ends only that step, so it has to be checked here to stop
    // the whole comparison.
    ASSERT_NO_FATAL_FAILURE((this->*interrupt)());
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(1);
    // The page gets up to five more seconds to look as before, and the wait ends as soon as it
    // does.
    for (int i = 0; i < longestUnrest && LookAtTop() != before; i++) Pass(1);

    const Ref<BaseScreen> top = Stack().Top();
    EXPECT_TRUE(!top || top->AcceptInput()) << top->Name() << " takes no input after " << name;
    const Look after = LookAtTop();
    Look gone, added;
    // Duplicates are counted: three equal lines before and two after leave one line in gone.
    std::ranges::set_difference(before, after, std::back_inserter(gone));
    std::ranges::set_difference(after, before, std::back_inserter(added));
    for (const KnownChange& known : knownChanges)
      if (example.Name().starts_with(known.examples))
        for (Look* lines : {&gone, &added})
          std::erase_if(*lines, [&](const std::string& line) { return line.find(known.part) != line.npos; });
    if (!gone.empty() || !added.empty())
      ADD_FAILURE() << "After " << name << " this has gone:\n  " << Join(gone, "\n  ")
                    << "\nand this is new:\n  " << Join(added, "\n  ");
    // The next interruption is measured against what this one left, so a change is reported once
    // and under the right name.
    before = after;
  }
}

// The exceptions match by the beginning of the name: "ResultScreenV" covers ResultScreenV3 but not
// ResultScreenLastStanding.
void InterruptedPageTest::ExpectWayOn(const ScreenExample& example) {
  if (std::ranges::any_of(needMoreThanATap, [&](auto name) { return example.Name().starts_with(name); }))
    return;
  const Ref<BaseScreen> page = Stack().Top();
  std::vector<std::string> controls = NamedControls::Tappable();
  if (controls.empty()) return;  // it goes by itself
  // Taps go round the controls, 0, 1, 2, 0 and so on for three of them. The list is read anew
  // after each tap, since a tap may change what can be tapped. Leaving the page at any point is
  // success; 50 taps without that, or no controls left, is a failure.
  for (int tap = 0; tap < 50 && !controls.empty(); tap++) {
    Click(controls[size_t(tap) % controls.size()]);
    Pass(0.5f);
    if (!page || Stack().Top() != page) return;
    controls = NamedControls::Tappable();
  }
  ADD_FAILURE() << "No control leads on, and the back key doesn't either";
}

}  // namespace zr
