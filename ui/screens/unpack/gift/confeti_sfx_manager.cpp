/*
 * Ties a pulsing sound to a particle system on the same object: enabling reads the system's
 * duration and looping flag and starts a routine that alternates fades in and out.
 */
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/sound/audio_source.h"
#include "sound/audio_fade.h"

namespace zr {

// Lets a sound swell and fade again and again for as long as the confetti on its object falls.
class ConfetiSFXManager : public Component {
 public:
  void OnEnabled() override {
    const Ref<ParticleSystem> particles = Get<ParticleSystem>();
    if (!particles) return LogError("ConfetiSFXManager attach to component without ParticleSystem");
    StartRoutine(Swell(particles->duration, particles->looping));
  }

  static void Describe(FieldTable& table) {
    using T = ConfetiSFXManager;
    table.Field("fadeInSeconds", &T::_fadeInSeconds).Field("fadeOutSeconds", &T::_fadeOutSeconds);
    table.Field("audioSource", &T::_audioSource);
  }

 private:
  Routine Swell(float seconds, bool loops) {
    const double end = Time::Now() + seconds;
    _audioSource->Stop();
    // Starts from silence, so the first fade in has the full way to go.
    _audioSource->volume = 0;
    // The time is checked only between pulses, so the last one is never cut: with 3 s of confetti
    // and fades of 1 s each, the second pulse starts at 2 s and ends at about 4 s.
    while (loops || Time::Now() < end) {
      co_await AudioFade::FadeIn(_audioSource, _fadeInSeconds);
      co_await AudioFade::FadeOut(_audioSource, _fadeOutSeconds);
    }
  }

  float _fadeInSeconds = 1, _fadeOutSeconds = 1;
  Ref<AudioSource> _audioSource;
};

template struct Registered<ConfetiSFXManager>;

}  // namespace zr
