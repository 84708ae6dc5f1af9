/*
 * Tests the path of car states from a packing serializer to an unpacking one, without a transport
 * between them. Both ends live in one process and share the clock that Pack sets. The tests cover
 * the order of stamps, the size of blocks, damaged data and the choice of a base for deltas.
 */
#include "race/car/state/car_network.h"
#include "race/net/blocks/car_network_serializer.h"
#include "race/net/blocks/data_packer.h"
#include "race/net/codec/state_serializer.h"
#include "race/net/u_network.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Ack = BaseStateProcessorMultiCars::Ack;

class StateBlocksTest : public WorldTest {
 protected:
  struct Block {
    uint16_t stamp;
    std::vector<uint8_t> data;
  };

  // The car gives x and the tick gives z, so states of different cars or ticks can't be mistaken
  // for each other.
  static CarState StateOf(int car) {
    CarState state;
    state.tick = UNetwork::ServerTick();
    state.physics.rigidbodyInput.position = {float(car), 0, float(state.tick) * 0.001f};
    return state;
  }

  // As the server sends it in that tick of its clock.
  Block Pack(int tick, int cars = 2) {
    UNetwork::Ticks().fixedTicks = tick;
    server.Reset();
    for (int car = 0; car < cars; ++car) server.AddCarState(-100 - car, StateOf(car));
    // Up to three cars make a single block. With more, this is only the last one.
    return {static_cast<uint16_t>(tick), server.PackAllCars().back()};
  }
  bool Unpack(const Block& block) { return client.UnpackAllCars(block.stamp, block.data); }
  bool HasSecondCar() const {
    // The expected state is built for the present tick, so this holds only while the clock stands
    // where the block was packed.
    const CarState sent = StateOf(1);
    return CarNetwork::StatesAreEqual(&client.GetAllStates().GetStateForId(-101), &sent);
  }

  CarNetworkSerializer server, client;
};

TEST_F(StateBlocksTest, AreTakenInTheOrderOfTheirStampsAlsoWhenThoseWrap) {
  // The stamp of the second block wraps to 0.
  const Block early = Pack(65'531), late = Pack(65'536);
  EXPECT_TRUE(Unpack(early));
  EXPECT_TRUE(Unpack(late));
  // The same stamp is taken again, as it must be for several blocks of one tick.
  EXPECT_TRUE(Unpack(late));
  EXPECT_FALSE(Unpack(early));
  // The whole tick comes from the states, as the stamp has only its low 16 bits.
  EXPECT_EQ(client.GetAllStates().GetTick(), 65'536);
  EXPECT_TRUE(HasSecondCar());
}

TEST_F(StateBlocksTest, EachFitsIntoADatagramAndTogetherTheyHaveEightCars) {
  constexpr size_t datagram = 1392;  // bytes, of the transport
  // The ninth car is left out with a warning, and the other eight stay in the server for the loop
  // below.
  Pack(100, 9);
  EXPECT_EQ(log.Take("The block of states has no room"), 1);
  int cars = 0;
  for (const std::vector<uint8_t>& block : server.PackAllCars()) {
    EXPECT_LT(block.size(), datagram);
    EXPECT_TRUE(Unpack({100, block}));
    cars += client.GetAllStates().Count();
  }
  EXPECT_EQ(cars, 8);
}

TEST_F(StateBlocksTest, ADamagedOneChangesNothingAndShutsNoOtherOut) {
  const Block good = Pack(100), later = Pack(200);
  std::vector<uint8_t> cut = DataPacker::Unpack(later.data);
  // One missing byte lets the data inflate well, but the last state can't be read to its end.
  cut.pop_back();
  CarState flying = StateOf(0);
  // Far above the limit of 1,000 metres per second, though still a finite number.
  flying.physics.rigidbodyInput.velocity.y = 1e9f;
  server.AddCarState(-102, flying);
  // In turn: bytes that aren't deflate data, a state cut short, a stamp that disagrees with the
  // tick of the cars, and an impossible speed.
  for (const Block& damaged : {Block{200, {1, 2, 3}}, Block{200, DataPacker::Pack(cut)},
                               Block{205, later.data}, Block{200, server.PackAllCars().front()}})
    EXPECT_FALSE(Unpack(damaged));
  EXPECT_EQ(client.GetAllStates().Count(), 0);
  // Stamp 100 is still taken after the refused ones with 200 and 205, so those left no trace in
  // the order.
  EXPECT_TRUE(Unpack(good));
}

// These states travel alone and not in a block, so the refusal reaches the caller as an exception.
TEST_F(StateBlocksTest, ASingleStateWithAnImpossibleNumberIsRefusedToo) {
  CarState racer;
  racer.physics.roadPosition.laneInterpolator = NAN;
  StatistCarState background;
  background.roadPosition = racer.physics.roadPosition;
  EXPECT_THROW(CarNetwork::Deserialize(racer, CarNetwork::Serialize(racer)), std::out_of_range);
  EXPECT_THROW(CarNetwork::DeserializeStatistState(background, CarNetwork::SerializeStatistState(background)),
               std::out_of_range);
}

TEST_F(StateBlocksTest, DeltasGoAgainstTheNewestBlockThatIsAcknowledged) {
  std::vector<Ack> acks;
  server.Init(true);
  client.Init(true);
  client.onAck.AddForever([&](const Ack& ack) {
    acks.push_back(ack);
    server.ApplyStatesAck(1, ack);
  });
  for (int tick = 100; tick < 125; tick += 5) {
    EXPECT_TRUE(Unpack(Pack(tick)));
    EXPECT_TRUE(HasSecondCar());
  }
  // Each entry is the block, its key and the held blocks, where bit d stands for key + d. In {3,
  // 0, 0b1100} bits 2 and 3 name the blocks 2 and 3, and the next block has key 3. After {4, 3,
  // 0b10} the key stays, as a new one needs at least bit 2.
  EXPECT_EQ(acks,
            (std::vector<Ack>{{2, 0, 0b100}, {3, 0, 0b1100}, {4, 3, 0b10}, {5, 3, 0b110}, {6, 5, 0b10}}));

  // These are 55 blocks without an answer, against a window of 32.
  for (int tick = 125; tick < 400; tick += 5) Pack(tick);  // lost for longer than the window reaches
  EXPECT_TRUE(Unpack(Pack(400)));
  EXPECT_TRUE(HasSecondCar());

  CarNetworkSerializer newcomer;
  newcomer.Init(true);
  newcomer.onAck.AddForever([&](const Ack& ack) { server.ApplyStatesAck(2, ack); });
  // The newcomer lacks the base of the first block and answers with empty flags. The next block
  // must then suit both clients.
  for (const int tick : {405, 410}) {
    const Block block = Pack(tick);
    EXPECT_TRUE(Unpack(block));
    EXPECT_EQ(newcomer.UnpackAllCars(block.stamp, block.data), tick == 410);
  }
}

}  // namespace
}  // namespace zr
