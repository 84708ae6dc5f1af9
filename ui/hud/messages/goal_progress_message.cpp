/*
 * Keeps a campaign race's tricks goal on the HUD and takes it away once its outcome is settled.
 * Each frame Validate compares the goal's value with the last one seen and flags news, and OnFrame
 * either presents that news or counts the banner down. One timer runs while the banner shows, a
 * second during the pause after its hide clip. TricksGoal dereferences the running campaign race,
 * so OnEnabled and OnFrame ask Race::IsCampaign first.
 */
#include "ui/hud/messages/goal_progress_message.h"

#include <algorithm>
#include <limits>

#include "meta/campaign/active_campaign_race.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"

namespace zr {

template struct Registered<HUDPlayerGoalProgressMessage>;

bool HUDPlayerGoalProgressMessage::IsValidRace() {
  if (Race::IsEvent() || Race::IsDailyChallenge()) return true;
  const CampaignRacePtr race = Race::IsCampaign() ? RunningCampaignRace() : nullptr;
  return race && race->IsMainRace() && race->TricksGoal() && !race->TricksGoal()->isCompleted &&
         race->TricksGoal()->IsCarMatch();
}

const RaceGoal& HUDPlayerGoalProgressMessage::TricksGoal() {
  return RunningCampaignRace()->TricksGoal()->raceGoal;
}

bool HUDPlayerGoalProgressMessage::HoldsUntilTheFinish() {
  return IsOneOf(TricksGoal().type, GoalType::TakedownAvoid, GoalType::TimeTrial);
}

bool HUDPlayerGoalProgressMessage::IsGoalReached(GoalType type) const {
  return !Object().IsActive() || (_isAchieved && type == _showing);
}

bool HUDPlayerGoalProgressMessage::IsStartMissed() {
  return TricksGoal().type == GoalType::StartPerfect && !TricksGoal().IsReached() &&
         RaceEndController::IsGameStarted();
}

// Without limit while the goal may still change.
float HUDPlayerGoalProgressMessage::ShowDuration() const {
  // An open ordinary goal gives false != false and stays without limit; once reached, true !=
  // false gives it showDuration. TakedownAvoid is the reverse: true != true while it holds, false
  // != true once it is lost.
  return IsStartMissed() || TricksGoal().IsReached() != HoldsUntilTheFinish()
             ? showDuration
             : std::numeric_limits<float>::max();
}

void HUDPlayerGoalProgressMessage::OnEnabled() {
  _showTimer = _delayTimer = -1;
  _isNewsWaiting = false;
  animation->Stop();  // or a clip that was cut off brings the content back
  contentRoot->SetActive(false);
  if (!Race::IsCampaign()) return;
  // The HUD shows its widgets anew after each pause and respawn: a goal that is lost by then is no news.
  if (IsStartMissed() || (TricksGoal().type == GoalType::TakedownAvoid && !TricksGoal().IsReached()))
    return Object().SetActive(false);
  // Forced, because the value may still equal _previousValue and the banner has to come back all
  // the same.
  Validate(true);
}

void HUDPlayerGoalProgressMessage::Validate(bool force) {
  const RaceGoal& goal = TricksGoal();
  const bool isAgainstTheClock = goal.type == GoalType::TimeTrial;
  // A time trial's banner goes as soon as Have() gets to need, and disabling the component ends
  // the per-frame checks.
  if (isAgainstTheClock && goal.Have() >= goal.need) {
    _isNewsWaiting = false;
    animation->Play(animHide);
    return SetEnabled(false);
  }
  // That the clock runs is no news.
  const float value = isAgainstTheClock ? float(goal.IsReached()) : goal.Have();
  // force skips the comparison but not the second test: once _isAchieved is set, no more news is
  // raised.
  if ((!force && value == _previousValue) || _isAchieved) return;
  _previousValue = value;
  _isNewsWaiting = true;
}

void HUDPlayerGoalProgressMessage::OnFrame() {
  if (!Race::IsCampaign()) return;
  Validate(false);
  // News updates a visible banner at once, but during the hide delay it waits for _delayTimer to
  // run out.
  if (_isNewsWaiting && _delayTimer <= 0) {
    Present();
  } else if (_showTimer > 0) {
    // Asked again each frame, because a missed start changes the limit without changing the goal's
    // value. The largest float less a frame time stays the same, so an open goal doesn't count
    // down; when the limit drops to 3, min pulls the timer down to 3.
    _showTimer = std::min(_showTimer, ShowDuration()) - Time::Delta();
    if (_showTimer > 0) return;
    _delayTimer = hideDelay;
    animation->Play(animHide);
  } else if (_delayTimer > 0 && (_delayTimer -= Time::Delta()) <= 0) {
    _isBusy = false;
  }
}

void HUDPlayerGoalProgressMessage::Present() {
  // _showTimer still tells whether the banner was up, so the clip is chosen before the timer is
  // set anew.
  if (_showTimer <= 0)
    animation->Play(animShow);
  else if (!animation->IsPlaying())
    animation->Play(animUpdate);
  _isNewsWaiting = false;
  _showTimer = ShowDuration();
  WriteText();
}

void HUDPlayerGoalProgressMessage::WriteText() {
  const RaceGoal& goal = TricksGoal();
  // A goal that can still be lost counts as achieved only after the player's race has ended.
  _isAchieved = goal.IsReached() && (!HoldsUntilTheFinish() || PlayerContext::Player().isRaceEnded);
  if (_isAchieved)
    txt->text = Format(msgFormatComplete, goal.GoalText());
  else
    txt->text = HoldsUntilTheFinish() ? goal.GoalText()
                                      : Format(msgFormatInProgress, goal.GoalText(), goal.Have(), goal.need);
  _isBusy = true;
  _showing = goal.type;
}

void HUDPlayerGoalProgressMessage::Describe(FieldTable& table) {
  table.Field("contentRoot", &HUDPlayerGoalProgressMessage::contentRoot);
  table.Field("txt", &HUDPlayerGoalProgressMessage::txt);
  table.Field("animation", &HUDPlayerGoalProgressMessage::animation);
  table.Field("msgFormatInProgress", &HUDPlayerGoalProgressMessage::msgFormatInProgress);
  table.Field("msgFormatComplete", &HUDPlayerGoalProgressMessage::msgFormatComplete);
  table.Field("showDuration", &HUDPlayerGoalProgressMessage::showDuration);
  table.Field("hideDelay", &HUDPlayerGoalProgressMessage::hideDelay);
  table.Field("animShow", &HUDPlayerGoalProgressMessage::animShow);
  table.Field("animHide", &HUDPlayerGoalProgressMessage::animHide);
  table.Field("animUpdate", &HUDPlayerGoalProgressMessage::animUpdate);
}

}  // namespace zr
