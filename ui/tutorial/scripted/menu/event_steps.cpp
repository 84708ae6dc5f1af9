// The scripted steps that lead to the tutorial's game event, and the last one.

#include <algorithm>

#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "schema/types/events.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"
#include "ui/tutorial/scripted/menu/highlight_step.h"

namespace zr {
namespace {

// The event steps in the garage call this before they show their own hints, so that those of the
// upgrade and lootbox steps don't stay on beside them.
void ReturnEarlierGarageHints() {
  ReturnTutorialHints(TutorialStepName::Step8GarageUpgrade);
  ReturnTutorialHints(TutorialStepName::Step6GarageLootbox);
}

}  // namespace

// Shows the event button while it is still locked, and then the league's.
class TutorialStep8EventDisabled : public NamedStep<TutorialStepName::Step8EventDisabled> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    // Clear drops every tap listener, so it has to come before ListenForTaps, whose subscription
    // it would otherwise remove.
    TutorialUITapReceiver::Clear();
    Show(ui);
    ListenForTaps();
    PointAtEventButton();
  }
  void UpdateTutorial(float) override {
    // Repeated in each frame with the garage on top, so controls that appear after Prepare are
    // pointed at too. Once the step has ended, _ui is empty and this stops.
    if (_ui && IsGarageOnTop()) PointAtEventButton();
  }

 private:
  void PointAtEventButton() const {
    ReturnEarlierGarageHints();
    // The id keeps activators for "league_btn", which are bound to the same step, off until the
    // step ends.
    TutorialComponentActivator::SwitchOn(StepName(), "event_btn");
    TutorialUIElementAccent::Switch(StepName());
  }
  void OnSwitchedOff() override {
    // This return has no id and reaches every hint of the step, so it has to precede the switch-on
    // of "league_btn", which it would undo.
    ReturnTutorialHints(StepName());
    TutorialComponentActivator::SwitchOn(StepName(), "league_btn");
    CompleteBase();
  }
};

// Points from the garage to the events, once the offline league races are over.
class TutorialStep9GarageEvent : public NamedStep<TutorialStepName::Step9GarageEvent> {
  using enum TutorialStepName;

 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    if (HasPlayedEvent()) {
      // The last step is completed along with the event's, so none of them opens for an event that
      // the player has already raced in.
      CompleteSteps(
          {Step9GarageEvent, Step9EventList, Step9EventDescription, Step9LaunchEvent, Step10FinishTutorial});
      return SendDebug("event reward already collected");
    }
    ReturnEarlierGarageHints();
    // Kept even if an offline race holds the step back, because UpdateTutorial needs it to call
    // Prepare again when the races are over.
    _ui = ui;
    if (HasOfflineRace()) return;
    TutorialUITapReceiver::Clear();
    // If another screen is on top, the start is reported by OnStackChanged, once the garage is
    // back.
    if (IsGarageOnTop())
      ReportStart();
    else
      ScreenController::Instance().onScreenStackChanged.Add(this, &TutorialStep9GarageEvent::OnStackChanged);
    Show(ui);
    ShowHints();
  }

  void UpdateTutorial(float) override {
    if (ScreenController::Instance().IsTop<EventsScreen>()) {
      // This class's OnDisabled only hides things, so the step has to be completed here and not by
      // SwitchOff.
      CompleteBase();
      return SwitchOff();
    }
    if (!_ui || !IsGarageOnTop() || HasOfflineRace()) return;
    // The highlight is hidden if Prepare stopped at an offline race or OnDisabled took it down.
    // Prepare then runs again from the start.
    if (!_ui->IsShown()) {
      ReportStart();
      Prepare(_ui);
    }
    ReturnEarlierGarageHints();
    ShowHints();
  }

  // Unlike the base, this keeps _ui and completes nothing, so the step can be shown again after
  // the player has left the garage.
  void OnDisabled() override {
    if (!_ui) return;
    _ui->SetShown(false);
    ReturnTutorialHints(StepName());
  }

 private:
  static bool HasOfflineRace() {
    return LeagueManager::Instance()->OfflineRaces().CanStartTutorialOfflineRace();
  }
  static bool HasPlayedEvent() {
    if (TutorialProcessor::EventCompletion() != 0) return true;
    // The first event that is marked initial decides. If its progress is 0 the answer is false,
    // and later events aren't looked at.
    for (const GameEventPtr& event : GameEventsManager::Instance()->EventsList())
      if (event->EventPrefab()->initialEvent) return event->GoalsProgress() != 0;
    return false;
  }
  // Stays subscribed until a change leaves the garage on top. It then closes the daily task step's
  // hint and report before it reports its own start, and unsubscribes.
  void OnStackChanged() {
    if (!IsGarageOnTop()) return;
    TutorialComponentActivator::Return(Step8DailyTasksPick);
    AnalyticEventOnboardingStep::EndStep(Step8DailyTasksPick, false, 2);
    ReportStart();
    ScreenController::Instance().onScreenStackChanged.Remove(this, &TutorialStep9GarageEvent::OnStackChanged);
  }
};

class TutorialStep9EventList : public NamedStep<TutorialStepName::Step9EventList> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // Reports part 1 if any event has been viewed, else part 2, which also covers an empty list.
    ReportStart(
        std::ranges::any_of(GameEventsManager::Instance()->EventsList(), &ActiveGameEvent::IsViewed) ? 1 : 2);
    Show(ui);
    ShowHints();
  }
};

class TutorialStep9EventDescription
    : public NamedStep<TutorialStepName::Step9EventDescription, TutorialDelayedTapStep> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    Show(ui);
    // A time left from an earlier showing would count as settled and end the step on its first
    // update.
    _tapTime.reset();
    // Everything goes back first, and then both parts are switched on together. Hints without an
    // id follow as well.
    ReturnTutorialHints(StepName());
    for (const char* id : {"part1", "part2"}) ShowTutorialHints(StepName(), id);
    ListenForTaps();
  }
  void UpdateTutorial(float) override {
    if (HasSettledTap()) SwitchOff();
  }
};

// The event only admits a starter car. A player without one keeps the current car.
class TutorialStep9LaunchEvent : public NamedStep<TutorialStepName::Step9LaunchEvent> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    // The base reports and shows the step first, so the highlight is there whether or not a car is
    // swapped below.
    TutorialHighlightStep::Prepare(ui);
    Profile& profile = *Profile::Instance();
    for (const Profile::CarPtr& car : profile.CarList()) {
      if (CarInfo::GetTierByCarBaseId(car->BaseId()) != schema::CarTier::Tier1) continue;
      Fleet& fleet = profile.Fleets().CurrentFleet();
      fleet.ChangeCar(fleet.CurrentCar(), car);
      // Returning here limits the swap to the first Tier1 car in the list. Without such a car the
      // loop runs out and nothing is saved.
      return profile.SaveSelectedCars();
    }
  }

 private:
  void OnSwitchedOff() override {
    using enum TutorialStepName;
    TutorialHighlightStep::OnSwitchedOff();
    // Completes the earlier steps on the way to the race too, in case one was left open. Saving
    // comes after, so that it covers all four. The finishing step isn't among them and can still
    // run.
    CompleteSteps({Step9GarageEvent, Step9EventList, Step9EventDescription, Step9LaunchEvent});
    Tutorial().SaveCompletedSteps();
  }
};

// A tap and the switching off of its object both end this step through OnDisabled, so the
// tutorial's event is removed either way.
class TutorialStep10FinishTutorial : public NamedStep<TutorialStepName::Step10FinishTutorial> {
 public:
  void Prepare(Ref<TutorialUIAccentComponent> ui) override {
    ReportStart();
    Show(ui);
    TutorialComponentActivator::SwitchOn(StepName());
    ListenForTaps();
  }

 private:
  void OnSwitchedOff() override {
    TutorialComponentActivator::Return(StepName());
    CompleteBase();
    // The manager can be absent here, so it is checked. The step is already complete by then and
    // doesn't depend on the removal.
    if (const Ref<GameEventsManager> events = GameEventsManager::Instance()) events->RemoveTutorialEvent();
  }
};

template struct Registered<TutorialStep8EventDisabled>;
template struct Registered<TutorialStep9GarageEvent>;
template struct Registered<TutorialStep9EventList>;
template struct Registered<TutorialStep9EventDescription>;
template struct Registered<TutorialStep9LaunchEvent>;
template struct Registered<TutorialStep10FinishTutorial>;

}  // namespace zr
