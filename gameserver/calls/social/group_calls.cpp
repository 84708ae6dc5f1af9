/*
 * Answers the calls with which players form a party, invite or ask one another into it, and change
 * its leader, race or readiness, and keeps parties up to date as connections end or return and
 * time passes. A handler finds the caller's party in the server's memory and checks his rights and
 * the other side before it changes the party. The way into someone else's party is an approach,
 * which MakeApproach stores and TakeApproach removes before JoinParty runs. JoinParty and
 * LeaveParty do all moves between existing parties, and changes end in TellMembers.
 */
#include "gameserver/calls/races/races.h"
#include "gameserver/calls/social/parties.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/online/matchmaking.h"
#include "gameserver/store/friendships.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/groups.h"
#include "schema/types/groups_calls.h"

// Parties, which the client calls groups. After each change every member gets the whole group.

namespace zr {
namespace {

using schema::TEventType;
using schema::TGroupPlayerReadyState;
using schema::TRpcMethod;

// The version is text from the client that stays in memory and is pushed to other players, so
// CreateGroup refuses 33 bytes or more.
constexpr size_t longestVersion = 32;  // bytes

// Handlers use this even for plain lookups, since they compare Party pointers, and two lookups
// give the same address only within the same copy. EditOf may replace a shared party, so a pointer
// taken from Of before it can be out of date.
Parties& EditParties(Player& player) { return player.call.EditMemory<Parties>(); }

// As one of its members sees it: whoever has been called to a race without him isn't ready for the next one.
schema::TGroupInfo DescribeParty(Call& call, const Party& party, const Party::Member& viewer) {
  schema::TGroupInfo info{.gameServerVersion = party.version,
                          .id = party.id,
                          .groupRace = schema::TGroupRace{.slotIdx = party.slot}};
  for (const Party::Member& member : party.members) {
    Player* player = call.FindPlayer(member.account);
    if (!player) continue;  // the account was erased, and its connection is about to end
    const schema::TPlayerCar& car = CurrentCarOf(*player);
    // The flags are compared because a member who was called keeps his ready state during the
    // race. Say A and B were both called and B is back: setting himself unready clears his flag,
    // and getting ready again doesn't restore it. A is still ready and called, so B sees A as not
    // ready, and A sees B likewise.
    const bool isReady = member.IsReady() && member.isCalled == viewer.isCalled;
    AddRow(info.players, {.playerTag = player->profile.playerTag,
                          .name = player->Server().name,
                          .generatedName = player->Server().generatedName,
                          .icon = player->Server().iconId,
                          .trophies = int32_t(Held(*player, schema::TCashType::LeagueTrophies)),
                          .car = ToText(car.baseId),
                          .owner = member.account == party.leader,
                          .ready = isReady,
                          .playerId = ToBytes(member.account),
                          .state = isReady ? member.state : member.StateWithoutReady(),
                          .carLevel = UpgradesOf(*player, car.carModel).level,
                          .carStars = UpgradesOf(*player, car.carModel).stars});
  }
  return info;
}

// Needs a party obtained from EditOf, as CallMembers may set flags in it. With two members ready
// and neither called, both become called here; if one still has the flag from an earlier race,
// nobody is called until he has been unready.
void TellMembers(Call& call, Party& party) {
  party.CallMembers();
  for (const Party::Member& member : party.members)
    call.Push(member.account, TEventType::group_changed, DescribeParty(call, party, member));
}

}  // namespace

// The member who has been in the party longest takes over from a leader who leaves.
void LeaveParty(Call& call, const std::string& account) {
  // Looks through the read-only memory first, so that a player without a party doesn't cause a
  // copy for editing.
  if (!call.Memory<Parties>().Of(account)) return;
  Parties& parties = call.EditMemory<Parties>();
  Party& party = *parties.EditOf(account);
  // Comes before the erase, while he is still a member and Find can return him.
  if (party.Find(account).IsReady()) GiveUpRace(call, account);
  std::erase_if(party.members, [&](const Party::Member& member) { return member.account == account; });
  if (party.members.empty()) {
    // This destroys the party that `party` refers to, so nothing below may run in this case.
    std::erase_if(parties.all, [](const auto& other) { return other->members.empty(); });
    return;
  }
  // New members are appended, so the front one has been here longest. The leader has to be a
  // member, as JoinParty finds the party through him.
  if (party.leader == account) party.leader = party.members.front().account;
  TellMembers(call, party);
}

namespace {

// A connection lost at 1000 gives 1030. The place is given up only once the time is past that, so
// from 1031 on.
int32_t EndOfPatience(const Call& call) {
  constexpr int patience = 30;  // seconds
  return ToUnixTimestamp(call.now) + patience;
}

// The others hear only that he isn't ready, as most connections are back within seconds.
void AwaitMember(Call& call, const std::string& account) {
  // An erased account can't come back, so it leaves at once. Otherwise the place is kept and the
  // ready state goes back to its plain counterpart, league_screen_ready to league_screen for
  // example, which also clears isCalled.
  if (!call.Memory<Parties>().Of(account)) return;
  if (!call.FindPlayer(account)) return LeaveParty(call, account);
  Party& party = *call.EditMemory<Parties>().EditOf(account);
  Party::Member& member = party.Find(account);
  member.awaitedUntil = EndOfPatience(call);
  member.ChangeState(member.StateWithoutReady());
  TellMembers(call, party);
}

// Only ends the wait. He stays unready until he says otherwise, and nothing is pushed here, so a
// returning game gets the group by asking for an update.
void WelcomeBack(Call& call, const std::string& account) {
  if (call.Memory<Parties>().Of(account))
    call.EditMemory<Parties>().EditOf(account)->Find(account).awaitedUntil = 0;
}

// A game comes back to this server only after its race, so those who are in one are awaited until then.
void PartWithLostMembers(Call& call) {
  // The names are copied out first, because LeaveParty erases members and whole parties from the
  // lists that this loop walks. IsAway has to be tested too: the 0 of an online member lies before
  // any current time and would count as run out.
  std::vector<std::string> lost;
  for (const auto& party : call.Memory<Parties>().all)
    for (const Party::Member& member : party->members)
      if (member.IsAway() && member.awaitedUntil < ToUnixTimestamp(call.now)) lost.push_back(member.account);
  // Someone still racing gets another 30 seconds each time his wait runs out, so he is dropped
  // only at a check that finds him out of the race.
  for (const std::string& account : lost) {
    if (IsRacingOnline(call, account))
      call.EditMemory<Parties>().EditOf(account)->Find(account).awaitedUntil = EndOfPatience(call);
    else
      LeaveParty(call, account);
  }
}

// `leader` names the party, and is not the one who joins.
void JoinParty(Call& call, const std::string& account, std::string leader) {
  // Goes first because a player may be in one party at a time: Of returns the first match. It can
  // also remove his old party from the list or replace a shared one, so the new party is looked up
  // only afterwards.
  LeaveParty(call, account);
  Party& party = *call.EditMemory<Parties>().EditOf(leader);
  // Has to be read before he is added: he starts without isCalled, which would make the answer
  // false and leave a running search going.
  const bool maySearch = party.MaySearch();
  party.members.push_back({account});
  TellMembers(call, party);
  if (maySearch) StopSearches(call, party.leader);  // which would go on without him
}

// An approach that expires at 160 can still be answered at 160, but not at 161. The check on the
// read-only memory spares ticks with nothing to remove an edit.
void ExpireApproaches(Call& call) {
  auto hasExpired = [now = ToUnixTimestamp(call.now)](const Parties::Waiting& waiting) {
    return waiting.expiresAt < now;
  };
  if (std::ranges::any_of(call.Memory<Parties>().waiting, hasExpired))
    std::erase_if(call.EditMemory<Parties>().waiting, hasExpired);
}

// False when no such approach was waiting.
bool TakeApproach(Player& player, const Parties::Approach& approach) {
  // Expires old approaches itself, so one that has run out isn't accepted even if no tick came in
  // between. Party, account and direction must all match, so an invitation can't be answered as if
  // it were a request.
  ExpireApproaches(player.call);
  return std::erase_if(EditParties(player).waiting,
                       [&](const auto& waiting) { return waiting.approach == approach; });
}

// An equal approach is removed first, so asking twice leaves one entry with a fresh deadline
// rather than two.
void MakeApproach(Player& player, const Parties::Approach& approach) {
  TakeApproach(player, approach);
  EditParties(player).waiting.push_back(
      {approach, player.timestamp + player.prefabs.friends->inviteTimeoutSeconds});
}

// The friendship is looked up in the database only when the other player is online.
bool IsFriendOnline(Player& player, const std::string& other) {
  return player.call.IsOnline(other) && Friendships(player.call.database).AreFriends(player.id, other);
}

// Each member's game takes it over, and keeps it after leaving.
int32_t ChosenSlot(const Player& player, const schema::TGroupRace& race) {
  // Slots of 0 or below all become -1. The track itself isn't used; the lookup serves only as the
  // check.
  if (race.slotIdx < 1) return -1;      // none yet
  LeagueTrackOf(player, race.slotIdx);  // throws a Refusal for a slot that doesn't exist
  return race.slotIdx;
}

void CreateGroup(Player& player, const schema::TGroupCreateRequest& request,
                 schema::TGroupCreateResponse& reply) {
  if (request.gameServerVersion.size() > longestVersion) throw Refusal("No such version");
  // Comes before LeaveParty, so a slot that doesn't exist is refused before the old party is
  // touched.
  const int32_t slot = ChosenSlot(player, *request.groupRace);
  LeaveParty(player.call, player.id);
  // The random bits tell apart the parties that one player creates in turn, so an approach to an
  // earlier one doesn't match a later one.
  Party party{.id = Format("{0}-{1}", player.profile.playerTag, player.random.Bits()),
              .version = request.gameServerVersion,
              .leader = player.id,
              .slot = slot,
              .members = {{player.id}}};
  // Stores a copy, so the local party can still be described for the reply. Its creator is the
  // only member and learns of it from that reply, without a push.
  EditParties(player).all.push_back(std::make_shared<Party>(party));
  reply.groupInfo = DescribeParty(player.call, party, party.members.front());
}

// Any member may invite, not only the leader. A full party is refused here, but the place isn't
// reserved, so AcceptInvite checks again.
schema::TGroupInviteResponseCode Invite(Player& player, const schema::TGroupInviteRequest& request) {
  using enum schema::TGroupInviteResponseCode;
  std::string guest = AccountId(request.player);
  const Party* party = EditParties(player).Of(player.id);
  if (!party) return no_group;
  // `party` isn't null here, so a guest without a party can't compare equal to it.
  if (!IsFriendOnline(player, guest) || EditParties(player).Of(guest) == party) return wrong_player;
  if (party->IsFull()) return no_place;
  MakeApproach(player, {party->id, guest, true});
  player.call.Push(guest, TEventType::group_invite,
                   schema::TInviteEvent{.receiverId = request.player,
                                        .groupId = party->id,
                                        .gameServerVersion = party->version,
                                        .inviterId = ToBytes(player.id)});
  return ok;
}

schema::TGroupAcceptInviteResponseCode AcceptInvite(Player& player,
                                                    const schema::TGroupAcceptInviteRequest& request) {
  using enum schema::TGroupAcceptInviteResponseCode;
  // The caller's own id is part of the key, so only the invited player finds the invitation.
  if (!TakeApproach(player, {request.groupId, player.id, true})) return no_invite;
  const auto party = FindRecord(EditParties(player).all, &Party::id, *request.groupId);
  if (!party || party->IsFull()) return no_group;
  if (party->version != *request.gameServerVersion) return wrong_server_version;
  // Someone who got in by another way meanwhile, such as an accepted request, is answered with ok
  // and not added twice.
  if (EditParties(player).Of(player.id) != party.get()) JoinParty(player.call, player.id, party->leader);
  return ok;
}

// The friend who is asked may be any member, while the request goes to the leader, who needn't be
// a friend of the caller.
schema::TGroupRequestJoinResponseCode RequestToJoin(Player& player,
                                                    const schema::TGroupRequestJoinRequest& request) {
  using enum schema::TGroupRequestJoinResponseCode;
  std::string host = AccountId(request.player);
  if (!IsFriendOnline(player, host)) return wrong_player;
  const Party* party = EditParties(player).Of(host);
  if (!party) return no_group;
  if (EditParties(player).Of(player.id) == party) return wrong_player;
  if (party->IsFull()) return no_place;
  if (party->version != *request.gameServerVersion) return wrong_version;
  MakeApproach(player, {party->id, player.id, false});
  player.call.Push(party->leader, TEventType::group_join_request,
                   schema::TJoinRequestEvent{.requestPlayerId = ToBytes(player.id), .groupId = party->id});
  return ok;
}

schema::TGroupAcceptRequestResponseCode AcceptRequest(Player& player,
                                                      const schema::TGroupAcceptRequest& request) {
  using enum schema::TGroupAcceptRequestResponseCode;
  std::string guest = AccountId(request.player);
  const Party* party = EditParties(player).Of(player.id);
  if (!party || party->leader != player.id) return no_group;
  // Without a waiting request the leader can't pull anyone in. The guest may also have joined
  // through an invitation since he asked.
  if (!TakeApproach(player, {party->id, guest, false}) || EditParties(player).Of(guest) == party)
    return wrong_player;
  if (!player.call.IsOnline(guest)) return no_player;
  // Several requests can wait for the same place, so it is counted again at the moment of joining.
  if (party->IsFull()) return no_place;
  JoinParty(player.call, guest, player.id);
  return ok;
}

schema::TGroupRemoveResponseCode LeaveGroup(Player& player) {
  using enum schema::TGroupRemoveResponseCode;
  if (!EditParties(player).Of(player.id)) return no_group;
  LeaveParty(player.call, player.id);
  return ok;
}

schema::TGroupKickResponseCode Kick(Player& player, const schema::TGroupKickRequest& request) {
  using enum schema::TGroupKickResponseCode;
  std::string member = AccountId(request.playerId);
  const Party* party = EditParties(player).Of(player.id);
  if (!party) return no_group;
  if (party->leader != player.id) return no_rights;
  if (member == player.id || EditParties(player).Of(member) != party) return no_player;
  // Sent while `party` still points to the current state; LeaveParty may put a changed copy in its
  // place. The kicked player gets no group_changed, as he is no longer a member by then.
  player.call.Push(member, TEventType::group_kicked,
                   schema::TGroupKickedEvent{.playerId = request.playerId, .groupId = party->id});
  LeaveParty(player.call, member);
  return ok;
}

schema::TGroupSetReadyResponseCode SetReady(Player& player, const schema::TGroupSetReadyRequest& request) {
  using enum schema::TGroupSetReadyResponseCode;
  Party* party = EditParties(player).EditOf(player.id);
  if (!party) return no_group;
  if (party->version != *request.gameServerVersion) return wrong_version;
  Party::Member& member = party->Find(player.id);
  // Read before the change, because only a step from ready to unready gives up a race. Going from
  // one ready state to the other keeps both the race and isCalled.
  const bool wasReady = member.IsReady();
  member.ChangeState(request.state);
  TellMembers(player.call, *party);
  if (wasReady && !member.IsReady()) GiveUpRace(player.call, player.id);
  return ok;
}

// A game also asks for this when it is back after a lost connection. If its party's race was found meanwhile, it has to hear of
// that first, as it waits only until it hears that its player isn't ready any more.
schema::TGroupSendUpdateResponseCode SendGroupUpdate(Player& player) {
  using enum schema::TGroupSendUpdateResponseCode;
  // Taken for editing although the call only asks for news, since TellMembers may mark members as
  // called.
  Party* party = EditParties(player).EditOf(player.id);
  if (!party) return no_group;
  TellOfWaitingRaces(player.call, player.id);
  TellMembers(player.call, *party);
  return ok;
}

schema::TGroupRaceChangeResponseCode ChangeGroupRace(Player& player,
                                                     const schema::TGroupRaceChangeRequest& request) {
  using enum schema::TGroupRaceChangeResponseCode;
  Party* party = EditParties(player).EditOf(player.id);
  if (!party) return no_group;
  if (party->leader != player.id) return no_rights;
  // A refused slot throws before the assignment, so the party keeps its race. Members stay ready
  // through the change.
  party->slot = ChosenSlot(player, *request.groupRace);
  TellMembers(player.call, *party);
  return ok;
}

schema::TGroupLeaderChangeResponseCode ChangeLeader(Player& player,
                                                    const schema::TGroupLeaderChangeRequest& request) {
  using enum schema::TGroupLeaderChangeResponseCode;
  Party* party = EditParties(player).EditOf(player.id);
  if (!party) return no_group;
  if (party->leader != player.id) return no_rights;
  // A leader from outside would leave the party with nobody allowed to change it, and JoinParty
  // couldn't find it by its leader.
  if (EditParties(player).Of(AccountId(request.playerId)) != party) return no_player;
  party->leader = AccountId(request.playerId);
  TellMembers(player.call, *party);
  return ok;
}

// Initialising this array at program start registers the handlers and hooks; the values themselves
// aren't read.
[[maybe_unused]] const bool groupCalls[] = {
    Answer<TRpcMethod::group_create, CreateGroup>(),
    Answer<TRpcMethod::group_invite, Invite>(),
    Answer<TRpcMethod::group_accept_invite, AcceptInvite>(),
    Answer<TRpcMethod::group_request, RequestToJoin>(),
    Answer<TRpcMethod::group_accept_request, AcceptRequest>(),
    Answer<TRpcMethod::group_remove, LeaveGroup>(),
    Answer<TRpcMethod::group_kick, Kick>(),
    Answer<TRpcMethod::group_set_ready, SetReady>(),
    Answer<TRpcMethod::group_send_update, SendGroupUpdate>(),
    Answer<TRpcMethod::group_race_change, ChangeGroupRace>(),
    Answer<TRpcMethod::group_leader_change, ChangeLeader>(),
    OnDisconnect(AwaitMember),
    OnLogin(WelcomeBack),
    OnTick(PartWithLostMembers),
    OnTick(ExpireApproaches),
};

}  // namespace
}  // namespace zr
