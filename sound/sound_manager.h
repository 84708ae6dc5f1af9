#pragma once

#include <string_view>

#include "platform/scene/object.h"

namespace zr {

// The volume groups, the mute requests and the global game parameters of the audio engine. Everything here may be
// called on the race server and in tests, where nothing is heard.
class SoundManager {
 public:
  enum class SoundType { Music, Sfx, CarEngine, UI };

  // Volumes run from 0 (silent) to 1.
  static void SetVolume(SoundType type, float volume);
  static float GetVolume(SoundType type);
  // The player's choice, kept in the preferences. The sound volume is that of Sfx, CarEngine and UI.
  static float SavedSoundVolume();
  static void SetSavedSoundVolume(float volume);
  static float SavedMusicVolume();
  static void SetSavedMusicVolume(float volume);

  // The game is silent while at least one living owner asks for it.
  static void SetMute(bool mute, Ref<SceneObject> owner);
  static bool IsMute();

  static float GetGlobalValue(std::string_view parameter);
  static void SetGlobalValue(std::string_view parameter, float value);
  // Posts on the shared sound object when no object is given.
  static void PostTrigger(std::string_view trigger, Ref<SceneObject> object = {});
};

}  // namespace zr
