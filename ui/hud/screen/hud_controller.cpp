/*
 * Runs two race screens whose look is driven by an animator: one for contests with standings, one
 * for the lap-runner mode. Both listen to the crash cameras and, when a respawn is announced,
 * start a routine that sets an animator trigger early enough for a closing clip to fit into the
 * delay. The length of that clip is read on enabling, so it must be known before the first crash.
 * The lap-runner screen also names the cause of a crash and, after the finish, hides the HUD
 * before it picks an end banner.
 */
#include "ui/hud/screen/hud_controller.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_kinds.h"
#include "foundation/upward.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/upward/looks/crash_cameras.h"
#include "ui/framework/widgets/widget_collection.h"
#include "ui/hud/gauges/race_start.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

namespace zr {

// Explicit instantiation emits the members of Registered for these classes here, without any other
// code having to use them.
template struct Registered<HUDController>;
template struct Registered<HUDVantorRunerController>;

// The parameters are taken by value because the routine outlives the call: references to the
// caller's temporaries would dangle after the first wait. With zero or negative seconds the
// trigger is set at once.
static Routine TriggerAfterRealSeconds(Ref<Animator> animator, std::string trigger, float seconds) {
  if (seconds > 0) co_await RealSeconds(seconds);
  animator->SetTrigger(trigger);
}

void HUDController::OnStarted() {
  // From now on OnEnabled calls Init itself; until this point it leaves that to OnStarted.
  _isFirstHUDEnabling = false;
  Init();
  CompetitionManager::Instance()->onCompetitionStart.Add(this, [this] { ActivateCompetitionStaff(true); });
  CompetitionManager::Instance()->onCompetitionFinish.Add(this, [this] { ActivateCompetitionStaff(false); });
  CrashCameras::onActivate.Add(this, [this] { hudStateAnimator->SetBool("Cinema", true); });
  // The clip that leaves the cinema look ends when the respawn begins.
  CrashCameras::onDelayBeforePlayerRespawnBegin.Add(this, [this](float delay) {
    // With a delay of 2 seconds and a clip of 0.5, the trigger comes after 1.5 seconds and the
    // clip ends as the respawn begins. With a delay of 0.3 the difference is negative, so the clip
    // starts at once and ends 0.2 seconds late.
    StartRoutine(
        TriggerAfterRealSeconds(hudStateAnimator, "OutCinema", delay - _hudAnimatorCinematicOutLength));
  });
}

void HUDController::OnEnabled() {
  if (!_isFirstHUDEnabling) Init();
  // The screen may have been disabled in the middle of a crash. Clearing both parameters keeps
  // that crash's cinema look from carrying over.
  hudStateAnimator->ResetTrigger("OutCinema");
  hudStateAnimator->SetBool("Cinema", false);
  _hudAnimatorCinematicOutLength = hudStateAnimator->ClipLength(hudAnimatorCinematicOutAnimationName);
}

// Reads the current state instead of relying on the start and finish events, so a screen that
// opens during a competition shows the standings although it missed the start.
void HUDController::Init() const {
  ActivateCompetitionStaff(CompetitionManager::CurrentCompetitionType() != CompetitionType::None);
}

void HUDController::ShowHUD() {
  // OnShow comes first, so listeners of onShowHUD are told after the screen has done its own
  // showing.
  OnShow();
  onShowHUD.SafetyInvoke();
}

// --- HUDVantorRunerController ---

static bool IsTutorialBetween(TutorialStepName completed, TutorialStepName open) {
  // True in the stretch of the tutorial where the first step is done and the second is still to
  // do. It is false when the tutorial of the second step is disabled, even if that step was never
  // completed.
  return Tutorial().IsStepComplete(completed) && Tutorial().IsTutorialEnabledAndStepNotComplete(open);
}

void HUDVantorRunerController::OnCreated() {
  if (IsTutorialBetween(TutorialStepName::Step1LaunchFirstRace, TutorialStepName::Step2ReachFinish))
    hudStateAnimator->SetEnabled(false);
}

void HUDVantorRunerController::OnEnabled() {
  hudStateAnimator->ResetTrigger("CRASH");
  _hudAnimatorCinematicOutLength = hudStateAnimator->ClipLength(hudAnimatorCinematicOutAnimationName);
  // Messages left from an earlier use of the screen must not greet the player, and the off-focus
  // splash goes at once for the same reason.
  SetActiveSafe(waitingMessage, false);
  SetActiveSafe(serverErrorMessageBox, false);
  HideOffFocusScreen(true);
}

void HUDVantorRunerController::OnStarted() {
  CrashCameras::onActivate.Add(this, &HUDVantorRunerController::OnCrashCameraActivate);
  CrashCameras::onDeactivate.Add(this, &HUDVantorRunerController::OnCrashCameraDeactivate);
  CrashCameras::onDelayBeforePlayerRespawnBegin.Add(this, [this](float delay) {
    StartRoutine(TriggerAfterRealSeconds(hudStateAnimator, "CRASH", delay - _hudAnimatorCinematicOutLength));
  });
  RaceEventsMediator::Instance()->onRaceEndByCondition.Add(
      this, [this](Participant&, RaceEndType) { DeactivateWidgets(); });
  RaceEndController::HideUI();
}

void HUDVantorRunerController::ShowHUD() {
  OnShow();
  onShowHUD.SafetyInvoke();
}

// The object is made active before its animator is told to play. A player who has already wrecked
// a car gets HUD_Enabled, the state that the end of a crash also returns to; HUD_ON is for a
// player without a wreck.
void HUDVantorRunerController::PlayShowAnimation() {
  Object().SetActive(true);
  hudStateAnimator->Play(PlayerContext::Player().CarsBroken() > 0 ? "HUD_Enabled" : "HUD_ON");
}

// The callback isn't run, so callers must not make further steps depend on it.
void HUDVantorRunerController::PlayHideAnimation(float, std::function<void()>) const {
  hudStateAnimator->Play("HUD_OFF");
}

void HUDVantorRunerController::PlayPauseAnimation() {
  hudStateAnimator->Play("HUD_Pause");
  DeactivateWidgets();
}

void HUDVantorRunerController::ActivateCrash() {
  hudStateAnimator->SetBool("CRASH", true);
  DeactivateWidgets();
}

void HUDVantorRunerController::DeactivateCrash() const {
  hudStateAnimator->ResetTrigger("CRASH");
  hudStateAnimator->Play("HUD_Enabled");
}

// Builds the crash message from the player's destruction info. A boost collision with a racer
// called Rex, using the default texts, gives KNOCKDOWN in one label and BY Rex in the other.
void HUDVantorRunerController::OnCrashCameraActivate() {
  ActivateCrash();
  const Participant::DestructionInfo& info = PlayerContext::Player().DestructInfo();
  const auto show = [&](const std::string& reason, bool namesAttacker) {
    crashByCarLabel->text = Localize(reason);
    attackerLabel->Object().SetActive(namesAttacker);
    // The preposition ends with an open colour tag that tints the name after it. The name is
    // escaped so that markup in it shows as text and can't alter the label.
    attackerLabel->text = namesAttacker ? Localize(prepositionText) + EscapeRichText(info.attackerName) : "";
  };
  switch (info.reason) {
    case DestructReason::JamCollision: return show(jamDestroyedByText, true);
    case DestructReason::BoostCollision: return show(destroyedByText, true);
    case DestructReason::VerticalCollision: return show(landingDestroyedByText, true);
    case DestructReason::Ability: return show(abilityCrashedText, true);
    // The gator has a text of its own but no attacker to name, so the second label is hidden as
    // for an ordinary crash.
    case DestructReason::TrapGator: return show(gatorCrashedText, false);
    default: return show(youCrashedText, false);
  }
}

void HUDVantorRunerController::OnCrashCameraDeactivate() {
  hudStateAnimator->Play("HUD_Enabled");
  // A screen may have no widget collection, in which case just the animator state changes.
  if (const Ref<WidgetCollection> widgets = GetWidgetCollection()) widgets->LateInit();
}

void HUDVantorRunerController::PlayFinishAnimation() {
  // On an inactive or disabled screen the sequence isn't started, so no end banner is chosen
  // either.
  if (IsActiveAndEnabled()) StartRoutine(FinishSequence());
}

// The waits set the order: HIDE gets 0.2 seconds to play before the animator is disabled, and the
// banner is settled 0.1 seconds later.
Routine HUDVantorRunerController::FinishSequence() {
  constexpr float hideSeconds = 0.2f, pauseSeconds = 0.1f;
  hudStateAnimator->SetTrigger("HIDE");
  co_await Seconds(hideSeconds);
  hudStateAnimator->SetEnabled(false);
  co_await Seconds(pauseSeconds);
  // The knockout test must come before the multiplayer one, because a knockout race shows its
  // banner in multiplayer too, while other multiplayer races have theirs switched off.
  if (IsKnockoutRace())
    ShowEndRaceBannerLastStanding();
  else if (RaceEndController::IsMultiplayer())
    DisableEndRaceBanner();
  else
    ShowEndRaceBanner();
}

void HUDVantorRunerController::ShowEndRaceBannerLastStanding() const {
  raceEnd->SetActive(true);
  const int place = RaceScoreManager::Instance()->GetPosition(PlayerContext::PlayerId());
  // The last winning place still counts as a win: were there 3 winners, place 3 would play Win and
  // place 4 Failure.
  finishScreenAnimator->Play(place > LastStandingModeManager::numberOfWinners ? "Failure" : "Win");
}

void HUDVantorRunerController::ShowEndRaceBanner() const {
  // In this stretch of the tutorial the winning clip plays whatever the result was, and the
  // tutorial objects of the step are switched on in place of the usual banner.
  if (IsTutorialBetween(TutorialStepName::Step2ReachFinish, TutorialStepName::Step4Leagues)) {
    finishScreenAnimator->Play("Win_DriftMode");
    return TutorialComponentActivator::SwitchOn(TutorialStepName::Step1PrepareRace);
  }
  raceEnd->SetActive(true);
  const GoalType goal = RaceEndController::GetRaceType();
  // Races for a place use the plain clips, the rest those ending in _DriftMode. Winning a
  // FinishFirst race plays Win, but losing the same goal in an event plays Failure_DriftMode.
  const bool isForPlaces = !Race::IsEvent() && (IsPositionGoal(goal) || goal == GoalType::RaceCup);
  const std::string outcome = RaceEndController::Instance()->IsRaceWon() ? "Win" : "Failure";
  finishScreenAnimator->Play(isForPlaces ? outcome : outcome + "_DriftMode");
}

void HUDVantorRunerController::ShowWaitingForServerMessage() const { SetActiveSafe(waitingMessage, true); }

void HUDVantorRunerController::ShowServerErrorMessageBox() const {
  // The error box replaces both the end banner and the waiting message, so that they don't show
  // together.
  DisableEndRaceBanner();
  SetActiveSafe(waitingMessage, false);
  SetActiveSafe(serverErrorMessageBox, true);
}

// The first-enabling flag and the clip length are left out, since the code sets them while
// running.
void HUDController::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("standingsRoot", &HUDController::standingsRoot);
  table.Field("hudStateAnimator", &HUDController::hudStateAnimator);
  table.Field("hudAnimatorCinematicOutAnimationName", &HUDController::hudAnimatorCinematicOutAnimationName);
}

void HUDVantorRunerController::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("playerPositionRoot", &HUDVantorRunerController::playerPositionRoot);
  table.Field("raceEnd", &HUDVantorRunerController::raceEnd);
  table.Field("hudStateAnimator", &HUDVantorRunerController::hudStateAnimator);
  table.Field("finishScreenAnimator", &HUDVantorRunerController::finishScreenAnimator);
  table.Field("crashByCarLabel", &HUDVantorRunerController::crashByCarLabel);
  table.Field("attackerLabel", &HUDVantorRunerController::attackerLabel);
  table.Field("waitingMessage", &HUDVantorRunerController::waitingMessage);
  table.Field("serverErrorMessageBox", &HUDVantorRunerController::serverErrorMessageBox);
  table.Field("offFocusSplashScreen", &HUDVantorRunerController::offFocusSplashScreen);
  table.Field("hudAnimatorCinematicOutAnimationName",
              &HUDVantorRunerController::hudAnimatorCinematicOutAnimationName);
  // This text and the six below pass through Localize before they are shown.
  table.Field("destroyedByText", &HUDVantorRunerController::destroyedByText);
  table.Field("jamDestroyedByText", &HUDVantorRunerController::jamDestroyedByText);
  table.Field("landingDestroyedByText", &HUDVantorRunerController::landingDestroyedByText);
  table.Field("abilityCrashedText", &HUDVantorRunerController::abilityCrashedText);
  table.Field("youCrashedText", &HUDVantorRunerController::youCrashedText);
  table.Field("gatorCrashedText", &HUDVantorRunerController::gatorCrashedText);
  table.Field("prepositionText", &HUDVantorRunerController::prepositionText);
}

}  // namespace zr
