/*
 * Writes the race clocks of the HUD. The times come from the race's shared controllers and
 * managers and are read again on each frame, so no clock here counts by itself. HUDTimer formats
 * its own text, while the other clocks pick a source in OnFrame and pass the seconds through
 * HUDClock's helpers. The blink tween is the state that those helpers carry from one frame to the
 * next.
 */
#include "ui/hud/gauges/race_timers.h"

#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDTimer>;
template struct Registered<HUDTimerMultiplayer>;
template struct Registered<HUDTimerRaceV2>;
template struct Registered<HUDTimerSinglePlayer>;

// The hundredths are what is left after the seconds are rounded: 75.25 with Floor gives 1 minute,
// 15 seconds and 25. Rounding up makes that rest negative, and the last max turns it into 00.
std::string HUDTimer::GetTimeString(float time) const {
  time = std::max(time, 0.0f);
  const int minutes = ToInt(time / 60);
  time -= float(minutes * 60);
  const float seconds = roundType == RoundType::Floor  ? std::floor(time)
                        : roundType == RoundType::Ceil ? std::ceil(time)
                                                       : Round(time);
  return Format("{0:00}:{1:00}:{2:00}", minutes, ToInt(seconds), std::max(ToInt((time - seconds) * 100), 0));
}

void HUDTimer::OnFrame() {
  value->text = GetTimeString(CompetitionManager::Instance()->GetTimeLeftValueSeconds());
}

void HUDClock::Show(float seconds) const { labelTime->text = ClockText(seconds); }

// Clocks ask for this on every frame, so a request that matches the running blink returns early
// instead of restarting the fade. Alpha goes back to 1 because a killed fade can leave the label
// half transparent.
void HUDClock::SetAlert(bool isAlert) {
  if (isAlert == _blinkTweener.IsRunning()) return;
  _blinkTweener.Kill();
  labelTime->SetAlpha(1);
  if (isAlert) _blinkTweener = BlinkAlpha(labelTime.Get(), labelTime->color.a, alertBlinkDuration);
}

void HUDClock::ShowTimeLeft(float alertTime) {
  const RaceEndController& flow = *RaceEndController::Instance();
  if (!flow.IsRaceTimerStarted()) return Show(flow.Timer().TimeLimit());
  // A negative race time means that the start is still ahead, so the full limit stays on show.
  const float left = flow.Timer().RaceTime() < 0 ? flow.Timer().TimeLimit() : flow.Timer().TimeLeft();
  if (left < alertTime) SetAlert(true);
  Show(left);
}

void HUDClock::ShowRaceTime() const {
  Show(RaceEndController::Instance()->Timer().StartTime() == 0
           ? 0
           : std::max(RaceEndController::RaceTime(), 0.0f));
}

void HUDTimerMultiplayer::OnFrame() {
  const RaceEvent& race = *RaceEndController::TargetRaceEvent();
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  if (!RaceEndController::Instance()->IsTimeLimited() && race.goal.type == GoalType::GateCup_MP)
    return ShowRaceTime();
  float left = 0;
  if (race.goal.type == GoalType::GateCup_MP)
    left = RaceEndController::IsGameStarted() ? RaceEndController::Instance()->Timer().TimeLeft()
                                              : race.timeLimitInSeconds;
  else if (race.goal.type == GoalType::GateTimeCup_MP)
    left = std::min(scores.Team1Time(), scores.Team2Time());
  // Unlike ShowTimeLeft, this can also end the alert: 9.9 starts it, 10.1 stops it, and exactly 10
  // leaves it as it was.
  if (left != usualAlertTime) SetAlert(left < usualAlertTime);
  Show(left);
}

// The first source that applies wins. A knock-out race that has no start time yet falls through to
// ShowRaceTime, which then shows 0.
void HUDTimerRaceV2::OnFrame() {
  const RaceEndController& flow = *RaceEndController::Instance();
  if (UNetwork::IsConnected() && RaceEndController::CountdownTime() > 0)
    Show(RaceEndController::CountdownTime());
  else if (flow.IsTimeLimited())
    ShowTimeLeft(flow.AlertTime());
  else if (IsKnockoutRace() && flow.Timer().StartTime() != 0)
    Show(LastStandingModeManager::Instance()->TimeToExpulsion());
  else
    ShowRaceTime();
}

// The colours are picked once, so whether the race has a limit must be settled before this runs.
void HUDTimerSinglePlayer::OnStarted() {
  const Data& look = RaceEndController::Instance()->IsTimeLimited() ? countBack : countForward;
  bkg->color = look.colorBkg;
  bkgSmall->color = look.colorBkgSmall;
}

void HUDTimerSinglePlayer::OnFrame() {
  if (RaceEndController::Instance()->IsTimeLimited())
    ShowTimeLeft(usualAlertTime);
  else
    ShowRaceTime();
}

void HUDTimer::Describe(FieldTable& table) {
  table.Field("value", &HUDTimer::value);
  table.Field("roundType", &HUDTimer::roundType);
}

void HUDClock::Describe(FieldTable& table) {
  table.Field("labelTime", &HUDClock::labelTime);
  table.Field("alertBlinkDuration", &HUDClock::alertBlinkDuration);
}

void HUDTimerSinglePlayer::Data::Describe(FieldTable& table) {
  table.Field("colorBkg", &Data::colorBkg);
  table.Field("colorBkgSmall", &Data::colorBkgSmall);
}

void HUDTimerSinglePlayer::Describe(FieldTable& table) {
  HUDClock::Describe(table);
  table.Field("countForward", &HUDTimerSinglePlayer::countForward);
  table.Field("countBack", &HUDTimerSinglePlayer::countBack);
  table.Field("bkg", &HUDTimerSinglePlayer::bkg);
  table.Field("bkgSmall", &HUDTimerSinglePlayer::bkgSmall);
}

}  // namespace zr
