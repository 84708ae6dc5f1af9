// Registration, login, social accounts, names and the age gate.

namespace * zr.schema

include "common.thrift"
include "economy.thrift"
include "profile.thrift"

enum TPlatform {
  standalone = 0,
  ios = 1,
  android = 2,
}

enum TSocialNetworkBindResult {
  success = 0,
  another_id_already_bound = 1,
  another_profile_already_bound = 2,
}

struct TClientInfo {
  1: optional string version,
  2: optional TPlatform platform,
  3: optional string deviceId,
  4: optional string advertisingId,
}

struct TAuthRequest {
  1: optional TClientInfo clientInfo,
  2: optional binary profileId,
  3: optional binary profileSecret,
}

struct TRegistrationRequest {
  1: optional TClientInfo clientInfo,
  5: optional string authenticationToken,
  6: optional list<common.TSocialNetwork> socialNetworkList,
}

struct TShortProfileInfo {
  1: optional binary id,
  2: optional string name,
  3: optional economy.TFund fund,
}

struct TSocialNetworkBindInfo {
  1: optional common.TSocialNetwork newSocialNetwork,
  2: optional TSocialNetworkBindResult result,
  3: optional common.TSocialNetwork oldSocialNetwork,
  4: optional TShortProfileInfo oldProfileInfo,
}

struct TRegistrationResponse {
  1: optional binary profileId,
  2: optional binary profileSecret,
  3: optional common.TCountry country,
  4: optional list<TSocialNetworkBindInfo> bindInfoList,
}

struct TAuthBySocialNetworkRequest {
  1: optional TClientInfo clientInfo,
  2: optional common.TSocialNetwork socialNetwork,
  3: optional common.TSocialNetwork socialNetworkOld,
}

struct TAuthBySocialNetworkResponse {
  1: optional binary profileId,
  2: optional binary profileSecret,
}

struct TGenerateAuthenticationTokenResponse {
  1: optional string token,
  2: optional i32 expiresAt,
}

struct TSetAccountTypeRequest {
  1: optional common.TAccountType accountType,
}

struct TSetAccountTypeResponse {
  1: optional profile.ServerProfile serverProfile,
}

struct TSocNetAccountInfo {
  1: optional common.GeneratedName generatedName,
  2: optional bool tutorialComplete,
}

struct TSocNetBindResponse {
  1: optional bool ok,
  2: optional TSocNetAccountInfo otherAccount,
}

struct TSocNetUnBindResponse {
  1: optional bool ok,
}

struct TGetBindingsResponse {
  1: optional list<common.TSocialNetwork> bindings,
}

struct TGeneratedNameRequest {
  1: optional string first,
  2: optional string second,
  3: optional i32 number,
  4: optional i32 alternativeCount,
}

struct TGeneratedNameResponse {
  1: optional bool ok,
  2: optional list<i32> availableNumbers,
  3: optional profile.ServerProfile serverProfile,
}

struct TSetPlayerNameRequest {
  1: optional string name,
}

struct TSetPlayerNameResponse {
  1: optional bool ok,
  2: optional profile.ServerProfile serverProfile,
}

struct TAuthResponse {}

struct TGenerateAuthenticationTokenRequest {}

struct TForgetMeRequest {}

struct TForgetMeResponse {}
