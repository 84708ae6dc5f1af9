#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/sound/sound.h"
#include "platform/sound/sound_bank.h"

namespace zr {

// Sets the levels of groups of audio sources. A group's level in decibels is that of the current snapshot plus the
// exposed parameter of the group's name. Transitions run on real time.
class AudioMixer : public Asset {
 public:
  struct Snapshot {
    std::string name;
    std::vector<SoundParameter> levels;  // decibels by group; 0 for a group that isn't named

    static void Describe(FieldTable& table);
  };

  static constexpr float silence = -80;  // decibels

  std::vector<Snapshot> snapshots;
  std::string bus;  // of the audio engine, whose volume applies to all groups

  void TransitionTo(std::string_view snapshot, float seconds);  // throws for an unknown one
  void SetFloat(const std::string& parameter, float decibels) { _exposed[parameter] = decibels; }
  float GetFloat(const std::string& parameter) const;
  float Volume(const std::string& group) const;  // as a factor

  static void Describe(FieldTable& table);

 private:
  using Levels = std::map<std::string, float>;

  float SnapshotLevel(const std::string& group) const;

  Levels _exposed, _from, _to;
  double _transitionStart = 0, _transitionEnd = 0;  // real seconds
};

struct AudioMixerGroup {
  std::shared_ptr<AudioMixer> mixer;
  std::string name;

  static void Describe(FieldTable& table);
};

// Plays one clip, for sounds whose volume, pitch and position in the clip the game drives itself. The members may be
// changed at any time. Disabling it stops the clip.
class AudioSource : public Component {
 public:
  std::shared_ptr<SoundData> clip;
  AudioMixerGroup output;  // without a mixer it plays into the project's `sourceBus`
  float volume = 1, pitch = 1;
  bool loop = false;
  bool playOnEnable = false;

  // Holds every audio source where it is, on top of its own pause. The audio engine's events go on.
  static void SetListenerPaused(bool paused);
  static bool IsListenerPaused();

  void Play();  // goes on after a pause, and otherwise starts anew
  void Pause();
  void Stop();
  bool IsPlaying() const { return !_isPaused && Sounds::IsPlaying(_voice); }
  float PlayPosition() const;  // seconds; the clip's length once it has played to its end
  void SetPlayPosition(float seconds);

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override { Stop(); }
  static void Describe(FieldTable& table);

 private:
  float OutputVolume() const;

  Voice _voice;
  float _start = 0;  // seconds at which the next Play begins
  bool _isPaused = false;
};

}  // namespace zr
