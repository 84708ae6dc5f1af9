#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/scene/object.h"

namespace zr {

// A named sound with at most one playing instance. Components hold it as a field; the base name comes from the code or
// from the content, which wins. The engine's events are "Play_", "Stop_", "Pause_" and "Resume_" plus the base name.
class SoundEventBase {
 public:
  virtual ~SoundEventBase() = default;

  const std::string& EventName() const { return _eventName; }
  void SetEventName(std::string name) { _eventName = std::move(name); }
  bool IsPlaying() const { return _soundID != 0; }
  bool IsPaused() const { return _isPaused; }

  virtual void Stop();
  void ForceStop();  // without the stop event, so nothing fades out
  void Pause();
  void Resume();

  // Sets a game parameter on the playing instance.
  void SetRTPC(std::string_view parameter, float value);
  // Sets a game parameter on an object, or globally when there is none.
  static void SetRTPCValue(std::string_view parameter, float value, Ref<SceneObject> object = {});

  static void Describe(FieldTable& table);

 protected:
  explicit SoundEventBase(std::string eventName) : _eventName(std::move(eventName)) {}

 private:
  std::string _eventName;
  uint32_t _soundID = 0;  // the playing id; 0 while nothing plays
  bool _isPaused = false;
};

// A sound that plays on a scene object, or on the shared sound object when none is given.
class SoundEvent : public SoundEventBase {
 public:
  explicit SoundEvent(std::string eventName = {}) : SoundEventBase(std::move(eventName)) {}

  void Play(Ref<SceneObject> object = {});
  // Plays or stops, unless the sound is in that state already.
  void SetActive(bool active, Ref<SceneObject> object = {});
};

// A sound of a car. The car of this device's player uses the events "Play_P_...", every other car "Play_O_...".
class CarSoundEvent : public SoundEventBase {
 public:
  explicit CarSoundEvent(std::string eventName = {}, bool onlyForHuman = false)
      : SoundEventBase(std::move(eventName)), onlyForHuman(onlyForHuman) {}

  bool onlyForHuman;          // other cars stay silent
  bool forceIsHuman = false;  // every car sounds like the player's

  // `car` is the car's controller. The sound plays on `object`, or on the car's own object.
  void Play(Component& car, bool onlyHumanPlayer = false, Ref<SceneObject> object = {});

  static void Describe(FieldTable& table);
};

}  // namespace zr
