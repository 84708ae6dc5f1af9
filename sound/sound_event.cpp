#include "sound/sound_event.h"

namespace zr {

// There is no event engine yet, so every post is refused and the events stay idle.
void SoundEvent::Play(Ref<SceneObject>) {}
void CarSoundEvent::Play(Component&, bool, Ref<SceneObject>) {}
void SoundEventBase::Pause() {}
void SoundEventBase::Resume() {}
void SoundEventBase::SetRTPC(std::string_view, float) {}
void SoundEventBase::SetRTPCValue(std::string_view, float, Ref<SceneObject>) {}

void SoundEventBase::Stop() { ForceStop(); }

void SoundEventBase::ForceStop() {
  _soundID = 0;
  _isPaused = false;
}

void SoundEvent::SetActive(bool active, Ref<SceneObject> object) {
  if (active && !IsPlaying()) Play(object);
  if (!active && IsPlaying()) Stop();
}

void SoundEventBase::Describe(FieldTable& table) { table.Field("eventName", &SoundEventBase::_eventName); }

void CarSoundEvent::Describe(FieldTable& table) {
  SoundEventBase::Describe(table);
  table.Field("onlyForHuman", &CarSoundEvent::onlyForHuman);
}

}  // namespace zr
