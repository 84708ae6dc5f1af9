/*
 * Takes the player from a race's result back to the garage, or on to another drive. The OK button
 * and the back key of the leaving screens end in LeaveToGarage, which clears the race's statistics
 * and the screens before it chooses between loading the garage's scene and showing the garage in
 * place. The respawn button and the single-button result take shorter ways of their own.
 */
#include "ui/screens/results/classic/leave_screens.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/scene_name.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "race/session/scoring/race_stats.h"
#include "sound/music_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/garage/menu/garage_screen_controller.h"
#include "ui/screens/garage/scene/race_garage_manager.h"

namespace zr {

void ResultScreenLeave::OnCreated() { _okButton->onClick.Add(this, &ResultScreenLeave::OnOkButtonClick); }

void ResultScreenLeave::OnOkButtonClick() {
  const Notification<> listeners = onStartGarageLoading;  // this component goes with the screens
  LeaveToGarage();
  listeners.SafetyInvoke();
}

void ResultScreenLeave::LeaveToGarage() {
  RaceStats::ResetStatsForAllParticipants();
  ScreenController::Instance().UnloadAllScreens();
  const Ref<RaceGarageManager> garage = RaceGarageManager::Instance();
  // Without a garage manager there is no garage to show, so the scene is loaded. A garage that
  // reports AutoStartRaceScreen is loaded anew as well.
  if (!garage || garage->AutoStartRaceScreen())
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
  else
    GarageScreenController::Show();
}

void ResultScreenVantorRunner::OnCreated() {
  // The base hooks up the leave component's notification, which this override would otherwise
  // drop.
  LeavingResultScreen::OnCreated();
  _respawnButton->onClick.Add(this, &ResultScreenVantorRunner::OnButtonRespawnClick);
}

void ResultScreenVantorRunner::OnButtonRespawnClick() {
  RaceStats::ResetStatsForAllParticipants();
  Hide();
}

void ResultScreenController::OnShow() {
  MusicManager::SwitchBackToMainTheme(false);
  if (const Ref<RaceGarageManager> garage = RaceGarageManager::Instance())
    garage->SetState(GarageState::Garage);
  UIHelper::SetAction(_collectButton, this, [] {
    // Unlike LeaveToGarage, this loads no scene and doesn't reset the race statistics.
    ScreenController::Instance().UnloadAllScreens();
    GarageScreenController::Show();
  });
}

void ResultScreenLeave::Describe(FieldTable& table) {
  table.Field("okButton", &ResultScreenLeave::_okButton);
}
template struct Registered<ResultScreenLeave>;
// This screen and the next have no Describe of their own and use the one of LeavingResultScreen.
template struct Registered<ResultScreenLineRace>;
template struct Registered<ResultScreenArena>;
void ResultScreenVantorRunner::Describe(FieldTable& table) {
  LeavingResultScreen::Describe(table);
  table.Field("respawnButton", &ResultScreenVantorRunner::_respawnButton);
}
template struct Registered<ResultScreenVantorRunner>;
void ResultScreenController::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("collectButton", &ResultScreenController::_collectButton);
}
template struct Registered<ResultScreenController>;

}  // namespace zr
