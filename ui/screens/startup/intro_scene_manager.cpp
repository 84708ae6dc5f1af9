/*
 * Passes the start-up on to the next scene or to the tutorial race, with an optional film before
 * it. OnCreated goes on at once, while PlayVideo starts the film, whose end, error or skipping
 * leads to LoadNextScene as well. The listener is paused there and released in OnDestroyed.
 */
#include "ui/screens/startup/intro_scene_manager.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/animation/animator.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/drawing/video_player.h"
#include "platform/input/input.h"
#include "platform/sound/audio_source.h"
#include "race/car/input/car_input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/modes/tutorial_races.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "services/events/first_run/analytic_event_intro.h"
#include "sound/sound_manager.h"
#include "ui/tutorial/scripted/race/intro_steps.h"

namespace zr {

void IntroSceneManager::LoadNextScene() {
  AudioSource::SetListenerPaused(true);
  SoundManager::SetMute(false, Object());
  if (videoPlayer) videoPlayer->Stop();
  // The finish decides, not the launch. A player who left during the first race has
  // Step1LaunchFirstRace complete but not Step2ReachFinish, and so gets the race again.
  if (!Tutorial().EnableTutorial() || Tutorial().IsStepComplete(TutorialStepName::Step2ReachFinish)) {
    LoadingSceneManager::StartLoading(nextScene);
    return;
  }
  LogInfo("IntroSceneManager_LoadTutorialScene_{0}", TutorialStep1LaunchFirstRace::needLoadScene);
  AnalyticEventFtueFunnel::FireEvent(AnalyticEventFtueFunnel::Step::TutorialRaceLoading);
  Tutorial().CompleteStep(TutorialStepName::Step1LaunchFirstRace);
  LoadingSceneManager::StartGame(LoadingSceneManager::TypeHandle::Local,
                                 TutorialStep1LaunchFirstRace::needLoadScene);
  RaceEndController::SetTargetEvent(Upward<TutorialRaces>::Get().IntroRace());
  // The lessons point at the buttons, and the pause menu would lead out of them.
  InputManager::SetCurrentInputType(InputType::InputD);
  RaceEndController::GetAdditionalRaceSettings().isTutorial = true;
}

void IntroSceneManager::PlayVideo() {
  videoPlayer->onEnd.Add(this, [this] {
    LogInfo("Video success!");
    OnVideoEnd();
  });
  videoPlayer->onError.Add(this, &IntroSceneManager::OnVideoError);
  Application::onFocusChanged.Add(this, &IntroSceneManager::OnFocusChanged);
  videoPlayer->Play();
  StartRoutine(SkipOnTouch());
}

Routine IntroSceneManager::SkipOnTouch() {
  // With the default of 1, a tap that is over after half a second is ignored.
  co_await Seconds(showBeforeSkip);
  while (videoPlayer->IsPlaying() && Input::Touches().empty()) co_await NextFrame();
  // The film has stopped by itself, so its own handlers go on from here; continuing would report
  // the end twice.
  if (!videoPlayer->IsPlaying()) co_return;
  // Must be set before OnVideoEnd, which reads it to report a skip or a complete viewing.
  _wasSkipped = true;
  LogInfo("Skip video!");
  videoPlayer->Stop();
  OnVideoEnd();
}

void IntroSceneManager::OnVideoEnd() {
  using Choice = AnalyticEventIntro::PlayerChoice;
  AnalyticEventIntro::LogEvent(AnalyticEventIntro::Type::End, _wasSkipped ? Choice::Skip : Choice::Complete);
  // Without a profile the showing isn't recorded, but the start-up still goes on.
  if (Ref<Profile> profile = Profile::Instance()) {
    Profile::Client().wasShowedIntro = true;
    profile->SaveProfile();
  }
  LoadNextScene();
}

void IntroSceneManager::OnVideoError(const std::string& message) {
  LogError("Video is failed! {0}", message);
  // A failed film is neither reported as ended nor marked as shown in the profile.
  LoadNextScene();
}

void IntroSceneManager::OnFocusChanged(bool hasFocus) {
  videoPlayer->SetPaused(!hasFocus);
  if (!audioPlayer || !audioPlayer->IsEnabled()) return;
  if (!hasFocus) return audioPlayer->Pause();
  // Separate sound is put at the film's position before it resumes, so the two stay together: a
  // film at 12.5 seconds restarts its sound at 12.5.
  audioPlayer->SetPlayPosition(videoPlayer->Time());
  audioPlayer->Play();
}

void IntroSceneManager::OnFrame() {
  // The timeline takes its time from the film instead of counting frames, so it halts when the
  // film is paused.
  if (videoPlayer && timeline && timeline->IsEnabled()) timeline->SetTime(videoPlayer->Time());
}

void IntroSceneManager::OnDestroyed() {
  // Nothing else lifts the pause, and it would keep the ambience silent for the rest of the game.
  AudioSource::SetListenerPaused(false);
  SoundManager::SetMute(false, Object());
  // Covers a scene that is left while the film is still running.
  if (videoPlayer) videoPlayer->Stop();
}

void IntroSceneManager::Describe(FieldTable& table) {
  table.Field("nextScene", &IntroSceneManager::nextScene);
  table.Field("videoPlayer", &IntroSceneManager::videoPlayer).Field("timeline", &IntroSceneManager::timeline);
  table.Field("audioPlayer", &IntroSceneManager::audioPlayer);
  table.Field("showBeforeSkip", &IntroSceneManager::showBeforeSkip);
}
template struct Registered<IntroSceneManager>;

}  // namespace zr
