#include "ui/screens/results/standings/solo_result_screens.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/events/game_events_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/events/result/events_race_reward_screen.h"
#include "ui/screens/results/leaderboards/result_leaderboards.h"
#include "ui/screens/results/standings/reward_screen.h"
#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

// --- any race without teams ---

void ResultScreenV5::OnShow() {
  const ResultScreenMode* mode =
      FindEntry(_leaderboardsForModes, &ResultScreenMode::scoringType, RaceEndController::GetScoringType());
  _mode = mode ? *mode : _leaderboardsForModes.at(0);
  _mode.leaderboardRoot->SetActive(true);
  _leaderboard = _mode.leaderboardRoot->GetInChildren<ResultScreenLeaderboard>(true);
  if (Race::IsLeague() && !RaceEndController::IsTeamRace()) return RepaintLastStanding();
  RepaintSingleMode();
  FollowFinishes();
  RepaintFuelOrTickets();
}

void ResultScreenV5::OnStarted() {
  StandingsScreen::OnStarted();
  UIHelper::SetAction(_hideBtn, this, [this] { OnHideBtn(); });
  UIHelper::SetAction(_restartBtn, this, [this] { OnRestartBtn(); });
  SetActiveSafe(_restartBtn,
                !RaceEndController::Instance()->IsRaceWon() &&
                    RaceEndController::GetRaceType() != schema::TRaceGoalType::LastCoilerStandingGates);
  RepaintSingleMode();
  RepaintFuelOrTickets();
}

void ResultScreenV5::OnHide() {
  SetActiveSafe(_mode.leaderboardRoot, false);
  StandingsScreen::OnHide();
}

void ResultScreenV5::RepaintSingleMode() {
  SetActiveSafe(_objectsToHide, true);
  _resultTitle->Repaint();
  _timeText->text = FormatTime(PlayerContext::Player().stoppedTime);
  StartRoutine(RedrawLeaderboard(_leaderboard));
}

void ResultScreenV5::RepaintLastStanding() {
  _ticketArrow->SetActive(false);
  _txtTime->SetActive(false);
  _txtScore->SetActive(true);
  RepaintSingleMode();
}

// Fuel and tickets are the same resource; only events call it tickets, and may cost several.
void ResultScreenV5::RepaintFuelOrTickets() {
  const RefillableResource& tickets = Profile::Instance()->Tickets();
  const auto event = Race::IsEvent() ? GameEventsManager::Instance()->CurrentEventPrefab() : nullptr;
  const int price = event ? *event->costInTickets : 1;
  SetActiveSafe(_fuelIcons, !Race::IsEvent());
  SetActiveSafe(_ticketIcons, Race::IsEvent());
  for (const Ref<Label>& label : _fuelLabels)
    label->text = GetFuelNumbersText(tickets.Current(), tickets.Max(), price);
  _restartBtn->interactable = tickets.Current() >= price;
  RepaintNoFuelOrTicketsNotification(tickets.Current() < price);
}

std::string ResultScreenV5::GetFuelNumbersText(int current, int max, int needed) {
  if (current < needed) return Format("<color=#ff0000>{0}<color=#FFFFFF>/{1}", current, GetDigits(max));
  return GetDigits(current) + "/" + GetDigits(max);
}

void ResultScreenV5::RepaintNoFuelOrTicketsNotification(bool show) {
  if (!show || RaceEndController::Instance()->IsRaceWon()) return _emptyTankNotification->SetActive(false);
  _emptyTankText->text = Localize(Race::IsEvent() ? _noTicketsText : _noFuelText);
  SetActiveSafe(_emptyTankTicketIcon, Race::IsEvent());
  SetActiveSafe(_emptyTankFuelIcon, !Race::IsEvent());
}

void ResultScreenV5::OnHideBtn() {
  _hidden = !_hidden;
  SetActiveSafe(_objectsToHide, !_hidden);
  _hideBtnText->text = Localize(_hidden ? _statsText : _showCarText);
}

void ResultScreenV5::OnRestartBtn() {
  if (Race::IsEvent())
    GameEventsManager::Instance()->TryToRestartRace(AwaitRestart());
  else
    CampaignManager::Instance()->TryRestartRace(AwaitRestart());
}

void ResultScreenV5::OnNextBtn() {
  if (RaceEndController::IsMultiplayer())
    ClaimLeagueReward();
  else if (Race::IsEvent())
    EventsRaceRewardScreen::Show();
  else
    RewardScreen::Show();
}

void ResultScreenV5::ResultScreenMode::Describe(FieldTable& table) {
  table.Field("scoringType", &ResultScreenV5::ResultScreenMode::scoringType);
  table.Field("leaderboardRoot", &ResultScreenV5::ResultScreenMode::leaderboardRoot);
}
void ResultScreenV5::Describe(FieldTable& table) {
  StandingsScreen::Describe(table);
  using T = ResultScreenV5;
  table.Field("resultTitle", &T::_resultTitle).Field("timeText", &T::_timeText);
  table.Field("hideBtnText", &T::_hideBtnText).Field("emptyTankText", &T::_emptyTankText);
  table.Field("hideBtn", &T::_hideBtn).Field("restartBtn", &T::_restartBtn);
  table.Field("fuelLabels", &T::_fuelLabels).Field("fuelIcons", &T::_fuelIcons);
  table.Field("ticketIcons", &T::_ticketIcons).Field("objectsToHide", &T::_objectsToHide);
  table.Field("emptyTankNotification", &T::_emptyTankNotification).Field("ticketArrow", &T::_ticketArrow);
  table.Field("txtTime", &T::_txtTime).Field("txtScore", &T::_txtScore);
  table.Field("emptyTankFuelIcon", &T::_emptyTankFuelIcon);
  table.Field("emptyTankTicketIcon", &T::_emptyTankTicketIcon).Field("noFuelText", &T::_noFuelText);
  table.Field("noTicketsText", &T::_noTicketsText).Field("statsText", &T::_statsText);
  table.Field("showCarText", &T::_showCarText).Field("leaderboardsForModes", &T::_leaderboardsForModes);
}
template struct Registered<ResultScreenV5>;

// --- a knockout race ---

void ResultScreenLastStanding::OnShow() {
  Repaint();
  FollowFinishes();
}

void ResultScreenLastStanding::OnStarted() {
  StandingsScreen::OnStarted();
  UIHelper::SetAction(_hideBtn, this, [this] { OnButtonHide(); });
}

void ResultScreenLastStanding::OnRacerFinished(Participant& participant) {
  if (!participant.isNotPlayable) Repaint();
}

void ResultScreenLastStanding::Repaint() {
  ShowCurrentLeagueIcon({_leagueIcon});
  const Participant& player = PlayerContext::Player();
  const bool isKnockout = GameplaySettings::RaceGoal().GetGoalData(RaceEndController::GetRaceType()).type ==
                          schema::TRaceGoalType::LastCoilerStandingGates;
  _descriptionHeader->text = Localize(isKnockout ? _scoreString : _timeString);
  _descriptionContent->text =
      Format("<color=#6FE6FF>{0}</color>",
             isKnockout ? std::to_string(RaceScoreManager::Instance()->GetParticipantScore(player))
                        : FormatTime(player.stoppedTime));
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] { RepaintWin(); });
  StartRoutine(RedrawLeaderboard(_leaderboard));
}

void ResultScreenLastStanding::RepaintWin() {
  const auto paint = [this](const std::string& caption, const Color& color, std::string_view trigger) {
    _winLabel->text = Localize(caption);
    _winBkg->color = color;
    _animator->ResetTrigger(trigger);
    _animator->SetTrigger(trigger);
  };
  switch (RaceEndController::Instance()->GetRaceResult()) {
    case RaceEndController::Result::Win: return paint(_winString, _winColor, "Triumph");
    case RaceEndController::Result::Lost: return paint(_loseString, _failColor, "Defeat");
    case RaceEndController::Result::Draw: return paint(_drawString, _failColor, "Draw");
  }
}

void ResultScreenLastStanding::OnButtonHide() {
  const bool showsStats = !_headHolder->IsActive();
  SetActiveSafe(std::vector{_headHolder, _leaderboardsHolder}, showsStats);
  _hideBtnLabel->text = Localize(showsStats ? "SHOW CAR" : "STATS");
}

void ResultScreenLastStanding::Describe(FieldTable& table) {
  StandingsScreen::Describe(table);
  using T = ResultScreenLastStanding;
  table.Field("animator", &T::_animator).Field("leagueIcon", &T::_leagueIcon).Field("winBkg", &T::_winBkg);
  table.Field("loseBkg", &T::_loseBkg, "none").Field("headHolder", &T::_headHolder);
  table.Field("leaderboardsHolder", &T::_leaderboardsHolder).Field("leaderboard", &T::_leaderboard);
  table.Field("hideBtn", &T::_hideBtn).Field("hideBtnLabel", &T::_hideBtnLabel);
  table.Field("descriptionHeader", &T::_descriptionHeader);
  table.Field("descriptionContent", &T::_descriptionContent).Field("winLabel", &T::_winLabel);
  table.Field("timeString", &T::_timeString).Field("scoreString", &T::_scoreString);
  table.Field("winString", &T::_winString).Field("loseString", &T::_loseString);
  table.Field("drawString", &T::_drawString).Field("winColor", &T::_winColor);
  table.Field("failColor", &T::_failColor);
}
template struct Registered<ResultScreenLastStanding>;

}  // namespace zr
