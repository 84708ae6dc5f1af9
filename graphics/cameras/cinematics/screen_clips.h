#pragma once

#include <string>

#include "platform/timeline/timeline.h"

namespace zr {

class WireframePostEffect;

// Drives the wireframe effect. It belongs on a WireframeTrack, which blends its clips by their weights.
struct WireframePlayableAsset : PlayableAsset {
  float wireframeTransition = 0, flareVisibility = 0;

  static Ref<WireframePostEffect> GetWireframe();  // of the active post-processor; none without one
  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

struct WireframeTrack : TrackAsset {
  std::unique_ptr<TrackMixer> CreateTrackMixer() const override;
};

// Reveals a caption letter by letter. The curves run over the share of the clip that has been played.
struct TextAnimationPlayableAsset : PlayableAsset {
  std::string label;                            // its path below the director
  Curve textStart = Curve::Linear(0, 0, 1, 0);  // the shares of the text between which letters show
  Curve textEnd = Curve::Linear(0, 0, 1, 1);
  Curve alpha = Curve::Linear(0, 1, 1, 1);

  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

// Keeps a video in step with the timeline.
struct VideoPlayerPlayableAsset : PlayableAsset {
  std::string player;        // its path below the director
  bool onlyInEditor = true;  // a reference for whoever authors the timeline, which the game doesn't play

  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
