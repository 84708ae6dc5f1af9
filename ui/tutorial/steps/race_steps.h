#pragma once

#include <limits>

#include "ui/tutorial/steps/popup_step.h"

namespace zr {

class CarPlayerInput;

// A step that teaches in a race. All its times are real seconds.
// 1. For a moment nothing happens.
// 2. The race slows down to a standstill. The instruction appears after a delay of its own.
// 3. The player does what it asks, or its time runs out, and it disappears.
// 4. The race speeds up again as it slowed down, and the step completes.
// However the step ends, it withdraws its slow motion.
class DynamicTutorialStepRaceManeuverableBase : public DynamicTutorialStepWithPopup {
 public:
  static constexpr float never = std::numeric_limits<float>::max();

  DynamicTutorialStepRaceManeuverableBase(DynamicTutorialStepSpecification spec, float fadeDuration,
                                          float uiDelay, float autoCompleteTime);

  bool CanRun() const override;

 protected:
  virtual void ActivateManeuver() {}
  virtual void UpdateManeuver(float /*dt*/) {}
  virtual void FinishManeuver();
  void ShowUI() override;

 private:
  void ActivateInternal(bool isReturn) override;
  void UpdateInternal() override;
  void CompleteInternal() override;
  void HidePopup() override;
  void UpdateSlowMotion(float dt);

  // --- settings ---
  static constexpr float fadeIntroDelay = 0.5f;
  static constexpr float slowMoValue = 0;  // the lower end of the ramp
  float _timeFadeDuration;

  // --- state ---
  Ref<CarPlayerInput> _playerInput;
  float _timeToCompleteFade = 0;  // the place on the ramp: its duration at full speed, 0 at the standstill
  float _delayTimer = fadeIntroDelay, _uiDelayTimer, _autoCompleteTimer;
  bool _maneuverStarted = false, _maneuverFinished = false, _uiActivated = false;
};

// Waits for a tap on any of its tap zones.
class DynamicTutorialStepRacePauseAndCatchTap : public DynamicTutorialStepRaceManeuverableBase {
 public:
  using DynamicTutorialStepRaceManeuverableBase::DynamicTutorialStepRaceManeuverableBase;

  bool CanRun() const override;

 private:
  void OnItemShown(IDynamicTutorialUIItem& item) override;
};

// Waits in the countdown for a press of the accelerator.
class DynamicTutorialStepRpmMinigame : public DynamicTutorialStepRaceManeuverableBase {
 public:
  explicit DynamicTutorialStepRpmMinigame(DynamicTutorialStepSpecification spec)
      : DynamicTutorialStepRaceManeuverableBase(std::move(spec), 1, 1, never) {}

  bool CanRun() const override;

 private:
  void ActivateManeuver() override;
};

}  // namespace zr
