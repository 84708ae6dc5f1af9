#pragma once

#include "schema/enumerations/common.h"
#include "server/facade/server_method.h"

#include "server/upward/race_servers.h"

// The inbox, login rewards, friends and the friends' group, which enters league races together. Players go by the ids of
// their profiles.

namespace zr::server {

// --- mail; its attachments are taken only when it is marked as read ---
struct KeepAttachments {
  static void Prepare(auto& request) { request.doNotApplyAttachments = true; }
};
inline constexpr ServerMethod<TRpcMethod::get_unread_mail, KeepAttachments> GetUnreadMail;
inline constexpr ServerMethod<TRpcMethod::get_unread_mail_by_types, KeepAttachments> GetUnreadMailByTypes;
inline constexpr ServerMethod<TRpcMethod::get_mail> GetAllMail;
// Parts that fit every car go to the model, by default that of the current car. Without an id the call fails at once.
ServerCall<schema::TMarkMailReadResponse> MarkMailAsRead(const std::string& mailId);
ServerCall<schema::TMarkMailReadResponse> MarkMailAsRead(const std::string& mailId,
                                                         schema::CarModel carModel);

// --- login rewards ---
inline constexpr ServerMethod<TRpcMethod::check_daily_login> CheckDailyLogin;
inline constexpr ServerMethod<TRpcMethod::check_daily_login_v2, UseServerHalf> CheckDailyLoginV2;
inline constexpr ServerMethod<TRpcMethod::get_first_day_login_info,
                              RefuseCode<"Cannot Get First Days Login Rewards! Code: {0}">>
    GetFirstDaysLoginInfo;
inline constexpr ServerMethod<TRpcMethod::claim_first_day_login_rewards, PlayerWaits,
                              RefuseCode<"Cannot Claim First Days Login Reward! Code: {0}">, UseServerHalf>
    ClaimFirstDaysLoginReward;

// --- friends ---
inline constexpr ServerMethod<TRpcMethod::get_friendlist> GetFriendList;
inline constexpr ServerMethod<TRpcMethod::get_profile_preview> GetProfilePreview;  // by tag or by id
inline constexpr ServerMethod<TRpcMethod::add_to_friends, PlayerWaits> SendFriendInvite;
inline constexpr ServerMethod<TRpcMethod::confirm_friend_request, PlayerWaits> ConfirmFriendInvite;
inline constexpr ServerMethod<TRpcMethod::decline_friend_request, PlayerWaits> DeclineFriendInvite;
inline constexpr ServerMethod<TRpcMethod::remove_from_friends, PlayerWaits> RemoveFriend;

// --- the friends' group ---
struct WithPings {
  static void Prepare(auto& request) { request.latency = Upward<RaceServers>::Get().Pings(); }
};
inline constexpr ServerMethod<TRpcMethod::group_create, PlayerWaits, WithPings, WithServerVersion>
    GroupCreate;
inline constexpr ServerMethod<TRpcMethod::group_race_change> GroupChangeRace;
inline constexpr ServerMethod<TRpcMethod::group_invite, PlayerWaits> GroupInvite;
inline constexpr ServerMethod<TRpcMethod::group_accept_invite, PlayerWaits, WithServerVersion>
    GroupAcceptInvite;
inline constexpr ServerMethod<TRpcMethod::group_remove, PlayerWaits> GroupRemove;  // the player leaves it
// Asks to join.
inline constexpr ServerMethod<TRpcMethod::group_request, PlayerWaits, WithPings, WithServerVersion>
    GroupAddPlayer;
inline constexpr ServerMethod<TRpcMethod::group_accept_request, PlayerWaits> GroupAcceptRequest;
inline constexpr ServerMethod<TRpcMethod::group_set_ready, WithServerVersion> GroupSetReady;
inline constexpr ServerMethod<TRpcMethod::group_kick, PlayerWaits> GroupKickPlayer;
// The members get the group's state.
inline constexpr ServerMethod<TRpcMethod::group_send_update> GroupNotify;
inline constexpr ServerMethod<TRpcMethod::group_leader_change, PlayerWaits> GroupChangeOwner;

}  // namespace zr::server
