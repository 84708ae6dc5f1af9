// The scripted steps that teach opening the box of the first league race.

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/tutorial/tutorial_processor.h"
#include "schema/types/progress_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/menu/highlight_step.h"

namespace zr {
namespace {

LootboxStatus::State FirstSlotState() { return LootboxStatus::StatusFor(0).state; }

bool IsSlotStarted(LootboxStatus::State state) {
  return state == LootboxStatus::State::InProgress || state == LootboxStatus::State::ReadyToLoot;
}

int EmptySlotCount() { return LootboxStatus::slotsNumber - LootboxStatus::GetFilledSlotsCount(); }

}  // namespace

// Points at the box in the garage. A box that was never granted has the league race replayed; one that was granted but
// is missing is asked for again.
class TutorialStep6GarageLootbox : public NamedStep<TutorialStepName::Step6GarageLootbox> {
  using Utils = TutorialProcessor::Utils;
  using enum TutorialStepName;

 public:
  // Only an available box is highlighted at once. A rollback ends in a scene load, and a recovery
  // shows nothing until Recover has found the box.
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    if (!Utils::IsTutorialBoxClaimed()) return RollBack();
    if (Utils::IsTutorialBoxAvailable()) return TutorialHighlightStep::Prepare(ui);
    SendDebug("lootbox not available");
    WaitPopupScreen::Open(true);
    CoroutineStarter::StartCoroutine(Recover(this, ui));
  }

 private:
  void RollBack() {
    Tutorial().Clear();
    // This step and the ones before it lose their saved mark together; if one of them kept it, the
    // replay would have a gap.
    for (const TutorialStepName step : {Step3FirstCar, Step4Leagues, Step5RpmMinigame, Step5Gate,
                                        Step5GateAgain, Step5Result, Step6GarageLootbox})
      Tutorial().RemoveSavedStep(step);
    SendDebug("lootbox not claimed");
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
  }

  // Static, with the step passed as a Ref, because the waits may outlast the step: self is tested
  // after them, before it is used.
  static Routine Recover(Ref<TutorialStep6GarageLootbox> self, Ref<TutorialUIAccentComponent> ui) {
    constexpr int attempts = 5;  // one a second
    // Availability is tested before each request, not on its reply. If the box turns up during the
    // second wait, the loop ends after two requests and about two seconds; if it never does, after
    // five of each.
    for (int i = 0; i < attempts && !Utils::IsTutorialBoxAvailable(); i++) {
      server::EndTutorialRace({.mvp = false}).OnResult([](const schema::TEndTutorialRaceResponse& reply) {
        if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
      });
      co_await Seconds(1);
    }
    // Comes before the test of self, so that the popup opened in Prepare is closed even when the
    // step is gone.
    WaitPopupScreen::Hide();
    if (!self) co_return;
    // The loop ends both on success and when the attempts run out, so this asks again; a box that
    // arrives during the last wait still counts.
    if (Utils::IsTutorialBoxAvailable()) {
      self->SendDebug("lootbox recovery success");
      // The qualified name calls the base version; a plain Prepare would run this class's checks
      // from the start.
      self->TutorialHighlightStep::Prepare(ui);
    } else {
      self->SendDebug("lootbox recovery failed");
      // Without a box the later box steps have nothing to point at, so they are completed along
      // with this one.
      CompleteSteps({Step6GarageLootbox, Step6UnlockLootbox, Step6TimerLootbox, Step6LootboxBack});
    }
  }
};

class TutorialStep6UnlockLootbox : public NamedStep<TutorialStepName::Step6UnlockLootbox> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    Show(ui);
    if (!IsSlotStarted(FirstSlotState())) return ShowHints();
    // The box has been started already, so the step ends within this call and shows no hints.
    UpdateTutorial(0);
  }
  void UpdateTutorial(float) override {
    if (!IsSlotStarted(FirstSlotState())) return;
    _ui->SetShown(false);
    TutorialUIElementAccent::Return(StepName());
    CompleteBase();
  }
  void OnDisabled() override {}  // only the box ends it
};

// Its parts: 2 while the timer runs, 3 when the box can be opened, 4 on the rewards.
class TutorialStep6TimerLootbox
    : public NamedStep<TutorialStepName::Step6TimerLootbox, TutorialDelayedTapStep> {
  using State = LootboxStatus::State;

 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    Show(ui);
    _tapTime.reset();
    ReportStart(2);
    LootboxOpeningScreen::onShowAllItems.Add(this, &TutorialStep6TimerLootbox::OnShowAllItems);
    if (FirstSlotState() == State::ReadyToLoot) {
      ReportEnd(1);
      ReportStart(2);
      TutorialComponentActivator::SwitchOn(StepName(), "part1");
      AccentButton();
    } else {
      ListenForTaps();
    }
    // Part 2 is set even for a box that is ready. The next UpdateTutorial then finds part 2 with a
    // ReadyToLoot slot and moves on to part 3.
    ShowPart(2);
  }

  void UpdateTutorial(float) override {
    const ScreenController& screens = ScreenController::Instance();
    if (screens.IsTop<WaitPopupScreen>())
      TutorialUIElementAccent::Return(StepName());
    else if (!screens.IsTop<LootboxOpeningScreen>() && _subStepIndex < 4)
      AccentButton();

    // Tested before the part, so an emptied slot ends the step from part 2, 3 or 4 alike.
    if (FirstSlotState() == State::Empty) return Finish();
    if (_subStepIndex != 2) return;
    if (FirstSlotState() == State::ReadyToLoot) {
      AccentButton();
      return ShowPart(3);
    }
    // A tap is not enough by itself: part 2 also stays while the tutorial box is still available.
    if (!HasSettledTap() || TutorialProcessor::Utils::IsTutorialBoxAvailable()) return;
    _ui->SetShown(false);
    ReportEnd(2);
    ReportStart(3);
    _tapTime.reset();
    ShowPart(3);
  }

  void SendAnalyticsComplete() override {}
  void OnDisabled() override {
    if (_ui) TutorialLayerSwitch::Return(StepName());
  }

 private:
  void AccentButton() const { TutorialUIElementAccent::Switch(StepName(), "button"); }
  void ShowPart(int part) {
    _subStepIndex = part;
    TutorialComponentActivator::Return(StepName());
    TutorialComponentActivator::SwitchOn(StepName(), Format("part{0}", part));
  }
  void OnShowAllItems() {
    LootboxOpeningScreen::onShowAllItems.Remove(this, &TutorialStep6TimerLootbox::OnShowAllItems);
    TutorialUIElementAccent::Switch(StepName(), "part4");
    TutorialComponentActivator::SwitchOn(StepName(), "bkg");
    TutorialUIElementAccent::Switch(StepName(), "popup");
    ReportStart(4);
    CoroutineStarter::InvokeAfterDelay(this, 1, [this] {
      // The slot may have been emptied during the delay and Finish have run; without this test the
      // part 4 hints would come on again after they were returned.
      if (IsComplete()) return;
      TutorialUIElementAccent::Switch(StepName(), "popup btn");
      TutorialComponentActivator::SwitchOn(StepName(), "part4");
      _subStepIndex = 4;
    });
  }
  void Finish() {
    StopListeningForTaps();
    // Removed here as well as in the handler, since the slot can become empty without
    // onShowAllItems having fired.
    LootboxOpeningScreen::onShowAllItems.Remove(this, &TutorialStep6TimerLootbox::OnShowAllItems);
    ReturnTutorialHints(StepName());
    ReportEnd(4);
    _ui->SetShown(false);
    ScreenController::Instance().DestroyScreen<LootboxOpeningScreen>();
    CompleteBase();
  }

  int _subStepIndex = 0;
};

class TutorialStep6LootboxBack : public NamedStep<TutorialStepName::Step6LootboxBack> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    _ui = ui;
    UpdateTutorial(0);
  }
  void UpdateTutorial(float) override {
    if (IsGarageOnTop() || !_ui) return SwitchOff();
    Show(_ui);
    ShowHints();
  }
};

// Points at the slots again after exactly so many offline league races.
class TutorialSlotReminder : public TutorialTapStep {
 protected:
  // Too few races reset the queue and leave the step uncompleted. With 3 required, 2 races do
  // that, 3 show the hint if slotsNeedIt holds and otherwise complete the step unshown, and 4
  // complete it unshown in either case.
  void Remind(Ref<TutorialUIAccentComponent> ui, int offlineRacesRequired, bool slotsNeedIt) {
    const int races = LeagueManager::Instance()->OfflineRaces().TutorialOfflineRaceCompleteCount();
    if (races == offlineRacesRequired && slotsNeedIt) return TutorialTapStep::Prepare(ui);
    if (races < offlineRacesRequired)
      TutorialProcessor::Instance()->ResetStepQueue();
    else
      CompleteBase();
    SwitchOff();
  }
};

class TutorialStep8CheckLootbox
    : public NamedStep<TutorialStepName::Step8CheckLootbox, TutorialSlotReminder> {
 public:
  static constexpr int offlineRacesRequired = 1;
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // True unless exactly one slot is filled: with four slots, say, one box leaves three empty,
    // which equals 4 - 1, and the hint is skipped.
    Remind(ui, offlineRacesRequired, EmptySlotCount() != LootboxStatus::slotsNumber - 1);
  }
};

class TutorialStep8CheckLootboxAgain
    : public NamedStep<TutorialStepName::Step8CheckLootboxAgain, TutorialSlotReminder> {
 public:
  static constexpr int offlineRacesRequired = 3;
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // The projection hands only the state of each slot to IsSlotStarted. One box in progress or
    // ready makes this false, so the hint needs at most one empty slot and no started box.
    const bool isIdle =
        std::ranges::none_of(LootboxStatus::GetAllSlots(), IsSlotStarted, &LootboxStatus::Status::state);
    Remind(ui, offlineRacesRequired, EmptySlotCount() < 2 && isIdle);
  }
  void SendAnalyticsComplete() override {}

 private:
  void OnSwitchedOff() override {
    TutorialSlotReminder::OnSwitchedOff();
    ReportEnd();
  }
};

template struct Registered<TutorialStep6GarageLootbox>;
template struct Registered<TutorialStep6UnlockLootbox>;
template struct Registered<TutorialStep6TimerLootbox>;
template struct Registered<TutorialStep6LootboxBack>;
template struct Registered<TutorialStep8CheckLootbox>;
template struct Registered<TutorialStep8CheckLootboxAgain>;

}  // namespace zr
