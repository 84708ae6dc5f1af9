/*
 * Drives cars into a wall at x = 6, or hands contacts straight to the collision code, and checks
 * wrecks, lost speed, scraping and obstacle damage. The fixture is itself the receiver of the
 * spark calls and counts them. Tests change the flags of the one shared wall between hits, so the
 * order of their cases matters.
 */
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/upward/looks/car_sparks.h"

namespace zr {

namespace {

class WallCollisionsTest : public GameplayTest, public Living, public CarSparks::Absent {
 protected:
  WallCollisionsTest() { Upward<CarSparks>::Offer(this); }
  void StartContinuousCollision(CarController&, bool, Wall::SurfaceType) override { ++scrapes; }

  // Drives at the wall until it touches, and one step on.
  CarController& HitWall(float heading, float speed = 30) {
    // How far the car extends towards the wall at this heading: 1.1 when parallel, about 2.6 at 70
    // degrees. The start leaves a gap of 0.1, so the car touches almost at once and with its
    // launch speed nearly intact.
    const float reach = 1.1f + 1.6f * std::sin(heading * radiansPerDegree);
    // Every car starts 100 further along the wall than the last.
    CarController& car = Launch({6 - reach - 0.1f, 0, z += 100}, speed, heading);
    for (int i = 0; i < 10 && IsAlive(car) && !Collisions().IsCollidingWithWall(*car.GetCollidable()); ++i)
      Steps(1);
    Steps(1);
    return car;
  }

  Wall& wall = AddWall(6);
  int scrapes = 0;
  float z = 0;
};

TEST_F(WallCollisionsTest, ASteepHitWrecksAndAShallowOneScrapes) {
  struct Case {
    float heading;
    bool canDestruct, isSideWall;
    bool survives;
  };
  // A steep hit wrecks unless the wall forbids it, and a wall that is not a side wall wrecks even
  // at 15 degrees.
  for (const Case& c : {Case{15, true, true, true},
                        {70, true, true, false},
                        {70, false, true, true},
                        {15, true, false, false}}) {
    scrapes = 0;
    wall.canDestruct = c.canDestruct;
    wall.isSideWall = c.isSideWall;
    CarController& car = HitWall(c.heading);
    EXPECT_EQ(IsAlive(car), c.survives) << c.heading;
    EXPECT_EQ(scrapes, c.survives ? 1 : 0);
    // Removed at once, so that a survivor cannot go on scraping into the next case's count.
    DestroyNow(Ref(car.Object()));
  }
}

TEST_F(WallCollisionsTest, TheFirstTouchTakesItsShareOfTheSpeedButLeavesTheLeast) {
  // The speed is in km/h here: 108 is the 30 m/s of the launch.
  const float loss = GameplaySettings::CollisionSettings().GetWallHitSpeedDecrease(45, 108);
  // A loss of a tenth is 3 m/s, twice the tolerance below. With less, a wall that takes nothing
  // could pass.
  ASSERT_GT(loss, 0.1f);
  EXPECT_NEAR(HitWall(45, 30).CurrentSpeedMs(), 30 * (1 - loss), 1.5f);
  // 9 m/s are 32.4 km/h, so the hit may take no more than 2.4.
  EXPECT_GE(HitWall(45, 9).CurrentSpeedKmh(), 30);
  wall.canSlowDown = false;
  EXPECT_GT(HitWall(45, 30).CurrentSpeedMs(), 29);
}

TEST_F(WallCollisionsTest, ScrapingAlongCostsSpeed) {
  // The free car has the same launch speed and shows what two seconds of driving cost without a
  // wall.
  CarController &free = Launch({0, 0, 20}, 40), &scraping = Launch({4.8f, 0, 20}, 40, 2);
  for (int i = 0; i < 100; ++i) {
    scraping.ClientInput().strafeValue = 100;
    Steps(1);
  }
  EXPECT_TRUE(IsAlive(scraping));
  EXPECT_LT(scraping.CurrentSpeedMs(), free.CurrentSpeedMs() - 3);
  EXPECT_LT(scraping.Object().Position().x, 6);
}

TEST_F(WallCollisionsTest, AClientWrecksItsOwnCarAtOnceAndNoOther) {
  CarController &own = Launch({0, 0, 20}, 30), &other = Launch({0, 0, 60}, 30);
  wall.isSideWall = false;
  const Role client(false, true);
  // Both cars are far from the wall and get the same contact without a step, so only whose car it
  // is can make the difference.
  for (CarController* car : {&own, &other})
    Collisions().ResolveCollision(*car->GetCollidable(), *wall.Get<Collidable>(), {.count = 1});
  EXPECT_TRUE(own.IsDestroy());
  EXPECT_TRUE(IsAlive(other));
}

// From the pool, without a step between its two lives.
TEST_F(WallCollisionsTest, ACarThatComesBackHasLeftTheWallOfItsWreck) {
  CarController& car = Launch({0, 0, 20}, 30);
  Collisions().ResolveCollision(*car.GetCollidable(), *wall.Get<Collidable>(), {.count = 1});
  // Makes sure the contact was registered, as the last check would otherwise hold without any
  // clearing.
  ASSERT_TRUE(Collisions().IsCollidingWithWall(*car.GetCollidable()));
  car.Object().SetActive(false);
  car.Object().SetActive(true);
  car.OnSpawn();
  EXPECT_FALSE(Collisions().IsCollidingWithWall(*car.GetCollidable()));
}

TEST_F(WallCollisionsTest, AnObstacleHurtsHeadOnAndOnceInItsCooldown) {
  CarController& car = Launch({2, 0, 20}, 0);
  car.Freeze(false);
  Collidable& pot = *Place("race/props/pot", {20, 0, 20}).GetInChildren<Collidable>();
  // Builds a contact one metre from the car's middle that pushes back at it. The pot stands 18 m
  // away, so no real contact interferes.
  auto hit = [&](const Vec3& side) {
    const Contact contact{
        .impulse = -side, .count = 1, .points = {{{car.Object().Position() + side, -side}}}};
    Collisions().ResolveCollision(*car.GetCollidable(), pot, contact);
    Steps(6);  // 0.12 s
    return car.Destructible()->Hp();
  };
  EXPECT_FLOAT_EQ(hit(Vec3::Forward()), 0.8f);
  // The hits come at 0, 0.12 and 0.24 s. The second falls in the cooldown and costs nothing, and
  // the third hurts again, so an ignored hit does not restart the wait.
  EXPECT_FLOAT_EQ(hit(Vec3::Forward()), 0.8f);
  EXPECT_FLOAT_EQ(hit(Vec3::Forward()), 0.6f);
  // Together with the six steps inside the hit this makes 0.32 s, longer than the wait that was
  // enough before, so the last hit is harmless for its side and not for the cooldown.
  Steps(10);
  EXPECT_FLOAT_EQ(hit(Vec3::Right()), 0.6f);
}

}  // namespace

}  // namespace zr
