/*
 * Runs the common life of a menu step. Prepare reports the start and shows highlight and hints,
 * and a tap, a check in UpdateTutorial or a closing screen ends the step through OnDisabled. There
 * _ui tells whether the step still holds its highlight, and OnSwitchedOff returns the hints and
 * completes it. Derived steps replace single parts of this path.
 */
#include "ui/tutorial/scripted/menu/highlight_step.h"

#include "platform/core/time.h"
#include "services/events/first_run/analytic_event_debug.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {

void TutorialHighlightStep::Prepare(Ref<TutorialUIAccentComponent> ui) {
  ReportStart();
  Show(ui);
  ShowHints();
}

void TutorialHighlightStep::Show(Ref<TutorialUIAccentComponent> ui) {
  _ui = ui;
  ui->SetShown(true);
}

void TutorialHighlightStep::ShowHints() const { ShowTutorialHints(StepName()); }

void TutorialHighlightStep::SwitchOff() {
  // Switching off an active object brings the OnDisabled call. An inactive object gets none, so it
  // is made directly.
  if (Object().IsActiveInHierarchy())
    Object().SetActive(false);
  else
    OnDisabled();
}

void TutorialHighlightStep::OnDisabled() {
  StopListeningForTaps();
  // _ui is emptied before anything else happens, so a second call, or one before Show, skips
  // OnSwitchedOff.
  if (const Ref<TutorialUIAccentComponent> ui = std::exchange(_ui, nullptr)) {
    ui->SetShown(false);
    OnSwitchedOff();
  }
}

void TutorialHighlightStep::OnSwitchedOff() {
  ReturnTutorialHints(StepName());
  CompleteBase();
}

void TutorialHighlightStep::ListenForTaps() {
  TutorialUITapReceiver::onTap.Add(this, &TutorialHighlightStep::OnTap);
}

void TutorialHighlightStep::StopListeningForTaps() {
  TutorialUITapReceiver::onTap.Remove(this, &TutorialHighlightStep::OnTap);
}

void TutorialHighlightStep::CompleteSteps(std::initializer_list<TutorialStepName> steps) {
  for (const TutorialStepName step : steps) Tutorial().CompleteStep(step);
}

void TutorialHighlightStep::SendDebug(std::string_view message) const {
  AnalyticEventDebug::SendTutorialDebug(StepName(), message);
}

bool TutorialHighlightStep::IsGarageOnTop() { return ScreenController::Instance().IsTop<GarageScreen>(); }

void TutorialDelayedTapStep::OnTap() {
  // Only the first tap is timed, so further taps don't put off the end.
  if (!_tapTime) _tapTime = Time::RealNow();
}

bool TutorialDelayedTapStep::HasSettledTap() const {
  constexpr double tapDelay = 0.1;  // real seconds
  // A tap at 5.0 doesn't count yet at 5.05, but does from 5.1 on.
  return _tapTime && Time::RealNow() - *_tapTime >= tapDelay;
}

}  // namespace zr
