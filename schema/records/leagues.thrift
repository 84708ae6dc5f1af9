// Leagues, their rewards and championships.

namespace * zr.schema

include "common.thrift"
include "events.thrift"

enum TLeagueCompetitionType {
  RaceCup = 0,
  TakedownCup = 1,
  ScoreCup = 2,
}

struct League {
  1: optional string id,
  2: optional string leagueName,
  3: optional string iconId,
  4: optional string smallIconId,
  5: optional i64 rating,
  6: optional i64 demotionRating,
  7: optional double ratingCoefficient,
  8: optional bool superleague,
  9: optional list<common.CarModel> carIds,
  10: optional string endSeasonBox,
  11: optional string endRaceBox,
  12: optional string endRaceEnhancedBox,
  13: optional string clanBoxId,
  14: optional i32 ticketsCount,
  15: optional i32 instantWinScore,
  16: optional i32 requestTimeToLiveMinutes,
  17: optional i32 requestCooldownMinutes,
  18: optional i32 commonRequestCount,
  19: optional i32 commonContributeCount,
  20: optional i32 rareRequestCount,
  21: optional i32 rareContributeCount,
  22: optional i32 epicRequestCount,
  23: optional i32 epicContributeCount,
  24: optional i32 upgradePartsClassRequestCount,
  25: optional i32 upgradePartsClassContributeCount,
  26: optional i32 upgradePartsModelRequestCount,
  27: optional i32 upgradePartsModelContributeCount,
  28: optional i32 contributeLimitsResetTimeMinutes,
  29: optional i32 contributeTotalItemsLimit,
  30: optional i32 instantWinTokens,
  31: optional i32 instantWinDestroyedCars,
  32: optional i32 instantWinDriftLength,
  33: optional list<string> shopBoxes,
  34: optional string endRaceRewardGroup,
  35: optional string endRaceEnhancedRewardGroup,
  36: optional i32 shopFreeSoft,
  37: optional i32 shopFreeGold,
  38: optional i32 shopFreeTickets,
  39: optional string shopFreeBox,
  40: optional list<common.CarTier> availableBotTires,
  41: optional string dailyTasksBox,
  42: optional string dailyReward,
  43: optional i32 specialDailyDealParts,
  44: optional i32 shopFreeParts,
}

struct LeagueOfflineInfo {
  1: optional string raceId,
  2: optional double relativeOpponentExtraRank,
}

struct LeaguePositionTrophies {
  1: optional i32 position,
  2: optional i32 trophiesPercentage,
}

struct TLeagueStandingsPlayer {
  1: optional string name,
  2: optional binary profileId,
  3: optional i64 trophies,
  4: optional string leagueId,
  5: optional string socialName,
}

struct TLeagueCompetition {
  1: optional TLeagueCompetitionType type,
  2: optional string name,
  3: optional string icon,
  4: optional string description,
}

struct TProfileLeagueDetails {
  1: optional i64 trophiesFixed,
  2: optional string leagueId,
  3: optional i64 maxStageTrophies,
  4: optional i64 lastRaceTimestamp,
  5: optional i64 lastTrophyChange,
}

// The rules of the daily progress bar.
struct TLeagueDailyRewardSettings {
  1: optional i32 defeatPoints,
  2: optional i32 winPoints,
  3: optional i32 mvpPoints,
  4: optional i32 requiredPoints,
  5: optional i64 refreshPeriodMinutes,
}

// The player's progress on the bar.
struct TLeagueDailyReward {
  1: optional i32 lastIncrement,
  2: optional i32 points,
  3: optional i32 startTime,
  4: optional string reward,
  5: optional bool rewarded,
  6: optional bool canClaim,
}

struct TLeagueRewardGroup {
  1: optional string id,
  2: optional list<string> rewardPool,
}

// One race slot of the league.
struct TLeagueSlotSettings {
  1: optional i32 slot,
  2: optional i32 rotationPeriod,
  3: optional i32 rotationOffset,
  4: optional i32 unlockTrophyCups,
}

struct TLeagueTrophyRewardSettings {
  1: optional i32 trophyUpperLimit,
  2: optional i32 positionInRace,
  3: optional i32 trophyReward,
}

struct TPredefinedLeagueBox {
  1: optional i32 index,
  2: optional string id,
  3: optional string idMvp,
}

struct TChampionshipEvent {
  1: optional string id,
  2: optional events.TGameEventPrefab prefab,
  3: optional i32 startsAtSeconds,  // Unix time
  4: optional i32 endsAtSeconds,  // Unix time
  5: optional double score,
  6: optional i64 placePercentage,
  7: optional list<events.TGameEventRaceGoalProgress> raceGoalProgresses,
  8: optional i64 place,
  9: optional bool viewed,
  10: optional bool endless,
}

// The content of a reward mail, in the compact protocol.
struct ChampionshipRewardInfo {
  3: optional string eventPrefabId,
  4: optional i32 placePercentage,
  5: optional i32 place,
}
