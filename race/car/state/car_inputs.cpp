/*
 * Compares and scales a driver's input and converts it to and from two compact forms, a 32-bit
 * word and a bit stream. Neither carries the tick, so it has to reach the receiver separately. The
 * stream replaces a default input by a single bit, and Equal decides what counts as default. Each
 * writer and its reader must agree on the order and width of the fields.
 */
#include "race/car/state/car_inputs.h"

#include "race/net/codec/bit_stream.h"

namespace zr {

void CarClientInput::Clear() {
  // UnpackFromBits depends on this for default inputs, as the stream has no tick to restore.
  int32_t own = tick;
  *this = {};
  tick = own;
}

bool CarClientInput::Equal(const CarClientInput& other) const {
  // A field added to the packed form must be compared here too, or an input that differs only in
  // it would be sent as a default one.
  return strafeValue == other.strafeValue && onRelease == other.onRelease &&
         onSwipeDown == other.onSwipeDown && deisredSegmentId == other.deisredSegmentId &&
         boost == other.boost;
}

void CarClientInput::DecreaseStrafeValue(float factor) {
  if (strafeValue != 0)
    strafeValue = ToInteger<int8_t>(static_cast<float>(strafeValue) * 0.01f * factor * 100);
}

uint32_t CarClientInput::Encode() const {
  // The cast to uint8_t keeps a negative steering value out of the higher bits: -5 becomes 0xFB
  // instead of setting all of them. Bits 8, 14 and 15 stay zero, and the segment id is cut to its
  // low eight bits.
  return static_cast<uint8_t>(strafeValue) | uint32_t{turnLeft} << 9 | uint32_t{turnRight} << 10 |
         uint32_t{onRelease} << 11 | uint32_t{activateAbility} << 12 | uint32_t{onSwipeDown} << 13 |
         (static_cast<uint32_t>(deisredSegmentId) & 0xFF) << 16 | uint32_t{boost} << 24;
}

void CarClientInput::Decode(uint32_t word) {
  // Takes the low eight bits and restores the sign, so 0xFB is -5 again.
  strafeValue = static_cast<int8_t>(word);
  turnLeft = word >> 9 & 1;
  turnRight = word >> 10 & 1;
  onRelease = word >> 11 & 1;
  activateAbility = word >> 12 & 1;
  onSwipeDown = word >> 13 & 1;
  deisredSegmentId = static_cast<int32_t>(word >> 16 & 0xFF);
  boost = static_cast<uint8_t>(word >> 24);
}

// Both numbers travel as a sign and seven bits. A sign without a magnitude would mean nothing, so it stands
// for the one steering value that has no magnitude in seven bits, and segment ids from 128 on use the sign as
// their top bit.
void CarClientInput::PackToBits(BitOutputStream& bits) const {
  bits.WriteBit(IsDefault());
  if (IsDefault()) return;
  // From here a full input adds 26 bits to the leading flag.
  bits.WriteIntValue(strafeValue, 8);
  bits.WriteBit(onRelease);
  bits.WriteBit(onSwipeDown);
  bits.WriteBit(deisredSegmentId & 128);
  bits.WriteUnsignedIntValue(static_cast<uint32_t>(deisredSegmentId), 7);
  bits.WriteUnsignedIntValue(boost, 8);
}

void CarClientInput::UnpackFromBits(BitInputStream& bits) {
  // A set flag is the whole message; reading on would consume bits of whatever follows.
  if (bits.ReadBit()) return Clear();
  bool left = bits.ReadBit();
  auto strafe = static_cast<int32_t>(bits.ReadUnsignedIntValue(7));
  // A sign with 100 gives -100, and a sign with 0 gives -128.
  strafeValue = static_cast<int8_t>(!left ? strafe : strafe == 0 ? -128 : -strafe);
  onRelease = bits.ReadBit();
  onSwipeDown = bits.ReadBit();
  // Segment 200 arrives as a set top bit and 72.
  int32_t high = bits.ReadBit() ? 128 : 0;
  deisredSegmentId = high + static_cast<int32_t>(bits.ReadUnsignedIntValue(7));
  boost = static_cast<uint8_t>(bits.ReadUnsignedIntValue(8));
}

void CarClientInput::Describe(FieldTable& table) {
  table.Field("tick", &CarClientInput::tick).Field("strafeValue", &CarClientInput::strafeValue);
  table.Field("turnLeft", &CarClientInput::turnLeft).Field("turnRight", &CarClientInput::turnRight);
  table.Field("onRelease", &CarClientInput::onRelease)
      .Field("activateAbility", &CarClientInput::activateAbility);
  table.Field("onSwipeDown", &CarClientInput::onSwipeDown).Field("boost", &CarClientInput::boost);
  table.Field("deisredSegmentId", &CarClientInput::deisredSegmentId);
}

}  // namespace zr
