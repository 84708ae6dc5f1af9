// General configuration: gameplay settings, texts, tests and tuning.

namespace * zr.schema

include "common.thrift"

enum FeatureTest {
  None = 0,
  All = 1,
  DoubleVaziruru = 2,
  DailyVaziruru = 3,
  GrowInvestPack = 4,
}

enum TABTestType {
  None = 0,
  Intro = 1,
  Offers = 2,
}

struct SettingsGameplay {
  1: optional i32 adultAge,
  2: optional double lootbox_speedUpPriceCoef,
  3: optional i32 lootbox_speedUpMinPrice,
  4: optional common.TCashType lootbox_speedUpCashType,
  5: optional i32 lootbox_maxSlots,
  6: optional i32 boosterPackDiscountPercent,
  7: optional i32 subscriptionLootboxSlots,
  8: optional i32 upcomingEventsDaysToShow,
  9: optional i32 offlineRaceMaxCount,
  10: optional i32 randomDailyTasksCount,
  11: optional i32 maxZODPoints,
  12: optional double lootbox_speedUpPriceCoefZOD,
  13: optional i32 lootbox_speedUpMinPriceZOD,
  15: optional i32 weekendLoginTimeSeconds,
  16: optional i32 subscriptionTransferPeriodSeconds,
  17: optional i32 maxOffers,
  18: optional i32 matchingTimeoutBeforeOfflineRaceSeconds,
  19: optional i64 minTrophiesForOnlineLeagueAccess,
  20: optional i32 lootbox_popupSessionPeriod,
  21: optional string NUTSetId,
  22: optional i32 defaultGateChooseAge,
}

// Start-up values of a new profile and the lootboxes of the tutorial league.
struct InitialPrefab {
  1: optional string startCarPack,
  2: optional list<string> items,
  3: optional string tutorialBoxStandard,
  4: optional string tutorialBoxMVP,
  5: optional i32 tutorialLeagueTrophies,
}

// Titles and bodies of two notifications.
struct TNotificationTextSettings {
  1: optional string eventExpiresSoonTitle,
  2: optional string eventExpiresSoonBody,
  3: optional string newSeasonTitle,
  4: optional string newSeasonBody,
}

// One server row of the localisation.
struct TLocalizationText {
  1: optional string Source,
  2: optional string KEY,
  10: optional string ENG,
  11: optional string RUS,
  12: optional string FRE,
  13: optional string ITA,
  14: optional string GER,
  15: optional string SPA,
  16: optional string POR,
  18: optional string CHI,
  20: optional string TUR,
  17: optional string KOR,
  19: optional string JAP,
}

// One A/B test of the configuration.
struct TABTest {
  1: optional string id,
  2: optional bool isEnabled,
}

// The adult age that holds in a group of countries.
struct AgeByCountry {
  1: optional list<string> countryIsoCodes,
  2: optional i32 adultAge,
}

// The features of one split-test group.
struct TSplitTest {
  1: optional string id,
  2: optional string group,
  3: optional list<FeatureTest> features,
}

// Texts written for one letter instead of those of its template.
struct CustomText {
  1: optional string header,
  2: optional string body,
}

// A link from a letter to a screen of the game.
struct Link {
  1: optional string linkPrefabId,
  2: optional string paramPrefabId,
}

// One word of generated player names.
struct NamePart {
  1: required string id,
}

// How opponents are held near the player.
struct RaceSpringSettings {
  1: optional string id,
  2: optional bool isRelative,
  3: optional list<i32> position,
  4: optional list<double> positionBonus,
  5: optional list<double> maxTimeBonus,
  6: optional double timeBonusPerSecond,  // percent per second
  7: optional double timeBonusDrop,  // percent
}

// The launch gauge of one car model.
struct TMinigameCarLaunchSettings {
  1: optional common.CarModel carModel,
  2: optional double zoneLimitBad,
  3: optional double zoneLimitGood,
  4: optional double zoneLimitPerfect,
  5: optional double riseSpeed,  // per second
  6: optional double fallSpeed,  // per second
  7: optional double startupAccel,
  8: optional double startupDuration,
  9: optional double accelFactorBad,
  10: optional double accelFactorGood,
  11: optional double accelFactorPerfectFalling,
  12: optional double accelFactorPerfectRising,
  13: optional double accelFactorOverrev,
}
