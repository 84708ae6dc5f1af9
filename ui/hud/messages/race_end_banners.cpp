/*
 * Fills in the two banners that close a race. For the first, a routine waits one frame and picks a
 * branch by the kind of race; each branch ends in a layout with the place or one with the goal's
 * icon, and plays the matching animator state. The second is driven directly by its two event
 * methods and takes its wording from a table of reasons. Both read the result from the race's
 * shared state, so they need it to be set before they run.
 */
#include "ui/hud/messages/race_end_banners.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/text/text.h"
#include "foundation/upward.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/events/active_game_event.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/hud/goals/result_title.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

namespace zr {

template struct Registered<HUDRaceEnd>;
template struct Registered<HUDRaceEndCondition>;

static void WriteToAll(const std::vector<Ref<Label>>& labels, const std::string& text) {
  for (const Ref<Label>& label : labels) label->text = text;
}

Routine HUDRaceEnd::ShowAfterFrameDelay() {
  co_await NextFrame();
  // The order of the tests matters: the intro race is caught first whatever its kind, and
  // IsRaceForPlaces is asked only once leagues are ruled out. A race that fits none of them gets
  // the GateCup_MP icon.
  if (Tutorial().IsIntroRace())
    ShowTutorial();
  else if (Race::IsLeague())
    ShowForLeague();
  else if (IsRaceForPlaces())
    ShowWithPosition(PlayerContext::Player().positionOnFinish);
  else
    ShowWithIcon(GoalType::GateCup_MP, RaceEndController::Instance()->IsRaceWon());
}

std::string HUDRaceEnd::ReasonText() const {
  if (!Race::IsLeague() || RaceEndController::GetRaceType() != GoalType::GateTimeCup_MP) return {};
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  // The smaller of the two teams' times decides. With 12 and 5 left both are above zero, so the
  // finish ended the race; with 12 and 0 one team ran out.
  return Localize(std::min(scores.Team1Time(), scores.Team2Time()) > 0 ? finishReachedText : timeOutText);
}

void HUDRaceEnd::ShowForLeague() const {
  // The goals tested here don't overlap, so at most one branch fills the banner. Any other goal
  // leaves it as it is.
  const GoalType goal = RaceEndController::GetRaceType();
  const bool isByGates = IsOneOf(goal, GoalType::GateCup_MP, GoalType::GateTimeCup_MP);
  // While others still race, the teams' result is open, and a word on it might have to be taken back.
  if (isByGates && RaceEndUtils::IsWinningTeamKnown())
    ShowWithIcon(goal, RaceEndController::Instance()->IsRaceWon());
  else if (isByGates || goal == GoalType::RaceCup_MP)
    ShowWithPosition(PlayerContext::Player().positionOnFinish);
  // These goals take the place from GetPlayerRaceResult instead of positionOnFinish.
  if (IsOneOf(goal, GoalType::LastCoilerStandingGates, GoalType::RaceCup)) ShowWithResultPosition();
}

bool HUDRaceEnd::IsRaceForPlaces() {
  // With no running campaign race or daily goal the answer is false, which sends the caller to the
  // icon layout.
  if (Race::IsCampaign())
    return RunningCampaignRace() && IsPositionGoal(RunningCampaignRace()->GetKeyGoal().raceGoal.type);
  if (Race::IsDailyChallenge())
    return RunningDailyChallengeGoal() && IsPositionGoal(RunningDailyChallengeGoal()->type);
  // One goal for places is enough, even if the event has others beside it.
  return RunningEvent() && std::ranges::any_of(RunningEvent()->Goals(), [](const auto& goal) {
           return IsPositionGoal(goal.raceGoal.type);
         });
}

void HUDRaceEnd::ShowTutorial() const {
  // The tutorial shows a win without asking for the actual result, and then switches on the next
  // step's component.
  ShowWithIcon(GoalType::FinishFirst, true);
  TutorialComponentActivator::SwitchOn(TutorialStepName::Step1PrepareRace);
}

void HUDRaceEnd::ShowWithResultPosition() const {
  const auto result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  // An undefined result is only logged; no label is written and no animation played.
  if (!result.isDefined) return LogError("Cant get player race result");
  ShowWithPosition(result.position);
}

// One state and one title serve every place, so the layout and the text have to be neutral.
void HUDRaceEnd::ShowWithPosition(int place) const {
  WriteToAll(placeLabels, std::to_string(place));
  WriteToAll(placePostfixLabels, ToUpper(RaceEndUtils::GetPlacePostfix(place)));
  // In a knockout race place 3 gets the text for Eliminated, while place 1 keeps the common title
  // because nobody knocked that player out.
  const bool wasKnockedOut = IsKnockoutRace() && place > 1;
  WriteToAll(
      titleLabels,
      Localize(wasKnockedOut ? GameplaySettings::RaceEnd().GetTextByRaceEndType(RaceEndType::Eliminated)
                             : RaceGoal::LoseText()));
  animator->Play("Failure");
}

void HUDRaceEnd::ShowWithIcon(GoalType type, bool isWon) const {
  for (const Ref<RaceGoalIcon>& icon : icons) icon->Setup(type);
  WriteToAll(titleLabels, Localize(isWon ? RaceGoal::WinText() : RaceGoal::LoseText()));
  // The reason is written even when it is empty, which clears whatever the labels held before.
  WriteToAll(reasonLabels, ReasonText());
  animator->Play(isWon ? "Win_DriftMode" : "Failure_DriftMode");
}

void HUDRaceEndCondition::OnBeforePlayerRaceEnd() const { animator->SetTrigger("HIDE"); }

// The participant is not used: the place shown is always the player's own.
void HUDRaceEndCondition::OnRaceEndByCondition(Participant&, RaceEndType reason,
                                               const std::string& reasonText) const {
  textLabel->text = reasonText;
  animator->SetTrigger("WIN");
  // The table need not cover every end type. Without an entry the reason, place and cups labels
  // keep their contents, while the main text, the trigger and the sprite are set all the same.
  if (const auto* entry = FindEntry(raceEndReasonTexts, &RaceEndReasonText::raceEndType, reason)) {
    const int place = PlayerContext::Player().positionOnFinish;
    reasonLabel->text = Localize(entry->reasonText);
    // The pattern itself is localized, so a translation can put the place {0} and its postfix {1}
    // in another order.
    placeLabel->text = Format(Localize("{0}{1} place"), place, RaceEndUtils::GetPlacePostfix(place));
    cupsLabel->text = std::to_string(0);
    // The entry's font goes to three labels; textLabel keeps its own.
    reasonLabel->font = cupsLabel->font = placeLabel->font = entry->fontAsset;
  }
  // Red marks only the loss of all the player's cars, and every other reason gets the blue glow.
  cups->sprite = reason == RaceEndType::AllPlayerCarsDestroyed ? redGlowCups : buleGlowCups;
}

void HUDRaceEnd::Describe(FieldTable& table) {
  table.Field("titleLabels", &HUDRaceEnd::titleLabels);
  table.Field("placeLabels", &HUDRaceEnd::placeLabels);
  table.Field("placePostfixLabels", &HUDRaceEnd::placePostfixLabels);
  table.Field("reasonLabels", &HUDRaceEnd::reasonLabels);
  table.Field("finishReachedText", &HUDRaceEnd::finishReachedText);
  table.Field("timeOutText", &HUDRaceEnd::timeOutText);
  table.Field("icons", &HUDRaceEnd::icons);
  table.Field("animator", &HUDRaceEnd::animator);
}

void HUDRaceEndCondition::RaceEndReasonText::Describe(FieldTable& table) {
  table.Field("raceEndType", &RaceEndReasonText::raceEndType);
  table.Field("reasonText", &RaceEndReasonText::reasonText);
  table.Field("fontAsset", &RaceEndReasonText::fontAsset);
}

// The entries of raceEndReasonTexts have fields of their own, which RaceEndReasonText::Describe
// lists.
void HUDRaceEndCondition::Describe(FieldTable& table) {
  table.Field("textLabel", &HUDRaceEndCondition::textLabel);
  table.Field("cupsLabel", &HUDRaceEndCondition::cupsLabel);
  table.Field("placeLabel", &HUDRaceEndCondition::placeLabel);
  table.Field("reasonLabel", &HUDRaceEndCondition::reasonLabel);
  table.Field("cups", &HUDRaceEndCondition::cups);
  table.Field("buleGlowCups", &HUDRaceEndCondition::buleGlowCups);
  table.Field("redGlowCups", &HUDRaceEndCondition::redGlowCups);
  table.Field("animator", &HUDRaceEndCondition::animator);
  table.Field("raceEndReasonTexts", &HUDRaceEndCondition::raceEndReasonTexts);
}

}  // namespace zr
