// Campaign tiers, chapters, races and progress.

namespace * zr.schema

include "cars.thrift"
include "common.thrift"
include "events.thrift"

enum TCampaignRaceType {
  Main = 0,
  Optional = 1,
}

enum TChapterUnlockType {
  TierUnlock = 0,
  Stars = 1,
  CarClassObtained = 2,
  ChapterComplete = 3,
  RaceComplete = 4,
}

enum TCampaignElement {
  Tier = 0,
  Chapter = 1,
  Race = 2,
}

enum TCampaignUnlockType {
  RaceUnlock = 0,
  ProUnlock = 1,
  ChapterUnlock = 2,
  TierUnlock = 3,
  ChapterReward = 4,
  TierReward = 5,
}

enum TChapterType {
  STREET = 0,
  RACE = 1,
  PRO = 2,
}

enum TCityName {
  NEW_YORK = 0,
  LONDON = 1,
  TOKYO = 2,
  DUBAI = 3,
  BEIJING = 4,
}

enum TTierUnlockType {
  Stars = 0,
}

struct TCampaignRacePrefab {
  1: optional string id,
  2: optional string name,
  3: optional string nameInGame,
  4: optional string tierId,
  5: optional string chapterId,
  6: optional TCampaignRaceType raceType,
  7: optional bool initialRace,
  8: optional string scene,
  9: optional string track,
  10: optional string loadingScreen,
  11: optional i32 botsNumber,
  12: optional bool noStatists,
  13: optional common.CarBaseId statistCarId = common.CarBaseId.None,
  14: optional i32 statistCountDesired = 12,
  15: optional double statistSpawnRateLastToFirst = 10.0,
  16: optional double statistSpawnOffsetFirst = 120.0,
  17: optional double statistSpawnOffsetLast = 30.0,
  18: optional double statistStartDelay = 3.0,  // seconds
  19: optional double aiDifficulty = 1.0,
  20: optional double aiDifficultyTeammate = 1.0,
  21: optional string springId,
  22: optional double aiDifficultyGate = 1.0,
  23: optional double aiDifficultyGateTeammate = 1.0,
  24: optional i32 costInTickets,
  25: optional string minClientVersion,
  26: optional list<string> stuffing,
  27: optional i32 recommendedRank,
  28: optional i32 replayTimesPerDay,
  30: optional events.TRaceGoalType oneStarGoalType,
  31: optional i32 oneStarGoalParam,
  32: optional list<string> oneStarGoalRewards,
  33: optional i32 oneStarGoalTimesPerDay,
  34: optional list<string> oneStarRepeatableRewards,
  40: optional events.TRaceGoalType twoStarsGoalType,
  41: optional i32 twoStarsGoalParam,
  42: optional events.TRaceGoalType threeStarsGoalType,
  43: optional i32 threeStarsGoalParam,
  44: optional string hiddenObjectId,
  45: optional string hiddenReward,
  46: optional events.TRaceGoalType tricksGoalType,
  47: optional i32 tricksGoalParam,
  48: optional cars.TCarLimitation tricksCarLimitation,
  49: optional list<common.CarModel> tricksAllowedCarModels,
  50: optional common.CarRarity tricksAllowedCarRarity,
  51: optional common.CarClass tricksAllowedCarClass,
  52: optional common.CarTier tricksAllowedCarTier,
  53: optional string tricksReward,
  55: optional events.TRaceGoalType optionalRaceGoal,
  56: optional i32 optionalRaceGoalParam,
  57: optional list<string> optionalRaceGoalRewards,
  58: optional i32 raceTimeLimit,  // seconds
  59: optional list<i32> scoreMask,
  60: optional list<string> offerBonusIds,
  61: optional i32 costInAutoTickets,
}

struct TCampaignTier {
  1: optional string id,
  2: optional string techName,
  3: optional common.CarTier carTier,
  4: optional string bkgImage,
  5: optional list<string> chapterIds,
  6: optional TTierUnlockType unlockType,
  7: optional i32 unlockParam,
  8: optional common.CarBaseId unlockReward,
  10: optional common.CarBaseId carImage,
  11: optional string complexityIcon,
  12: optional list<string> firstProgressReward,
  13: optional list<string> secondProgressReward,
  14: optional list<string> thirdProgressReward,
  15: optional string smallBackgroundSprite,
}

struct TCampaignChapter {
  1: optional string id,
  2: optional string techName,
  3: optional string name,
  4: optional string image,
  5: optional string bkgImage,
  6: optional common.CarClass carClass,
  7: optional TChapterUnlockType unlockType,
  8: optional i32 unlockParam,
  9: optional common.CarClass unlockClass,
  10: optional list<string> normalRewards,
  11: optional list<string> proRewards,
  12: optional list<string> normalRaces,
  13: optional list<string> proRaces,
  14: optional string unlockEntityId,
  15: optional list<string> chapterCompletedReward,
  16: optional list<string> allHiddenObjectsReward,
  17: optional list<string> allTricksReward,
}

struct TCampaignUnlock {
  1: optional TCampaignElement campaignElement,
  2: optional string elementId,
  3: optional TCampaignUnlockType unlockType,
  4: optional string data,
}

struct TCampaignRewardsPrefab {
  1: optional string id,
  2: optional list<string> firstTimeReward,
  3: optional list<string> raceGoalReward,
  4: optional list<string> raceStandingsReward,
  5: optional list<string> goalProgressReward,
  6: optional i32 fuelPrice,
}

struct TCampaignChapterReward {
  1: optional string id,
  2: optional string cityId,
  3: optional i32 partIdx,
  4: optional list<string> rewardId,
}

struct RaceDataLink {
  1: optional string cityId,
  2: optional i32 campaignPartIndex,
  4: optional i32 campaignRaceIndex,
  5: optional string raceLinkId,
  6: optional double timeAverage,
  7: optional double rankAverage,
  8: optional double rankCurrent,
  9: optional double goalAverage,
}

// The player's progress in one campaign race.
struct TCampaignRaceProgress {
  1: optional bool unlocked,
  2: optional bool oneStarGoalReached,
  3: optional bool twoStarsGoalReached,
  4: optional bool threeStarsGoalReached,
  5: optional bool hiddenGoalReached,
  6: optional bool tricksGoalReached,
  7: optional bool additionalGoalReached,
  8: optional i32 lastPlayTime,  // Unix time in seconds
  9: optional i32 replayRewardsReceivedCounter = 0,
}

// The player's progress in one chapter.
struct TCampaignChapterProgress {
  1: optional bool unlocked,
  2: optional bool proDifficultyUnlocked,
  3: optional i32 numStarsReceived,
  4: optional bool firstRewardReceived,
  5: optional bool secondRewardReceived,
  6: optional bool thirdRewardReceived,
  7: optional bool allHiddenObjectsRewardClaimed,
  8: optional bool allTricksRewardClaimed,
  9: optional bool chapterCompletedRewardClaimed,
}

// The player's progress in one tier.
struct TCampaignTierProgress {
  1: optional bool unlocked,
  2: optional i32 numGoalsAchieved,
  3: optional i32 progress,  // percent
  4: optional bool firstRewardReceived,
  5: optional bool secondRewardReceived,
  6: optional bool thirdRewardReceived,
}

// The whole campaign progress of one player.
struct TCampaignProgress {
  1: optional map<string, TCampaignRaceProgress> racesProgress,
  2: optional string lastRaceId,
  3: optional i64 lastMainRewardSeed,
  6: optional map<string, TCampaignChapterProgress> chaptersProgress,
  7: optional map<string, TCampaignTierProgress> tiersProgress,
  8: optional list<TCampaignUnlock> unlocks,
}

struct TChapterProgress {
  1: optional i16 recivedStars,
  2: optional set<string> completedChallengesIds,
}

struct TCityInfo {
  1: optional TCityName cityName,
  2: optional string name,
  3: optional bool isVisible,
  4: optional bool isEnable,
  5: optional string description,
  6: optional i32 starsForUnlock,
  7: optional string unlockGPInAppId,
  8: optional string unlockItunesInAppId,
  9: optional bool isUnlockedByDefault,
  10: optional string image,
}

struct TCityInfoTimeLimited {
  1: optional TCityName cityName,
  2: optional string name,
  3: optional bool isVisible,
  4: optional bool isEnable,
  5: optional string description,
  6: optional i32 starsForUnlock,
  7: optional string unlockGPInAppId,
  8: optional string unlockItunesInAppId,
  9: optional string image,
  10: optional i32 unixTimeStampStart,  // Unix time in seconds
  11: optional i32 unixTimeStampEnd,  // Unix time in seconds
}

struct TCityChapter {
  1: optional TCityName cityName,
  2: optional string name,
  3: optional string ingamePrefab,
  4: optional string image,
  5: optional string id,
  6: optional TChapterType chapterType,
  8: optional string requiredOneStarChapter,
  9: optional string oneStarPrizeId,
  10: optional i32 oneStarPrizeCount,
  11: optional string twoStarPrizeId,
  12: optional i32 twoStarPrizeCount,
  13: optional string threeStarPrizeId,
  14: optional i32 threeStarPrizeCount,
}

struct TCityProgress {
  1: optional map<string, TChapterProgress> chapterProgressById,
}

struct CampaignProgressSettings {
  1: optional double starProgressPercent,
  2: optional double hiddenObjectProgressPercent,
  3: optional double trickProgressPercent,
  4: optional i32 tierProgressFirstRewardPercent,
  5: optional i32 tierProgressSecondRewardPercent,
  6: optional i32 tierProgressThirdRewardPercent,
}

struct StarsInfluence {
  1: optional common.CarTier tier,
  2: optional double s1,
  3: optional double s2,
  4: optional double s3,
  5: optional double s4,
  6: optional double s5,
  7: optional double s6,
  8: optional double s7,
}

struct BaseStarsForTier {
  1: optional common.CarTier tier,
  2: optional i32 baseStars,
}

struct DeltaRatingInfluence {
  1: optional i32 deltaRating,
  2: optional double aiDifficulty,
  3: optional double engineAccel,
  4: optional double nitroPower,
  5: optional double maxSpeed,
  6: optional i32 botsLevelIncrease,
}
