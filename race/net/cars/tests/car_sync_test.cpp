/*
 * Checks the path of a car's inputs and states between server and client: packing, storing by
 * tick, filling gaps, and easing corrections into the body and the drawn node. Most cases call the
 * storage or the reconciliation directly with chosen ticks, so the expected values follow from
 * queue sizes and fade factors. A local Role selects the side on which the code runs, and has to
 * be in place before the calls that ask for it.
 */
#include "race/car/controller/car_controller_utils.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/tests/gameplay_test.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/network_input_storage.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/debug/car_sync_protocol_v2_debugger.h"
#include "race/net/packets/u_packet_input_pull.h"
#include "race/net/resim/scattered_simulation.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_effect_processor.h"

namespace zr {
namespace {

using CarSyncTest = GameplayTest;

TEST(UPacketInputPull, CarriesFortyInputsInFewBits) {
  UPacketInputPull sent, received;
  sent.serverId = -103;
  // Ticks run from 500 to 617 with gaps of 3, steering from -50 to -11, and only the input of tick
  // 521 has a release, so gaps, signs and a lone flag all have to survive.
  for (int i = 0; i < 40; ++i)
    sent.inputs.push_back({.tick = 500 + 3 * i, .strafeValue = int8_t(i - 50), .onRelease = i == 7});
  std::vector<uint8_t> bytes = sent.PackCompressed();
  // The exact size guards the packed layout: 1472 bits for forty inputs, under 37 bits each with
  // the header included.
  EXPECT_EQ(bytes.size(), 184u);
  received.UnpackCompressed(bytes);
  EXPECT_EQ(received.serverId, -103);
  EXPECT_TRUE(std::ranges::equal(received.inputs, sent.inputs, [](const auto& a, const auto& b) {
    return a.tick == b.tick && a.Equal(b);
  }));
  // Data that is one byte short must throw, not yield part of the inputs.
  EXPECT_THROW(received.UnpackCompressed(std::span(bytes).first(183)), std::out_of_range);
  bytes[4] = 41 << 1;
  EXPECT_THROW(received.UnpackCompressed(bytes), std::out_of_range);
}

TEST_F(CarSyncTest, TheServerFadesAMissingInputAndTakesNoneThatIsLateOrFarAhead) {
  NetworkInputStorage storage;
  CarController& car = AddCar({0, 0, 20}, true);
  // GetInputForServer stops the nitro only for a human player, which the end of this test needs.
  car.Player()->isBot = false;
  storage.Init(car);
  const Role server(true, false);
  const int now = UNetwork::ServerTick();
  // The limit is 40 ticks ahead. If the input for now + 1000 were stored, it would be the newest,
  // so the ticks after now would no longer count as missing and later pulls would be refused.
  storage.ApplyInputPull(std::array{CarClientInput{.tick = now, .strafeValue = 100, .onRelease = true},
                                    CarClientInput{.tick = now + 1000}});
  EXPECT_TRUE(storage.GetInputForServer(now).onRelease);
  int tick = now;
  // Each value is three quarters of the one before, cut to a whole number: 100 gives 75, then
  // 56.25 gives 56, and 31.5 gives 31. It works in a chain because every made-up input is stored
  // and becomes the base of the next. The release belongs to its own tick and isn't repeated.
  for (const int strafe : {75, 56, 42, 31, 23, 17, 12, 9, 6, 4, 3, 2, 1, 0}) {
    const CarClientInput input = storage.GetInputForServer(++tick);
    EXPECT_EQ(input.strafeValue, strafe);
    EXPECT_FALSE(input.onRelease);
  }
  // The server has already made up an input of 0 for the first of these ticks, so the 5 comes too
  // late, while the 6 is for a fresh tick.
  storage.ApplyInputPull(std::array{CarClientInput{.tick = tick, .strafeValue = 5},
                                    CarClientInput{.tick = tick + 1, .strafeValue = 6}});
  EXPECT_EQ(storage.GetInputForServer(tick).strafeValue, 0);
  EXPECT_EQ(storage.GetInputForServer(tick + 1).strafeValue, 6);

  // After a second, the nitro of the last decision ends.
  const CarState::Boost::State& decision = car.State().boost.queue[0];
  EXPECT_TRUE(decision.IsDefault());
  // The real input at tick + 1 has set the count of missing ones back to 0, so the 50th call here
  // is the one that reaches the longest gap.
  for (int missing = 0; missing < 50; ++missing) storage.GetInputForServer(tick + 2 + missing);
  EXPECT_EQ(decision.mode, 0);
}

TEST_F(CarSyncTest, AClientHoldsAnotherDriversInputUntilTheNextOne) {
  NetworkInputStorage storage;
  storage.Init(AddCar({0, 0, 20}, true));
  const Role client(false, true);
  storage.ApplyInput(10, CarClientInput{.strafeValue = -80, .onRelease = true}.Encode());
  storage.ApplyInput(14, CarClientInput{}.Encode());
  // It has to be sorted in before tick 14. Left at the end, it would be found for tick 20 and
  // steer the car with 30.
  storage.ApplyInput(12, CarClientInput{.strafeValue = 30}.Encode());  // was lost and came again
  // Tick 9 precedes all inputs and gets the default. Tick 11 keeps the steering of tick 10 but not
  // its release, which happens once.
  for (const auto& [tick, strafe, release] :
       {std::tuple{9, 0, false}, {10, -80, true}, {11, -80, false}, {13, 30, false}, {20, 0, false}}) {
    EXPECT_EQ(storage.GetClientInput(tick).strafeValue, strafe) << tick;
    EXPECT_EQ(storage.GetClientInput(tick).onRelease, release) << tick;
  }
}

TEST_F(CarSyncTest, AClientKeepsTheInputsOfAllTicksThatItMayRunAgain) {
  NetworkInputStorage storage;
  storage.Init(AddCar({0, 0, 20}, true));
  const Role client(false, true);
  constexpr int now = 100;
  for (int tick = 1; tick <= now; ++tick)
    storage.ApplyInput(tick, CarClientInput{.strafeValue = 50}.Encode());
  // The queue holds 41 inputs, here ticks 60 to 100, and 100 - 40 asks for the oldest of them.
  // With one slot less, tick 60 would be overwritten and the steering would come back as 0.
  EXPECT_EQ(storage.GetClientInput(now - CarSyncProtocolV2::CLIENT_QUEUE_SIZE).strafeValue, 50);
}

TEST_F(CarSyncTest, ASmallCorrectionIsSpreadOverStepsAndALargeOneIsNot) {
  // The two middle rows differ only in the angle, so the turn alone can raise the number of steps.
  for (const auto& [metres, degrees, steps] :
       {std::tuple{0.05f, 0.0f, 8}, {0.2f, 6.0f, 14}, {0.2f, 15.0f, 20}, {1.5f, 0.0f, 24}})
    EXPECT_EQ(UNetworkCarReconciliation::InterpolationSteps(metres, degrees), steps);

  CarController& car = Launch({0, 0, 20}, 0);
  const Role client(false, true);
  UNetworkCarReconciliation& reconciliation = car.UNetReconciliation();
  const Body& body = *car.Physics().Rigidbody();
  CarState state = car.State();
  state.tick = UNetwork::ClientTick();
  // The goal is a reference into the state, so moving it below changes what ApplyState receives.
  Vec3& goal = state.physics.rigidbodyInput.position = body.Position();
  // Saved while it still agrees with the body, so the shift that follows is the whole error.
  reconciliation.SaveState(state);
  goal.x += 1.2f;
  reconciliation.ApplyState(state, car);
  // ApplyState already takes the first of 24 steps: 1.2 / 24 = 0.05 metres, which leaves 1.15. The
  // loop takes the other 23.
  EXPECT_NEAR(Distance(body.Position(), goal), 1.15f, 1e-3f);
  for (int step = 1; step < 24; ++step) reconciliation.InterpolatePositionAndRotation(car);
  EXPECT_LT(Distance(body.Position(), goal), 0.01f);
  // At this distance a single call has to close the gap.
  goal.z += 5.01f;
  reconciliation.ApplyState(state, car);
  EXPECT_LT(Distance(body.Position(), goal), 1e-4f);
}

TEST_F(CarSyncTest, AFullStateMovesTheBodyAtOnceAndWhatIsDrawnGlidesAfterIt) {
  CarController& car = Launch({0, 0, 20}, 0);
  {
    // Limited to this block, so the car starts as a client's car and the steps below run without
    // this role.
    const Role client(false, true);
    car.OnStarted();
  }
  const SceneObject& drawn = car.NetworkErrorCompensator()->Object();
  const Vec3 before = drawn.Position(), normal = drawn.LocalPosition();
  CarState state = car.State();
  state.physics.rigidbodyInput = {car.Object().Position() + Vec3::Right() * 2, car.Object().Rotation()};
  car.UNetReconciliation().ApplyFullState(state, car);
  // The body has jumped two metres, yet the node must still be where it was in the world.
  EXPECT_LT(Distance(drawn.Position(), before), 1e-4f);
  Steps(8);
  // Eight steps make 0.16 seconds, so 2 * exp(-0.16 / 0.15), about 0.69 metres, should be left.
  EXPECT_NEAR(Distance(drawn.LocalPosition(), normal), 2 * std::exp(-0.16f / CarNetworkErrorCompensator::T),
              0.06f);
  // Whatever follows the car through the matrix must land where the node is drawn, also in
  // mid-glide.
  EXPECT_LT(Distance(car.NetworkErrorMatrix().Point(normal), drawn.LocalPosition()), 1e-4f);
}

TEST_F(CarSyncTest, ACarThatIsHiddenAfterItsRespawnIsShownWhenTheRaceEnds) {
  CarController& car = Launch({0, 0, 20}, 0);
  const Role client(false, true);
  car.OnStarted();
  UNetwork::Ticks() = {.fixedTicks = 10, .startGameTick = 1};
  CarControllerUtils::HideCarVisualOnRespawn(car);
  // Whether the compensator is enabled serves here as the sign of a hidden or shown car.
  EXPECT_FALSE(car.NetworkErrorCompensator()->IsEnabled());
  RaceEndEffectProcessor().AddFinishingCar(car);
  EXPECT_TRUE(car.NetworkErrorCompensator()->IsEnabled());
}

TEST(DistributedFramesCounter, GivesTheFirstStepsTheExtraTicks) {
  DistributedFramesCounter counter;
  counter.Init(16, ScatteredSimulation::numTicksToScatterSimulation);
  // Sixteen ticks over five steps give three each, and the one left over goes to the first.
  for (const int ticks : {4, 3, 3, 3, 3}) EXPECT_EQ(counter.TicksForFrame(), ticks);
}

TEST_F(CarSyncTest, TheDebuggerKeepsStatesAndInputsByTick) {
  CarController& car = Launch({0, 0, 20}, 0);
  auto& debugger = car.Object().Add<CarSyncProtocolV2Debugger>();
  CarSyncProtocolV2Debugger::SetLogTick(7);
  CarSyncProtocolV2Debugger::LogDebugState(car.Object(), car.State(), "start");
  EXPECT_EQ(debugger.CurrentFrame()->states.at("start_[client]").tick, 7);
  debugger.OverrideControllInput({}, 10, true);
  // With true the call adds no frame for tick 10, so the lookup gives -1. The searches by input
  // below come after the call with false.
  EXPECT_EQ(debugger.GetIndexFrameByTick(10), -1);
  debugger.OverrideControllInput({}, 10, false);
  EXPECT_EQ(debugger.GetIndexFrameByInput(0, 1), 3);
  EXPECT_EQ(debugger.GetIndexFrameByInput(2, -1), 2);
  EXPECT_EQ(debugger.GetFrameWithOffset(1), nullptr);
}

}  // namespace
}  // namespace zr
