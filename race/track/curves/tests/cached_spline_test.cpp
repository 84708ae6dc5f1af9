/*
 * Checks how CachedSpline locates points on a line and how VisibilityManager limits what a zone
 * shows, on two shapes whose right answers can be worked out by hand. Through builds a line from
 * nodes, and Hairpin uses it for one that doubles back. Locate writes its results into the
 * fixture's distance, position and tangent, so an expectation on those speaks of the latest Locate
 * and has to come after it.
 */
#include "race/track/curves/cached_spline.h"

#include "race/track/curves/node_spline.h"
#include "race/track/curves/visibility_manager.h"
#include "testing/world_test.h"

namespace zr {
namespace {

class CachedSplines : public WorldTest {
 protected:
  // The object stays inactive while its components are added and filled, so that the nodes and the
  // spline reference are in place before it is activated.
  static CachedSpline& Through(std::vector<NodeSpline::Node> nodes) {
    SceneObject& object = SceneObject::Create("line");
    object.SetActive(false);
    object.Add<NodeSpline>().nodes = std::move(nodes);
    CachedSpline& cached = object.Add<CachedSpline>();
    cached.spline = object.Get<NodeSpline>();
    object.SetActive(true);
    return cached;
  }
  // 100 m north, round to the right, and back again 20 m further east.
  static CachedSpline& Hairpin() {
    return Through({{{0, 0, 0}},
                    {{0, 0, 100}},
                    {{10, 0, 110}, {1, 0, 0}},
                    {{20, 0, 100}, {0, 0, -1}},
                    {{20, 0, 0}, {0, 0, -1}}});
  }
  CachedSpline::SplinePosition Locate(const CachedSpline& line, const Vec3& point,
                                      std::optional<CachedSpline::SplinePosition> previous = {}) {
    return line.GetPositionOnSpline(point, distance, position, tangent, previous);
  }

  float distance = 0;
  Vec3 position, tangent;
};

TEST_F(CachedSplines, AStraightIsOnePartThatLocatesPointsBesideItAndHoldsThoseBeyond) {
  const CachedSpline& line = Through({{{0, 0, 0}}, {{0, 0, 50}}});
  ASSERT_EQ(line.Parts().size(), 1u);
  struct Case {
    Vec3 point;
    float splinePosition, distance;
  };
  // The expected place is z / 50, so z = 10 gives 0.2, and the height of 7 adds nothing to the
  // distance. Left of the line the distance is positive, right of it negative. Well past an end it
  // is the plain distance to that end: 3 m aside and 4 m beyond make 5.
  for (const Case& expected : {Case{{-2, 7, 10}, 0.2f, 2},
                               {{3, 0, 25}, 0.5f, -3},
                               {{3, 0, 50.2f}, 1, -3},
                               {{3, 0, 54}, 1, 5},
                               {{3, 0, -4}, 0, 5}}) {
    EXPECT_NEAR(Locate(line, expected.point).globalPosition, expected.splinePosition, 1e-3);
    EXPECT_NEAR(distance, expected.distance, 0.01);
    EXPECT_NEAR(position.z, expected.splinePosition * 50, 0.01);
  }
  // Positions outside 0 to 1 give the nearer end.
  EXPECT_EQ(line.GetPositionOnSpline(-1, position, tangent), CachedSpline::StartSplinePos());
  EXPECT_EQ(line.GetPositionOnSpline(2, position, tangent), line.EndSplinePos());
}

TEST_F(CachedSplines, FollowsTheSplineRoundABendFromThePreviousAnswer) {
  const CachedSpline& line = Hairpin();
  EXPECT_GT(line.Parts().size(), 10u);
  CachedSpline::SplinePosition place;
  for (int i = 0; i <= 200; ++i) {
    const float at = static_cast<float>(i) / 200;
    const Vec3 exact = line.spline->Position(at);
    ASSERT_LT(Distance(line.GetPositionOnSpline(at), exact), 0.1f) << at;
    // Each answer is the hint for the next search; the first search gets a default place.
    place = Locate(line, exact, place);
    ASSERT_NEAR(place.globalPosition, at, 0.002);
  }
}

TEST_F(CachedSplines, WhereItDoublesBackTheNearerWayWinsUnlessJumpsAreDear) {
  CachedSpline& line = Hairpin();
  // The way out runs along x = 0 and the way back along x = 20, so this point is 11 m from the one
  // and 9 m from the other. It lies to the right of both directions, hence the negative distances.
  const Vec3 nearerTheWayBack{11, 0, 30};
  const CachedSpline::SplinePosition outward = Locate(line, nearerTheWayBack);
  EXPECT_NEAR(distance, -11, 0.1);

  line.goingBack = true;
  EXPECT_GT(Locate(line, nearerTheWayBack).globalPosition, 0.8f);
  EXPECT_GT(Locate(line, nearerTheWayBack, outward).globalPosition, 0.8f);
  EXPECT_NEAR(distance, -9, 0.1);
  // From here on the previous answer on the way out outweighs the 2 m by which the way back is
  // nearer.
  line.hackDistance = true;
  EXPECT_EQ(Locate(line, nearerTheWayBack, outward), outward);
}

TEST_F(CachedSplines, AZoneShowsOnlyItsRanges) {
  CachedSpline &listed = Hairpin(), &other = Hairpin();
  SceneObject& zone = SceneObject::Create("zone");
  zone.SetActive(false);
  VisibilityManager& manager = zone.Add<VisibilityManager>();
  // Had the first range, 0 to 1, counted as well, 0.41 would be visible below.
  manager.zones = {{zone, {{listed, {{0, 1}}}, {listed, {{0.2f, 0.4f}}}}}};
  zone.SetActive(true);
  EXPECT_TRUE(manager.IsVisibleInCurrentZone(other, 0.9f));

  manager.SetCurrentZone(zone);
  EXPECT_TRUE(manager.IsVisibleInCurrentZone(listed, 0.2f) && manager.IsVisibleInCurrentZone(listed, 0.4f));
  EXPECT_FALSE(manager.IsVisibleInCurrentZone(listed, 0.41f) || manager.IsVisibleInCurrentZone(other, 0.3f));
}

}  // namespace
}  // namespace zr
