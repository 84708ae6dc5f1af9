// Developer calls.

namespace * zr.schema

include "campaign.thrift"
include "profile.thrift"
include "tasks.thrift"

enum TCheatNutCompleteTaskResponseCode {
  ok = 1,
  already_completed = 2,
  not_available = 3,
}

struct TCheatAddRequest {
  1: optional string itemId,
  2: optional bool doublingOnFirstBuy = true,
}

struct TCheatUnlockCampaignRaceRequest {
  1: optional string chapterId,
  2: optional string raceId,
}

struct TCheatUnlockCampaignRaceResponse {
  1: optional campaign.TCampaignProgress campaignProgress,
  2: optional profile.ServerProfile serverProfile,
}

struct TCheatUnlockTierRequest {
  1: optional string tierId,
}

struct TCheatUnlockTierResponse {
  1: optional campaign.TCampaignProgress campaignProgress,
}

struct TCheatCompleteChapterRacesRequest {
  1: optional string chapterId,
}

struct TCheatCompleteChapterRacesResponse {
  1: optional campaign.TCampaignProgress campaignProgress,
}

struct TCheatDailyChallengeStartRaceRequest {
  1: optional string eventId,
}

struct TCheatWeeklyChallengeStartRaceRequest {
  1: optional string eventId,
}

struct TCheatNutCompleteTaskRequest {
  1: optional i32 day,
  2: optional string taskId,
}

struct TCheatNutCompleteTaskResponse {
  1: optional TCheatNutCompleteTaskResponseCode code,
  2: optional tasks.TNewUserTasksState newUserTasksState,
}

struct TCheatNutNextDayResponse {
  1: optional tasks.TNewUserTasksState newUserTasksState,
}

struct TCheatHcOfferSkipDayRequest {
  1: optional i32 days,
}
