/*
 * Names the steps of the tutorial and declares the interface through which other code asks about
 * them, completes them and saves them. Callers reach the implementation through Tutorial(), which
 * takes it from Upward. The Absent implementation answers as a game whose tutorial is switched off
 * and finished, and ignores each change.
 */
#pragma once

#include <optional>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// clang-format off
// Profiles store completed steps by name, and waiting steps are tried in the order of the values.
enum class TutorialStepName {
  // The values count up from None = 0 and do not follow the numbers in the names:
  // Step10FinishTutorial is 28, Step1Intro2 is 29. A step inserted in the middle shifts those
  // after it, and a renamed one no longer matches the name in stored profiles.
  None, Step1LaunchFirstRace, Step1PrepareRace, Step1Intro, Step2Steering, Step2Nitro, Step2NitroMinigame,
  Step2Drift, Step2ReachFinish, Step2Unpacking, Step3FirstCar, Step4Leagues, Step5RpmMinigame, Step5Result,
  Step6GarageLootbox, Step6UnlockLootbox, Step6TimerLootbox, Step6LootboxBack, Step7LeagueProgress,
  Step7LeagueReward, Step7LeagueBack, Step8GarageUpgrade, Step8SelectCar, Step8CarUpgrade, Step8UpgradeBack,
  Step9GarageEvent, Step9EventDescription, Step9LaunchEvent, Step10FinishTutorial, Step1Intro2, Step1Intro3,
  Step9EventList, Step2Statist, Step5Gate, Step2DriftAgain, Step5GateAgain, Step8EventDisabled,
  Step8DailyTasksGarage, Step8DailyTasksInfo, Step8DailyTasksBox, Step8CheckLootbox, Step8CheckLootboxAgain,
  Step8DailyTasksPick, Step2SteeringRight, Step2DriftKeep, Step5GateStep2, Step8WildParts,
  Step4LeagueSelectInfo, Step4LeagueSelectTap, Step8OfflineLeagueReward, Step8OfflineLeagueTapRace,
  Step8OfflineLeagueRewardRace, All = 53,
};
// clang-format on

// What the layers below the meta-game ask and tell the scripted first-run tutorial. TutorialProcessor answers and
// describes the operations.
class TutorialState {
 public:
  // Only declared here, because it derives from TutorialState, which is incomplete until its
  // closing brace.
  class Absent;
  virtual ~TutorialState() = default;

  virtual bool EnableTutorial() const = 0;
  virtual bool IsTutorialComplete() const = 0;
  virtual bool IsStepComplete(TutorialStepName step) const = 0;
  virtual TutorialStepName CurrentStep() const = 0;
  // Callers that want to hold something back for a step should ask this and not IsStepComplete
  // alone. With Absent, IsStepComplete is false for every step, but the disabled tutorial makes
  // this false as well.
  bool IsTutorialEnabledAndStepNotComplete(TutorialStepName step) const {
    return EnableTutorial() && !IsStepComplete(step);
  }

  virtual void CompleteStep(TutorialStepName step, bool isDebug = false) = 0;
  virtual void SaveCompletedSteps() = 0;
  virtual void RemoveSavedStep(TutorialStepName step) = 0;
  virtual void Clear() = 0;

  virtual schema::CarBaseId CarModelParams() const = 0;
  virtual TutorialStepName EndRaceStep() const = 0;
  virtual TutorialStepName EndAllStep() const = 0;

  virtual bool IsIntroRace() const = 0;
  virtual bool IsFirstLeagueRace() const = 0;
  virtual bool IsTutorialBoxClaimed() const = 0;
  // In the first league race: the seconds by which the player's team should be ahead, less those by which it is.
  virtual std::optional<float> MissingTimeBalance() const = 0;
};

class TutorialState::Absent : public TutorialState {
  bool EnableTutorial() const override { return false; }
  bool IsTutorialComplete() const override { return true; }
  bool IsStepComplete(TutorialStepName) const override { return false; }
  TutorialStepName CurrentStep() const override { return TutorialStepName::None; }
  void CompleteStep(TutorialStepName, bool) override {}
  void SaveCompletedSteps() override {}
  void RemoveSavedStep(TutorialStepName) override {}
  void Clear() override {}
  schema::CarBaseId CarModelParams() const override { return schema::CarBaseId::None; }
  TutorialStepName EndRaceStep() const override { return TutorialStepName::None; }
  TutorialStepName EndAllStep() const override { return TutorialStepName::None; }
  bool IsIntroRace() const override { return false; }
  bool IsFirstLeagueRace() const override { return false; }
  bool IsTutorialBoxClaimed() const override { return false; }
  // Empty and not zero, since zero would mean that the team is ahead by exactly the time it should
  // be.
  std::optional<float> MissingTimeBalance() const override { return {}; }
};

inline TutorialState& Tutorial() { return Upward<TutorialState>::Get(); }

}  // namespace zr
