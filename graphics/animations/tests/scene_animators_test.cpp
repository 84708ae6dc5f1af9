/*
 * Runs animation helpers and menu cameras for a few frames and checks the state they reach. Each
 * test builds its own chain, template copy or object first, because the effects show only after
 * frames have passed.
 */
#include "graphics/animations/scene_animators.h"

#include "foundation/objects/animation_steps.h"
#include "graphics/animations/parallax.h"
#include "graphics/cameras/menu/map_camera.h"
#include "platform/animation/animator.h"
#include "platform/input/gyroscope.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using SceneAnimators = WorldTest;

struct CountingStep : animations::AnimationAbstract {
  void Animate() override { ++*Get<int*>(0); }
  bool IsFinished() const override { return true; }
};

TEST_F(SceneAnimators, AStepHandsOverToTheOneItNamedAndTheLastRepeats) {
  animations::AnimationBehavior chain;
  chain.Animate();
  int first = 0, second = 0;
  // Both steps report themselves finished at once. Frame 1 therefore runs the first and hands
  // over, and the second, with no successor, runs in frames 2, 3 and 4.
  chain.Next<CountingStep>({&first})->Next<CountingStep>({&second});
  for (int frame = 0; frame < 4; frame++) chain.Animate();
  EXPECT_EQ(first, 1);
  EXPECT_EQ(second, 3);
}

TEST_F(SceneAnimators, TheDragonPlaysTheAnimationsThatItKnows) {
  const Ref<SceneObject> dragon = Copy(Resources::LoadTemplate("garage/dragon"));
  // The enum ends at 6, so 7 is ignored and the dragon stays in the state it started with, Fly.
  for (const auto& [number, state] : {std::pair(7, "Fly"), std::pair(0, "Idle"), std::pair(6, "Fly")}) {
    Frames(3);
    dragon->Get<DragonAnimation>()->SetAnimation(number);
    Frames(3);
    EXPECT_EQ(dragon->Get<Animator>()->CurrentState(), state);
  }
}

TEST_F(SceneAnimators, TheTiltStopsAtItsRangeAndStaysThere) {
  SceneObject::Create("parallax").Add<ParallaxController>();
  // The zero rate of the second pass shows that the view holds its angle when the rotation ends.
  for (const Vec3 rate : {Vec3{1, -1, 0}, Vec3{}}) {
    Gyroscope::Current().rotationRate = rate;
    Frames(10);
    EXPECT_EQ(ParallaxController::CurrentView().eulerAngles, (Vec2{5, -5}));
  }
}

TEST_F(SceneAnimators, TheMapCameraSpringsBackOverItsMap) {
  Copy(Resources::LoadTemplate("garage/map"));
  MapCamera& map = *MapCamera::ActiveInstance();
  map.Move({10, 0, 0});
  EXPECT_FLOAT_EQ(map.Object().Position().x, 25);
  Frames(100);
  EXPECT_NEAR(map.Object().Position().x, map.limit.Right(), 0.01f);
}

}  // namespace
}  // namespace zr
