// Analytics state that travels with the profile, the configuration's tracks, and countdown timers.

namespace * zr.schema

include "shop.thrift"

enum TimerType {
  Unknown = 0,
  Lootbox = 1,
  ShopCustomPack = 2,
  ShopDailyPack = 3,
  ShopMonthlyPack = 4,
}

enum TAnalyticsActionField {
  actionType = 0,
  placement = 1,
  isSuccess = 2,
}

// The client's analytics state.
struct TAnalyticsData {
  1: optional i32 sessionNumber,
  2: optional bool isPayer,
  3: optional i32 sendProfileEventTimestamp,  // Unix time in seconds
  4: optional list<i32> spentCoinsOnBoxTimerSpeedup,
  5: optional map<string, i32> tutorialStepWasStatrted,
  6: optional string lastVisitedTutorialStep,
  7: optional i64 lastVisitedTutorialStepStartTime,  // ticks of 100 ns since year 1
  8: optional string installReferrer,
  9: optional shop.Subscription lastActiveSubscription,
}

// The server's payment summary of the player.
struct TAnalyticsInfo {
  1: optional i32 firstPaymentDate,  // Unix time in seconds
  2: optional i32 lastPaymentDate,  // Unix time in seconds
  3: optional i32 paymentCount = 0,
}

struct Track {
  1: optional string id,
  2: optional string springId,
  3: optional string minVersion,
  4: optional i32 slot,
  5: optional string icon,
}

// The state of one countdown timer of the client's timer manager.
struct TimerData {
  1: required string id,
  2: optional TimerType type,
  3: optional double deltaSec,
  4: optional double durationSec,
  5: optional i64 startedTime,  // ticks of 100 ns since year 1
  6: optional binary additionalData,
}
