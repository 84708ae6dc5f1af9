#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/content/resources.h"

namespace zr {

class PlayableDirector;

// What a clip does while a director plays it. The director makes one for each clip whenever it builds its graph.
class PlayableBehaviour {
 public:
  struct Moment {
    float time = 0, duration = 0;  // seconds within the clip
    bool isPlayback = true;        // false while the director is only evaluated
  };

  virtual ~PlayableBehaviour() = default;
  virtual void OnGraphStart() {}
  virtual void OnGraphStop() {}
  virtual void OnPlay(const Moment&) {}  // the clip becomes active
  virtual void OnPause() {}              // and inactive
  virtual void ProcessFrame(const Moment&) {}
};

// Combines the clips of a track, after they have been evaluated.
class TrackMixer {
 public:
  struct Input {
    PlayableBehaviour* behaviour = nullptr;
    float weight = 0;  // 0..1
  };

  virtual ~TrackMixer() = default;
  virtual void OnGraphStart() {}
  virtual void OnGraphStop() {}
  virtual void ProcessFrame(std::span<const Input> inputs) = 0;
};

// The stored values of a clip.
struct PlayableAsset : Asset {
  virtual std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const = 0;
};

// A kind of track that has a mixer.
struct TrackAsset : Asset {
  virtual std::unique_ptr<TrackMixer> CreateTrackMixer() const = 0;
};

// A cinematic: clips that lie on parallel tracks.
struct Timeline : Asset {
  struct Clip {
    std::shared_ptr<PlayableAsset> asset;
    float start = 0, duration = 1;  // seconds
    float easeIn = 0, easeOut = 0;  // seconds over which its weight rises and falls

    float WeightAt(float clipTime) const;
    static void Describe(FieldTable& table);
  };

  struct Track {
    std::shared_ptr<TrackAsset> kind;  // null: its clips act by themselves
    std::vector<Clip> clips;

    static void Describe(FieldTable& table);
  };

  std::vector<Track> tracks;

  float Duration() const;  // seconds to the end of its last clip
  static void Describe(FieldTable& table);
};

// A clip that moves objects below the director by the curves of an animation.
struct AnimationPlayableAsset : PlayableAsset {
  std::vector<AnimationClip::Track> tracks;

  std::unique_ptr<PlayableBehaviour> CreatePlayable(PlayableDirector& director) const override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
