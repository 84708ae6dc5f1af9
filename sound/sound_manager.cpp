/*
 * Drives the engine's global parameters for volume, mute and time scale, and owns the engine's
 * end. Init wakes the children, then a routine waits until the engine runs and hands it the saved
 * volumes and pending mute requests. From then on each frame passes on changes of the time scale
 * and drops mute owners that have died. The mute list and the last time scale sent live in the
 * world state, so the static functions can use them without a manager.
 */
#include "sound/sound_manager.h"

#include <algorithm>

#include "platform/content/storage.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/sound/audio_engine.h"
#include "platform/sound/sound.h"
#include "rendering/post/post_processor.h"

namespace zr {
namespace {

constexpr std::string_view soundVolumeKey = "savedSoundVolume", musicVolumeKey = "savedMusicVolume";
constexpr std::string_view muteParameter = "mute", timeScaleParameter = "timeScale";
constexpr float muteThreshold = 0.1f, timeScaleTolerance = 0.01f;

struct MuteOwners {
  std::vector<LifeId> owners;  // a missing owner counts as one that never dies

  void Apply() const { SoundManager::SetIsMute(!owners.empty()); }
};

// Caching the value spares a query of the engine on every frame.
struct EngineTimeScale {
  float value = -1;  // the last one handed to the engine; -1 until it has been read back
};

// The names stand in the order of SoundType, so CarEngine, which is 2, gives
// menu_control_car_engine. A negative type turns into a huge size_t and fails the same range check
// as one that is too large.
std::optional<std::string_view> VolumeParameter(SoundManager::SoundType type) {
  constexpr std::array names = {"menu_control_music", "menu_control_sfx", "menu_control_car_engine",
                                "menu_control_ui"};
  if (static_cast<size_t>(type) < names.size()) return names[static_cast<size_t>(type)];
  LogError("Can't found variable by {0}", static_cast<int>(type));
  return {};
}

}  // namespace

void SoundManager::SetVolume(SoundType type, float volume) {
  if (const auto parameter = VolumeParameter(type)) SetGlobalValue(*parameter, volume);
}

float SoundManager::GetVolume(SoundType type) {
  const auto parameter = VolumeParameter(type);
  // -1 lies outside the volume range and marks an unknown type.
  return parameter ? GetGlobalValue(*parameter) : -1;
}

float SoundManager::SavedSoundVolume() {
  return Preferences::GetNumber(soundVolumeKey, Instance() ? Instance()->startSfxVolume : defaultVolume);
}

float SoundManager::SavedMusicVolume() {
  return Preferences::GetNumber(musicVolumeKey, Instance() ? Instance()->startMusicVolume : defaultVolume);
}

// Only stores the choice; what is heard changes through SetVolume or when a manager next starts.
void SoundManager::SetSavedSoundVolume(float volume) { Preferences::Set(soundVolumeKey, volume); }
void SoundManager::SetSavedMusicVolume(float volume) { Preferences::Set(musicVolumeKey, volume); }

void SoundManager::SetMute(bool mute, Ref<SceneObject> owner) {
  MuteOwners& state = WorldState<MuteOwners>();
  // A request without an owner gets a life that never ends, so OnFrame won't drop it; it takes a
  // SetMute(false) without an owner to lift it.
  const LifeId life = owner.Life() == LifeId{} ? LifeId::Forever() : owner.Life();
  // An owner is listed at most once, so asking twice needs just one release, and releasing without
  // having asked changes nothing.
  if ((std::ranges::count(state.owners, life) > 0) == mute) return;
  LogInfo("Sound Set Mute(mute = {0}, gameobject = {1})", mute, owner ? owner->name : "null");
  if (mute)
    state.owners.push_back(life);
  else
    std::erase(state.owners, life);
  state.Apply();
}

// Reads the engine's parameter and not the owners, so it also reflects a direct SetIsMute.
bool SoundManager::IsMute() { return GetGlobalValue(muteParameter) > muteThreshold; }

void SoundManager::SetIsMute(bool mute) { SetGlobalValue(muteParameter, mute ? 1 : 0); }

float SoundManager::TimeScaleValue() {
  float& scale = WorldState<EngineTimeScale>().value;
  if (scale < 0) scale = GetGlobalValue(timeScaleParameter);
  return scale;
}

void SoundManager::SetTimeScaleValue(float scale) {
  WorldState<EngineTimeScale>().value = scale;
  SetGlobalValue(timeScaleParameter, scale);
}

float SoundManager::GetGlobalValue(std::string_view parameter) {
  return AudioEngine::GlobalParameter(parameter);
}

void SoundManager::SetGlobalValue(std::string_view parameter, float value) {
  AudioEngine::SetParameter(parameter, value);
}

void SoundManager::PostTrigger(std::string_view trigger, Ref<SceneObject> object) {
  if (!Instance()) return;
  // The instance exists here, so the shared object is there and the name in the log below can be
  // read.
  if (!object) object = SharedSoundObject();
  const AudioResult result = AudioEngine::PostTrigger(trigger, object);
  if (result != AudioResult::Success)
    LogError("Sound Fail PostTrigger({0}, {1}) = {2}!", trigger, object->name, result);
}

Ref<SceneObject> SoundManager::SharedSoundObject() { return Instance() ? &Instance()->Object() : nullptr; }

void SoundManager::Init() {
  SoundSingleton::Init();
  // On a silent server, or when another manager holds the place, the children are not woken and
  // the focus is not watched.
  if (!IsTheInstance()) return;
  for (SceneObject* child : Object().Children()) child->SetActive(true);
  Application::onFocusChanged.Add(this, [](bool hasFocus) { Sounds::SetPaused(!hasFocus); });
  StartRoutine(RestoreVolumes());
}

Routine SoundManager::RestoreVolumes() {
  while (!AudioEngine::IsInitialized()) co_await NextFrame();
  SetVolume(SoundType::Music, SavedMusicVolume());
  for (SoundType type : {SoundType::Sfx, SoundType::CarEngine, SoundType::UI})
    SetVolume(type, SavedSoundVolume());
  // Hands over requests that were made before the engine could take them.
  WorldState<MuteOwners>().Apply();
}

void SoundManager::OnFrame() {
  // Compared with the last value sent, so small steps add up: after 1, a scale of 0.995 is held
  // back, but 0.985 is sent.
  if (std::fabs(TimeScaleValue() - Time::Scale()) > timeScaleTolerance) SetTimeScaleValue(Time::Scale());
  MuteOwners& state = WorldState<MuteOwners>();
  // Applies only when an owner was dropped; doing so on each frame would undo a direct SetIsMute
  // at once.
  if (std::erase_if(state.owners, [](LifeId owner) { return !IsAlive(owner); }) > 0) state.Apply();
}

void SoundManager::OnDestroyed() {
  // Asked before the base class tears down, which may give up the instance. A surplus manager must
  // not end the engine that another one uses.
  const bool ownsEngine = IsTheInstance();
  SoundSingleton::OnDestroyed();
  if (!ownsEngine) return;
  AudioEngine::Terminate();
  // Back to -1, so the next manager reads the scale from its own engine.
  WorldState<EngineTimeScale>() = {};
}

void SoundManager::Describe(FieldTable& table) {
  table.Field("startSfxVolume", &SoundManager::startSfxVolume);
  table.Field("startMusicVolume", &SoundManager::startMusicVolume);
  table.Field("mainListener", &SoundManager::mainListener);
}
template struct Registered<SoundManager>;

void ListenerFollowsCamera::OnLateFrame() {
  Ref<Camera> camera = PostProcessor::Instance() ? PostProcessor::Instance()->ActiveCamera() : nullptr;
  if (!camera) camera = Camera::Main();
  // With no camera at all, the listener stays at its last pose.
  if (camera) Object().SetPose(camera->Object().Position(), camera->Object().Rotation());
}

void ListenerFollowsCamera::Describe(FieldTable& table) {
  table.Priority(PostProcessor::renderPriority);  // the cameras have moved by then
}
template struct Registered<ListenerFollowsCamera>;

}  // namespace zr
