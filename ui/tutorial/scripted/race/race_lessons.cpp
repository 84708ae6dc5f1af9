// The lessons of the intro race that each teach one input. Scenes and tracks name them; no code needs them.

#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/state/car_inputs.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/player_context.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/race/maneuver_step.h"

namespace zr {

// Begins when the player's car is in the trigger on its object, and ends by itself if the player does nothing.
class TutorialRaceLesson : public TutorialStepManeuverBase {
 public:
  bool IsSuccess() const override { return _timeLeft > 0; }

  void OnTriggerEnter(Collider& other) override { OnTriggerStay(other); }
  void OnTriggerStay(Collider& other) override {
    const Ref<CarController> car = CarOf(other);
    if (!car || !car->IsPlayer() || Tutorial().CurrentStep() != StepName() || _startTutorial) return;
    Get<Collider>()->SetEnabled(false);
    Begin();
  }
  static void Describe(FieldTable& table) {
    TutorialStepManeuverBase::Describe(table);
    table.Field("slowMoDuration", &TutorialRaceLesson::_slowMoDuration);
  }

 protected:
  static CarController& Car() { return *PlayerContext::Car(); }

  virtual void Begin() {
    _startTutorial = true;
    _timeLeft = _slowMoDuration;
  }
  virtual bool CanShowHints() const { return true; }
  virtual void ShowHints() { ShowTutorialHints(StepName()); }
  virtual bool WatchPlayer(float dt) = 0;  // true once the player has done it
  virtual void OnDone() {}

  void UpdateTutorialManeuver(float dt) override {
    if (!_startTutorial || IsManeuverDone()) return;
    if (_uiAccentComponent->IsShown() && CanShowHints() && !std::exchange(_controlsShown, true)) ShowHints();
    if (WatchPlayer(dt) || _timeLeft <= 0) {
      TutorialComponentActivator::Return(StepName(), "uiAccent");
      OnManeuverActionDone();
      OnDone();
    } else {
      _timeLeft -= dt;
    }
  }

 private:
  float _slowMoDuration = 5;  // real seconds for which it waits

  float _timeLeft = 0;
  bool _controlsShown = false;
};

class TutorialStep2Steering : public TutorialRaceLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2Steering; }

 protected:
  virtual int Side() const { return -1; }

 private:
  void ShowHints() override {
    TutorialRaceLesson::ShowHints();
    Car().Input().disableBoost = false;
  }
  bool WatchPlayer(float dt) override {
    _inputTimer -= dt;
    return _inputTimer < 0 && Car().ClientInput().strafeValue * Side() > 0;
  }

  float _inputTimer = 1;  // real seconds in which steering doesn't count yet
};

class TutorialStep2SteeringRight : public TutorialStep2Steering {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2SteeringRight; }

 private:
  int Side() const override { return 1; }
  void OnDone() override { TutorialUIElementAccent::Return(TutorialStepName::Step2Steering); }
};

class TutorialStep2Nitro : public TutorialRaceLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2Nitro; }

 private:
  // A player who has tried the button before would have nothing to burn.
  void Begin() override {
    TutorialRaceLesson::Begin();
    if (!Car().BoostManager().CanActivateCapacity()) Car().BoostManager().AddCharge(1);
  }
  void ShowHints() override {
    TutorialUIElementAccent::Return(TutorialStepName::Step2Steering);
    TutorialRaceLesson::ShowHints();
  }
  bool WatchPlayer(float) override {
    const CarBoostInputManager& boost = Car().BoostManager();
    return boost.IsActive() || boost.IsDelayed() || boost.IsApply();
  }
  void OnDone() override {
    Car().Input().disableBoost = true;
    TutorialComponentActivator::Return(StepName(), "btn");
  }
};

// Has no trigger: it begins when the nitro of the lesson before runs low, and is over when that has burnt out.
class TutorialStep2NitroMinigame : public TutorialRaceLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2NitroMinigame; }
  void OnDisabled() override {
    if (_startTutorial) UnsubscribeFromManeuver();
  }

 private:
  void UpdateTutorialManeuver(float dt) override {
    if (!Car().BoostManager().IsActive()) return OnManeuverActionDone();
    if (!_startTutorial && Car().BoostManager().CanActivateMinigame()) Begin();
    TutorialRaceLesson::UpdateTutorialManeuver(dt);
  }
  void ShowHints() override { TutorialComponentActivator::SwitchOn(StepName()); }
  bool WatchPlayer(float) override {
    return Car().BoostManager().IsMinigameActive() || Car().BoostManager().IsApply();
  }
  void SubscribeForManeuver() override { Car().Input().disableBoost = false; }
  void UnsubscribeFromManeuver() override {
    _startTutorial = false;
    TutorialComponentActivator::Return(StepName(), "uiAccent");
    RestoreTime();
    CompleteBase();
  }
};

// Waits until the drift has been held for a moment.
class TutorialDriftLesson : public TutorialRaceLesson {
 public:
  static void Describe(FieldTable& table) {
    TutorialRaceLesson::Describe(table);
    table.Field("tapDelay", &TutorialDriftLesson::_tapDelay);
  }

 protected:
  void OnDone() override { TutorialComponentActivator::Return(StepName(), "finger"); }

 private:
  bool CanShowHints() const override { return Time::Scale() <= SlowMoValue(); }
  // The car's input is only cleared by a physics step, and those are rare now. So the button says whether it is held.
  bool WatchPlayer(float dt) override {
    const CarClientInput& input = Car().ClientInput();
    const bool isHeld = DriveButtons::IsDown(DriveButton::Brake) || (input.onSwipeDown && !input.onRelease);
    _tapTimeLeft = isHeld ? _tapTimeLeft.value_or(_tapDelay) - dt : std::optional<float>();
    return _tapTimeLeft && *_tapTimeLeft <= 0;
  }

  float _tapDelay = 1;                // real seconds
  std::optional<float> _tapTimeLeft;  // while it is held
};

// Returns to normal speed at once, because the lesson on keeping the drift follows.
class TutorialStep2Drift : public TutorialDriftLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2Drift; }

 private:
  void ShowHints() override {
    TutorialUIElementAccent::Return(TutorialStepName::Step2Nitro);
    TutorialDriftLesson::ShowHints();
  }
  void OnDone() override {
    TutorialDriftLesson::OnDone();
    SkipFadeBack();
  }
};

struct OwnDrift {
  float seconds = 0;  // of game time, in the lesson that leaves the player to himself
};

class TutorialStep2DriftAgain : public TutorialDriftLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2DriftAgain; }

 private:
  void Begin() override {
    TutorialDriftLesson::Begin();
    WorldState<OwnDrift>().seconds = 0;
  }
  void UpdateTutorialManeuver(float dt) override {
    if (_startTutorial && Car().IsDrifting()) WorldState<OwnDrift>().seconds += Time::Delta();
    TutorialDriftLesson::UpdateTutorialManeuver(dt);
  }
  void OnDone() override {
    TutorialDriftLesson::OnDone();
    TutorialUIElementAccent::Return(StepName());
  }
};

// Only tells something, and waits for a tap.
class TutorialTapLesson : public TutorialRaceLesson {
 public:
  bool IsSuccess() const override { return _tapTime.has_value(); }

 private:
  void SubscribeForManeuver() override { ListenForTaps(true); }
  void UnsubscribeFromManeuver() override { ListenForTaps(false); }
};

class TutorialStep2Statist : public TutorialTapLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2Statist; }

 private:
  void Begin() override {
    TutorialTapLesson::Begin();
    TutorialComponentActivator::SwitchOn(StepName(), "statist");
  }
  bool WatchPlayer(float) override { return _tapTime.has_value(); }
  void OnDone() override { Car().Input().disableBoost = true; }
};

class TutorialStep2ReachFinish : public TutorialTapLesson {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2ReachFinish; }
  void SendAnalyticsComplete() override {
    TutorialTapLesson::SendAnalyticsComplete();
    AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::TutorialRaceEnd);
  }

 private:
  void ShowHints() override {
    constexpr float shortestDrift = 0.2f;  // seconds; nobody sees what a tap does while time stands still
    ShowTutorialHints(StepName(), WorldState<OwnDrift>().seconds >= shortestDrift ? "praise" : "noPraise");
  }
  bool WatchPlayer(float) override { return HasSettledTap(); }
  void OnDone() override {
    TutorialComponentActivator::Return(StepName());
    Car().Input().disableDrift = Car().Input().disableBoost = false;
  }
};

template struct Registered<TutorialStep2Steering>;
template struct Registered<TutorialStep2SteeringRight>;
template struct Registered<TutorialStep2Nitro>;
template struct Registered<TutorialStep2NitroMinigame>;
template struct Registered<TutorialStep2Drift>;
template struct Registered<TutorialStep2DriftAgain>;
template struct Registered<TutorialStep2Statist>;
template struct Registered<TutorialStep2ReachFinish>;

}  // namespace zr
