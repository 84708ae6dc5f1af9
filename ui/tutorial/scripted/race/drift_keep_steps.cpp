// Two ways of teaching to keep a drift until its bonus has built up. A scene holds one of them.

#include "foundation/maths/approximately.h"
#include "foundation/maths/curve_extensions.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/participants/player_context.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/race/maneuver_step.h"

namespace zr {

// The car drifts by itself meanwhile. Time speeds up along a curve while the button is held, and slows down while not.
class TutorialDriftHoldStep : public TutorialSlowingStep {
 public:
  TutorialStepName StepName() const override { return TutorialStepName::Step2DriftKeep; }
  void Prepare(Ref<TutorialUIAccentComponent>) override {
    ReportStart();
    Object().SetActive(true);
    StartRoutine(Run());
  }
  static void Describe(FieldTable& table) {
    TutorialSlowingStep::Describe(table);
    table.Field("sloMoProfile", &TutorialDriftHoldStep::_sloMoProfile);
  }

 protected:
  virtual Routine Run() = 0;

  static bool IsHeld() { return DriveButtons::IsDown(DriveButton::Brake); }
  // Without a car, or after the finish, there is no button that could bring time back.
  static bool CanDrift() { return PlayerContext::Car() && !PlayerContext::Player().isRaceEnded; }
  static bool HasFullBonus() {
    constexpr int fullBonusLevel = 2;
    CarController& car = *PlayerContext::Car();
    return car.NetworkProcessor().Drift_BonusLevel(car) >= fullBonusLevel;
  }
  static void EndDriftUnlessHeld() {
    if (CanDrift() && !IsHeld() && PlayerContext::Car()->IsDrifting())
      PlayerContext::Car()->ClientInput().onRelease = true;
  }

  float Slide(float scale, float lowest) {
    const float time = CurveTimeOf(scale) + (IsHeld() ? 1.0f : -1.0f) * Time::RealDelta();
    scale = Clamp(_sloMoProfile.Evaluate(time), lowest, 1.0f);
    SetTimeScale(scale);
    return scale;
  }

  Routine Conclude() {
    TutorialComponentActivator::Return(StepName());
    SetTimeScale(1);
    TutorialUIElementAccent::Return(TutorialStepName::Step2Drift);
    co_await Seconds(1);
    EndDriftUnlessHeld();  // until the step is complete, the car begins another drift by itself
    CompleteBase();
  }

 private:
  float CurveTimeOf(float scale) const {
    constexpr float precision = 0.002f;  // finer than the slide of one frame, or it would stall
    constexpr int iterations = 50;
    if (Approximately(scale, 0.0f)) return 0;
    if (Approximately(scale, 1.0f)) return Duration(_sloMoProfile);
    return FindTimeByValue(_sloMoProfile, scale, precision, iterations).value_or(0);
  }

  Curve _sloMoProfile;  // the time scale over real seconds, rising to 1
};

// Freezes time at the full bonus until the player lets go.
class TutorialStep2DriftKeep : public TutorialDriftHoldStep {
  using Hints = TutorialComponentActivator;

  Routine Run() override {
    for (float scale = 1; CanDrift() && !HasFullBonus();) {
      for (const char* id : {"part1", "btn"}) Hints::onSwitch.SafetyInvoke(StepName(), !IsHeld(), id);
      scale = Slide(scale, 0);
      co_await EndOfFrame();
    }
    if (CanDrift()) {
      SetTimeScale(0);
      Hints::SwitchOn(StepName(), "btn");
      Hints::Return(StepName(), "part1");
      Hints::SwitchOn(StepName(), "part2");
      while (IsHeld()) co_await NextFrame();
    }
    EndDriftUnlessHeld();
    co_await Conclude();
  }
};

// Never stops time, and lets go for the player.
class TutorialStep2DriftRelease : public TutorialDriftHoldStep {
  Routine Run() override {
    constexpr float slowest = 0.1f;
    for (float scale = 1; CanDrift() && !(HasFullBonus() && scale >= 1);) {
      TutorialComponentActivator::onSwitch.SafetyInvoke(StepName(), !IsHeld(), {});
      scale = Slide(scale, slowest);
      co_await EndOfFrame();
    }
    EndDriftUnlessHeld();
    co_await Conclude();
  }
};

template struct Registered<TutorialStep2DriftKeep>;
template struct Registered<TutorialStep2DriftRelease>;

}  // namespace zr
