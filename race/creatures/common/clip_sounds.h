#pragma once

#include <vector>

#include "sound/sound_event.h"

namespace zr {

// Gives a creature's clips their voice: plays one of its sounds whenever the animator beside it reaches an event of that
// sound's name.
class ClipSounds : public Component {
 public:
  std::vector<SoundEvent> sounds;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
