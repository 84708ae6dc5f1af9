#include "sound/sound_manager.h"

#include <map>

#include "foundation/containers/lists.h"
#include "platform/content/storage.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

constexpr float startVolume = 0.7f;
constexpr std::string_view soundVolumeKey = "savedSoundVolume", musicVolumeKey = "savedMusicVolume";

struct SoundState {
  std::map<std::string, float> globalValues;
  std::vector<Ref<SceneObject>> muteOwners;
};

std::string_view VolumeParameter(SoundManager::SoundType type) {
  constexpr std::array names = {"menu_control_music", "menu_control_sfx", "menu_control_car_engine",
                                "menu_control_ui"};
  return names.at(static_cast<size_t>(type));
}

}  // namespace

void SoundManager::SetVolume(SoundType type, float volume) { SetGlobalValue(VolumeParameter(type), volume); }
float SoundManager::GetVolume(SoundType type) { return GetGlobalValue(VolumeParameter(type)); }

float SoundManager::SavedSoundVolume() { return Preferences::GetNumber(soundVolumeKey, startVolume); }
void SoundManager::SetSavedSoundVolume(float volume) { Preferences::Set(soundVolumeKey, volume); }
float SoundManager::SavedMusicVolume() { return Preferences::GetNumber(musicVolumeKey, startVolume); }
void SoundManager::SetSavedMusicVolume(float volume) { Preferences::Set(musicVolumeKey, volume); }

void SoundManager::SetMute(bool mute, Ref<SceneObject> owner) {
  std::vector<Ref<SceneObject>>& owners = WorldState<SoundState>().muteOwners;
  if (mute)
    AddOnce(owners, owner);
  else
    std::erase(owners, owner);
}

bool SoundManager::IsMute() {
  return std::ranges::any_of(WorldState<SoundState>().muteOwners, [](auto owner) { return bool(owner); });
}

float SoundManager::GetGlobalValue(std::string_view parameter) {
  return WorldState<SoundState>().globalValues[std::string(parameter)];
}

void SoundManager::SetGlobalValue(std::string_view parameter, float value) {
  WorldState<SoundState>().globalValues[std::string(parameter)] = value;
}

// There is no event engine yet that could hear it.
void SoundManager::PostTrigger(std::string_view, Ref<SceneObject>) {}

}  // namespace zr
