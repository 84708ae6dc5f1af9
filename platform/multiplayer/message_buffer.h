#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/maths/maths.h"

// The bodies of network messages. Numbers are little-endian; a float travels as its bits.
namespace zr {

class MessageWriter {
 public:
  static constexpr size_t longestString = 32767, longestBlock = 65535;  // bytes

  std::span<const uint8_t> Bytes() const { return _bytes; }
  size_t Position() const { return _bytes.size(); }
  void Reset() { _bytes.clear(); }  // keeps the memory

  void WriteByte(uint8_t value) { _bytes.push_back(value); }
  void WriteBool(bool value) { WriteByte(value); }
  void WriteUInt16(uint16_t value) { WriteLowBytes(value, 2); }
  void WriteUInt32(uint32_t value) { WriteLowBytes(value, 4); }
  void WriteInt32(int32_t value) { WriteUInt32(static_cast<uint32_t>(value)); }
  void WriteFloat(float value) { WriteUInt32(std::bit_cast<uint32_t>(value)); }
  void WriteDouble(double value) { WriteLowBytes(std::bit_cast<uint64_t>(value), 8); }
  void WritePacked(uint32_t value);  // one byte up to 240, at most five; a signed number travels as its bits
  void WriteVector(const Vec3& value);
  void WriteQuaternion(const Quat& value);
  void WriteBytes(std::span<const uint8_t> bytes);

  // A 16-bit count, then the elements. These throw std::length_error for too many.
  void WriteString(std::string_view text);
  void WriteBytesAndSize(std::span<const uint8_t> bytes);
  void WriteFloats(std::span<const float> values);

 private:
  void WriteLowBytes(uint64_t value, int count);
  void WriteCount(size_t count, size_t most);

  std::vector<uint8_t> _bytes;
};

// Reads bytes that it doesn't own. Reading past their end throws std::out_of_range.
class MessageReader {
 public:
  explicit MessageReader(std::span<const uint8_t> bytes) : _rest(bytes) {}

  size_t Remaining() const { return _rest.size(); }

  uint8_t ReadByte() { return ReadBytes(1)[0]; }
  bool ReadBool() { return ReadByte() != 0; }
  uint16_t ReadUInt16() { return static_cast<uint16_t>(ReadLowBytes(2)); }
  uint32_t ReadUInt32() { return static_cast<uint32_t>(ReadLowBytes(4)); }
  int32_t ReadInt32() { return static_cast<int32_t>(ReadUInt32()); }
  float ReadFloat() { return std::bit_cast<float>(ReadUInt32()); }
  double ReadDouble() { return std::bit_cast<double>(ReadLowBytes(8)); }
  uint32_t ReadPacked();
  Vec3 ReadVector() { return {ReadFloat(), ReadFloat(), ReadFloat()}; }
  Quat ReadQuaternion() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }
  std::span<const uint8_t> ReadBytes(size_t count);

  std::string ReadString();
  std::span<const uint8_t> ReadBytesAndSize() { return ReadBytes(ReadUInt16()); }
  std::vector<float> ReadFloats();

 private:
  uint64_t ReadLowBytes(size_t count);

  std::span<const uint8_t> _rest;
};

}  // namespace zr
