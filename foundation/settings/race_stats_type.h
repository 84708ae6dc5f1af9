#pragma once

namespace zr {

// What a race counts: one count and one value of each for every racer. The values are stored and sent over the network,
// so a new member goes to the end.
// clang-format off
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

}  // namespace zr
