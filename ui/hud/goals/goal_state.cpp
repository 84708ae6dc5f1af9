/*
 * Shows what the race's goal asks for and how far the player has come. HUDRaceGoalState picks its
 * text settings once, when created, then samples a value at intervals and rewrites its label only
 * on a change. Its measure decides both where the value comes from and how it is written. The
 * other two components read the goal's type when they are enabled and set their icons and texts
 * then, without following the race.
 */
#include "ui/hud/goals/goal_state.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/track/road.h"

namespace zr {

template struct Registered<HUDRaceGoalState>;
template struct Registered<HUDRaceGoals>;
template struct Registered<HUDRaceGoalIconSwitcher>;

void HUDRaceGoalState::OnCreated() {
  // A campaign race is shown as a time trial, whatever type its goal has.
  const GoalType goal = Race::IsCampaign() ? GoalType::TimeTrial : RaceEndController::GetRaceType();
  // The pointer leads into textSettings, so that list must not change after this.
  _currentData = FindEntry(textSettings, &Data::goal, goal);
  if (!_currentData) LogError("Race goal {0} not supported by HUD", goal);
}

void HUDRaceGoalState::OnEnabled() {
  // GetMeasure and OnFrame use the pointer without a test and count on the object being hidden
  // here.
  if (!_currentData) return Object().SetActive(false);
  const Ref<CarController> car = PlayerContext::Car();
  // Only a place or a covered distance needs a way to the finish; scores and air time are shown
  // without one.
  const bool needsFinish = IsOneOf(GetMeasure(), Measure::Place, Measure::Distance);
  // A car that has just been put on the track has no way to the finish yet, so the lanes are asked as well.
  const RaceLeaderBoard& board = *RaceLeaderBoard::Current();
  if (needsFinish && board.NumFinishLanes() == 0 && board.GetDistanceToFinish(car) == Road::unreachable)
    Object().SetActive(false);
}

void HUDRaceGoalState::OnFrame() {
  // The timer goes back to zero and does not carry the rest over, so samples lie at least
  // sampleDelay apart: with frames of 0.04 s and a delay of 0.1 s, every third frame takes one.
  if ((_updateTimer += Time::Delta()) <= sampleDelay) return;
  _updateTimer = 0;
  const int value = GetValue();
  // The stored value starts at -1, so a first value of 0 still writes the label, while
  // Measure::None, whose value is -1, never does.
  if (std::exchange(_prevValue, value) != value)
    text->text = Format(Localize(_currentData->format), GetValueString(value));
}

HUDRaceGoalState::Measure HUDRaceGoalState::GetMeasure() const {
  using enum schema::TRaceGoalType;
  // Taken from the chosen settings and not from the race, so a campaign race is measured by
  // distance.
  const GoalType goal = _currentData->goal;
  if (IsOneOf(goal, FinishFirst, FinishTopNth, RaceCup_MP, RaceCup)) return Measure::Place;
  if (IsOneOf(goal, TimeTrial, GateTimeCup_Single)) return Measure::Distance;
  if (goal == AirTrial) return Measure::AirTime;
  const bool isScore = IsOneOf(goal, TakedownTrial, DriftTrial, NitroFlash, NitroTriple, ScoreTrial) ||
                       (goal >= NitroCollect && goal <= StartPerfect);
  return isScore ? Measure::Score : Measure::None;
}

int HUDRaceGoalState::GetValue() const {
  const Participant& player = PlayerContext::Player();
  switch (GetMeasure()) {
    case Measure::Place: return RaceLeaderBoard::PositionOf(player);
    // A finished race counts as 100 even if the computed share falls short of it.
    case Measure::Distance: return player.isRaceEnded ? 100 : ToInt(CoveredPercent(player));
    case Measure::None: return -1;
    // Score and air time both come from here and differ only in how GetValueString writes them.
    default: return RaceScoreManager::Instance()->GetParticipantScore(player);
  }
}

std::string HUDRaceGoalState::GetValueString(int value) const {
  switch (GetMeasure()) {
    case Measure::Place:
      // One is added for the player: second place against five opponents reads "2/6".
      return Format("{0:N0}/{1}", value, RaceEndController::TargetRaceEvent()->opponentsLimit + 1);
    case Measure::AirTime:
      // A score of 1234 becomes 12.34 before it is localized.
      return LocalizeNumber(Format("{0:N2}", float(value) / 100));  // the score counts hundredths
    case Measure::None: return "Unknown";
    default: return Format("{0:N0}", value);
  }
}

void HUDRaceGoals::OnEnabled() { Setup(RaceEndController::GetRaceType()); }

void HUDRaceGoals::Setup(GoalType type) const {
  using enum schema::TRaceGoalType;
  // Set for every type, even one without a kind below, and used again for the kind's own text.
  countLabel->text = std::to_string(RaceEndController::ScoreGoal());
  const Kind* kind = IsOneOf(type, TakedownTrial, TakedownCompetition) ? &kills
                     : type == DriftTrial                              ? &drift
                     : IsOneOf(type, ScoreTrial, ScoreCompetition)     ? &points
                     : IsOneOf(type, ScoreCup_MP, GateCup_MP)          ? &raceCup
                                                                       : nullptr;
  if (!kind) return;
  SetActiveSafe(kind->icons, true);
  // The label's own text is the key and is then replaced by the result. If the key stands for
  // "Wreck % cars", a goal of 5 gives "Wreck 5 cars".
  kind->goalCountLabel->text = ReplaceAll(Localize(kind->goalCountLabel->text), "%", countLabel->text);
}

void HUDRaceGoalIconSwitcher::OnEnabled() { SetupIcon(RaceEndController::GetRaceType()); }

void HUDRaceGoalIconSwitcher::SetupIcon(GoalType type) const {
  // Every entry is switched on or off, so icons left over from before do not matter. An icon
  // listed under several types ends up as its last entry says.
  for (const IconSwitchData& match : iconMatches) SetActiveSafe(match.icon, match.goalType == type);
}

void HUDRaceGoalState::Data::Describe(FieldTable& table) {
  table.Field("goal", &Data::goal);
  table.Field("format", &Data::format);
}

void HUDRaceGoalState::Describe(FieldTable& table) {
  table.Field("textSettings", &HUDRaceGoalState::textSettings);
  table.Field("text", &HUDRaceGoalState::text);
  table.Field("sampleDelay", &HUDRaceGoalState::sampleDelay);
}

void HUDRaceGoals::Kind::Describe(FieldTable& table) {
  table.Field("goalCountLabel", &Kind::goalCountLabel);
  table.Field("icons", &Kind::icons);
}

void HUDRaceGoals::Describe(FieldTable& table) {
  table.Field("countLabel", &HUDRaceGoals::countLabel);
  table.Field("points", &HUDRaceGoals::points);
  table.Field("kills", &HUDRaceGoals::kills);
  table.Field("drift", &HUDRaceGoals::drift);
  table.Field("raceCup", &HUDRaceGoals::raceCup);
}

void HUDRaceGoalIconSwitcher::IconSwitchData::Describe(FieldTable& table) {
  table.Field("goalType", &IconSwitchData::goalType);
  table.Field("icon", &IconSwitchData::icon);
}

void HUDRaceGoalIconSwitcher::Describe(FieldTable& table) {
  table.Field("iconMatches", &HUDRaceGoalIconSwitcher::iconMatches);
}

}  // namespace zr
