/*
 * Checks friendships and parties by playing several players against a test server, once with the
 * game's own client and otherwise with scripted players. Do expects a call to succeed and Refused
 * expects the given code, while Pushes takes out the events that have arrived since it was last
 * asked. Pass moves the clock, so waits of minutes or hours cost no real time. The steps within a
 * test build on one another, so their order matters.
 */
#include <thread>

#include "foundation/text/text.h"
#include "gameserver/calls/social/parties.h"
#include "gameserver/tests/device.h"
#include "gameserver/tests/server_test.h"
#include "schema/types/friends_calls.h"
#include "schema/types/groups.h"
#include "schema/types/groups_calls.h"
#include "schema/types/matchmaking.h"

namespace zr {
namespace {

using schema::TEventType;
using schema::TRpcMethod;

// Invitations and requests to join are accepted only between friends, so most party tests start
// from NewFriend.
class SocialTest : public ServerTest {
 protected:
  // Takes both halves, the request and the other side's confirmation, as one alone makes no
  // friendship.
  std::unique_ptr<TestPlayer> NewFriend() {
    auto other = Join();
    player->Do<TRpcMethod::add_to_friends>({.targetProfileId = other->id});
    other->Do<TRpcMethod::confirm_friend_request>({.initiatorProfileId = player->id});
    return other;
  }
};

// Each call that changes a party copies the list of all of them, which must stay cheap.
TEST(Parties, ACopySharesThePartiesThatItDoesNotChange) {
  Parties before;
  for (const char* account : {"one", "other"})
    before.all.push_back(std::make_shared<Party>(Party{.members = {{account}}}));
  // Copies only the pointers, so each party now has two owners. That makes EditOf clone "one"
  // before changing it, while "other" stays the very same object in both lists.
  Parties after = before;
  after.EditOf("one")->slot = 2;
  EXPECT_EQ(before.Of("one")->slot, 0);
  EXPECT_EQ(after.Of("one")->slot, 2);
  EXPECT_EQ(after.Of("other"), before.Of("other"));
}

// With the game's own client on both sides.
TEST_F(SocialTest, TwoClientsBecomeFriendsFormAPartyAndSeeEachOthersChanges) {
  // Keeps the latest event of each kind. The handlers capture `this`, so a Side has to stay where
  // it was constructed.
  struct Side {
    explicit Side(uint16_t port) : device(port) {
      device.client.RegisterEvent<TEventType::friend_>([this](auto& event) { friendship = event; });
      device.client.RegisterEvent<TEventType::group_invite>([this](auto& event) { invitation = event; });
      device.client.RegisterEvent<TEventType::group_changed>([this](auto& event) { group = event; });
    }
    // Events reach the handlers while the client is updated, so waiting means updating it until
    // the condition holds.
    bool Sees(const std::function<bool()>& condition) {
      return Until([this] { device.client.Update(0.016f); }, condition);
    }
    ClientDevice device;
    schema::TFriendEvent friendship;
    schema::TInviteEvent invitation;
    schema::TGroupInfo group;
  } host(server->Port());
  auto guest = std::make_unique<Side>(server->Port());

  std::string tag = guest->device.Call<TRpcMethod::sync>().profile->playerTag;
  // Lower case and a trailing space stand for a tag typed by hand, which has to be found all the
  // same.
  schema::Bytes found =
      host.device.Call<TRpcMethod::get_profile_preview>({.targetPlayerTag = ToLower(tag) + " "})
          .preview->profileId;
  host.device.Call<TRpcMethod::add_to_friends>({.targetProfileId = found});
  ASSERT_TRUE(guest->Sees([&] { return bool(guest->friendship.friendship); }));
  guest->device.Call<TRpcMethod::confirm_friend_request>(
      {.initiatorProfileId = guest->friendship.friendship->initiator});
  ASSERT_TRUE(host.Sees([&] { return host.friendship.type == schema::TFriendEventType::confirm; }));

  host.device.Call<TRpcMethod::group_create>();
  host.device.Call<TRpcMethod::group_invite>({.player = found});
  ASSERT_TRUE(guest->Sees([&] { return guest->invitation.groupId.IsSet(); }));
  guest->device.Call<TRpcMethod::group_accept_invite>({.groupId = guest->invitation.groupId});
  ASSERT_TRUE(host.Sees([&] { return host.group.players.size() == 2; }));

  // A profile with nothing but a fleet: saving it has to switch the current car, which the host
  // then sees in the group.
  schema::ClientProfile half;
  AddRow(half.fleet, {.cars = {"Gillrider_V01"}});
  guest->device.Call<TRpcMethod::cheat_add>({.itemId = "Gillrider_V01"});
  guest->device.Call<TRpcMethod::save>({.clientProfile = half});
  guest->device.Call<TRpcMethod::group_set_ready>(
      {.state = schema::TGroupPlayerReadyState::league_screen_ready});
  // Members are listed in the order in which they joined, so the guest is at 1, behind the host.
  EXPECT_TRUE(host.Sees(
      [&] { return host.group.players[1]->ready && host.group.players[1]->car == "Gillrider_V01"; }));
  host.device.Call<TRpcMethod::group_race_change>({.groupRace = schema::TGroupRace{.slotIdx = 2}});
  EXPECT_TRUE(guest->Sees([&] { return guest->group.groupRace->slotIdx == 2; }));

  // Destroying the client ends its connection. The guest is first shown as unready in his old
  // place, and is gone only once his half minute is over.
  guest = nullptr;
  EXPECT_TRUE(host.Sees([&] { return !host.group.players[1]->ready; }));
  Pass(std::chrono::hours(1));
  EXPECT_TRUE(host.Sees([&] { return host.group.players.size() == 1; }));
  // The hour that passed counts from the lost connection, not from when he was dropped from the
  // party.
  EXPECT_EQ(host.device.Call<TRpcMethod::get_friendlist>().friendList[0]->lastOnline, timestamp - 3600);
}

TEST_F(SocialTest, OnlyTheOneWhoWasAskedAnswers) {
  auto other = Join();
  player->Refused<TRpcMethod::add_to_friends>({.targetProfileId = player->id}, "invalid_target");
  player->Refused<TRpcMethod::add_to_friends>({.targetPlayerTag = "NOBODY"}, "invalid_target");
  EXPECT_FALSE(player->Do<TRpcMethod::get_profile_preview>({.targetPlayerTag = "NOBODY"}).preview);
  player->Do<TRpcMethod::add_to_friends>({.targetPlayerTag = other->tag});
  // A request that is still unanswered already counts as added, and its sender can't confirm it
  // himself.
  player->Refused<TRpcMethod::add_to_friends>({.targetProfileId = other->id}, "already_added");
  player->Refused<TRpcMethod::confirm_friend_request>({.initiatorProfileId = other->id}, "request_not_found");
  // The open request shows up in the list of the player who was asked, not in that of the sender.
  EXPECT_TRUE(player->Do<TRpcMethod::get_friendlist>().friendList.empty());
  EXPECT_EQ(other->Do<TRpcMethod::get_friendlist>().friendList.size(), 1u);
  EXPECT_TRUE(
      other->Do<TRpcMethod::decline_friend_request>({.initiatorProfileId = player->id}).friendList.empty());

  auto second = NewFriend();
  // The two rows are the player and his one friend; whoever declined isn't among them.
  EXPECT_EQ(player->Do<TRpcMethod::collections_leaderboard>().friendsLeaderboard.size(), 2u);
  // Either side can end a friendship, and it ends for both: the player is told, and finds nothing
  // left to remove.
  second->Do<TRpcMethod::remove_from_friends>({.friendProfileId = player->id});
  EXPECT_EQ(player->Pushes<TEventType::friend_>().back().type, schema::TFriendEventType::remove);
  player->Refused<TRpcMethod::remove_from_friends>({.friendProfileId = second->id}, "friend_not_found");
}

TEST_F(SocialTest, APartyHasFourPlacesAndOneLeader) {
  // With the player that makes five for four places, so one has to be turned away.
  std::unique_ptr<TestPlayer> friends[] = {NewFriend(), NewFriend(), NewFriend(), NewFriend()};
  auto& [first, second, third, fourth] = friends;
  std::string group = player->Do<TRpcMethod::group_create>().groupInfo->id;
  // The stranger stays connected until the end of this statement, so it is the missing friendship
  // that gets him refused.
  player->Refused<TRpcMethod::group_invite>({.player = Join()->id}, "wrong_player");
  first->Refused<TRpcMethod::group_accept_invite>({.groupId = group}, "no_invite");
  player->Refused<TRpcMethod::group_accept_request>({.player = first->id}, "wrong_player");
  first->Refused<TRpcMethod::group_request>({.player = player->id, .gameServerVersion = "0.1"},
                                            "wrong_version");

  player->Do<TRpcMethod::group_invite>({.player = first->id});
  // Longer than an invitation lasts, so the same answer now fails as it did before there was one.
  Pass(std::chrono::minutes(2));
  first->Refused<TRpcMethod::group_accept_invite>({.groupId = group}, "no_invite");

  // All four may ask, since a waiting request takes no place. Three are let in, which makes four
  // members, and the fourth is refused.
  for (auto& each : friends) each->Do<TRpcMethod::group_request>({.player = player->id});
  EXPECT_EQ(player->Pushes<TEventType::group_join_request>().size(), 4u);
  for (TestPlayer* each : {first.get(), second.get(), third.get()})
    player->Do<TRpcMethod::group_accept_request>({.player = each->id});
  player->Refused<TRpcMethod::group_accept_request>({.player = fourth->id}, "no_place");
  first->Refused<TRpcMethod::group_kick>({.playerId = second->id}, "no_rights");
  first->Refused<TRpcMethod::group_leader_change>({.playerId = first->id}, "no_rights");
  const auto choose = [](int slot) {
    return schema::TGroupRaceChangeRequest{.groupRace = schema::TGroupRace{.slotIdx = slot}};
  };
  // No track belongs to slot 999, whereas -1 is a valid choice that means no race yet.
  player->Refused<TRpcMethod::group_race_change>(choose(999), "failed");
  player->Do<TRpcMethod::group_race_change>(choose(-1));
  // A member can't start the search, but the leader can, and its result reaches the others as
  // well.
  first->Refused<TRpcMethod::start_matching>({}, "failed");
  player->Do<TRpcMethod::start_matching>();
  EXPECT_EQ(third->Pushes<TEventType::race_search_result>().size(), 1u);

  // Empties the events so far, so that the check after the kick sees only what came later.
  third->Pushes<TEventType::group_changed>();
  player->Do<TRpcMethod::group_kick>({.playerId = third->id});
  EXPECT_EQ(third->Pushes<TEventType::group_kicked>().size(), 1u);
  EXPECT_TRUE(third->Pushes<TEventType::group_changed>().empty());
  EXPECT_TRUE(first->Pushes<TEventType::group_kicked>().empty());
  // The kick has freed a place, so he may ask again. His request still waits after his account is
  // erased, which is why the answer is no_player and not wrong_player.
  third->Do<TRpcMethod::group_request>({.player = player->id});
  third->Do<TRpcMethod::forget_me>();
  player->Refused<TRpcMethod::group_accept_request>({.player = third->id}, "no_player");
  // The refusal had left the request waiting.
  player->Do<TRpcMethod::group_accept_request>({.player = fourth->id});

  // Leaves first, second and fourth, in this order, so first takes over. When his account is
  // erased, second is next.
  player->Do<TRpcMethod::group_remove>();
  schema::TGroupInfo rest = second->Pushes<TEventType::group_changed>().back();
  ASSERT_EQ(rest.players.size(), 3u);
  EXPECT_TRUE(rest.players[0]->owner && rest.players[0]->playerId == first->id);
  first->Do<TRpcMethod::forget_me>();
  rest = second->Pushes<TEventType::group_changed>().back();
  ASSERT_EQ(rest.players.size(), 2u);
  EXPECT_TRUE(rest.players[0]->owner && rest.players[0]->playerId == second->id);
}

TEST_F(SocialTest, WhoeverIsBackWithinHalfAMinuteIsStillInTheParty) {
  using schema::TGroupPlayerReadyState;
  // Short ticks let the server look for lost members while the test waits in real time. The player
  // joins again, on the server started here.
  Start({.tickInterval = std::chrono::milliseconds(10)});
  player = Join();
  auto mate = NewFriend();
  player->Do<TRpcMethod::group_create>();
  mate->Do<TRpcMethod::group_request>({.player = player->id});
  player->Do<TRpcMethod::group_accept_request>({.player = mate->id});
  // Asks for a fresh push and takes the last one, as older ones may have queued up before it.
  const auto party = [&] {
    player->Do<TRpcMethod::group_send_update>();
    return player->Pushes<TEventType::group_changed>().back();
  };
  const auto waitUntil = [&](const std::function<bool()>& condition) {
    return Until([] { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }, condition);
  };

  mate->Do<TRpcMethod::group_set_ready>({.state = TGroupPlayerReadyState::league_screen_ready});
  // A second login counts as a loss of the first connection, so he is unready although he was
  // never away.
  auto back = Join(mate.get());  // before the server has noticed the loss
  EXPECT_EQ(party().players[1]->state, TGroupPlayerReadyState::league_screen);
  back->Do<TRpcMethod::group_set_ready>({.state = TGroupPlayerReadyState::result_screen_ready});
  back.reset();
  ASSERT_TRUE(waitUntil([&] { return party().players[1]->state == TGroupPlayerReadyState::result_screen; }));
  // One second short of the limit. The minute after his return shows that the old deadline no
  // longer applies.
  Pass(std::chrono::seconds(29));
  back = Join(mate.get());
  Pass(std::chrono::minutes(1));
  EXPECT_EQ(party().players.size(), 2u);
  back.reset();
  // The half minute starts when the server notices the loss, which may be after the clock was
  // moved. Moving it again on each try makes sure that the deadline is passed in the end.
  EXPECT_TRUE(waitUntil([&] {
    Pass(std::chrono::seconds(31));
    return party().players.size() == 1;
  }));
}

}  // namespace
}  // namespace zr
