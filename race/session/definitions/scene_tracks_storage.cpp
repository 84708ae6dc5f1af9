/*
 * Answers questions about scenes and their tracks from one asset that is loaded on first use and
 * kept in the world state. Lookups go by scene name first and then by track name, either directly
 * on the entries or through indexes that stay valid only while the list is unchanged. Some report
 * an unknown name quietly with null or -1, others log an error and return an empty value.
 */
#include "race/session/definitions/scene_tracks_storage.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<SceneTracksStorage>;

std::string SceneTracks::Data::Name() const { return Format("{0}     ({1})", trackName, surfaceType); }

// The view is lazy and refers to trackData, so the names are copied out into a vector that
// outlives it.
std::vector<std::string> SceneTracks::TracksList() const {
  const auto names = trackData | std::views::transform(&Data::trackName);
  return {names.begin(), names.end()};
}

RoadSurfaceType SceneTracks::SurfaceByTrackName(std::string_view trackName) const {
  if (const Data* track = FindEntry(trackData, &Data::trackName, trackName)) return track->surfaceType;
  LogError("surface type for track {0} not found!", trackName);
  return RoadSurfaceType::None;
}

const SceneTracksStorage& SceneTracksStorage::Shipped() {
  auto& storage = WorldState<std::shared_ptr<SceneTracksStorage>>();
  if (!storage) storage = Resources::Load<SceneTracksStorage>(GameplaySettings::Race().sceneTracks);
  // An asset that fails to load is replaced by an empty storage, on which the name lookups simply
  // find nothing.
  if (!storage) storage = std::make_shared<SceneTracksStorage>();
  return *storage;
}

// If a scene is listed twice, this reads the last entry, whereas GetSceneIndex and the lookups
// built on it read the first.
const SceneTracks* SceneTracksStorage::GetSceneTracks(std::string_view sceneName) const {
  for (const SceneTracks& scene : _tracks | std::views::reverse)
    if (scene.sceneName == sceneName) return &scene;
  return nullptr;
}

int SceneTracksStorage::GetSceneIndex(std::string_view sceneName) const {
  const SceneTracks* scene = FindEntry(_tracks, &SceneTracks::sceneName, sceneName);
  // The entry found lies inside the vector, so its distance from the start is its index: the third
  // scene gives 2.
  return scene ? static_cast<int>(scene - _tracks.data()) : -1;
}

int SceneTracksStorage::GetTrackIndex(int sceneIndex, std::string_view trackCode) const {
  // Accepts the -1 that GetSceneIndex returns for an unknown scene, so the two calls can be
  // chained without a check between them.
  if (sceneIndex < 0 || sceneIndex >= std::ssize(_tracks)) return -1;
  const std::vector<SceneTracks::Data>& tracks = _tracks[static_cast<size_t>(sceneIndex)].trackData;
  const SceneTracks::Data* track = FindEntry(tracks, &SceneTracks::Data::trackName, trackCode);
  return track ? static_cast<int>(track - tracks.data()) : -1;
}

const SceneTracks::Data* SceneTracksStorage::GetTrackData(std::string_view sceneName,
                                                          std::string_view trackCode) const {
  const int scene = GetSceneIndex(sceneName), track = GetTrackIndex(scene, trackCode);
  // A negative track index covers both an unknown scene and an unknown track, so the throwing
  // overload below is reached only with valid indexes.
  return track < 0 ? nullptr : &GetTrackData(scene, track);
}

// A negative index becomes a huge unsigned number in the cast, so at() throws for it just as it
// does for one past the end.
const SceneTracks::Data& SceneTracksStorage::GetTrackData(int sceneIndex, int trackIndex) const {
  return _tracks.at(static_cast<size_t>(sceneIndex)).trackData.at(static_cast<size_t>(trackIndex));
}

std::vector<std::string> SceneTracksStorage::GetTracksForScene(std::string_view sceneName) const {
  if (const SceneTracks* scene = GetSceneTracks(sceneName)) return scene->TracksList();
  LogError("Scene {0} now found in tracks storage. Returning empty list.", sceneName);
  return {};
}

// One failed lookup logs one error: here for an unknown scene, in SurfaceByTrackName for an
// unknown track.
RoadSurfaceType SceneTracksStorage::SurfaceBySceneAndTrack(std::string_view sceneName,
                                                           std::string_view trackName) const {
  if (const SceneTracks* scene = FindEntry(_tracks, &SceneTracks::sceneName, sceneName))
    return scene->SurfaceByTrackName(trackName);
  LogError("Cant find track data for scene {0}", sceneName);
  return RoadSurfaceType::None;
}

std::vector<std::string> SceneTracksStorage::SceneNames() const {
  const auto names = _tracks | std::views::transform(&SceneTracks::sceneName);
  return {names.begin(), names.end()};
}

// Replaces the scene's whole track list rather than merging into it. Adding a scene can move the
// others in memory, so pointers obtained earlier from GetSceneTracks or GetTrackData must not be
// used afterwards.
void SceneTracksStorage::SetTracksForScene(const std::string& sceneName,
                                           std::vector<SceneTracks::Data> tracks) {
  auto scene = std::ranges::find(_tracks, sceneName, &SceneTracks::sceneName);
  // Inserting may reallocate the vector, so the iterator is taken anew from the result.
  if (scene == _tracks.end()) scene = _tracks.insert(scene, {sceneName});
  scene->trackData = std::move(tracks);
}

void SceneTracks::Data::Describe(FieldTable& table) {
  table.Field("trackName", &Data::trackName).Field("surfaceType", &Data::surfaceType);
  table.Field("recommendedCarClass", &Data::recommendedCarClass).Field("file", &Data::file);
}

void SceneTracks::Describe(FieldTable& table) {
  table.Field("sceneName", &SceneTracks::sceneName).Field("trackData", &SceneTracks::trackData);
}

void SceneTracksStorage::Describe(FieldTable& table) { table.Field("tracks", &SceneTracksStorage::_tracks); }

}  // namespace zr
