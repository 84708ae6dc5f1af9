#pragma once

#include <limits>
#include <string>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/settings/race_stats_type.h"
#include "foundation/startup/singletons.h"
#include "race/session/events/track_events.h"

namespace zr {

enum class DestructibleObstacleType;
struct InstantTaskSettings;
struct PowerUpData;

// The event bus of a race scene. It listens to collisions, pick-ups, traps, the race flow and the statistics, and
// republishes what happened with participants in place of colliders. Some events are plain relays
// (race_events_mediator.cpp); others are derived from what passes through (derived_race_events.cpp). "The player" is
// the local one. The bus runs in every network role, and has to be initialised before the race, whose statistics
// listen to it.
class RaceEventsMediator : public SingletonDestructible<RaceEventsMediator> {
 public:
  using AttackerVictimPair = Notification<Participant& /*attacker*/, Participant& /*victim*/>;
  using VictimAttackerPair = Notification<Participant& /*victim*/, Ref<Participant> /*attacker*/>;
  using AttackerVictimCars = Notification<Ref<CarController> /*attacker*/, Ref<CarController> /*victim*/>;
  using VictimAttackerColliders = Notification<Collidable& /*victim*/, Ref<Collidable> /*attacker*/>;
  using PreviousNewParticipantsIds = Notification<const std::string& /*previous id*/, Participant& /*new*/>;
  using StageReached = Notification<int /*stage*/, int /*amount reached*/>;
  using ScoreText = Notification<int /*amount*/, RaceStatsType, const std::string& /*text*/,
                                 const std::string& /*textSingle*/>;

  // --- the race ---
  Notification<> onRaceOn, onRacePause, onRaceOff, onRaceDisable;
  Notification<> onRaceStart;  // the countdown is over
  Notification<Participant&, RaceEndType> onRaceEndByCondition;
  PreviousNewParticipantsIds onReplaceOpponentInRace;

  // --- cars ---
  Notification<CarController&, bool /*isPitStop*/> onAttachParticipantToCar;
  Notification<Participant&> onRespawnCar, onPitStopEnter, onNearMiss;
  Notification<CarController&> onCarTickSimulated, onCarLapComplete, onStartDrift, onStopDrift;
  Notification<CarController&> onEnterGoalVolume, onEnterHiddenObject;
  Notification<CarController&, VFXZoneType> onCarEnterVFXZone, onCarExitVFXZone;

  // --- damage and takedowns ---
  AttackerVictimPair onDamageByCar;  // the victim survived
  // Between a human's car and one that an AI drives.
  Notification<const Vec3& /*point*/, float /*damage*/> onDamageInflictedByPlayer,
      onDamageInflictedByOpponent;
  VictimAttackerColliders onDestructed, onTakedownByEvironment;
  AttackerVictimCars onTakedownByCar;  // every takedown, after the events that classify it
  AttackerVictimPair onLeaderTakedownByPlayer, onLeaderTakedownByOpponent;
  AttackerVictimPair onNemesisTakedownByPlayer, onNemesisTakedownByOpponent;  // of the player's nemesis
  AttackerVictimPair onBotTakedownByPlayer, onBotTakedownByBot;               // neither leader nor nemesis
  StageReached onPlayerTakedownsCountNewStage, onPlayerTakedownsInARowNewStage;
  Notification<Participant& /*attacker*/> onStatistTakedown;
  ScoreText onPlayerStatistTakeDown;

  // --- standings ---
  Notification<const std::string& /*name*/> onNewLeader;
  Notification<> onPlayerBecomeALeader, onPlayerLoseLeadership;
  StageReached onPlayerLeadingNewStage;  // with the whole seconds led
  Notification<> onPlayerNemesisChange;
  ScoreText onPlayerScoreChange, onPlayerStatUpdateInProgress;

  // --- pick-ups, obstacles and tasks ---
  Notification<Participant&, const PowerUpData&> onCollectPowerUp;
  StageReached onPlayerCoinsCollectNewStage;
  Notification<CarController&> onObstacleDestructByCar, onSimpleObstacleDestructByCar;
  Notification<CarController&, DestructibleObstacleType> onObstacleBreakByCar;
  Notification<Participant&, int /*hits*/> onObstacleHitChain;
  Notification<Participant&, const InstantTaskSettings&> onInstantTaskComplete;

  // --- traps and bosses ---
  Notification<Participant& /*activator*/> onActivateTrap;  // before the trap's own event
  Notification<Participant& /*activator*/> onActivateGorvakTrap, onActivateTaxiTrap, onActivateGiantGatorTrap;
  VictimAttackerPair onDamagedByTrap;
  Notification<TrapTypes, Participant& /*victim*/, Ref<Participant> /*attacker*/> onDestructedByTrap;
  Notification<> onBossArrived, onBossEscaped;

  // Entry points for sources that the bus doesn't subscribe to.
  void OnBossArrived() { onBossArrived.SafetyInvoke(); }
  void OnBossEscaped() { onBossEscaped.SafetyInvoke(); }
  void OnPitStopEnter(CarController& car);

  void Init() override;      // subscribes to the class-wide sources
  void LateInit() override;  // subscribes to the other singletons
  void OnFrame() override;
  void OnBeforeDestroy() override;

 private:
  static constexpr double never = std::numeric_limits<float>::max();  // seconds of game time

  struct ObstacleChain {
    Ref<Participant> participant;
    double lastBreakTime = 0;  // seconds of game time
    int hits = 0;
  };

  // --- race_events_mediator.cpp ---
  void SubscribeToPickUpsAndObstacles();
  void SubscribeToRaceAndCars();
  void SubscribeToTraps();
  void OnRaceDisable();
  void OnReplaceOpponent(const std::string& previousId, Participant& newParticipant);
  void OnDestructed(Collidable& victim, Ref<Collidable> attacker, bool isByServer);

  // --- derived_race_events.cpp ---
  void OnTakedownByCar(Participant& attacker, Participant& victim);
  void CheckTakedownsCount();
  void CheckTakedownsInARow();
  void OnCollectPowerUp(Participant& participant, const PowerUpData& data);
  void CheckLeadership();
  void CheckLeadingTime();
  void OnNemesisPotencialChange();
  void OnObstacleBreakByCar(CarController& car, DestructibleObstacleType type);
  void CloseObstacleChains();
  void OnDamageInflicted(Collidable& attacker, Collidable& victim, const Vec3& point, float damage);
  void OnRaceStatChange(const std::string& participantId, RaceStatsType type, int amount);
  void OnStatUpdateInProgress(const std::string& participantId, RaceStatsType type, int amount);
  void OnDestroyStatist(Participant& attacker);

  double _lastTakedownTime = never;  // of the player's current row
  int _takedownsInARow = 0;
  std::string _scoreLeader;          // id of whoever leads at the moment, perhaps not for long
  double _scoreLeaderTime = never;   // since when
  double _leadingStartTime = never;  // when the player last took the lead
  bool _wasPlayerLeader = false;     // in the last frame
  std::string _prevLeader;           // id of the leader announced last
  int _prevLeadingStage = -1;        // the highest announced since the player took the lead
  std::string _lastPlayerNemesisId;
  std::vector<ObstacleChain> _obstacleChains;
};

}  // namespace zr
