#pragma once

#include "platform/content/resources.h"
#include "platform/sound/audio_engine.h"
#include "sound/sound_manager.h"
#include "testing/world_test.h"

namespace zr {

// The first audible instance of an event, by its name in small letters and without "Play_".
inline std::optional<AudioEngine::Sounding> Heard(std::string_view name) {
  for (const AudioEngine::Sounding& sound : AudioEngine::AllSounding())
    if (sound.name == name) return sound;
  return {};
}

// A world with the shipped sound manager and its menu banks.
class SoundTest : public WorldTest {
 protected:
  SoundTest() { StartSingleton<SoundManager>("singletons/sound"); }

  template <class T>
  static T& StartSingleton(std::string_view path) {
    T& singleton = *Copy(Resources::LoadTemplate<T>(path));
    singleton.Init();
    return singleton;
  }
};

}  // namespace zr
