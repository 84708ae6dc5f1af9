/*
 * Runs the pause panel: showing it fills the view and marks the race inactive, and hiding its
 * object resumes the race through OnDisabled. The view's buttons and sliders call back into this
 * class. Quitting and restarting call OnContinue first and only then change screens and load a
 * scene. In a campaign, daily challenge or event, a restart waits for the mode's manager to call
 * Restart.
 */
#include "ui/hud/controls/pause_popup.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/scene_name.h"
#include "foundation/time/late_callback.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "platform/controls/button.h"
#include "platform/input/input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "sound/sound_event.h"
#include "sound/sound_manager.h"
#include "ui/framework/popups/restart_request.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/hud/controls/pause_popup_views.h"
#include "ui/hud/screen/hud_screen.h"

namespace zr {

template struct Registered<PausePopup>;

void PausePopup::OnEnabled() {
  Init();
  Repaint();
}

void PausePopup::OnDisabled() {
  if (view) view->ResetView();
  // Lifts the pause only if it still holds and the object itself is no longer active, so disabling
  // this component alone doesn't resume the race.
  if (HUDScreen::IsPause() && !Object().IsActive()) HUDScreen::Pause(false);
}

void PausePopup::OnFrame() {
  // Enter counts only while the race screen is on top, so that a screen opened above it keeps the
  // key from resuming the race.
  if (!HUDScreen::Instance()->AcceptInput() || !ScreenController::Instance().IsTop<HUDScreen>()) return;
  if (!Input::WentDown(Key::Enter)) return;
  SoundEvent("ui_click_default").Play();
  view->backgroundView->continueBtn->Click();
}

void PausePopup::Init() {
  view->Init({.onContinue = [this] { OnContinue(); },
              .onQuit = [this] { OnQuitRace(); },
              .onRestart = [this] { OnRestart(); },
              .onSoundVolume = OnChangeSoundVolume,
              .onMusicVolume = OnChangeMusicVolume});
  RaceEndController::SetRaceActive(false);
}

void PausePopup::Repaint() {
  PausePopupViewModelHelper::UpdateModel(_viewModel);
  view->Repaint(_viewModel);
}

void PausePopup::OnQuitRace() {
  OnContinue();
  // Follows OnContinue, so that the race ends up inactive whatever the resume has set.
  RaceEndController::SetRaceActive(false);
  ScreenController::Instance().UnloadAllScreens();
  RaceStats::ResetStatsForAllParticipants();
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

void PausePopup::OnRestart() {
  // Other modes have nothing to pay, so they restart at once.
  if (!Race::IsCampaign() && !Race::IsDailyChallenge() && !Race::IsEvent()) {
    TeamCompetitionManager::Instance()->ClearTeams();
    return Restart();
  }
  StartRoutine(AwaitAnswer());
  const auto restart = LateCallback<>(this, [this] { Restart(); });
  if (Race::IsCampaign()) return CampaignManager::Instance()->TryRestartRace(restart);
  if (Race::IsDailyChallenge()) return DailyChallengeManager::Instance()->TryToRestartRace(restart);
  // A weekly challenge also runs as an event, so it has to be told apart before the general event
  // manager is asked.
  if (WeeklyChallengeManager::Instance()->IsRaceActive())
    return WeeklyChallengeManager::Instance()->TryToRestartRace(restart);
  GameEventsManager::Instance()->TryToRestartRace(restart);
}

// A paused race goes on without the game server, but can't start anew.
Routine PausePopup::AwaitAnswer() {
  co_await AwaitRestart(HUDScreen::Instance());
  // The answer may have changed the tickets, on which the restart button depends.
  Repaint();
}

void PausePopup::Restart() {
  OnContinue();
  ScreenController::Instance().HideAllScreens();
  LoadingSceneManager::StartLoading(
      GetSceneNameEnum(RaceEndController::TargetRaceEvent()->trackLocation.sceneName), false, true);
}

void PausePopup::OnChangeSoundVolume(float volume) {
  using enum SoundManager::SoundType;
  SoundManager::SetSavedSoundVolume(volume);
  // One slider drives three channels, and the panel reads its position back from Sfx alone, so
  // they have to stay equal.
  for (const SoundManager::SoundType type : {Sfx, UI, CarEngine}) SoundManager::SetVolume(type, volume);
}

void PausePopup::OnChangeMusicVolume(float volume) {
  SoundManager::SetSavedMusicVolume(volume);
  SoundManager::SetVolume(SoundManager::SoundType::Music, volume);
}

void PausePopup::Describe(FieldTable& table) {
  table.Priority(1);  // It fills views below it, which have to be created first.
  table.Field("view", &PausePopup::view);
}

}  // namespace zr
