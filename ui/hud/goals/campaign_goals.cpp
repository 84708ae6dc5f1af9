/*
 * Shows the goals of a campaign race on the HUD. The main race view measures its star goals every
 * frame into a StarGoalsState, compares that with the previous one and repaints the stars and the
 * goal line only when something visible has changed. The additional race view writes its single
 * goal afresh each frame. When enabled, these two views check the kind of race, and the one that
 * doesn't fit disables itself. A separate component announces the hidden object and the tricks
 * goal, one message at a time.
 */
#include "ui/hud/goals/campaign_goals.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<HUDCampaignStars>;
template struct Registered<HUDCampaignMainRaceView>;
template struct Registered<HUDCampaignAdditionalRaceView>;
template struct Registered<HUDCampaignSecondaryMessages>;

// The first paint after enabling finds -1 and plays an initial clip on every star. Later calls
// touch only stars whose state differs: going from 1 to 3 plays the activate clip on the second
// and third and leaves the first alone.
void HUDCampaignStars::Repaint(int count) {
  const int before = std::exchange(_currentStarCount, count);
  for (int i = 0; i < std::ssize(stars); ++i) {
    if (before < 0)
      stars[i]->Play(i < count ? initialActiveAnimName : initialInactiveAnimName);
    else if ((i < count) != (i < before))
      stars[i]->Play(i < count ? activateAnimName : deactivateAnimName);
  }
}

// --- StarGoalsState ---

StarGoalsState::StarsGoal StarGoalsState::StarsGoal::Measure(const ActiveCampaignRaceGoal& source) {
  const RaceGoal& goal = source.raceGoal;
  const auto measured = [&](float value, bool isReached, std::string objective) {
    return StarsGoal{goal.type, source.isCompleted, isReached, value, goal.need, std::move(objective)};
  };
  if (IsPositionGoal(goal.type)) {
    // A place of 0 or less doesn't count as reached, however generous the goal is.
    const auto place = float(RaceLeaderBoard::PositionOf(PlayerContext::Player()));
    return measured(place, place > 0 && place <= goal.need, goal.ObjectiveText());
  }
  const float have = goal.Have();
  // A time goal works the other way round from the rest: it counts as reached while the value is
  // below the limit, and is lost when the value gets there.
  if (goal.type == GoalType::TimeTrial) return measured(have, have < goal.need, goal.ObjectiveText());
  return measured(have, have >= goal.need,
                  goal.type == GoalType::GateTimeCup_Single ? goal.ObjectiveTextCombined() : goal.GoalText());
}

bool StarGoalsState::StarsGoal::LooksLike(const StarsGoal& other) const {
  // The current value of a time trial is left out because it changes all the time and would force
  // a repaint every frame. The limit is what the line shows.
  return goal == other.goal && isComplete == other.isComplete && isReached == other.isReached &&
         requiredValue == other.requiredValue &&
         (goal == GoalType::TimeTrial || currentValue == other.currentValue);
}

int StarGoalsState::ReachedCount() const {
  return int(std::ranges::count(starGoals, true, &StarsGoal::isReached));
}

// Picks the goal for the text line. The type of the first goal decides the rule for the whole
// list, which must not be empty.
int StarGoalsState::RelevantGoalIndex() const {
  const GoalType type = starGoals.front().goal;
  int last = int(starGoals.size()) - 1;
  // Time goals are lost as the race goes on, so the search runs from the hardest one down to the
  // first that still holds. With limits of 90, 75 and 60 and a value of 70, the 60 is gone and
  // index 1 is chosen. Index 0 is the floor, even when that goal is missed too.
  if (type == GoalType::TimeTrial) {
    while (last > 0 && !starGoals[last].isReached) --last;
    return last;
  }
  // Other goals are worked through upwards, so the first unreached one is next. When all are
  // reached, a position goal keeps the last index, since a place can be lost again; the others
  // give -1.
  const auto open = std::ranges::find(starGoals, false, &StarsGoal::isReached);
  return open != starGoals.end() ? int(open - starGoals.begin()) : IsPositionGoal(type) ? last : -1;
}

// --- HUDCampaignMainRaceView ---

StarGoalsState HUDCampaignMainRaceView::Measure() {
  const ActiveCampaignRace& race = *RunningCampaignRace();
  StarGoalsState state;
  for (const auto* goal : {&race.OneStarGoal(), &race.TwoStarGoal(), &race.ThreeStarGoal()})
    if (*goal) state.starGoals.push_back(StarGoalsState::StarsGoal::Measure(**goal));
  return state;
}

void HUDCampaignMainRaceView::OnEnabled() {
  if (!RunningCampaignRace() || !RunningCampaignRace()->IsMainRace()) return SetEnabled(false);
  // Switching the stars off runs their OnDisabled, which forgets the painted count. The Repaint
  // below then sets them with the initial clips instead of playing a change.
  SetActiveSafe(stars, false);
  SetActiveSafe(stars, true);
  SetActiveSafe(starGoalText, true);
  SetActiveSafe(mainGoalCollect, false);
  _currentState = Measure();
  Repaint(false);
}

void HUDCampaignMainRaceView::OnFrame() {
  const StarGoalsState before = std::exchange(_currentState, Measure());
  // Lists of different length also count as unequal. The goal index is compared apart from this,
  // because a new value for the same goal needs new text but no clip.
  if (!std::ranges::equal(before.starGoals, _currentState.starGoals, &StarGoalsState::StarsGoal::LooksLike))
    Repaint(before.RelevantGoalIndex() != _currentState.RelevantGoalIndex());
}

void HUDCampaignMainRaceView::Repaint(bool isRelevantGoalChanged) {
  stars->Repaint(_currentState.ReachedCount());
  const int index = _currentState.RelevantGoalIndex();
  if (index < 0) {
    // The line is still active only the first time no goal is left, so the slide starts once. This
    // test has to come before the line is hidden.
    if (starGoalText->Object().IsActive()) StartRoutine(MoveStarsToCenter());
    SetActiveSafe(starGoalText, false);
    if (isRelevantGoalChanged) goalAnimation->Play(reachGoalAnimName);
    return;
  }
  const StarGoalsState::StarsGoal& goal = _currentState.starGoals[index];
  if (IsPositionGoal(goal.goal) || goal.goal == GoalType::TimeTrial) {
    // Neither of these lines contains the current value: a position goal shows its objective, a
    // time goal its limit.
    std::string text = IsPositionGoal(goal.goal)
                           ? goal.objective
                           : Format(Localize(msgFormatTime), GoalTimeText(goal.requiredValue));
    if (!isRelevantGoalChanged) {
      starGoalText->text = std::move(text);
      return;
    }
    if (!goalAnimation->IsPlaying()) goalAnimation->Play(updateGoalAnimName);
    // An earlier write that is still waiting is dropped, or it could put older text over the newer
    // one.
    _pendingText.Stop();
    _pendingText = StartRoutine(WriteLater(std::move(text)));
    return;
  }
  // Counted goals show their value, so the text is written at once on each change, without waiting
  // for the clip. GateTimeCup_Single has an objective that is itself passed to Localize, and shows
  // no count.
  starGoalText->text =
      goal.goal == GoalType::GateTimeCup_Single
          ? Localize(goal.objective)
          : Format(Localize(msgFormatInProgress), goal.objective, goal.currentValue, goal.requiredValue);
  if (isRelevantGoalChanged) goalAnimation->Play(reachGoalAnimName);
}

Routine HUDCampaignMainRaceView::WriteLater(std::string text) {
  constexpr float delay = 0.2f;  // seconds; the clip has hidden the line by then
  co_await Seconds(delay);
  starGoalText->text = std::move(text);
}

Routine HUDCampaignMainRaceView::MoveStarsToCenter() {
  float& x = stars->Get<AnchoredRect>()->anchoredPosition.x;
  // Twice the distance per second makes the slide last half a second from any start: 100 units
  // away gives a speed of 200. MoveTowards doesn't overshoot and ends exactly on the target, which
  // lets the loop test for equality.
  const float speed = 2 * std::fabs(starsCenterPosition - x);  // canvas units per second
  while (x != starsCenterPosition) {
    x = MoveTowards(x, starsCenterPosition, speed * Time::Delta());
    co_await NextFrame();
  }
}

// --- HUDCampaignAdditionalRaceView ---

void HUDCampaignAdditionalRaceView::OnEnabled() {
  // The reverse of the main view's test, so in a running campaign race just one of the two stays
  // enabled. OnFrame relies on it when it dereferences the race.
  if (!RunningCampaignRace() || RunningCampaignRace()->IsMainRace()) return SetEnabled(false);
  SetActiveSafe(additionalGoal, true);
  SetActiveSafe(stars, false);
  SetActiveSafe(mainGoal, false);
}

void HUDCampaignAdditionalRaceView::OnFrame() {
  const RaceGoal& goal = RunningCampaignRace()->AdditionalRaceGoal()->raceGoal;
  if (IsPositionGoal(goal.type))
    additionalGoal->text = goal.ObjectiveText();
  else if (goal.type == GoalType::TimeTrial)
    additionalGoal->text = Format(Localize(msgFormatTime), GoalTimeText(goal.need));
  else
    additionalGoal->text = Format(msgFormatInProgress, goal.GoalText(), goal.Have(), goal.need);
}

// --- HUDCampaignSecondaryMessages ---

bool HUDCampaignSecondaryMessages::IsNewlyComplete(const std::optional<ActiveCampaignRaceGoal>& goal) {
  // A goal met in an earlier run is not announced again. Time trials are excluded because they
  // count as reached from the start, and a goal tied to a car needs the matching one.
  return goal && !goal->isCompleted && goal->raceGoal.type != GoalType::TimeTrial &&
         goal->raceGoal.IsReached() && goal->IsCarMatch();
}

void HUDCampaignSecondaryMessages::HideBoth() {
  StopAllRoutines();
  messageSecondary->SetActive(false);
  messageHidden->SetActive(false);
}

// Each flag is set before its message starts and isn't cleared on enabling, so a message appears
// once in the life of the component. If both goals are met in the same frame, the second HideBoth
// removes the hidden object's message at once and the tricks message is the one seen.
void HUDCampaignSecondaryMessages::OnFrame() {
  if (!RunningCampaignRace()) return;
  const ActiveCampaignRace& race = *RunningCampaignRace();
  if (!_isHiddenObjectComplete && IsNewlyComplete(race.HiddenObjectGoal())) {
    _isHiddenObjectComplete = true;
    HideBoth();
    StartRoutine(ShowForAWhile(messageHidden));
  }
  const ActiveCampaignRace::Goal& tricks = race.TricksGoal();
  if (!_isSecondaryObjectiveComplete && IsNewlyComplete(tricks) &&
      tricks->raceGoal.type != GoalType::TakedownAvoid) {
    _isSecondaryObjectiveComplete = true;
    messageSecondaryText->text = tricks->raceGoal.GoalText();
    HideBoth();
    StartRoutine(ShowForAWhile(messageSecondary));
  }
}

// The reference is taken by value so that the coroutine keeps its own copy while it waits.
Routine HUDCampaignSecondaryMessages::ShowForAWhile(Ref<SceneObject> message) {
  constexpr float seconds = 3;
  message->SetActive(true);
  co_await Seconds(seconds);
  message->SetActive(false);
}

void HUDCampaignStars::Describe(FieldTable& table) {
  table.Field("stars", &HUDCampaignStars::stars);
  table.Field("activateAnimName", &HUDCampaignStars::activateAnimName);
  table.Field("deactivateAnimName", &HUDCampaignStars::deactivateAnimName);
  table.Field("initialActiveAnimName", &HUDCampaignStars::initialActiveAnimName);
  table.Field("initialInactiveAnimName", &HUDCampaignStars::initialInactiveAnimName);
}

void HUDCampaignMainRaceView::Describe(FieldTable& table) {
  table.Field("stars", &HUDCampaignMainRaceView::stars);
  table.Field("starsCenterPosition", &HUDCampaignMainRaceView::starsCenterPosition);
  table.Field("mainGoalCollect", &HUDCampaignMainRaceView::mainGoalCollect);
  table.Field("starGoalText", &HUDCampaignMainRaceView::starGoalText);
  table.Field("goalAnimation", &HUDCampaignMainRaceView::goalAnimation);
  table.Field("updateGoalAnimName", &HUDCampaignMainRaceView::updateGoalAnimName);
  table.Field("reachGoalAnimName", &HUDCampaignMainRaceView::reachGoalAnimName);
  table.Field("msgFormatInProgress", &HUDCampaignMainRaceView::msgFormatInProgress);
  table.Field("msgFormatTime", &HUDCampaignMainRaceView::msgFormatTime);
}

void HUDCampaignAdditionalRaceView::Describe(FieldTable& table) {
  table.Field("stars", &HUDCampaignAdditionalRaceView::stars);
  table.Field("mainGoal", &HUDCampaignAdditionalRaceView::mainGoal);
  table.Field("additionalGoal", &HUDCampaignAdditionalRaceView::additionalGoal);
  table.Field("msgFormatInProgress", &HUDCampaignAdditionalRaceView::msgFormatInProgress);
  table.Field("msgFormatTime", &HUDCampaignAdditionalRaceView::msgFormatTime);
}

void HUDCampaignSecondaryMessages::Describe(FieldTable& table) {
  table.Field("messageSecondary", &HUDCampaignSecondaryMessages::messageSecondary);
  table.Field("messageHidden", &HUDCampaignSecondaryMessages::messageHidden);
  table.Field("messageSecondaryText", &HUDCampaignSecondaryMessages::messageSecondaryText);
}

}  // namespace zr
