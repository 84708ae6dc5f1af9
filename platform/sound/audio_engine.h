#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class SoundProject;

using PlayingId = uint32_t;  // 0: the engine has refused
enum class AudioResult { InvalidParameter, Success, NotInitialized, NotFound };

// Plays named events on scene objects. What an event sounds like, and how game parameters shape it, is the content of
// sound banks (sound_bank.h). A parameter is looked up on the instance, then on its object, then globally.
//
// Voices start and take their parameters after the frame's late hooks, so that a parameter which is set right after
// the post holds from the first sample. End callbacks run there too. The engine works the same without a device.
// When an object is destroyed, its loops stop and its one-shots play to their end.
class AudioEngine {
 public:
  using EndCallback = std::function<void()>;

  // Banks are read from content/sounds/banks/<platform name>/. Until this call every request is refused.
  static void Initialize(std::shared_ptr<SoundProject> project, std::function<std::string()> platformName);
  static bool IsInitialized();
  static void Terminate();  // stops all sounds, forgets all objects and parameters, and unloads all banks

  static AudioResult LoadBank(const std::string& name);
  static AudioResult UnloadBank(const std::string& name);  // ends the sounds that come from it
  static std::vector<std::string> LoadedBanks();

  // A name that no loaded bank has is logged once. `onEnd` is called once, when the started sound is over.
  static PlayingId PostEvent(std::string_view event, Ref<SceneObject> object, EndCallback onEnd = {});
  static AudioResult PostTrigger(std::string_view trigger, Ref<SceneObject> object);
  static void StopPlayingId(PlayingId id);  // a loop fades out, and a one-shot breaks off
  static void CancelCallback(PlayingId id);
  static void Abandon(PlayingId id);  // for an owner that goes: no callback, and a loop stops

  static AudioResult SetParameter(std::string_view name, float value, Ref<SceneObject> object = {});
  static AudioResult SetParameterByPlayingId(std::string_view name, float value, PlayingId id);
  static float GlobalParameter(std::string_view name);
  static void SetSwitch(std::string_view group, std::string_view value, SceneObject& object);
  static void Unregister(SceneObject& object);   // forgets its parameters and switches
  static float BusVolume(std::string_view bus);  // 1 for an unknown one
  static float SourceBusVolume();                // for audio sources that have no mixer

  // What can be heard now, for tests and developer tools.
  struct Sounding {
    PlayingId id;
    std::string name;  // without "Play_", in small letters
    Ref<SceneObject> object;
    bool isLoop;
    float volume, pitch;  // of its loudest voice, before distance
  };
  static std::vector<Sounding> AllSounding();
};

// The place from which placed sounds are heard.
class AudioListener : public Component {
 public:
  void OnLateFrame() override;
};

// Marks a trigger volume as a place with acoustics of its own, such as a tunnel.
class AudioEnvironment : public Component {
 public:
  std::string auxBus;

  static void Describe(FieldTable& table);
};

}  // namespace zr
