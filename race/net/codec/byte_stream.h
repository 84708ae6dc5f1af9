/*
 * Reads and writes plain bytes and numbers at a moving position in memory that the caller owns.
 * Reader and writer share one cursor, and all their access goes through SkipBytes, which checks
 * the bounds before a byte is touched.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <stdexcept>

// Cursors over a caller's bytes, which they never grow or clear. Numbers are little-endian. Going past the end throws
// std::out_of_range and moves nothing.
namespace zr {

// The position never exceeds the buffer's size. The buffer is only referred to, so it must outlive
// the cursor.
template <class Byte>
class ByteCursor {
 public:
  explicit ByteCursor(std::span<Byte> buffer) : _buffer(buffer) {}

  std::span<Byte> GetBuffer() const { return _buffer; }
  size_t GetBytePosition() const { return _currentByteIndex; }
  void Reset() { _currentByteIndex = 0; }
  void SetBytePosition(size_t position) {
    // The size itself is allowed: it is the position after the last byte.
    if (position > _buffer.size()) throw std::out_of_range("past the end of a byte buffer");
    _currentByteIndex = position;
  }
  // Gives the bytes that it has passed.
  std::span<Byte> SkipBytes(size_t count) {
    // Moves first, so a throw comes before any access. Skipping 4 from position 10 leads to 14 and
    // gives bytes 10 to 13.
    SetBytePosition(_currentByteIndex + count);
    return _buffer.subspan(_currentByteIndex - count, count);
  }

 private:
  std::span<Byte> _buffer;
  size_t _currentByteIndex = 0;
};

class ByteOutputStream : public ByteCursor<uint8_t> {
 public:
  using ByteCursor::ByteCursor;

  void WriteUInt8(uint8_t value) { WriteLowBytes(value, 1); }
  void WriteUInt16(uint16_t value) { WriteLowBytes(value, 2); }
  void WriteUInt32(uint32_t value) { WriteLowBytes(value, 4); }
  void WriteBytes(std::span<const uint8_t> data) { std::ranges::copy(data, SkipBytes(data.size()).begin()); }
  // Lowest byte first: 0x1234 with count 2 becomes 0x34, 0x12. Bits above the count are dropped.
  void WriteLowBytes(uint32_t value, size_t count) {
    for (uint8_t& byte : SkipBytes(count)) {
      byte = static_cast<uint8_t>(value);
      value >>= 8;
    }
  }
};

class ByteInputStream : public ByteCursor<const uint8_t> {
 public:
  using ByteCursor::ByteCursor;

  uint8_t ReadUInt8() { return static_cast<uint8_t>(ReadLowBytes(1)); }
  uint16_t ReadUInt16() { return static_cast<uint16_t>(ReadLowBytes(2)); }
  uint32_t ReadUInt32() { return ReadLowBytes(4); }
  void ReadBytes(std::span<uint8_t> target) { std::ranges::copy(SkipBytes(target.size()), target.begin()); }
  uint32_t ReadLowBytes(size_t count) {
    const std::span<const uint8_t> bytes = SkipBytes(count);
    uint32_t value = 0;
    // Runs from the last byte down, so 0x34, 0x12 gives 0x12 and then 0x1234. A count above 4
    // would push the highest bytes out of the result.
    for (size_t i = count; i-- > 0;) value = value << 8 | bytes[i];
    return value;
  }
};

}  // namespace zr
