#pragma once

#include <string>

#include "foundation/settings/race_kinds.h"
#include "foundation/startup/singletons.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_effect_processor.h"
#include "race/session/flow/race_timer.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/events.h"

namespace zr {

class CarController;
class Participant;
class RaceEndCollider;
enum class RaceStatsType;

// Runs a race from its countdown to its result: keeps the clock, decides when the race is over for each participant and
// for all, and starts the result once. Its static side holds the selected race and mode, which a menu sets before it
// loads the race scene. On the race server it also ends the session.
class RaceEndController : public SingletonDestructible<RaceEndController> {
 public:
  enum class Result { Win, Lost, Draw };

  // --- the race server's limits, seconds ---
  static constexpr float maxSessionTime = 600;  // also its countdown until a player has come
  static constexpr float delayStartTime = 30;   // the countdown once the first player has authenticated
  static constexpr float fastStartTime = 4;     // and once all are ready
  static constexpr float shutdownDelay = 60;    // after the race

  // --- settings ---
  float raceTimeSeconds = 180;  // the timer's limit unless the race has its own
  // Code name of the race to run when none is selected; empty: the first of the list.
  std::string defaultRace;
  RaceEndEffectProcessor raceEndEffectProcessor;

  static inline Notification<int> onCountdownChanged;  // whole seconds left, 4 down to 1
  static inline Notification<> onRaceStart;            // the countdown has ended
  static inline Notification<Participant&> onParticipantReachedFinish;
  static inline Notification<Participant&, RaceEndType> onRaceEnd;  // once
  static inline Notification<> onRaceFinish;                        // right after that
  // Right after that, or once a team race is decided; not for the intro race.
  static inline Notification<> onResultKnown;

  // --- the selected race; it stays selected after its scene ---
  static void SetTargetEvent(RaceEventPtr race, bool noLog = false);
  static const RaceEventPtr& TargetRaceEvent();  // null while none is selected
  static const RaceGoal* Goal();                 // likewise
  static bool IsIntroRace();                     // the first race of the running tutorial
  static schema::TRaceMode CurrentMode();
  static void SetMode(schema::TRaceMode mode);
  static AdditionalRaceSettings& GetAdditionalRaceSettings();

  static schema::TRaceGoalType GetRaceType();  // of the goal; None without one
  static RaceGoal::ScoringType GetScoringType();
  static bool IsPointCollectingRace() { return GetScoringType() == RaceGoal::ScoringType::CollectedPoints; }
  static bool IsCarDestroyingRace() { return GetScoringType() == RaceGoal::ScoringType::DestructedCars; }
  static bool IsMultiplayer();  // by its goal, or because there is a race server
  static bool IsTeamRace();

  // Whether a race is running: from the request to load its scene until its result shows, and not while it is paused.
  static bool IsRaceActive();
  static void SetRaceActive(bool active);
  // Nobody learns any more how those who still drive finish. A team race ends for all of them, or its result would stay open.
  static bool IsServerLost();

  // --- the clock; without a controller the race hasn't started and both times are 0 ---
  static bool IsGameStarted();
  static bool IsDrivingTime();  // the race has started, or a car tries the track on its own
  static float RaceTime();      // seconds; negative during the countdown
  static float CountdownTime();

  const RaceTimer& Timer() const { return _raceTime; }
  RaceTimer& RaceTimeMutator() { return _raceTime; }
  bool IsRaceTimerStarted() const { return _isStarted; }
  void SetTimeLimit(float limitSeconds, float alertSeconds);
  bool IsTimeLimited() const { return _isTimeLimited; }
  float AlertTime() const { return _alertTime; }  // seconds left at which the HUD warns
  bool IsTimeOver() const { return _isTimeOver; }

  // --- the countdown ---
  void StartTimer();
  void ResetStartTimer();
  void SkipStartTimer();  // cuts it to fastStartTime
  void SetStartRaceTime(double startTime);
  static void StartCountdownForAllCars(float seconds);  // only ever shortens it
  static void HideUI();                                 // the touch controls

  // --- the finish ---
  const Ref<RaceEndCollider>& FinishCollider() const { return _raceEndCollider; }
  void ReplaceFinishCollider(Ref<RaceEndCollider> finish);
  void CarEndRace(Ref<Participant> participant, bool finishReached);  // its car begins the finishing sequence
  void EndRace(Participant& participant, RaceEndType type);           // its race is over
  void FinishRace(Participant& participant, RaceEndType type);        // the whole race is; once
  void MakeAllFinish();
  static bool EndRaceInstantly();  // whether the opponents end with the player, in teams or over the network
  static void ShowResult(bool pause);  // once

  // --- the player's goal ---
  bool IsCompleted() const { return _isCompleted; }
  static bool IsAbandoned();  // the race was finished for a player who hadn't come to its end
  int PlayerScore() const { return _playerScore; }
  static int ScoreGoal();
  static bool IsInstantWin();
  static schema::TRaceGoalType GetRandomRaceEndType();  // one of the goals that end in an instant win
  Result GetRaceResult() const;
  bool IsRaceWon() const { return GetRaceResult() == Result::Win; }

  void Init() override;
  void LateInit() override;
  void OnFrame() override;
  void OnStep() override;
  void OnDisabled() override;
  void OnBeforeDestroy() override;
  static void Describe(FieldTable& table);

 private:
  // race_end_controller.cpp
  void SelectRaceForScene() const;
  void UpdateCountdown();
  void OnCountdownFinished();
  void CheckTimeOver();
  void CheckServerEnd();
  void UpdateProfileStatsWhenResultIsKnown();
  void OnFinishColliderEnter(CarController& car);
  void OnResultShown();
  void OnParticipantReachFinish(Participant& participant) { EndRace(participant, RaceEndType::ReachFinish); }

  // race_end_goals.cpp
  void CheckGoalOnFinish(const Participant& participant);
  void CheckGoalOnTimeOver();
  void CheckStatisticGoal(const std::string& participantId);
  void CheckTeamDestruction();
  void WinInstantly(bool isCompleted);
  void OnParticipantScoreChange(Participant& participant, int score);
  void OnTeamScoreChange();
  void OnStatsChange(const std::string& participantId, RaceStatsType type, int count);

  Ref<RaceEndCollider> _raceEndCollider;
  RaceTimer _raceTime;
  double _sceneLoadTime = 0;  // game time
  float _alertTime = 0;
  int _lastCountdown = 0;  // the last second announced; 0 before the countdown shows
  int _playerScore = 0;
  bool _isStarted = false;  // a start time has been set
  bool _isCountdownFinish = false;
  bool _isTimeLimited = false, _isTimeOver = false;
  bool _isCompleted = false;
  bool _isAnyConditionTrue = false;  // FinishRace has run
  bool _simultaneousFinish = false;  // the race server ends everybody with one packet
  bool _instantWinHappened = false;
  bool _alreadyShowingResult = false;
  enum class ProfileStats { NotDue, Due, Updated };
  ProfileStats _profileStats = ProfileStats::NotDue;
};

}  // namespace zr
