/*
 * Checks the records that make up a car's state and input: what a copy takes along, which fields
 * travel, how long touched walls and impacts last, and how inputs are packed. Several tests pin
 * exact numbers of the wire format, such as the field count or an encoded word. A change of layout
 * fails here first, and both ends of the connection have to agree on it. The tests share no state,
 * so their order doesn't matter.
 */
#include <gtest/gtest.h>

#include <set>

#include "race/car/rating/collection_bonuses.h"
#include "race/car/state/car_inputs.h"
#include "race/car/state/car_state.h"
#include "race/net/codec/bit_stream.h"

namespace zr {
namespace {

TEST(CarState, CopiesAllButWhatBelongsToTheRunningTick) {
  CarState from, to;
  from.drift.time = 2;
  from.drift.angleOverTime = 0.4f;
  from.physics.wheels[2].upVelocity = 7;
  to.CopyFrom(from);
  EXPECT_EQ(to.drift.time, 2);
  // angleOverTime belongs to the running tick, so the copy keeps its own 0 instead of taking 0.4.
  EXPECT_EQ(to.drift.angleOverTime, 0);
  EXPECT_EQ(to.physics.wheels[2].upVelocity, 7);
}

TEST(CarState, NamesEveryFieldThatTravelsOnce) {
  CarState state;
  std::set<uint32_t> offsets;
  for (const CarStateField& field : CarStateWireFields()) {
    // A field has to end inside CarState, or reading it by offset would touch foreign memory.
    EXPECT_LE(field.offset + field.type->size, sizeof state) << field.path;
    // The set refuses an offset it already holds, which catches a field listed twice.
    EXPECT_TRUE(offsets.insert(field.offset).second) << field.path;
  }
  EXPECT_EQ(offsets.size(), 181u);
  // Fields are counted from one here, so the 139th sits at index 138. Checking one in the middle
  // catches a shifted order that the count alone would miss.
  const CarStateField& velocity = CarStateWireFields()[139 - 1];  // physics.wheels[1].upVelocity
  EXPECT_EQ(reinterpret_cast<std::byte*>(&state) + velocity.offset,
            reinterpret_cast<std::byte*>(&state.physics.wheels[1].upVelocity));
}

TEST(CarState, KeepsFourTouchedWallsForThreeTicks) {
  CarState::CollidingWalls walls;
  for (int wall : {1, 2, 3, 4, 5}) walls.Set(wall);
  EXPECT_TRUE(walls.Contains(4));
  // Four places are taken by 1 to 4, so the fifth wall is dropped and pushes none of them out.
  EXPECT_FALSE(walls.Contains(5));
  walls.CountDown();
  // Touching wall 2 again renews its three ticks. After the two countdowns that follow it has one
  // left, while wall 1 has had three and is gone.
  walls.Set(2);
  walls.CountDown();
  walls.CountDown();
  EXPECT_FALSE(walls.Contains(1));
  EXPECT_TRUE(walls.Contains(2));
}

TEST(CarState, ExternalImpactsAddUpUntilForceCleared) {
  CarState::ExternalInput input;
  input.drift.stop = input.physics.applySteering = true;
  input.impact.bodyImpactVelocity = {1, 2, 3};
  // Clear drops the flags but keeps the impact, so impacts can add up over several calls;
  // ForceClear resets them too.
  input.Clear();
  EXPECT_FALSE(input.drift.stop || input.physics.applySteering);
  EXPECT_EQ(input.impact.bodyImpactVelocity, Vec3(1, 2, 3));
  input.ForceClear();
  EXPECT_EQ(input.impact.bodyImpactVelocity, Vec3());
  EXPECT_EQ(input.impact.synchronizeRbSpeed, -1);
}

TEST(ExpFilterLowFreq, KeepsItsFactorsOnTheGridThatTravels) {
  // Factors are whole 255ths, so a factor sent as a byte comes back unchanged.
  EXPECT_FLOAT_EQ(ExpFilterLowFreq::GetLerpFactor(0.1f), 46 / 255.0f);
  EXPECT_FLOAT_EQ(ExpFilterLowFreq::GetLerpFactor(0.5f), 10 / 255.0f);
  ExpFilterLowFreqExternalForce force({10, -0.0004f, 0}, 0.5f);
  force.Apply();
  // Quantizing again changes nothing, so the value was on the codec's grid already; the tiny y has
  // fallen to 0.
  EXPECT_EQ(force.current.x, ExpFilterLowFreqExternalForce::vectorCodec.Quantize(force.current.x));
  EXPECT_EQ(force.current.y, 0);
}

TEST(CarClientInput, TravelsInOneWord) {
  CarClientInput input, read;
  input.strafeValue = -100;
  // -100 fills the low byte as 256 - 100 = 156, or 0x9C, without spreading its sign into the bits
  // above.
  EXPECT_EQ(input.Encode(), 0xFF00009Cu);
  input.onRelease = input.onSwipeDown = true;
  input.deisredSegmentId = 300;
  read.Decode(input.Encode());
  EXPECT_TRUE(read.onRelease && read.onSwipeDown);
  EXPECT_FALSE(read.turnLeft || read.turnRight || read.activateAbility);
  EXPECT_EQ(read.strafeValue, -100);
  // The segment id travels in eight bits: 300 - 256 = 44.
  EXPECT_EQ(read.deisredSegmentId, 44);
}

TEST(CarClientInput, PacksToFewBits) {
  struct Case {
    int strafe, segment, boost;
  };
  for (Case c : {Case{0, 0, 255}, {-5, 12, 0x45}, {-128, 200, 255}, {127, 128, 0}}) {
    uint8_t bytes[5];
    CarClientInput input, read;
    input.strafeValue = static_cast<int8_t>(c.strafe);
    input.deisredSegmentId = c.segment;
    input.boost = static_cast<uint8_t>(c.boost);
    BitOutputStream out(bytes);
    input.PackToBits(out);
    EXPECT_EQ(out.GetUsedSizeInBytes(), input.IsDefault() ? 1 : 4);
    // Starts from a wrong value, so unpacking a default input has to write the defaults too.
    read.strafeValue = 9;
    BitInputStream in(bytes);
    read.UnpackFromBits(in);
    EXPECT_TRUE(read.Equal(input)) << c.strafe << " " << c.segment;
  }
}

TEST(CarClientInput, DecreasesSteeringTowardsZero) {
  // Halves are cut towards zero: -99 gives -49.5 and then -49, and 1 gives 0.
  for (auto [before, after] : {std::pair{100, 50}, {-99, -49}, {1, 0}, {0, 0}}) {
    CarClientInput input;
    input.strafeValue = static_cast<int8_t>(before);
    input.DecreaseStrafeValue(0.5f);
    EXPECT_EQ(input.strafeValue, after);
  }
}

TEST(CollectionBonuses, MissingValuesAreNeutral) {
  CollectionBonuses bonuses;
  EXPECT_EQ(bonuses.nitroTime, 0);
  float values[] = {5, 1, 1.2f};
  bonuses.SetValues(values);
  EXPECT_EQ(bonuses.topSpeed, 5);
  EXPECT_EQ(bonuses.speedAfterRespawn, 1.2f);
  // None of the three given values is 0, so acceleration got none of them and is 0 for want of
  // one.
  EXPECT_EQ(bonuses.acceleration, 0);
  EXPECT_EQ(bonuses.nitroTime, 1);
}

TEST(JumpSimulation, KeepsThePositionWhenItsSpeedIsPatched) {
  JumpSimulation jump{true, 1, {1, 2, 3}, {10, 5, 0}, {0, -9.8f, 0}};
  Vec3 before = jump.GetPosition(0.5f);
  jump.PatchVelocity({4, 5, 1}, 0.5f);
  // The position at the moment of the patch must stay, or the car would visibly leap when its
  // speed is corrected.
  EXPECT_LT(Distance(before, jump.GetPosition(0.5f)), 1e-5f);
  EXPECT_FALSE((JumpSimulation{false, 1}).DiffersFrom({false, 2}));
}

}  // namespace
}  // namespace zr
