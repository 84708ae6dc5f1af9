/*
 * Both fades are coroutines that move the volume one step per frame and hold on to the source
 * across the waits. They keep no record of each other, so two on one source would both write its
 * volume.
 */
#include "sound/audio_fade.h"

#include "platform/core/time.h"
#include "platform/sound/audio_source.h"

namespace zr {

Routine AudioFade::FadeOut(Ref<AudioSource> source, float seconds) {
  const float startVolume = source->volume;
  while (source->volume > 0) {
    // The step is a share of the starting volume: from 0.5 over 2 seconds, a frame of 0.1 seconds
    // takes off 0.025. Zero or negative seconds silence the source in one step.
    source->volume = seconds > 0 ? std::max(source->volume - startVolume * Time::Delta() / seconds, 0.0f) : 0;
    co_await NextFrame();
    // The source may have been destroyed during the wait, so it is checked before the loop reads
    // it again.
    if (!source) co_return;
  }
  source->Pause();
  // Restored only after the pause, so the old volume isn't heard.
  source->volume = startVolume;
}

Routine AudioFade::FadeIn(Ref<AudioSource> source, float seconds) {
  // With seconds = 1 the volume gains 0.2 per second and needs 5 seconds to reach 1.
  constexpr float risePerFadeTime = 0.2f;
  source->volume = 0;
  source->Play();
  while (source && source->volume < 1) {
    source->volume =
        seconds > 0 ? std::min(source->volume + risePerFadeTime * Time::Delta() / seconds, 1.0f) : 1;
    co_await NextFrame();
  }
}

}  // namespace zr
