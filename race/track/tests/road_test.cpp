/*
 * Checks the road network on small roads of straight segments: how segments are numbered and
 * joined, how ways are measured, and how a position finds its lane, moves along it and passes
 * junctions. Build, or SetNetwork followed by Init, makes the road that the static lookups then
 * read, so it has to come before them. Lanes lie 4 m apart, the first on the given line and the
 * next ones to its right; many expected numbers follow from that.
 */
#include "race/tests/road_fixture.h"
#include "race/track/road_position_static.h"
#include "race/track/road_surface.h"

namespace zr {
namespace {

using Sample = RoadPositionStatic::Sample;

// Puts a position on a segment without any search. The default of 0.5 is halfway between the first
// two lanes, 2 m to the right of the segment's line.
RoadPosition At(const RoadSegment& segment, float splineParameter, float laneInterpolator = 0.5f) {
  RoadPosition position;
  RoadPositionStatic::InitState(position, &segment, 0, laneInterpolator, splineParameter);
  return position;
}

// Numbers start at 1 and follow the sorted names, not the order given to Build. The other tests
// look segments up by these numbers, so renaming a segment there can shift them.
TEST_F(RoadTest, NumbersSegmentsByName) {
  RoadSegment empty;
  empty.name = "B";
  Build({StraightSegment("b", {}, {0, 0, 100}), empty, StraightSegment("Z", {50, 0, 0}, {50, 0, 100})});
  EXPECT_EQ(log.Complaints(),
            std::vector<std::string>{"Fast splines are absent for segment B. Regenerate them!"});
  // Capitals come first, and a dropped segment leaves no gap.
  EXPECT_EQ(Road::GetSegmentByIndex(1)->name, "Z");
  EXPECT_EQ(Road::GetSegmentByIndex(2)->name, "b");
  for (int id : {-1, 0, 3}) EXPECT_EQ(Road::GetSegmentByIndex(id), nullptr);
  EXPECT_EQ(RoadSegmentRef(nullptr), nullptr);
  EXPECT_EQ(RoadSegmentRef(nullptr).segmentId, -1);
  EXPECT_EQ(Road::GetSegmentByIndex(1)->MapForward(), -Vec3::Up());
}

TEST_F(RoadTest, FindsLanes) {
  Build({StraightSegment("across", {-50, 0, 1}, {50, 0, 1}),
         StraightSegment("along", {3.5f, 0, -50}, {3.5f, 0, 50}),
         StraightSegment("twin", {3.5f, 0, -50}, {3.5f, 0, 50})});
  RoadSegment& across = *Road::GetSegmentByIndex(1);
  // 1 m away but across costs 4; 3.5 m away and parallel wins, whichever way it runs. The first of equals stays.
  EXPECT_EQ(Road::FindClosestLane({}, 50).segmentId, 1);
  EXPECT_EQ(Road::FindClosestLaneWithDirectionSnapping({}, Vec3::Forward(), 50, 3).segmentId, 2);
  EXPECT_EQ(Road::FindClosestLaneWithDirectionSnapping({}, -Vec3::Forward(), 50, 3).segmentId, 2);
  // Now the heading favours the nearer road: it costs its 1 m alone, the parallel pair 3.5 + 3 =
  // 6.5.
  EXPECT_EQ(Road::FindClosestLaneWithDirectionSnapping({}, Vec3::Right(), 50, 3).segmentId, 1);
  EXPECT_FALSE(Road::FindClosestLane({0, 60, 0}, 50));
  // A disabled segment drops out of the search over the whole road, so the next nearest is found,
  // 3.5 m away. A search on that very segment still finds its lanes.
  across.MarkDisabled();
  EXPECT_EQ(Road::FindClosestLane({}, 50).segmentId, 2);
  EXPECT_EQ(Road::FindClosestLaneOnSegment({}, across).lane, &across.Lanes()[0]);
}

TEST_F(RoadTest, CrossroadsFollowTheirRules) {
  CrossRoad joint = Join("a", {"b", "c", "d"});
  joint.rules[4].rule = RoadSelectionRule::Default;  // a second default doesn't count
  Build({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {0, 0, 200}),
         StraightSegment("c", {0, 0, 100}, {60, 0, 200}), StraightSegment("d", {0, 0, 100}, {-60, 0, 200})},
        {joint});
  const RoadSegmentEdge& end = Road::GetSegmentByIndex(1)->RightEdge();
  const RoadSegmentEdge& b = Road::GetSegmentByIndex(2)->LeftEdge();
  const RoadSegmentEdge& c = Road::GetSegmentByIndex(3)->LeftEdge();
  EXPECT_EQ(end.defaultSegment, &b);
  // Join named d as well, but with the second default it is missing from the links.
  EXPECT_EQ(end.linkSegments, (std::vector<const RoadSegmentEdge*>{&b, &c}));
  EXPECT_EQ(end.crossRoad->EntryRange(), 10);
  EXPECT_EQ(Road::GetSegmentByIndex(2)->RightEdge().crossRoad, nullptr);
  EXPECT_TRUE(Road::GetSegmentByIndex(2)->Lanes()[0].isCrossRoadLane);
  EXPECT_FALSE(Road::GetSegmentByIndex(1)->Lanes()[0].isCrossRoadLane);
}

TEST_F(RoadTest, JoinsManyLanesWhereTheyMeet) {
  auto joined = [](const RoadLane& lane) { return lane.rightEdge ? lane.rightEdge->node->size() : 0; };
  // Each lane of a ends 0.5 m from one of b and 0.5 m from one of c, so three lanes share a node.
  // b and c are 1 m apart there; being close to a's lane is enough.
  Build({StraightSegment("a", {}, {0, 0, 100}, 3), StraightSegment("b", {0.5f, 0, 100}, {0.5f, 0, 200}, 3),
         StraightSegment("c", {-0.5f, 0, 100}, {-0.5f, 0, 200}, 3)},
        {Join("a", {"b", "c"})});
  for (const RoadLane& lane : Road::GetSegmentByIndex(1)->Lanes()) EXPECT_EQ(joined(lane), 3u);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>());
}

TEST_F(RoadTest, JoinsNoLanesFartherApart) {
  // 0.9 m is already too far, though 0.5 m was not. One complaint covers all three lanes.
  Build({StraightSegment("a", {}, {0, 0, 100}, 3), StraightSegment("b", {0.9f, 0, 100}, {0.9f, 0, 200}, 3)},
        {Join("a", {"b"})});
  EXPECT_FALSE(Road::GetSegmentByIndex(1)->Lanes()[0].rightEdge);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>{"Cannot create node after a"});
}

TEST_F(RoadTest, SwitchesTakeBranchesOut) {
  // Set without Init, because the switch has to be in place by the time the road is initialised.
  road.SetNetwork({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {0, 0, 200}),
                   StraightSegment("c", {0, 0, 100}, {60, 0, 200})},
                  {Join("a", {"b", "c"})});
  SceneObject& object = SceneObject::Create("switch");
  // Stays inactive while its list is filled, so that it finds the states when it wakes.
  object.SetActive(false);
  RoadSegmentDisable& off = object.Add<RoadSegmentDisable>();
  const FieldInfo& states = *TypeOf<RoadSegmentDisable>().Find("segmentStates");
  auto& list = *reinterpret_cast<std::vector<RoadSegmentDisable::SegmentState>*>(
      reinterpret_cast<std::byte*>(&off) + states.offset);
  // The entries go by the order of the segments, so the second one switches b off.
  list = {{false, {}}, {true, {}}, {false, {}}};
  object.SetActive(true);
  road.Init();
  const RoadSegment& b = *Road::GetSegmentByIndex(2);
  EXPECT_TRUE(b.IsDisabled());
  // b was the default, and c doesn't take over that role although it is still linked.
  EXPECT_EQ(Road::GetSegmentByIndex(1)->RightEdge().defaultSegment, nullptr);
  EXPECT_EQ(Road::GetSegmentByIndex(1)->RightEdge().linkSegments.size(), 1u);
  object.SetActive(false);
  EXPECT_FALSE(b.IsDisabled());
  EXPECT_GT(log.Take("Cannot create node after a"), 0);
}

TEST_F(RoadTest, MeasuresWaysAlongTheRoad) {
  // a leads to b, b to c, and from there no way leads on.
  Build({StraightSegment("a", {}, {0, 0, 150}), StraightSegment("b", {0, 0, 150}, {0, 0, 250}),
         StraightSegment("c", {0, 0, 250}, {0, 0, 350})},
        {Join("a", {"b"}), Join("b", {"c"})});
  const RoadPosition from = At(*Road::GetSegmentByIndex(1), 40), to = At(*Road::GetSegmentByIndex(3), 30);
  // 110 m remain on a, then come 100 m of b and 30 m of c.
  EXPECT_FLOAT_EQ(Road::GetDistanceTo(from, to), 240);
  EXPECT_FLOAT_EQ(Road::GetDistanceTo(from, At(*Road::GetSegmentByIndex(1), 10)), 30);  // behind, too
  EXPECT_EQ(Road::GetDistanceTo(RoadPosition(), to), Road::unreachable);
  // The last search began at the end of the last segment, from which nothing else is reached.
  const RoadSegment& last = *Road::GetSegmentByIndex(3);
  // Given only an edge, the call answers from the search before it. Another search in between
  // could change both results, so these two lines must stay where they are.
  EXPECT_EQ(Road::GetDistanceTo(last.RightEdge()), 0);
  EXPECT_EQ(Road::GetDistanceTo(last.LeftEdge()), Road::unreachable);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>());

  const RoadLane &start = Road::GetSegmentByIndex(1)->Lanes()[0],
                 &end = Road::GetSegmentByIndex(3)->Lanes()[0];
  // The start counts as a point, the end doesn't: 40 m in steps of 5 give 0 to 35, so 8 points.
  // Likewise 240 m in steps of 7 give 0 to 238, so 35.
  EXPECT_EQ(Road::GetPointsPathTo(start, 10, start, 50, 5).size(), 8u);
  const std::vector<Vec3> points = Road::GetPointsPathTo(start, 40, end, 30, 7);
  ASSERT_EQ(points.size(), 35u);
  // A step is carried over a segment's end: the last point on a is at z = 145 and the next at 152
  // on b, not at the joint at 150.
  for (size_t i = 1; i < points.size(); ++i) EXPECT_NEAR(points[i].z - points[i - 1].z, 7, 0.01f);
  EXPECT_THROW(Road::GetPointsPathTo(start, 0, end, 9, 0), std::invalid_argument);
}

TEST_F(RoadTest, ReportsAMissingWayOnce) {
  Build({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {0, 0, 200}),
         StraightSegment("c", {50, 0, 100}, {50, 0, 200}), StraightSegment("d", {50, 0, 200}, {50, 0, 300})},
        {Join("a", {"b"}), Join("c", {"d"})});
  // The second round must give the same answer but add no second complaint.
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(
        Road::GetDistanceTo(At(*Road::GetSegmentByIndex(1), 1), At(*Road::GetSegmentByIndex(4), 1), true),
        Road::unreachable);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>{"Can't find path from segment a to segment d"});
}

TEST_F(RoadTest, AttachesToLanes) {
  Build({StraightSegment("a", {}, {0, 0, 100})});
  // Shared by all calls below, so each one starts from what the one before has left.
  RoadPosition position;
  auto attach = [&](float x, float desired) {
    RoadPositionStatic::AttachToRoad(position, {x, 0, 20}, Vec3::Forward(), false, desired);
    return position.laneInterpolator;
  };
  EXPECT_EQ(attach(2, -1), 0);  // a half goes to the even lane
  EXPECT_EQ(attach(2.8f, -1), 1);
  EXPECT_EQ(position.laneIndexDesired, 1);
  EXPECT_EQ(attach(2, 0.3f), 0.3f);
  EXPECT_EQ(position.laneIndexDesired, 1);
  const RoadSegment* segment = Road::GetSegmentByIndex(1);
  EXPECT_FALSE(RoadPositionStatic::TryAttachToSegment(position, {9, 0, 20}, segment, false, true));
  EXPECT_TRUE(RoadPositionStatic::TryAttachToSegment(position, {1, 0, 20}, segment, false, true));

  // At 60 m from the outer lane no road is near enough. The segment and lane found just before
  // must not linger in the position.
  RoadPositionStatic::AttachToRoad(position, {64, 0, 20}, Vec3::Forward());
  EXPECT_EQ(position.segmentId, -1);
  EXPECT_EQ(position.laneIndex, 0);
  EXPECT_EQ(position.laneInterpolator, 0);
  EXPECT_EQ(position.splineParameter, 100);
  EXPECT_TRUE(RoadPositionStatic::GetCurrentLane(position).IsVoid());
}

TEST_F(RoadTest, TracesSideways) {
  Build({StraightSegment("a", {}, {0, 0, 100}, 3)});
  // 2 m from the first lane, lanes at 0, 4 and 8.
  const RoadPosition position = At(*Road::GetSegmentByIndex(1), 20);
  struct Case {
    float offset, x;
  };
  // The start is at x = 2. Small offsets are simply added, 2 + 4 = 6, while large ones stop at the
  // outer lanes: 20 ends at 8 and -20 at 0.
  for (const Case& c : {Case{1, 3}, {4, 6}, {20, 8}, {-1, 1}, {-20, 0}})
    EXPECT_NEAR(RoadPositionStatic::TraceSide(position, c.offset).position.x, c.x, 1e-3f) << c.offset;
  for (int lane = 0; lane < 3; ++lane)
    EXPECT_NEAR(RoadPositionStatic::GetSideDistance(position, lane), static_cast<float>(lane) * 4 - 2, 1e-3f);
}

TEST_F(RoadTest, TracesAcrossSegmentEnds) {
  Build({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {60, 0, 180}),
         StraightSegment("c", {0, 0, 100}, {0, 0, 200})},
        {Join("a", {"b", "c"})});
  const RoadPosition position = At(*Road::GetSegmentByIndex(1), 90);
  RoadPositionStatic::TraceState reached;
  Sample sample;
  // 10 m remain on a, so the trace ends 20 m into the next segment.
  EXPECT_TRUE(RoadPositionStatic::TraceForward(position, 30, sample, false, &reached));
  EXPECT_EQ(reached.segment.segmentId, 2);  // by default
  EXPECT_NEAR(reached.splineParameter, 20, 0.01f);
  // The flag prefers the branch that turns least, here c, to the default b.
  EXPECT_TRUE(RoadPositionStatic::TraceForward(position, 30, sample, true, &reached));
  EXPECT_EQ(reached.segment.segmentId, 3);  // straight ahead
  EXPECT_TRUE(RoadPositionStatic::TraceForward(At(*Road::GetSegmentByIndex(3), 10), -30, sample));
  EXPECT_NEAR(sample.position.z, 80, 0.01f);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>());

  // 90 + 300 = 390 lies far beyond c's end at 200. The trace fails, yet the sample holds the last
  // place that could be reached.
  EXPECT_FALSE(RoadPositionStatic::TraceForward(position, 300, sample, true));
  EXPECT_EQ(log.Complaints(), std::vector<std::string>{"End of the segment is reached: c"});
  EXPECT_NEAR(sample.position.z, 200, 0.01f);
  // Neither offset can be used up by walking along segments, so both are refused and the sample
  // stays at the start.
  for (float offset : {NAN, INFINITY}) {
    EXPECT_FALSE(RoadPositionStatic::TraceForward(position, offset, sample));
    EXPECT_NEAR(sample.position.z, 90, 0.01f);
  }
  EXPECT_FALSE(RoadPositionStatic::IsEndOfRaceTraceState(position, 30));
  EXPECT_TRUE(RoadPositionStatic::IsEndOfRaceTraceState(At(*Road::GetSegmentByIndex(3), 90), 30));

  // Along the axes of the car, not of the road.
  const Sample slanted = RoadPositionStatic::TraceExperimental2(At(*Road::GetSegmentByIndex(1), 50), 1, 0,
                                                                Quat::AngleAxis(30, Vec3::Up()));
  // The start is (2, 50). One metre ahead of a car turned by 30 degrees adds sin 30 = 0.5 to x and
  // cos 30 = 0.866 to z.
  EXPECT_NEAR(slanted.position.x, 2.5f, 0.01f);
  EXPECT_NEAR(slanted.position.z, 50.866f, 0.01f);
}

TEST_F(RoadTest, StaysOnTheRoadWhereOnlyItsLastLaneGoesOn) {
  RoadSegment shoulder = StraightSegment("b", {0, 0, 100}, {0, 0, 200});
  shoulder.fastSplines[0].isUseful = false;
  Build({StraightSegment("a", {}, {0, 0, 100}), shoulder}, {Join("a", {"b"})});
  Sample sample;
  EXPECT_TRUE(RoadPositionStatic::TraceForward(At(*Road::GetSegmentByIndex(1), 90), 30, sample));
  // The start is at x = 2, between a's lanes. As b's first lane can't be used, the trace moves
  // over to the second one at x = 4 instead of stopping.
  EXPECT_NEAR(sample.position.x, 4, 0.01f);
  EXPECT_NEAR(sample.position.z, 120, 0.01f);
  EXPECT_EQ(log.Complaints(), std::vector<std::string>{"Unusual case 1: a"});
}

TEST_F(RoadTest, KnowsWhenACarIsInAJunction) {
  CrossRoad joint = Join("a", {"b", "c"});
  joint.exitCrossRadius = 20;
  Build({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {0, 0, 200}),
         StraightSegment("c", {0, 0, 100}, {60, 0, 180})},
        {joint});
  RoadPosition position = At(*Road::GetSegmentByIndex(1), 85);
  position.desiredCrossSegmentId = 3;
  struct Case {
    float z;
    bool isInside;
  };
  // The junction is at z = 100. A car enters it within 10 m and leaves it beyond 20 m, so that it
  // doesn't flicker between the two. Each step judges the place before: the first 95 is judged by
  // 85 and is still outside, the second by 95 and is inside. The first 75 is judged by 85, 15 m
  // away, and stays inside; the second by 75, 25 m away, and is out.
  for (const Case& c : {Case{85, false}, {95, false}, {95, true}, {85, true}, {75, true}, {75, false}}) {
    RoadPositionStatic::UpdateTarget(position, {2, 0, c.z}, Vec3::Forward());
    RoadPositionStatic::Validate(position);  // judges by the place found in the step before
    EXPECT_EQ(position.isInsideCrossroad, c.isInside) << c.z;
  }
  // The branch that the input asks for wins, wherever the car points.
  for (float z : {95.0f, 101.0f}) {
    // At 95 the place before was 75, so the car is still outside; at 101 it is judged by 95 and
    // enters. The flag is false both times the argument is read, so -1 is passed.
    RoadPositionStatic::UpdateTarget(position, {2, 0, z}, Vec3::Forward());
    RoadPositionStatic::Validate(position, position.isInsideCrossroad ? 3 : -1);
  }
  // Only now, inside the junction, is c asked for, and it is taken although b lies straight ahead.
  RoadPositionStatic::Validate(position, 3);
  EXPECT_EQ(position.segmentId, 3);
}

TEST_F(RoadTest, StaysOnTheSegmentUnderItsWheels) {
  // Two roads cross one above the other.
  Build({StraightSegment("below", {}, {0, 0, 100}),
         StraightSegment("bridge", {-50, 1.5f, 48}, {50, 1.5f, 48})});
  auto validate = [](const Vec3& point, const Vec3& forward, std::initializer_list<uint8_t> wheels) {
    RoadPosition position;
    RoadPositionStatic::UpdateTarget(position, point, forward);
    for (uint8_t id : wheels) position.preferredSegmentIds.ids[position.preferredSegmentIds.count++] = id;
    RoadPositionStatic::Validate(position);
    return position.segmentId;
  };
  // About as far from both the heading decides, else the distance.
  EXPECT_EQ(validate({2, 0.6f, 46}, Vec3::Forward(), {1, 2}), 1);
  // The point is 0.6 m above one road and 0.9 m below the other, close enough for the heading to
  // decide.
  EXPECT_EQ(validate({2, 0.6f, 46}, Vec3::Right(), {1, 2}), 2);
  // 0 m against 1.5 m is too unequal, so the lower road wins although the car points along the
  // bridge.
  EXPECT_EQ(validate({2, 0, 46}, Vec3::Right(), {1, 2}), 1);
  // The lower road is nearer, 0.2 m against 1.3 m, but the wheels name only the bridge.
  EXPECT_EQ(validate({2, 0.2f, 46}, Vec3::Right(), {2}), 2);
}

TEST_F(RoadTest, SurfacesTellTypeAndSegments) {
  Build({StraightSegment("a", {}, {0, 0, 100}), StraightSegment("b", {0, 0, 100}, {0, 0, 200})});
  // Type and segments are set while the object is inactive, so that the surface has them when it
  // wakes.
  auto add = [](const char* name, RoadSurfaceType type, std::vector<std::string> segments) {
    SceneObject& object = SceneObject::Create(name);
    object.SetActive(false);
    RoadSurface& surface = object.Add<RoadSurface>();
    surface.type = type;
    surface.segments = std::move(segments);
    object.SetActive(true);
    return Ref<SceneObject>(object);
  };
  // No segment is called x. That is reported once, and a and b are kept all the same.
  const Ref<SceneObject> sand = add("beach", RoadSurfaceType::Sand, {"a", "b", "x"});
  add("ice", RoadSurfaceType::Ice, {"b"});
  const RoadSurface::Info info = RoadSurface::GetSurfaceTypeAndSegmentsByGO(sand->Life());
  EXPECT_EQ(info.type, RoadSurfaceType::Sand);
  EXPECT_EQ(info.segments, (RoadPosition::Preferred{{1, 2, 0, 0}, 2}));
  EXPECT_EQ(log.Complaints(), std::vector<std::string>{"RoadSurface beach error"});
  EXPECT_EQ(RoadSurface::GetTypeByGO(road.Object().Life()), RoadSurfaceType::None);

  // Goes by type, so the ice on b stays as it is.
  RoadSurface::ReplaceSurfaceType(RoadSurfaceType::Sand, RoadSurfaceType::Snow);
  EXPECT_EQ(RoadSurface::GetTypeBySegment(Road::GetSegmentByIndex(1)), RoadSurfaceType::Snow);
  // The last one counts.
  EXPECT_EQ(RoadSurface::GetTypeBySegment(Road::GetSegmentByIndex(2)), RoadSurfaceType::Ice);
  EXPECT_EQ(RoadSurface::GetTypeByGO(sand->Life()), RoadSurfaceType::Snow);
  sand->SetActive(false);
  EXPECT_EQ(RoadSurface::GetTypeByGO(sand->Life()), RoadSurfaceType::None);
}

}  // namespace
}  // namespace zr
