// Draws views of routes as FOLDER/<route>_<number>.png, and prints what each costs. All but the last look along the road
// from behind a car's place; the last looks down from the air. tools/track_views starts it.
#include <cstdio>
#include <ctime>
#include <fstream>

#include "platform/core/format.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/world.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/track/road.h"
#include "race/track/scenery/track_scenery.h"
#include "race/track/track.h"
#include "race/track/track_objects.h"
#include "rendering/post/post_processor_attacher.h"
#include "rendering/quality/quality_profile.h"

namespace zr {
namespace {

// Of all threads together, so that a busy machine hardly changes it.
double ProcessorSeconds(auto work) {
  const std::clock_t start = std::clock();
  work();
  return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// At a share of the main way from the grid around the loop.
CurvePointFast PlaceAlong(const Track& track, float share) {
  std::vector<const RoadSegment*> way{Road::FindSegment(track.startSegment)};
  while (way.back()->RightEdge().defaultSegment->segment != way.front())
    way.push_back(way.back()->RightEdge().defaultSegment->segment);
  float left = 0;
  for (const RoadSegment* segment : way) left += segment->Lanes().front().Length();
  left = track.startDistance + share * (left - track.startDistance);
  auto segment = way.begin();
  while (left > (*segment)->Lanes().front().Length()) left -= (*segment++)->Lanes().front().Length();
  return (*segment)->Surfaces().front().Evaluate(left, 0.5f);
}

void BuildRoute(const std::string& scene, const SceneTracks::Data& route) {
  SceneObject& object = SceneObject::Create("Track");
  object.SetActive(false);
  Road& road = object.Add<Road>();
  road.track = Resources::Load<Track>(route.file);
  if (!road.track) throw TrackError(route.file + " can't be read");
  object.Add<TrackScenery>();
  object.SetActive(true);
  road.Init();
  Copy(Resources::LoadTemplate("locations/" + scene));
  SceneObject::Create("zones").Add<TrackObjects>();
}

void DrawViews(const std::string& scene, const SceneTracks::Data& route, const std::string& folder,
               int views) {
  constexpr int settlingFrames = 3;
  World world({.drawing = true});
  ZRQualitySettings::Profile{.resolutionMultiplier = 1, .useObstacles = true, .useVfx = true}.Apply();
  const double building = ProcessorSeconds([&] { BuildRoute(scene, route); });
  const Track& track = *Road::Instance()->track;
  std::printf("%s: built in %.2f s;", route.trackName.c_str(), building);

  SceneObject& eye = SceneObject::Create("Camera");
  eye.tag = "MainCamera";
  eye.Add<Camera>().farPlane = 1500;
  eye.Add<PostProcessorAttacher>();
  for (int view = 0; view < views; ++view) {
    const bool isAerial = view == views - 1;
    const CurvePointFast place =
        PlaceAlong(track, isAerial ? 0 : static_cast<float>(view) / static_cast<float>(views - 1));
    const Quat heading = Quat::LookAlong(place.Forward());
    eye.SetPose(place.position + heading * (isAerial ? Vec3{0, 130, -60} : Vec3{0, 3, -6}),
                heading * (isAerial ? Quat::Euler(17, 20, 0) : Quat::Euler(-3, 0, 0)));
    std::shared_ptr<Texture> picture;
    double seconds = 0;
    for (int frame = 0; frame < settlingFrames; ++frame) {
      seconds = ProcessorSeconds([&] {
        world.Frame(1 / 60.0);
        picture = Device::ReadScreen();
      });
    }
    std::ofstream(Format("{0}/{1}_{2:00}.png", folder, route.trackName, view + 1), std::ios::binary)
        << picture->EncodePng();
    std::printf(" %d/%dk/%.0f", Device::LastFrame().drawCalls, Device::LastFrame().triangles / 1000,
                seconds * 1000);
  }
  std::printf(" draw calls/triangles/ms\n");
}

}  // namespace
}  // namespace zr

int main(int count, char** arguments) try {
  using namespace zr;
  if (count < 2) throw std::invalid_argument("usage: track_views FOLDER [PART_OF_CODE_NAME [VIEWS]]");
  const std::string part = count > 2 ? arguments[2] : "";
  const int views = std::max(count > 3 ? std::atoi(arguments[3]) : 4, 2);
  std::vector<SceneTracks> scenes;
  {
    const World world;
    for (const std::string& name : SceneTracksStorage::Shipped().SceneNames())
      scenes.push_back(*SceneTracksStorage::Shipped().GetSceneTracks(name));
  }
  Device::Open({960, 540, false, ""});
  for (const SceneTracks& scene : scenes)
    for (const SceneTracks::Data& route : scene.trackData)
      if (route.trackName.find(part) != std::string::npos)
        DrawViews(scene.sceneName, route, arguments[1], views);
  Device::Close();
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
