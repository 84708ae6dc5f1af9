/*
 * Keeps at most one current audio source per kind of ambience in `_activeSounds`. `Play`, and
 * `OnFrame` when a clip nears its end, go through `PlayClip`, which picks a clip, takes a source
 * from the pool, fades it in and records it. `Stop` and the handover in `OnFrame` fade the old
 * source out in a routine that then gives it back to the pool. `OnCreated` has to run first, since
 * `PlayClip` finds its settings in the map built there.
 */
#include "audio/track/ambient_sounds_manager.h"

#include <algorithm>
#include <random>
#include <ranges>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "sound/audio_fade.h"
#include "sound/sfx/audio_source_pools.h"

namespace zr {
namespace {

// Apart from the shared source, so that a race takes the same course whether or not it is heard.
struct AmbientRandom {
  Random random{std::random_device()()};
};

// The list must not be empty, as the index is used unchecked. The result refers into `choices` and
// is valid only as long as that list.
template <class T>
const T& AnyOf(const std::vector<T>& choices) {
  return choices[static_cast<size_t>(
      WorldState<AmbientRandom>().random.Range(0, static_cast<int>(choices.size())))];
}

}  // namespace

void AmbientSoundsManager::OnCreated() {
  // The first entry of a type wins. Entries without clips are left out, so `PlayClip` reports
  // their type as unknown instead of choosing from an empty list. The map holds copies: later
  // changes to `soundSettings` have no effect.
  for (const AmbientSoundSettings& settings : soundSettings)
    if (!settings.clips.empty() && !_soundSettingsByType.emplace(settings.type, settings).second)
      LogError("Ambient sounds settings contains duplicate for type {0}. Please remove duplicates",
               settings.type);
}

Ref<AudioSource> AmbientSoundsManager::ActiveSource(AmbientSoundType type) const {
  const auto found = _activeSounds.find(type);
  return found == _activeSounds.end() ? nullptr : found->second;
}

void AmbientSoundsManager::Play(AmbientSoundType type, float fadeInTime) {
  PlayClip(type, nullptr, fadeInTime);
}

// The type is forgotten at once, while the fade routine keeps its own reference to the source. A
// `Play` during the fade therefore doesn't wait for it.
void AmbientSoundsManager::Stop(AmbientSoundType type, float fadeOutTime) {
  if (Ref<AudioSource> source = ActiveSource(type)) FadeOut(*source, fadeOutTime);
  _activeSounds.erase(type);
}

void AmbientSoundsManager::PlayClip(AmbientSoundType type, const std::shared_ptr<SoundData>& toAvoid,
                                    float fadeInTime) {
  if (type == AmbientSoundType::None) return;
  const auto found = _soundSettingsByType.find(type);
  if (found == _soundSettingsByType.end()) return LogError("There are no ambient sounds of type {0}", type);
  const AmbientSoundSettings& settings = found->second;
  std::vector<AudioClipWithStartTime> others = settings.clips;
  // A kind with a single clip has nothing left here, so the choice falls back to the full list and
  // the clip follows itself.
  std::erase_if(others, [&](const AudioClipWithStartTime& entry) { return entry.audioClip == toAvoid; });
  const AudioClipWithStartTime& entry = AnyOf(others.empty() ? settings.clips : others);

  AudioSource& source = audioSourcesPool->GetSource();
  source.loop = false;
  source.output = settings.audioMixerGroup;
  source.clip = entry.audioClip;
  source.SetPlayPosition(entry.startSeconds.empty() ? 0 : AnyOf(entry.startSeconds));
  FadeIn(source, fadeInTime);
  // Replaces an earlier source of this type without fading it; `ReclaimEndedSources` collects that
  // one once it has ended.
  _activeSounds[type] = source;
}

void AmbientSoundsManager::FadeIn(AudioSource& source, float seconds) {
  if (_fadesIn[&source].IsRunning()) return LogWarning("Audio source allready fadein");
  // Stopping the fade-out also cancels the release at its end, which would otherwise return the
  // source to the pool while it plays again.
  if (_fadesOut[&source].IsRunning()) {
    _fadesOut[&source].Stop();
    source.Pause();
    source.volume = 0;
  }
  _fadesIn[&source] = StartRoutine(AudioFade::FadeIn(source, seconds));
}

void AmbientSoundsManager::FadeOut(AudioSource& source, float seconds) {
  // The fade under way keeps its own duration; the new `seconds` is ignored.
  if (_fadesOut[&source].IsRunning()) return LogWarning("Audio source allready fadeout");
  if (_fadesIn[&source].IsRunning()) {
    source.Pause();
    source.volume = 1;
    _fadesIn[&source].Stop();
  }
  _fadesOut[&source] = StartRoutine(FadeOutAndRelease(source, seconds));
}

// It drives the fade by hand, so that stopping this routine stops the fade too.
Routine AmbientSoundsManager::FadeOutAndRelease(Ref<AudioSource> source, float seconds) {
  Routine fade = AudioFade::FadeOut(source, seconds);
  while (const std::optional<Wait> wait = fade.Advance()) co_await *wait;
  // Tested again because frames have passed since the fade began.
  if (source) audioSourcesPool->Release(*source);
}

void AmbientSoundsManager::OnFrame() {
  if (!audioSourcesPool) return;
  for (auto& [type, source] : _activeSounds) {
    if (!source || !source->clip) continue;
    // With the default of 0.3, a 60-second clip is handed over once its position exceeds 59.7,
    // which leaves room for the fade-out of 0.15 seconds.
    if (source->PlayPosition() <= source->clip->Seconds() - secondsBeforEndTrackToSelectNext) continue;
    const std::shared_ptr<SoundData> ending = source->clip;
    // The fade-out must come first: `source` refers to the map's slot, which `PlayClip`
    // overwrites. That slot exists already, so the loop's iterators stay valid.
    FadeOut(*source, defaultFadeOutTime);
    PlayClip(type, ending, defaultFadeInTime);
  }
  ReclaimEndedSources();
}

// A source that a newer one of its kind has displaced plays to its end with nobody watching it.
void AmbientSoundsManager::ReclaimEndedSources() {
  const std::vector<Ref<AudioSource>>& sources = audioSourcesPool->ActiveSources();
  // Sources that are fading out are skipped, because their own routine releases them. At most one
  // source is released per frame, after the search is over; others wait for the next frames.
  const auto ended = std::ranges::find_if(sources, [this](const Ref<AudioSource>& source) {
    return source && !source->IsPlaying() && !_fadesOut[source.Get()].IsRunning() &&
           std::ranges::count(std::views::values(_activeSounds), source) == 0;
  });
  if (ended == sources.end()) return;
  _fadesIn[ended->Get()].Stop();
  audioSourcesPool->Release(**ended);
}

void AudioClipWithStartTime::Describe(FieldTable& table) {
  table.Field("audioClip", &AudioClipWithStartTime::audioClip);
  table.Field("startSeconds", &AudioClipWithStartTime::startSeconds);
}

void AmbientSoundSettings::Describe(FieldTable& table) {
  table.Field("type", &AmbientSoundSettings::type).Field("clips", &AmbientSoundSettings::clips);
  table.Field("audioMixerGroup", &AmbientSoundSettings::audioMixerGroup);
}

void AmbientSoundsManager::Describe(FieldTable& table) {
  table.Field("audioSourcesPool", &AmbientSoundsManager::audioSourcesPool);
  table.Field("soundSettings", &AmbientSoundsManager::soundSettings);
  table.Field("secondsBeforEndTrackToSelectNext", &AmbientSoundsManager::secondsBeforEndTrackToSelectNext);
}
template struct Registered<AmbientSoundsManager>;

}  // namespace zr
