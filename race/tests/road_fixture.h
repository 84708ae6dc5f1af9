#pragma once

#include <gtest/gtest.h>

#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/track/road.h"
#include "testing/world_test.h"

namespace zr {

inline SplineCurve StraightCurve(const Vec3& from, const Vec3& to, float spacing = 0.5f) {
  const int pieces = RoundToInt(Distance(from, to) / spacing);
  const Quat rotation = Quat::LookAlong(to - from);
  std::vector<CurvePoint> points;
  for (int i = 0; i <= pieces; ++i)
    points.emplace_back(Lerp(from, to, static_cast<float>(i) / static_cast<float>(pieces)), rotation);
  return SplineCurve(std::move(points), Distance(from, to));
}

// A quarter turn to the right about the origin, from (-radius, 0, 0) to (0, 0, radius).
inline SplineCurve QuarterTurn(float radius) {
  const int pieces = RoundToInt(radius * pi / 2 / SplineCurve::targetSegmentLength);
  std::vector<CurvePoint> points;
  for (int i = 0; i <= pieces; ++i) {
    const Quat turn = Quat::AngleAxis(90 * static_cast<float>(i) / static_cast<float>(pieces), Vec3::Up());
    points.emplace_back(turn * Vec3{-radius, 0, 0}, turn);
  }
  return SplineCurve(std::move(points), radius * pi / 2);
}

// Straight lanes 4 m apart; `from` and `to` lie on the first one.
inline RoadSegment StraightSegment(std::string name, const Vec3& from, const Vec3& to, int lanes = 2) {
  const Vec3 right = Quat::LookAlong(to - from) * Vec3::Right() * 4;
  RoadSegment segment;
  segment.name = std::move(name);
  for (int i = 0; i < lanes; ++i)
    segment.fastSplines.push_back(
        StraightCurve(from + right * static_cast<float>(i), to + right * static_cast<float>(i)));
  return segment;
}

// Joins the end of `from` with the start of each of `to`, the first by default. Traces run back the same way.
inline CrossRoad Join(const std::string& from, const std::vector<std::string>& to) {
  CrossRoad joint;
  joint.name = "after " + from;
  joint.ends = {{from, Side::Right}};
  for (const std::string& next : to) {
    joint.ends.push_back({next, Side::Left});
    joint.rules.push_back(
        {from, next, next == to.front() ? RoadSelectionRule::Default : RoadSelectionRule::Link});
    joint.rules.push_back({next, from, RoadSelectionRule::Default});
  }
  return joint;
}

class RoadTest : public WorldTest {
 protected:
  RoadTest() : road(SceneObject::Create("road").Add<Road>()) {}

  void Build(std::vector<RoadSegment> segments, std::vector<CrossRoad> crossRoads = {}) {
    road.SetNetwork(std::move(segments), std::move(crossRoads));
    road.Init();
  }

  Road& road;
};

}  // namespace zr
