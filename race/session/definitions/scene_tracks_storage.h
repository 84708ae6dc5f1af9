#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "race/track/road_surface_type.h"
#include "schema/enumerations/common.h"

namespace zr {

// The tracks that one scene hosts.
struct SceneTracks {
  struct Data {
    std::string trackName;  // its code name
    RoadSurfaceType surfaceType = RoadSurfaceType::None;
    schema::CarClass recommendedCarClass = schema::CarClass::None;
    std::string file;  // the Track, under content/

    std::string Name() const;  // a label for lists
    static void Describe(FieldTable& table);
  };

  std::string sceneName;
  std::vector<Data> trackData;

  std::vector<std::string> TracksList() const;                           // the code names
  RoadSurfaceType SurfaceByTrackName(std::string_view trackName) const;  // None, with an error, when unknown
  static void Describe(FieldTable& table);
};

// The tracks of every race scene, content/race/scene_tracks.json: what the menus know of a track without loading it.
class SceneTracksStorage : public Asset {
 public:
  static const SceneTracksStorage& Shipped();  // the one that the race settings name

  // Null or -1 for what it doesn't have.
  const SceneTracks* GetSceneTracks(std::string_view sceneName) const;  // the last of that name
  int GetSceneIndex(std::string_view sceneName) const;                  // the first
  int GetTrackIndex(int sceneIndex, std::string_view trackCode) const;
  const SceneTracks::Data* GetTrackData(std::string_view sceneName, std::string_view trackCode) const;
  const SceneTracks::Data& GetTrackData(int sceneIndex, int trackIndex) const;  // throws std::out_of_range

  // These log an error for what it doesn't have.
  std::vector<std::string> GetTracksForScene(std::string_view sceneName) const;
  RoadSurfaceType SurfaceBySceneAndTrack(std::string_view sceneName, std::string_view trackName) const;

  std::vector<std::string> SceneNames() const;
  void SetTracksForScene(const std::string& sceneName, std::vector<SceneTracks::Data> tracks);

  static void Describe(FieldTable& table);

 private:
  std::vector<SceneTracks> _tracks;
};

}  // namespace zr
