/*
 * Plays clips from components, with a volume that may pass through a mixer whose groups glide
 * between snapshots. A source holds one voice, which Play starts or resumes. The late hook then
 * hands it the current volume, pitch and listener pause each frame, which is how mixer changes and
 * SetListenerPaused reach a sound that is already playing.
 */
#include "platform/sound/audio_source.h"

#include <algorithm>
#include <utility>

#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/sound/audio_engine.h"

namespace zr {
namespace {

struct ListenerPause {
  bool isSet = false;
};

float DecibelsOf(const std::map<std::string, float>& levels, const std::string& name) {
  const auto found = levels.find(name);
  return found == levels.end() ? 0 : found->second;
}

}  // namespace

void AudioMixer::TransitionTo(std::string_view snapshot, float seconds) {
  const auto target = std::ranges::find(snapshots, snapshot, &Snapshot::name);
  if (target == snapshots.end())
    throw std::invalid_argument(Format("{0} has no snapshot {1}", path, snapshot));
  // Reads the running transition before its maps are replaced, so that the new one starts from the
  // current levels: halfway from 0 to -20 dB, that is -10. Groups that the new snapshot doesn't
  // name stay in `_from` and glide to 0 dB.
  Levels now;
  for (const Levels* levels : {&_from, &_to})
    for (const auto& [group, level] : *levels) now[group] = SnapshotLevel(group);
  _from = std::move(now);
  _to.clear();
  for (const SoundParameter& level : target->levels) _to[level.name] = level.value;
  _transitionStart = Time::RealNow();
  _transitionEnd = _transitionStart + seconds;
}

float AudioMixer::SnapshotLevel(const std::string& group) const {
  const double now = Time::RealNow();
  // A transition of 0 seconds has equal ends, and the first test keeps it from dividing by 0.
  const double share =
      now >= _transitionEnd ? 1 : (now - _transitionStart) / (_transitionEnd - _transitionStart);
  return Lerp(DecibelsOf(_from, group), DecibelsOf(_to, group), static_cast<float>(share));
}

float AudioMixer::GetFloat(const std::string& parameter) const { return DecibelsOf(_exposed, parameter); }

float AudioMixer::Volume(const std::string& group) const {
  const float decibels = SnapshotLevel(group) + GetFloat(group);
  // Decibels add up and then become a factor: -14 and 8 give -6 dB, about 0.5, and a bus at 0.5
  // makes that 0.25.
  return decibels <= silence ? 0 : std::pow(10.0f, decibels / 20) * AudioEngine::BusVolume(bus);
}

void AudioMixer::Snapshot::Describe(FieldTable& table) {
  table.Field("name", &Snapshot::name).Field("levels", &Snapshot::levels);
}

void AudioMixer::Describe(FieldTable& table) {
  table.Field("snapshots", &AudioMixer::snapshots).Field("bus", &AudioMixer::bus);
}
template struct Registered<AudioMixer>;

void AudioMixerGroup::Describe(FieldTable& table) {
  table.Field("mixer", &AudioMixerGroup::mixer).Field("name", &AudioMixerGroup::name);
}

void AudioSource::SetListenerPaused(bool paused) { WorldState<ListenerPause>().isSet = paused; }

bool AudioSource::IsListenerPaused() { return WorldState<ListenerPause>().isSet; }

void AudioSource::Play() {
  if (!IsActiveAndEnabled()) return;
  // A paused voice is kept and resumed. Otherwise a new one starts at `_start`, which is reset so
  // that the Play after it begins at 0.
  if (!std::exchange(_isPaused, false)) {
    Sounds::Stop(_voice);
    _voice = Sounds::Play(
        clip, {.volume = OutputVolume(), .pitch = pitch, .loop = loop, .start = std::exchange(_start, 0)});
  }
  Sounds::SetPaused(_voice, IsListenerPaused());
}

void AudioSource::Pause() {
  _isPaused = Sounds::IsPlaying(_voice);
  Sounds::SetPaused(_voice, true);
}

void AudioSource::Stop() {
  Sounds::Stop(std::exchange(_voice, {}));
  _isPaused = false;
}

float AudioSource::PlayPosition() const {
  if (Sounds::IsPlaying(_voice)) return Sounds::PlayPosition(_voice);
  // A voice that ran out keeps its handle, so the clip's length is returned. Stop clears the
  // handle, and the answer is then where the next Play will begin.
  return _voice != Voice() && clip ? clip->Seconds() : _start;
}

void AudioSource::SetPlayPosition(float seconds) {
  const bool wasPlaying = IsPlaying();
  Stop();
  _start = seconds;
  if (wasPlaying) Play();
}

float AudioSource::OutputVolume() const {
  return Clamp01(volume) *
         (output.mixer ? output.mixer->Volume(output.name) : AudioEngine::SourceBusVolume());
}

void AudioSource::OnEnabled() {
  if (playOnEnable) Play();
}

void AudioSource::OnLateFrame() {
  if (!IsPlaying()) return;
  Sounds::SetVolume(_voice, OutputVolume());
  Sounds::SetPitch(_voice, pitch);
  Sounds::SetPaused(_voice, IsListenerPaused());
}

void AudioSource::Describe(FieldTable& table) {
  table.Field("clip", &AudioSource::clip).Field("output", &AudioSource::output);
  table.Field("volume", &AudioSource::volume).Field("pitch", &AudioSource::pitch);
  table.Field("loop", &AudioSource::loop).Field("playOnEnable", &AudioSource::playOnEnable);
}
template struct Registered<AudioSource>;

}  // namespace zr
