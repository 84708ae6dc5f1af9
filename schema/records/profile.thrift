// The player's profile: the server owns one half, the game writes the other.

namespace * zr.schema

include "achievements.thrift"
include "ads.thrift"
include "analytics.thrift"
include "campaign.thrift"
include "cars.thrift"
include "collections.thrift"
include "common.thrift"
include "economy.thrift"
include "global_events.thrift"
include "leagues.thrift"
include "lootboxes.thrift"
include "offers.thrift"
include "progress.thrift"
include "seasonal_event.thrift"
include "seasons.thrift"
include "shop.thrift"
include "tasks.thrift"
include "tutorial.thrift"

struct ProfileVersion {
  2: optional i64 lastPersisted,
}

// The half that the game writes; the server stores it and hands it back.
struct ClientProfile {
  1: optional binary profileId,
  2: optional common.TCountry country,
  5: optional set<campaign.TCityName> campaingPurchasedCity,
  6: optional map<campaign.TCityName, campaign.TCityProgress> cityProgressByCityName,
  7: optional list<string> tutorialCompleteSteps,
  8: optional bool tutorialEnabled,
  9: optional bool tutorialComplete,
  12: optional achievements.AchievementProfile achievements,
  14: optional list<string> completedCampaignMapPoints,
  15: optional list<cars.FleetCars> fleet,
  16: optional i32 currentFleet,
  17: optional cars.Stats stats,
  18: optional cars.TPlayerChoices playerChoices,
  19: optional cars.TPlayerNotSeeYet playerNotSeeYet,
  20: optional string firebaseToken,
  21: optional list<collections.SynergyProfileData> synergyStages,
  22: optional analytics.TAnalyticsData analyticsData,
  23: optional double lastSessionTimestamp,  // Unix time in seconds
  24: optional double unlockRateusTimestamp,  // Unix time in seconds
  25: optional bool wasRated,
  26: optional bool wasShowedIntro,
  27: optional bool askFBMessagePermission,
  28: optional bool eraseWasRequested,
  29: optional common.TBoolWithNone gdprConsent,
  30: optional i32 halloweenBingoTasksTimeUpdate,
  31: optional achievements.AchievementProfile halloweenBingoTasks,
  32: optional i32 halloweenBazaarTimeUpdate,
  33: optional map<string, i32> halloweenBazaarItemsAvailable,
  34: optional seasonal_event.HalloweenData halloweenData,
  35: optional string tutorialClientVersion,
  36: optional map<string, i32> GEBazaarTimeUpdate,
  37: optional map<string, i32> GEBazaarItemsAvailable,
  38: optional map<common.GlobalEvent, i32> GEBingoTasksTimeUpdate,
  39: optional map<common.GlobalEvent, achievements.AchievementProfile> GEBingoTasks,
  40: optional map<common.GlobalEvent, i64> GELastTimeWasOpened,
  41: optional string appleIdName,
  42: optional string appleIdEmail,
  43: optional offers.TOfferClientData offerData,
  44: optional collections.TCollectionProgress collectionProgress,
  45: optional common.TLanguage language,
  46: optional list<tutorial.TTutorialBlockProgress> tutorialProgress,
  47: optional i32 featureLocks,
  48: optional i32 newFeatureUnlocks,
  49: optional bool canShowRateUs,
  50: optional i32 lastOpenedCampaignTier,
  51: optional bool acceptedAccount,
  52: optional string currentSeasonId,
  53: optional tasks.TNewUserTasksProgress newUserTasksProgress,
  54: optional i64 lastSaveTimestamp,  // Unix time in ms
  55: optional string creationClientVersion,
  56: optional string featuresUpdateClientVersion,
  57: optional bool profileWasImported,
  9999: optional string lastSubscriptionId,
}

struct Runtime {
  1: optional common.CarModel uvpCarModel,
}

// The half that the server owns. Most replies carry the whole of it; the challenges' race replies a part.
struct ServerProfile {
  1: optional i64 modified,
  2: optional string name,
  4: optional common.TAccountType accountType,
  5: optional economy.TFund fund,
  7: optional map<common.CarClass, i32> upgradeClassParts,
  8: optional map<common.CarModel, i32> upgradeModelParts,
  9: optional map<string, i32> collectionCards,
  11: optional binary clanId,
  12: optional lootboxes.OpeningLootbox openingLootbox,
  13: optional lootboxes.LootboxInventory lootboxInventory,
  15: optional list<string> achievementRewardReceived,
  16: optional map<string, i32> completeCollections,
  17: optional list<cars.TPlayerCar> cars,
  18: optional list<cars.TPlayerModelUpgradeInfo> modelUpgrades,
  19: optional leagues.TProfileLeagueDetails league,
  20: optional common.GeneratedName generatedName,
  21: optional common.ValueWithTimestamp fuel,
  22: optional string activeRaceId,
  23: optional list<shop.Subscription> subscriptions,
  24: optional i32 level,
  25: optional cars.CalculatedValuesForClient clientValues,
  26: optional map<cars.BoosterType, cars.Boosters> boosters,
  27: optional common.ValueWithTimestamp tickets,
  29: optional shop.TDailySection dailyItems,
  30: optional i32 registered,  // Unix time in seconds
  31: optional set<string> notClaimedCards,
  32: optional set<string> unlockedModelParts,
  33: optional string iconId,
  34: optional i32 completedOfflineRaces,
  35: optional bool offlineRacesAvailable,
  36: optional list<offers.TOfferStatus> offerStatusList,
  37: optional i32 predefinedBoxIdx,
  38: optional bool predefinedBoxesEnabled,
  39: optional tutorial.TTutorialProfile tutorialProfile,
  40: optional tasks.TDailyTasksState dailyTasksState,
  41: optional common.IntValueWithTimestamp zodPointGenerator,
  42: optional ads.TAdsRewards adsRewards,
  43: optional progress.TDailyLogin dailyLogin,
  44: optional leagues.TLeagueDailyReward leagueDailyReward,
  45: optional Runtime runtime,
  46: optional cars.TPlayerStats playerStats,
  49: optional map<common.GlobalEvent, global_events.TPlayerEventState> geState,
  50: optional map<global_events.TGECurrency, i32> geCash,
  51: optional collections.TCollectionProgress collectionProgress,
  52: optional i32 completedRaces = 0,
  53: optional shop.TGiftedSubscription giftedSubscription,
  54: optional i32 lastRaceAdRewardReceived = -1,
  55: optional i32 totalCompletedRaces = 0,
  56: optional campaign.TCampaignProgress _campaignProgressDoNotUse,
  57: optional list<shop.TDailyRewardSubscription> dailyRewardSubscriptions,
  58: optional tasks.TDailyTickets dailyTickets,
  59: optional binary profileId,
  60: optional map<cars.ClassMaterial, i32> classMaterials,
  61: optional map<cars.TierBlueprint, i32> tierBlueprints,
  62: optional map<cars.Tool, i32> tools,
  63: optional bool carPartsConverted,
  64: optional list<seasons.TSeasonProgress> seasonProgressList,
  65: optional lootboxes.LootboxOpenInfo materialBoxOpenInfo,
  66: optional analytics.TAnalyticsInfo analyticsInfo,
  67: optional tasks.TNewUserTasksState newUserTasksState,
  68: optional progress.TFirstDayLoginInfo firstDayLoginInfo,
  69: optional shop.TSkinShopSection skinShopSection,
  70: optional map<string, lootboxes.TVehicleBoxOpenInfo> vehicleBoxOpensInfo,
  80: optional bool goldPackFirstBuyBonusAvailable,
  81: optional list<string> tutorialBlockIdsToSkip,
  82: optional lootboxes.TLootboxSequenceInfo lootboxSequenceInfo,
  83: optional i32 materialBoxShopAdViewCount,
  9000: optional seasonal_event.THalloweenInfo halloweenInfo,
}

struct Profile {
  1: optional binary id,
  3: optional ProfileVersion version,
  5: optional ClientProfile clientPart,
  6: optional ServerProfile serverPart,
  7: optional string playerTag,
  8: optional i32 playerAge,
}
