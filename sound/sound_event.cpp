/*
 * Turns a base name into engine events and follows the one instance that results. Playing settles
 * the name, ends the former instance, posts the start event and keeps the returned id; the end
 * callback, a stop or a failed post sets that id back to 0. Stopping, pausing and parameters all
 * depend on this id, so it changes only through SetSoundID, which also drops the old callback and
 * the paused state.
 */
#include "sound/sound_event.h"

#include <unordered_set>

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "platform/sound/audio_engine.h"
#include "sound/sound_event_names.h"
#include "sound/sound_manager.h"
#include "sound/upward/device_player.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {
namespace {

// Logs the reason for a refusal. Only NaN is refused as a value; range is not checked.
bool IsValidParameter(std::string_view parameter, float value) {
  if (parameter.empty())
    LogError("Wrong paramName!");
  else if (std::isnan(value))
    LogError("paramVal == NaN!");
  else
    return true;
  return false;
}

}  // namespace

bool IsDeviceHumanPlayer(const Component& car) { return Upward<DevicePlayer>::Get().Drives(car); }

SoundEventBase& SoundEventBase::operator=(const SoundEventBase& other) {
  // Without this, assigning a sound to itself would stop it.
  if (this == &other) return *this;
  ForceStop();
  _eventName = other._eventName;
  // The new name has not been through the global event's switch yet, so the next play must do
  // that.
  _firstPlayInited = false;
  return *this;
}

SoundEventBase::~SoundEventBase() {
  // Unlike ForceStop, this lets a one-shot ring on, so a temporary SoundEvent can be played and
  // dropped in one statement.
  if (IsPlaying()) AudioEngine::Abandon(_soundID);
}

bool SoundEventBase::IsExistEvent(std::string_view fullName) {
  // Built once, on the first call. The listed names are in upper case, hence ToUpper:
  // Stop_menu_bar_fill is looked up as STOP_MENU_BAR_FILL.
  static const std::unordered_set<std::string_view> events(std::begin(soundEventNames),
                                                           std::end(soundEventNames));
  return events.contains(ToUpper(fullName));
}

// Runs the switch once and overwrites the name, so a sound keeps its event variant even after the
// event is over.
void SoundEventBase::FirstPlayInit() {
  if (!std::exchange(_firstPlayInited, true))
    _eventName = Upward<GlobalEventSounds>::Get().TrySwitchSound(_eventName);
}

// The engine calls back only for the current instance, so the callback never outlives this object.
void SoundEventBase::SetSoundID(uint32_t id) {
  if (IsPlaying()) AudioEngine::CancelCallback(_soundID);
  _soundID = id;
  _isPaused = false;
}

void SoundEventBase::PlayOn(Ref<SceneObject> object, std::string_view variant) {
  // Returns before FirstPlayInit, so a call made too early does not use up the one switch of the
  // name.
  if (!AudioEngine::IsInitialized() || _eventName.empty()) return;
  FirstPlayInit();
  ForceStop();
  _variant = variant;
  _soundObject = object;
  // A failed post yields id 0, which leaves the sound as not playing.
  SetSoundID(
      AudioEngine::PostEvent(Format("Play_{0}{1}", _variant, _eventName), object, [this] { SetSoundID(0); }));
}

void SoundEventBase::Stop() {
  if (!IsPlaying()) return;
  // Must carry the variant of the start: what began as Play_P_car_drift ends with
  // Stop_P_car_drift.
  const std::string stopEvent = Format("Stop_{0}{1}", _variant, _eventName);
  // The stop event needs a living object, a listed name and the engine's consent; failing any of
  // these, the instance is stopped by its id. After a successful post the id is dropped at once,
  // so IsPlaying is false without waiting for the callback.
  if (_soundObject && IsExistEvent(stopEvent) && AudioEngine::PostEvent(stopEvent, _soundObject))
    SetSoundID(0);
  else
    ForceStop();
}

void SoundEventBase::ForceStop() {
  if (!IsPlaying()) return;
  AudioEngine::StopPlayingId(_soundID);
  SetSoundID(0);
}

void SoundEventBase::Pause() { SetPaused(true); }
void SoundEventBase::Resume() { SetPaused(false); }

void SoundEventBase::SetPaused(bool paused) {
  if (!IsPlaying()) return LogError("Sound: {0} is not playing now!", _eventName);
  // The flag follows only a post that succeeded, so a failed pause can be tried again.
  if (paused != _isPaused &&
      AudioEngine::PostEvent((paused ? "Pause_" : "Resume_") + _eventName, _soundObject))
    _isPaused = paused;
}

void SoundEventBase::SetRTPC(std::string_view parameter, float value) {
  if (IsPlaying()) SetRTPCValueByPlayingID(parameter, value, _soundID);
}

AudioResult SoundEventBase::SetRTPCValue(std::string_view parameter, float value, Ref<SceneObject> object) {
  if (!IsValidParameter(parameter, value)) return AudioResult::InvalidParameter;
  return AudioEngine::SetParameter(parameter, value, object);
}

AudioResult SoundEventBase::SetRTPCValueByPlayingID(std::string_view parameter, float value,
                                                    uint32_t playingId) {
  if (!IsValidParameter(parameter, value)) return AudioResult::InvalidParameter;
  return AudioEngine::SetParameterByPlayingId(parameter, value, playingId);
}

void SoundEventBase::Describe(FieldTable& table) { table.Field("eventName", &SoundEventBase::_eventName); }

void SoundEvent::Play(Ref<SceneObject> object) {
  PlayOn(object ? object : SoundManager::SharedSoundObject());
}

void SoundEvent::SetActive(bool active, Ref<SceneObject> object) {
  if (active && !IsPlaying()) Play(object);
  if (!active && IsPlaying()) Stop();
}

void CarSoundEvent::Play(Component& car, bool onlyHumanPlayer, Ref<SceneObject> object) {
  const bool isPlayer = IsDeviceHumanPlayer(car);
  // Tested without forceIsHuman, which changes just the prefix: a rival's car with both
  // onlyForHuman and forceIsHuman set still stays silent.
  if (!isPlayer && (onlyForHuman || onlyHumanPlayer)) return;
  PlayOn(object ? object : Ref<SceneObject>(car.Object()), isPlayer || forceIsHuman ? "P_" : "O_");
}

void CarSoundEvent::Describe(FieldTable& table) {
  SoundEventBase::Describe(table);
  table.Field("onlyForHuman", &CarSoundEvent::onlyForHuman);
}

}  // namespace zr
