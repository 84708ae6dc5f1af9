#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "platform/content/resources.h"
#include "platform/maths/maths.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

namespace zr {

// Tuning of a race's course. Seconds and metres, unless a name says otherwise; texts are keys of the language tables.

struct RaceSettings : Asset {
  Vec2 delaySpawnOpponent{0.5f, 1};  // an opponent appears at the start between x and y seconds
  std::string racesListAsset;        // path of the list of all races
  std::string sceneTracks;           // path of the tracks of each scene and their surfaces
  // The game does not read these fields; they are kept for the settings files:
  int carsCount = 16;
  float powerUpAnimatorDisableDistanceSqr = 25;
  float radiusOfCarIntensity = 50;
  float distanceOfAppearCarIntensity = -25;
  float scaleSpeedAfterSpawn = 0.9f;
  float minSpawnDistanceToAnotherCar = 3;
  float minDistanceToFinishForSpawn = 100;
  float avoidSpawnOnSlopeDistance = 20;
  float maxSlopeDeltaY = 5;

  static void Describe(FieldTable& table);
};

struct AutoRaceSettings : Asset {
  // The stars that a campaign race must have earned before it can be auto-raced.
  int campaignMinStarsCount = 3;
  static void Describe(FieldTable& table);
};

// Contests that run within a race.
struct CompetitionSettings : Asset {
  struct CompetitionTypeTime {
    CompetitionType competitionType = CompetitionType::None;
    float timeSeconds = 0;
    static void Describe(FieldTable& table);
  };
  std::vector<CompetitionTypeTime> durationList;
  float cooldownSeconds = 15;  // between two of them
  // The thresholds at which the HUD announces progress.
  std::vector<float> coinsCountToNotify{25, 50, 100, 150};
  std::vector<float> distanceTravelledToNotify{500, 1000, 2000};
  // The game does not read these fields; they are kept for the settings files:
  float delayBeforeStartSeconds = 15;
  float damagePoints = 3, destructPoints = 10;
  std::vector<float> takedownsCountToNotify{1, 3, 5, 10};

  static void Describe(FieldTable& table);
};

struct RaceJoinSettings : Asset {
  int countdown = 3;                  // a race server has its own
  float countdownAfterSkip = 3;       // after the camera ride before the start was skipped
  float invulnerabilityDuration = 5;  // of a car that starts
  float accelerationDuration = 1.5f;  // without effect
  static void Describe(FieldTable& table);
};

struct RespawnSettings : Asset {
  float corpseLifeTime = 2;  // how long a destroyed car stays visible
  float respawnDelay = 2;    // the delay before a destroyed car respawns
  static void Describe(FieldTable& table);
};

struct TeamCompetitionSettings : Asset {
  std::vector<int> pointsForPosition = std::vector<int>(8);  // for finishing first, second, ...
  int firstPosition = 1;
  int lastPosition = 8;  // without effect

  int operator[](int position) const;  // from 0; 0 points outside the list
  static void Describe(FieldTable& table);
};

// The revolutions game before the start. Zones are upper limits on the needle, 0..1.
struct MinigameCarLaunchData {
  float zoneLimitBad = 0, zoneLimitGood = 0, zoneLimitPerfect = 0;
  float riseSpeed = 0, fallSpeed = 0;  // of the needle, per second
  float startupAccel = 0;              // m/s², scaled by the zone's factor
  float startupDuration = 0;
  float accelFactorBad = 0.02f, accelFactorGood = 0.03f;
  float accelFactorPerfectFalling = 0.07f, accelFactorPerfectRising = 0.1f;
  float accelFactorOverrev = 0.005f;
  static void Describe(FieldTable& table);
};

struct LaunchMinigameSettings : Asset {
  struct MinigameClassData {
    schema::CarClass carClass = schema::CarClass::None;
    MinigameCarLaunchData minigameData;
    static void Describe(FieldTable& table);
  };
  std::vector<MinigameClassData> launchData;  // at least one

  // The last entry of the class; the first of all when there is none.
  const MinigameCarLaunchData& GetData(schema::CarClass carClass) const;
  static void Describe(FieldTable& table);
};

struct RaceEndData : Asset {
  struct RaceEndText {
    RaceEndType raceEndType = RaceEndType::FinishCampaign;
    std::string text;
    static void Describe(FieldTable& table);
  };
  std::vector<RaceEndText> raceEndTexts;

  std::string GetTextByRaceEndType(RaceEndType type) const;  // empty when not listed
  static void Describe(FieldTable& table);
};

struct RaceGoalSetting : Asset {
  struct GoalData {
    schema::TRaceGoalType type = schema::TRaceGoalType::FinishFirst;
    std::string name;
    std::string screenLineHave, screenLineNeed;
    std::string objectiveTemplate, objectiveTemplateTimed;
    std::string objectiveCarLimitedTemplate, objectiveCarLimitedTemplateTimed;
    std::string objectiveTemplateCombined;
    std::string objectiveTemplateCombinedTimed;  // without effect
    std::string hudGoal;
    static void Describe(FieldTable& table);
  };
  std::string secondsTextTemplate;
  std::string winText, loseText, loseTextByTime;
  std::vector<GoalData> goalData;
  std::string minutesSecondsTextTemplate;  // without effect

  const GoalData& GetGoalData(schema::TRaceGoalType type) const;  // one with empty texts when not listed
  static void Describe(FieldTable& table);
};

// How far a car's rank may lie below the recommended one before the game warns.
struct RankDeltaSettings : Asset {
  enum class RankType { Normal, Medium, Low };
  enum class RaceType { None, Campaign, DailyChallenge, WeeklyChallenge };

  int campaignRankDelta = 0, dailyChallengeRankDelta = 0, weeklyChallengeRankDelta = 0;

  int GetDelta(RaceType raceType) const;
  RankType GetRankType(int rank, int recommendedRank, RaceType raceType) const;
  static void Describe(FieldTable& table);
};

struct RaceNetworkSettings : Asset {
  int wrongPingLimit = 200;           // the round-trip time in milliseconds from which the HUD warns
  float timeUpdateWrongPing = 1;      // the interval between two checks of it
  float offlineLeagueStartDelay = 5;  // between the server's answer and the start
  static void Describe(FieldTable& table);
};

// --- without effect on the game so far ---

// How crossroads are chosen by hand.
struct CrossRoadSettings : Asset {
  float roadSelectorActivationDistance = 30, roadSelectorDeactivationDistance = 5;
  float moveButtonHoldTimeToTurn = 0.15f;
  static void Describe(FieldTable& table);
};

// The cars of a new player.
struct StartSettings : Asset {
  int startCarsCount = 0;
  std::vector<schema::CarBaseId> startCars;
  static void Describe(FieldTable& table);
};

}  // namespace zr
