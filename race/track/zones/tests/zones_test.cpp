/*
 * Checks both sorts of zone on the player's car as it stands on the grid. Mutator zones are put
 * around the car and mostly applied by hand for half a second, after which the tests read the
 * car's inputs; the drift lesson runs through real frames and is judged by the time scale.
 */
#include "foundation/settings/car_settings.h"
#include "race/car/state/car_inputs.h"
#include "race/car/state/car_state.h"
#include "race/tests/race_rules_fixture.h"
#include "race/track/zones/drift_tutorial_zone.h"
#include "race/track/zones/mutator_zone.h"

namespace zr {
namespace {

class ZonesTest : public RaceRulesTest {
 protected:
  ZonesTest() { StandOnGrid(Goal::FinishFirst); }

  // A zone around the player's car, which stands turned by the angle against it and so far to the right of its middle.
  template <class Zone>
  static Zone& AroundThePlayer(float angle = 0, float side = 0) {
    const SceneObject& car = Car().Object();
    SceneObject& object = SceneObject::Create("zone");
    // Turning the zone by the opposite angle leaves the car itself as it was. The rotation comes
    // before the position, which uses the zone's right axis.
    object.SetRotation(car.Rotation() * Quat::Euler(0, -angle, 0));
    object.SetPosition(car.Position() - object.Right() * side);
    // Has to be there before the zone is added, whose OnCreated looks for it. It reaches 1.5 m to
    // each side, so a side of 1 is inside and one of 2 outside.
    object.Add<BoxCollider>().SetBox({}, {3, 3, 3});
    return object.Add<Zone>();
  }
  static CarController& Car() { return *PlayerContext::Car(); }
  static void ApplyZones() {
    // Changes of speed add up and steering stays set, so both inputs start empty.
    Car().ServerInput().Clear();
    Car().State().externalInput.Clear();
    MutatorZoneAbstract::UpdateTickForSingleCar(Car(), 0.5f);
  }
};

TEST_F(ZonesTest, AddUpForCarsOnTheRoadThatTheirFilterLetsIn) {
  const float standard = GameplaySettings::Nitro().speedUpZoneAccel;
  AroundThePlayer<SpeedUpZone>();
  AroundThePlayer<SpeedUpZone>().accel = 4;
  // Inside the sphere of the first, rough test but outside the box, so its 100 must not show up in
  // the sum.
  AroundThePlayer<SpeedUpZone>(0, 2).accel = 100;
  AroundThePlayer<SpeedUpZone>().applyFilter.applyToHuman = false;
  AroundThePlayer<AutoSteeringZone>();
  ApplyZones();
  EXPECT_FLOAT_EQ(Car().ServerInput().externalSpeedDeltaMps, (standard + 4) * 0.5f);
  EXPECT_EQ(Car().ServerInput().physics.autoSteeringRate, 50);
  // Here the simulation itself has to reach the zones, without the direct call.
  Frames(1);
  EXPECT_GT(Car().LastServerInput().externalSpeedDeltaMps, 0);

  Car().State().physics.simulationType = SimulationType::Air;
  ApplyZones();
  EXPECT_EQ(Car().ServerInput().externalSpeedDeltaMps, 0);
}

TEST_F(ZonesTest, BrakeAFastCar) {
  AroundThePlayer<SpeedDownZone>();
  Car().State().physics.forwardSpeed = 40;
  ApplyZones();
  // More than 1 m/s lost in half a second means braking harder than 2 m/s².
  EXPECT_LT(Car().ServerInput().externalSpeedDeltaMps, -1);
}

TEST_F(ZonesTest, AssistOrBounceByAngleAndSide) {
  struct Case {
    float angle, side;
    bool bounces;
    float steering;
  };
  // In order: assistance to the right and to the left, an angle within the dead zone of 5, one
  // beyond 70 that stops bouncing too, a car past the centre, and two that bounce because
  // assistance doesn't act.
  for (const Case& c : {Case{30, -1, false, 1},
                        {-30, 1, false, -1},
                        {3, -1, false, 0},
                        {80, -1, true, 0},
                        {30, 1, false, 0},
                        {-30, -1, true, -1},
                        {3, 1, true, 1}}) {
    SteeringAmplifyZone& zone = AroundThePlayer<SteeringAmplifyZone>(c.angle, c.side);
    zone.bouncingBehaviour = c.bounces;
    ApplyZones();
    const CarState::ExternalInput::Physics& input = Car().State().externalInput.physics;
    EXPECT_EQ(input.applySteering ? input.steering : 0, c.steering) << c.angle << " " << c.side;
    // A zone left over from one case would steer in the next.
    DestroyNow(Ref(zone.Object()));
  }
}

TEST_F(ZonesTest, TheDriftLessonSlowsTimeUntilASwipeIsHeld) {
  AroundThePlayer<DriftTutorialZone>();
  Pass(1.2);
  EXPECT_FLOAT_EQ(Time::Scale(), 0.01f);
  Car().ClientInput().onSwipeDown = true;
  // Two frames are meant to be shorter than the 0.1 s for which a swipe has to be held.
  Frames(2);
  Car().ClientInput().onRelease = true;
  Pass(0.3);
  EXPECT_FLOAT_EQ(Time::Scale(), 0.01f);

  // The swipe flag is still set, so the countdown starts afresh: 0.1 s of holding and 1 s of
  // fading fit into 1.2 s.
  Car().ClientInput().onRelease = false;
  Pass(1.2);
  EXPECT_EQ(Time::Scale(), 1);
}

}  // namespace
}  // namespace zr
