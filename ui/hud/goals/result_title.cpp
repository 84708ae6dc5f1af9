/*
 * Fills the heading of a race's result: the outcome, the place, the goal's icon, and what was
 * reached against what was needed. ResultTitle::Repaint picks the winning or the losing head and
 * hands it to helpers, which paint the icon and description components that belong to it. An event
 * replaces the title and the description with lines for its goals, and a knockout race has one
 * title for every outcome.
 */
#include "ui/hud/goals/result_title.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "platform/canvas/text/label.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<RaceGoalIcon>;
template struct Registered<RaceGoalTitleDesc>;

void RaceGoalIcon::DeactivateAllIcons() const {
  for (const IconData& entry : icons) SetActiveSafe(entry.icon, false);
  SetActiveSafe(eventIcon, false);
}

void RaceGoalIcon::Setup(GoalType type) const {
  // Clearing everything first means that an icon from an earlier setup cannot stay beside the new
  // one.
  DeactivateAllIcons();
  // These races share one icon whatever the goal's type. In any other race a type without an entry
  // shows no icon at all.
  if (Race::IsEvent() || Race::IsCampaign() || Race::IsDailyChallenge())
    SetActiveSafe(eventIcon, true);
  else if (const IconData* entry = FindEntry(icons, &IconData::type, type))
    SetActiveSafe(entry->icon, true);
  Object().SetActive(true);
}

void RaceGoalTitleDesc::Repaint() const {
  const RaceGoal& goal = *RaceEndController::Goal();
  std::optional<RaceGoal::ScreenLine> have, need;
  // A time trial that was not completed shows only the needed line, moved up into the first place.
  // A knockout race that gets past this test shows neither line.
  if (goal.type == GoalType::TimeTrial && !RaceEndController::Instance()->IsCompleted()) {
    have = goal.WinScreenLineNeed();
  } else if (!IsKnockoutRace()) {
    have = goal.WinScreenLineHave();
    need = goal.WinScreenLineNeed();
  }
  const auto show = [](const auto& line, SceneObject& root, Label& description, Label& value) {
    // The root is switched in both cases, so a line shown earlier goes away when there is none
    // now; its texts are then left as they were.
    root.SetActive(line.has_value());
    if (!line) return;
    description.text = Localize(line->label);
    value.text = line->value;
  };
  show(have, *haveRoot, *haveDesc, *haveValue);
  show(need, *needRoot, *needDesc, *needValue);
}

void ResultTitle::Repaint() const {
  // A knockout race uses the winning head whatever the outcome, as its title does not tell the two
  // apart.
  const bool isWin = IsKnockoutRace() || RaceEndController::Instance()->IsRaceWon();
  const GoalType type = RaceEndController::GetRaceType();
  const Head& head = isWin ? win : lose;
  win.root->SetActive(isWin);
  lose.root->SetActive(!isWin);
  head.icon->Setup(type);
  SetupPlaceText(head, RaceLeaderBoard::PositionOf(PlayerContext::Player()), type);
  SetupDescription(head);
  if (!IsKnockoutRace())
    return SetupTitleText(*head.title, isWin ? RaceGoal::WinText() : RaceGoal::LoseText());
  // The common title stands in for those of both heads.
  SetActiveSafe(titleResults, true);
  SetActiveSafe(win.title, false);
  SetActiveSafe(lose.title, false);
}

void ResultTitle::SetupPlaceText(const Head& head, int place, GoalType type) {
  // Finishing first shows the place only outside an event, while the other three types show it in
  // an event too.
  const bool isShown = (type == GoalType::FinishFirst && !Race::IsEvent()) ||
                       IsOneOf(type, GoalType::FinishTopNth, GoalType::RaceCup_MP, GoalType::RaceCup);
  SetActiveSafe(head.placeTextNumber, isShown);
  if (!isShown) return;
  head.placeTextNumber->text = std::to_string(place);
  head.placeTextPostfix->text = RaceEndUtils::GetPlacePostfix(place);
}

void ResultTitle::SetupDescription(const Head& head) const {
  // Hidden first, so that an event with fewer goals than labels leaves the rest out of sight.
  SetActiveSafe(head.eventDescriptions, false);
  if (!Race::IsEvent()) {
    if (Race::IsLeague() && !RaceEndController::IsTeamRace()) SetActiveSafe(lose.desc, false);
    return head.desc->Repaint();
  }
  // From here on the race is an event, and RunningEvent is used without a test, so there must be
  // one running.
  SetActiveSafe(head.desc, false);
  const ActiveGameEventGoals& goals = RunningEvent()->Goals();
  // The shorter list decides: with four goals and three labels the fourth goal is not shown, and
  // with two goals the third label stays hidden.
  for (size_t i = 0; i < std::min(goals.size(), head.eventDescriptions.size()); ++i) {
    const RaceGoal& goal = goals[i].raceGoal;
    const std::string numbers = goal.ProgressNumbers();
    Label& line = *head.eventDescriptions[i];
    line.Object().SetActive(true);
    // The colon comes only with numbers: "Drift" and "30/50" give "Drift: 30/50", while a goal
    // without numbers shows its objective alone.
    line.text = goal.ObjectiveText() + (numbers.empty() ? "" : ": " + numbers);
    line.color = goal.IsReached() ? colorEventGoalReached : colorEventGoalNotReached;
  }
}

void ResultTitle::SetupTitleText(Label& title, const std::string& key) {
  // An event hides the title, though its text is still set.
  title.Object().SetActive(!Race::IsEvent());
  title.text = Localize(key);
}

void RaceGoalIcon::IconData::Describe(FieldTable& table) {
  table.Field("type", &IconData::type);
  table.Field("icon", &IconData::icon);
}

void RaceGoalIcon::Describe(FieldTable& table) {
  table.Field("icons", &RaceGoalIcon::icons);
  table.Field("eventIcon", &RaceGoalIcon::eventIcon);
}

void RaceGoalTitleDesc::Describe(FieldTable& table) {
  table.Field("haveRoot", &RaceGoalTitleDesc::haveRoot);
  table.Field("needRoot", &RaceGoalTitleDesc::needRoot);
  table.Field("haveDesc", &RaceGoalTitleDesc::haveDesc);
  table.Field("haveValue", &RaceGoalTitleDesc::haveValue);
  table.Field("needDesc", &RaceGoalTitleDesc::needDesc);
  table.Field("needValue", &RaceGoalTitleDesc::needValue);
}

// Both heads have the same parts, so the rest of the code can work on either without knowing which
// it has.
void ResultTitle::Head::Describe(FieldTable& table) {
  table.Field("root", &Head::root);
  table.Field("placeTextNumber", &Head::placeTextNumber);
  table.Field("placeTextPostfix", &Head::placeTextPostfix);
  table.Field("title", &Head::title);
  table.Field("icon", &Head::icon);
  table.Field("desc", &Head::desc);
  table.Field("eventDescriptions", &Head::eventDescriptions);
}

void ResultTitle::Describe(FieldTable& table) {
  table.Field("win", &ResultTitle::win);
  table.Field("lose", &ResultTitle::lose);
  table.Field("titleResults", &ResultTitle::titleResults);
  table.Field("colorEventGoalReached", &ResultTitle::colorEventGoalReached);
  table.Field("colorEventGoalNotReached", &ResultTitle::colorEventGoalNotReached);
}

}  // namespace zr
