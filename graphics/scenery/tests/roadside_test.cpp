/*
 * Builds the cities of the shipped routes without a graphics device and checks that none of their
 * renderers reaches into the space where cars drive. Each build replaces the last route and
 * location, so only one city stands at a time. The check walks along the segments and compares the
 * mesh's vertices with the road's cross-section.
 */
#include "graphics/scenery/roadside.h"

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "race/track/road.h"
#include "race/track/scenery/track_scenery.h"
#include "race/track/track.h"
#include "testing/world_test.h"

namespace zr {
namespace {

class Cities : public WorldTest {
 protected:
  // The renderers that the city of that scene puts along the track.
  std::vector<Ref<MeshRenderer>> Build(const std::string& scene, const std::string& file) {
    DestroyNow(_location);
    DestroyNow(_route);
    _route = SceneObject::Create("route");
    // Kept inactive until the track is set, so that the components don't start without it.
    _route->SetActive(false);
    _route->Add<Road>().track = Resources::Load<Track>(file);
    _route->Add<TrackScenery>();
    _route->SetActive(true);
    _route->Get<Road>()->Init();
    // Comes after the road, because the scenery looks for one in the world as it is created and
    // builds nothing without it.
    _location = Copy(Resources::LoadTemplate("locations/" + scene));
    return _location->Find("Roadside")->GetAllInChildren<MeshRenderer>();
  }

  // Whether something of the renderer stands where cars drive.
  static bool IsInTheWay(const MeshRenderer& renderer) {
    constexpr float lowest = 0.5f, highest = 5;  // metres above the road
    Bounds near = renderer.WorldBounds();
    // A rough test with the widened box spares distant renderers the look at each vertex.
    near.extents += Vec3::One() * 8;
    for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
      const SplineSurface& surface = segment->Surfaces().front();
      for (float at = 0; at < segment->Lanes().front().Length(); at += 8) {
        const CurvePointFast middle = surface.Evaluate(at, 0.5f);
        if (!near.Contains(middle.position)) continue;
        const float halfWidth = Distance(middle.position, surface.EvaluatePosition(at, 0));
        for (const Vertex& vertex : renderer.mesh->vertices) {
          const Vec3 local =
              Inverse(middle.rotation) * (renderer.Pose().Point(vertex.position) - middle.position);
          // Slices of 4 metres to either side of samples 8 metres apart leave no gap along the
          // road. The heights let kerbs below 0.5 metres and arches above 5 pass.
          if (std::fabs(local.x) < halfWidth && std::fabs(local.z) < 4 && local.y > lowest &&
              local.y < highest)
            return true;
        }
      }
    }
    return false;
  }

 private:
  Ref<SceneObject> _route, _location;
};

TEST_F(Cities, AreBuiltOnlyToBeDrawnAndKeepOffEveryRoad) {
  // Has to come before BuildAlsoUndrawn, whose setting stays with this world.
  EXPECT_TRUE(Build("TOKYO", "tracks/first").empty());
  Roadside::BuildAlsoUndrawn();
  const SceneTracksStorage& storage = SceneTracksStorage::Shipped();
  for (const std::string& scene : storage.SceneNames()) {
    for (const SceneTracks::Data& route : storage.GetSceneTracks(scene)->trackData) {
      const std::vector<Ref<MeshRenderer>> renderers = Build(scene, route.file);
      // Without a lower limit a city that failed to build would pass the test below.
      EXPECT_GT(renderers.size(), 300u) << route.trackName;
      for (const Ref<MeshRenderer>& renderer : renderers) {
        const Vec3 place = renderer->Object().Position();
        EXPECT_FALSE(IsInTheWay(*renderer))
            << route.trackName << ": " << renderer->Name() << " at " << place.x << ", " << place.z;
      }
    }
  }
}

}  // namespace
}  // namespace zr
