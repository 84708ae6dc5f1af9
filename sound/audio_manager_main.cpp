/*
 * Moves the audio mixer between its snapshots and maps volumes of 0..1 onto decibels. On creation
 * the component puts itself in the world state and subscribes to the time scale, which from then
 * on drives the snapshot along with direct calls. Both routes end in SetSnapshotType, which
 * remembers what to return to after a pause.
 */
#include "sound/audio_manager_main.h"

#include <algorithm>

#include "foundation/time/slomo_manager.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/sound/audio_source.h"

namespace zr {
namespace {

struct LastAudioManager {
  Ref<AudioManagerMain> manager;
};

}  // namespace

Ref<AudioManagerMain> AudioManagerMain::Instance() { return WorldState<LastAudioManager>().manager; }

void AudioManagerMain::SetSnapshotType(AudioSnapShotType type, float seconds) {
  const auto entry = std::ranges::find(snapshotByType, type, &SnapshotByType::type);
  // Throws before the mixer or the remembered state is touched, so a failed switch leaves both as
  // they were.
  if (entry == snapshotByType.end())
    throw std::invalid_argument(Format("Haven't snapshot for type {0}", type));
  audioMixer->TransitionTo(entry->snapshot, seconds);
  _isPaused = type == AudioSnapShotType::RaceOnPause;
  // The pause is never remembered, or leaving it would lead back into it.
  if (!_isPaused) _prevShotType = type;
}

void AudioManagerMain::OnSetTimeScale(float scale) {
  // Slow motion such as 0.3 counts as running and applies the remembered snapshot again.
  SetSnapshotType(scale <= 0 ? AudioSnapShotType::RaceOnPause : _prevShotType, pauseTransition);
}

float AudioManagerMain::GetVolume(const std::string& parameter) const {
  return InverseLerp(minVolume, maxVolume, audioMixer->GetFloat(parameter));
}

void AudioManagerMain::SetVolume(const std::string& parameter, float volume) {
  // With the default range 0.5 becomes -20 dB, and GetVolume turns that back into 0.5. Zero needs
  // its own case, since Lerp would give -40 dB, which is quiet but not silent.
  audioMixer->SetFloat(parameter, volume <= 0 ? AudioMixer::silence : Lerp(minVolume, maxVolume, volume));
}

void AudioManagerMain::OnCreated() {
  WorldState<LastAudioManager>().manager = this;
  SloMoManager::onSetTimeScale.Add(this, &AudioManagerMain::OnSetTimeScale);
}

void AudioManagerMain::OnLateFrame() {
  if (_targetTransform) Object().SetPose(_targetTransform->Position(), _targetTransform->Rotation());
}

// The mixer outlives a race that is left from its pause.
void AudioManagerMain::OnDestroyed() {
  if (_isPaused) SetSnapshotType(_prevShotType, pauseTransition);
}

void AudioManagerMain::SnapshotByType::Describe(FieldTable& table) {
  table.Field("type", &SnapshotByType::type).Field("snapshot", &SnapshotByType::snapshot);
}

void AudioManagerMain::Describe(FieldTable& table) {
  table.Field("targetTransform", &AudioManagerMain::_targetTransform);
  table.Field("audioMixer", &AudioManagerMain::audioMixer);
  table.Field("minVolume", &AudioManagerMain::minVolume).Field("maxVolume", &AudioManagerMain::maxVolume);
  table.Field("snapshotByType", &AudioManagerMain::snapshotByType);
}
template struct Registered<AudioManagerMain>;

void AudioManagerInstantiator::Describe(FieldTable& table) {
  table.Field("audioManagerPrefab", &AudioManagerInstantiator::audioManagerPrefab);
}
template struct Registered<AudioManagerInstantiator>;

}  // namespace zr
