// The scripted steps on upgrading a car and on the daily tasks.

#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/world_state.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"
#include "ui/tutorial/scripted/menu/daily_tasks_pick_step.h"

namespace zr {

class TutorialStep8GarageUpgrade : public NamedStep<TutorialStepName::Step8GarageUpgrade> {
  using enum TutorialStepName;

 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    if (!TutorialProcessor::Utils::CanUpgradeAnyCar()) {
      // With no car to upgrade, the two later steps would have nothing to teach, so they are
      // completed together with this one.
      CompleteSteps({Step8GarageUpgrade, Step8SelectCar, Step8CarUpgrade});
      return SendDebug("cant upgrade any car");
    }
    // Lets the two later steps run again for this upgrade, even if they were saved as done
    // earlier.
    for (const TutorialStepName step : {Step8SelectCar, Step8CarUpgrade}) Tutorial().RemoveSavedStep(step);
    TutorialHighlightStep::Prepare(ui);
  }
  void UpdateTutorial(float) override {
    ReturnTutorialHints(Step6GarageLootbox);
    if (_ui && _ui->IsShown()) ShowHints();
  }
};

class TutorialStep8SelectCar : public NamedStep<TutorialStepName::Step8SelectCar> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    Show(ui);
    TutorialUIElementAccent::Return(TutorialStepName::Step7LeagueBack);
  }

 private:
  void OnSwitchedOff() override {
    TutorialComponentActivator::Return(StepName());
    ReturnTutorialHints(TutorialStepName::None);
    CompleteBase();
  }
};

class TutorialStep8UpgradeBack : public NamedStep<TutorialStepName::Step8UpgradeBack> {
 public:
  void UpdateTutorial(float) override {
    if (IsGarageOnTop()) OnSwitchedOff();
  }
  void OnDisabled() override {}  // only the garage ends it
};

// A tap step that no earlier listener shares its tap with.
class TutorialSoleTapStep : public TutorialTapStep {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // Must come before the base call; afterwards it would also drop a listener that the step
    // itself has just added.
    TutorialUITapReceiver::Clear();
    TutorialTapStep::Prepare(ui);
  }
};

class TutorialStep8WildParts : public NamedStep<TutorialStepName::Step8WildParts, TutorialSoleTapStep> {};
class TutorialStep8DailyTasksInfo
    : public NamedStep<TutorialStepName::Step8DailyTasksInfo, TutorialSoleTapStep> {};
class TutorialStep8DailyTasksBox
    : public NamedStep<TutorialStepName::Step8DailyTasksBox, TutorialSoleTapStep> {};

class TutorialStep8DailyTasksGarage : public NamedStep<TutorialStepName::Step8DailyTasksGarage> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    using enum TutorialStepName;
    // Leaves the step neither shown nor completed, so it stays open until a first offline race has
    // been counted.
    if (LeagueManager::Instance()->OfflineRaces().TutorialOfflineRaceCompleteCount() < 1) return;
    if (!TutorialProcessor::Utils::IsAnyDailyTaskCompletedAndNotRewarded()) {
      SendDebug("no completed but unrewarded daily tasks");
      return CompleteSteps(
          {Step8DailyTasksGarage, Step8DailyTasksInfo, Step8DailyTasksBox, Step8DailyTasksPick});
    }
    ReportStart();
    _ui = ui;
    CoroutineStarter::StartCoroutine(ShowInGarage(this));
  }

 private:
  // Polls once a frame until the garage is on top and its screen active. The wait can outlast the
  // step, which is why self is a Ref that is tested in the loop and again after it.
  static Routine ShowInGarage(Ref<TutorialStep8DailyTasksGarage> self) {
    while (self && !(IsGarageOnTop() && GarageScreen::IsActive())) co_await NextFrame();
    if (!self || !self->_ui) co_return;
    // Cleared after the wait and not in Prepare, since listeners may be added while this step is
    // waiting.
    TutorialUITapReceiver::Clear();
    self->Show(self->_ui);
    self->ShowHints();
  }
};

namespace {

// Counts the OnCanCollect calls. It is held outside the step, so it does not depend on Prepare
// having run.
struct CollectableTasks {
  int rewardsReady = 0;
};

}  // namespace

// The listeners are called before they are dropped. Prepare has added Pick to them, so this is the
// normal way for the step to end.
void TutorialStep8DailyTasksPick::CompleteStep() {
  onComplete.SafetyInvoke();
  onComplete.RemoveAll();
}

void TutorialStep8DailyTasksPick::OnCanCollect() { WorldState<CollectableTasks>().rewardsReady++; }

void TutorialStep8DailyTasksPick::Prepare(Ref<TutorialUIAccentComponent> ui) {
  constexpr float failSafeSeconds = 2;
  ReportStart();
  TutorialUITapReceiver::Clear();
  Show(ui);
  onComplete.Add(this, &TutorialStep8DailyTasksPick::Pick);
  // If OnCanCollect ran after 1.5 seconds, the count is 1 here and the step goes on waiting for
  // CompleteStep. If the count is still 0 after 2 seconds, there is nothing to collect and the
  // step ends itself.
  _routine = CoroutineStarter::InvokeAfterDelay(this, failSafeSeconds, [this] {
    if (WorldState<CollectableTasks>().rewardsReady == 0) Pick();
  });
}

void TutorialStep8DailyTasksPick::Pick() {
  // Each way of ending shuts off the other: stopping the delay keeps it from calling Pick again,
  // and the Remove below does the same for a later CompleteStep.
  _routine.Stop();
  SwitchOff();
  onComplete.Remove(this, &TutorialStep8DailyTasksPick::Pick);
  _ui->SetShown(false);
  CompleteBase();
}

void TutorialStep8DailyTasksPick::CleanUp() {
  onActivate.RemoveAll();
  onComplete.RemoveAll();
}

template struct Registered<TutorialStep8GarageUpgrade>;
template struct Registered<TutorialStep8SelectCar>;
template struct Registered<TutorialStep8UpgradeBack>;
template struct Registered<TutorialStep8WildParts>;
template struct Registered<TutorialStep8DailyTasksGarage>;
template struct Registered<TutorialStep8DailyTasksInfo>;
template struct Registered<TutorialStep8DailyTasksBox>;
template struct Registered<TutorialStep8DailyTasksPick>;

}  // namespace zr
