/*
 * Links animator events to sounds by name, through one handler added at creation; the list is
 * searched anew at each event.
 */
#include "race/creatures/common/clip_sounds.h"

#include "platform/animation/animator.h"

namespace zr {

template struct Registered<ClipSounds>;

void ClipSounds::OnCreated() {
  Get<Animator>()->onEvent.Add(this, [this](const std::string& event) {
    // The search doesn't stop at a match, so sounds that share a name all play.
    for (SoundEvent& sound : sounds)
      if (sound.EventName() == event) sound.Play(Object());
  });
}

void ClipSounds::Describe(FieldTable& table) { table.Field("sounds", &ClipSounds::sounds); }

}  // namespace zr
