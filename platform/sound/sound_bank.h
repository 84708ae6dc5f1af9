#pragma once

#include <string>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/sound/sound_data.h"

// What the files of the audio engine hold. content/sounds/README.md explains them to those who edit them.
namespace zr {

// A factor on a volume or pitch that follows a game parameter.
struct ParameterCurve {
  std::string parameter;
  Curve curve;

  static void Describe(FieldTable& table);
};

// One voice of an event.
struct SoundLayer {
  std::vector<std::shared_ptr<SoundData>> sounds;  // variants, of which one is picked at random
  bool loop = false;
  float volume = 1, pitch = 1;
  std::vector<ParameterCurve> volumeBy, pitchBy;
  // When set, it is heard only while its object's switch has that value.
  std::string switchGroup, switchValue;

  static void Describe(FieldTable& table);
};

// A sound that answers to "Play_", "Stop_", "Pause_" and "Resume_" followed by one of its names, in any letter case.
// Its own layer fields describe its first voice.
struct SoundDefinition : SoundLayer {
  std::vector<std::string> names;        // heard equally loud everywhere
  std::vector<std::string> placedNames;  // heard from the object on which they are posted
  std::vector<std::string> triggers;
  std::string bus;
  std::vector<SoundLayer> layers;    // further voices
  float range = 80;                  // metres at which a placed one has faded away
  std::string doppler;               // the parameter that multiplies the pitch of a placed one
  float fadeIn = 0, fadeOut = 0.1f;  // seconds; they also apply to resuming and pausing
  float pitchSpread = 0;             // each instance is detuned at random by up to this share

  static void Describe(FieldTable& table);
};

// The sounds that are loaded and unloaded together.
class SoundBank : public Asset {
 public:
  std::vector<SoundDefinition> events;

  static void Describe(FieldTable& table);
};

// A group of sounds whose volume and pitch follow global game parameters, and those of its parent.
struct SoundBus {
  std::string name, parent;  // the parent has to stand earlier in the list
  float volume = 1;
  std::vector<ParameterCurve> volumeBy, pitchBy;

  static void Describe(FieldTable& table);
};

struct SoundParameter {
  std::string name;
  float value = 0;

  static void Describe(FieldTable& table);
};

// What all banks share.
class SoundProject : public Asset {
 public:
  std::vector<SoundBus> buses;
  std::string sourceBus;                 // sets the volume of the audio sources that have no mixer
  std::vector<SoundParameter> defaults;  // of the game parameters; any other starts at 0

  static void Describe(FieldTable& table);
};

}  // namespace zr
