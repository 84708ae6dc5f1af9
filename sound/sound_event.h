#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/scene/object.h"

namespace zr {

enum class AudioResult;

// A named sound with at most one playing instance. Components hold it as a field; the base name comes from the code or
// from the content, which wins. The engine's events are "Play_", "Stop_", "Pause_" and "Resume_" plus the base name.
// A copy has the name but not the instance. When the object goes, a loop stops and a one-shot plays to its end.
class SoundEventBase {
 public:
  SoundEventBase(const SoundEventBase& other) : _eventName(other._eventName) {}
  SoundEventBase& operator=(const SoundEventBase& other);
  virtual ~SoundEventBase();

  const std::string& EventName() const { return _eventName; }
  void SetEventName(std::string name) { _eventName = std::move(name); }
  uint32_t SoundID() const { return _soundID; }
  bool IsPlaying() const { return _soundID != 0; }
  bool IsPaused() const { return _isPaused; }

  virtual void Stop();
  void ForceStop();  // without the stop event, so only a loop fades out
  void Pause();
  void Resume();

  // Sets a game parameter on the playing instance.
  void SetRTPC(std::string_view parameter, float value);
  // Sets a game parameter on an object, or globally when there is none.
  static AudioResult SetRTPCValue(std::string_view parameter, float value, Ref<SceneObject> object = {});
  static AudioResult SetRTPCValueByPlayingID(std::string_view parameter, float value, uint32_t playingId);
  static bool IsExistEvent(std::string_view fullName);

  static void Describe(FieldTable& table);

 protected:
  explicit SoundEventBase(std::string eventName) : _eventName(std::move(eventName)) {}

  // `variant` is a literal that stands between the action and the base name, as the "P_" of "Play_P_car_drift".
  void PlayOn(Ref<SceneObject> object, std::string_view variant = {});

 private:
  void FirstPlayInit();
  void SetPaused(bool paused);
  void SetSoundID(uint32_t id);

  std::string _eventName;
  std::string_view _variant;
  Ref<SceneObject> _soundObject;
  uint32_t _soundID = 0;  // the playing id; 0 while nothing plays
  bool _isPaused = false;
  bool _firstPlayInited = false;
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

// Whether this controller is that of the car which this device's player drives.
bool IsDeviceHumanPlayer(const Component& car);

}  // namespace zr
