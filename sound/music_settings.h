#pragma once

#include <string>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "platform/content/resources.h"
#include "schema/enumerations/common.h"
#include "sound/sound_event.h"

namespace zr {

enum class MusicType;

// One music event and the bank that holds it. Only one music bank is loaded at a time. A track holds its playing
// instance, so it is used where it lies in the settings and never copied.
class MusicTrack {
 public:
  static constexpr float timeoutUnloadSoundBank = 1.5f;  // real seconds in which the old music fades out

  explicit MusicTrack(std::string name = {}, bool pauseResume = false)
      : track(std::move(name)), pauseResume(pauseResume) {}

  SoundEvent track;
  bool pauseResume;       // it is paused instead of stopped, and later goes on from there
  std::string soundBank;  // empty: it plays from banks that are loaded elsewhere

  bool IsEmpty() const { return track.EventName().empty(); }
  void Play();  // cancels any track's play that still waits for its bank
  void Stop();
  static void UnloadCurrentSoundBank();

  static void Describe(FieldTable& table);

 private:
  Routine LoadBankAndPlay();
};

// The track of each kind of music, of each race scene and of each global event.
class MusicSettingsAsset : public Asset {
 public:
  struct RaceMusic {
    SceneName scene = SceneName::NY_BIG;
    MusicTrack music;

    static void Describe(FieldTable& table);
  };
  struct GlobalEventMusic {
    schema::UniqueEvent globalEvent = schema::UniqueEvent::None;
    MusicTrack menuMusic, raceMusic;  // either may be empty

    static void Describe(FieldTable& table);
  };

  MusicTrack menuMusic{"music_menu", true};
  MusicTrack defaultRaceMusic{"Music_Track_New_York", false};
  std::vector<RaceMusic> raceMusics;
  std::vector<GlobalEventMusic> globalEventMusics;

  MusicTrack* GetMusicTrack(MusicType type);             // null, and logged, for an unknown kind
  MusicTrack* GetMusicTrackGlobalEvent(MusicType type);  // null when no event has music of that kind

  static void Describe(FieldTable& table);
};

}  // namespace zr
