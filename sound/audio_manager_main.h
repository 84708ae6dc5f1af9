#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class AudioMixer;

enum class AudioSnapShotType { Default, RaceOnPause, Race, CrashCamera };

// Switches the mixer of the audio sources between its snapshots, and to the pause snapshot while time stands still.
class AudioManagerMain : public Component {
 public:
  struct SnapshotByType {
    AudioSnapShotType type = AudioSnapShotType::Default;
    std::string snapshot;

    static void Describe(FieldTable& table);
  };

  static constexpr float pauseTransition = 0.15f;  // seconds

  // --- settings ---
  std::shared_ptr<AudioMixer> audioMixer;
  float minVolume = -40, maxVolume = 0;  // decibels of a volume just above 0, and of 1
  std::vector<SnapshotByType> snapshotByType;

  static Ref<AudioManagerMain> Instance();  // the one created last

  void SetSnapshotType(AudioSnapShotType type, float seconds);  // throws for a type without a snapshot
  void SetTargetTransform(Ref<SceneObject> target) { _targetTransform = target; }
  float GetVolume(const std::string& parameter) const;  // 0..1
  void SetVolume(const std::string& parameter, float volume);

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void OnSetTimeScale(float scale);

  Ref<SceneObject> _targetTransform;
  AudioSnapShotType _prevShotType = AudioSnapShotType::Default;  // the last one other than the pause
  bool _isPaused = false;
};

class AudioManagerInstantiator : public Component {
 public:
  Ref<AudioManagerMain> audioManagerPrefab;

  void OnCreated() override { Copy(audioManagerPrefab); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
