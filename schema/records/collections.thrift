// Card collections, collector levels, bonuses and synergies.

namespace * zr.schema

include "achievements.thrift"
include "common.thrift"

enum CollectionCardRarity {
  Common = 0,
  Uncommon = 1,
  Rare = 2,
  Epic = 3,
  Legendary = 4,
}

enum TCollectionBonusType {
  None = 0,
  TopSpeed = 1,
  RespawnTime = 2,
  SpeedAfterRespawn = 3,
  AdditionalParts1 = 4,
  AdditionalParts2 = 5,
  AdditionalParts3 = 6,
  AdditionalParts4 = 7,
  AdditionalParts5 = 8,
  MaxTickets = 9,
  ExtraCurrency = 10,
  Acceleration = 11,
  DriftDeceleration = 12,
  DriftReduceRedTime = 13,
  DriftReduceYellowTime = 14,
  NitroRecoveryOnNitro = 15,
  FrictionSpeedLoss = 16,
  LaunchAcceleration = 17,
  NitroRestoreTime = 18,
  AcceleratorsEffect = 19,
  AccelerationAfterLanding = 20,
  AirPocketAcceleration = 21,
  LaunchReduceWhiteZone = 22,
  LaunchReduceYellowZone = 23,
  NitroTime = 24,
  DriftEffectTime = 25,
  TurningDeceleration = 26,
  LiftingDeceleration = 27,
  SurfaceFlotation = 28,
  SlopeAcceleration = 29,
  ExtraBasicMaterials = 30,
  ExtraSpecialMaterials = 31,
  ExtraLimitedMaterials = 32,
  ExtraExclusiveMaterials = 33,
  ExtraTarnelMaterials = 34,
  ExtraFactoryBlueprints = 35,
  ExtraAdvancedBlueprints = 36,
  ExtraPrototypeBlueprints = 37,
  ExtraCarPartsT1 = 39,
  ExtraCarPartsT2 = 40,
  ExtraCarPartsT3 = 41,
  ExtraCarPartsT4 = 42,
  ExtraCarPartsT5 = 43,
}

enum TCollectionType {
  Grand = 0,
  Set = 1,
  Timed = 2,
}

enum SynergyType {
  DriftPower = 0,
  DriftTiming = 1,
  NitroRestoreTime = 2,
}

struct Collection {
  1: required string id,
  2: optional string name,
  3: optional TCollectionType type,
  4: optional list<string> cardIds,
  5: optional string iconId,
  6: optional bool repeatable,
  7: optional list<string> rewards,
}

struct CollectionCard {
  1: required string id,
  2: optional common.CarBaseId carId,
  3: optional CollectionCardRarity rarity,
  4: optional string series,
  5: optional common.CarModel carModel,
  6: optional list<string> firstRewards,
}

struct CollectionTobrin {
  1: required string id,
  2: optional string name,
  3: optional list<string> cardIds,
  4: optional string iconId,
}

// The definition of one bonus kind.
struct CollectionBonus {
  1: optional string id,
  2: optional string name,
  3: optional string description,
  4: optional double uiValueMod = 1.0,
  5: optional bool isPercent,
  6: optional bool isEnabled,
  7: optional string categoryId,
  8: optional bool isUiFloatValue,
  9: optional double maxValue,
  10: optional i32 maxCarRankGain,
}

// The drop weight of one card rarity.
struct TCollectionCardDropSettings {
  1: optional CollectionCardRarity rarity,
  2: optional i32 dropChanceWeight,
}

struct CollectorLevel {
  1: optional i32 level,
  2: optional i32 points,
  3: optional list<string> bonuses,
  4: optional list<string> rewards,
  5: optional list<string> subscriberRewards,
}

struct TCollectorData {
  1: optional i32 level = 1,
  2: optional i32 points = 0,
  3: optional i32 lastLevelAdRewardReceived = 0,
}

struct TCollectionProgress {
  1: optional list<common.CarBaseId> claimedCarSkins,
  2: optional list<achievements.AchievementStateItem> achievementStates,
  3: optional TCollectorData collectorData,
  4: optional map<string, i32> upgradesCollectionProgress,
  5: optional list<common.CarModel> claimedCars,
  6: optional map<TCollectionBonusType, double> bonuses,
}

// The cars-collection entry of one car model.
struct CarCollectionItem {
  1: optional common.CarModel carModel,
  2: optional i32 collectorPoints,
  3: optional string bonusId,
  4: optional double bonusValue,
  5: optional string carDescription,
}

// The skins-collection entry of one car variant.
struct SkinCollectionItem {
  1: optional string id,
  2: optional common.CarBaseId carId,
  3: optional i32 collectorPoints,
  4: optional string bonusId,
  5: optional double bonusValue,
  6: optional string rarity,
}

// One set of the upgrades collection.
struct UpgradesCollectionItem {
  1: optional string id,
  2: optional string name,
  3: optional string iconId,
  4: optional list<common.CarModel> cars,
  5: optional list<string> levels,
}

// One step of an upgrades-collection set.
struct UpgradesCollectionLevel {
  1: optional string id,
  2: optional i32 points,
  3: optional i32 collectorPoints,
  4: optional string bonusId,
  5: optional double bonusValue,
}

struct SynergyCarInfo {
  1: optional string id,
  2: optional string name,
  3: optional list<common.CarModel> cars,
}

// One level row of one synergy.
struct SynergyLevelInfo {
  1: optional string id,
  2: optional i32 level,
  3: optional list<double> bonusDelta,
}

// The player's collected stage of one synergy.
struct SynergyProfileData {
  1: optional string id,
  2: optional i32 collectedStage,
}
