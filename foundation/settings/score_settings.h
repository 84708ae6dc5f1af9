#pragma once

#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

// What racers get for what they do, and what the screen says about it. Texts are keys of the language tables. The
// enumerations' values are stored and sent over the network, so they must not change.

enum class GateType { Default, Gold };

struct ScoreSettings : Asset {
  struct ScoreStatData {
    RaceStatsType statType = RaceStatsType::Unknown;
    float multiplier = 0;          // score of one unit of the statistic
    std::string text, textSingle;  // for several and for one

    // A feat that is worth several points brings them at once.
    bool CountsSeveral(int amount) const { return multiplier <= 1 && amount > 1; }
    static void Describe(FieldTable& table);
  };
  struct GateData {
    GateType gateType = GateType::Default;
    std::vector<float> gateReward;  // for the first, second, ... time through the same gate
    static void Describe(FieldTable& table);
  };

  std::vector<ScoreStatData> statsForScore;
  std::vector<GateData> pointsForGates;
  std::vector<GateData> timeForGates;  // seconds

  std::string obstaclesHitChainText;
  float obstaclesHitChainTimeFrame = 0;  // seconds without a hit that end a chain
  float obstaclesMinHitsCountForChain = 0;

  // The fractions of the victim's score that the attacker gains.
  float opponentDestruction = 0, nemesisDestruction = 0, leaderDestruction = 0, opponentDamage = 0;
  // The fractions of its own score that are counted against a car that is damaged or destroyed.
  float damageFromOpponent = 0, destructionByOpponent = 0, destructionByEnvironment = 0;
  float opponentMutualDamage = 0;  // without effect

  // Returns a neutral entry for a type that is not listed.
  const ScoreStatData& GetScoreStatData(RaceStatsType type) const;
  bool RaceStatAffectScore(RaceStatsType type) const;
  int GatePointMaxNumber(GateType type) const;
  int GateTimeMaxNumber(GateType type) const;
  // `number` counts the times that the gate was passed before.
  int GetGatePointsForNumber(int number, GateType type) const;
  float GetGateTimeForNumber(int number, GateType type) const;
  static void Describe(FieldTable& table);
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

// Announcements during a race, by stage.
struct RaceEventsSettings : Asset {
  struct EventData {
    std::string message;
    int priority = 0;       // higher ones are shown first
    float maxDelay = 0;     // seconds that it may wait or stay
    bool positive = false;  // good news
    static void Describe(FieldTable& table);
  };
  struct EventDataByStage {
    GameplayNotificationType type = GameplayNotificationType::None;
    std::vector<EventData> dataByStage;
    static void Describe(FieldTable& table);
  };
  struct GateComboData {
    int number = 0;  // of gates in a row
    std::string message;
    int scoreBonus = 0;
    float timeBonus = 0;  // seconds
    static void Describe(FieldTable& table);
  };

  float lastAttackerCacheTime = 5;    // seconds in which a takedown is still credited
  float takedownsInARowInterval = 5;  // seconds between two that continue a row
  float leadershipSettleTime = 2;     // seconds for which a new leader keeps the lead before that is told
  // The thresholds at which the next stage of an announcement begins.
  std::vector<float> leadershipTimeStages;  // seconds
  std::vector<int> takedownsCountStages, coinsCollectionStages, takedownsInARowStages;
  std::vector<EventDataByStage> eventDataList;
  std::string gateScoreMessage, gateTimeMessage;
  std::vector<GateComboData> gateCombosData;
  Curve hudProgressStartPartCurve;  // shapes the goal's progress bar at the start of a race
  float hudProgressStartPart = 0;   // the fraction of the bar to which that curve applies

  const EventData* GetEventData(GameplayNotificationType type, int stage) const;  // null when not listed
  const EventData* GetDefaultEventData(GameplayNotificationType type) const { return GetEventData(type, 0); }
  const GateComboData* GetGateCombosData(int number) const;
  static void Describe(FieldTable& table);
};

// clang-format off
// Small tasks that come up during a race. The Break ones have the values of their obstacles.
enum class InstantTaskType {
  CollectCoins, LoopDrive, BigRampJump, SmallRampJump, TrapActivation, AvoidDamage, DriveDistance,
  GorvakTrapActivation, TaxiTrapActivation, GiantGatorTrapActivation, BreakColumn, BreakFirehydrant, BreakPot,
  BreakLightPost, BreakMailBoxBlue, BreakMailBoxGreen, BreakPedestrianLight, BreakRoadworkstick,
  BreakSignOneWay, BreakTrafficLight, BreakAnyObstacle,
};
// clang-format on

struct InstantTaskSettings {
  InstantTaskType type = InstantTaskType::CollectCoins;
  float durationSec = 30;
  float actionsCount = 1;  // to reach
  int scoreReward = 1;
  std::string descriptionPrefix, descriptionPostfix;  // around the count
  static void Describe(FieldTable& table);
};

struct InstantTasksSettings : Asset {
  std::vector<InstantTaskSettings> tasksInfoList;

  const InstantTaskSettings* GetTaskInfoByType(InstantTaskType type) const;  // null when not listed
  static void Describe(FieldTable& table);
};

}  // namespace zr
