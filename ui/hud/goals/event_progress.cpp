/*
 * Shows progress towards the main goals of a game event as a bar with flags, and the goal of a
 * daily challenge as a line of text. OnCreated picks the icon, decides whether the bar grows or
 * shrinks and places the flags; without a suitable event the setup flag stays false and OnEnabled
 * switches the object off. OnFrame then moves the bar and plays a clip on a flag whenever its goal
 * is met or lost.
 */
#include "ui/hud/goals/event_progress.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/types/events.h"

namespace zr {

template struct Registered<HUDEventRaceProgress>;
template struct Registered<HUDDailyChallengeRaceView>;

// Spreads the goals over the bar in the order given, from startShare for the least value to 1 for
// the greatest. Values 10, 20 and 30 with a share of 0.4 give 0.4, 0.7 and 1; on a shrinking bar
// these are mirrored to 0.6, 0.3 and 0. Equal values all land at the end, which avoids an empty
// range in InverseLerp. The list must not be empty, which OnCreated checks beforehand.
std::vector<float> HUDEventRaceProgress::FlagPlaces(const std::vector<float>& values, float startShare,
                                                    bool isShrinking) {
  const auto [least, most] = std::ranges::minmax(values);
  std::vector<float> places;
  for (const float value : values) {
    const float place = least == most ? 1 : Lerp(startShare, 1, InverseLerp(least, most, value));
    places.push_back(isShrinking ? 1 - place : place);
  }
  return places;
}

void HUDEventRaceProgress::OnCreated() {
  using enum schema::TRaceGoalType;
  const GameEventPtr event = Race::IsEvent() ? RunningEvent() : nullptr;
  if (!event || event->MainGoals().empty()) return;
  const GoalType type = *event->EventPrefab()->mainGoal;
  if (const auto* entry = FindEntry(goalTypeIcons, &GoalTypeIcon::goalType, type)) icon->sprite = entry->icon;

  _filledAtStart = IsOneOf(type, TimeTrial, TakedownAvoid);
  // The last test takes in a whole run of enumerators, so it depends on their order in the schema.
  const bool isCounted = IsOneOf(type, TakedownTrial, DriftTrial, NitroFlash, AirTrial, ScoreTrial, BossTrial,
                                 GateTimeCup_Single, CustomizableScoreTrial) ||
                         (type >= NitroCollect && type <= StartPerfect);
  if (!_filledAtStart && !isCounted && !IsPositionGoal(type))
    return LogError("Event main goal type not supported");
  _isSetUp = true;
  bar->fillAmount = _filledAtStart ? 1 : 0;

  if (IsPositionGoal(type)) {
    // Position goals get one evenly spaced flag per place: a limit of 4 gives 0.25, 0.5, 0.75 and
    // 1. The minimum of 1 keeps the division valid.
    const int places = std::max(RaceEndController::TargetRaceEvent()->opponentsLimit, 1);
    for (int i = 1; i <= places; ++i) AddFlag(float(i) / float(places), false);
    return;
  }
  std::vector<float> values;
  for (const ActiveGameEventGoal& goal : event->MainGoals()) values.push_back(goal.raceGoal.need);
  const std::vector<float> places =
      FlagPlaces(values, GameplaySettings::RaceEvents().hudProgressStartPart, _filledAtStart);
  // FlagPlaces keeps the order of its input, so index i means the same goal in both lists. A goal
  // counts as completed when its reward has been received as often as the limit allows.
  for (size_t i = 0; i < places.size(); ++i)
    AddFlag(places[i], std::ranges::any_of(event->GoalProgress(), [&](const auto& progress) {
              return *progress->id == event->MainGoals()[i].id &&
                     *progress->rewardReceivedCount >= *progress->rewardLimit;
            }));
}

// The HUD shows its widgets anew after each pause and respawn.
void HUDEventRaceProgress::OnEnabled() {
  if (!_isSetUp) Object().SetActive(false);
}

void HUDEventRaceProgress::AddFlag(float place, bool isCompleted) {
  const Ref<AnchoredRect> flag = Copy(flagProto, flagProto->Object().Parent());
  flag->Object().SetActive(true);
  // Offsets are measured from the middle of the bar: on a width of 200, a place of 0.75 lies 50 to
  // the right, plus the shift.
  flag->anchoredPosition.x = flagsPositionShift + bar->Area().Size().x * (place - 0.5f);
  // A completed flag gets its colour and stays out of _flags, so OnFrame doesn't animate it.
  if (isCompleted) {
    flag->Get<Image>()->color = completedColor;
    return;
  }
  _flags.push_back({flag->Get<ClipPlayer>(), place});
  if (_filledAtStart) _flags.back().anim->Play(flagActivateAnim);
}

// A flag is lit while its goal is met: a growing bar has reached it, or a shrinking one hasn't yet fallen to it.
void HUDEventRaceProgress::OnFrame() {
  const float progress = RunningEvent()->MainGoalProgress();
  // Below -1 the bar and flags keep their last look. From -1 up to 0 the bar is merely clamped to
  // empty.
  if (progress < -1) return;
  bar->fillAmount = Clamp01(progress);
  for (Flag& flag : _flags) {
    const bool isPassed = _filledAtStart ? progress <= flag.progress : progress >= flag.progress;
    // Clips play only on a change. For a flag at 0.6, a growing bar that reaches 0.6 lights it,
    // while a shrinking bar that falls to 0.6 puts it out.
    if (std::exchange(flag.isPassed, isPassed) != isPassed)
      flag.anim->Play(isPassed != _filledAtStart ? flagActivateAnim : flagDeactivateAnim);
  }
}

void HUDDailyChallengeRaceView::OnFrame() {
  // With no running daily goal the label keeps its text. A time trial shows its limit, not the
  // time used so far.
  if (const RaceGoal* goal = RunningDailyChallengeGoal())
    goalLabel->text = goal->type == schema::TRaceGoalType::TimeTrial
                          ? Format(Localize(msgFormatTime), GoalTimeText(goal->need))
                          : goal->ObjectiveText();
}

void HUDEventRaceProgress::GoalTypeIcon::Describe(FieldTable& table) {
  table.Field("goalType", &GoalTypeIcon::goalType);
  table.Field("icon", &GoalTypeIcon::icon);
}

void HUDEventRaceProgress::Describe(FieldTable& table) {
  table.Field("bar", &HUDEventRaceProgress::bar);
  table.Field("icon", &HUDEventRaceProgress::icon);
  table.Field("flagProto", &HUDEventRaceProgress::flagProto);
  table.Field("flagActivateAnim", &HUDEventRaceProgress::flagActivateAnim);
  table.Field("flagDeactivateAnim", &HUDEventRaceProgress::flagDeactivateAnim);
  table.Field("goalTypeIcons", &HUDEventRaceProgress::goalTypeIcons);
  table.Field("completedColor", &HUDEventRaceProgress::completedColor);
  table.Field("flagsPositionShift", &HUDEventRaceProgress::flagsPositionShift);
}

void HUDDailyChallengeRaceView::Describe(FieldTable& table) {
  table.Field("goalLabel", &HUDDailyChallengeRaceView::goalLabel);
  table.Field("msgFormatTime", &HUDDailyChallengeRaceView::msgFormatTime);
}

}  // namespace zr
