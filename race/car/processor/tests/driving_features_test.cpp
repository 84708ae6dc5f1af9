/*
 * Drives test cars tick by tick and checks nitro, launch, drift stages, overlaps of cars, the
 * launch gauge, the distance contest and the upgrade table. Most tests make a request or change
 * the race time, run some ticks with Steps, and then read the managers of the car. The nitro tests
 * begin with AddCharged, which leaves a car with a known reserve. Tests that try several cases in
 * a loop set up the race time, car or gauge again for each pass.
 */
#include "foundation/settings/race_kinds.h"
#include "platform/content/field_io.h"
#include "platform/core/json.h"
#include "race/car/controller/car_distance_manager.h"
#include "race/car/controller/car_start_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/input/drive_buttons.h"
#include "race/car/physics/car_penetration_avoider.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_tables.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/car_fixture.h"
#include "race/upward/looks/car_drift_effects.h"

namespace zr {
namespace {

using Mode = CarBoostInputManager::Mode;

// Nitro, launch and drift stages of the player's car, with a start that the test gives.
class DrivingFeaturesTest : public CarTest, public Living {
 protected:
  // A car with so many charges. The first comes with the car.
  CarController& AddCharged(float charges) {
    CarController& car = AddCar();
    Steps(1);
    // Empties the reserve first, so the charges passed are the whole of it: 1.5 gives one full
    // charge and half of the next.
    car.BoostManager().ResetState();
    car.BoostManager().AddEnergy(charges);
    Steps(1);
    return car;
  }
};

TEST_F(DrivingFeaturesTest, EnergyFillsCapacitiesAndRequestsBurnThem) {
  CarController& car = AddCharged(1.5f);
  CarBoostInputManager& boost = car.BoostManager();
  EXPECT_EQ(boost.AvailableCapacities(), 1);
  EXPECT_NEAR(boost.AccumulationValue(), 0.5f, 0.01f);
  // 1.5 and 2 more would be 3.5. The reserve stops at three full charges, and with nothing left to
  // fill the accumulation reads 0.
  boost.AddCharge(2);
  Steps(1);
  EXPECT_TRUE(boost.IsAllFull());
  EXPECT_EQ(boost.AccumulationValue(), 0);

  // Five requests against three charges: the two in excess must not disturb the triple.
  for (int i = 0; i < 5; ++i) boost.Apply(1);
  Steps(1);
  EXPECT_EQ(boost.BoostMode(), Mode::Triple);
  // Sent on four ticks, each of which names the same one for the start.
  for (int left : {20, 19, 18, 17}) {
    // The mode sits above the low five bits, which hold the ticks left: 3 << 5 is 96, so 20 ticks
    // left reads 116, then 115, 114 and 113. As the tick goes up while the count goes down, the
    // start named stays the same.
    EXPECT_EQ(boost.BoostInput(), 3 << 5 | left);
    Steps(1);
  }
  EXPECT_EQ(boost.BoostInput(), CarBoostInputManager::inputDefaultValue);
}

TEST_F(DrivingFeaturesTest, AnEmptyReserveRefuses) {
  CarBoostInputManager& boost = AddCharged(0).BoostManager();
  int failures = 0;
  boost.onActivateFail.Add(this, [&](CarController&) { ++failures; });
  boost.Apply(1);
  // The second tick shows that a refused request isn't tried and reported again.
  Steps(2);
  EXPECT_EQ(failures, 1);
  EXPECT_FALSE(boost.IsActive());
}

TEST_F(DrivingFeaturesTest, ASecondRequestDoublesEarlyAndStartsTheMinigameLate) {
  for (bool isLate : {false, true}) {
    // A new car for each pass, so the late case doesn't start from what the early one burnt.
    CarBoostInputManager& boost = AddCharged(2).BoostManager();
    boost.Apply(1);
    // The first request has to be burning before the second one comes; without this tick both
    // would arrive together.
    Steps(1);
    while (isLate && !boost.CanActivateMinigame()) Steps(1);
    boost.Apply(1);
    Steps(1);
    EXPECT_EQ(boost.BoostMode(), isLate ? Mode::Minigame : Mode::Double);
    if (!isLate) continue;
    while (boost.IsMinigameActive()) Steps(1);
    // Nobody pressed again: the second charge burns by itself once the minigame has run out.
    EXPECT_EQ(boost.BoostMode(), Mode::Single);  // goes over to the next full one
  }
}

TEST_F(DrivingFeaturesTest, TheCarIsPushedForAsLongAsItsNitroBurns) {
  for (const float longer : {1.0f, 1.2f}) {  // by the player's collections
    CarController& car = AddCharged(2);
    car.PersistentState().bonuses.nitroTime = longer;
    car.BoostManager().Apply(2);
    int burning = 0, pushing = 0;  // ticks
    // Long enough for the longer case too, which burns for about 120 ticks, so both counts cover
    // the whole burn.
    for (int i = 0; i < 200; ++i) {
      Steps(1);
      burning += car.BoostManager().IsActive();
      pushing += car.NetworkProcessor().Boost_HaveAcceleration();
    }
    // Two charges burn for 100 ticks, or 120 with the bonus of 1.2, give or take two ticks.
    EXPECT_NEAR(burning, 100 * longer, 2);
    EXPECT_NEAR(pushing, burning, 2);
  }
}

TEST_F(DrivingFeaturesTest, ThreeChargesAtOnceCountAsATripleHoweverFastTheyAreAdded) {
  using enum RaceStatsType;
  // With 0 the three requests meet in one tick; with 5 the later ones find the nitro already
  // burning.
  for (const int ticksBetween : {0, 5}) {
    CarController& car = AddCharged(3);
    for (int charge = 0; charge < 3; ++charge) {
      car.BoostManager().Apply(1);
      Steps(ticksBetween);
    }
    // Each type is expected exactly once: the triple also counts as the single and the double it
    // passed through. The player's id keeps the two passes apart.
    Steps(200);  // until all have burnt
    for (const RaceStatsType type : {SingleNitro, DoubleNitro, TripleNitro})
      EXPECT_EQ(RaceStats::GetCountByAllCars(car.Player()->id, type), 1)
          << ToText(type) << " " << ticksBetween;
  }
}

// A client runs past ticks again to correct its cars. Here a drift begins, fails and ends while nitro burns.
TEST_F(DrivingFeaturesTest, ATickThatIsRunAgainTellsNobody) {
  // Counts whatever reaches it, as the drift effects offered to the car and as a subscriber to the
  // events below. The count says nothing of which call came.
  struct Listener : Living, CarDriftEffects {
    int heard = 0;
    void Show(CarController&, bool, bool) override { ++heard; }
    void Hide(CarController&) override { ++heard; }
    void HideWithoutValidateAll(CarController&) override { ++heard; }
    void SetFrictionEffect(CarController&) override { ++heard; }
  } listener;
  auto hear = [&](auto&&...) { ++listener.heard; };
  Upward<CarDriftEffects>::Offer(&listener);
  CarDriftManager::onStartDrift.Add(&listener, hear);
  CarDriftManager::onStopDrift.Add(&listener, hear);
  CarDriftManager::onFailCarDrift.Add(&listener, hear);
  CarController& car = AddCharged(1);
  car.NetworkProcessor().Boost_OnActivate.Add(&listener, hear);
  car.NetworkProcessor().Boost_OnDeactivate.Add(&listener, hear);
  const CarWheelPhysics& wheel = car.Physics().Suspension().Wheel(0);
  car.Physics().Suspension().Wheel(0).onRoadPointFound.Add(&listener, hear);

  car.BoostManager().Apply(1);
  std::vector<std::pair<CarState, CarClientInput>> ticks;
  for (int tick = 0; tick < 600; ++tick) {
    // The swipe is held from tick 51 on, so the nitro requested above comes first and the drift
    // joins it.
    car.ClientInput().onSwipeDown = tick > 50;
    // State and input are copied before the tick runs, so the rerun can start from the same point.
    // The boost goes into the stored copy, because the manager holds that value.
    ticks.emplace_back(car.State(), car.ClientInput()).second.boost = car.BoostManager().BoostInput();
    Steps(1);
  }
  // Reads the count and sets it to 0 for the rerun. More than 1200 calls in 600 ticks prove that
  // the listener is connected; without that, the silence checked below would mean nothing.
  EXPECT_GT(std::exchange(listener.heard, 0), 1200);
  const float rollAngle = wheel.RollAngle();
  CarState result;
  bool hasFailed = false, hasBurnt = false;
  for (size_t tick = 0; tick < ticks.size(); ++tick) {
    // Each recorded tick runs under its own number, starting from its stored state and not from
    // the result of the tick before.
    UNetwork::Ticks().simulationTick = static_cast<int>(tick);
    car.SimulateFromStateAndInput(ticks[tick].first, ticks[tick].second, car.Physics().Model(), result);
    hasFailed |= result.drift.fail;
    hasBurnt |= !result.boost.current.IsDefault();
  }
  // Takes the number of the last rerun tick away again before the checks.
  UNetwork::Ticks().simulationTick = -1;
  // Makes sure that the rerun really went through a failed drift and burning nitro, the moments
  // that would call the listeners.
  EXPECT_TRUE(hasFailed && hasBurnt);
  EXPECT_EQ(listener.heard, 0);
  // The wheel belongs to the car and not to the copied state, so a rerun must not roll it further.
  EXPECT_EQ(wheel.RollAngle(), rollAngle);
}

TEST_F(DrivingFeaturesTest, NothingIsDecidedBeforeTheStart) {
  session.SetRaceTime(-100);
  CarBoostInputManager& boost = AddCharged(1).BoostManager();
  boost.Apply(1);
  Steps(1);
  EXPECT_TRUE(boost.IsActive());
  // The nitro burns for the car itself, but before the start no boost goes into the input.
  EXPECT_EQ(boost.BoostInput(), CarBoostInputManager::inputDefaultValue);
}

TEST_F(DrivingFeaturesTest, TheNeedleDecidesTheLaunch) {
  struct Case {
    float until;  // of the needle
    bool holds;   // the button at the start
    LaunchZone zone;
  };
  // The two cases at 0.75 differ just in the button: held, the needle is rising; let go, it is
  // falling. The first case never presses it, so the needle stays in the bad zone.
  for (auto [until, holds, zone] : {Case{0, false, LaunchZone::Bad},
                                    {0.5f, true, LaunchZone::Good},
                                    {0.75f, true, LaunchZone::PerfectRise},
                                    {0.75f, false, LaunchZone::PerfectFall},
                                    {0.9f, true, LaunchZone::Overrev}}) {
    // The case before ended with the race started, so time goes back to before the start and a new
    // car takes the player's place.
    session.SetRaceTime(-100);
    BareRace::ForgetPlayer();
    CarController& car = AddCar();
    Steps(2);
    CarStartupRpmManager& launch = car.LaunchGameStartupManager();
    // The zone is copied into the lambda. The handler is removed at the end of the pass, or it
    // would compare the next launch with this zone.
    const auto launched = CarStartupRpmManager::onPlayerLaunched.Add(
        this, [&, expected = zone](LaunchZone reached) { EXPECT_EQ(reached, expected); });
    DriveButtons::onAccelerationButton.SafetyInvoke(until > 0);
    while (launch.RpmFactor() < until) Steps(1);
    DriveButtons::onAccelerationButton.SafetyInvoke(holds);
    // No tick runs after the button changes, so the zone must follow the button at once.
    EXPECT_EQ(launch.GetCurrentZone(), zone);
    session.SetRaceTime(0);
    Steps(3);
    EXPECT_TRUE(launch.IsStarted());
    EXPECT_EQ(car.IsApplyStartupSkidding(), zone == LaunchZone::Overrev);
    CarStartupRpmManager::onPlayerLaunched.Remove(launched);
  }
}

TEST_F(DrivingFeaturesTest, CollectionsWidenTheGoodZones) {
  CarController& car = AddCar();
  // A copy, because the setup below changes the manager's own data; a reference would compare the
  // new values with themselves.
  const MinigameCarLaunchData before = car.LaunchGameStartupManager().MinigameData();
  car.PersistentState().bonuses.launchReduceWhiteZone = 0.5f;
  car.PersistentState().bonuses.launchReduceYellowZone = 0.5f;
  car.LaunchGameStartupManager().SetupMinigameDataAndBonuses();
  const MinigameCarLaunchData& after = car.LaunchGameStartupManager().MinigameData();
  EXPECT_FLOAT_EQ(after.zoneLimitBad, before.zoneLimitBad / 2);
  // The yellow zone is halved from the new bad limit up: limits of 0.4 and 0.6 become 0.2 and (0.2
  // + 0.6) / 2 = 0.4.
  EXPECT_FLOAT_EQ(after.zoneLimitGood, (after.zoneLimitBad + before.zoneLimitGood) / 2);
}

TEST_F(DrivingFeaturesTest, CollectionsBringDriftStagesForward) {
  CarController& car = AddCar();
  CarDriftBonusManager& stages = car.DriftBonusManager();
  // Before the first stage starts there is no data, so callers have to expect null.
  EXPECT_EQ(stages.GetData(0.69f), nullptr);
  EXPECT_EQ(stages.GetData(1.5f)->stage, 2);
  EXPECT_EQ(stages.GetData(1.9f)->effectData.GetScore(1.9f), 112);
  car.PersistentState().bonuses.driftReduceRedTime = 0.5f;
  // Run twice to show that the reductions don't add up.
  for (int i = 0; i < 2; ++i) stages.SetupBonuses();  // always from the base stages
  EXPECT_FLOAT_EQ(stages.GetStartTimeForStage(2), 1.1f);
  EXPECT_FLOAT_EQ(stages.GetStartTimeForStage(3), 2.5f);
  // 2.49 lies before the third stage at 2.5, so this is still the second stage, read at its very
  // end.
  EXPECT_EQ(stages.GetData(2.49f)->effectData.GetScore(2.5f), 160);  // ends where it ended
  // There is no fourth stage, and its start time reads 0.
  EXPECT_EQ(stages.GetStartTimeForStage(4), 0);
}

TEST_F(DrivingFeaturesTest, OverlapsOfRegisteredPairsAreMeasured) {
  CarController &car = AddCar(), &other = AddCar();
  const Collidable &first = *car.GetCollidable(), &second = *other.GetCollidable();
  CarPenetrationAvoider& overlaps = SceneObject::Create("overlaps").Add<CarPenetrationAvoider>();
  overlaps.Init();
  overlaps.Add(first, second);
  // The same pair the other way round must not make a second entry. Removal below ignores the
  // order too, and removing twice does no harm.
  overlaps.Add(second, first);
  ASSERT_EQ(overlaps.Entries().size(), 1u);

  const Vec3 size = car.Get<BoxCollider>()->size;
  const auto depthAt = [&](float aside) {
    // Same rotation and a shift along the right axis, so the overlap in x is the width less the
    // shift.
    other.Object().SetPose(car.Object().Position() + car.Object().Right() * aside, car.Object().Rotation());
    overlaps.UpdateTick();
    return overlaps.Entries().front().depth.x;
  };
  // The threshold is added to a real overlap of 0.3. With a gap of 0.3 the depth is exactly 0,
  // since the threshold doesn't reach that far.
  EXPECT_NEAR(depthAt(size.x - 0.3f), 0.3f + overlaps.penetrationThreshold, 0.01f);
  EXPECT_EQ(depthAt(size.x + 0.3f), 0);

  overlaps.Remove(second, first);
  overlaps.Remove(second, first);
  EXPECT_TRUE(overlaps.Entries().empty());
}

TEST_F(DrivingFeaturesTest, AGaugeOfTheSceneLaunchesInItsBand) {
  SceneObject& object = SceneObject::Create("gauge");
  // The object stays inactive until its fields have been read, so the gauge wakes with its
  // settings in place.
  object.SetActive(false);
  CarStartController& gauge = object.Add<CarStartController>();
  const Json settings = Json::Parse(R"({
    "minRpm": 1000, "maxRpm": 8000, "cutOffRpm": 7000, "rpmUpSpeed": 1000, "rpmDownSpeed": -500, "rpmPenalty": 7500,
    "boostTimeByRpm": [[0, 0], [3000, 1], [4000, 1], [5000, 1], [6000, 1], [7000, 1], [8000, 0]]
  })");
  FieldReader("gauge").Read(settings, gauge);
  object.SetActive(true);
  using Result = CarStartController::LaunchResult;
  struct Case {
    int seconds;
    float good, perfect;
    Result result;
  };
  // From 1000 rpm, rising by 1000 a second, 3 seconds lead to 4000 and 5 seconds to 6000. After 7
  // seconds the cut-off at 7000 has been reached and the engine is lost.
  for (auto [seconds, good, perfect, result] : {Case{1, 0, 0, Result::Normal},
                                                {3, 1, 0, Result::Perfect},
                                                {5, 0, 1, Result::Perfect},
                                                {7, 0, 0, Result::EngineExploded}}) {
    // One gauge serves all the cases, so activating it has to clear the launch before.
    gauge.Activate();
    gauge.Accelerate(true);
    // Four frames of 0.25 make one second.
    for (int i = 0; i < seconds * 4; ++i) world.Frame(0.25);
    EXPECT_EQ(gauge.LaunchStat().goodNormalized, good) << seconds;
    EXPECT_EQ(gauge.LaunchStat().perfectNormalized, perfect) << seconds;
    gauge.ProcessStart();
    EXPECT_EQ(gauge.LaunchResultType(), result) << seconds;
  }
}

TEST_F(DrivingFeaturesTest, YardsCountWhileTheContestIsAboutThem) {
  CarController& car = AddCar();
  Steps(60);
  session.race.raceType = RaceType::Main;
  session.StartContests();
  const CompetitionManager& contests = *CompetitionManager::Instance();
  // Activates one contest after another until the distance is next, then the ticks below let it
  // begin.
  while (contests.NextCompetitionType() != CompetitionType::DriveLongestDistance)
    CompetitionManager::Instance()->Activate(0);
  while (!contests.GetCompetition()) Steps(1);
  const auto score = [&] { return contests.GetCompetition()->Standings().front().score; };
  EXPECT_EQ(score(), 0);
  Steps(1);
  const float from = car.Object().Position().z;
  while (score() == 0) Steps(1);
  // Metres to yards: 9.144 m count as 10. The slack of 1 covers rounding and the tick at which
  // counting begins.
  EXPECT_NEAR(score(), (car.Object().Position().z - from) / 0.9144f, 1);
  Steps(49);
  car.Object().SetPosition({2, 0.4f, 1500});  // moved there, not driven
  const float before = score();
  Steps(200);
  // The jump to 1500 adds nothing, nor do the 200 ticks after it; the count goes on once OnSpawn
  // has been called.
  EXPECT_EQ(score(), before);
  car.OnSpawn();
  Steps(200);
  EXPECT_GT(score(), before);
}

TEST(UpgradeCarTable, GivesTheLastRowThatTheLevelReaches) {
  UpgradeCarTable table;
  table.table = {{2}, {5}, {9}};
  // Level 1 lies below the first row and gives the default, -1. Level 8 stays with row 5 until 9
  // is reached, and 100 gets the last row.
  for (auto [level, row] : {std::pair{1, -1}, {2, 2}, {8, 5}, {100, 9}})
    EXPECT_EQ(table.GetUpgradeDataByLevel(level).level, row);
}

}  // namespace
}  // namespace zr
