#pragma once

#include <map>
#include <vector>

#include "platform/sound/audio_source.h"
#include "sound/sound_singleton.h"

namespace zr {

class MusicAudioSourcePool;

enum class AmbientSoundType { None, City, Park };

struct AudioClipWithStartTime {
  std::shared_ptr<SoundData> audioClip;
  std::vector<float> startSeconds;  // the offsets at which it may begin

  static void Describe(FieldTable& table);
};

struct AmbientSoundSettings {
  AmbientSoundType type = AmbientSoundType::None;
  AudioMixerGroup audioMixerGroup;
  std::vector<AudioClipWithStartTime> clips;

  static void Describe(FieldTable& table);
};

// Plays the background of the track's zones. Each kind plays a random clip from a random offset, and shortly before
// that ends cross-fades to another of its clips.
class AmbientSoundsManager : public SoundSingleton<AmbientSoundsManager> {
 public:
  static constexpr float defaultFadeInTime = 0.15f, defaultFadeOutTime = 0.15f;  // seconds

  // --- settings ---
  Ref<MusicAudioSourcePool> audioSourcesPool;
  std::vector<AmbientSoundSettings> soundSettings;
  float secondsBeforEndTrackToSelectNext = 0.3f;

  void Play(AmbientSoundType type, float fadeInTime = defaultFadeInTime);
  void Stop(AmbientSoundType type, float fadeOutTime = defaultFadeOutTime);
  Ref<AudioSource> ActiveSource(AmbientSoundType type) const;

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void PlayClip(AmbientSoundType type, const std::shared_ptr<SoundData>& toAvoid, float fadeInTime);
  void FadeIn(AudioSource& source, float seconds);
  void FadeOut(AudioSource& source, float seconds);
  Routine FadeOutAndRelease(Ref<AudioSource> source, float seconds);
  void ReclaimEndedSources();

  std::map<AmbientSoundType, AmbientSoundSettings> _soundSettingsByType;
  std::map<AmbientSoundType, Ref<AudioSource>> _activeSounds;
  std::map<const AudioSource*, Routine> _fadesIn, _fadesOut;  // the last one of each source, running or not
};

}  // namespace zr
