#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "platform/maths/maths.h"

namespace zr {

class SoundData;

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
  float start = 0;          // seconds into the sound
};

// The audio device and its voices. Silent without a device: voices then end after the time they would last. Game code
// plays through AudioEngine or AudioSource, which know the volume settings.
class Sounds {
 public:
  // On the default audio device; stays silent when there is none. One that is lost later is replaced, and what plays goes on.
  static void Open();
  // Mixes into memory in place of a device, each frame as much as that frame lasts.
  static void OpenRecorder();
  static SoundData TakeRecording();  // what has been mixed since the last call
  static void Close();

  static Voice Play(std::string_view name, const SoundSettings& settings = {});  // content/sounds/<name>
  static Voice Play(std::shared_ptr<SoundData> data, const SoundSettings& settings = {});
  static void Stop(Voice voice);
  static bool IsPlaying(Voice voice);      // also while it is paused
  static float PlayPosition(Voice voice);  // seconds into the sound
  static void SetPaused(Voice voice, bool paused);
  static void SetVolume(Voice voice, float volume);
  static void SetPitch(Voice voice, float pitch);
  static void SetPosition(Voice voice, const Vec3& position);

  static void SetListener(const Vec3& position, const Quat& rotation);
  static void SetPaused(
      bool paused);  // all voices, on top of their own pause; short sounds don't start meanwhile
  static bool IsPaused();
};

}  // namespace zr
