/*
 * Runs a timeline as a graph of live behaviours, and moves a camera after other objects. Play
 * builds a behaviour for each unmuted clip that has an asset, and a mixer where the track has a
 * kind. OnFrame then advances the time and has Evaluate start, process and pause the clips before
 * their track's mixer runs. Callbacks may stop the director in the middle of this, so the methods
 * hold the graph by a local shared pointer.
 */
#include "platform/timeline/playable_director.h"

#include <utility>

#include "platform/core/time.h"

namespace zr {

template struct Registered<PlayableDirector>;
template struct Registered<VirtualCamera>;

struct PlayableDirector::Graph {
  struct Clip {
    const Timeline::Clip* data;
    std::unique_ptr<PlayableBehaviour> behaviour;
    bool isActive = false;
  };

  struct Track {
    std::vector<Clip> clips;
    std::unique_ptr<TrackMixer> mixer;
    std::vector<TrackMixer::Input> inputs;
  };

  std::shared_ptr<Timeline> timeline;
  std::vector<Track> tracks;
};

void PlayableDirector::Play(std::shared_ptr<Timeline> timeline, WrapMode mode) {
  // The timeline that is already playing does not restart: only its wrap mode changes, and the
  // time runs on.
  if (timeline != playableAsset) Stop();
  playableAsset = std::move(timeline);
  wrapMode = mode;
  Play();
}

void PlayableDirector::Play() {
  if (_graph || !playableAsset) return;
  const auto graph = std::make_shared<Graph>();
  // The clips point into this timeline, so the graph shares its ownership in case playableAsset is
  // replaced meanwhile.
  graph->timeline = playableAsset;
  for (size_t i = 0; i < playableAsset->tracks.size(); ++i) {
    if (_mutedTracks.contains(i)) continue;
    const Timeline::Track& source = playableAsset->tracks[i];
    Graph::Track& track = graph->tracks.emplace_back();
    if (source.kind) track.mixer = source.kind->CreateTrackMixer();
    for (const Timeline::Clip& clip : source.clips) {
      if (!clip.asset) continue;
      track.clips.push_back({&clip, clip.asset->CreatePlayable(*this)});
      // Clips and inputs grow together, so that an index means the same clip in both; Evaluate
      // relies on this.
      track.inputs.push_back({track.clips.back().behaviour.get()});
    }
  }
  _graph = graph;
  time = 0;
  for (const Graph::Track& track : graph->tracks) {
    for (const Graph::Clip& clip : track.clips) clip.behaviour->OnGraphStart();
    if (track.mixer) track.mixer->OnGraphStart();
  }
}

void PlayableDirector::Stop() {
  // Clearing _graph first makes a nested Stop from one of these callbacks return at once, while
  // the local pointer keeps the behaviours alive.
  const std::shared_ptr<Graph> graph = std::exchange(_graph, nullptr);
  if (!graph) return;
  for (const Graph::Track& track : graph->tracks) {
    for (const Graph::Clip& clip : track.clips) {
      if (clip.isActive) clip.behaviour->OnPause();
      clip.behaviour->OnGraphStop();
    }
    if (track.mixer) track.mixer->OnGraphStop();
  }
}

void PlayableDirector::SetMuted(size_t track, bool muted) {
  if (muted)
    _mutedTracks.insert(track);
  else
    _mutedTracks.erase(track);
}

void PlayableDirector::RebuildGraph() {
  if (!_graph) return;
  const float kept = time;
  Stop();
  Play();
  // Play has set the time back to 0.
  time = kept;
}

void PlayableDirector::OnFrame() {
  if (!_graph) return;
  const float end = _graph->timeline->Duration();
  time += Time::Delta();
  if (time > end && wrapMode == WrapMode::None) return Stop();
  // With an end of 10, a time of 10.25 becomes 0.25 in a loop and 10 when held. An empty timeline
  // has no length to wrap by and stays at 0.
  if (time > end) time = wrapMode == WrapMode::Loop && end > 0 ? Repeat(time, end) : end;
  Evaluate(true);
}

// Clips that reach to the timeline's end stay active in its last frame.
void PlayableDirector::Evaluate(bool isPlayback) {
  const std::shared_ptr<Graph> graph = _graph;
  if (!graph) return;
  const float end = graph->timeline->Duration();
  for (Graph::Track& track : graph->tracks) {
    for (size_t i = 0; i < track.clips.size(); ++i) {
      Graph::Clip& clip = track.clips[i];
      const PlayableBehaviour::Moment moment{time - clip.data->start, clip.data->duration, isPlayback};
      // In a timeline of 10 seconds, a clip from 8 to 10 is still active at 10, but one from 3 to
      // 5 is no longer active at 5.
      const bool isActive =
          moment.time >= 0 && (moment.time < moment.duration || clip.data->start + moment.duration >= end);
      track.inputs[i].weight = isActive ? clip.data->WeightAt(moment.time) : 0;
      // The flag changes before the call, so a Stop from within OnPlay still sends OnPause, and
      // one from within OnPause does not send it twice.
      if (std::exchange(clip.isActive, isActive) != isActive)
        isActive ? clip.behaviour->OnPlay(moment) : clip.behaviour->OnPause();
      if (isActive && _graph == graph) clip.behaviour->ProcessFrame(moment);
      if (_graph != graph) return;
    }
    if (track.mixer) track.mixer->ProcessFrame(track.inputs);
  }
}

void VirtualCamera::OnLateFrame() {
  // The position comes first because the view direction below starts from it. Each offset turns
  // with its target.
  if (follow) Object().SetPosition(follow->Position() + follow->Rotation() * followOffset);
  if (lookAt)
    Object().SetRotation(
        Quat::LookAlong(lookAt->Position() + lookAt->Rotation() * lookAtOffset - Object().Position()));
}

void PlayableDirector::Describe(FieldTable& table) {
  using T = PlayableDirector;
  table.Field("playableAsset", &T::playableAsset);
  table.Field("wrapMode", &T::wrapMode);
}

void VirtualCamera::Describe(FieldTable& table) {
  using T = VirtualCamera;
  table.Field("follow", &T::follow);
  table.Field("lookAt", &T::lookAt);
  table.Field("followOffset", &T::followOffset);
  table.Field("lookAtOffset", &T::lookAtOffset);
}

}  // namespace zr
