// Claims after rewarded advertisements.

namespace * zr.schema

include "ads.thrift"
include "challenges.thrift"
include "common.thrift"
include "profile.thrift"
include "shop.thrift"

enum TClaimAdsRewardsResponseCode {
  ok = 0,
  failed = 1,
}

enum TClaimRaceAdRewardsResponseCode {
  ok = 0,
  reward_already_claimed = 1,
  no_race_reward = 2,
  incorrect_race_id = 3,
}

enum TClaimCollectorLevelAdRewardResponseCode {
  ok = 0,
  level_reward_already_claimed = 1,
}

struct TGetAdsInfoResponse {
  1: optional list<ads.TAdsInfo> adsInfoList,
}

struct TClaimAdsRewardsRequest {
  1: optional ads.AdsType type,
}

struct TClaimAdsRewardsResponse {
  1: optional TClaimAdsRewardsResponseCode code,
  2: optional list<string> rewards,
  3: optional list<ads.TAdsInfo> adsInfoList,
  4: optional profile.ServerProfile serverProfile,
  5: optional list<string> bonusRewards,
}

struct TClaimRaceAdRewardsRequest {
  1: optional string raceId,
}

struct TClaimRaceAdRewardsResponse {
  1: optional TClaimRaceAdRewardsResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional list<string> rewards,
  4: optional bool dailyChallengeTripleReward,
  5: optional challenges.TDailyChallengeState dailyChallegeState,
}

struct TClaimAdMaterialBoxRequest {
  1: optional string boxId,
}

struct TClaimAdMaterialBoxResponse {
  1: optional bool ok,
  2: optional profile.ServerProfile serverProfile,
  3: optional common.TItems drop,
  4: optional common.TItems expectedDrop,
}

struct TMaterialBoxAdViewRequest {
  1: optional string boxId,
}

struct TMaterialBoxAdViewResponse {
  1: optional i32 adViewCount,
  2: optional profile.ServerProfile serverProfile,
  3: optional common.TItems drop,
  4: optional common.TItems expectedDrop,
}

struct TClaimCollectorLevelAdRewardResponse {
  1: optional TClaimCollectorLevelAdRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TAdUpdateShopSkinsResponse {
  1: optional bool ok,
  2: optional shop.TSkinShopSection skinShopSection,
  3: optional ads.TAdsRewards adsRewards,
}

struct TGetAdsInfoRequest {}

struct TClaimCollectorLevelAdRewardRequest {}

struct TAdUpdateShopSkinsRequest {}
