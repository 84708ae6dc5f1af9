/*
 * Starts the audio engine for this kind of device and keeps its sound banks in step with the kind
 * of scene. On being enabled and after every scene load, SoundBanks asks its settings for the
 * wanted names and loads or unloads just the difference to the list it keeps. That list is its
 * only record of what it has loaded, so it must change together with the engine.
 */
#include "sound/sound_banks.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "platform/sound/audio_engine.h"
#include "platform/sound/sound_bank.h"
#include "rendering/quality/quality_manager.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {

void SoundEngineInitializer::OnCreated() {
  LogInfo("Sound banks are read from the folder {0}", GetCustomPlatformName());
  AudioEngine::Initialize(project, &GetCustomPlatformName);
}

std::string SoundEngineInitializer::GetCustomPlatformName() {
  return QualityManager::isLowMemoryDevice ? "Android_Low" : "Android";
}

void SoundEngineInitializer::Describe(FieldTable& table) {
  table.Field("project", &SoundEngineInitializer::project);
}
template struct Registered<SoundEngineInitializer>;

// The base list comes first, then the banks of the first current event that has an entry. That
// entry ends the search even if its list for this kind of scene is empty.
std::vector<std::string> SoundbanksSettings::GetSoundBanks(bool isRace) const {
  std::vector<std::string> banks = isRace ? raceSoundbanks : menuSoundbanks;
  for (schema::UniqueEvent event : Upward<GlobalEventSounds>::Get().EventsFor(isRace)) {
    const auto entry = std::ranges::find(globalEventSoundbanks, event, &GlobalEventSoundbanks::globalEvent);
    // An event without an entry is passed over, so a later one can still contribute.
    if (entry == globalEventSoundbanks.end()) continue;
    std::ranges::copy(isRace ? entry->raceSoundbanks : entry->menuSoundbanks, std::back_inserter(banks));
    break;
  }
  return banks;
}

void SoundbanksSettings::GlobalEventSoundbanks::Describe(FieldTable& table) {
  table.Field("globalEvent", &GlobalEventSoundbanks::globalEvent);
  table.Field("menuSoundbanks", &GlobalEventSoundbanks::menuSoundbanks);
  table.Field("raceSoundbanks", &GlobalEventSoundbanks::raceSoundbanks);
}

void SoundbanksSettings::Describe(FieldTable& table) {
  table.Field("menuSoundbanks", &SoundbanksSettings::menuSoundbanks);
  table.Field("raceSoundbanks", &SoundbanksSettings::raceSoundbanks);
  table.Field("globalEventSoundbanks", &SoundbanksSettings::globalEventSoundbanks);
}
template struct Registered<SoundbanksSettings>;

void SoundBanks::UpdateSoundBanks() {
  KeepLoaded(soundbanksSettings->GetSoundBanks(LoadingSceneManager::loadingRace));
}

// With interface and menu loaded and interface and race wanted, menu is unloaded, race is loaded
// and interface is left alone.
void SoundBanks::KeepLoaded(std::vector<std::string> wanted) {
  for (const std::string& bank : _loadedSnds)
    if (std::ranges::count(wanted, bank) == 0) AudioEngine::UnloadBank(bank);
  for (const std::string& bank : wanted)
    if (std::ranges::count(_loadedSnds, bank) == 0) AudioEngine::LoadBank(bank);
  // Comes last, because both loops compare against the old list.
  _loadedSnds = std::move(wanted);
}

void SoundBanks::OnEnabled() {
  _sceneLoadedToken =
      World::Current().onSceneLoaded.Add(this, [this](Scene&, LoadMode) { UpdateSoundBanks(); });
  // The subscription reports later loads only; this call covers the scene that is already there.
  UpdateSoundBanks();
}

void SoundBanks::OnDisabled() {
  // Removed first, so that no later scene load brings the banks back while this component is
  // disabled.
  World::Current().onSceneLoaded.Remove(_sceneLoadedToken);
  // An empty wish list unloads all banks and empties the record, so enabling again loads them
  // afresh.
  KeepLoaded({});
}

void SoundBanks::Describe(FieldTable& table) {
  table.Field("soundbanksSettings", &SoundBanks::soundbanksSettings);
}
template struct Registered<SoundBanks>;

}  // namespace zr
