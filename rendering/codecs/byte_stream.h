#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

namespace zr {

// One attribute of a mesh in its stored form. An empty block says that the mesh doesn't have the attribute.
using ByteBlock = std::vector<uint8_t>;

// What decoders throw for a block that is too short or contradicts itself.
class DamagedBlock : public std::out_of_range {
 public:
  using std::out_of_range::out_of_range;
};

// Reads little-endian values from a block, which has to outlive it. Throws DamagedBlock instead of reading past the end.
class ByteStream {
 public:
  explicit ByteStream(std::span<const uint8_t> data) : _data(data) {}

  uint8_t ReadByte() { return static_cast<uint8_t>(Read(1)); }
  uint16_t ReadUInt16() { return static_cast<uint16_t>(Read(2)); }
  uint32_t ReadUInt32() { return Read(4); }
  float ReadSingle() { return std::bit_cast<float>(Read(4)); }

  size_t Offset() const { return _readIndex; }
  size_t Remaining() const { return _data.size() - _readIndex; }
  void Require(size_t bytes) const {
    if (bytes > Remaining()) throw DamagedBlock("the block ends too early");
  }

 private:
  uint32_t Read(size_t bytes) {
    Require(bytes);
    uint32_t value = 0;
    for (size_t i = 0; i < bytes; ++i) value |= uint32_t{_data[_readIndex++]} << 8 * i;
    return value;
  }

  std::span<const uint8_t> _data;
  size_t _readIndex = 0;
};

// Writes what a ByteStream reads. Each function keeps the low bits of its value.
struct BlockWriter {
  ByteBlock block;

  void WriteByte(uint32_t value) { block.push_back(static_cast<uint8_t>(value)); }
  void WriteUInt16(uint32_t value) { WriteByte(value), WriteByte(value >> 8); }
  void WriteUInt32(uint32_t value) { WriteUInt16(value), WriteUInt16(value >> 16); }
  void WriteSingle(float value) { WriteUInt32(std::bit_cast<uint32_t>(value)); }
};

}  // namespace zr
