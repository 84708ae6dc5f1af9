#pragma once

#include "platform/scene/routine.h"

namespace zr {

class AudioSource;

// Fades of audio sources over scaled time, for the caller to run. Stop one before starting another on the same source.
struct AudioFade {
  // Takes `seconds`, then pauses the source and gives it its old volume back.
  static Routine FadeOut(Ref<AudioSource> source, float seconds);
  // Starts the source at volume 0 and raises it by a fifth in `seconds`, up to 1.
  static Routine FadeIn(Ref<AudioSource> source, float seconds);
};

}  // namespace zr
