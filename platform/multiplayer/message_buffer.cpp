/*
 * Packs values into the bytes of a network message and takes them out again, low byte first.
 * Nothing in the bytes tells what they hold, so a reader must ask for the same values in the order
 * they were written. Writers append to _bytes; ReadBytes takes from the front of _rest and throws
 * when too little is left.
 */
#include "platform/multiplayer/message_buffer.h"

#include <stdexcept>

namespace zr {

namespace {

// The largest values of a packed integer's short forms, and the first bytes that announce its longer ones.
constexpr uint32_t packedInOneByte = 240, packedInTwoBytes = 2287, packedInThreeBytes = 67823,
                   packedInFourBytes = 0xFFFFFF;
// The leads 241 to 248 carry part of the value themselves: 8 * 256 values from 240 on end at 2287.
constexpr uint8_t twoByteLead = 241, threeByteLead = 249, fourByteLead = 250, fiveByteLead = 251;

}  // namespace

void MessageWriter::WriteLowBytes(uint64_t value, int count) {
  // 0x1234 in two bytes becomes 0x34, 0x12.
  for (int i = 0; i < count; ++i) WriteByte(static_cast<uint8_t>(value >> 8 * i));
}

void MessageWriter::WritePacked(uint32_t value) {
  if (value <= packedInOneByte) {
    WriteLowBytes(value, 1);
  } else if (value <= packedInTwoBytes) {
    // 1000 is 760 above 240, which gives the lead 241 + 2 = 243 and the low byte 248; reading adds
    // 240 + 512 + 248.
    WriteLowBytes((value - packedInOneByte) / 256 + twoByteLead, 1);
    WriteLowBytes(value - packedInOneByte, 1);
  } else if (value <= packedInThreeBytes) {
    WriteByte(threeByteLead);
    // Counts from 2288, so 249, 0, 0 is 2288 and 249, 255, 255 is 67823.
    WriteLowBytes((value - packedInTwoBytes - 1) / 256, 1);
    WriteLowBytes(value - packedInTwoBytes - 1, 1);
  } else if (value <= packedInFourBytes) {
    WriteByte(fourByteLead);
    WriteLowBytes(value, 3);
  } else {
    WriteByte(fiveByteLead);
    WriteUInt32(value);
  }
}

void MessageWriter::WriteVector(const Vec3& value) {
  for (const float part : {value.x, value.y, value.z}) WriteFloat(part);
}

void MessageWriter::WriteQuaternion(const Quat& value) {
  for (const float part : {value.x, value.y, value.z, value.w}) WriteFloat(part);
}

void MessageWriter::WriteBytes(std::span<const uint8_t> bytes) {
  _bytes.insert(_bytes.end(), bytes.begin(), bytes.end());
}

// Checks before writing, so a refused value leaves no count behind. The limit must fit into 16
// bits, or the count would be cut.
void MessageWriter::WriteCount(size_t count, size_t most) {
  if (count > most) throw std::length_error("too much data for a network message");
  WriteLowBytes(count, 2);
}

void MessageWriter::WriteString(std::string_view text) {
  WriteCount(text.size(), longestString);
  _bytes.insert(_bytes.end(), text.begin(), text.end());
}

void MessageWriter::WriteBytesAndSize(std::span<const uint8_t> bytes) {
  WriteCount(bytes.size(), longestBlock);
  WriteBytes(bytes);
}

void MessageWriter::WriteFloats(std::span<const float> values) {
  // The count is in floats, not bytes.
  WriteCount(values.size(), longestBlock);
  for (const float value : values) WriteFloat(value);
}

// Returns a view into the message, not a copy, so it lasts only as long as those bytes. A read
// that throws takes nothing.
std::span<const uint8_t> MessageReader::ReadBytes(size_t count) {
  if (count > _rest.size()) throw std::out_of_range("a network message ends too early");
  const std::span<const uint8_t> bytes = _rest.first(count);
  _rest = _rest.subspan(count);
  return bytes;
}

uint64_t MessageReader::ReadLowBytes(size_t count) {
  uint64_t value = 0;
  for (int shift = 0; const uint8_t byte : ReadBytes(count)) {
    // Widened before the shift, as a plain int couldn't hold the higher bytes.
    value |= uint64_t{byte} << shift;
    shift += 8;
  }
  return value;
}

uint32_t MessageReader::ReadPacked() {
  const uint32_t lead = ReadByte();
  if (lead <= packedInOneByte) return lead;
  if (lead < threeByteLead) return packedInOneByte + 256 * (lead - twoByteLead) + ReadByte();
  if (lead == threeByteLead) {
    // Read in a statement of its own because C++ doesn't fix the order of two calls within one
    // sum.
    const uint32_t high = ReadByte();
    return packedInTwoBytes + 1 + 256 * high + ReadByte();
  }
  // Leads 252 to 255 are never written by WritePacked.
  if (lead > fiveByteLead) throw std::out_of_range("a packed integer is longer than 32 bits");
  return static_cast<uint32_t>(ReadLowBytes(lead == fourByteLead ? 3 : 4));
}

std::string MessageReader::ReadString() {
  const std::span<const uint8_t> bytes = ReadBytesAndSize();
  // Copies the bytes, so the string outlives the message.
  return {bytes.begin(), bytes.end()};
}

std::vector<float> MessageReader::ReadFloats() {
  std::vector<float> values;
  // Reads the count that WriteFloats put in front; 0 gives an empty list.
  for (int count = ReadUInt16(); count > 0; --count) values.push_back(ReadFloat());
  return values;
}

}  // namespace zr
