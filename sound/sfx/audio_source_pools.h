#pragma once

#include <deque>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class AudioSource;

// Hands out audio sources, each on a child object that is named by its number. An idle source is switched off and has
// no clip. The one that has been idle longest goes out first.
class MusicAudioSourcePool : public Component {
 public:
  int prewarmCount = 0;

  AudioSource& GetSource();
  void Release(AudioSource& source);
  const std::vector<Ref<AudioSource>>& ActiveSources() const { return activeSources; }

  void OnCreated() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 protected:
  virtual AudioSource& Create();
  AudioSource& CreateNumbered(int number);

  std::vector<Ref<AudioSource>> activeSources;

 private:
  std::deque<Ref<AudioSource>> _idleSources;
  int _totalSourcesCount = 0;
};

// The pool for effects: its sources can follow an emitter, and come back by themselves when they have stopped.
class SFXAudioSourcePool : public MusicAudioSourcePool {
 public:
  AudioSource& Recreate(int index) { return CreateNumbered(index); }

  void OnLateFrame() override;

 protected:
  AudioSource& Create() override;
};

// Follows the position of another object, but not its rotation.
class SFXAttachToParent : public Component {
 public:
  Ref<SceneObject> parent;

  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
