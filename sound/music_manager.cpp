/*
 * Keeps at most one music track current and switches it by kind. The static functions forward to
 * the instance, and every change ends in SetupMusicTrack.
 */
#include "sound/music_manager.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/sound/audio_engine.h"
#include "sound/music_settings.h"

namespace zr {

void MusicManager::Switch(MusicType type) {
  if (Instance()) Instance()->SwitchTo(type);
}

void MusicManager::StopMusic() {
  if (Instance()) Instance()->SetupMusicTrack(nullptr);
}

void MusicManager::RestartMusic() {
  // Clears the current track first, or switching to the same one would be ignored.
  StopMusic();
  if (Instance() && Instance()->_lastMusicType) Switch(*Instance()->_lastMusicType);
}

void MusicManager::SwitchTo(MusicType type) {
  if (std::ranges::count(scenesNoMusic, LoadingSceneManager::LoadingScene()) > 0)
    return SetupMusicTrack(nullptr);
  // Loading music is refused until another kind has been requested in a scene that allows music.
  if (type == MusicType::LoadingTheme && _dontStartLoadingTheme) return;
  _dontStartLoadingTheme = false;
  SetupMusicTrack(musicSettings->GetMusicTrack(type));
  _lastMusicType = type;
}

void MusicManager::SetupMusicTrack(MusicTrack* track) {
  if (!AudioEngine::IsInitialized() || track == _currentMusic) return;
  // Stop must precede Play, since it cancels the pending start that all tracks share.
  if (_currentMusic) _currentMusic->Stop();
  if (track) track->Play();
  _currentMusic = track;
}

void MusicManager::OnDestroyed() {
  if (IsTheInstance()) MusicTrack::UnloadCurrentSoundBank();
  SoundSingleton::OnDestroyed();
}

void MusicManager::Describe(FieldTable& table) {
  table.Field("musicSettings", &MusicManager::musicSettings)
      .Field("scenesNoMusic", &MusicManager::scenesNoMusic);
}
template struct Registered<MusicManager>;

}  // namespace zr
