#pragma once

#include <cstdint>
#include <cstdlib>
#include <span>

namespace zr {

// Bits in a window of the caller's bytes, filling each byte from its least significant bit up. Writing past
// the end stores nothing, reading past the end gives zeros.
class BitOutputStream {
 public:
  explicit BitOutputStream(std::span<uint8_t> bytes) : _bytes(bytes) {
    for (uint8_t& byte : bytes) byte = 0;
  }

  bool WriteBit(bool bit) {
    if (_position >= _bytes.size() * 8) return false;
    _bytes[_position / 8] |= static_cast<uint8_t>(bit << (_position % 8));
    ++_position;
    return true;
  }
  void WriteUnsignedIntValue(uint32_t value, int bitCount) {
    for (int i = 0; i < bitCount; ++i) WriteBit((value >> i) & 1);
  }
  // The sign, then the low bits of the magnitude.
  void WriteIntValue(int32_t value, int bitCount) {
    WriteBit(value < 0);
    WriteUnsignedIntValue(static_cast<uint32_t>(std::abs(int64_t{value})), bitCount - 1);
  }
  int GetUsedSizeInBytes() const { return static_cast<int>((_position + 7) / 8); }

 private:
  std::span<uint8_t> _bytes;
  size_t _position = 0;
};

class BitInputStream {
 public:
  explicit BitInputStream(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  bool ReadBit() {
    _isOverrun = _position >= _bytes.size() * 8;
    if (_isOverrun) return false;
    bool bit = (_bytes[_position / 8] >> (_position % 8)) & 1;
    ++_position;
    return bit;
  }
  uint32_t ReadUnsignedIntValue(int bitCount) {
    uint32_t value = 0;
    for (int i = 0; i < bitCount; ++i) value |= static_cast<uint32_t>(ReadBit()) << i;
    return value;
  }
  int32_t ReadIntValue(int bitCount) {
    bool negative = ReadBit();
    auto magnitude = static_cast<int32_t>(ReadUnsignedIntValue(bitCount - 1));
    return negative ? -magnitude : magnitude;
  }

  bool IsOverrun() const { return _isOverrun; }  // more was read than there is

 private:
  std::span<const uint8_t> _bytes;
  size_t _position = 0;
  bool _isOverrun = false;
};

}  // namespace zr
