/*
 * Declares the account calls as constants, each a ServerMethod bound to one TRpcMethod, with
 * further template arguments to adjust it. Linking and unlinking are functions instead, because
 * they also change the links remembered on the device once the reply is in. ServerAdViewAnalytic
 * fills in the request of ServerAnalyticsAction for one common case.
 */
#pragma once

#include "schema/enumerations/common.h"
#include "server/facade/server_method.h"

// Time, profile, the player's name and age, linked social networks, ads.

namespace zr::server {

inline constexpr ServerMethod<TRpcMethod::get_time> GetTime;
inline constexpr ServerMethod<TRpcMethod::save> Save;
inline constexpr ServerMethod<TRpcMethod::get_config> GetConfig;

inline constexpr ServerMethod<TRpcMethod::set_name, UseServerHalf> SetName;
inline constexpr ServerMethod<TRpcMethod::set_generated_name, PlayerWaits> SetGeneratedName;
inline constexpr ServerMethod<TRpcMethod::is_generated_name_unique> IsGeneratedNameUnique;
inline constexpr ServerMethod<TRpcMethod::set_account_type, UseServerHalf> SetAccountAgeType;
inline constexpr ServerMethod<TRpcMethod::gen_auth_token> GenAuthToken;  // for another device's registration
inline constexpr ServerMethod<TRpcMethod::forget_me> ForgetMe;           // erases the account
inline constexpr ServerMethod<TRpcMethod::get_session_length> GetSessionLength;

// A link that belongs to another account is remembered too.
ServerCall<schema::TSocNetBindResponse> BindSocialNetwork(schema::TSocialNetworkType type,
                                                          const std::string& id);
// The remembered link goes only with an ok from the server; after a failed call it stays.
ServerCall<schema::TSocNetUnBindResponse> UnbindSocialNetwork(schema::TSocialNetworkType type,
                                                              const std::string& id);
inline constexpr ServerMethod<TRpcMethod::get_bindings> GetBindings;
void ForgetSocialLink(schema::TSocialNetworkType type);  // on this device only
// Covers Facebook, GameCenter and GooglePlay; a further network has to be added to its list.
void ForgetSocialLinks();

inline constexpr ServerMethod<TRpcMethod::analytics_action> ServerAnalyticsAction;
void ServerAdViewAnalytic(const std::string& placement, bool isSuccess);
inline constexpr ServerMethod<TRpcMethod::get_ads_info> GetAdsInfo;
// The log text is itself a template argument, so changing it gives the constant another type.
inline constexpr ServerMethod<TRpcMethod::claim_ads_rewards,
                              LogCode<"CalimAdsRewards, return response code: {0}">, UseServerHalfIfSet>
    ClaimAdsRewards;

}  // namespace zr::server
