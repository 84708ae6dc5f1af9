/*
 * Turns changes of score, statistics and standings into numbers for the goal bars. When created,
 * the view model subscribes to the sources that fit the race's goal, or to those an event needs,
 * and publishes through two notifications, one for a single player and one for two teams. The
 * views turn these into fill amounts, counts or a line of text. HUDGoalBarViewV3 keeps its own
 * list of open event goals, and in an event it takes a notification only as a signal to look at
 * the current one again.
 */
#include "ui/hud/goals/goal_bars.h"

#include "foundation/localization/localization.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<HUDGoalBarViewModel>;
template struct Registered<HUDGoalBarView>;
template struct Registered<HUDGoalBarViewV2>;
template struct Registered<HUDGoalBarViewV3>;

// A goal of zero or less gives an empty bar instead of a division by zero, and points past the
// goal leave the bar full. 30 of 120 gives 0.25, 150 of 120 gives 1.
static float GoalShare(int points, int goal) { return goal > 0 ? Clamp01(float(points) / float(goal)) : 0; }

void HUDGoalBarViewModel::OnCreated() {
  Race::IsEvent() ? AddEventListeners() : AddListeners(RaceEndController::GetRaceType());
  // This reaches only the views that have subscribed by now, so OnStarted publishes once more.
  UpdatePlayerView();
}

void HUDGoalBarViewModel::OnStarted() {
  // Until this is set, OnStatsChange compares with Unknown and outside an event lets no real
  // statistic through.
  _goalStat = RaceEndUtils::RaceEndTypeToStat(RaceEndController::GetRaceType());
  RaceEndController::IsMultiplayer() ? UpdateTeamView() : UpdatePlayerView(0);
}

void HUDGoalBarViewModel::AddEventListeners() {
  RaceScoreManager::Instance()->onParticipantScoreChange.Add(this,
                                                             &HUDGoalBarViewModel::OnParticipantScoreChange);
  RaceStats::onStatsChange.Add(this, &HUDGoalBarViewModel::OnStatsChange);
}

void HUDGoalBarViewModel::AddListeners(GoalType type) {
  using enum schema::TRaceGoalType;
  // Each group listens to the one source that moves its goal. A type in none of the groups
  // subscribes to nothing, so no later change in the race moves its bar from here.
  if (IsOneOf(type, TakedownTrial, TakedownCompetition, TakedownCup_MP, DriftTrial, NitroFlash, NitroTriple,
              AirTrial, NitroCollect))
    RaceStats::onStatsChange.Add(this, &HUDGoalBarViewModel::OnStatsChange);
  else if (IsOneOf(type, ScoreTrial, ScoreCompetition))
    RaceScoreManager::Instance()->onParticipantScoreChange.Add(
        this, &HUDGoalBarViewModel::OnParticipantScoreChange);
  else if (type == RaceCup_MP)
    RaceLeaderBoard::onTeamScoreChanged.Add(this, &HUDGoalBarViewModel::UpdateTeamView);
  else if (IsOneOf(type, ScoreCup_MP, GateCup_MP))
    RaceScoreManager::Instance()->onTeamScoreChange.Add(this, &HUDGoalBarViewModel::UpdateTeamView);
}

void HUDGoalBarViewModel::UpdatePlayerView(int score) const {
  // OnStatsChange passes no score, because a statistic's count need not be the goal's score, and
  // the manager is asked instead. 0 could not serve as the marker, since OnStarted passes it as a
  // real score.
  if (score == -1) score = RaceScoreManager::Instance()->GetParticipantScore(PlayerContext::Player());
  onUpdateGoalBarView.SafetyInvoke(score, 0, RaceEndController::ScoreGoal(), true);
}

void HUDGoalBarViewModel::UpdateTeamView() const {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  // The limits go out as 0. OnTeamUpdate does not read them and measures each team against the sum
  // of both.
  onUpdateTeamGoalBarView.SafetyInvoke(scores.GetTeamScore(1), scores.GetTeamScore(2), 0, 0);
}

// An event has further goals, which any statistic may move.
void HUDGoalBarViewModel::OnStatsChange(const std::string& participantId, RaceStatsType type, int) {
  if (type != _goalStat && !Race::IsEvent()) return;
  // This comes before the test for the player, because in multiplayer a change by any participant
  // can move a team's score.
  if (RaceEndController::IsMultiplayer()) return UpdateTeamView();
  if (participantId == PlayerContext::PlayerId()) UpdatePlayerView();
}

void HUDGoalBarViewModel::OnParticipantScoreChange(Participant& participant, int score) {
  if (PlayerContext::IsPlayer(participant)) UpdatePlayerView(score);
}

// --- HUDGoalBarView ---

void HUDGoalBarView::OnCreated() {
  hudGoalBarViewModel->onUpdateGoalBarView.Add(this, [this](int points, int, int maxPoints, bool) {
    goalBarForeground->fillAmount = GoalShare(points, maxPoints);
    // The red part follows the same fill but stops at 0.4: a share of 0.25 fills both images to
    // 0.25, one of 0.7 leaves the red one at 0.4.
    goalBarRedForeground->fillAmount = std::min(goalBarForeground->fillAmount, minPointsBarPercent);
  });
}

// --- HUDGoalBarViewV2 ---

void HUDGoalBarViewV2::OnEnabled() {
  using enum schema::TRaceGoalType;
  const bool isMultiplayer = RaceEndController::IsMultiplayer();
  barSingle.container->SetActive(!isMultiplayer);
  barTeam1.container->SetActive(isMultiplayer);
  barTeam2.container->SetActive(isMultiplayer);
  // Only the notification that fits the race is subscribed. The goal's text is set for a single
  // bar alone.
  if (isMultiplayer)
    return hudGoalBarViewModel->onUpdateTeamGoalBarView.Add(this, &HUDGoalBarViewV2::OnTeamUpdate);
  hudGoalBarViewModel->onUpdateGoalBarView.Add(this, &HUDGoalBarViewV2::OnPlayerUpdate);
  const GoalType goal = RaceEndController::GetRaceType();
  // A goal in none of these groups keeps the text that its label already has.
  if (IsOneOf(goal, TakedownTrial, TakedownCompetition))
    barSingle.goal->text = Localize(destructionsGoalText);
  if (goal == DriftTrial) barSingle.goal->text = Localize(driftGoalText);
  if (goal == AirTrial) barSingle.goal->text = Localize(airGoalText);
  if (IsOneOf(goal, ScoreTrial, ScoreCompetition)) barSingle.goal->text = Localize(pointsGoalText);
}

void HUDGoalBarViewV2::OnDisabled() {
  // The view model may be gone before this view is disabled, and then there is nothing to
  // unsubscribe from.
  if (!hudGoalBarViewModel) return;
  // Both are removed although OnEnabled added only one, so this does not depend on the race's
  // kind.
  hudGoalBarViewModel->onUpdateTeamGoalBarView.Remove(this, &HUDGoalBarViewV2::OnTeamUpdate);
  hudGoalBarViewModel->onUpdateGoalBarView.Remove(this, &HUDGoalBarViewV2::OnPlayerUpdate);
}

void HUDGoalBarViewV2::OnPlayerUpdate(int points, int, int maxPoints, bool) {
  barSingle.bar->fillAmount = GoalShare(points, maxPoints);
  // Unlike the fill, the count is not clamped: 150 points for a goal of 120 read "150/120" beside
  // a full bar.
  barSingle.count->text = Format("{0}/{1}", points, maxPoints);
}

void HUDGoalBarViewV2::OnTeamUpdate(int points1, int points2, int, int) {
  for (const auto& [team, points] : {std::pair{&barTeam1, points1}, {&barTeam2, points2}}) {
    // While neither team has points both bars stand at half, which also avoids a division by zero.
    // After that the shares add up to one: 30 and 10 points give 0.75 and 0.25.
    team->bar->fillAmount = points1 + points2 == 0 ? 0.5f : GoalShare(points, points1 + points2);
    team->count->text = std::to_string(points);
  }
}

// --- HUDGoalBarViewV3 ---

bool HUDGoalBarViewV3::IsEventMode() {
  // While the network is not connected and the tutorial is past its launch step but not its intro
  // step, an event race is treated as an ordinary one and the line shows the race's own goal.
  const bool isFirstLesson = !UNetwork::IsConnected() &&
                             Tutorial().IsStepComplete(TutorialStepName::Step1LaunchFirstRace) &&
                             Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step1Intro);
  return Race::IsEvent() && !isFirstLesson;
}

void HUDGoalBarViewV3::OnCreated() {
  // The subscription lasts from creation and not from enabling, so OnPlayerUpdate has to test for
  // itself whether the view is active.
  hudGoalBarViewModel->onUpdateGoalBarView.Add(this, &HUDGoalBarViewV3::OnPlayerUpdate);
}

void HUDGoalBarViewV3::OnEnabled() {
  // The flag is off in multiplayer and also while a reached goal is being celebrated.
  _isListening = !RaceEndController::IsMultiplayer();
  if (!_isListening) return goalMessageHolder->SetActive(false);
  // The list is built anew on each enabling, so goals reached in the meantime drop out. The index
  // goes back with it, or it could point past the end of a shorter list.
  _activeEventGoals.clear();
  _curEventGoal = 0;
  // Outside an event the text waits for the next update from the view model.
  if (!IsEventMode() || !RunningEvent()) return;
  for (const ActiveGameEventGoal& goal : RunningEvent()->Goals())
    if (!goal.raceGoal.IsReached() && !goal.raceGoal.HudText().empty())
      _activeEventGoals.push_back(goal.raceGoal);
  ShowOpenGoals();  // the HUD may have been hidden while it celebrated one
}

void HUDGoalBarViewV3::OnFrame() {
  if (PlayerContext::Player().isRaceEnded) Object().SetActive(false);
}

void HUDGoalBarViewV3::OnPlayerUpdate(int points, int, int maxPoints, bool) {
  if (!_isListening || !IsActiveAndEnabled()) return;
  if (IsEventMode()) return RefreshEventGoal();
  // ShowText comes first because it also repaints the line. An empty text ends the update here,
  // however many points there are.
  if (!ShowText(RaceEndController::Goal()->HudText()) || points < maxPoints) return;
  goalMessageAnimation->SetTrigger("MessageON");
  // Further points would otherwise trigger the celebration again. OnEnabled turns listening back
  // on.
  _isListening = false;
}

bool HUDGoalBarViewV3::ShowText(const std::string& text) const {
  if (text.empty()) goalMessageHolder->SetActive(false);
  goalLabel->text = text;
  return !text.empty();
}

void HUDGoalBarViewV3::RefreshEventGoal() {
  // An empty list gives an empty text, for which ShowText returns false, so the second condition
  // never indexes an empty list.
  if (!ShowText(_activeEventGoals.empty() ? "" : _activeEventGoals[_curEventGoal].HudText()) ||
      !_activeEventGoals[_curEventGoal].IsReached())
    return;
  // The cycle must end before the list shrinks: it would go on changing the line during the
  // celebration, and once the last goal is erased it would take a remainder by zero. When the call
  // comes from CycleEventGoals, that routine is itself among those stopped.
  StopAllRoutines();
  goalMessageAnimation->SetTrigger("MessageON");
  // With three open goals and the second reached, the first and third stay and the line begins
  // again at the first.
  _activeEventGoals.erase(_activeEventGoals.begin() + std::ptrdiff_t(_curEventGoal));
  _curEventGoal = 0;
  _isListening = false;
  // After the last goal nothing is started, so listening stays off until the next OnEnabled.
  if (!_activeEventGoals.empty()) StartRoutine(ShowNextEventGoal());
}

Routine HUDGoalBarViewV3::CycleEventGoals() {
  for (;;) {
    co_await Seconds(eventGoalDelayInSeconds);
    _curEventGoal = (_curEventGoal + 1) % _activeEventGoals.size();
    // This also tests the goal whose turn has come, so one that was reached while another was on
    // show is celebrated now.
    RefreshEventGoal();
  }
}

Routine HUDGoalBarViewV3::ShowNextEventGoal() {
  co_await Seconds(hideAnimationLength);
  // This has to come before ShowOpenGoals, which may find the next goal already reached and turn
  // listening off again for another celebration.
  _isListening = true;
  ShowOpenGoals();
}

void HUDGoalBarViewV3::ShowOpenGoals() {
  goalMessageAnimation->Play("Message_3_OFF");
  // Applied between the two Play calls, so that the first state takes effect before the second
  // replaces it.
  goalMessageAnimation->Apply();
  goalMessageAnimation->Play("Message_3_idle");
  // The cycle starts before the refresh. If the first goal is already reached, RefreshEventGoal
  // stops the cycle again; in the other order it would run on beside the celebration.
  if (!_activeEventGoals.empty()) StartRoutine(CycleEventGoals());
  RefreshEventGoal();
}

void HUDGoalBarView::Describe(FieldTable& table) {
  table.Field("hudGoalBarViewModel", &HUDGoalBarView::hudGoalBarViewModel);
  table.Field("goalBarForeground", &HUDGoalBarView::goalBarForeground);
  table.Field("goalBarRedForeground", &HUDGoalBarView::goalBarRedForeground);
}

// A bar lists its own parts, so that the view can enter each of its three bars as a single field.
void HUDGoalBarViewV2::Bar::Describe(FieldTable& table) {
  table.Field("container", &Bar::container);
  table.Field("bar", &Bar::bar);
  table.Field("count", &Bar::count);
  table.Field("goal", &Bar::goal);
}

void HUDGoalBarViewV2::Describe(FieldTable& table) {
  table.Field("hudGoalBarViewModel", &HUDGoalBarViewV2::hudGoalBarViewModel);
  table.Field("pointsGoalText", &HUDGoalBarViewV2::pointsGoalText);
  table.Field("destructionsGoalText", &HUDGoalBarViewV2::destructionsGoalText);
  table.Field("driftGoalText", &HUDGoalBarViewV2::driftGoalText);
  table.Field("airGoalText", &HUDGoalBarViewV2::airGoalText);
  table.Field("barSingle", &HUDGoalBarViewV2::barSingle);
  table.Field("barTeam1", &HUDGoalBarViewV2::barTeam1);
  table.Field("barTeam2", &HUDGoalBarViewV2::barTeam2);
}

void HUDGoalBarViewV3::Describe(FieldTable& table) {
  table.Field("hudGoalBarViewModel", &HUDGoalBarViewV3::hudGoalBarViewModel);
  table.Field("goalMessageHolder", &HUDGoalBarViewV3::goalMessageHolder);
  table.Field("goalLabel", &HUDGoalBarViewV3::goalLabel);
  table.Field("goalMessageAnimation", &HUDGoalBarViewV3::goalMessageAnimation);
  // Should match the length of the celebration, since ShowNextEventGoal waits this long before it
  // resets the line.
  table.Field("hideAnimationLength", &HUDGoalBarViewV3::hideAnimationLength);
  table.Field("eventGoalDelayInSeconds", &HUDGoalBarViewV3::eventGoalDelayInSeconds);
}

}  // namespace zr
