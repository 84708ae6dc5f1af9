#pragma once

#include <cstdint>
#include <string_view>

#include "platform/maths/maths.h"

namespace zr {

// A sound that plays. Plain to copy; harmless once the sound has ended.
struct Voice {
  uint32_t id = 0;
  bool operator==(const Voice&) const = default;
};

struct SoundSettings {
  float volume = 1;  // 0..1
  float pitch = 1;   // 2 is an octave up
  bool loop = false;
  bool positional = false;  // heard from `position`, else equally loud everywhere
  Vec3 position;            // metres
  float range = 60;         // metres at which it has faded away
  bool pausable = true;     // false: goes on while everything else is paused
};

// Plays content/sounds/<name>.ogg or .wav. Silent without a device: voices then end after the time they would last.
class Sounds {
 public:
  static void Open();  // on the default audio device; stays silent when there is none
  static void Close();

  static Voice Play(std::string_view name, const SoundSettings& settings = {});
  static void Stop(Voice voice);
  static bool IsPlaying(Voice voice);
  static void SetVolume(Voice voice, float volume);
  static void SetPitch(Voice voice, float pitch);
  static void SetPosition(Voice voice, const Vec3& position);

  static void SetListener(const Vec3& position, const Quat& rotation);
  static void SetMasterVolume(float volume);
  static void SetPaused(bool paused);  // all pausable voices
  static bool IsPaused();
};

}  // namespace zr
