// Achievements and bingo tasks.

namespace * zr.schema

include "common.thrift"
include "events.thrift"

enum AchievementSection {
  NONE = -1,
  SOCIAL = 0,
  DESTRUCTIONS = 1,
  COMPETITION = 2,
  COLLECTING = 3,
  TECH_ADVANCE = 4,
}

enum AchievementSubSection {
  NONE = -1,
  LEAGUES = 0,
  SOCIALIZING = 1,
  ENVIRONMENT = 2,
  CLASHES = 3,
  LEADERSHIP = 4,
  HIGH_SCORES = 5,
  SKILLS_AND_STUNTS = 6,
  CAMPAGN = 7,
  COLLECTIONS = 8,
  SKINS = 9,
  RESOURCES = 10,
  UPGRADES = 11,
  TIRES = 12,
  CLASSES = 13,
}

enum AchievementType {
  COMMON = 0,
  CAR_MODEL = 1,
  CITY = 2,
}

enum TRaceMode {
  None = -1,
  League = 0,
  Campaign = 1,
  Event = 2,
  DailyChallenge = 3,
}

enum AchievementMechanicType {
  COLLECT_COIN = 0,
  BARREL_ROLLS = 1,
  KNOCKDOWNS = 2,
  COINS_COUNT = 10,
  GEARS_COUNT = 11,
  COLLECTION_COUNT = 12,
  OPEN_BOX_COUNT = 13,
  DAMAGE = 20,
  DAMAGE_TAKEN = 21,
  INSTANST_WIN = 30,
  PIT_STOP = 31,
  USE_ABILITY = 32,
  WIN_FIST_POSITION = 33,
  RACE_COMPLETE = 34,
  KILL_BOSS = 40,
  KILL_LEADER = 41,
  KILL_OPPONENT = 42,
  TRAP_ACTIVATED = 50,
  TRAP_TRAPPED = 51,
  TRAP_KILL_PLAYER = 52,
  DISTANCE = 60,
  DISTANCE_NITRO = 61,
  TIME_IN_AIR = 62,
  JOIN_CLAN = 70,
  RACE_IN_LEAGUE = 80,
  TAKE_UP_CHALLENGE = 81,
  MAKE_PERFECT_START = 82,
  GOOD_DRIFT = 83,
  GREAT_DRIFT = 84,
  PERFECT_DRIFT = 85,
  NITRO_FLASH = 86,
  TRIPLE_NITRO = 87,
  CAR_UPGRADE = 88,
  COLLECT_CAR_CARDS = 89,
  UPGRADE_ACCELERATION = 90,
  GLINTGOLD_ON_UPGRADES = 91,
  FRIENDS_COUNT = 92,
  FINISH_RACE = 93,
  DESTROY_ON_RACE = 94,
  TIRE_KILLER = 95,
  MVP_COUNT = 96,
  DESTROY_OPPONENTS = 97,
  UPGRADE_SPEED = 98,
  CAR_PARTS_SPENT = 99,
  COLLECT_SKINS = 100,
  TROPHY_COUNT = 101,
  DESTROY_STATISTS = 102,
  CARS_COUNT = 103,
  COMMON_DRIFT = 104,
  VAZIRURU_COUNT = 105,
  LEAGUE_WIN_COUNT = 106,
}

// One task achievement or bingo task.
struct AchievementPrefab {
  1: optional string id,
  2: optional string name,
  3: optional string description,
  4: optional string iconName,
  5: optional AchievementMechanicType mechanicType,
  6: optional i32 count,
  7: optional bool inOneRace,
  8: optional string previousAchievementId,
  9: optional list<string> dropItemsIds,
  11: optional string googleAchievId,
  12: optional string iosAchievId,
  13: optional string units,
}

// The player's progress in one task achievement or bingo task.
struct AchievementState {
  1: optional string id,
  2: optional i32 current,
  3: optional bool collected,
}

struct AchievementProfile {
  1: optional list<AchievementState> achievementStates,
}

struct AchievementsTableItem {
  1: optional string id,
  2: optional string name,
  3: optional string description,
  4: optional string iconName,
  5: optional AchievementMechanicType mechanicType,
  6: optional string googleAchievId,
  7: optional string iosAchievId,
  8: optional string units,
  9: optional AchievementType type,
  10: optional AchievementSection section,
  11: optional list<string> stages,
  12: optional string filter,
  13: optional AchievementSubSection subSection,
}

// One stage of a collection achievement.
struct AchievementStage {
  1: optional string stageId,
  2: optional i32 count,
  3: optional i32 collectorPoints,
  4: optional string bonusId,
  5: optional double bonusValue,
  6: optional list<string> dropItemsIds,
  7: optional double mechanicValue,
}

// Conditions under which a collection achievement counts.
struct AchievementFilter {
  1: optional string filterId,
  2: optional i32 friendsCount,
  3: optional string city,
  4: optional common.CarModel playerCarModel,
  5: optional common.CarModel opponentCarModel,
  7: optional string obstacleType,
  8: optional bool isRareCar,
  9: optional common.CarTier carTier,
  10: optional i32 carLevel,
  11: optional common.CarClass carClass,
  12: optional TRaceMode raceMode = TRaceMode.None,
  13: optional events.TRaceGoalType raceGoal = events.TRaceGoalType.None,
}

// The player's progress in one collection achievement.
struct AchievementStateItem {
  1: optional string id,
  2: optional i32 count,
  3: optional i32 lastClaimedStage,
}
