#pragma once

namespace zr {

enum class MusicType { MenuTheme, RaceTheme, LoadingTheme };

// Plays one music track at a time, chosen by its kind, the race's scene and the running global event. Everything here
// may be called on the race server and in tests, where nothing is heard.
class MusicManager {
 public:
  static void Switch(MusicType type);
  static void SwitchBackToMainTheme(bool /*restartMainTheme*/) { Switch(MusicType::MenuTheme); }
  static void StopMusic();
  static void RestartMusic();  // plays the last kind again from its beginning
};

}  // namespace zr
