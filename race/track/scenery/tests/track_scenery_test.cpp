/*
 * Builds a whole track with its scenery in a world and probes it with rays along each segment.
 * Rays from above must find ground at the height of the spline surface, belonging to one segment;
 * rays to both sides must find a wall, and not too near.
 */
#include "race/track/scenery/track_scenery.h"

#include <gtest/gtest.h>

#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/track/road.h"
#include "race/track/road_surface.h"
#include "race/track/track.h"

namespace zr {
namespace {

TEST(TrackScenery, ClosesTheRoadWithGroundAndWalls) {
  World world;
  SceneObject& object = SceneObject::Create("track");
  // Stays inactive until the road has its track and the scenery is added.
  object.SetActive(false);
  object.Add<Road>().track = Resources::Load<Track>("tracks/first");
  object.Add<TrackScenery>();
  object.SetActive(true);
  object.Get<Road>()->Init();

  const PhysicsWorld& physics = PhysicsWorld::Main();
  const uint32_t walls = Layers::Mask({"Wall"});
  for (int id = 1; const RoadSegment* segment = Road::GetSegmentByIndex(id); ++id) {
    const SplineSurface& surface = segment->Surfaces().front();
    for (float at = 0.5f; at < segment->Lanes().front().Length(); at += 1.5f) {
      // Turns 1.3 m into a share of the road's width: with lanes 6.5 m apart it is 0.2, so the
      // outer probes are at -0.2 and 1.2.
      const float beyond = 1.3f / Distance(surface.EvaluatePosition(at, 0), surface.EvaluatePosition(at, 1));
      for (float side : {-beyond, 0.0f, 0.3f, 0.5f, 0.7f, 1.0f, 1 + beyond}) {
        const Vec3 place = surface.EvaluatePosition(at, side);
        const bool isRamp = segment->name == "7 jump" && at > 29 && at < 45;
        RayHit hit;
        ASSERT_TRUE(physics.RayCast({place + Vec3::Up() * 3, -Vec3::Up()}, 6, Road::LayerMask(), hit))
            << segment->name << " " << at << " " << side;
        // A ramp stands above the spline surface, hence the wider tolerance there.
        ASSERT_NEAR(hit.point.y, place.y, isRamp ? 2 : 0.1f) << segment->name << " " << at << " " << side;
        const RoadSurface::Info info =
            RoadSurface::GetSurfaceTypeAndSegmentsByGO(hit.collider->Object().Life());
        ASSERT_EQ(info.segments.count, 1);
      }
      // Nobody leaves the road, and only the wedge before a fork stands on it.
      const CurvePointFast middle = surface.Evaluate(at, 0.5f);
      // The wedge is 14 m long; 15 leaves some room.
      const bool isAtWedge =
          segment->RightEdge().linkSegments.size() > 1 && at > segment->Lanes().front().Length() - 15;
      // Half the width between the lanes plus the inset is where the wall stands; 0.3 m allows for
      // bends.
      const float free =
          isAtWedge ? 0
                    : Distance(surface.EvaluatePosition(at, 0), middle.position) + Track::laneInset - 0.3f;
      for (const Vec3& way : {middle.Right(), -middle.Right()}) {
        RayHit hit;
        ASSERT_TRUE(physics.RayCast({middle.position + Vec3::Up(), way}, 60, walls, hit))
            << segment->name << " " << at;
        ASSERT_GT(hit.distance, free) << segment->name << " " << at;
      }
    }
  }
}

}  // namespace
}  // namespace zr
