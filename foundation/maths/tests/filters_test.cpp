/*
 * Checks the filters and the maths helpers against values worked out by hand. The filter tests set
 * a target, apply a time step and compare the current value, with steps chosen to cover half or
 * all of the way. Further cases cover a time constant of zero, sub-steps, and a round trip through
 * a minimal stream.
 */
#include "foundation/maths/filters.h"

#include <gtest/gtest.h>

#include "foundation/maths/math_utils.h"

namespace zr {
namespace {

TEST(ExpFilter, FollowsItsTargetWithoutPassingIt) {
  ExpFilter filter(0, 0.1f);
  filter.desired = 1;
  // A step of 0.05 is half of the time constant 0.1 and covers half the way; the next one is
  // longer than the constant and must land exactly on the target.
  filter.Apply(0.05f);
  EXPECT_FLOAT_EQ(filter.current, 0.5f);
  filter.Apply(0.2f);
  EXPECT_EQ(filter.current, 1);

  // With both times zero, a plain division would give NaN, yet the target has to be reached.
  ExpFilter atOnce(0, 0);
  atOnce.desired = 1;
  atOnce.Apply(0);
  EXPECT_EQ(atOnce.current, 1);
}

TEST(ExpFilter, MovesTheTargetOverTheSubSteps) {
  ExpFilter filter(0, 0.01f, 0.005f);
  ExpFilterVector3 vector({}, 0.01f, 0.005f);
  filter.desired = 4;
  vector.desired = {4, 0, -4};
  // Four sub-steps of 0.005 take the value through 0.5, 1.25, 2.125 and 3.0625.
  filter.Apply(0.02f);
  vector.Apply(0.02f);
  // Half the way to 1, 2, 3 and 4.
  EXPECT_NEAR(filter.current, 3.0625f, 1e-4f);
  EXPECT_NEAR(vector.Current().x, 3.0625f, 1e-4f);
  EXPECT_NEAR(vector.Current().z, -3.0625f, 1e-4f);
  EXPECT_EQ(filter.prevDesired, 4);
}

TEST(ExpFilter, TravelsWithoutItsIntegrationStep) {
  struct Wire {
    std::vector<float> values;
    size_t next = 0;
    void WriteFloat(float value) { values.push_back(value); }
    float ReadFloat() { return values[next++]; }
  } wire;
  ExpFilter sent(1, 0.01f), received(0, 1, 0.005f);
  sent.desired = 4;
  sent.Serialize(wire);
  received.Deserialize(wire);
  EXPECT_EQ(received.t, 0.01f);
  // The receiver keeps its own sub-step of 0.005, so 0.01 makes two. The target passes 2.5 and
  // then 4, and the value goes from 1 to 1.75 to 2.875.
  received.Apply(0.01f);
  EXPECT_NEAR(received.current, 1 + 1.5f * 0.5f + (3 - 0.75f) * 0.5f, 1e-4f);
}

TEST(Filters, QuaternionReachesItsTargetAfterTheTimeConstant) {
  ExpFilterQuaternion filter({}, 0.1f);
  Quat quarter = Quat::Euler(0, 90, 0);
  filter.SetDesired(quarter);
  filter.Apply(0.05f);
  EXPECT_NEAR(Angle(filter.Current(), quarter), 45, 0.1f);
  filter.SetDesired(quarter);
  filter.Apply(0.1f);
  EXPECT_NEAR(Angle(filter.Current(), quarter), 0, 0.1f);
}

TEST(Filters, LinearStopsAtItsTarget) {
  // The negative speed still leads towards the target: 0.25 s at 2 per second makes 0.5.
  LinearFilter filter(0, -2);
  filter.desired = 1;
  filter.Apply(0.25f);
  EXPECT_EQ(filter.current, 0.5f);
  filter.Apply(1);
  EXPECT_EQ(filter.current, 1);
}

TEST(MathUtils, AngleRunsClockwiseFromTheTop) {
  struct {
    Vec2 direction;
    float degrees;
  } cases[] = {{{0, 1}, 0}, {{1, 0}, 90}, {{0, -1}, 180}, {{-1, 0}, 270}, {{-1e-9f, 1}, 0}};
  for (auto& [direction, degrees] : cases) EXPECT_FLOAT_EQ(Angle(direction), degrees);
}

TEST(MathUtils, AffineProductEqualsTheFullOne) {
  Matrix a = Matrix::Pose({1, 2, 3}, Quat::Euler(10, 20, 30), {2, 1, 1}),
         b = Matrix::Pose({4, 5, 6}, Quat::Euler(40, 0, 0));
  Matrix full = a * b, fast = MatrixMultiply4x3(a, b);
  // All 16 entries are compared, so the last row, which the fast product never writes, is checked
  // too.
  for (int i = 0; i < 16; i++) EXPECT_NEAR((&full.m[0][0])[i], (&fast.m[0][0])[i], 1e-5f);
}

TEST(MathUtils, RandomRangeLeavesOutTheExceptions) {
  // Only 2 is left, which makes the random result certain.
  EXPECT_EQ(RandomRangeWithExceptions(1, 3, std::array{1, 3}), 2);
  EXPECT_EQ(RandomRangeWithExceptions(5, 1, {}), 5);
  int any = RandomRangeWithExceptions(1, 3, std::array{1, 2, 3});
  EXPECT_TRUE(any >= 1 && any <= 3);
}

}  // namespace
}  // namespace zr
