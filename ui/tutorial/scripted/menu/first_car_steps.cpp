// The steps between the intro race and the menus: the first car, and the first league result.

#include "meta/tutorial/tutorial_processor.h"
#include "race/session/participants/team_competition_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_debug.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "ui/screens/unpack/gift/gift_cube.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/menu/highlight_step.h"

namespace zr {

class TutorialStep2Unpacking : public NamedStep<TutorialStepName::Step2Unpacking> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    GiftCube::onBoxClick.Add(this, &TutorialStep2Unpacking::OnBoxClick);
    Show(ui);
    AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::FirstCarView);
  }
  void OnDisabled() override {}  // only the box ends it

 private:
  void OnBoxClick() {
    GiftCube::onBoxClick.Remove(this, &TutorialStep2Unpacking::OnBoxClick);
    CompleteBase();
    _ui->SetShown(false);
  }
};

// Presents the car until a tap, then points at the way on.
class TutorialStep3FirstCar : public NamedStep<TutorialStepName::Step3FirstCar> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    using enum TutorialStepName;
    if (TutorialProcessor::Utils::IsTutorialBoxClaimed()) {
      // Reported under the step that is about this box.
      AnalyticEventDebug::SendTutorialDebug(Step6GarageLootbox, "lootbox already claimed");
      return CompleteSteps(
          {Step3FirstCar, Step4Leagues, Step5RpmMinigame, Step5Gate, Step5GateAgain, Step5Result});
    }
    ReportStart();
    Show(ui);
    ListenForTaps();
    TutorialComponentActivator::SwitchOn(StepName(), "part1");
    Profile::Instance()->Fleets().LoadFromProfile(Profile::Client());
  }
  void SendAnalyticsComplete() override {
    ReportEnd(2);
    AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::FirstCarGet);
  }

 private:
  void OnTap() override {
    ReportEnd(1);
    ReportStart(2);
    TutorialComponentActivator::Return(StepName());
    TutorialComponentActivator::SwitchOn(StepName(), "part2");
    TutorialUIElementAccent::Switch(StepName());
    StopListeningForTaps();
  }
};

// Has one form for the best player of the team, and one for the others.
class TutorialStep5Result : public NamedStep<TutorialStepName::Step5Result> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    Show(ui);
    const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
    const auto rows =
        lineUp.PopulateListForCurrentRace(lineUp.GetTeam(TeamCompetitionManager::defaultPlayerTeam), true);
    _mvp = !rows.empty() && rows.front().isPlayer;
    ReportStart(Part());
    TutorialComponentActivator::SwitchOn(StepName(), _mvp ? "mvp" : "basic");
    TutorialUIElementAccent::Switch(StepName());
  }
  void Complete() override { ReportEnd(Part()); }
  void SendAnalyticsComplete() override {}

 private:
  int Part() const { return _mvp ? 2 : 1; }

  bool _mvp = false;
};

template struct Registered<TutorialStep2Unpacking>;
template struct Registered<TutorialStep3FirstCar>;
template struct Registered<TutorialStep5Result>;

}  // namespace zr
