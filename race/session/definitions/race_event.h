#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/maths/curve.h"
#include "race/session/definitions/race_additional_effects.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/participants/opponent_car_matching_settings.h"

namespace zr {

// Where a race is driven. One scene may host several tracks.
struct TrackLocation {
  std::string sceneName, trackCodeName;
  static void Describe(FieldTable& table);
};

// How well bots drive: 1 decides exactly, 0 blurs everything.
struct AIDifficulty {
  float common = 1;
  float gate = 1;  // for passing gates
  static void Describe(FieldTable& table);
};

// The ambient traffic of a race.
struct StatistSpawnSettings {
  static constexpr schema::CarBaseId defaultCarBaseId = schema::CarBaseId::Statist;

  schema::CarBaseId carId = schema::CarBaseId::None;
  int countDesired = 12;            // cars to keep on the road
  float spawnRateLastToFirst = 10;  // how much more often they appear near the last racer than near the first
  float startDelay = 3;             // seconds
  // Metres ahead of a racer; 0 the first, 1 the last.
  Curve spawnOffsetOverPositionNormalized = CreateDefaultCurve();

  static Curve CreateDefaultCurve();
  void CopyFrom(const StatistSpawnSettings* source);  // what is missing there gets its default, with an error
  static void Describe(FieldTable& table);
};

// The definition of one race: its goal, track, opponents and traffic. It comes from the race list or is generated from
// the server's configuration (race_event_utils.h); a mode selects it with RaceEndController::SetTargetEvent.
struct RaceEvent {
  // How the opponents' speed is pulled towards the player and towards a finishing time.
  struct FollowSpringSettings {
    bool usePlayerFollow = true, useFinishFollow = true;
    float desiredRaceTime = 40, desiredRaceTimeDelta = 5;  // seconds
    float desiredFollowRatio = 0.8f;
    static void Describe(FieldTable& table);
  };

  std::string codeName;  // by which the race list and the race server know it
  std::string raceName;
  std::string eventId;  // of the event, challenge or campaign race that it was generated from
  std::string loadingScreenName, trackScreenName;
  TrackLocation trackLocation;
  std::vector<std::string> stuffing;  // names of the scene's optional objects that stay

  RaceGoal goal;
  bool instantWin = false;  // the first team that reaches the goal ends the race
  int recommendedRating = 0;
  bool timedRace = false;
  float timeLimitInSeconds = 0;
  float alertTimeInSeconds = 0;  // left when the HUD warns
  RaceAdditionalEffectsSettingsContainer additionalEffects;

  bool withoutOpponents = false;
  int opponentsLimit = 7;
  OpponentCarMatchingSettings opponentBotSettings;
  AIDifficulty aiDifficulty, aiDifficultyTeammate;
  FollowSpringSettings followSpring;

  bool withoutStatists = false;
  StatistSpawnSettings statistSpawnSettings;

  static void Describe(FieldTable& table);
};

using RaceEventPtr = std::shared_ptr<RaceEvent>;

}  // namespace zr
