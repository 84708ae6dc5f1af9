/*
 * Takes a race from its end to whatever the player sees next. EndRace sends the performance
 * report, then sends the tutorial's scripted race to its own routine, hands campaign, event and
 * daily races to the manager of their mode, and goes straight to ShowResult with the rest. The
 * managers get ShowResult as a callback, so in those modes it mustn't be called a second time.
 * ShowResult opens a result screen or, when none fits, loads the garage.
 */
#include "race/session/flow/race_result.h"

#include "foundation/dev/performance_reporter.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/upward/modes/campaign_races.h"
#include "race/upward/modes/daily_challenge_races.h"
#include "race/upward/modes/game_event_races.h"
#include "race/upward/modes/league_races.h"
#include "race/upward/modes/result_screens.h"
#include "race/upward/modes/tutorial_races.h"
#include "race/upward/modes/weekly_challenge_races.h"
#include "schema/types/cars.h"
#include "schema/types/progress_calls.h"
#include "server/calls/race_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_debug.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"

namespace zr {
namespace {

constexpr float multiplayerResultDelay = 2;  // seconds

// False when the race belongs to none of the modes that have a manager.
bool EndModeRace() {
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::Campaign:
      Upward<CampaignRaces>::Get().EndCampaignRace(RaceResult::ShowResult);
      return true;
    case schema::TRaceMode::Event:
      // Weekly challenges run under the same mode as game events, so an active one is asked for
      // first.
      if (WeeklyChallengeRaces& weekly = Upward<WeeklyChallengeRaces>::Get(); weekly.IsRaceActive())
        weekly.EndRace(RaceResult::ShowResult);
      else
        Upward<GameEventRaces>::Get().EndEventRace(RaceResult::ShowResult);
      return true;
    case schema::TRaceMode::DailyChallenge:
      Upward<DailyChallengeRaces>::Get().EndRace(RaceResult::ShowResult);
      return true;
    default: return false;
  }
}

// Empty for a mode without a result screen of its own, which sends the player to the garage. The
// weekly challenge is tested first, as in EndModeRace, so that it isn't taken for a plain event.
std::optional<ResultScreenKind> SinglePlayerResultScreen() {
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::Event:
      if (Upward<WeeklyChallengeRaces>::Get().IsRaceActive()) return ResultScreenKind::WeeklyChallenge;
      return Race::Instance() && Race::Instance()->OpponentsExist() ? ResultScreenKind::Event
                                                                    : ResultScreenKind::EventsRaceReward;
    case schema::TRaceMode::Campaign: return ResultScreenKind::Campaign;
    case schema::TRaceMode::DailyChallenge: return ResultScreenKind::DailyChallenge;
    default: return {};
  }
}

// --- the tutorial ---

void ReportTutorialRaceProblem(const std::string& text) {
  AnalyticEventDebug::SendTutorialDebug(TutorialStepName::Step5Result, text);
}

// On success the server's profile replaces the local one and the step is completed. A missing code
// is only reported, while a refusal also takes the tutorial back so that the race can be repeated.
void OnTutorialRequestSuccess(const schema::TEndTutorialRaceResponse& response) {
  if (!response.code.IsSet()) return ReportTutorialRaceProblem("league race finish null response");
  if (response.code == schema::TEndTutorialRaceResult::success) {
    Profile::Instance()->SetServerProfileFromServer(response.serverProfile);
    return Tutorial().CompleteStep(TutorialStepName::Step5GateAgain, false);
  }
  // Once the box is claimed a refusal is dropped: it is neither reported nor allowed to reset the
  // steps.
  if (Tutorial().IsTutorialBoxClaimed()) return;
  ReportTutorialRaceProblem(Format("league race finish bad response: {0}", response.code));
  RaceResult::ClearRelatedSteps();
  DeepLinkManager::OpenScreenAndScene("GarageScreen");
}

// Steps that the scripted race has left open are completed, so that the tutorial can go on in the garage.
Routine TutorialEndRaceRoutine() {
  using enum TutorialStepName;
  co_await Seconds(Upward<TutorialRaces>::Get().FinishAdditionalDelay());
  Profile::Instance()->Fleets().LoadFromProfile(Profile::Client());

  // The step that is still running is closed first; the loop below then picks up those that were
  // never completed.
  if (const TutorialStepName current = Tutorial().CurrentStep(); current != None) {
    LogError("uenxpected tutorial behaviour! step {0} is not complete", current);
    Tutorial().CompleteStep(current, false);
  }
  static constexpr TutorialStepName steps[] = {
      Step1LaunchFirstRace, Step1PrepareRace,   Step1Intro,         Step1Intro2,      Step1Intro3,
      Step2Drift,           Step2Nitro,         Step2NitroMinigame, Step2ReachFinish, Step2Statist,
      Step2Steering,        Step2SteeringRight, Step2DriftKeep,     Step2DriftAgain};
  for (const TutorialStepName step : steps) {
    if (Tutorial().IsStepComplete(step)) continue;
    LogError("tutorial step is not complete: {0}", step);
    Tutorial().CompleteStep(step, false);
  }
  // Saved at once, because the reconnect window forgets what isn't.
  Tutorial().SaveCompletedSteps();
  // The disconnect window is open by now, so the garage isn't loaded behind it.
  if (RaceResult::NetIsDisconnected()) co_return;
  AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::AfterTutorialRaceLoading, {});
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

}  // namespace

// The order of the branches counts: the tutorial's scripted race has to be caught before its mode
// is looked at, and a mode's manager before the result is shown directly.
void RaceResult::EndRace() {
  PerformanceReporter::Send();
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (Tutorial().EnableTutorial() && race &&
      race->trackLocation.sceneName == GetName(SceneName::Track_tutorial)) {
    Tutorial().SaveCompletedSteps();
    // The routine begins with a delay and goes on by itself, so onShown fires without waiting for
    // the garage.
    CoroutineStarter::StartCoroutine(TutorialEndRaceRoutine());
    return onShown.SafetyInvoke();
  }
  if (EndModeRace()) return;
  // The request runs alongside the result screen, and its answer is dealt with later in
  // OnTutorialRequestSuccess.
  if (Race::IsLeague() && Upward<LeagueRaces>::Get().IsTutorial() && !Tutorial().IsTutorialBoxClaimed())
    SendEndTutorialRaceRequest();
  ShowResult();
}

// Counts the instant win in the profile and then ends the race through the same managers as
// EndRace. Without a profile the count is skipped, but the race still ends.
void RaceResult::EndRaceInstantWin() {
  onEndRaceInstantWin.SafetyInvoke();
  if (const Ref<Profile> profile = Profile::Instance()) {
    schema::Stats& stats = Profile::Client().stats.Edit();
    stats.raceInstantWins = stats.raceInstantWins + 1;
    profile->SaveProfile();
  }
  if (Race::IsLeague())
    Upward<LeagueRaces>::Get().EndLeagueRace(true, ShowResult);
  else if (!EndModeRace())
    ShowResult();  // a race outside the modes must not leave the player on the track
}

void RaceResult::ShowResult() {
  if (RaceEndController::IsMultiplayer()) {
    // A player who has left the race meanwhile gets no result over the next scene.
    CoroutineStarter::InvokeAfterDelay(Race::Instance().Get(), multiplayerResultDelay, [] {
      // The screen is chosen when the delay is over, not when it starts.
      Upward<ResultScreens>::Get().Show(RaceEndController::IsTeamRace() ? ResultScreenKind::LeagueTeam
                                                                        : ResultScreenKind::LeagueSolo);
    });
    return;
  }
  const RaceGoal* goal = RaceEndController::Goal();
  // A goal that hides the leader board gets the reward screen whatever the mode. Otherwise the
  // mode decides, and an empty answer leads to the garage.
  if (const auto screen =
          goal && !goal->showLeaderboard ? ResultScreenKind::Reward : SinglePlayerResultScreen())
    Upward<ResultScreens>::Get().Show(*screen);
  else
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

bool RaceResult::EndFinishedRace() {
  const Ref<RaceEndController> race = RaceEndController::Instance();
  // A race that is still connected to its server is left alone, as are the intro race and one the
  // player hasn't finished.
  if (!race || !Race::Instance() || UNetwork::IsConnected() || RaceEndController::IsIntroRace() ||
      !PlayerContext::Player().isRaceEnded)
    return false;
  // This has to come before EndRace: the team cups decided by score have no winner until all
  // racers have ended.
  race->MakeAllFinish();  // a team's result hangs on all places
  race->EndRace(PlayerContext::Player(), RaceEndType::ReachFinish);
  return true;
}

// The player counts as best when he is in the first row; an empty list reports false, as there is
// no row to read.
void RaceResult::SendEndTutorialRaceRequest() {
  const TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  const auto rows =
      lineUp.PopulateListForCurrentRace(lineUp.GetTeam(TeamCompetitionManager::defaultPlayerTeam), true);
  server::EndTutorialRace({.mvp = !rows.empty() && rows.front().isPlayer})
      .OnResult(OnTutorialRequestSuccess)
      .OnError([](const std::exception& error) {
        // Null when the error isn't a refusal by the server, for example a failed connection; the
        // text of the exception is used then.
        const schema::TRpcException* refusal = RefusalOf(error);
        ReportTutorialRaceProblem("league race finish response error: " +
                                  (refusal ? *refusal->errorMessage : error.what()));
      });
}

// The saved steps are removed as well as the current state, so that they don't come back as
// completed.
void RaceResult::ClearRelatedSteps() {
  using enum TutorialStepName;
  Tutorial().Clear();
  for (const TutorialStepName step : {Step4Leagues, Step5RpmMinigame, Step5Gate, Step5GateAgain, Step5Result})
    Tutorial().RemoveSavedStep(step);
}

bool RaceResult::NetIsDisconnected() {
  const Ref<NetworkServiceManager> connection = NetworkServiceManager::Instance();
  // A missing connection service counts as connected, so the caller goes on.
  if (!connection || !connection->IsDisconnected()) return false;
  connection->ShowDisconnectWindow();
  return true;
}

}  // namespace zr
