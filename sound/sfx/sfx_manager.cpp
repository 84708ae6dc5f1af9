/*
 * Indexes the effect settings by kind and tracks the sources listed for each. The index is filled
 * once on creation, and the late frame drops sources that are gone or have stopped, so the cap is
 * measured against those still playing.
 */
#include "sound/sfx/sfx_manager.h"

#include "platform/core/log.h"
#include "sound/sfx/audio_source_pools.h"

namespace zr {

void SFXClip::Describe(FieldTable& table) {
  table.Field("clip", &SFXClip::clip).Field("volume", &SFXClip::volume).Field("pitch", &SFXClip::pitch);
}

void SFXAudioSettings::Describe(FieldTable& table) {
  table.Field("type", &SFXAudioSettings::type).Field("audioClips", &SFXAudioSettings::audioClips);
  table.Field("audioMixerGroup", &SFXAudioSettings::audioMixerGroup);
  table.Field("maxOneTypeSFX", &SFXAudioSettings::maxOneTypeSFX);
  table.Field("audioSourceSettings", &SFXAudioSettings::audioSourceSettings);
  table.Field("lastPlayed", &SFXAudioSettings::lastPlayed);
}

const SFXAudioSettings* SFXManager::SettingsOf(SFXType type) const {
  const auto found = _audioSettingsByType.find(type);
  return found == _audioSettingsByType.end() ? nullptr : &found->second;
}

void SFXManager::ReleaseLastSfx(SFXType type, const SFXAudioSettings& settings) {
  std::vector<Ref<AudioSource>>& sources = SourcesOf(type);
  // With a cap of 3 and four sources listed, the last one is stopped and removed. A single call
  // removes at most one.
  if (sources.empty() || std::ssize(sources) <= settings.maxOneTypeSFX) return;
  if (sources.back()) sources.back()->Stop();
  sources.pop_back();
}

void SFXManager::OnCreated() {
  for (const SFXAudioSettings& settings : audioSettings)
    if (!settings.audioClips.empty() && !_audioSettingsByType.emplace(settings.type, settings).second)
      LogError("SFX audio settings contains duplicate for type {0}. Please remove duplicates", settings.type);
}

void SFXManager::OnLateFrame() {
  for (auto& [type, sources] : _audioSourcesBySfx)
    std::erase_if(sources, [](const Ref<AudioSource>& source) { return !source || !source->IsPlaying(); });
}

void SFXManager::Describe(FieldTable& table) {
  table.Field("audioSourcesPool", &SFXManager::audioSourcesPool);
  table.Field("audioSourcesPoolPitched", &SFXManager::audioSourcesPoolPitched);
  table.Field("audioSettings", &SFXManager::audioSettings);
}
template struct Registered<SFXManager>;

}  // namespace zr
