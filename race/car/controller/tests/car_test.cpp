/*
 * Drives whole cars step by step and checks what comes out of their ticks: speed, steering,
 * drifts, nitro, jumps, wrecks, respawns and reruns. Tests on CarTest add their cars with AddCar
 * and advance them with Steps, while those on RespawnTest begin with a player's car that is
 * already under way. Inputs and requests last one tick, so a test that holds something writes it
 * again before each step. Race roles, steering sensitivity and time scale are shared by the whole
 * program, and the tests that change them set them back.
 */
#include "foundation/dev/game_profiler.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_tuning.h"
#include "race/car/rating/rating_influence.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/participants/player_context.h"
#include "race/tests/car_fixture.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/race_controls.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// Factor from m/s to km/h: 10 m/s are 36 km/h.
constexpr float kmh = 3.6f;

TEST_F(CarTest, AcceleratesToItsTopSpeedOnItsWheels) {
  CarController& car = AddCar();
  Steps(50);
  // 8.34 m/s are about 30 km/h. With 12 m/s gained, the speed after 50 steps has to lie between
  // 17.34 and 23.34 m/s.
  EXPECT_NEAR(car.CurrentSpeedMs(), 8.34f + 12, 3);  // starts at the least speed of a driving car
  Steps(2000);
  EXPECT_NEAR(car.CurrentSpeedKmh(), car.MaxSpeed(), 5);
  const CarState::Physics& physics = car.State().physics;
  EXPECT_EQ(CarSuspension::WheelsOnGround(physics), 4);
  // 0.4 is the height of the body at rest on its wheels; the jump test measures its landing
  // against it too.
  EXPECT_NEAR(physics.rigidbodyOutput.position.y, 0.4f, 0.03f);
  // Nobody has said what the ground is made of.
  EXPECT_EQ(car.State().roadSurfaceType, RoadSurfaceType::None);
}

TEST_F(CarTest, TurnsWhereItIsSteeredAndComesBackByItself) {
  CarController& car = AddCar();
  Steps(100);
  // A single write would steer for one tick. The value counts in hundredths, so 100 reaches
  // BeginStrafe as 1.
  for (int i = 0; i < 15; ++i) {
    car.ClientInput().strafeValue = 100;
    Steps(1);
  }
  float angle = SignedAngle(Vec3::Forward(), car.State().physics.forward, Vec3::Up());
  EXPECT_GT(angle, 3);
  EXPECT_LT(angle, 60);
  Steps(100);
  EXPECT_NEAR(SignedAngle(Vec3::Forward(), car.State().physics.forward, Vec3::Up()), 0, 2);
}

TEST_F(CarTest, ADriverNeverFallsBelowTheLeastSpeed) {
  CarController &player = AddCar({0, 0, 20}), &bot = AddCar({4, 0, 20}, true);
  Steps(50);
  for (int i = 0; i < 100; ++i) {
    // Both brake equally hard, so the different ends come from who drives: the player is held at
    // 30 km/h, while the bot may come to a stand.
    player.ServerInput().physics.forwardAccel = bot.ServerInput().physics.forwardAccel = -50;
    Steps(1);
  }
  EXPECT_NEAR(player.CurrentSpeedKmh(), 30, 0.01f);
  EXPECT_EQ(bot.CurrentSpeedMs(), 0);
}

TEST_F(CarTest, CurveSpeedAboveTheTopCountsInFull) {
  CarController& car = AddCar();
  auto curve = std::make_shared<AccelerationCurve>();
  curve->accelOverSpeed = Curve::Linear(0, 100, 200, -100);  // reaches 0 at 100 km/h
  car.PersistentState().accelCurve = curve;
  // The curve's zero at 100 km/h, 27.78 m/s, moves to 33.33 m/s. The 6.67 m/s above that are added
  // unscaled: 27.78 + 6.67 = 34.44 m/s, or 124 km/h, where the curve gives 100 - 124 = -24.
  // Scaling the whole speed would look up 120 km/h and give -20.
  car.PersistentState().accelCurveSpeedFactor = 1.2f;
  // 40 m/s are 120 km/h at this factor, looked up at 34.44 m/s.
  EXPECT_NEAR(car.NetworkProcessor().EngineProcessor_EngineAccel(40, false), 100 - 34.444f * kmh, 0.01f);
}

TEST_F(CarTest, SteeringSensitivityWidensTouchControls) {
  // Full steering of 100 grows to 120 at a sensitivity of 20. At 40 it stops at the ends of
  // int8_t, which is why left and right differ by one.
  for (auto [sensitivity, left, right] : {std::tuple{20.0f, -120, 120}, {40.0f, -128, 127}}) {
    CarNetworkProcessor::SetSensivity(sensitivity);
    EXPECT_EQ(CarNetworkProcessor::GetStrafeBySensivity(-1), left);
    EXPECT_EQ(CarNetworkProcessor::GetStrafeBySensivity(1), right);
  }
  // The sensitivity is static and would otherwise widen the steering in later tests.
  CarNetworkProcessor::SetSensivity(0);
}

TEST_F(CarTest, DriftsWhileItIsHeldAndPaysOut) {
  CarController& car = AddCar();
  Steps(250);
  for (int i = 0; i < 90; ++i) {
    car.ClientInput().onSwipeDown = true;
    Steps(1);
  }
  EXPECT_TRUE(car.IsDrifting());
  EXPECT_GT(std::fabs(car.State().physics.driftAngle), 10);
  // Asked while the drift is still held; the release below turns it into acceleration.
  EXPECT_EQ(car.NetworkProcessor().Drift_BonusLevel(car), 2);
  float speed = car.CurrentSpeedMs();
  car.ClientInput().onRelease = true;
  Steps(1);
  EXPECT_FALSE(car.IsDrifting());
  EXPECT_GT(car.State().drift.bonusAcceleration, 0);
  // Together with the step of the release this makes 50, by which time the bonus must have brought
  // more than 3 m/s and the angle must be exactly 0.
  Steps(49);
  EXPECT_GT(car.CurrentSpeedMs(), speed + 3);
  EXPECT_EQ(car.State().physics.driftAngle, 0);
}

TEST_F(CarTest, ADriftThatLastsTooLongFails) {
  CarController& car = AddCar();
  Steps(250);
  int failures = 0;
  CarDriftManager::onFailCarDrift.Add(&car, [&](CarController&) { ++failures; });
  for (int i = 0; i < 50 * 6; ++i) {
    // Lets go once the drift has failed, so that the count below belongs to one drift.
    car.ClientInput().onSwipeDown = !car.State().drift.fail;
    Steps(1);
  }
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(car.State().drift.bonusAcceleration, 0);
}

TEST_F(CarTest, ADriftAngleIsGoneOnTheEleventhTick) {
  CarController& car = AddCar();
  Steps(50);
  // Set directly, without a drift, so that nothing but the return to zero acts on it. The exact
  // comparisons below would catch an angle that merely fades towards 0.
  car.State().physics.driftAngle = 10;
  Steps(10);
  EXPECT_NE(car.State().physics.driftAngle, 0);
  Steps(1);
  EXPECT_EQ(car.State().physics.driftAngle, 0);
}

TEST_F(CarTest, NitroBurnsTwentyTicksAfterTheDecision) {
  CarController& car = AddCar();
  car.AddBoostCharge(2);
  Steps(10);
  int activated = 0;
  car.NetworkProcessor().Boost_OnActivate.Add(&car, [&](CarController&) { ++activated; });
  car.BoostManager().Apply(1);
  Steps(1);  // decided
  // Each round looks before it steps: after the deciding step and 19 more there is still no
  // thrust, and the twentieth step brings it.
  for (int tick = 1; tick <= 20; ++tick) {
    EXPECT_FALSE(car.NetworkProcessor().Boost_HaveAcceleration()) << tick;
    Steps(1);
  }
  EXPECT_TRUE(car.NetworkProcessor().Boost_HaveAcceleration());
  EXPECT_EQ(activated, 1);
  Steps(50 * 3);
  EXPECT_FALSE(car.NetworkProcessor().Boost_HaveAcceleration());
}

// The server gets the decision with a delay and knows the tick in which it was made.
TEST_F(CarTest, ARespawnedCarDoesNotBurnTheNitroOfItsLastLife) {
  CarController& car = AddCar();
  Steps(1);
  car.AddBoostCharge(2);
  car.BoostManager().Apply(1);
  // More than the 21 steps from Apply to thrust, so the first nitro is burning when the second is
  // decided.
  Steps(30);
  EXPECT_TRUE(car.NetworkProcessor().Boost_HaveAcceleration());
  car.BoostManager().Apply(1);
  Steps(1);  // decided, and not yet in force
  // Sets up the same car again with one nitro burning and one waiting. Both have to go; the 40
  // steps below outlast the delay of 20, so a forgotten one would show.
  car.CompleteInitialization(*car.Player(), {});
  for (int i = 0; i < 40; ++i) {
    Steps(1);
    EXPECT_FALSE(car.NetworkProcessor().Boost_HaveAcceleration());
  }
}

TEST_F(CarTest, ServerAndClientsStartANitroInTheSameTick) {
  CarController& car = AddCar();
  constexpr int decided = 1000;
  // Feeds one decision to a processor with a state of its own and returns the tick in which the
  // nitro takes hold. late is the number of ticks by which the input arrives after the decision.
  auto startTick = [&](bool isServer, int late) {
    CarState state;
    CarClientInput input;
    CarNetworkProcessor processor;
    processor.Bind(state, car.PersistentState(), input, car.ServerInput());
    RaceRole::Current().isConnected = true;
    (isServer ? RaceRole::Current().isServer : RaceRole::Current().isClient) = true;
    // The server's tick trails fixedTicks. Adding the gap back makes ServerTick() equal to tick,
    // so both roles are compared on one scale.
    const int behind = isServer ? UNetwork::Ticks().fixedTicks - UNetwork::ServerTick() : 0;
    int tick = decided + late;
    for (; state.boost.current.mode != 2 && tick < decided + 100; ++tick) {
      UNetwork::Ticks().fixedTicks = tick + behind;
      const int sent = tick - decided - late;  // four times, each naming the same tick
      input.tick = decided + sent;
      // The upper three bits hold the mode, the lower five the ticks still to go: 2 << 5 | 20 is
      // 84. Sent at ticks 1000 to 1003 with 20 to 17 to go, all four name tick 1020.
      input.boost = sent < 4 ? static_cast<uint8_t>(2 << 5 | (20 - sent)) : CarClientInput::noBoost;
      processor.Boost_Process(car, Time::Step());
    }
    RaceRole::Current().isConnected = RaceRole::Current().isServer = RaceRole::Current().isClient = false;
    // The repeats must count as one decision; one left in the queue could start another nitro.
    EXPECT_TRUE(std::ranges::all_of(state.boost.queue, &CarState::Boost::State::IsDefault));
    // The loop has already counted on past the tick in which the nitro began.
    return tick - 1;
  };
  const int onClient = startTick(false, 0);
  EXPECT_EQ(startTick(true, 0), onClient);
  // Arriving at tick 1005 still leaves time until 1020, so the delay doesn't show. At 1030, below,
  // the named tick has passed and the nitro starts on arrival.
  EXPECT_EQ(startTick(true, 5), onClient);
  EXPECT_EQ(startTick(true, 30), decided + 30);  // too late: at once
}

CarJumpVolume& AddRamp() {
  SceneObject& lip = SceneObject::Create("lip");
  lip.SetPosition({2, 0.5f, 200});
  CarJumpVolume& volume = lip.Add<CarJumpVolume>();
  // Switched off while it is filled in, so that the volume comes alive with its id, spline and
  // collider in place.
  lip.SetActive(false);
  volume.id = 7;
  volume.spline = lip.Add<JumpSpline>();
  volume.spline->jumpDurationEstimate = 1;
  volume.trick = CarTrick::BarrelRollLeft;
  lip.layer = Layers::Find("JumpVolumes");
  BoxCollider& box = lip.Add<BoxCollider>();
  box.isTrigger = true;
  box.size = {10, 3, 4};
  lip.SetActive(true);
  return volume;
}

// All programs have to agree on the wheel.
TEST_F(CarTest, LandsOnOneWheelInAnOnlineRace) {
  AddRamp();
  CarController& car = AddCar();
  for (int i = 0; i < 500 && !car.IsInTheAir(); ++i) Steps(1);
  // The car takes off offline and goes online for the flight, so the landing is worked out under
  // the rules of a connected race.
  RaceRole::Current().isConnected = RaceRole::Current().isServer = true;
  for (int i = 0; i < 200 && car.IsInTheAir(); ++i) Steps(1);
  RaceRole::Current().isConnected = RaceRole::Current().isServer = false;
  EXPECT_FALSE(car.IsInTheAir());
  // An upVelocity of exactly 5 marks the wheel that the landing picked; more than one, or none,
  // fails.
  EXPECT_EQ(std::ranges::count(car.State().physics.wheels, 5, &CarState::Wheel::upVelocity), 1);
}

TEST_F(CarTest, JumpsOffARampAndLandsOnTheRoad) {
  CarJumpVolume& volume = AddRamp();
  CarController& car = AddCar();
  float highest = 0;
  int inTheAir = 0;
  for (int i = 0; i < 50 * 12; ++i) {
    Steps(1);
    highest = std::max(highest, car.Object().Position().y);
    inTheAir += car.IsInTheAir();
  }
  EXPECT_GT(highest, 3);
  EXPECT_GT(inTheAir, 30);
  EXPECT_LT(inTheAir, 200);
  const CarState::Physics& physics = car.State().physics;
  EXPECT_FALSE(physics.isJumpStarted || physics.jumpSimulation.active);
  EXPECT_NEAR(car.Object().Position().y, 0.4f, 0.05f);
  // 0.99 allows a tilt of about 8 degrees.
  EXPECT_GT(Dot(car.Object().Up(), Vec3::Up()), 0.99f);

  // Faster and slower than the ramp allows.
  JumpSimulation jump;
  volume.spline->InitJumpSimulation(jump, 20, Vec3::Forward());
  // The time scale stops at 2/3 for the slow car and at 1.2 for the fast one, however far the
  // speed lies outside.
  EXPECT_FLOAT_EQ(jump.timeScale, 2 / 3.0f);
  volume.spline->InitJumpSimulation(jump, 360, Vec3::Forward());
  EXPECT_FLOAT_EQ(jump.timeScale, 1.2f);
}

TEST_F(CarTest, ATrickFailsWhenTheBodyTouchesTheRoad) {
  JumpSpline& spline = *AddRamp().spline;
  // Equal limits leave one possible angle, so the flight is the same whatever the speed.
  spline.angleToHorizonMin = spline.angleToHorizonMax = 9;
  spline.jumpDurationEstimate = 1.5f;  // the roll takes longer than the flight
  CarController& car = AddCar({2, 0, 150});
  const CarState::Physics& physics = car.State().physics;
  float lowest = 1;
  bool hasFailed = false;
  for (int i = 0; i < 50 * 6; ++i) {
    Steps(1);
    lowest = std::min(lowest, car.Object().Position().y);
    // Looked for in every step, since the failure can be seen only in the air: a trick jump whose
    // count of performed tricks is 0.
    hasFailed |= physics.isTrickJump && car.IsInTheAir() && physics.tricksQueue.numTricksPerformed == 0;
  }
  EXPECT_TRUE(hasFailed);
  // Half the height at rest, so a body that touches the road mustn't sink into it.
  EXPECT_GT(lowest, 0.2f);
  EXPECT_GT(Dot(car.Object().Up(), Vec3::Up()), 0.99f);
}

TEST_F(CarTest, ACarThatFailsIsDestroyedAndTheOthersGoOn) {
  CarController &first = AddCar({0, 0, 20}, true), &second = AddCar({4, 0, 20}, true);
  Steps(10);
  float speed = second.CurrentSpeedMs();
  // Makes the first car's tick fail while the second one's can run, which shows that a failure
  // stays with its car.
  first.PersistentState().pseudoCarClass = schema::CarClass::Experimental;  // no road surface knows it
  Steps(1);
  EXPECT_FALSE(first.Destructible()->IsAlive());
  EXPECT_TRUE(first.IsDestroy());
  EXPECT_EQ(CarController::DestroyedInstances().size(), 1u);
  EXPECT_GT(second.CurrentSpeedMs(), speed);  // had its tick in the same step
  // It is thrown up with a random force and spin, so it may be down again at any given step.
  float highest = 0;
  for (int i = 0; i < 25; ++i) {
    Steps(1);
    highest = std::max(highest, first.Object().Position().y);
  }
  // Just above the 0.4 of a car at rest, so the wreck must have left the ground at some step.
  EXPECT_GT(highest, 0.41f);
}

TEST_F(CarTest, TheProfilerMeasuresTheCarsStep) {
  GameProfiler& profiler = SceneObject::Create("profiler").Add<GameProfiler>();
  float seconds = 0;
  profiler.onSampleReceived.Add(&profiler, [&](const std::string& name, GameProfiler::GroupType, float time) {
    // Samples are told apart by name, so renaming this one leaves the sum at 0 and fails the test.
    if (name == "CarPhysics") seconds += time;
  });
  AddCar();
  Steps(3);
  EXPECT_GT(seconds, 0);
}

// Takes the place of the crash cameras and notes whether they are on. It offers itself on
// construction, so it must exist before the crash that it is to record.
struct CrashLog : CrashCameras::Absent, Living {
  CrashLog() { Upward<CrashCameras>::Offer(this); }
  bool IsActive() const override { return isShown; }
  void Activate(CarController&, Ref<CarController>) override { isShown = true; }
  void Deactivate() override { isShown = false; }
  bool isShown = false;
};

// A player whose car the spawner has made, and a point at which it comes back.
class RespawnTest : public CarTest {
 protected:
  RespawnTest() {
    CarSpawnPoint& point = SceneObject::Create("respawn").Add<CarSpawnPoint>();
    point.spawnType = CarSpawnPoint::Type::Respawn;
    point.Object().SetPosition({2, 0, 10});
    CarSpawnManager::ReSpawnCar(point.spawnType, player,
                                OwnedCar::CreateClientCar(Profile::defaultCarBaseId, 1, 1), true);
    Steps(200);
  }
  // The respawn point lies at z = 10, and the constructor's 200 steps take the first car beyond
  // 30, so a small z means a new start. Ask soon after the return, because the car drives on past
  // 30 again.
  bool IsBack() const {
    return PlayerContext::Car() && !PlayerContext::Car()->IsDestroy() &&
           PlayerContext::Car()->Object().Position().z < 30;
  }

  Participant& player = PlayerContext::Player();
  // Members are made before the constructor's body runs, so the cameras are on offer before the
  // car is spawned.
  CrashLog crash;
};

TEST_F(RespawnTest, ADestroyedPlayerComesBackUnlessTheRaceIsOver) {
  // The running race has to come first: its round gives the player a new car for the second round
  // to destroy.
  for (bool isOver : {false, true}) {
    PlayerContext::Car()->DestroyCar();
    Steps(10);
    EXPECT_TRUE(crash.isShown);
    EXPECT_FALSE(IsBack());
    // Set while the wreck is already lying there, so the end of the race has to call off a return
    // that is under way.
    player.isRaceEnded = isOver;
    Steps(isOver ? 5 : 100);
    EXPECT_FALSE(crash.isShown);
    EXPECT_EQ(IsBack(), !isOver);
  }
}

TEST_F(RespawnTest, AWreckLiesThroughAPause) {
  PlayerContext::Car()->DestroyCar();
  Steps(10);
  Time::SetScale(0);
  // Twice the steps that brought the car back in the test above. If the wait counted them, the car
  // would be back by the check below; it needs the 90 steps after it instead.
  Steps(200);
  Time::SetScale(1);
  Steps(10);
  EXPECT_FALSE(IsBack());
  Steps(90);
  EXPECT_TRUE(IsBack());
}

TEST_F(RespawnTest, AStuckPlayerWaitsAndIsPutBack) {
  CarController& car = *PlayerContext::Car();
  car.Reset();
  Steps(2);
  const Vec3 place = car.Object().Position();
  Steps(20);
  EXPECT_TRUE(car.IsPause());
  EXPECT_EQ(car.Object().Position(), place);
  // Stops at the first step of the return, because the speed checked below is that of a fresh
  // start and soon grows. ASSERT_TRUE then guards the use of the car.
  for (int step = 0; step < 200 && !IsBack(); ++step) Steps(1);
  ASSERT_TRUE(IsBack());
  EXPECT_NEAR(PlayerContext::Car()->CurrentSpeedKmh(), GameplaySettings::CarPhysics().minForwardSpeedKmh, 10);
}

TEST_F(RespawnTest, AStuckPlayerWhoIsDestroyedMeanwhileStaysAWreck) {
  CarController& car = *PlayerContext::Car();
  car.Reset();
  Steps(2);
  // Falls into the wait that Reset began. When that wait is over it mustn't revive the wreck,
  // whose body keeps its gravity although the car's own ticks are paused.
  car.DestroyCar();
  Steps(28);
  ASSERT_TRUE(car.IsDestroy());
  EXPECT_TRUE(car.IsPause());
  EXPECT_TRUE(car.Get<Body>()->useGravity);
}

TEST_F(CarTest, CarsPushEachOther) {
  CarController &front = AddCar({2, 0, 40}, true), &back = AddCar({2, 0, 20}, true);
  for (int i = 0; i < 200; ++i) {
    front.ServerInput().physics.forwardSpeedDesired = 5;
    back.ServerInput().physics.forwardSpeedDesired = 20;
    Steps(1);
    // Behind it or beside it, never through it.
    ASSERT_GT(Distance(front.Object().Position(), back.Object().Position()), 1.5f);
  }
}

TEST_F(CarTest, TheTestSteeringLeadsToTheRoadsMiddle) {
  CarState& state = AddCar().State();
  state.physics.roadPosition.laneIndex = 0;
  // The middle is at 0.5, and the sign leads towards it from either side. A quarter of the
  // distance, 0.1 instead of 0.4, gives an eighth of the steering, 0.2 instead of 1.6, so the car
  // settles gently.
  for (const auto& [lane, steering] : {std::pair{0.1f, 1.6f}, {0.4f, 0.2f}, {0.9f, -1.6f}}) {
    state.physics.roadPosition.laneInterpolator = lane;
    CarPhysics::ProcessTestSteering(state);
    EXPECT_NEAR(state.physics.strafeSpeed, steering, 0.01f) << lane;
  }
}

TEST_F(CarTest, TheAbilityButtonShowsThePlayersOwnAbility) {
  struct AbilityButton : Living, RaceControls::Absent {
    void ShowAbilityButton(bool show) override { isShown = show; }
    bool isShown = false;
  } button;
  Upward<RaceControls>::Offer(&button);
  CarController &own = AddCar({2, 0, 40}), &rival = AddCar({2, 0, 20});
  own.State().ability.type = rival.State().ability.type = CarAbilityType::Mines;
  own.State().ability.isAvailable = true;
  Steps(1);
  EXPECT_TRUE(button.isShown);
  own.State().ability.isAvailable = false;
  // The rival now says the opposite of the own car, as it did in the first step. If its tick
  // reached the button, one of the two checks could show it.
  rival.State().ability.isAvailable = true;
  Steps(1);
  EXPECT_FALSE(button.isShown);
}

// Whatever lasts from tick to tick lies in the state and the body.
TEST_F(CarTest, AnyTickCanBeRunAgainFromItsState) {
  CarController& car = AddCar();
  std::vector<CarClientInput> inputs;
  std::vector<CarState> states;
  // The first pass records the state at the start of each tick; later passes find it there and
  // compare with it exactly. The input depends on the tick number alone, so a rerun drives the
  // same way.
  auto drive = [&](int from, int to) {
    for (int tick = from; tick < to; ++tick) {
      car.ClientInput().strafeValue = static_cast<int8_t>(25 * std::sin(static_cast<float>(tick) * 0.15f));
      car.ClientInput().onSwipeDown = tick > 200 && tick < 260;
      car.ClientInput().onRelease = tick == 260;
      Steps(1);
      if (static_cast<size_t>(tick) == states.size()) {
        states.push_back(car.PreviousState());
      } else {
        const CarState& before = states[static_cast<size_t>(tick)];
        ASSERT_EQ(car.PreviousState().physics.rigidbodyInput, before.physics.rigidbodyInput) << tick;
        ASSERT_EQ(car.PreviousState().physics.roadPosition, before.physics.roadPosition) << tick;
      }
    }
  };
  drive(0, 400);
  // One start before the drift of ticks 201 to 259, one in the middle of it and one after its
  // release.
  for (int start : {100, 230, 330}) {
    const CarState& saved = states[static_cast<size_t>(start)];
    // The body has to go back as well as the state, because UpdateTick reads the body first and
    // overwrites the state's rigidbody records with it.
    car.Physics().Model().ApplyState(saved.physics.rigidbodyInput, saved.physics.rigidbodyOutput);
    car.State() = saved;
    drive(start, 400);
  }
}

}  // namespace
}  // namespace zr
