/*
 * Pins down the wire format byte by byte, along with the rounding of the codecs. Most stream tests
 * write into a small buffer, check its bytes or length and read it back with the matching reader.
 * A change of layout that writer and reader share would pass a mere round trip, which is why
 * literal bytes and lengths are expected too.
 */
#include <gtest/gtest.h>

#include "race/net/codec/filters.h"
#include "race/net/codec/net_direction.h"
#include "race/net/codec/network_stream.h"
#include "race/net/codec/network_utils.h"

namespace zr {
namespace {

using Bytes = std::vector<uint8_t>;

struct TwoFlagsAndANumber {
  void Serialize(UNetworkWriter& writer) const {
    // The request to skip has no effect here, as the composite field was already accepted; the
    // expected bits show this boolean as written.
    writer.WriteBoolean(true, true);
    writer.WriteBoolean(true);
    writer.WriteFloat(-0.0f);
  }
};

TEST(NetworkStream, ADeltaHoldsBitsForBooleansAndFieldsAndThenThePresentValues) {
  // The writes below fill 1 + 1 + 3 + 4 + 2 = 11 bytes, so the last 0xEE shows that nothing ran
  // over.
  Bytes bytes(12, 0xEE);
  UNetworkWriter writer(bytes, 1, 1, true);
  writer.WriteBoolean(true, true);
  writer.WritePackedInt32(0x12345, 17);
  writer.WriteVector3({1, 2, 3}, true);
  writer.WriteNetSerialized(TwoFlagsAndANumber());
  writer.WriteInt16(-2);
  // Bits fill from the lowest up. 0b111 is the delta flag and two booleans; 0b11010 reads as
  // skipped, present, skipped, present, present.
  EXPECT_EQ(bytes, (Bytes{0b111, 0b11010, 0x45, 0x23, 0x01, 0, 0, 0, 0x80, 0xFE, 0xFF, 0xEE}));
  EXPECT_EQ(writer.NumWrittenFields(), 3);
  // One byte is left and two are needed.
  EXPECT_THROW(writer.WriteUInt16(1), std::out_of_range);

  UNetworkReader reader(bytes, 1, 1);
  EXPECT_TRUE(reader.NextFieldIsSkipped());
  EXPECT_FALSE(reader.NextFieldIsSkipped());
  EXPECT_EQ(reader.ReadPackedInt32(17), 0x12345);
  EXPECT_TRUE(std::signbit(reader.ReadFloat()));
  EXPECT_EQ(reader.ReadInt16(), -2);
  EXPECT_EQ(reader.GetLength(), writer.GetLength());
}

TEST(NetworkStream, AFullStateSkipsNothing) {
  Bytes bytes(16);
  UNetworkWriter writer = UNetworkWriter::CreateCarStateWriter(bytes, false);
  writer.WriteFloat(1, true);
  // Six bytes of booleans and four of the float; a full state has no field bits.
  EXPECT_EQ(writer.GetLength(), 10u);
  UNetworkReader reader = UNetworkReader::CreateCarStateReader(bytes);
  EXPECT_FALSE(reader.NextFieldIsSkipped());
  EXPECT_EQ(reader.ReadFloat(), 1);
}

TEST(BitStream, SignedValuesAreSignAndMagnitude) {
  Bytes bytes(1);
  BitOutputStream bits(bytes);
  bits.WriteIntValue(-5, 8);
  EXPECT_FALSE(bits.WriteBit(true));
  // The sign takes the lowest bit and the magnitude 5 sits above it: 1 | 5 << 1 = 0b1011.
  EXPECT_EQ(bytes[0], 0b1011);
  EXPECT_EQ(BitInputStream(bytes).ReadIntValue(8), -5);
}

TEST(NetworkUtils, FindsTheRegionOfASession) {
  for (const auto& [id, region] : {std::pair{"a:gamelift:eu-west-1::x", "eu-west-1"},
                                   {"gamelift::", ""},
                                   {"gamelift:", "unknown"},
                                   {"eu-west-1:", "unknown"},
                                   {"", "unknown"}})
    EXPECT_EQ(NetworkUtils::GetRegionFromSessionId(id), region) << id;
}

TEST(NetworkUtils, CopiesOnlyWithinBothBuffers) {
  Bytes target(3);
  NetworkUtils::MemCopy(Bytes{1, 2, 3, 4}, 2, target, 1, 2);
  // 1 + 3 exceeds the three bytes of the target. The range is checked before copying, so the
  // result of the first call remains.
  EXPECT_THROW(NetworkUtils::MemCopy(Bytes{1, 2, 3, 4}, 0, target, 1, 3), std::out_of_range);
  EXPECT_EQ(target, (Bytes{0, 3, 4}));
}

TEST(RangeCodec, KeepsZeroExact) {
  constexpr RangeCodec codec(-30, 30, 16);
  // 30 * 65535 / 60 + 0.5 = 32768. That code would decode to about 0.00046, so it and 32767 both
  // stand for 0.
  EXPECT_EQ(codec.Encode(0), 32768);
  EXPECT_EQ(codec.Decode(32767), 0);
  EXPECT_EQ(codec.Quantize(0.0009f), 0);
  EXPECT_NEAR(codec.Quantize(0.001f), 0.00137f, 1e-5f);
  EXPECT_EQ(codec.Encode(30), 65535);
  EXPECT_FLOAT_EQ(ExpFilterLowFreq::GetLerpFactor(0.1f), 46 / 255.0f);
  EXPECT_FLOAT_EQ(ExpFilterLowFreq::GetLerpFactor(0.02f), 161 / 255.0f);
}

TEST(NetworkFilters, SendWhatTheirFlagsAndCodecSay) {
  static constexpr RangeCodec coarse(0, 10, 8);
  // Bit 0 of the flags withholds the lerp factor, one byte, and bit 1 the desired value. The codec
  // shrinks a float to its 8 bits: 4 becomes code 102, which decodes to 4 again.
  for (const auto& [flags, codec, length] : {std::tuple<uint8_t, const RangeCodec*, size_t>{0, nullptr, 9},
                                             {1, nullptr, 8},
                                             {2, nullptr, 5},
                                             {3, &coarse, 1}}) {
    ExpFilterLowFreq sent(4, 0.1f, flags), received(0, 0.5f, flags);
    sent.valuesCodec = received.valuesCodec = codec;
    Bytes bytes(16);
    UNetworkWriter writer = UNetworkWriter::CreateStatistStateWriter(bytes);
    sent.Serialize(writer);
    // The extra byte is the bit field at the head.
    EXPECT_EQ(writer.GetLength(), 1 + length);
    UNetworkReader reader = UNetworkReader::CreateStatistStateReader(bytes);
    received.Deserialize(reader);
    EXPECT_FLOAT_EQ(received.current, 4);
    EXPECT_EQ(received.desired == 4, flags < 2);
    EXPECT_EQ(received.lerpFactor == sent.lerpFactor, flags % 2 == 0);
  }
  EXPECT_EQ(ExpFilterLowFreq(4, 0.1f, 0).ToString(), " Curr: 4.000 Dsrd = 4.000 Lerp = 0.180");
}

TEST(Direction, ComesBackWithinATenthOfADegree) {
  using NetPhysics::Direction;
  // At the pole the azimuth is 0, so only the elevation shows.
  EXPECT_EQ(Direction(Vec3::Up()).CompressToInt32(), 4095 << 12);
  EXPECT_EQ(Direction(Vec3::Forward()).CompressToInt32(), 2048 << 12 | 2048);
  const Vec3 slanted = Normalized(Vec3{-1, 2, -3});
  EXPECT_LT(Distance(Direction(slanted).Vector3(), slanted), 0.1f * radiansPerDegree);
  EXPECT_FALSE(Direction::IsValid(1 << 24));
}

}  // namespace
}  // namespace zr
