/*
 * Drives cars into props in a simulated world and checks what becomes of both. Each test places
 * props, launches cars along z, runs a number of physics steps and then looks at the scene or at
 * the calls its listeners received. Positions, launch speeds and step counts are matched to each
 * other, so changing one may move an impact outside the steps a test waits for.
 */
#include "foundation/settings/gameplay_settings.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/obstacles/obstacle_manager.h"
#include "race/gameplay/obstacles/replace_obstacle.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/track/road.h"
#include "race/track/road_surface.h"
#include "race/upward/looks/car_dents.h"

namespace zr {

namespace {

class ObstaclesTest : public GameplayTest {
 protected:
  static DestructibleObstacle& PlaceProp(const std::string& name, const Vec3& position) {
    return *Place("race/props/" + name, position).GetInChildren<DestructibleObstacle>();
  }
};

// Follows one sign through its whole cycle: hit and flying by step 35, gone by step 285, standing
// again by step 685.
TEST_F(ObstaclesTest, APropFliesOffWithItsJoinedOneAndComesBackWhole) {
  DestructibleObstacle& sign = PlaceProp("sign", {2.3f, 0, 30});
  const SceneObject& board = sign.joinedObstacles.at(0)->Object();
  const Vec3 boardPlace = board.Position();
  int broken = 0, destructed = 0;
  DestructibleObstacle::onObstacleBreakByCar.Add(&listener,
                                                 [&](CarController&, DestructibleObstacleType type) {
                                                   // Adds a bool, so a break reported with another type
                                                   // leaves the count at 0 and fails the test.
                                                   broken += type == DestructibleObstacleType::SignOneWay;
                                                 });
  DestructibleObstacle::onObstacleDestructByCar.Add(
      &listener, [&](CarController&, DestructibleObstacle&) { ++destructed; });
  CarController& car = Launch({2, 0, 20}, 30);

  Steps(35);
  EXPECT_EQ(broken, 1);
  EXPECT_GT(sign.Object().Position().z, car.Object().Position().z);
  // The vector is the board's resting place relative to the sign; being over 0.5 m from it shows
  // that the board flew off by itself.
  EXPECT_GT(Distance(board.LocalPosition(), {0, 2.4f, -0.1f}), 0.5f);
  EXPECT_GT(car.CurrentSpeedMs(), 30);
  Steps(250);
  EXPECT_FALSE(sign.Object().IsActive());
  EXPECT_EQ(destructed, 1);
  Steps(400);
  EXPECT_TRUE(sign.Object().IsActive() && sign.IsAlive() && !sign.IsBroken());
  EXPECT_LT(Distance(board.Position(), boardPlace), 0.001f);
  // A standing prop has a trigger collider and no body, so this checks that the body it flew with
  // has been removed.
  EXPECT_TRUE(sign.Get<Collider>()->isTrigger && !sign.Get<Body>());
}

// The lanes are 4 m apart, so each car meets its own pot. If the strong car does 30, the weak one
// must do between 21 and 24.
TEST_F(ObstaclesTest, AHeavyPropSlowsAWeakCarButNotAStrongOne) {
  CarController &weak = Launch({0, 0, 20}, 30), &strong = Launch({4, 0, 20}, 30);
  weak.PersistentState().power = 0;
  strong.PersistentState().power = 1000;
  PlaceProp("pot", {0, 0, 30});
  PlaceProp("pot", {4, 0, 30});
  Steps(20);
  EXPECT_NEAR(weak.CurrentSpeedMs(), strong.CurrentSpeedMs() * 0.75f, 1.5f);
}

TEST_F(ObstaclesTest, OnAClientAPropIsThrownButKeepsItsHitPoints) {
  DestructibleObstacle& hydrant = PlaceProp("hydrant", {2, 0, 30});
  CarController& car = Launch({2, 0, 20}, 30);
  // Taken on after the prop and the car exist, so the setup still runs in the default role and
  // Break runs as a client.
  const Role client(false, true);
  hydrant.Break(car);
  EXPECT_TRUE(hydrant.IsBroken() && hydrant.IsAlive());
  EXPECT_GT(hydrant.Get<Body>()->Velocity().z, 30);
}

TEST_F(ObstaclesTest, AHydrantWetsTheRoadForAWhile) {
  DestructibleObstacle& hydrant = PlaceProp("hydrant", {2, 0, 30});
  // Looks straight down from 1 m above the road and reports the surface type it meets. The
  // tolerance accepts a surface up to 11 mm above or below zero height.
  const auto below = [](float x) {
    RayHit hit;
    PhysicsWorld::Main().RayCast({{x, 1, 30}, -Vec3::Up()}, 2, Road::LayerMask(), hit);
    EXPECT_NEAR(hit.point.y, 0, 0.011f);
    return RoadSurface::GetTypeByGO(hit.collider->Object().Life());
  };
  Steps(1);
  const RoadSurfaceType dry = below(2);
  hydrant.Break(Launch({2, 0, 20}, 30));
  Steps(10);
  EXPECT_EQ(below(2), RoadSurfaceType::Water);
  // The puddle around x = 2 must not reach the other lane, 4 m away.
  EXPECT_EQ(below(-2), dry);
  Steps(200);
  EXPECT_EQ(below(2), dry);
}

// Eight props may wait for their return at once. With nine destroyed in order, the first has to
// come back early while the other eight stay hidden.
TEST_F(ObstaclesTest, TheNinthWaitingPropBringsTheFirstBack) {
  std::vector<DestructibleObstacle*> props;
  for (int i = 0; i < 9; ++i) props.push_back(&PlaceProp("hydrant", {10, 0, 10.0f * static_cast<float>(i)}));
  Steps(1);
  for (DestructibleObstacle* prop : props) {
    // Without a delay the prop vanishes as soon as it is destroyed, so the test needs no steps
    // between the hits.
    prop->delayBeforeDestroy = 0;
    prop->DoDamage(1);
  }
  for (const DestructibleObstacle* prop : props) EXPECT_EQ(prop->Object().IsActive(), prop == props.front());
}

// The ten cones stand from z = 30 to z = 57 in the path of the first car, which serves as the
// player's. The cone at 1010 is hit by the second car, but is far beyond 100 m from the player and
// must stay up.
TEST_F(ObstaclesTest, ConesFlyOnlyNearThePlayerEightAtATimeAndReturnBehindHim) {
  std::vector<SceneObject*> cones;
  for (int i = 0; i < 10; ++i)
    cones.push_back(&Place("race/props/cone", {2, 0, 30 + 3.0f * static_cast<float>(i)}));
  const SceneObject& far = Place("race/props/cone", {2, 0, 1010});
  Launch({2, 0, 20}, 30);
  Launch({2, 0, 1000}, 30);

  Steps(75);
  EXPECT_TRUE(std::ranges::none_of(cones, &SceneObject::IsActive));
  // All ten cones were knocked down, yet no more than eight copies may fly at the same time.
  EXPECT_EQ(world.FindAll<SimpleObstacleActive>().size(), 8u);
  EXPECT_TRUE(far.IsActive());
  Steps(400);
  EXPECT_TRUE(std::ranges::all_of(cones, &SceneObject::IsActive));
  EXPECT_TRUE(world.FindAll<SimpleObstacleActive>().empty());
}

TEST_F(ObstaclesTest, APropDentsTheCarThatBreaksIt) {
  struct Dents : Living, CarDents::Absent {
    void AddDamage(CarController&, const Vec3&, CarVisualDamageSettings::DamageType, float, float damage,
                   float) override {
      depths.push_back(damage);
    }
    std::vector<float> depths;
  } dents;
  Upward<CarDents>::Offer(&dents);
  const CarVisualDamageSettings& settings = GameplaySettings::CarVisualDamage();
  PlaceProp("pot", {2, 0, 30});
  PlaceProp("hydrant", {2, 0, 330});
  Launch({2, 0, 20}, 30);
  Steps(20);
  Launch({2, 0, 320}, 30);
  Steps(20);
  // Comparing the whole list checks the order, the big prop before the small one, and also that
  // each hit made exactly one dent.
  EXPECT_EQ(dents.depths,
            (std::vector{settings.hitByBigObstacle.damage, settings.hitBySmallObstacle.damage}));
}

// The second car starts 10 m behind the first in the same lane, so a window that burst again for
// it would bring the count to 2.
TEST_F(ObstaclesTest, AWindowBurstsOnce) {
  const SceneObject& window = Place("race/props/window", {2, 0, 30});
  int reports = 0;
  DestructibleWindows::onDestroyWindow.Add(&listener, [&](Collidable&) { ++reports; });
  Launch({2, 0, 20}, 30);
  Launch({2, 0, 10}, 30);
  Steps(50);
  EXPECT_EQ(reports, 1);
  EXPECT_FALSE(window.Find("pane")->IsActive());
}

}  // namespace

}  // namespace zr
