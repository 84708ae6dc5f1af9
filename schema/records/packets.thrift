// Packets between players and race server that carry a record.

namespace * zr.schema

// The client's version request and the server's answer.
struct UPacketServerVersion {
  1: optional string version,
}

// The client asks the server to accept its connection.
struct UPacketAcceptConnection {
  1: optional string gameLiftId,
}

struct UPacketRequestAuth {
  1: optional i32 key,
  2: optional i32 serverId,
}

struct SelectedCars {
  1: optional string id,
  2: optional i16 baseCarId,
  3: optional i16 levelCar,
}

struct UPacketResponseAuth {
  1: optional i32 key,
  2: optional i32 serverId,
  3: optional string remoteId,
  4: optional string name,
  5: optional list<SelectedCars> cars,
  6: optional i32 leagueIndex,
}

// The server confirms the authentication.
struct UPacketAuthSuccess {
  1: optional i32 serverId,
}

// The client asks for the teams of the race.
struct UPacketGetTeams {
  1: optional string remoteId,
}

struct UPacketTeamPlayer {
  1: optional string Id,
  2: optional i32 serverId,
  3: optional string name,
  4: optional i32 carBaseId,
  5: optional i32 level,
  6: optional list<i32> upgrades,
  7: optional i32 cups,
  8: optional string iconId,
  9: optional i32 bonusesRankGain,
  10: optional i32 numStars,
}

struct UPacketTeams {
  1: optional string ourPlayer,
  2: optional i8 ourTeam,
  3: optional map<i8, list<UPacketTeamPlayer>> teamPlayers,
}

// The server tells a client about one player slot.
struct UPacketAddPlayer {
  1: optional i32 serverId,
  2: optional string remoteId,
  3: optional string name,
  4: optional i8 team,
  5: optional bool isNotPlayable,
}

// A slot's car changes between human and AI driving.
struct UPacketAIPlayer {
  1: optional i32 serverId,
  2: optional i8 enabled,
}

// Removal of a player on a client.
struct UPacketDelPlayer {
  1: optional i32 serverId,
}

struct UPacketSetRaceParam {
  1: optional i32 serverId,
  2: optional double raceTimeLeft,  // seconds since the start, despite the name
  3: optional string codeRaceName,
  4: optional i32 startRaceTick,
}

struct UPacketInput {
  1: optional i32 serverId,
  2: optional i32 tick,
  3: optional i32 inputFlags,
}

// An emote shown above a player's car.
struct UPacketEmotion {
  1: optional i32 serverId,
  2: optional i16 emotion,
}

struct UPacketFinish {
  1: optional i32 serverId,
  2: optional string carId,
  4: optional string reason,
  5: optional double time,  // seconds
}

struct UPacketUpdateScore {
  1: optional map<i32, double> scores,
  2: optional double team1Time,
  3: optional double team2Time,
}

// The race has ended for everybody.
struct UPacketFinishAll {
  1: optional list<i32> playerIds,
  2: optional string reason,
  3: optional double time,  // seconds
  4: optional UPacketUpdateScore scores,
}

// The race statistics of one player.
struct UPacketUpdateStats {
  1: optional map<i8, map<i8, list<i32>>> statsOfCars,
  2: optional i32 serverId,
}

struct UPacketUpdateNetState {
  1: optional i32 netId,
  2: optional i8 enable,
}

// A car is destroyed, or a client reports that it destroyed a car.
struct UPacketDestructCar {
  1: optional i32 serverId,
  2: optional i32 dealerServerId,
  3: optional i32 reason,
  4: optional i32 throwTypeId,
  5: optional double contactX,
  6: optional double contactY,
  7: optional double contactZ,
  8: optional double impulseX,
  9: optional double impulseY,
  10: optional double impulseZ,
  11: optional i32 tick,
  12: optional i32 destructTick,
}

// The server has destroyed a player's car object.
struct UPacketDestroyCar {
  1: optional i32 serverId,
  2: optional i32 tick,
}

// A car took damage.
struct UPacketDamageCar {
  1: optional i32 serverId,
  4: optional i32 dealerServerId,
  5: optional i8 type,
  6: optional bool isAlive,
}

// The server began the destroy-and-respawn of the receiving player's car.
struct UPacketBeginRespawn {
  1: optional i32 tick,
}

struct UPacketRequestSpawnCar {
  1: optional i32 key,
  2: optional i8 type,
  3: optional string carId,
}

// The server sends a player's car to the pit.
struct UPacketPitStop {
  1: optional i32 serverId,
  3: optional i8 spawnInBlob,
  4: optional bool isAlive,
}

// The launch zone that a car reached in the engine-rev minigame at the race start.
struct UPacketAccelerateMiniGame {
  1: optional i32 serverId,
  2: optional i32 zone,
}

struct UPacketEnergyCapacity {
  1: optional bool isReady,
  2: optional bool isActive,
  3: optional double value,
  4: optional double speed,
}

struct UPacketBoost {
  1: optional i32 serverId,
  2: optional double timeSend,
  3: optional i64 tick,
  4: optional bool isActive,
  5: optional i8 lastCapacityValue,
  6: optional i8 step,
  7: optional i8 boostMode,
  8: optional bool minigameBoostLock,
  9: optional list<double> previousCapacities,
}

// Boost-energy state of a car.
struct UPacketEnergy {
  1: optional i32 serverId,
  2: optional double timeSend,
  3: optional i64 tick,
  4: optional i8 currentCapacityIndex,
  5: optional list<UPacketEnergyCapacity> capacities,
  6: optional double accumulationValue,
  7: optional double accumulationSpeed,
  8: optional bool haveBoostData,
  9: optional UPacketBoost boost,
}

struct UPacketCollectGate {
  1: optional i32 gateId,
  2: optional i32 count,
}

struct UPacketSpawnMine {
  1: optional i32 mineIdx,
  2: optional i32 playerId,
  3: optional i32 posX,
  4: optional i32 posY,
  5: optional i32 posZ,
  6: optional i32 directionForward,
  7: optional i32 directionUp,
}

struct UPacketDespawnMine {
  1: optional i32 mineIdx,
}

struct UPacketCollectCoin {
  1: optional i32 netId,
}

struct UPacketCollectPowerUp {
  1: optional i32 serverId,
  2: optional i16 reward,
  3: optional double rewardAmount,
  4: optional double effectTime,
  5: optional double radius,
}

struct UPacketAddQuadro {
  1: optional i32 netId,
  2: optional i32 rewardIndex,
}

struct UPacketDelQuadro {
  1: optional i32 netId,
}

struct UPacketDamageObstacle {
  1: optional i32 netId,
  2: optional double hp,
  3: optional double damage,
  4: optional i32 dealerServerId,
  5: optional i8 type,
}

struct UPacketBreakObstacle {
  1: optional i32 netId,
}

struct UPacketRespawnObstacle {
  1: optional i32 netId,
}

struct UPacketLoadingComplete {}

struct UPacketAttachCar {}
