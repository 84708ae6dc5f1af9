#pragma once

#include <optional>

#include "meta/tutorial/scripted/tutorial_step_base.h"

namespace zr {

class CarPlayerInput;

// A step that changes the global time scale. However it ends, time runs at normal speed afterwards.
class TutorialSlowingStep : public TutorialStepBase {
 public:
  void CleanUp() override;
  void OnDisabled() override { RestoreTime(); }

 protected:
  void SetTimeScale(float scale);
  void RestoreTime();

 private:
  bool _hasSlowedTime = false;
};

// A lesson of the intro race. Once it has begun it slows time almost to a stop and shows its highlight; when the
// player has done what it asks, time returns to normal and the step completes. Its times are real seconds.
class TutorialStepManeuverBase : public TutorialSlowingStep {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) override;
  void UpdateTutorial(float dt) override;

  float SlowMoValue() const { return _slowMoValue; }
  bool IsManeuverDone() const { return _isManeuverDone; }
  void SetTimeFadeDuration(float seconds) { _timeFadeDuration = seconds; }
  void DisableUIAutoShow() { _showUIAuto = false; }  // the lesson then shows its highlight itself
  void DisableInputs(bool) {}
  static void Describe(FieldTable& table);

 protected:
  virtual void UpdateTutorialManeuver(float /*dt*/) {}
  virtual void InitializeTutorialManeuver() {}  // in the first frame with a car
  virtual void SubscribeForManeuver() {}        // the highlight has appeared
  virtual void UnsubscribeFromManeuver() {}

  void OnManeuverActionDone();
  void SkipFadeBack() { _timeToCompleteFade = _timeFadeDuration; }

  // For a tap on the road or on a highlight.
  void ListenForTaps(bool listen);
  virtual void OnTap();
  bool HasSettledTap() const;  // old enough that the finger's release doesn't steer the car

  Ref<TutorialUIAccentComponent> _uiAccentComponent;
  bool _startTutorial = false;     // set by the lesson when it is to begin
  std::optional<double> _tapTime;  // real time

 private:
  void UpdateTimeScale(float dt);

  // --- settings ---
  float _timeFadeDuration = 2;  // into the slow motion, and out of it
  float _fadeIntroDelay = 0;    // from the beginning to the slow motion
  float _uiDelay = 0;           // from then to the highlight
  float _slowMoValue = 0.01f;   // the floor of the fade's clock, and of the time scale on the way back

  // --- state ---
  Ref<CarPlayerInput> _playerInput;
  float _timeToCompleteFade = 0;  // the fade's duration at normal speed, near 0 at the slowest
  std::optional<float> _delayTimer, _uiDelayTimer;
  bool _isInitialized = false, _isManeuverDone = false, _showUIAuto = true;
};

}  // namespace zr
