// The inbox.

namespace * zr.schema

include "economy.thrift"
include "settings.thrift"

enum MailType {
  Test = 0,
  Contribute = 1,
  EventChampReward = 2,
  OnlineRaceReward = 3,
  SubscriptionDailyReward = 4,
  AdminResourcePack = 5,
  EndSeasonReward = 6,
  TrophyRoadReward = 7,
  DailyLoginReward = 8,
  UnhandledItems = 9,
  WeeklyResourcePack = 10,
  DailyTickets = 11,
  OfferDailyReward = 12,
  UnclaimedSeasonPassRewards = 13,
  WeeklyChallengeRewards = 14,
  NewUserTasksUnclaimedRewards = 15,
  CampaignProgressRewards = 16,
  TapjoyRewards = 17,
}

enum TMailState {
  New = 0,
  AttachmentApplied = 1,
  Read = 2,
  Expired = 3,
}

struct Attachment {
  1: optional economy.TFund fund,
  2: optional map<string, i32> upgradeClassParts,
  3: optional map<string, i32> upgradeModelParts,
  4: optional map<string, i32> collectionCards,
  5: optional list<string> itemIds,
}

struct Mail {
  1: optional string id,
  2: optional MailType type,
  3: optional Attachment attachment,
  4: optional string templateKey,
  6: optional binary content,
  7: optional settings.Link link,
  8: optional i32 createdAt,  // Unix time in seconds
  9: optional settings.CustomText customText,
  10: optional TMailState state,
  11: optional i32 expiresAt,  // Unix time in seconds
}

struct TMailMessageTemplate {
  1: optional string key,
  2: optional string headerKey,
  3: optional string bodyKey,
  4: optional i32 lifeTimeMin,
  5: optional list<string> itemIds,
  6: optional string creationTime,
}

struct MailLink {
  1: optional string id,
  2: optional string description,
}
