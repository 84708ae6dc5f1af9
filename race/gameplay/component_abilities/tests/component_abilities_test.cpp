/*
 * Drives cars with abilities through simulated steps and checks what they do to themselves, to
 * other cars and to coins. Most tests launch cars by ability name, apply the ability, let a number
 * of steps pass and compare the state. Distances, speeds and step counts are tuned to each other,
 * so changing one of them can move an event past its check.
 */
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "race/gameplay/attack_abilities/car_ability_charge.h"
#include "race/gameplay/attack_abilities/car_ability_drone_emitter.h"
#include "race/gameplay/attack_abilities/car_ability_phantom.h"
#include "race/gameplay/attack_abilities/car_ability_veilstrike.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/component_abilities/car_ability_controller.h"
#include "race/gameplay/component_abilities/car_ability_shield.h"
#include "race/gameplay/component_abilities/car_ability_teleport.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "rendering/post/post_processor.h"

namespace zr {

namespace {

class ComponentAbilitiesTest : public GameplayTest {
 protected:
  ComponentAbilitiesTest() {
    // The notification is static and shared by all cars, so the count takes in takedowns by
    // whichever car. Each test has its own fixture and starts from 0.
    CarAbilityController::onTakedownByAbility.Add(&listener,
                                                  [this](Collidable&, Collidable&) { ++takedowns; });
  }
  template <class Ability = ComponentAbility>
  static Ability& Apply(const CarController& car) {
    // With the default type the virtual call still runs the car's own kind of ability; name the
    // type only to reach its own members.
    Ability& ability = *car.Get<Ability>();
    ability.Apply();
    return ability;
  }
  static void AddRenderingCamera() {
    // The post processor has to be in the world first, since the next line goes through its
    // Instance.
    Copy(Resources::LoadTemplate("rendering/post_processor"));
    PostProcessor::Instance()->SetActiveCamera(SceneObject::Create("camera").Add<Camera>());
  }
  // The share of health that is gone: an Hp of 0.75 gives 0.25.
  static float Lost(const CarController& car) { return 1 - car.Destructible()->Hp(); }

  int takedowns = 0;
};

TEST_F(ComponentAbilitiesTest, EachRunsFromApplyUntilItsCarIsDestroyed) {
  float z = 0;
  for (const char* name :
       {"charge", "flamethrower", "flametrack", "phantom", "shield", "hoovers", "veilstrike"}) {
    // z grows by 100 for each ability, from 100 to 700, which keeps the cars out of each other's
    // reach.
    CarController& car = LaunchWith(name, {2, 0, z += 100});
    const CarAbilityController& controller = *car.Get<CarAbilityController>();
    int applied = 0;
    car.Get<ComponentAbility>()->onAbilityApplied.Add(&listener, [&] { ++applied; });
    EXPECT_TRUE(controller.IsAvailable()) << name;
    Apply(car);
    // The second call must change nothing, which is why applied is expected to be 1.
    Apply(car);
    Steps(5);
    EXPECT_TRUE(applied == 1 && controller.IsActive() && !controller.IsAvailable() && Lost(car) == 0) << name;
    car.DestroyCar();
    // Abilities notice the wreck in their own updates, so some steps must pass before the check.
    Steps(2);
    EXPECT_FALSE(controller.IsActive()) << name;
  }
}

TEST_F(ComponentAbilitiesTest, AChargeDucksAndTakesDownWhomItReaches) {
  // The charging car starts 12 behind the other and is faster by 20.
  CarController &car = LaunchWith("charge", {2, 0, 20}, 35), &ahead = Launch({2, 0, 32}, 15);
  const float height = car.Physics().BodySize().y;
  CarAbilityCharge& charge = Apply<CarAbilityCharge>(car);
  // Checked before any step: the body is halved within Apply itself, and Stop gives the full
  // height back just as directly.
  EXPECT_EQ(car.Physics().BodySize().y, height / 2);
  Steps(25);
  EXPECT_FALSE(IsAlive(ahead));
  EXPECT_EQ(takedowns, 1);
  charge.Stop();
  EXPECT_EQ(car.Physics().BodySize().y, height);
}

TEST_F(ComponentAbilitiesTest, FlamesBurnByTheSecondButNotThroughAShield) {
  CarController &bare = Launch({0, 0, 28}, 20), &covered = LaunchWith("shield", {4, 0, 28}),
                &open = LaunchWith("shield", {0, 0, 228});
  Apply(covered);
  // This shield is active too, but its box is moved away from the side of the flames. Losing as
  // much as the bare car shows that the box's place decides, not the active state alone.
  Apply<CarAbilityShield>(open).shieldVolume.at(0)->Object().SetLocalPosition({0, 0, 2.5f});
  // Each flamethrower stands 8 behind its target in the same lane; the third pair is 200 further
  // on.
  for (const Vec3& place : {Vec3{0, 0, 20}, {4, 0, 20}, {0, 0, 220}})
    Apply(LaunchWith("flamethrower", place));
  Steps(25);
  EXPECT_NEAR(Lost(bare), 0.5f, 0.03f);
  EXPECT_NEAR(Lost(open), 0.5f, 0.03f);
  EXPECT_EQ(Lost(covered), 0);
}

TEST_F(ComponentAbilitiesTest, OverlappingVolumesOfAFlameTrackBurnOnce) {
  const CarController& behind = Launch({2, 0, 20}, 20);
  Apply(LaunchWith("flametrack", {2, 0, 30}));
  Steps(30);
  // Taken only after 30 steps, so that the measured 25 steps leave out the time before the car is
  // in the flames.
  const float before = Lost(behind);
  Steps(25);
  // Volumes that each dealt their own damage would push the loss above this narrow range.
  EXPECT_NEAR(Lost(behind) - before, 0.4f, 0.02f);
}

TEST_F(ComponentAbilitiesTest, APhantomBurnsWhatItPassesThroughAndWaitsToTurnSolid) {
  // The phantom starts 9.2 behind and is faster by 30, so it is meant to be inside the other car
  // when it is asked to stop.
  CarController &car = LaunchWith("phantom", {2, 0, 20}, 40), &ahead = Launch({2, 0, 29.2f}, 10);
  const Renderer& shell = *car.Object().Find("geometry/carbody/body")->Get<Renderer>();
  const auto paint = shell.MaterialAt(0);
  Steps(2);  // the start of its race gives it the racers' layer
  CarAbilityPhantom& phantom = Apply<CarAbilityPhantom>(car);
  Steps(12);
  phantom.WaitAndStop();
  // The phantom's material is still on after the request, so the stop has been put off; the
  // original paint is back once the ability has ended.
  EXPECT_EQ(shell.MaterialAt(0), phantom.phantomBodyMaterial);
  Steps(25);
  EXPECT_FALSE(phantom.IsActive());
  EXPECT_EQ(shell.MaterialAt(0), paint);
  EXPECT_GT(Lost(ahead), 0.4f);
  // Launched at 40, the car has hardly slowed, as it would have in a solid collision.
  EXPECT_GT(car.CurrentSpeedMs(), 38);
}

TEST_F(ComponentAbilitiesTest, TheRadarReachesFarAheadAndHardlyBehind) {
  const CarAbilityDroneEmitter::Radar radar;
  // Places are relative, with z ahead: 25 ahead and 19 to the side are reached, but not 3 behind
  // or 31 ahead.
  EXPECT_TRUE(radar.IsInReach({0, 0, 25}) && radar.IsInReach({19, 0, 0}));
  EXPECT_FALSE(radar.IsInReach({0, 0, -3}) || radar.IsInReach({0, 0, 31}));
}

TEST_F(ComponentAbilitiesTest, EachDroneTakesOneCar) {
  AddRenderingCamera();
  CarAbilityDroneEmitter& emitter = *LaunchWith("drones", {2, 0, 20}).Get<CarAbilityDroneEmitter>();
  CarController &first = Launch({0, 0, 35}, 20), &shielded = LaunchWith("shield", {4, 0, 35}),
                &third = Launch({2, 0, 45}, 20);
  // Full covers the car whatever its boxes are, so the drone's hit cannot slip past them.
  Apply<CarAbilityShield>(shielded).shieldType = ShieldAbilityType::Full;
  // The routine is started directly because Apply fails for this ability, as the last test
  // expects.
  emitter.StartRoutine(emitter.EmitDrones());
  Steps(60);
  EXPECT_EQ(world.FindAll<CarAbilityDroneController>().size(), 2u);
  Steps(100);
  EXPECT_FALSE(world.FindAny<CarAbilityDroneController>());
  EXPECT_FALSE(IsAlive(first));
  // Two drones for three cars: one destroys the first, the other is spent on the shielded car, and
  // the third is left alone.
  EXPECT_TRUE(IsAlive(shielded) && IsAlive(third));
}

TEST_F(ComponentAbilitiesTest, TheVeilstrikeRestoresTheDamageAlsoWhenAppliedDuringTheFlightBack) {
  AddRenderingCamera();
  const CarController& car = LaunchWith("veilstrike", {2, 0, 20});
  // A reference, so the checks below read the current value and not a copy from before Apply.
  const float& scale = car.Get<CollisionParamCar>()->scaleDamage;
  CarAbilityVeilstrike& veil = Apply<CarAbilityVeilstrike>(car);
  const Vec3 place = veil.movingObject->LocalPosition();
  Steps(50);
  EXPECT_FALSE(veil.movingObject->Get<Renderer>()->IsEnabled());
  veil.Stop();
  // Only 5 steps of the way back pass, so the second Apply falls into the flight; the same return
  // is later given 50 steps.
  Steps(5);
  veil.Apply();
  // A scale raised once more from an unrestored value would not be 1.5 here, nor 1 at the end.
  EXPECT_EQ(scale, 1.5f);
  veil.Stop();
  Steps(50);
  EXPECT_EQ(scale, 1);
  EXPECT_TRUE(veil.movingObject->Get<Renderer>()->IsEnabled());
  EXPECT_LT(Distance(veil.movingObject->LocalPosition(), place), 0.001f);
}

TEST_F(ComponentAbilitiesTest, TheMagnetBringsCoinsToTheCarAndLeavesOtherPickups) {
  // The nitro lies 2 beyond the coin, so it comes within the magnet's radius as well and tests the
  // choice by reward.
  const PowerUp &coin = *Place("race/pickups/coin", {9, 0, 50}).GetInChildren<PowerUp>(),
                &nitro = *Place("race/pickups/nitro", {9, 0, 52}).GetInChildren<PowerUp>();
  const Vec3 coinPlace = coin.Position(), nitroPlace = nitro.Position();
  Apply(LaunchWith("hoovers", {2, 0, 20}));
  Steps(75);
  EXPECT_FALSE(coin.IsActiveAndEnabled());
  EXPECT_EQ(nitro.Position(), nitroPlace);
  // Long enough for the coin to appear again; its exact place and full size show that nothing of
  // the pull or the shrinking remains.
  Steps(150);
  EXPECT_TRUE(coin.IsActiveAndEnabled());
  EXPECT_EQ(coin.Position(), coinPlace);
  EXPECT_EQ(coin.Object().LocalScale(), Vec3::One());
}

TEST_F(ComponentAbilitiesTest, TopSpeedEndsByItselfAndTheUnfinishedOnesFail) {
  const ComponentAbility& topSpeed = Apply(LaunchWith("top_speed", {2, 0, 20}));
  // The two checks bracket the end: still active after 95 steps, over by 105.
  Steps(95);
  EXPECT_TRUE(topSpeed.IsActive());
  Steps(10);
  EXPECT_FALSE(topSpeed.IsActive());

  // Each ability is applied twice. The sunflare and the drones fail both times; the teleport takes
  // the first request and fails the second.
  for (const auto& [name, expected] : {std::pair{"sunflare", 2}, {"drones", 2}, {"teleport", 1}}) {
    const CarController& car = LaunchWith(name, {2, 0, 500});
    int failures = 0;
    car.Get<ComponentAbility>()->onAbilityFailed.Add(&listener, [&] { ++failures; });
    Apply(car);
    EXPECT_FALSE(Apply(car).IsActive());
    EXPECT_EQ(failures, expected) << name;
  }
}

}  // namespace

}  // namespace zr
