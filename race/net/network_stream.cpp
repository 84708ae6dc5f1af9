/*
 * Writes and reads a state as two bit areas followed by plain bytes, without allocating memory.
 * The constructors reserve the bit areas at the front of the buffer and set the position behind
 * them; booleans and field marks then fill those areas while other values advance the position.
 * Reader calls must mirror the writer's order and widths, since no types or names are stored.
 */
#include "race/net/network_stream.h"

#include <stdexcept>

namespace zr {
namespace {

template <class Byte>
std::span<Byte> Part(std::span<Byte> buffer, size_t from, size_t count) {
  // Checked before a byte is touched, so a value that doesn't fit is not written in part and the
  // position stays where it was.
  if (from + count > buffer.size()) throw std::out_of_range("end of a car state's bytes");
  return buffer.subspan(from, count);
}

}  // namespace

// Values start behind the bit areas: at byte 6 + 23 = 29 for a delta car state, at 6 for a full
// one, at 1 for a statist.
UNetworkWriter::UNetworkWriter(std::span<uint8_t> buffer, NetworkStreamLayout layout, bool useDelta)
    : _buffer(buffer),
      _position(layout.booleanBytes + (useDelta ? layout.fieldBytes : 0)),
      _booleanBits(Part(buffer, 0, layout.booleanBytes)),
      _fieldBits(Part(buffer, layout.booleanBytes, useDelta ? layout.fieldBytes : 0)) {
  // Must precede the caller's booleans, because the reader takes the first bit as the delta flag.
  WriteBoolean(useDelta);
}

UNetworkWriter UNetworkWriter::CreateCarStateWriter(std::span<uint8_t> buffer, bool useDelta) {
  return {buffer, NetworkStreamLayout::carState, useDelta};
}
UNetworkWriter UNetworkWriter::CreateStatistStateWriter(std::span<uint8_t> buffer) {
  return {buffer, NetworkStreamLayout::statistState, false};
}

template <class Unsigned>
void UNetworkWriter::Write(Unsigned value) {
  // The lowest byte goes first: 0x1234 becomes 0x34, 0x12.
  for (uint8_t& byte : Part(_buffer, _position, sizeof value)) {
    byte = static_cast<uint8_t>(value);
    value = static_cast<Unsigned>(uint64_t{value} >> 8);
  }
  _position += sizeof value;
}
// The header calls Write for these three widths but the body is only here, so other sources would
// not link without them.
template void UNetworkWriter::Write(uint8_t);
template void UNetworkWriter::Write(uint16_t);
template void UNetworkWriter::Write(uint32_t);

void UNetworkWriter::WriteVector3(const Vec3& value) {
  for (float part : {value.x, value.y, value.z}) WriteFloat(part);
}
void UNetworkWriter::WriteQuaternion(const Quat& value) {
  for (float part : {value.x, value.y, value.z, value.w}) WriteFloat(part);
}

UNetworkReader::UNetworkReader(std::span<const uint8_t> buffer, NetworkStreamLayout layout)
    : _buffer(buffer),
      _position(layout.booleanBytes),
      _booleanBits(Part(buffer, 0, layout.booleanBytes)),
      _fieldBits({}),
      _isDelta(ReadBoolean()) {
  if (!_isDelta) return;
  _fieldBits = BitInputStream(Part(buffer, _position, layout.fieldBytes));
  _position += layout.fieldBytes;
}

UNetworkReader UNetworkReader::CreateCarStateReader(std::span<const uint8_t> buffer) {
  return {buffer, NetworkStreamLayout::carState};
}
UNetworkReader UNetworkReader::CreateStatistStateReader(std::span<const uint8_t> buffer) {
  return {buffer, NetworkStreamLayout::statistState};
}

template <class Unsigned>
Unsigned UNetworkReader::Read() {
  uint64_t value = 0;
  int shift = 0;
  for (uint8_t byte : Part(_buffer, _position, sizeof(Unsigned))) {
    // Widened before the shift, so a high byte moved by 24 can't run into the sign bit of an int.
    value |= uint64_t{byte} << shift;
    shift += 8;
  }
  _position += sizeof(Unsigned);
  return static_cast<Unsigned>(value);
}
template uint8_t UNetworkReader::Read();
template uint16_t UNetworkReader::Read();
template uint32_t UNetworkReader::Read();

// Braces guarantee evaluation from left to right; as arguments in parentheses the reads could
// happen in another order and mix up the parts.
Vec3 UNetworkReader::ReadVector3() { return {ReadFloat(), ReadFloat(), ReadFloat()}; }
Quat UNetworkReader::ReadQuaternion() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }

}  // namespace zr
