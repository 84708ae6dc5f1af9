#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/upward/tutorial_state.h"
#include "race/session/definitions/race_event.h"
#include "race/upward/modes/tutorial_races.h"

namespace zr::schema {
struct TGameEventPrefab;
struct TGameEventRaceGoal;
}  // namespace zr::schema

namespace zr {

class TutorialStepBase;
class TutorialUIAccentComponent;

struct TutorialVersionControl {
  static constexpr std::string_view tutorialVersionKey = "TutorialVersion";
};

// The scripted first-run tutorial. Its steps stand in scenes and screens and register here; one at a time starts, once
// the steps that it requires are complete and its highlight is there. Completed steps wait in memory until they are
// saved into the profile, so that a lesson that is broken off starts again. It also owns the tutorial's races and
// rewards.
class TutorialProcessor : public SingletonDontdestroy<TutorialProcessor>,
                          public TutorialState,
                          public TutorialRaces {
 public:
  struct Settings {
    TutorialStepName endRaceStep = TutorialStepName::None;
    TutorialStepName endAllStep = TutorialStepName::None;                // completing it ends the tutorial
    schema::CarBaseId tutorialCarModelVisual = schema::CarBaseId::None;  // the car that the intro race shows
    schema::CarBaseId tutorialCarModelParams = schema::CarBaseId::None;  // the car that it drives like
    float finishAdditionalDelay = 3;                                     // seconds after the intro race
    RaceEvent introRace, firstLeagueRace;  // without a code name there is no such race
    std::vector<RaceEvent> offlineRaces;   // the league races after the first
    // For each of those, the seconds by which the player's team should lead.
    std::vector<float> timeDifficulty;
    std::string eventRace;  // the name of the tutorial's game event in the configuration
    static void Describe(FieldTable& table);
  };
  Settings settings;
  static constexpr std::string_view eventRewardId = "tutorial_event_";  // followed by a goal's number
  TutorialVersionControl versionControl;

  // Questions that are safe to ask without a tutorial.
  struct Utils {
    static constexpr std::string_view tutorialFakeEventOpenReward = "tutorial_event_open";

    static bool IsIntroRace() { return Tutorial().IsIntroRace(); }
    static bool IsFirstLeagueRace() { return Tutorial().IsFirstLeagueRace(); }
    static bool IsTutorialEnabledAndStepNotComplete(TutorialStepName step) {
      return Tutorial().IsTutorialEnabledAndStepNotComplete(step);
    }
    static bool IsDriftKeepStep();        // the lesson holds the drift for the player
    static bool IsLeagueManagerExists();  // and has its status
    static bool CanUpgradeAnyCar();
    static bool IsTutorialBoxClaimed();
    static bool IsTutorialBoxAvailable();  // in the first slot
    static bool IsRoadmapRewardAvailable();
    static bool IsTutorialFakeEventOpenRewardReceived();
    static bool IsAnyDailyTaskCompletedAndNotRewarded();
    // The goals of the tutorial's event whose rewards have just been asked for.
    static std::vector<std::shared_ptr<schema::TGameEventRaceGoal>>& EventGoalsAchieved();
  };

  // --- steps ---
  bool EnableTutorial() const override;  // never in a race over the network
  bool IsTutorialComplete() const override;
  // False for every step while the tutorial is off.
  bool IsStepComplete(TutorialStepName step) const override;
  TutorialStepName CurrentStep() const override;  // None while no step runs
  TutorialStepName EndRaceStep() const override { return settings.endRaceStep; }
  TutorialStepName EndAllStep() const override { return settings.endAllStep; }
  static bool JustFinishTutorial() { return _instance && _instance->_justFinishTutorial; }  // in this run

  void CompleteStep(TutorialStepName step, bool isDebug = false) override;
  void SaveCompletedSteps() override;
  void RemoveSavedStep(TutorialStepName step) override;  // the caller saves the profile
  void CompleteTutorial();

  // --- the queue: tutorial_step_queue.cpp. Registering switches the object off. ---
  void RegisterTutorialStep(TutorialStepBase& step);
  void UnRegisterTutorialStep(TutorialStepBase& step);
  void RegisterUIAccentComponent(TutorialStepName step, TutorialUIAccentComponent& component);
  void UnRegisterUIAccentComponent(TutorialStepName step);
  void ForceStartStep(TutorialStepName name);  // one that doesn't start by itself
  void ResetStepQueue();                       // drops the steps and highlights until their scene loads again
  void Clear() override;                       // and the unsaved completions

  // --- races: tutorial_races.cpp; those that the settings don't have are none ---
  RaceEventPtr IntroRace() const override { return _introRace; }
  RaceEventPtr LeagueRace() const { return _firstLeagueRace; }
  const std::string& LeagueRaceId() const { return settings.firstLeagueRace.codeName; }
  std::vector<RaceEventPtr> GetTutorialRaces() const override;
  // Both log an error and answer the first league race when there is no such race.
  RaceEventPtr GetOfflineRaceByCodeName(std::string_view codeName) const;
  RaceEventPtr GetOfflineRaceByIndex(int index) const;  // in the configuration's list
  schema::CarBaseId TutorialCarModelVisual() const override { return settings.tutorialCarModelVisual; }
  schema::CarBaseId CarModelParams() const override { return settings.tutorialCarModelParams; }
  float FinishAdditionalDelay() const override { return settings.finishAdditionalDelay; }
  bool IsIntroRace() const override;
  bool IsFirstLeagueRace() const override;
  bool IsTutorialBoxClaimed() const override { return Utils::IsTutorialBoxClaimed(); }
  // Seconds by which the player's team should lead in an offline league race, and by which it does; 0 in other races.
  float GetOfflineTimeBalanceDesired() const;
  static float GetOfflineTimeBalanceCurrent();
  std::optional<float> MissingTimeBalance() const override;

  // --- the tutorial's game event, whose goals pay one-time rewards ---
  std::shared_ptr<schema::TGameEventPrefab> TutorialEventRace() const;  // may be none
  std::optional<std::string> OneTimeRewardOverEventGoalId(std::string_view goalId) const;
  static bool IsEventRewardComplete(int number);  // counted from 1
  static bool IsEventRewardComplete(std::string_view id);
  static float EventCompletion();  // 0 to 1

  void Init() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void InitRaces();
  void Check();
  void Start(TutorialStepBase& step);
  void ReleaseProcessedStep();
  Ref<TutorialUIAccentComponent> HighlightOf(TutorialStepName step) const;

  RaceEventPtr _introRace, _firstLeagueRace;
  std::vector<RaceEventPtr> _offlineRaces;
  std::vector<Ref<TutorialStepBase>> _waitedSteps;  // by the values of their names
  Ref<TutorialStepBase> _processedStep;
  std::map<TutorialStepName, Ref<TutorialUIAccentComponent>> _tutorialUIAccentComponentByStepName;
  std::vector<TutorialStepName> _stepsToSave;
  bool _justFinishTutorial = false;
};

}  // namespace zr
