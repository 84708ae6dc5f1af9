/*
 * Plays and stops sounds on component and pointer occasions. The handlers pass their occasion to
 * Handle, which compares it with the two configured ones and starts through a virtual method, so
 * the interface variant can refuse. The velocity component only feeds a parameter to the sound
 * beside it.
 */
#include "sound/components/sound_event_mono.h"

#include <algorithm>
#include <utility>

#include "platform/core/time.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {

void SoundEventMono::Handle(TypeEvent occasion) {
  if (occasion == startEvent) StartSound();
  if (occasion == stopEvent) sound.Stop();
}

void SoundEventMono::Describe(FieldTable& table) {
  table.Field("startEvent", &SoundEventMono::startEvent).Field("stopEvent", &SoundEventMono::stopEvent);
  table.Field("sound", &SoundEventMono::sound);
}
template struct Registered<SoundEventMono>;

void SoundEventUI::StartSound() {
  if (!globalEvents.empty()) {
    const auto visible = Upward<GlobalEventSounds>::Get().FirstVisibleEvent();
    // With one event listed, another visible event lets the sound play, while the listed one or
    // none at all keeps it silent.
    if (!visible || std::ranges::count(globalEvents, *visible) > 0) return;
  }
  SoundEventMono::StartSound();
}

void SoundEventUI::Describe(FieldTable& table) {
  SoundEventMono::Describe(table);
  table.Field("globalEvents", &SoundEventUI::globalEvents);
}
template struct Registered<SoundEventUI>;

void SoundParamVelocity::OnStarted() {
  _lastPos = Object().Position();
  _sound = Get<SoundEventMono>();
}

void SoundParamVelocity::OnFrame() {
  const Vec3 position = Object().Position();
  _velocity = Distance(position, std::exchange(_lastPos, position)) /
              std::max(Time::Delta(), std::numeric_limits<float>::epsilon());
  if (_sound) _sound->sound.SetRTPC(paramName, _velocity);
}

void SoundParamVelocity::Describe(FieldTable& table) {
  table.Field("paramName", &SoundParamVelocity::paramName);
}
template struct Registered<SoundParamVelocity>;

}  // namespace zr
