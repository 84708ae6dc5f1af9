#pragma once

#include <cstdint>

#include "platform/core/enumeration.h"

// The enumerations by which race settings are keyed. Their values are stored and sent over the network, so they must
// not change.

namespace zr {

// clang-format off
// One count and one value of each for every racer.
enum class RaceStatsType {
  Coin, SpeedBoost, SpeedUpZone, Shield, Magnet, Nitro, Unknown, Bonus, Takedown, Trophy, AirTrick, Gear,
  CompleteLap, InflictedDamage, DestroyCar, DestroyLeader, DestroyNemesis, BigRampJump, SmallRampJump,
  FireRingJump, LoopRide, PitStop, MutualDamage, DamagedOpponentByTrap, DestroyedOpponentByTrap,
  TrapActivation, GorvakTrapActivation, TaxiTrapActivation, GiantGatorTrapActivation, BossDamage,
  BossMaxDamage, BossLastDamage, InstantTaskComplete, ObstacleHitChain, TwinstackNormalDamage,
  TwinstackGhostTakeDown, TwinstackGhostDamage, DamageMultiplier, ReceiveDamage, ReceiveTakedown,
  TakedownByEnvironment, StealScore, DriftLength, Score, JumpDuration, NearMiss, StatistTakedown, TripleNitro,
  NitroFlash, DriftScore, Shocked, GateScore, GateTime, DriftNice, DriftGreat, DriftPerfect, AbilityLightning,
  AbilityMine, AbilityGhostMode, DriftFail, Destroyed, DestructSimpleObstacle, GoalVolume, HiddenObject,
  StartPerfect, TopSpeed, TripleNitroCollect, SingleNitro, DoubleNitro, DriveDistance, Speed, WallCollisions,
};
// clang-format on
template <>
struct EnumRange<RaceStatsType> {
  static constexpr int first = 0, last = 71;
};

// clang-format off
// Announcements on the screen.
enum class GameplayNotificationType {
  None, TakedownsInARow, LoseLeadership, Leading, LeadingTime, LeaderTakedownByPlayer, LeaderTakedown,
  NemesisTakedownByPlayer, NemesisTakedown, NemesisChange, CoinsCollected, DamageInflictedByPlayer,
  DamageInflictedByOpponent, MutualDamage, GorvakTrapActivated, TaxiTrapActivated, GiantGatorTrapActivated,
  TakedownByGorvak, TakedownByTaxi, TakedownByGiantGator, TakedownByTwinstack, TakedownByPhantomDog,
  InstantWinCollectCoins, InstantWinDestructedCars, InstantWinLeadTime, InstantWinFinishTutorial,
  InstantWinFinishCampaign, CarSpawn, BossArrived, BossEscaped, BotTakedownByBot, BotTakedownByPlayer,
  TimeIsOver, TeamNearWin, Shocked, GateScore, Expulsion,
};
// clang-format on

// clang-format off
// Small tasks that come up during a race. The Break ones have the values of their obstacles.
enum class InstantTaskType {
  CollectCoins, LoopDrive, BigRampJump, SmallRampJump, TrapActivation, AvoidDamage, DriveDistance,
  GorvakTrapActivation, TaxiTrapActivation, GiantGatorTrapActivation, BreakColumn, BreakFirehydrant, BreakPot,
  BreakLightPost, BreakMailBoxBlue, BreakMailBoxGreen, BreakPedestrianLight, BreakRoadworkstick,
  BreakSignOneWay, BreakTrafficLight, BreakAnyObstacle,
};
// clang-format on

// Contests between the racers of one race.
enum class CompetitionType : uint8_t {
  CollectCoins = 0,
  DriveLongestDistance = 20,
  Vantor = 80,
  LineRace = 100,
  None = 255,
};
template <>
struct EnumRange<CompetitionType> {
  static constexpr int first = 0, last = 255;
};

enum class RaceEndType {
  FinishCampaign,
  TimeIsOver,
  GiveUp,
  AllPlayerCarsDestroyed,
  ReachFinish,
  Eliminated
};

enum class GateType { Default, Gold };

// What a pick-up gives.
enum class PowerUpReward {
  Coin = 20,
  SpeedUpZone = 40,
  Shield = 80,
  Nitro = 120,
  AbilityLightning = 130,
  AbilityMines = 140,
  AbilityGhost = 150,
  None = 254,
  Unknown = 255,
};
template <>
struct EnumRange<PowerUpReward> {
  static constexpr int first = 0, last = 255;
};

}  // namespace zr
