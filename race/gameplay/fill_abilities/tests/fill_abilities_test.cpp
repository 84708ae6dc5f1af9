/*
 * Checks the fill abilities by launching cars, stepping the simulation and looking for the effects
 * left in the world. The tests cover filling and activation, the handover of the fill level
 * between cars, and the EMP, muscle and sport abilities. Most outcomes depend on the launch
 * positions, the speeds and the number of steps, so these have to be changed together.
 */
#include "platform/particles/particle_system.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/fill_abilities/car_ability_emp_blast.h"
#include "race/gameplay/fill_abilities/sport_wall_effect.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/gameplay/trails/power_drive_ground_effect.h"
#include "race/gameplay/trails/sport_dirt_effect.h"

namespace zr {

namespace {

class FillAbilitiesTest : public GameplayTest {
 protected:
  // The switch is static and outlives a test, so each one starts by turning the abilities on.
  FillAbilitiesTest() { CarAbilityAbstract::SetDisabled(false); }
  // Fills the ability first, because Activate refuses one that isn't full.
  static CarAbilityAbstract& Activate(CarController& car) {
    CarAbilityAbstract& ability = car.Ability();
    ability.SetupInternal();
    ability.Fill(ability.FillTime());
    EXPECT_TRUE(ability.Activate());
    return ability;
  }
};

TEST_F(FillAbilitiesTest, OnlyAFullOneActivatesAndNoneWhileTheFamilyIsOff) {
  CarAbilityAbstract& ability = LaunchWith("power_explosion", {2, 0, 20}).Ability();
  ability.Fill(0.999f);
  EXPECT_FALSE(ability.Activate());
  ability.Fill(1);
  CarAbilityAbstract::SetDisabled(true);
  EXPECT_FALSE(ability.Activate());
  // The level reads as 0 while the abilities are off, but isn't lost: it is 1 again below, without
  // another Fill.
  EXPECT_EQ(ability.FillAmount(), 0);
  CarAbilityAbstract::SetDisabled(false);
  EXPECT_TRUE(ability.Activate() && ability.IsActive());
  EXPECT_EQ(ability.FillAmount(), 1);

  // With no duration, the ability has ended and emptied itself by the time Activate returns.
  ability.duration = 0;
  EXPECT_TRUE(ability.Activate());
  EXPECT_FALSE(ability.IsActive());
  EXPECT_EQ(ability.FillAmount(), 0);
}

TEST_F(FillAbilitiesTest, TheFillLevelStaysWithItsParticipant) {
  CarController &first = LaunchWith("emp", {0, 0, 20}), &second = LaunchWith("emp", {4, 0, 20});
  first.Ability().Fill(0.5f);
  // The order matters: the first car has to hand in its level before the second takes over the
  // same participant and reads it.
  first.Ability().OnCarRelease(first);
  second.CompleteInitialization(*first.Player(), {});
  second.Ability().OnAttachParticipant();
  EXPECT_EQ(second.Ability().FillAmount(), 0.5f);
}

TEST_F(FillAbilitiesTest, TheEmpSlowsFastCarsInRangeCollectsAndTakesHitsFromBehind) {
  CarController &car = LaunchWith("emp", {0, 0, 20}), &near = Launch({4, 0, 35}, 30);
  // At about 10.8 m it is closer than the car that gets shocked, at 15.5 m, so its speed alone
  // keeps it out. It has to be above 10 m/s, not at it.
  Launch({4, 0, 10}, 10);  // too slow
  const CarController& far = Launch({4, 0, 60}, 30);
  const PowerUp& coin = *Place("race/pickups/coin", {-3, 0, 28}).GetInChildren<PowerUp>();
  std::vector<CarController*> shocked;
  CarAbilityEmpBlast::onShocked.Add(&listener,
                                    [&](CarController& victim, float) { shocked.push_back(&victim); });

  CarAbilityAbstract& emp = Activate(car);
  Steps(1);
  EXPECT_EQ(shocked, std::vector{&near});
  // Both cars started at 30 m/s, so the far one shows what the near one would be doing without the
  // blast.
  EXPECT_NEAR(far.CurrentSpeedMs() - near.CurrentSpeedMs(), 10, 0.1f);
  Steps(25);
  // The coin lies 3 m to the side of the car's line, where the shield reaches it.
  EXPECT_FALSE(coin.IsActiveAndEnabled());

  // The two refused hits come first, since the accepted one ends the ability.
  EXPECT_FALSE(emp.ValidateShieldig(CarHitDirection::Front, DamageType::JamCollision));
  EXPECT_FALSE(emp.ValidateShieldig(CarHitDirection::Rear, DamageType::Trap));
  EXPECT_TRUE(car.Object().GetInChildren<EmpShieldEffect>());
  EXPECT_TRUE(emp.ValidateShieldig(CarHitDirection::Rear, DamageType::JamCollision));
  Steps(20);
  EXPECT_FALSE(world.FindAny<EmpShieldEffect>());
  EXPECT_EQ(emp.FillAmount(), 0);

  EXPECT_TRUE(near.Object().GetInChildren<EmpEngineDisableEffect>());
  near.Object().SetActive(false);  // as a pooled car, which comes out again with another driver
  near.Object().SetActive(true);
  // Just 46 steps have run since the blast, too few for the effect's five seconds, so it went
  // because the car was switched off.
  EXPECT_FALSE(near.Object().GetInChildren<EmpEngineDisableEffect>(true));
}

TEST_F(FillAbilitiesTest, ThePowerDriveTrailMarksTheCarBehindUntilItEnds) {
  CarController &behind = Launch({2, 0, 20}, 20), &muscle = LaunchWith("muscle", {2, 0, 30});
  CarAbilityAbstract& ability = Activate(muscle);
  Steps(50);
  // Fifty steps behind the trail still leave a single mark on the car, not one for each contact.
  EXPECT_EQ(behind.Object().GetAllInChildren<PowerDriveGroundVictimEffect>().size(), 1u);
  EXPECT_FALSE(muscle.Object().GetInChildren<PowerDriveGroundVictimEffect>());
  ability.Terminate();
  Steps(10);
  // The trail outlives the ability for a while: it is still there after 10 steps, and gone after
  // 130.
  EXPECT_TRUE(world.FindAny<PowerDriveGroundEffectVolume>());
  Steps(120);
  EXPECT_FALSE(world.FindAny<PowerDriveGroundEffectVolume>() ||
               world.FindAny<PowerDriveGroundVictimEffect>());
}

TEST_F(FillAbilitiesTest, TheSportWallStopsTheCarBehindWhoseScreenGetsDirty) {
  const ParticleSystem& screen = *Place("race/abilities/effects/screen_dirt", {}).Get<ParticleSystem>();
  CarController &player = Launch({2, 0, 20}, 25), &sport = LaunchWith("sport", {2, 0, 40}, 25);
  // Without power the car can't win back the speed that the wall takes from it.
  player.PersistentState().power = 0;
  CarAbilityAbstract& ability = Activate(sport);
  const SportWallEffect& wall = *world.FindAny<SportWallEffect>();
  // Half the body's length plus the 2 m that Raise leaves behind the car.
  EXPECT_NEAR(sport.Object().Position().z - wall.Object().Position().z, 4.2f, 0.01f);

  Steps(40);
  EXPECT_LT(player.CurrentSpeedMs(), 20);
  Steps(25);
  EXPECT_TRUE(screen.IsEmitting());
  EXPECT_TRUE(sport.Object().GetInChildren<SportDirtWheelEffect>());
  ability.Terminate();
  Steps(375);
  EXPECT_FALSE(screen.IsEmitting());
  // The ability ended long ago, but the wall keeps its own time. At fifty steps a second, the 440
  // steps so far make 8.8 seconds and the next 20 make 9.2, either side of its end.
  EXPECT_TRUE(wall.IsActive());
  Steps(20);  // nine seconds after it rose
  EXPECT_FALSE(wall.IsActive());
}

}  // namespace

}  // namespace zr
