/*
 * Paints the standings after an event's race: a result line, the leaderboard and the player's
 * tickets. RepaintSingleMode takes the main goal's text from the running event, and
 * RepaintLastStanding takes the player's time instead; both end in RepaintWith, which redraws the
 * leaderboard in a routine. The Next button passes control to EventsRaceRewardScreen.
 */
#include "ui/screens/events/result/event_result_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "meta/events/active_game_event.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/screens/events/result/events_race_reward_screen.h"
#include "ui/screens/results/common/race_result_locale_data.h"
#include "ui/screens/results/leaderboards/result_leaderboards.h"
#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

void ResultScreenV6Event::OnShow() {
  // A league race without teams shows just the player's time. It returns before FollowFinishes and
  // the tickets, so neither belongs to this case.
  if (Race::IsLeague() && !RaceEndController::IsTeamRace()) return RepaintLastStanding();
  RepaintSingleMode();
  FollowFinishes();
  RepaintFuelOrTickets();
}

void ResultScreenV6Event::OnStarted() {
  StandingsScreen::OnStarted();
  UIHelper::SetAction(_hideBtn, this, [this] { OnHideBtn(); });
  RepaintSingleMode();
  RepaintFuelOrTickets();
}

void ResultScreenV6Event::RepaintSingleMode() {
  const GameEventPtr event = RunningEvent();
  // Without a running event there is no goal to describe, so the line falls back to the player's
  // time.
  if (!event) return RepaintLastStanding();
  RepaintWith(_raceResultLocaleData->GetEventMainGoalText(*event, true));
}

void ResultScreenV6Event::RepaintLastStanding() {
  RepaintWith(FormatTime(PlayerContext::Player().stoppedTime));
}

void ResultScreenV6Event::RepaintWith(std::string resultLine) {
  SetActiveSafe(_objectsToHide, true);
  _timeLabel->text = std::move(resultLine);
  StartRoutine(RedrawLeaderboard(_leaderboard));
}

void ResultScreenV6Event::RepaintFuelOrTickets() {
  const RefillableResource& tickets = Profile::Instance()->Tickets();
  _ticketsText->text = GetFuelNumbersText(tickets.Current(), tickets.Max(), 1);
}

// The needed amount has no influence on the text. With 3 of 10 tickets, the result is the ticket
// sprite, a space and a white "3/10".
std::string ResultScreenV6Event::GetFuelNumbersText(int current, int max, int /*needed*/) {
  return UIFontSprite::GetSpriteTag(UIFontSprite::Tickets) + " " +
         UIColor::GetColoredOswaldString(UIColor::White, GetDigits(current) + "/" + GetDigits(max));
}

void ResultScreenV6Event::OnHideBtn() {
  _hidden = !_hidden;
  SetActiveSafe(_objectsToHide, !_hidden);
  // The flag has been flipped by now, so the label offers the opposite of what is on screen: the
  // statistics while they are hidden, the car while they are shown.
  _hideBtnText->text =
      Localize(_hidden ? _raceResultLocaleData->StatsText() : _raceResultLocaleData->ShowCarText());
}

void ResultScreenV6Event::OnNextBtn() { EventsRaceRewardScreen::Show(); }

void ResultScreenV6Event::Describe(FieldTable& table) {
  StandingsScreen::Describe(table);
  using T = ResultScreenV6Event;
  table.Field("timeLabel", &T::_timeLabel).Field("ticketsText", &T::_ticketsText);
  table.Field("hideBtnText", &T::_hideBtnText).Field("hideBtn", &T::_hideBtn);
  table.Field("objectsToHide", &T::_objectsToHide).Field("raceResultLocaleData", &T::_raceResultLocaleData);
  table.Field("leaderboard", &T::_leaderboard);
}
template struct Registered<ResultScreenV6Event>;

}  // namespace zr
