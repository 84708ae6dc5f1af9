/*
 * Gives timelines their length and clips their weight, and plays animation curves as a clip. A
 * director has CreatePlayable look up the animated properties once for each graph, then calls
 * ProcessFrame with the time within the clip.
 */
#include "platform/timeline/timeline.h"

#include "platform/animation/animated_property.h"
#include "platform/timeline/playable_director.h"

namespace zr {

template struct Registered<Timeline>;
template struct Registered<AnimationPlayableAsset>;

namespace {

struct AnimationPlayableBehaviour : PlayableBehaviour {
  std::vector<std::pair<AnimatedProperty, Curve>> curves;

  void ProcessFrame(const Moment& moment) override {
    // Values are set outright: the clip's weight goes to the track's mixer and does not reach this
    // behaviour.
    for (const auto& [property, curve] : curves) property.Set(curve.Evaluate(moment.time));
  }
};

}  // namespace

float Timeline::Clip::WeightAt(float clipTime) const {
  // With a duration of 4, easeIn 1 and easeOut 2, the weight is 0.5 at 0.5 seconds and again at 3.
  // An ease of 0 means full weight at once and avoids a division by zero.
  return (easeIn > 0 ? Clamp01(clipTime / easeIn) : 1) *
         (easeOut > 0 ? Clamp01((duration - clipTime) / easeOut) : 1);
}

float Timeline::Duration() const {
  float end = 0;
  // Counts muted tracks and clips without an asset too, so muting does not shorten playback.
  for (const Track& track : tracks)
    for (const Clip& clip : track.clips) end = std::max(end, clip.start + clip.duration);
  return end;
}

std::unique_ptr<PlayableBehaviour> AnimationPlayableAsset::CreatePlayable(PlayableDirector& director) const {
  auto behaviour = std::make_unique<AnimationPlayableBehaviour>();
  // A track whose property is not found is left out, and the others still play.
  for (const AnimationClip::Track& track : tracks)
    if (const AnimatedProperty property =
            AnimatedProperty::Find(director.Object(), track.object, track.value))
      behaviour->curves.emplace_back(property, track.curve);
  return behaviour;
}

void Timeline::Clip::Describe(FieldTable& table) {
  using T = Clip;
  table.Field("asset", &T::asset);
  table.Field("start", &T::start);
  table.Field("duration", &T::duration);
  table.Field("easeIn", &T::easeIn);
  table.Field("easeOut", &T::easeOut);
}

void Timeline::Track::Describe(FieldTable& table) {
  using T = Track;
  table.Field("kind", &T::kind);
  table.Field("clips", &T::clips);
}

void Timeline::Describe(FieldTable& table) { table.Field("tracks", &Timeline::tracks); }

void AnimationPlayableAsset::Describe(FieldTable& table) {
  table.Field("tracks", &AnimationPlayableAsset::tracks);
}

}  // namespace zr
