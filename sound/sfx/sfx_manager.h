#pragma once

#include <map>
#include <vector>

#include "platform/sound/audio_source.h"
#include "sound/sfx/sfx_type.h"
#include "sound/sound_singleton.h"

namespace zr {

class SFXAudioSourcePool;

struct SFXClip {
  std::shared_ptr<SoundData> clip;
  float volume = 1, pitch = 1;

  static void Describe(FieldTable& table);
};

struct SFXAudioSettings {
  SFXType type = SFXType::None;
  std::vector<SFXClip> audioClips;
  AudioMixerGroup audioMixerGroup;
  int maxOneTypeSFX = 0;  // how many sources of this kind may be listed at once
  Ref<AudioSource> audioSourceSettings;
  int lastPlayed = 0;  // index of a clip

  static void Describe(FieldTable& table);
};

// Keeps the settings and the playing sources of each kind of effect that goes through audio sources. The game's own
// sounds are events (sound_event.h), so nothing starts an effect here.
class SFXManager : public SoundSingleton<SFXManager> {
 public:
  // --- settings ---
  Ref<SFXAudioSourcePool> audioSourcesPool, audioSourcesPoolPitched;
  std::vector<SFXAudioSettings> audioSettings;

  const SFXAudioSettings* SettingsOf(SFXType type) const;  // null for a kind without clips
  std::vector<Ref<AudioSource>>& SourcesOf(SFXType type) { return _audioSourcesBySfx[type]; }
  void ReleaseLastSfx(SFXType type, const SFXAudioSettings& settings);  // when the kind is over its cap

  void OnCreated() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::map<SFXType, SFXAudioSettings> _audioSettingsByType;
  std::map<SFXType, std::vector<Ref<AudioSource>>> _audioSourcesBySfx;
};

}  // namespace zr
