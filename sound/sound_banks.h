#pragma once

#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"

namespace zr {

class SoundProject;

// Starts the audio engine, with the banks of this kind of device.
class SoundEngineInitializer : public Component {
 public:
  std::shared_ptr<SoundProject> project;

  static std::string GetCustomPlatformName();

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// Names the sound banks of the menus and of races, and those that a global event adds.
class SoundbanksSettings : public Asset {
 public:
  struct GlobalEventSoundbanks {
    schema::UniqueEvent globalEvent = schema::UniqueEvent::None;
    std::vector<std::string> menuSoundbanks, raceSoundbanks;

    static void Describe(FieldTable& table);
  };

  std::vector<std::string> menuSoundbanks, raceSoundbanks;
  std::vector<GlobalEventSoundbanks> globalEventSoundbanks;

  std::vector<std::string> GetSoundBanks(bool isRace) const;  // at most one global event contributes

  static void Describe(FieldTable& table);
};

// Keeps exactly the banks of the current kind of scene loaded. A bank that both kinds use stays across the change.
class SoundBanks : public Component {
 public:
  std::shared_ptr<SoundbanksSettings> soundbanksSettings;

  void UpdateSoundBanks();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void KeepLoaded(std::vector<std::string> wanted);

  std::vector<std::string> _loadedSnds;
  uint64_t _sceneLoadedToken = 0;
};

}  // namespace zr
