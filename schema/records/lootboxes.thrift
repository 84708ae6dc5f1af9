// Lootbox definitions, their drops, and the player's slots.

namespace * zr.schema

include "common.thrift"

enum LootBoxState {
  Empty = 0,
  Ready = 1,
  InProgress = 2,
  Loot = 3,
}

enum LootboxType {
  VehicleBox = 0,
  MaterialBox = 1,
  LeagueBox = 2,
  TutorialBox = 3,
}

struct TLootbox {
  1: optional string boxId,
  2: optional string boxName,
  3: optional i32 minHard,
  4: optional i32 maxHard,
  5: optional i32 minSoft,
  6: optional i32 maxSoft,
  7: optional i32 totalModelParts,
  8: optional i32 amountTypesModel,
  9: optional i32 minPartsTier5,
  10: optional i32 maxPartsTier5,
  11: optional i32 minTypesTier5,
  12: optional i32 maxTypesTier5,
  13: optional double probabilityPartsTier5,
  14: optional i32 minPartsTier4,
  15: optional i32 maxPartsTier4,
  16: optional i32 minTypesTier4,
  17: optional i32 maxTypesTier4,
  18: optional double probabilityPartsTier4,
  19: optional i32 minPartsTier3,
  20: optional i32 maxPartsTier3,
  21: optional i32 minTypesTier3,
  22: optional i32 maxTypesTier3,
  23: optional double probabilityPartsTier3,
  24: optional i32 minPartsTier2,
  25: optional i32 maxPartsTier2,
  26: optional i32 minTypesTier2,
  27: optional i32 maxTypesTier2,
  28: optional double probabilityPartsTier2,
  29: optional i32 amoutClassParts,
  30: optional i32 amoutTypesClassParts,
  31: optional double probabilityRacing,
  32: optional double probabilitySport,
  33: optional double probabilityMuscle,
  34: optional double probabilityExperimental,
  35: optional double probabilityTruck,
  36: optional i32 minFuel,
  37: optional i32 maxFuel,
  38: optional double probabilityFuel,
  39: optional i32 minTickets,
  40: optional i32 maxTickets,
  41: optional double probabilityTickets,
  42: optional double openingTimeSeconds,
  43: optional list<string> items,
  45: optional double dropWeight,
  46: optional string iconId,
  47: optional bool tutorial,
  48: optional bool triggerOffer,
  49: optional bool requireTierUnlock,
  50: optional bool requireReceivedModel,
  51: optional double probabilityOfNewModel,
}

// A lootbox profile or the contents of one box.
struct LootboxInfo {
  1: optional string id,
  2: optional string infoId,
  3: optional LootBoxState state,
  4: optional common.TCashType storeCash,
  5: optional i32 cashCount,
  6: optional i32 gears,
  7: optional i32 coins,
  8: optional list<string> upgradeModelParts,
  9: optional list<string> upgradeClassParts,
  10: optional i32 fuel,
  11: optional i32 tickets,
  12: optional list<string> otherItems,
  13: optional double openingTimeSeconds,
  14: optional string iconId,
  15: optional bool tutorial,
  16: optional bool triggerOffer,
}

// A box kind with one weighted drop list.
struct LootboxWithUnifiedDrop {
  1: optional LootboxType type,
  2: optional string boxId,
  3: optional string boxName,
  4: optional string iconId,
  5: optional list<string> dropItems,
  6: optional list<string> guaranteedDropItems,
  7: optional list<string> seasonDropItems,
  8: optional double probabilityOfNewCarModel,
  9: optional double openingTimeSeconds,
  10: optional string description,
  11: optional list<string> uniqueItems,
  12: optional i32 dropItemsCount,
  13: optional string color,
  14: optional string configId,
  15: optional list<common.CarBaseId> cars,
}

struct TVehicleBoxConfig {
  1: optional string configId,
  2: optional list<double> baseProbabilityByTier,
  3: optional list<i32> guaranteedOpensCountByTier,
  4: optional list<double> guaranteedProbabilityByTier,
  5: optional list<double> promotedVehicleProbabilityByOpensCount,
  6: optional list<double> tier1NewCarProbabilityByCarsCount,
  7: optional list<double> tier2NewCarProbabilityByCarsCount,
  8: optional list<double> tier3NewCarProbabilityByCarsCount,
  9: optional list<double> tier4NewCarProbabilityByCarsCount,
  10: optional list<double> tier5NewCarProbabilityByCarsCount,
}

// The server's counters of vehicle-box openings.
struct TVehicleBoxOpenInfo {
  1: optional i32 tier1OpensCount,
  2: optional i32 tier2OpensCount,
  3: optional i32 tier3OpensCount,
  4: optional i32 tier4OpensCount,
  5: optional i32 tier5OpensCount,
  6: optional i32 promotedOpensCount,
}

// The new-car probability of vehicle boxes for one car count.
struct VehicleBoxDropSettings {
  1: optional i32 carsCount,
  2: optional double probabilityOfNewCarModel,
}

// The drop list of a new player's material box at one count of openings.
struct MaterialBoxDropSettings {
  1: optional i32 opensCount,
  2: optional list<string> dropItems,
}

struct LootboxSlot {
  1: optional string type,
  2: optional i64 startTime,  // Unix time in ms
  3: optional i64 seed,
  4: optional bool previewAvailable,
}

struct LootboxInventory {
  1: optional list<LootboxSlot> slots,
  3: optional list<LootboxSlot> instantBoxes,
  4: optional LootboxSlot auxiliarySlot,
}

struct OpeningLootbox {
  1: optional string type,
  2: optional i64 startTime,
  3: optional i64 seed,
}

struct LootboxSlotConfig {
  1: optional i16 unlockOnPlayerReachLevel,
  2: optional string unlockOnPlayerPurchaseShopId,
  3: optional bool monthlyCardOnly,
}

// The counters of material-box openings.
struct LootboxOpenInfo {
  1: optional bool newPlayerDropAvailable,
  2: optional i32 opensCount,
  3: optional i32 guaranteedOpensCount,
}

// One rotating vehicle box of the shop.
struct LootboxSeasonSlot {
  1: optional i16 slotIndex,
  2: optional string lootboxShopItemId,
  3: optional i64 endTimeMs,  // Unix time in ms
}

// One step of the scripted lootbox sequence.
struct TLootboxSequence {
  1: optional i32 number,
  2: optional bool newCar,
  3: optional common.CarTier carTier,
  4: optional common.CarClass carClass,
  5: optional common.CarModel carModel,
}

// The player's place in the scripted lootbox sequence.
struct TLootboxSequenceInfo {
  1: optional bool available,
  2: optional i32 number,
}
