/*
 * Checks how particle systems emit, end, loop and draw, and how the switches around them react.
 * The fixture gives each of its tests one object with a system; a test sets the system up, runs
 * frames, and then looks at its counts and states or at the mesh made for a camera.
 */
#include "platform/drawing/camera.h"
#include "platform/particles/particle_system.h"
#include "platform/particles/particle_system_renderer.h"
#include "rendering/particles/particle_switches.h"
#include "testing/world_test.h"

namespace zr {
namespace {

class Particles : public WorldTest {
 protected:
  SceneObject& object = SceneObject::Create("effect");
  ParticleSystem& system = object.Add<ParticleSystem>();
};

TEST(Gradient, BlendsColourAndAlphaByTheirOwnKeys) {
  Gradient gradient({1, 0, 0, 1}, {0, 0, 1, 1});
  gradient.alphaKeys = {{0.25f, 1}, {0.5f, 0}};
  EXPECT_EQ(gradient.Evaluate(-1), (Color{1, 0, 0, 1}));
  // Halfway between the alpha keys at 0.25 and 0.5 the alpha is 0.5, while the colour has gone
  // 0.375 of the way from red to blue. Beyond the ends the outermost keys hold.
  EXPECT_EQ(gradient.Evaluate(0.375f), (Color{0.625f, 0, 0.375f, 0.5f}));
  EXPECT_EQ(gradient.Evaluate(2), (Color{0, 0, 1, 0}));
  EXPECT_EQ(Gradient().Evaluate(0.5f), Color());
}

TEST_F(Particles, ARunEmitsItsRateAndBurstsAndPlaysUntilTheLastOneEnds) {
  system.looping = false;
  system.startLifetime = 2;
  system.rateOverTime = 10.5f;
  system.bursts = {{0, 3}, {0.5f, 4}};
  Frames(55);
  // The bursts give 3 + 4, and a rate of 10.5 over a run of one second gives 10 whole particles.
  // The run is over by now, but its particles live for 2 seconds, so the system is stopped and
  // playing at once.
  EXPECT_EQ(system.ParticleCount(), 17);
  EXPECT_TRUE(system.IsStopped() && system.IsPlaying());
  Frames(100);
  EXPECT_FALSE(system.IsAlive());

  object.SetActive(false);
  object.SetActive(true);
  Frames(1);
  // Switching the object off and on starts a new run, which has had just its first burst.
  EXPECT_EQ(system.ParticleCount(), 3);
}

TEST_F(Particles, ALoopRepeatsItsBurstsUpToTheLimitAndChildrenFollow) {
  system.rateOverTime = 0;
  system.startLifetime = 100;
  system.bursts = {{0, 4}};
  system.maxParticles = 10;
  ParticleSystem& child = SceneObject::Create("child", object).Add<ParticleSystem>();
  Frames(60);
  // Two runs have begun, with 4 particles each. The third would make 12, but the limit holds it at
  // 10.
  EXPECT_EQ(system.ParticleCount(), 8);
  Frames(50);
  EXPECT_EQ(system.ParticleCount(), 10);
  system.StopAndClear(ParticleSystem::Children::Excluded);
  // The system's own particles are gone, so it is the child that still counts as alive here.
  EXPECT_TRUE(system.IsAlive());
  system.StopAndClear();
  EXPECT_FALSE(child.IsAlive());
}

TEST_F(Particles, TheSwitchesStopTheSystemAndThenItsRenderer) {
  auto& controller = object.Add<ParticleSystemPlayPauseController>();
  object.Add<ParticleSystemOptimizer>();
  const Renderer& renderer = *object.Get<ParticleSystemRenderer>();
  Frames(2);
  EXPECT_FALSE(renderer.IsEnabled());
  controller.play = true;
  Frames(20);
  controller.play = false;
  Frames(5);
  // Emission has stopped, but living particles still need the renderer. It goes off once they are
  // gone.
  EXPECT_TRUE(system.IsStopped() && renderer.IsEnabled());
  Frames(55);
  EXPECT_FALSE(renderer.IsEnabled());
}

TEST_F(Particles, ANearerBillboardCoversTheSamePartOfThePicture) {
  const Camera& camera = SceneObject::Create("camera").Add<Camera>();
  object.SetPosition({1, 0, 10});
  system.space = ParticleSystem::Space::Local;
  system.startSpeed = 0;
  system.startSize = 2;
  system.Emit(1);
  ParticleSystemRenderer& renderer = *object.Get<ParticleSystemRenderer>();
  renderer.Prepare(camera);
  const std::vector<Vertex> far = renderer.DrawnMesh()->vertices;
  renderer.nearer = 2;
  renderer.Prepare(camera);
  for (size_t i = 0; i < 4; ++i) {
    const Vec3 corner = renderer.DrawnMesh()->vertices.at(i).position;
    // The corners move from depth 10 to 6 but keep their direction from the origin, where the
    // camera stands, so the billboard has to shrink to 0.6 of its size.
    EXPECT_LT(Angle(corner, far.at(i).position), 0.01f);
    EXPECT_NEAR(corner.z, 6, 0.05f);
  }
}

TEST_F(Particles, PreventRotationCancelsOnlyThePitch) {
  SceneObject& child = SceneObject::Create("child", object);
  child.Add<PreventRotation>();
  object.SetRotation(Quat::Euler(30, 70, 0));
  Frames(1);
  // The parent's pitch of 30 is taken out and its turn of 70 stays.
  EXPECT_LT(Angle(child.Rotation(), Quat::Euler(0, 70, 0)), 0.1f);
}

}  // namespace
}  // namespace zr
