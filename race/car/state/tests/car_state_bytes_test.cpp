/*
 * Checks how car states become bytes and come back: whole, as a delta against a base, as the
 * shorter record of a background car, and compressed. Most tests write a state, read it into
 * another one and compare what travels. The exact sizes pin the format, so adding or widening a
 * field shows up here. Compressed forms must unpack to the same bytes as the plain ones, and
 * damaged input must end in an exception.
 */
#include <gtest/gtest.h>

#include "race/car/state/car_network.h"
#include "race/net/blocks/data_packer.h"
#include "race/net/codec/state_serializer.h"

namespace zr {
namespace {

// The vector owns its bytes, so they outlast whatever storage the span points to, and vectors can
// be compared with ==.
std::vector<uint8_t> Copy(std::span<const uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }

// Something in each kind of field.
CarState DrivingState() {
  CarState state;
  state.tick = 1234;
  state.roadSurfaceType = RoadSurfaceType::Ice;
  state.boost.queue[3] = {2, 300};
  state.physics.rigidbodyInput = {{1, 2, 3}, {0, 1, 0, 0}, {4, 5, 6}, {7, 8, 9}};
  state.physics.roadPosition.preferredSegmentIds = {{7, 12}, 2};
  state.physics.jumpSimulation = {true, 1.5f, {1, 2, 3}, {4, 5, 6}, {0, -9.8f, 0}};
  state.physics.tricksQueue.PerformTrick(CarTrick::BarrelRollLeft);
  state.physics.filters.autoSteering = {3, 0.5f, 2};
  // The 31 is deliberately beyond what travels; the reader gets 30.
  state.physics.filters.externalForce = {{31, -0.5f, 0}, 0.2f};
  state.physics.wheels[2].upVelocity = -1;
  state.drift.isDrifting = state.physics.wheels[3].applyReflectionOnLanding = true;
  return state;
}

TEST(CarNetwork, SendsWholeStates) {
  EXPECT_EQ(CarNetwork::Serialize(CarState{}).size(), 727u);

  const CarState state = DrivingState();
  const std::vector<uint8_t> bytes = Copy(CarNetwork::Serialize(state));
  EXPECT_EQ(bytes.size(), 727u + 40 + 1);
  CarState read;
  // A stale value in the target, which reading has to overwrite for the comparison below to hold.
  read.physics.tricksQueue.numTricksPerformed = 9;
  CarNetwork::Deserialize(read, bytes);
  // The body is written from rigidbodyInput and read into rigidbodyOutput, so the two sides are
  // compared crosswise.
  EXPECT_EQ(read.physics.rigidbodyOutput, state.physics.rigidbodyInput);
  EXPECT_EQ(read.physics.roadPosition, state.physics.roadPosition);
  EXPECT_EQ(read.physics.tricksQueue.currentTrickIdx, -1);
  EXPECT_EQ(read.physics.filters.externalForce.current.x, 30);  // the most that travels
  // Equal in spite of 31 here and 30 there, because the comparison looks at values as they travel.
  EXPECT_TRUE(CarNetwork::StatesAreEqual(&read, &state));
  EXPECT_EQ(DataPacker::Unpack(CarNetwork::SerializeAndCompress(state)), bytes);

  // Cut at the start, early, in the middle and one byte short: reading past the end has to throw
  // each time.
  for (size_t length : {size_t{0}, size_t{5}, size_t{100}, bytes.size() - 1})
    EXPECT_THROW(CarNetwork::Deserialize(read, std::span(bytes).first(length)), std::out_of_range);
}

TEST(CarNetwork, ComparesWhatTravels) {
  CarState a, b;
  EXPECT_TRUE(CarNetwork::StatesAreEqual(nullptr, nullptr));
  EXPECT_FALSE(CarNetwork::StatesAreEqual(&a, nullptr));
  // angleOverTime doesn't travel, so a difference in it doesn't count, while drift.time does.
  b.drift.angleOverTime = 1;
  EXPECT_TRUE(CarNetwork::StatesAreEqual(&a, &b));
  b.drift.time = 1;
  EXPECT_FALSE(CarNetwork::StatesAreEqual(&a, &b));
}

TEST(CarNetwork, ADeltaHoldsWhatChanged) {
  CarState base = DrivingState(), state = base, read;
  state.physics.roadPosition.preferredSegmentIds = {};
  EXPECT_EQ(CarNetwork::DeltaSerialize(base, state).size(), 29u);
  // Fields missing from the delta are filled from base, so the reader needs the same base as the
  // writer.
  CarNetwork::DeltaDeserialize(base, read, CarNetwork::DeltaSerialize(base, state));
  EXPECT_TRUE(CarNetwork::StatesAreEqual(&read, &state));

  state.physics.forwardSpeed += 0.00005f;  // nobody sees that
  state.physics.rigidbodyInput.position.x = 50;
  const std::vector<uint8_t> bytes = Copy(CarNetwork::DeltaSerialize(base, state));
  // 12 bytes more than the 29 above, for the three floats of the position; the tiny change of
  // speed adds none.
  EXPECT_EQ(bytes.size(), 41u);
  EXPECT_EQ(DataPacker::Unpack(CarNetwork::DeltaSerializeAndCompress(base, state)), bytes);
  // Marks of changed fields start at byte 6. Field 49 lies in byte 6 + 6 = 12 as bit 49 % 8 = 1,
  // so that byte is 2 and no neighbour is marked.
  EXPECT_EQ(bytes[6 + 49 / 8], 1 << 49 % 8);
  CarNetwork::DeltaDeserialize(base, read, bytes);
  EXPECT_EQ(read.physics.rigidbodyOutput.position, Vec3(50, 2, 3));
  // The change was too small to send, so the reader keeps the base's speed.
  EXPECT_EQ(read.physics.forwardSpeed, base.physics.forwardSpeed);
}

TEST(CarNetwork, BackgroundCarsNeedLess) {
  StatistCarState state{5, 20, true, {1, 2, 3}, DrivingState().physics.roadPosition}, read;
  const auto bytes = CarNetwork::SerializeStatistState(state);
  EXPECT_EQ(bytes.size(), 73u);
  CarNetwork::DeserializeStatistState(read, bytes);
  EXPECT_TRUE(read.isInTheAir);
  EXPECT_EQ(read.position, state.position);
  EXPECT_EQ(read.roadPosition, state.roadPosition);
}

TEST(DataPacker, UnpacksWhatItPacked) {
  // The largest size allowed, and all alike, so that it shrinks to under 100 bytes.
  const std::vector<uint8_t> data(DataPacker::maxUnpackedSize, 7);
  std::vector<uint8_t> packed = DataPacker::Pack(data);
  EXPECT_LT(packed.size(), 100u);
  EXPECT_EQ(Copy(DataPacker::Unpack(packed)), data);
  packed.resize(packed.size() / 2);
  EXPECT_THROW(DataPacker::Unpack(packed), std::runtime_error);
}

}  // namespace
}  // namespace zr
