// Campaign races and reward claims.

namespace * zr.schema

include "campaign.thrift"
include "common.thrift"
include "economy.thrift"
include "profile.thrift"
include "tasks.thrift"

enum CampaignProgressRewardType {
  chapter_complete = 0,
  all_tricks = 1,
  all_hidden = 2,
  tier_progress_1 = 3,
  tier_progress_2 = 4,
  tier_progress_3 = 5,
}

enum TClaimChapterRewardResponseCode {
  ok = 0,
  already_received = 1,
  not_enough_stars = 2,
  incorrect_chapter_id = 3,
  chapter_is_locked = 4,
  uvp_car_not_set = 5,
  unavailable = 6,
}

enum TStartCampaignRaceRequestMethodVersion {
  ver1 = 0,
  ver2 = 1,
}

enum TStartCampaignRaceCode {
  ok = 0,
  no_fuel = 1,
  no_tickets = 2,
  already_completed = 3,
  wrong_car_class = 4,
  race_locked = 5,
  all_rewards_received = 6,
}

enum TCampaignAutoraceResponseCode {
  ok = 0,
  no_autorace_tickets = 1,
  not_available = 2,
}

enum TCampaignRaceResultResponseCode {
  ok = 0,
  wrong_car_class = 1,
  race_locked = 2,
}

struct TGetCampaignProgressResponse {
  1: optional campaign.TCampaignProgress campaignProgress,
}

struct TCampaignRaceResultRequest {
  1: optional string raceId,
  2: optional common.CarBaseId carBaseId,
  3: optional double oneStarParam,
  4: optional double twoStarsParam,
  5: optional double threeStarsParam,
  6: optional double hiddenParam,
  7: optional double tricksParam,
  8: optional double additionalGoalParam,
  9: optional string chapterId,
  10: optional tasks.TRaceTasksResult tasksResult,
}

struct TCampaignRaceResultResponse {
  1: optional profile.ServerProfile serverProfile,
  2: optional bool oneStarReached,
  3: optional bool twoStarsReached,
  4: optional bool threeStarsReached,
  5: optional list<string> firstTimeRewards,
  6: optional list<string> replayRewards,
  7: optional bool hiddenReached,
  8: optional list<string> hiddenRewards,
  9: optional bool tricksReached,
  10: optional list<string> tricksRewards,
  11: optional bool additionalReached,
  12: optional list<string> additionalRewards,
  13: optional campaign.TCampaignProgress campaignProgress,
  14: optional TCampaignRaceResultResponseCode code,
  15: optional list<string> bonusGrowInvestRewards,
}

struct TCampaignAutoraceRequest {
  1: optional string raceId,
}

struct TCampaignAutoraceResponse {
  1: optional TCampaignAutoraceResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional campaign.TCampaignProgress campaignProgress,
  4: optional list<string> rewards,
}

struct TChapterUnlockedEvent {
  1: optional campaign.TCampaignProgress campaignProgress,
  2: optional list<campaign.TCampaignUnlock> unlocks,
}

struct TClaimChapterRewardRequest {
  1: optional string chapterId,
  2: optional i32 rewardIndex,
  3: optional common.CarModel carForUVP,
}

struct TClaimChapterRewardResponse {
  1: optional TClaimChapterRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional campaign.TCampaignProgress campaignProgress,
  4: optional string reward,
  5: optional economy.TConvertibleItem convertibleReward,
}

struct TClaimCampaignProgressRewardRequest {
  1: optional string tierId,
  2: optional string chapterId,
  3: optional CampaignProgressRewardType rewardType,
  4: optional common.CarModel carForUVP,
}

struct TClaimCampaignProgressRewardResponse {
  1: optional TClaimChapterRewardResponseCode code,
  2: optional profile.ServerProfile serverProfile,
  3: optional campaign.TCampaignProgress campaignProgress,
  4: optional list<economy.TConvertibleItem> reward,
}

struct TStartCampaignRaceRequest {
  1: optional string raceId,
  2: optional common.CarBaseId carBaseId,
  3: optional TStartCampaignRaceRequestMethodVersion methodVersion = TStartCampaignRaceRequestMethodVersion.ver1,
}

struct TStartCampaignRaceResponse {
  1: optional TStartCampaignRaceCode code,
  2: optional profile.ServerProfile serverProfile,
}

struct TGetCampaignProgressRequest {}
