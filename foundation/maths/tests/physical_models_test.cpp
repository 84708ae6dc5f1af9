/*
 * Runs the models step by step and compares them with worked numbers. The rigid body tests follow
 * the order of a real step: load a state, move the pose, derive velocities, write them out and, in
 * one of them, push a body through the physics. The others check the sub-steps of the spring, the
 * sideways lag behind a parent and the contact found at a wall.
 */
#include "foundation/maths/physical_models.h"

#include "foundation/maths/rigidbody_model.h"
#include "testing/world_test.h"

namespace zr {
namespace {

struct RigidbodyModelTest : OwnContentTest {
  // Declared before the model, which takes it in its initialiser. std::ref makes the lambda hand
  // out a reference; returning made directly would deduce a copy.
  Body& body = [] {
    SceneObject& car = SceneObject::Create("car");
    Body& made = car.Add<Body>();
    made.useGravity = false;
    return std::ref(made);
  }();
  RigidbodyModel model{body};
};

TEST_F(RigidbodyModelTest, BlendsTheBodysMotionWithThePoseAfterACollision) {
  RigidbodyState state{{}, {}, {0, 0, 10}, {0, 2, 0}};
  RigidbodyState input, output;
  for (float follow : {0.0f, 1.0f}) {
    model.ReadFromState(state, state);
    model.Translate({0, 0.1f, 0.4f});                    // 5 m/s up, 20 m/s ahead
    model.SetRotation(Quat::AngleAxis(350, {0, 1, 0}));  // read as -10 degrees
    model.RecalculateDesireVelocity(follow);
    model.WriteToState(input, output);
    EXPECT_NEAR(output.velocity.y, 5, 1e-3f);
    EXPECT_NEAR(output.velocity.z, follow == 0 ? 10 : 20, 1e-3f);
    // A turn of -10 degrees in 0.02 s is -500 degrees per second.
    EXPECT_NEAR(output.angularVelocity.y, follow == 0 ? 2 : -500 * radiansPerDegree, 1e-3f);
  }
  EXPECT_EQ(model.GetAngularVelocityDesired(Quat()), Vec3());
}

TEST_F(RigidbodyModelTest, DrivesTheBodyToItsPose) {
  Frames(1);
  for (int i = 0; i < 50; i++) {
    model.Read();
    RigidbodyState input, output;
    model.Translate({0, 0, 0.2f});
    model.RecalculateDesireVelocity(1);
    model.WriteToState(input, output);
    model.Apply(input, output);
    Frames(1);
  }
  // Fifty steps of 0.2 m make 10 m. The speed is 10 m/s from the first step on, so the last
  // acceleration is near zero.
  EXPECT_NEAR(body.Position().z, 10, 0.01f);
  EXPECT_NEAR(model.Acceleration().z, 0, 0.01f);
}

TEST_F(RigidbodyModelTest, MovesItsPoseByAMatrix) {
  model.ReadFromState({}, {{1, 0, 0}, {}});
  model.Transform(Matrix::Pose({0, 5, 0}, Quat::Euler(0, 90, 0)));
  // The quarter turn takes (1, 0, 0) to (0, 0, -1), and the translation then lifts it by 5.
  EXPECT_LT(Distance(model.Position(), {0, 5, -1}), 1e-5f);
  EXPECT_LT(Angle(model.Rotation(), Quat::Euler(0, 90, 0)), 0.1f);
  model.Translate({0, 1, 0});
  // Fails if Translate leaves the matrix cached by Transform in use.
  EXPECT_LT(Distance(model.LocalToWorld().Translation(), {0, 6, -1}), 1e-5f);
}

TEST(SpringDamperModel, FollowsItsTargetInSubSteps) {
  SpringDamperModel model;
  // With no sub-steps the loop never runs, so the point stays at the origin.
  model.Init({}, 0);
  model.SetInputs({1, 0, 0});
  model.Process(0.02f);
  EXPECT_EQ(model.Output(), Vec3());
  model.Init({}, 2);
  model.SetInputs({1, 0, 0});
  model.Process(0.02f);
  // The first sub-step of 0.01 moves 0.0015. The second repeats that with the speed it kept and
  // adds its own acceleration, about 14.53, times 0.01 squared.
  EXPECT_FLOAT_EQ(model.Output().x, 0.0015f + 0.0015f + (15 * (1 - 0.0015f) - 3 * 0.15f) * 0.0001f);
  for (int i = 0; i < 300; i++) model.Process(0.02f);
  EXPECT_NEAR(model.Output().x, 1, 1e-3f);
}

using LateralInertiaModelTest = OwnContentTest;

TEST_F(LateralInertiaModelTest, TrailsOnlySideways) {
  SceneObject& parent = SceneObject::Create("parent");
  LateralInertiaModel model;
  model.Init(parent, 2);
  parent.SetPosition({1, 0, 5});
  model.Process(0.02f, 0);
  EXPECT_LT(model.Output(), -4.5f);  // a metre behind, times the gain
  model.Process(0, 0);               // time stands still
  // The damping is weak, so the swing gets 20 seconds to die out.
  for (int i = 0; i < 1000; i++) model.Process(0.02f, 0);
  EXPECT_NEAR(model.Output(), 0, 0.01f);
}

using ContactPointTest = OwnContentTest;

TEST_F(ContactPointTest, IsTheMeanOfWhatTheRaysHit) {
  SceneObject& car = SceneObject::Create("car");
  Body& body = car.Add<Body>();
  const Bounds bounds{{}, {1, 1, 2}};
  EXPECT_FALSE(ContactPointUtil::FindContactPointOnConstrain(body, bounds));
  SceneObject& wall = SceneObject::Create("wall");
  wall.SetPosition({2, 0, 0});
  auto& box = wall.Add<BoxCollider>();
  box.SetBox({}, {2, 10, 10});
  for (bool isTrigger : {false, true}) {
    box.SetTrigger(isTrigger);
    auto contact = ContactPointUtil::FindContactPointOnConstrain(body, bounds);
    ASSERT_TRUE(contact);
    // The wall is 2 wide and centred at x = 2, so its near face is at 1.
    EXPECT_NEAR(contact->point.x, 1, 0.01f);
    EXPECT_NEAR(contact->normal.x, -1, 0.01f);
  }
}

}  // namespace
}  // namespace zr
