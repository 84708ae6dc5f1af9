#include <random>

#include "race/tests/road_fixture.h"
#include "race/track/car_drive_spline.h"

namespace zr {
namespace {

TEST(SplineCurve, SamplesByDistance) {
  const SplineCurve curve({{{0, 0, 0}, Quat()}, {{0, 0, 2}, Quat()}, {{0, 0, 4}, Quat::Euler(0, 90, 0)}}, 4);
  struct Case {
    float distance, unsafe, held;
  };
  for (const Case& c :
       {Case{-5, 0, 0}, {-1, -1, 0}, {1, 1, 1}, {3, 3, 3}, {4, 4, 4}, {9, 4, 4}, {NAN, 0, 0}}) {
    EXPECT_FLOAT_EQ(curve.SamplePositionByDistanceUnsafe(c.distance).z, c.unsafe) << c.distance;
    EXPECT_FLOAT_EQ(curve.GetPointByDistanceUnsafe(c.distance).position.z, c.unsafe) << c.distance;
    EXPECT_FLOAT_EQ(curve.GetPointByDistance(c.distance).position.z, c.held) << c.distance;
  }
  const CurvePointFast turned = curve.GetPointByDistance(3);
  EXPECT_LT(Angle(turned.rotation, Quat::Euler(0, 45, 0)), 0.2f);
  EXPECT_LT(Distance(turned.Forward(), turned.rotation * Vec3::Forward()), 1e-5f);
  EXPECT_LT(Distance(turned.Up(), turned.rotation * Vec3::Up()), 1e-5f);
  EXPECT_LT(Distance(turned.Right(), turned.rotation * Vec3::Right()), 1e-5f);
}

TEST(SplineCurve, PacksRotationsToAFifthOfADegree) {
  for (const Vec3& angles : {Vec3{}, Vec3{3, 0, 0}, Vec3{-5, 140, 8}, Vec3{0, 180, 0}, Vec3{4, 300, -6}}) {
    const Quat rotation = Quat::Euler(angles);
    EXPECT_LT(Angle(CurvePoint({}, rotation).Rotation(), rotation), 0.3f) << angles.x << " " << angles.y;
  }
}

TEST(SplineCurve, FindsTheClosestPoint) {
  const SplineCurve curve = StraightCurve({}, {0, 0, 10}, 1);
  const SplineCurve::Closest before = curve.FindClosestPointOnSpline({3, 0, -2});
  EXPECT_FLOAT_EQ(before.distance, -2);  // runs on, but the point stays on the curve
  EXPECT_EQ(before.point.position, Vec3());
  const SplineCurve::Closest between = curve.FindClosestPointOnSpline({3, 0, 4.4f});
  EXPECT_NEAR(between.distance, 4.4f, 1e-4f);
  EXPECT_NEAR(between.squaredOffset, 10.96f, 1e-3f);  // to the stored point at which the search ended, at 3 m
  EXPECT_NEAR(curve.FindClosestPointOnSpline({0, 0, 9.3f}).distance, 9.3f, 1e-4f);

  // All searches agree on a bend.
  const SplineCurve bend = QuarterTurn(40), inner = QuarterTurn(30);
  for (float degrees : {5.0f, 33.0f, 84.0f}) {
    const Quat turn = Quat::AngleAxis(degrees, Vec3::Up());
    const float expected = 40 * degrees * radiansPerDegree;
    const CurvePointFast beside{turn, turn * Vec3{-30, 0, 0}};
    EXPECT_NEAR(bend.FindClosestPointOnSpline(beside.position).distance, expected, 0.02f);
    EXPECT_NEAR(bend.FindClosestPointOnSplineNew(beside.position, 50).distance, expected, 0.02f);
    EXPECT_NEAR(bend.FindInvertedClosestPointOnSplineConservative(beside, 12), expected, 0.02f);
    CurvePointFast found;
    float distance;
    EXPECT_TRUE(bend.FindInvertedClosestPointOnSpline(beside, 12, found, distance));
    EXPECT_NEAR(distance, expected, 0.1f);
  }
}

TEST(SplineCurve, CrossSectionFallsBackToTheNearerEnd) {
  const SplineCurve curve = StraightCurve({}, {0, 0, 10}, 1);
  EXPECT_EQ(curve.FindInvertedClosestPointOnSplineConservative({Quat(), {2, 0, 4}}, 1), 0);  // too far beside
  // Behind the end.
  EXPECT_EQ(curve.FindInvertedClosestPointOnSplineConservative({Quat(), {0, 0, 14}}, 9), 10);
  // A piece within the plane answers its nearer end.
  EXPECT_FLOAT_EQ(
      curve.FindInvertedClosestPointOnSplineConservative({Quat::Euler(0, 90, 0), {0, 0, 3.2f}}, 9), 3);
}

TEST(SplineCurve, FindsWhereLinesMeet) {
  const Vec3 right = Vec3::Right(), forward = Vec3::Forward();
  EXPECT_EQ(SplineCurve::LineLineIntersection({0, 1, 3}, right, {5, 1, 0}, forward), Vec3(5, 1, 3));
  EXPECT_FALSE(SplineCurve::LineLineIntersection({0, 1, 3}, right, {5, 2, 0}, forward));  // passes above
  EXPECT_FALSE(SplineCurve::LineLineIntersection({0, 1, 3}, right, {5, 1, 0}, right));
}

TEST(SplineSurface, ConvertsThereAndBackInABend) {
  const SplineCurve outer = QuarterTurn(40), inner = QuarterTurn(28);
  const SplineSurface surface(outer, inner);
  std::mt19937 random(1);
  std::uniform_real_distribution<float> along(0.1f, outer.Length() - 0.1f), across(0, 1);
  for (int i = 0; i < 2000; ++i) {
    const float parameter = along(random), interpolation = across(random);
    const Vec3 position = surface.EvaluatePosition(parameter, interpolation) + Vec3{0, 1, 0};
    SplineSurface::Place found, hinted;
    ASSERT_TRUE(surface.GetClosestPoint(position, 10, found));
    ASSERT_NEAR(found.splineParameter, parameter, 0.01f);
    ASSERT_NEAR(found.interpolation, interpolation, 0.01f);
    surface.GetClosestPoint(position, 10, hinted, along(random));  // a hint may be wrong and changes nothing
    ASSERT_EQ(hinted.splineParameter, found.splineParameter);
    const float right = surface.ConvertSplineParamFromLeftToRight(parameter);
    ASSERT_NEAR(right, parameter * 28 / 40, 0.03f);
    ASSERT_NEAR(surface.ConvertSplineParamFromRightToLeft(right), parameter, 0.001f);
  }
  SplineSurface::Place none;
  EXPECT_FALSE(surface.GetClosestPoint({500, 0, 0}, 50, none));
}

TEST(SplineSurface, TracesMetresOnTheLineItself) {
  const SplineCurve outer = QuarterTurn(40), inner = QuarterTurn(20);
  const SplineSurface surface(outer, inner);
  for (float interpolation : {0.0f, 0.5f, 1.0f}) {
    const float radius = 40 - 20 * interpolation;
    float parameter = 10, distance = 12;
    EXPECT_TRUE(surface.TraceForward(distance, parameter, interpolation));
    EXPECT_NEAR(parameter, 10 + 12 * 40 / radius, 0.1f) << interpolation;
    distance = -12;
    EXPECT_TRUE(surface.TraceForward(distance, parameter, interpolation));
    EXPECT_NEAR(parameter, 10, 0.01f);
    distance = 100;
    EXPECT_FALSE(surface.TraceForward(distance, parameter, interpolation));
    EXPECT_NEAR(parameter, outer.Length(), 0.001f);
    EXPECT_NEAR(distance, 100 - (outer.Length() - 10) * radius / 40, 0.1f);
    distance = 0;
    EXPECT_TRUE(surface.TraceForward(distance, parameter, interpolation));
  }
}

TEST(CarDriveSpline, FollowsItsPlacesByTime) {
  CarDriveSpline route(2);
  auto add = [&](float time, float z) { route.AddPoint(1, z, 0.5f, time, {Quat(), {0, 0, z}}); };
  add(1, 0);
  EXPECT_TRUE(route.IsValid(0.5f));  // unwritten places stand at time 0
  add(1.005f, 7);                    // too close to the last one: refused
  add(1.5f, 10);
  EXPECT_FLOAT_EQ(route.GetPosition(1.25f).z, 5);
  EXPECT_FLOAT_EQ(route.GetSpeed(1.25f), 20);
  EXPECT_EQ(route.GetNormalDistance(1.25f, {3, 0, 8}), Vec3(3, 0, 0));
  EXPECT_EQ(route.GetCapacityAvailable(1.2f), 1);
  for (float time : {2.0f, 3.0f, 4.0f}) add(time, time);
  EXPECT_FALSE(route.IsValid(1.2f));  // the oldest place was replaced
  EXPECT_EQ(route.GetSpeed(1.2f), -1);
  EXPECT_EQ(route.GetLastSplinePoint().time, 4);
}

}  // namespace
}  // namespace zr
