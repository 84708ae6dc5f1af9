#pragma once

#include <memory>
#include <set>

#include "platform/timeline/timeline.h"

namespace zr {

// Plays a timeline, in the frame step. Its graph, the behaviours of the clips and the mixers of the tracks, exists from
// Play to Stop. A clip may stop the director that plays it.
class PlayableDirector : public Component {
 public:
  enum class WrapMode { None, Hold, Loop };  // at the end: it stops, keeps its last frame, or begins again

  std::shared_ptr<Timeline> playableAsset;
  WrapMode wrapMode = WrapMode::None;
  float time = 0;  // seconds

  void Play();  // from the beginning, unless it is playing
  void Play(std::shared_ptr<Timeline> timeline, WrapMode mode);
  void Stop();
  bool IsPlaying() const { return _graph != nullptr; }
  void Evaluate() { Evaluate(false); }  // at `time`, without advancing

  void SetMuted(size_t track, bool muted);  // takes effect with the next graph
  void RebuildGraph();                      // keeps the time; nothing while it is stopped

  // The component that a clip names by its path below the director.
  template <class T>
  Ref<T> Resolve(std::string_view path) const {
    const Ref<SceneObject> object = Object().Find(path);
    return object ? object->Get<T>() : nullptr;
  }

  void OnFrame() override;
  void OnDisabled() override { Stop(); }
  static void Describe(FieldTable& table);

 private:
  struct Graph;

  void Evaluate(bool isPlayback);

  std::shared_ptr<Graph> _graph;
  std::set<size_t> _mutedTracks;
};

// A camera position that follows one object and looks at another. A Camera on its object shows the shot.
class VirtualCamera : public Component {
 public:
  Ref<SceneObject> follow, lookAt;
  Vec3 followOffset, lookAtOffset;  // metres along the axes of each

  void OnLateFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
