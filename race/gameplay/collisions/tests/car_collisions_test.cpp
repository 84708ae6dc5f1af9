/*
 * Launches cars at set places, speeds and headings, lets the simulation run for a number of steps,
 * and checks who survives, why a car was wrecked and who is credited. Some tests let the cars meet
 * by themselves, others call the collision code directly to control the contact or its timing.
 * Fifty steps make one second, so step counts stand for durations. Credit is read from the
 * takedown event, which the fixture records for the tests.
 */
#include "foundation/settings/gameplay_settings.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/collisions/car_collision_effect_manager.h"
#include "race/gameplay/collisions/collision_fx_manager.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/upward/looks/car_dents.h"

namespace zr {

namespace {

// Keeps the takedowns in the order they were reported, attacker first. The list grows through a
// whole test, so tests with several cases clear it before each one.
class CarCollisionsTest : public GameplayTest {
 protected:
  CarCollisionsTest() {
    Collisions().onTakedownByCar.Add(&listener, [this](Participant& attacker, Participant& victim) {
      takedowns.emplace_back(&attacker, &victim);
    });
  }
  std::vector<std::pair<Participant*, Participant*>> takedowns;
};

TEST_F(CarCollisionsTest, DirectionsFollowTheOtherCarThenThePointThenTheImpulse) {
  using enum CarHitDirection;
  const CarPhysics& car = Launch({2, 0, 20}, 0).Physics();
  // A centred box of known proportions, so that the bearings in the table can be set against a
  // body 2 wide and 4 long.
  car.GetCollider()->SetBox({}, {2, 1, 4});
  const Vec3 middle = car.Rigidbody()->Position();
  auto at = [&](float degrees) { return middle + Quat::Euler(0, degrees, 0) * Vec3::Forward() * 2; };
  struct Case {
    float otherCar, point;  // bearings
    Vec3 impulse;
    CarHitDirection plain, extended;
  };
  // In the first four, the other car's bearing decides although the point lies elsewhere. In the
  // fifth, 40 falls between front and side, so the point at 15 decides. In the last three, the
  // point is near a corner as well: the plain form gives None, and the extended one takes the axis
  // from the impulse and the end from the point.
  for (const Case& c : {Case{0, 90, {}, Front, Front},
                        {90, 0, {}, Right, Right},
                        {-60, 0, {}, Left, Left},
                        {170, 0, {}, Rear, Rear},
                        {40, 15, {}, Front, Front},
                        {40, 25, Vec3::Right(), None, Right},
                        {40, 25, Vec3::Forward(), None, Front},
                        {-140, -150, Vec3::Forward(), None, Rear}}) {
    const CarPhysics& other = Launch({2, 0, 200}, 0).Physics();
    other.Rigidbody()->SetPose(at(c.otherCar), {});
    EXPECT_EQ(HitDirectionProcessor::HitDirection(car, other, at(c.point), c.impulse), c.plain)
        << c.otherCar << " " << c.point;
    EXPECT_EQ(HitDirectionProcessor::HitDirectionExtended(car, other, at(c.point), c.impulse), c.extended)
        << c.otherCar << " " << c.point;
  }
}

TEST_F(CarCollisionsTest, AShoveIsResolvedOnceAndMovesTheOtherCar) {
  CarController &left = Launch({0, 0, 20}, 30), &right = Launch({3, 0, 20}, 30);
  int resolved = 0;
  Collisions().onResolveCollisionBegin.Add(&listener, [&](Collidable&, Collidable&) { ++resolved; });
  auto shove = [&] {
    // The input is set again before every step, so the push does not depend on how long a single
    // input lasts.
    left.ClientInput().strafeValue = 100;
    Steps(1);
  };
  // Stops at the first contact, so the count shows that this step resolved the pair once and not
  // once for each car.
  for (int i = 0; i < 50 && resolved == 0; ++i) shove();
  EXPECT_EQ(resolved, 1);
  EXPECT_TRUE(Collisions().CarPairs().IsCollidingWithCar(left.Physics()));

  for (int i = 0; i < 25; ++i) shove();
  // It started at 3 and was launched straight ahead, so the metre sideways comes from the shove.
  EXPECT_GT(right.Object().Position().x, 4);
  EXPECT_TRUE(IsAlive(left) && IsAlive(right));
}

TEST_F(CarCollisionsTest, ANoseInTheSideTakesDownAboveTheAngle) {
  float z = 0;
  for (const auto& [angle, dies] : {std::pair{60.0f, true}, {25.0f, false}}) {
    takedowns.clear();
    // Each case gets its own stretch of road, out of reach of the cars left over from the one
    // before.
    z += 300;
    CarController& victim = Launch({4, 0, z}, 10);
    const Vec3 nose = Quat::Euler(0, angle, 0) * Vec3::Forward();
    // Places the attacker 2.2 behind the chosen spot on the victim's flank, along its own heading,
    // so that the nose arrives there at either angle. At 60 degrees the nose points to (0.87, 0,
    // 0.5), which puts the start near (0.2, 0, z - 0.6).
    CarController& attacker = Launch(Vec3{2.1f, 0, z + 0.5f} - nose * 2.2f, 25, angle);
    Steps(10);
    EXPECT_EQ(IsAlive(victim), !dies) << angle;
    EXPECT_TRUE(IsAlive(attacker));
    // Looks for the exact pair, so a takedown with the roles swapped would not pass.
    EXPECT_EQ(std::ranges::count(takedowns, std::pair(attacker.Player().Get(), victim.Player().Get())),
              dies ? 1 : 0);
  }
}

TEST_F(CarCollisionsTest, ABoostRamTakesDownACarThatDoesNotBoost) {
  struct Case {
    bool attackerBoosts, victimBoosts, dies;
  };
  float z = 0;
  for (const Case& c : {Case{true, false, true}, {true, true, false}, {false, false, false}}) {
    z += 300;
    // The attacker closes in at 25 m/s, which is 7.5 m in the 15 steps. The 8 m are measured
    // between the cars' positions, so the bodies meet before that.
    CarController &attacker = Launch({2, 0, z}, 45), &victim = Launch({2, 0, z + 8}, 20);
    attacker.State().boost.current =
        c.attackerBoosts ? CarState::Boost::State{1, 100} : CarState::Boost::State{};
    victim.State().boost.current = c.victimBoosts ? CarState::Boost::State{1, 100} : CarState::Boost::State{};
    // Equal for both, so that the cases differ only in who boosts.
    attacker.PersistentState().boostPower = victim.PersistentState().boostPower = 5;
    Steps(15);
    EXPECT_EQ(IsAlive(victim), !c.dies);
    if (!c.dies) {
      EXPECT_GT(victim.CurrentSpeedMs(), 27);  // it is pushed on instead
    }
  }
}

TEST_F(CarCollisionsTest, AOneHitCarIsDestroyedByAnyTouchAndNeverDestroys) {
  // The car that is wrecked by one hit is the faster one behind, so it loses even though it does
  // the ramming.
  CarController &traffic = Launch({2, 0, 20}, 35), &racer = Launch({2, 0, 27}, 20);
  traffic.Destructible()->destructionModifier.isOneHitDestruction = true;
  Steps(15);
  EXPECT_FALSE(IsAlive(traffic));
  EXPECT_TRUE(IsAlive(racer));
}

TEST_F(CarCollisionsTest, ACarThatLandsOnAnotherCrushesIt) {
  // Equal speeds keep the upper car over the lower one while it falls.
  CarController &below = Launch({2, 0, 20}, 20), &above = Launch({2, 2.6f, 20}, 20);
  for (int i = 0; i < 50 && IsAlive(below); ++i) Steps(1);
  EXPECT_FALSE(IsAlive(below));
  EXPECT_EQ(below.Player()->DestructInfo().reason, DestructReason::VerticalCollision);
  EXPECT_TRUE(IsAlive(above));
}

TEST_F(CarCollisionsTest, ACarSqueezedAgainstAWallIsJammed) {
  AddWall(6);
  // The victim's middle is 1.15 from the wall, which leaves it hardly any room to give way when
  // the attacker steers into it.
  CarController &victim = Launch({4.85f, 0, 20}, 30), &attacker = Launch({2.4f, 0, 20}, 30, 14);
  for (int i = 0; i < 50 && IsAlive(victim); ++i) {
    attacker.ClientInput().strafeValue = 100;
    Steps(1);
  }
  EXPECT_EQ(victim.Player()->DestructInfo().reason, DestructReason::JamCollision);
  EXPECT_EQ(takedowns.size(), 1u);
  EXPECT_TRUE(IsAlive(attacker));
}

TEST_F(CarCollisionsTest, AWreckCountsForTheLastAttackerOnlyForAWhile) {
  Collidable& wall = *AddWall(30).Get<Collidable>();
  for (const auto& [seconds, counts] : {std::pair{3, true}, {6, false}}) {
    takedowns.clear();
    // The two are 40 m apart in separate lanes, so the damage dealt below is the only link between
    // them.
    Collidable &attacker = *Launch({0, 0, 20}, 20).GetCollidable(),
               &victim = *Launch({4, 0, 60}, 20).GetCollidable();
    Collisions().DoDamage(attacker, victim, DamageType::Collision, 0.1f);
    // 150 steps are still within the time in which an attack counts, 300 are past it.
    Steps(seconds * 50);
    // The wall is named as the killer, so a takedown can only come from the remembered attacker.
    Collisions().Kill(wall, victim, {}, {}, CarHitDirection::Front, DamageType::Collision);
    EXPECT_FALSE(victim.IsAlive());
    EXPECT_EQ(takedowns.size(), counts ? 1u : 0u);
  }
}

TEST_F(CarCollisionsTest, AWreckKnowsItsOwnContactAfterOthersHaveMet) {
  CarController &victim = Launch({0, 0, 500}, 20), &attacker = Launch({4, 0, 500}, 20);
  // A second pair, 480 m away, closes at 15 m/s and collides during the steps. Its contact must
  // not end up in the victim's record.
  Launch({2, 0, 20}, 35);
  Launch({2, 0, 27}, 20);
  Steps(20);
  Collisions().Kill(attacker.GetCollidable(), *victim.GetCollidable(),
                    victim.Object().LocalToWorld().Point(Vec3::Right()), {}, CarHitDirection::Right,
                    DamageType::Collision);
  // A missing point would read as zero, which is 1 away from the expected one, and so fails as
  // well.
  EXPECT_LT(Distance(victim.Player()->DestructInfo().localCollisionPoint.value_or(Vec3()), Vec3::Right()),
            0.01f);
}

TEST_F(CarCollisionsTest, TheAttackerAndTheVictimGetTheirDentsButTwoBotsNone) {
  // Stands in for the visual side and writes down which car was dented and how deep, in the order
  // of the calls.
  struct Dents : Living, CarDents::Absent {
    void AddDamage(CarController& car, const Vec3&, CarVisualDamageSettings::DamageType, float, float damage,
                   float) override {
      depths.emplace_back(&car, damage);
    }
    std::vector<std::pair<CarController*, float>> depths;
  } dents;
  Upward<CarDents>::Offer(&dents);
  CarController &bot = Launch({2, 0, 20}, 20), &ahead = Launch({2, 0, 25}, 20);
  bot.Player()->isBot = true;
  auto hit = [&] {
    CollisionFxManager::ProcessVisualDamage(*ahead.GetCollidable(), *bot.GetCollidable(), {2, 0.4f, 22.5f},
                                            Vec3::Forward());
    // Hands over the dents and empties the list, so each hit is judged by itself.
    return std::exchange(dents.depths, {});
  };
  const CarVisualDamageSettings::Pair& pair = GameplaySettings::CarVisualDamage().aiHitCar;
  // The car passed second is the attacker, and its dent is reported first.
  EXPECT_EQ(hit(), (std::vector{std::pair{&bot, pair.attacker.damage}, {&ahead, pair.victim.damage}}));
  ahead.Player()->isBot = true;
  EXPECT_TRUE(hit().empty());
}

TEST_F(CarCollisionsTest, AVelocityEffectActsAtOnceAndLastsItsSteps) {
  CarController &slowed = Launch({0, 0, 20}, 30), &other = Launch({4, 0, 20}, 30);
  CarCollisionEffectManager& effects = *CarCollisionEffectManager::Instance();
  auto isActive = [&] {
    return effects.EffectIsActive(*slowed.GetCollidable(), CarCollisionEffectManager::EffectType::Velocity);
  };
  // 0.2 s are ten steps: the effect is still active after nine and gone after the tenth.
  effects.StartForwardVelocityEffect(*slowed.GetCollidable(), *other.GetCollidable(), -5, {}, 0.2f);
  Steps(1);
  // The other car has the same launch speed and serves as the reference, so whatever both lose by
  // driving drops out.
  EXPECT_NEAR(other.CurrentSpeedMs() - slowed.CurrentSpeedMs(), 5, 0.01f);
  Steps(8);
  EXPECT_TRUE(isActive());
  Steps(1);
  EXPECT_FALSE(isActive());
}

}  // namespace

}  // namespace zr
