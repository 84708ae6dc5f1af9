/*
 * Answers the calls about friendship and profile previews. A friendship is one stored link with an
 * initiator, a target and a confirmed flag: asking saves it unconfirmed, accepting sets the flag,
 * and declining or unfriending removes it. Most handlers look the link up, check which side the
 * player is on, change the store, and then build the reply from the new state. TellOther pushes
 * new requests, confirmations and removals to the other account, and NoteLastOnline keeps the time
 * that friend lists show for players who are away.
 */
#include <ranges>

#include "foundation/text/text.h"
#include "gameserver/calls/names.h"
#include "gameserver/calls/social/parties.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/store/friendships.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/friends.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/friends_calls.h"
#include "server/rules/claimed_bonuses.h"

// Friends, requests for friendship, and what one player may see of another.

namespace zr {
namespace {

using schema::TCashType;
using schema::TFriendEventType;
using schema::TRpcMethod;

constexpr size_t mostSocialIds = 1000;  // of one request that are looked up

// Holds no list of its own here: links are read from the call's database on each use, so a list
// built after a change shows that change.
Friendships FriendshipsOf(Player& player) { return Friendships(player.call.database); }

// Null for an unknown player. A tag may be typed in small letters, and pasted with a blank.
Player* FindByIdOrTag(Player& player, const auto& request) {
  // The id wins when both are given, and the tag is read only when the id is empty.
  if (!request.targetProfileId.empty()) return player.call.FindPlayer(AccountId(request.targetProfileId));
  // A pasted " ab12" is looked up as "AB12".
  std::optional<std::string> account =
      player.call.accounts.FindByTag(ToUpper(Trim(*request.targetPlayerTag)));
  return account ? player.call.FindPlayer(*account) : nullptr;
}

// Fills in what the friend list shows of `other`.
template <class Entry>
Entry WithFriend(Entry entry, const Player& other) {
  entry.iconId = other.Server().iconId;
  entry.name = other.Server().name;
  entry.generatedName = NameText(other.Server().generatedName);
  // Someone online counts as seen right now. The ledger's time is used only for those who are
  // away, as it may date from their login.
  entry.lastOnline = other.call.IsOnline(other.id) ? other.timestamp : *other.ledger.lastOnline;
  entry.trophies = Held(other, TCashType::LeagueTrophies);
  // The group stays unset for a player who is in no party.
  if (const Party* party = other.call.Memory<Parties>().Of(other.id))
    entry.group = schema::TFriendGroupInfo{
        .playerCount = int32_t(party->members.size()), .gameServerVersion = party->version, .id = party->id};
  return entry;
}

// `other` is the person to be shown and may be either end of the link. Initiator and target keep
// the direction of the request, from which the client can tell who asked.
schema::TFriendship DescribeLink(const Friendships::Link& link, const Player& other) {
  using enum schema::TFriendshipState;
  return WithFriend(schema::TFriendship{.initiator = ToBytes(link.initiator),
                                        .target = ToBytes(link.target),
                                        .state = link.confirmed ? confirmed : not_confirmed,
                                        .updated = link.updated},
                    other);
}

// The player's own requests are left out, because the client shows every unconfirmed entry as an invitation.
Rows<schema::TFriendship> FriendListOf(Player& player) {
  schema::Field<Rows<schema::TFriendship>> list;
  // The link may have been started by either side, so OtherThan picks the account to show.
  for (const Friendships::Link& link : FriendshipsOf(player).Of(player.id))
    if (link.confirmed || link.target == player.id)
      AddRow(list, DescribeLink(link, player.call.PlayerOf(link.OtherThan(player.id))));
  return list;
}

// The receiver gets the entry from their own side, so it is filled with `player`, the one who
// acted. The link passed in need not be stored any more, as RemoveFriend calls this after deleting
// it.
void TellOther(Player& player, const Friendships::Link& link, TFriendEventType type) {
  player.call.Push(link.OtherThan(player.id), schema::TEventType::friend_,
                   schema::TFriendEvent{.type = type, .friendship = DescribeLink(link, player)});
}

// False when either of the two has as many friends as are allowed.
bool ConfirmLink(Player& player, Friendships::Link link) {
  // Both ends are checked, because accepting adds a friend to each of them. Only confirmed links
  // count, so open requests take up no room: with a limit of 50, someone with 49 friends and 10
  // requests can still accept one.
  for (const std::string& account : {link.initiator, link.target})
    if (std::ranges::count(FriendshipsOf(player).Of(account), true, &Friendships::Link::confirmed) >=
        player.prefabs.friends->maxFriendsCount)
      return false;
  link.confirmed = true;
  link.updated = player.timestamp;
  // Saved before the other side hears of it, so that a friend list fetched on that news already
  // holds the link.
  FriendshipsOf(player).Save(link);
  TellOther(player, link, TFriendEventType::confirm);
  return true;
}

void GetFriendList(Player& player, const schema::TGetFriendListRequest& request,
                   schema::TGetFriendListResponse& reply) {
  reply.friendList = FriendListOf(player);
  reply.facebookFriendList.Edit();
  // Ids past the limit are skipped without an error, which bounds the lookups that one request can
  // cause.
  for (const std::string& id : *request.facebookIds | std::views::take(mostSocialIds)) {
    auto account = player.call.accounts.FindBound({.type = schema::TSocialNetworkType::Facebook, .id = id});
    // Leaves out ids bound to no account, the player's own, and those who are friends already,
    // since the list is there to suggest new ones.
    if (!account || account == player.id || FriendshipsOf(player).AreFriends(player.id, *account)) continue;
    AddRow(reply.facebookFriendList,
           WithFriend(schema::TFacebookFriend{.id = id, .profileId = ToBytes(*account)},
                      player.call.PlayerOf(*account)));
  }
}

// Asking someone who has asked already accepts that request.
schema::TAddFriendResult AddToFriends(Player& player, const schema::TAddToFriendsRequest& request) {
  using enum schema::TAddFriendResult;
  Player* target = FindByIdOrTag(player, request);
  if (!target || target == &player) return invalid_target;
  // One link serves both directions, so it must be looked for before a new one is saved. If the
  // player asked earlier, the answer is already_added, even while the request is open.
  if (std::optional<Friendships::Link> link = FriendshipsOf(player).Between(player.id, target->id)) {
    if (link->confirmed || link->initiator == player.id) return already_added;
    // A full friend list on either side ends up as unknown_error here, whereas ConfirmFriend
    // reports the limit by name.
    return ConfirmLink(player, *link) ? success : unknown_error;
  }
  // The limit on friends isn't checked for a mere request. It matters when the request is
  // accepted.
  Friendships::Link link{player.id, target->id, false, player.timestamp};
  FriendshipsOf(player).Save(link);
  TellOther(player, link, TFriendEventType::add);
  return success;
}

schema::TConfirmFriendResult ConfirmFriend(Player& player,
                                           const schema::TConfirmFriendRequestRequest& request,
                                           schema::TConfirmFriendRequestResponse& reply) {
  using enum schema::TConfirmFriendResult;
  auto link = FriendshipsOf(player).Between(player.id, AccountId(request.initiatorProfileId));
  // Checked first, so that accepting twice gives already_added and not request_not_found.
  if (link && link->confirmed) return already_added;
  // Only the one who was asked may accept. Without the check on the target, players could confirm
  // their own requests.
  if (!link || link->target != player.id) return request_not_found;
  if (!ConfirmLink(player, *link)) return max_friends_count_reached;
  reply.friendList = FriendListOf(player);
  return success;
}

schema::TDeclineFriendResult DeclineFriend(Player& player,
                                           const schema::TDeclineFriendRequestRequest& request,
                                           schema::TDeclineFriendRequestResponse& reply) {
  using enum schema::TDeclineFriendResult;
  auto link = FriendshipsOf(player).Between(player.id, AccountId(request.initiatorProfileId));
  // A confirmed friendship can't be ended this way, nor can the player's own request be withdrawn.
  if (!link || link->confirmed || link->target != player.id) return request_not_found;
  // The one who asked is not told. As no link remains, they can ask again.
  FriendshipsOf(player).Remove(*link);
  reply.friendList = FriendListOf(player);
  return success;
}

schema::TRemoveFriendResult RemoveFriend(Player& player, const schema::TRemoveFromFriendsRequest& request,
                                         schema::TRemoveFromFriendsResponse& reply) {
  using enum schema::TRemoveFriendResult;
  auto link = FriendshipsOf(player).Between(player.id, AccountId(request.friendProfileId));
  // Either side may end a friendship, so it doesn't matter who asked. An open request isn't a
  // friendship yet and is left alone.
  if (!link || !link->confirmed) return friend_not_found;
  FriendshipsOf(player).Remove(*link);
  // Uses the copy read above, since the stored link is gone by now.
  TellOther(player, *link, TFriendEventType::remove);
  reply.friendList = FriendListOf(player);
  return success;
}

void GetProfilePreview(Player& player, const schema::TGetProfilePreviewRequest& request,
                       schema::TGetProfilePreviewResponse& reply) {
  const Player* other = FindByIdOrTag(player, request);
  // For an unknown player the reply goes out without a preview.
  if (!other) return;
  const schema::ServerProfile& half = other->Server();
  // League results are kept in the client's half of the profile, which is loaded separately from
  // the server's half above.
  const schema::Stats stats = *player.call.accounts.LoadClientHalf(other->id).stats;
  schema::TProfilePreview& preview = reply.preview.Edit();
  preview = {.profileId = ToBytes(other->id),
             .name = half.name,
             .generatedName = half.generatedName,
             .icon = half.iconId,
             .level = half.level,
             .exp = Held(*other, TCashType::Exp),
             .trophies = Held(*other, TCashType::LeagueTrophies),
             .leagueId = half.league->leagueId,
             .leagueWins = stats.leagueWins,
             .leagueMvp = stats.leagueMvp,
             .maxTrophies = int32_t(half.league->maxStageTrophies),
             .collectorLevel = half.collectionProgress->collectorData->level,
             .collectorPoints = half.collectionProgress->collectorData->points};
  // Done before the loop, so that it happens even when no car passes the check below.
  preview.carsRankGain.Edit();
  for (const auto& upgrades : half.modelUpgrades) {
    // Upgrades can be stored for a model of which the player has no car, and such models aren't
    // shown.
    if (!OwnsModel(*other, upgrades->carModel)) continue;
    AddRow(preview.modelInfoList,
           {.model = upgrades->carModel, .level = upgrades->level, .stars = upgrades->stars});
    // The gain is worked out from the bonuses that the other player has claimed for this model,
    // and is stored under the model's key.
    preview.carsRankGain.Edit()[*upgrades->carModel] = BonusRankGain(
        player.prefabs, ClaimedBonusesFor(player.prefabs, *half.collectionProgress, upgrades->carModel));
  }
}

// Runs at login and at disconnect. Noting the login as well leaves a recent time in the ledger
// should the disconnect not be handled. An account that can't be found is passed over.
void NoteLastOnline(Call& call, const std::string& account) {
  if (Player* player = call.FindPlayer(account)) player->ledger.lastOnline = player->timestamp;
}

// Built at program start for the effect of its initialisers, which tie the handlers to their calls
// and events.
[[maybe_unused]] const bool friendCalls[] = {
    Answer<TRpcMethod::get_friendlist, GetFriendList>(),
    Answer<TRpcMethod::add_to_friends, AddToFriends>(),
    Answer<TRpcMethod::confirm_friend_request, ConfirmFriend>(),
    Answer<TRpcMethod::decline_friend_request, DeclineFriend>(),
    Answer<TRpcMethod::remove_from_friends, RemoveFriend>(),
    Answer<TRpcMethod::get_profile_preview, GetProfilePreview>(),
    OnLogin(NoteLastOnline),
    OnDisconnect(NoteLastOnline),
};

}  // namespace
}  // namespace zr
