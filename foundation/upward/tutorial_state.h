#pragma once

#include <optional>

#include "foundation/upward.h"
#include "schema/types/enumerations.h"

namespace zr {

// clang-format off
// Profiles store completed steps by name, and waiting steps are tried in the order of the values.
enum class TutorialStepName {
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

// What the rest of the game asks and tells the scripted first-run tutorial. Off until the tutorial answers.
class TutorialState {
 public:
  virtual ~TutorialState() = default;

  virtual bool EnableTutorial() const { return false; }
  virtual bool IsTutorialComplete() const { return true; }  // as the profile has it
  virtual bool IsStepComplete(TutorialStepName) const { return false; }
  // The car it is driven with.
  virtual schema::CarBaseId CarModelParams() const { return schema::CarBaseId::None; }
  virtual TutorialStepName CurrentStep() const { return TutorialStepName::None; }
  // In the first league race: the seconds by which the player's team should be ahead, less those by which it is.
  virtual std::optional<float> MissingTimeBalance() const { return {}; }
  virtual void CompleteStep(TutorialStepName, bool /*isDebug*/ = false) {}
  virtual void SaveCompletedSteps() {}
  virtual void RemoveSavedStep(TutorialStepName) {}
  virtual void Clear() {}
};

inline TutorialState& Tutorial() { return Upward<TutorialState>::Get(); }

}  // namespace zr
