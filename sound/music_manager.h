#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "sound/sound_singleton.h"

namespace zr {

class MusicSettingsAsset;
class MusicTrack;

enum class MusicType { MenuTheme, RaceTheme, LoadingTheme };

// Plays one music track at a time, chosen by its kind, the race's scene and the running global event. The static
// functions do nothing without a manager, as on the race server.
class MusicManager : public SoundSingleton<MusicManager> {
 public:
  // --- settings ---
  std::shared_ptr<MusicSettingsAsset> musicSettings;
  std::vector<SceneName> scenesNoMusic;

  static void Switch(MusicType type);
  static void SwitchBackToMainTheme(bool /*restartMainTheme*/) { Switch(MusicType::MenuTheme); }
  static void StopMusic();
  static void RestartMusic();  // stops the track and switches to the last kind again

  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void SwitchTo(MusicType type);
  void SetupMusicTrack(MusicTrack* track);

  MusicTrack* _currentMusic = nullptr;  // lies in the settings
  std::optional<MusicType> _lastMusicType;
  bool _dontStartLoadingTheme = true;  // the program's first loading screen is silent
};

}  // namespace zr
