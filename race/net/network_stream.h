#pragma once

#include <bit>
#include <cstdint>
#include <span>

#include "platform/maths/maths.h"
#include "race/net/bit_stream.h"

// One car state as bytes in the caller's buffer: a bit for every boolean; where fields may be left out, a bit for every
// field; then the other values in their order, little-endian and without padding. The first of all bits tells whether
// the second bit field is there. The end of the buffer throws std::out_of_range.

namespace zr {

struct NetworkStreamLayout {
  size_t booleanBytes;
  size_t fieldBytes;  // 0: fields are never left out
  static const NetworkStreamLayout carState, statistState;
};
inline constexpr NetworkStreamLayout NetworkStreamLayout::carState{6, 23};
inline constexpr NetworkStreamLayout NetworkStreamLayout::statistState{1, 0};

class UNetworkWriter {
 public:
  static UNetworkWriter CreateCarStateWriter(std::span<uint8_t> buffer, bool useDelta);
  static UNetworkWriter CreateStatistStateWriter(std::span<uint8_t> buffer);

  // Of a delta, before each of its fields.
  void MarkField(bool isPresent) { _fieldBits.WriteBit(isPresent); }

  void WriteBoolean(bool value) { _booleanBits.WriteBit(value); }
  void WriteByte(uint8_t value) { Write(value); }
  void WriteUInt16(uint16_t value) { Write(value); }
  void WriteInt32(int32_t value) { Write(static_cast<uint32_t>(value)); }
  void WriteUInt32(uint32_t value) { Write(value); }
  void WriteFloat(float value) { Write(std::bit_cast<uint32_t>(value)); }
  void WriteVector3(const Vec3& value);
  void WriteQuaternion(const Quat& value);

  size_t GetLength() const { return _position; }  // bytes so far, with the bit fields

 private:
  UNetworkWriter(std::span<uint8_t> buffer, NetworkStreamLayout layout, bool useDelta);
  template <class Unsigned>
  void Write(Unsigned value);

  std::span<uint8_t> _buffer;
  size_t _position;
  BitOutputStream _booleanBits, _fieldBits;
};

class UNetworkReader {
 public:
  static UNetworkReader CreateCarStateReader(std::span<const uint8_t> buffer);
  static UNetworkReader CreateStatistStateReader(std::span<const uint8_t> buffer);

  // Before each field of what may be a delta.
  bool NextFieldIsSkipped() { return _isDelta && !_fieldBits.ReadBit(); }

  bool ReadBoolean() { return _booleanBits.ReadBit(); }
  uint8_t ReadByte() { return Read<uint8_t>(); }
  uint16_t ReadUInt16() { return Read<uint16_t>(); }
  int32_t ReadInt32() { return static_cast<int32_t>(Read<uint32_t>()); }
  uint32_t ReadUInt32() { return Read<uint32_t>(); }
  float ReadFloat() { return std::bit_cast<float>(Read<uint32_t>()); }
  Vec3 ReadVector3();
  Quat ReadQuaternion();

  size_t GetLength() const { return _position; }

 private:
  UNetworkReader(std::span<const uint8_t> buffer, NetworkStreamLayout layout);
  template <class Unsigned>
  Unsigned Read();

  std::span<const uint8_t> _buffer;
  size_t _position;
  BitInputStream _booleanBits, _fieldBits;
  bool _isDelta;
};

}  // namespace zr
