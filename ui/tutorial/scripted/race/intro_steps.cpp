/*
 * Leads the player from the sign-in scene into the first moments of the tutorial race.
 * TutorialStep1PrepareRace sets the race clock far back and the second intro pause sets it to
 * zero, so the start relies on that order. The three pauses share one class and differ by
 * _stepIndex. In each, TryBegin sets _startTutorial, at which the base class begins to slow time;
 * ShowWhenSlow brings up the highlight once time is nearly still; and a settled tap lets the base
 * restore time and complete the step.
 */
#include "ui/tutorial/scripted/race/intro_steps.h"

#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/upward/looks/race_cameras.h"
#include "rendering/post/post_processor.h"
#include "server/upward/start_marks.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "ui/screens/startup/auth_scene_manager.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

namespace zr {

template struct Registered<TutorialStep1LaunchFirstRace>;
template struct Registered<TutorialStep1PrepareRace>;
template struct Registered<TutorialStep1Intro>;

namespace {

void SetRaceClock(float raceTime) { RaceEndController::Instance()->RaceTimeMutator().SetTimeLeft(raceTime); }

Routine FadeMotionBlurIn(Ref<PostProcessor> post) {
  constexpr float seconds = 4;
  if (!post) co_return;
  // The target is read before the loop overwrites it, so a second fade begun during this one would
  // take a half-risen power as its goal.
  const float power = post->Context().fineBlurFactorPower;
  post->SetMotionBlurEnabled(true);
  for (float t = 0; post; t += Time::Delta() / seconds) {
    post->Context().fineBlurFactorPower = Lerp(0.0f, power, t);
    if (t >= 1) break;
    co_await NextFrame();
  }
}

}  // namespace

// --- TutorialStep1LaunchFirstRace ---

void TutorialStep1LaunchFirstRace::Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) {
  LogStartEvent("TutorialStep1LaunchFirstRace_Prepare");
  TutorialStepBase::Prepare(uiAccentComponent);
  AuthSceneManager::onShowNext.Add(this, &TutorialStepBase::CompleteBase);
  InputManager::SetCurrentInputType(InputType::InputD);
}

void TutorialStep1LaunchFirstRace::Complete() { LogStartEvent("TutorialStep1LaunchFirstRace_Complete"); }

void TutorialStep1LaunchFirstRace::OnDisabled() {
  AuthSceneManager::onShowNext.Remove(this, &TutorialStepBase::CompleteBase);
}

// --- TutorialStep1PrepareRace ---

void TutorialStep1PrepareRace::Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) {
  constexpr float duration = 0.5f, farFromStart = -1000;  // seconds
  TutorialStepBase::Prepare(uiAccentComponent);
  _ui = uiAccentComponent;
  _endTime = Time::Now() + duration;
  SetRaceClock(farFromStart);
  Race::Instance()->SelectCamera(TypeCarCamera::FlyAroundTeam, false);
}

void TutorialStep1PrepareRace::UpdateTutorial(float) {
  if (Time::Now() < _endTime) return;
  _ui->SetShown(false);
  TutorialComponentActivator::SwitchOn(StepName());
  CompleteBase();
}

// --- TutorialStep1Intro ---

void TutorialStep1Intro::Describe(FieldTable& table) {
  TutorialStepManeuverBase::Describe(table);
  table.Field("stepIndex", &TutorialStep1Intro::_stepIndex)
      .Field("stepDelay", &TutorialStep1Intro::_stepDelay);
}

TutorialStepName TutorialStep1Intro::StepName() const {
  switch (_stepIndex) {
    case 1: return TutorialStepName::Step1Intro;
    case 2: return TutorialStepName::Step1Intro2;
    case 3: return TutorialStepName::Step1Intro3;
    default: LogError("incorrect intro step index!"); return TutorialStepName::None;
  }
}

void TutorialStep1Intro::Prepare(Ref<TutorialUIAccentComponent> uiAccentComponent) {
  TutorialStepManeuverBase::Prepare(uiAccentComponent);
  _startTime = Time::Now();
  AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::TutorialRaceStart);
}

void TutorialStep1Intro::InitializeTutorialManeuver() {
  // ShowWhenSlow brings up the highlight and subscribes for the tap, so the base must not do it as
  // well.
  DisableUIAutoShow();
  if (_stepIndex == 1 && PostProcessor::Instance()) PostProcessor::Instance()->SetMotionBlurEnabled(false);
  if (_stepIndex == 3) Race::Instance()->SelectCamera(TypeCarCamera::FlyAround, false);
}

void TutorialStep1Intro::TryBegin() {
  constexpr float launchSpeed = 20;  // metres a second
  if (Time::Now() < _startTime + _stepDelay) return;
  // InitializeTutorialManeuver has switched the third pause to the FlyAround camera, so it also
  // waits here for the race camera.
  if (_stepIndex == 3 && Upward<RaceCameras>::Get().CurrentCameraType() != TypeCarCamera::Race) return;
  if (_stepIndex == 1) TutorialComponentActivator::SwitchOn(TutorialStepName::None);
  _startTutorial = true;
  StartRoutine(ShowWhenSlow());
  if (_stepIndex != 2) return;
  SetRaceClock(0);
  // The car exists here, since the base's UpdateTutorial returns early without one.
  PlayerContext::Car()->NetworkProcessor().CarPhysics_SetForwardSpeed(launchSpeed);
}

Routine TutorialStep1Intro::ShowWhenSlow() {
  // The base lowers the scale no further than _slowMoValue / _timeFadeDuration, so that quotient
  // must not exceed 0.1 or the highlight never appears: 0.05 over 1 will do, while 0.1 over 0.5
  // stops at 0.2.
  constexpr float slowEnough = 0.1f;
  while (Time::Scale() > slowEnough) co_await NextFrame();
  _uiAccentComponent->SetShown(true);
  TutorialComponentActivator::SwitchOn(StepName());
  SubscribeForManeuver();
}

void TutorialStep1Intro::UpdateTutorialManeuver(float) {
  if (!_startTutorial) return TryBegin();
  if (!HasSettledTap()) return;
  // Updates go on while time returns to normal; a tap that was kept would run the lines below
  // again on each of them.
  _tapTime.reset();
  OnManeuverActionDone();
  // Started through CoroutineStarter and not StartRoutine, as the fade takes four seconds and
  // CleanUp stops the step's own routines.
  if (_stepIndex == 3) CoroutineStarter::StartCoroutine(FadeMotionBlurIn(PostProcessor::Instance()));
  TutorialComponentActivator::Return(StepName(), _stepIndex == 1 ? "ui" : "");
}

}  // namespace zr
