#pragma once

#include "foundation/scenes/scene_name.h"
#include "ui/tutorial/scripted/race/maneuver_step.h"

namespace zr {

// Lasts until the sign-in scene moves on. The intro scene completes it too, before it starts the race.
class TutorialStep1LaunchFirstRace : public TutorialStepBase {
 public:
  static constexpr SceneName needLoadScene = SceneName::Track_tutorial;

  TutorialStepName StepName() const override { return TutorialStepName::Step1LaunchFirstRace; }
  void Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) override;
  void Complete() override;
  void OnDisabled() override;
};

// Holds the race's start back and lets the camera fly around the grid.
class TutorialStep1PrepareRace : public TutorialStepBase {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step1PrepareRace; }
  void Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) override;
  void UpdateTutorial(float dt) override;

 private:
  Ref<TutorialUIAccentComponent> _ui;
  double _endTime = 0;  // game time
};

// One of the three pauses that open the race, each of which waits for a tap: on the grid, at the start, and once the
// chase camera has taken over.
class TutorialStep1Intro : public TutorialStepManeuverBase {
 public:
  TutorialStepName StepName() const override;
  void Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) override;
  static void Describe(FieldTable& table);

 private:
  void InitializeTutorialManeuver() override;
  void UpdateTutorialManeuver(float dt) override;
  void SubscribeForManeuver() override { ListenForTaps(true); }
  void UnsubscribeFromManeuver() override { ListenForTaps(false); }

  void TryBegin();
  Routine ShowWhenSlow();

  int _stepIndex = 1;     // 1 to 3
  float _stepDelay = 1;   // game seconds from the step's start
  double _startTime = 0;  // game time
};

}  // namespace zr
