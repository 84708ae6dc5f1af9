// The car catalogue, upgrades, ranks, skins and boosters.

namespace * zr.schema

include "common.thrift"

enum TSubscriptionOfferPopupType {
  LootboxSlot = 0,
  Events = 1,
  LevelUp = 2,
  ReturningOffer = 3,
}

enum BoosterType {
  Vaziruru = 0,
  Fuel = 1,
  Ticket = 2,
}

enum CarSkinRarity {
  Base = 0,
  Common = 1,
  Rare = 2,
  Epic = 3,
  IVC = 4,
  Special = 5,
}

enum ClassMaterial {
  RacingBasic = 0,
  RacingSpecial = 1,
  RacingLimited = 2,
  RacingExclusive = 3,
  RacingTarnel = 4,
  SportBasic = 5,
  SportSpecial = 6,
  SportLimited = 7,
  SportExclusive = 8,
  SportTarnel = 9,
  MuscleBasic = 10,
  MuscleSpecial = 11,
  MuscleLimited = 12,
  MuscleExclusive = 13,
  MuscleTarnel = 14,
  ExperimentalBasic = 15,
  ExperimentalSpecial = 16,
  ExperimentalLimited = 17,
  ExperimentalExclusive = 18,
  ExperimentalTarnel = 19,
  TruckBasic = 20,
  TruckSpecial = 21,
  TruckLimited = 22,
  TruckExclusive = 23,
  TruckTarnel = 24,
}

enum TCarLimitation {
  None = -1,
  CarModel = 0,
  CarRarity = 1,
  CarClass = 2,
  CarTierEquality = 3,
  CarTierMoreOrEquals = 4,
  RankMoreOrEquals = 5,
}

enum TCarSkinSlotType {
  Common = 0,
  Rare = 1,
  Epic = 2,
}

enum TierBlueprint {
  Tier1Factory = 0,
  Tier1Advanced = 1,
  Tier1Prototype = 2,
  Tier2Factory = 3,
  Tier2Advanced = 4,
  Tier2Prototype = 5,
  Tier3Factory = 6,
  Tier3Advanced = 7,
  Tier3Prototype = 8,
  Tier4Factory = 9,
  Tier4Advanced = 10,
  Tier4Prototype = 11,
  Tier5Factory = 12,
  Tier5Advanced = 13,
  Tier5Prototype = 14,
}

enum Tool {
  ToolCommon = 0,
  ToolImproved = 1,
  ToolExpert = 2,
}

enum UpgradeParameter {
  MaxSpeed = 1,
  WheelBase = 2,
  Acceleration = 3,
  NitroRestoreTime = 4,
  Flotation = 5,
  HandlingLossSpeedKmh = 6,
  NitroDuration = 7,
  NitroPower = 8,
  Power = 9,
  NitroActiveRestoreTime = 10,
}

enum ClassMaterialType {
  Basic = 0,
  Special = 1,
  Limited = 2,
  Exclusive = 3,
  Tarnel = 4,
}

enum TierBlueprintType {
  Factory = 0,
  Advanced = 1,
  Prototype = 2,
}

enum ToolType {
  Common = 0,
  Improved = 1,
  Expert = 2,
}

struct TPlayerCar {
  1: optional common.CarBaseId baseId,
  3: optional bool isFavorite,
  4: optional list<double> raceTimes,
  5: optional i64 lastRaceTimeDate,
  6: optional bool isAlive,
  7: optional common.CarModel carModel,
  8: optional common.CarClass carClass,
  9: optional common.CarRarity carRarity,
  10: optional common.CarTier carTier,
  11: optional bool disabled,
  12: optional i32 receivedTime,
}

struct TPlayerModelUpgradeInfo {
  1: optional common.CarModel carModel,
  2: optional i32 level,
  3: optional i32 stars,
}

struct FleetCars {
  1: optional list<string> cars,
  2: optional i32 slots,
  3: optional i32 selectedSlot,
}

// How many races the player started with cars of one model.
struct CarUsageInfo {
  1: optional common.CarModel carModel,
  2: optional i16 timesUsed,
}

struct TPlayerChoices {
  1: optional list<common.CarBaseId> unpackLater,
  2: optional common.TSocialNetworkType userNameTakenFrom,
  3: optional common.TSocialNetworkType whenPossibleTakeUserNameFrom,
}

struct TSubscriptionOfferPopupView {
  1: optional TSubscriptionOfferPopupType type,
  2: optional i32 lastTimePopupWasOpened,
}

// Things the player has not looked at yet.
struct TPlayerNotSeeYet {
  1: optional list<common.CarBaseId> unlockedCar,
  2: optional list<TSubscriptionOfferPopupView> subscriptionOffer,
  3: optional list<string> shopItemsForActivatedPromoCodes,
}

struct TPlayerStats {
  1: optional i64 maxTrophies,
}

// The catalogue attributes of one car variant.
struct TCarInfo {
  1: optional common.CarBaseId carBaseId,
  2: optional common.CarClass carClass,
  3: optional common.CarModel carModel,
  4: optional common.CarRarity carRarity,
  5: optional common.CarTier carTier,
  6: optional bool common,
  7: optional common.CarClass pseudoCarClass,
}

// One base car, that is the default variant of a car model, as the server configures it.
struct TDefaultCar {
  1: optional common.CarBaseId carBaseId,
  2: optional i32 carParts,
  3: optional i32 carExpReward,
  4: optional common.CarModel carModel,
  5: optional string carDescription,
}

// The settings of one car tier.
struct TCarTierSettings {
  1: optional common.CarTier tier,
  2: optional double gearsPerPart,
  3: optional i32 partsForDuplicate,
}

// One additional car restriction of a game event.
struct TCarLimitationSettings {
  1: optional string id,
  2: optional TCarLimitation carLimitation = TCarLimitation.None,
  3: optional common.CarTier allowedCarTier = common.CarTier.None,
  4: optional common.CarRarity allowedCarRarity = common.CarRarity.None,
  5: optional common.CarClass allowedCarClass = common.CarClass.None,
  6: optional list<common.CarModel> allowedCarModels,
  7: optional i32 allowedCarRank,
}

// The player's race statistics.
struct Stats {
  1: optional i32 raceCount,
  2: optional i32 raceInstantWins,
  3: optional i32 leagueCupsCountRecord,
  4: optional map<i32, list<CarUsageInfo>> carUsagePerDay,
  5: optional list<CarUsageInfo> carUsage,
  6: optional i32 leagueWins,
  7: optional i32 leagueMvp,
}

// The costs of one car level for one tier.
struct CarUpgradeLevels {
  1: optional i32 level,
  2: optional i32 upgradeClassParts,
  3: optional i32 upgradeSoftCurrency,
  4: optional i32 levelUpCarParts,
  5: optional i32 levelUpSoftCurrency,
  6: optional common.CarTier tier,
  7: optional i32 expReward,
  8: optional list<string> upgradeCost,
}

struct CarUpgradeParametersLevel {
  1: optional common.CarModel carModel,
  2: optional list<i32> levelsMaxSpeed,
  3: optional double deltaMaxSpeed,
  4: optional list<i32> levelsAcceleration,
  5: optional double deltaAcceleration,
  6: optional list<i32> levelsVelocitySlow,
  7: optional double deltaVelocitySlow,
  8: optional list<i32> levelsNitroPower,
  9: optional double deltaNitroPower,
  10: optional list<i32> levelsNitroDuration,
  11: optional double deltaNitroDuration,
}

// The value range of one car parameter for all models.
struct UpgradeParameterSettings {
  1: optional UpgradeParameter parameter,
  2: optional double min,
  3: optional double max,
}

struct UpgradeParameterCar {
  1: optional common.CarModel carModel,
  3: optional double maxSpeed,
  4: optional double wheelBase,
  6: optional double acceleration,
  8: optional double nitroRestoreTime,
  11: optional double flotation,
  12: optional double handlingSpeedFactor,
  13: optional double nitroDuration,
  15: optional double nitroPower,
  16: optional double power,
  17: optional double nitroActiveRestoreTime,
}

struct TCarRank {
  1: optional common.CarModel carModel,
  2: optional list<double> levels,
}

// The rank of one model at each level for one star count.
struct TCarStarRank {
  1: optional common.CarModel carModel,
  2: optional i32 numStars,
  3: optional list<double> levels,
}

// The change of a car's rank when a race asks for a car of a certain class.
struct TCarRankBonus {
  1: optional common.CarClass carClass,
  2: optional double truck,
  3: optional double muscle,
  4: optional double racing,
  5: optional double sport,
  6: optional double experimental,
}

// The cost of one star step, the same for all models.
struct StarupCost {
  1: optional i32 stars,
  2: optional i32 starupCost,
}

struct CarXpByLevelUpdate1 {
  1: optional i32 level,
  2: optional i32 xp,
}

struct TCarSkinPrefab {
  1: optional common.CarBaseId carBaseId,
  2: optional CarSkinRarity rarity,
}

// One slot of the player's rotating skin shop.
struct TCarSkinSlot {
  1: optional TCarSkinSlotType type,
  2: optional string price,
  4: optional common.CarBaseId carBaseId,
  5: optional bool purchased,
}

// A kind of skin-shop slot in the configuration.
struct TCarSkinSlotPrefab {
  1: optional TCarSkinSlotType type,
  2: optional string price,
  4: optional i32 carsForUnlock,
}

// Ties a group of skins to a unique event and gives the group its name and badge.
struct TCarUniqueSkin {
  1: optional common.UniqueEvent event,
  2: optional list<common.CarBaseId> skins,
  3: optional string badge,
  4: optional string name,
  5: optional string android_badge,
}

// Cars and skins that one client version, or every one, must not show.
struct CarBaseIdDisable {
  1: optional string clientVersion,
  2: optional list<common.CarBaseId> cars,
}

// One booster that the shop can sell.
struct BoosterPrefab {
  1: optional string id,
  2: optional BoosterType type,
  3: optional i32 durationMinutes,
  4: optional double fuelSpeedUp,
  5: optional i32 vaziruruForLeague,
  6: optional i32 vaziruruPercentForCampaign,
  7: optional i32 vaziruruForEvent,
  8: optional double ticketsSpeedUp,
  9: optional i32 leagueRacesPerDayLimit,
  10: optional list<i32> daysOfWeek,
}

// The player's state of one booster type.
struct Boosters {
  1: optional string id,
  2: optional i32 endTime,  // Unix time in seconds
  3: optional common.IntValueWithTimestamp leftLeagueRacesPerDay,
}

// How fuel and tickets refill.
struct FuelPrefab {
  1: optional double restoreIntervalMinutes,
  2: optional double priceGoldForMinute,
}

struct CalculatedValuesForClient {
  1: optional i32 maxFuel,
  2: optional common.LinearSpline fuel,
  3: optional common.LinearSpline tickets,
  4: optional i32 maxTickets,
  5: optional i32 zodPointsAvailable,
}
