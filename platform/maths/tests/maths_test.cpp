/*
 * Pins down the conventions other code counts on: rounding and clamping, the direction of turns,
 * conversions between forms of rotation, and how curves treat their ends.
 */
#include "platform/maths/maths.h"

#include <gtest/gtest.h>

#include "platform/maths/curve.h"

namespace zr {
namespace {

// Compares by distance, since sines and cosines leave rounding errors.
void ExpectNear(const Vec3& a, const Vec3& b) {
  EXPECT_LT(Distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z;
}

TEST(Maths, FollowsTheConventions) {
  EXPECT_EQ(Normalized(Vec3{}), Vec3{});
  EXPECT_EQ(Lerp(1.0f, 3.0f, 2.0f), 3);
  EXPECT_EQ(LerpUnclamped(1.0f, 3.0f, 2.0f), 5);
  EXPECT_EQ(Sign(0), 1);
  EXPECT_EQ(RoundToInt(2.5f), 2);
  EXPECT_EQ(RoundToInt(3.5f), 4);
  EXPECT_EQ(ToInt(1e20f), INT32_MAX);
  EXPECT_EQ(ToInt(std::nanf("")), 0);
  EXPECT_EQ(ToInteger<uint8_t>(-3.0f), 0);
}

TEST(Maths, TurnsClockwiseSeenFromAbove) {
  ExpectNear(Quat::AngleAxis(90, Vec3::Up()) * Vec3::Forward(), Vec3::Right());
  // A positive pitch tips forward downwards.
  ExpectNear(Quat::Euler(90, 0, 0) * Vec3::Forward(), -Vec3::Up());
  // Roll is innermost: it turns before pitch and yaw do.
  ExpectNear(Quat::Euler(0, 90, 90) * Vec3::Right(), Vec3::Up());
}

TEST(Maths, RotationsConvertThereAndBack) {
  // The roll of 180 has a trace of -1 and so leads LookAlong past its first branch. Rotated
  // vectors are compared because different angles can mean the same rotation.
  for (Vec3 angles : {Vec3{10, 20, 30}, Vec3{300, 200, 100}, Vec3{0, 0, 180}}) {
    Quat rotation = Quat::Euler(angles);
    ExpectNear(Quat::Euler(rotation.EulerAngles()) * Vec3{1, 2, 3}, rotation * Vec3{1, 2, 3});
    Quat looking = Quat::LookAlong(rotation * Vec3::Forward(), rotation * Vec3::Up());
    ExpectNear(looking * Vec3{1, 2, 3}, rotation * Vec3{1, 2, 3});
    Matrix pose = Matrix::Pose({4, 5, 6}, rotation, {1, 2, 3});
    ExpectNear(Inverse(pose).Point(pose.Point({7, 8, 9})), {7, 8, 9});
  }
}

TEST(Curve, HoldsItsEndsAndPassesItsKeys) {
  // Keys out of order, so sorting is checked too.
  Curve curve({{2, 10, 0, 0}, {0, 0, 0, 0}});
  EXPECT_EQ(curve.Evaluate(-1), 0);
  // Flat tangents leave only the values, each weighted by a half.
  EXPECT_EQ(curve.Evaluate(1), 5);
  EXPECT_EQ(curve.Evaluate(9), 10);
  EXPECT_EQ(Curve().Evaluate(1), 0);
  EXPECT_EQ(Curve::Linear(0, 0, 4, 8).Evaluate(1), 2);
}

}  // namespace
}  // namespace zr
