// Draws views of routes as FOLDER/<route>_<number>.png, and prints what each costs. All but the last look along the road
// from behind a car's place; the last looks down from the air. Views of one's own, as for content/ui/photos, are written
// SHARE,X,Y,Z,PITCH,YAW: a share of the way, then the place in metres and the turn in degrees, both as the road runs there.
// tools/track_views starts it.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fstream>

#include "foundation/text/text.h"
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

struct View {
  float share;  // of the main way
  Vec3 offset;  // metres right, above and ahead
  Vec2 turn;    // degrees down and to the right

  static View Parse(std::string_view text) {
    std::vector<float> numbers;
    for (std::string_view word : Split(text, ","))
      numbers.push_back(static_cast<float>(ParseNumber(word).value_or(0)));
    numbers.resize(6);
    return {numbers[0], {numbers[1], numbers[2], numbers[3]}, {numbers[4], numbers[5]}};
  }
};

std::vector<View> UsualViews(int count) {
  std::vector<View> views;
  for (int i = 0; i < count - 1; ++i)
    views.push_back({static_cast<float>(i) / static_cast<float>(count - 1), {0, 3, -6}, {-3, 0}});
  views.push_back({0, {0, 130, -60}, {17, 20}});
  return views;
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
  road.track = Track::Load(route.file);
  object.Add<TrackScenery>();
  object.SetActive(true);
  road.Init();
  Copy(Resources::LoadTemplate("locations/" + scene));
  SceneObject::Create("zones").Add<TrackObjects>();
}

void DrawViews(const std::string& scene, const SceneTracks::Data& route, const std::string& folder,
               const std::vector<View>& views) {
  constexpr int settlingFrames = 3;
  World world({.drawing = true});
  ZRQualitySettings::Profile{.resolutionMultiplier = 1, .useObstacles = true, .useVfx = true}.Apply();
  const double building = ProcessorSeconds([&] { BuildRoute(scene, route); });
  world.Frame(0);  // throws what is wrong with the route
  const Track& track = *Road::Instance()->track;
  std::printf("%s: built in %.2f s;", route.trackName.c_str(), building);

  SceneObject& eye = SceneObject::Create("Camera");
  eye.tag = "MainCamera";
  eye.Add<Camera>().farPlane = 1500;
  eye.Add<PostProcessorAttacher>();
  int number = 0;
  for (const View& view : views) {
    const CurvePointFast place = PlaceAlong(track, view.share);
    const Quat heading = Quat::LookAlong(place.Forward());
    eye.SetPose(place.position + heading * view.offset, heading * Quat::Euler(view.turn.x, view.turn.y, 0));
    std::shared_ptr<Texture> picture;
    double seconds = 0;
    for (int frame = 0; frame < settlingFrames; ++frame) {
      seconds = ProcessorSeconds([&] {
        world.Frame(1 / 60.0);
        picture = Device::ReadScreen();
      });
    }
    std::ofstream(Format("{0}/{1}_{2:00}.png", folder, route.trackName, ++number), std::ios::binary)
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
  std::vector<View> views = UsualViews(std::max(count == 4 ? std::atoi(arguments[3]) : 4, 2));
  if (std::strchr(arguments[count - 1], ',')) {
    views.clear();
    std::transform(arguments + 3, arguments + count, std::back_inserter(views), &View::Parse);
  }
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
