#pragma once

#include <string_view>

#include "sound/sound_singleton.h"

namespace zr {

class AudioListener;

// Owns the process-wide side of the audio engine: the volume groups, the mute requests, the global game parameters and
// the shared sound object. Its children start the engine, load the banks and listen. The static functions may also be
// called on the race server and in tests, where nothing is heard.
class SoundManager : public SoundSingleton<SoundManager> {
 public:
  enum class SoundType { Music, Sfx, CarEngine, UI };

  static constexpr float defaultVolume = 0.7f;

  // --- settings ---
  float startSfxVolume = defaultVolume, startMusicVolume = defaultVolume;  // while nothing is saved
  Ref<AudioListener> mainListener;

  // Volumes run from 0 (silent) to 1.
  static void SetVolume(SoundType type, float volume);
  static float GetVolume(SoundType type);

  // The player's choice, kept in the preferences. The sound volume is that of Sfx, CarEngine and UI.
  static float SavedSoundVolume();
  static void SetSavedSoundVolume(float volume);
  static float SavedMusicVolume();
  static void SetSavedMusicVolume(float volume);

  // The game is silent while at least one owner asks for it. An owner that is destroyed stops asking.
  static void SetMute(bool mute, Ref<SceneObject> owner);
  static bool IsMute();
  static void SetIsMute(bool mute);  // whatever the owners ask, until the next of them comes or goes

  // The time scale as the engine knows it. The manager keeps it in step with the game's.
  static float TimeScaleValue();
  static void SetTimeScaleValue(float scale);

  static float GetGlobalValue(std::string_view parameter);  // 0 while the engine is not initialised
  static void SetGlobalValue(std::string_view parameter, float value);

  // Posts on the shared sound object when no object is given.
  static void PostTrigger(std::string_view trigger, Ref<SceneObject> object = {});
  static Ref<SceneObject> SharedSoundObject();

  void Init() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Routine RestoreVolumes();
};

// Moves its object, which carries the listener, with the camera through which the player sees the scene.
class ListenerFollowsCamera : public Component {
 public:
  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
