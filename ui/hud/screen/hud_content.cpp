/*
 * Switches the widgets of the race screen on and off for a race. Reset gives every widget a
 * starting state; ActivateRace then adds the common driving widgets and hands over to the method
 * of the race's mode for the rest. Those mode methods switch widgets on and none off, so driving
 * widgets of an earlier race stay visible unless Reset or DeactivateRace runs first. The methods
 * keep no record of the race: what is shown lives in the widgets' own objects.
 */
#include "ui/hud/screen/hud_content.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"
#include "race/session/scene/race_trial.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/hud/controls/nitro_bar.h"
#include "ui/hud/controls/pause_popup.h"
#include "ui/hud/controls/race_controls.h"
#include "ui/hud/gauges/race_start.h"
#include "ui/hud/gauges/race_timers.h"
#include "ui/hud/gauges/speedometers.h"
#include "ui/hud/gauges/tachometer.h"
#include "ui/hud/gauges/warnings.h"
#include "ui/hud/goals/campaign_goals.h"
#include "ui/hud/goals/event_progress.h"
#include "ui/hud/goals/goal_state.h"
#include "ui/hud/map/city_map.h"
#include "ui/hud/map/minimap.h"
#include "ui/hud/map/radar.h"
#include "ui/hud/messages/knockout.h"
#include "ui/hud/messages/league_messages.h"
#include "ui/hud/messages/main_messages.h"
#include "ui/hud/messages/player_messages.h"
#include "ui/hud/messages/race_end_banners.h"
#include "ui/hud/messages/race_intro.h"
#include "ui/hud/standings/position_list.h"
#include "ui/hud/standings/race_bar.h"
#include "ui/hud/standings/team_bars.h"

namespace zr {

// Takes the widgets as plain components, so one list can mix their types; that conversion needs
// the full classes, hence the many widget headers above. It goes through SetActiveSafe because a
// layout may leave a widget unset.
static void SetWidgetsActive(bool active, std::initializer_list<Ref<Component>> widgets) {
  for (const Ref<Component>& widget : widgets) SetActiveSafe(widget, active);
}

// Between them, the three steps cover every widget of the struct. A new widget must join one of
// these lists or DeactivateRace, or it keeps the state it had in the last race.
void HUDContent::Reset() const {
  DeactivateRace();
  SetWidgetsActive(
      false, {tachometer, countdown, raceEndBanner, pausePopup, waitingMessage, wrongConnection, screenIP});
  // These four belong to the time before the start. ActivateRace hides the intro again but leaves
  // the other three on.
  SetWidgetsActive(true, {raceIntro, mainMessages, inputButtons, skipTimer});
}

// Leaves the widgets with times of their own alone, so the countdown, the end banner and the
// connection warnings keep their state; Reset is what hides those.
void HUDContent::DeactivateRace() const {
  // Held as a scene object and not as a component, so it can't go into the list below.
  SetActiveSafe(testGoalStates, false);
  SetWidgetsActive(
      false, {speedometer, timerMultiplayer, timerSingleplayer, multiplayerBar, nitroBar, pauseBtn, minimap,
              cityMap, radar, knockout, goalState, positionsList, playerMessages, leaguePlayerMessages,
              hudEventRaceProgress, raceBar, campaign, dailyChallenge});
}

// An event race, for example, ends up with the six common widgets and the countdown, plus the
// pause button, single player timer, goal state and event progress from ActivateEvent.
void HUDContent::ActivateRace(schema::TRaceMode mode, GoalType goal) const {
  SetWidgetsActive(true, {speedometer, nitroBar, minimap, cityMap, radar, playerMessages});
  SetActiveSafe(raceIntro, false);
  SetActiveSafe(countdown, true);
  switch (mode) {
    case schema::TRaceMode::League: return ActivateLeague(goal);
    case schema::TRaceMode::Campaign: return ActivateCampaign(goal);
    case schema::TRaceMode::Event: return ActivateEvent(goal);
    case schema::TRaceMode::DailyChallenge: return ActivateDailyChallenge(goal);
    // By now the common widgets and the countdown are on, so an unknown mode still gets a basic
    // HUD and lacks just the widgets of its mode.
    default: LogError("Race mode {0} not supported by HUD", mode);
  }
}

void HUDContent::ActivateLeague(GoalType goal) const {
  // Comes before the goal is examined, so a trial race or an unsupported goal gets these two as
  // well. DeactivateRace doesn't hide them.
  SetWidgetsActive(true, {wrongConnection, screenIP});
  // The goal decides first and the trial check comes last, so a trial of a league goal looks like
  // a league race. The pause button appears in the trial branch alone.
  if (IsOneOf(goal, GoalType::RaceCup_MP, GoalType::RaceCup))
    SetWidgetsActive(true, {goalState, raceBar});
  else if (IsOneOf(goal, GoalType::GateCup_MP, GoalType::GateTimeCup_MP))
    SetWidgetsActive(true, {timerMultiplayer, multiplayerBar, leaguePlayerMessages});
  else if (goal == GoalType::LastCoilerStandingGates)
    SetWidgetsActive(true, {knockout, positionsList});
  else if (RaceTrial::IsRunning())  // a developer tries a race of another mode on its own
    SetWidgetsActive(true, {pauseBtn, timerSingleplayer, goalState});
  else
    LogError("Goal type {0} not supported by HUD", goal);
}

void HUDContent::ActivateCampaign(GoalType) const {
  SetWidgetsActive(true, {pauseBtn, timerSingleplayer, goalState, campaign});
}

void HUDContent::ActivateEvent(GoalType) const {
  SetWidgetsActive(true, {pauseBtn, timerSingleplayer, goalState, hudEventRaceProgress});
}

void HUDContent::ActivateDailyChallenge(GoalType) const {
  SetWidgetsActive(true, {pauseBtn, timerSingleplayer, goalState, dailyChallenge});
}

void HUDContent::Describe(FieldTable& table) {
  table.Field("speedometer", &HUDContent::speedometer);
  table.Field("timerMultiplayer", &HUDContent::timerMultiplayer);
  table.Field("timerSingleplayer", &HUDContent::timerSingleplayer);
  table.Field("multiplayerBar", &HUDContent::multiplayerBar);
  table.Field("nitroBar", &HUDContent::nitroBar);
  table.Field("pauseBtn", &HUDContent::pauseBtn);
  table.Field("minimap", &HUDContent::minimap);
  table.Field("cityMap", &HUDContent::cityMap);
  table.Field("radar", &HUDContent::radar);
  table.Field("knockout", &HUDContent::knockout);
  table.Field("goalState", &HUDContent::goalState);
  table.Field("testGoalStates", &HUDContent::testGoalStates, "none");
  table.Field("positionsList", &HUDContent::positionsList);
  table.Field("playerMessages", &HUDContent::playerMessages);
  table.Field("leaguePlayerMessages", &HUDContent::leaguePlayerMessages);
  table.Field("hudEventRaceProgress", &HUDContent::hudEventRaceProgress);
  table.Field("raceBar", &HUDContent::raceBar);
  table.Field("campaign", &HUDContent::campaign);
  table.Field("dailyChallenge", &HUDContent::dailyChallenge);
  table.Field("tachometer", &HUDContent::tachometer);
  table.Field("countdown", &HUDContent::countdown);
  table.Field("raceIntro", &HUDContent::raceIntro);
  table.Field("mainMessages", &HUDContent::mainMessages);
  table.Field("raceEndBanner", &HUDContent::raceEndBanner);
  table.Field("pausePopup", &HUDContent::pausePopup);
  table.Field("inputButtons", &HUDContent::inputButtons);
  table.Field("skipTimer", &HUDContent::skipTimer);
  table.Field("waitingMessage", &HUDContent::waitingMessage);
  table.Field("wrongConnection", &HUDContent::wrongConnection);
  table.Field("screenIP", &HUDContent::screenIP);
}

}  // namespace zr
