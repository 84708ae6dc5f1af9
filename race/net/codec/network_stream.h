#pragma once

#include <cstdint>
#include <span>

#include "platform/maths/maths.h"
#include "race/net/codec/bit_stream.h"
#include "race/net/codec/byte_stream.h"

// One car state as bytes in the caller's buffer: a bit for every boolean; in a delta, a bit for every field that tells
// whether it is present; then the other values in their order, little-endian and without padding. The first of all bits
// tells whether it is a delta. The end of the buffer throws std::out_of_range.
namespace zr {

struct StateSettings {
  static constexpr size_t CarStateBooleanBitFieldSizeInBytes = 6;
  static constexpr size_t CarStateFieldUsageSizeInBytes = 23;
  static constexpr size_t StatistStateBooleanBitFieldSizeInBytes = 1;
  static constexpr size_t StatistStateFieldUsageSizeInBytes = 0;  // it has no delta form
};

// Every write operation is one field. A delta leaves it out when `skipField` is set; a full state ignores that.
class UNetworkWriter {
 public:
  static UNetworkWriter CreateCarStateWriter(std::span<uint8_t> buffer, bool useDelta);
  static UNetworkWriter CreateStatistStateWriter(std::span<uint8_t> buffer);
  UNetworkWriter(std::span<uint8_t> buffer, size_t fieldUsageSizeInBytes, size_t boolBitFieldSizeInBytes,
                 bool fieldsCanBeSkipped);

  // Integers keep their low bits.
  void WriteBoolean(bool value, bool skipField = false);
  void WriteByte(int32_t value, bool skipField = false) { WritePackedInt32(value, 8, skipField); }
  void WriteEnum(int32_t value, bool skipField = false) { WriteByte(value, skipField); }
  void WriteInt16(int32_t value, bool skipField = false) { WritePackedInt32(value, 16, skipField); }
  void WriteUInt16(uint16_t value, bool skipField = false) { WriteInt16(value, skipField); }
  void WriteInt32(int32_t value, bool skipField = false) { WritePackedInt32(value, 32, skipField); }
  void WriteUInt32(uint32_t value, bool skipField = false);
  void WritePackedInt32(int32_t value, int numBits, bool skipField = false);  // in whole bytes
  void WriteFloat(float value, bool skipField = false);
  void WriteVector3(const Vec3& value, bool skipField = false);
  void WriteQuaternion(const Quat& value, bool skipField = false);

  // Whatever the value's Serialize(writer) writes counts as one field.
  template <class NetSerialized>
  void WriteNetSerialized(const NetSerialized& value, bool skipField = false) {
    if (!UpdateSchema(skipField)) return;
    StopUpdatingSchema();
    value.Serialize(*this);
    ContinueUpdatingSchema();
  }

  // Counts the next field and tells whether its value is to be written.
  bool UpdateSchema(bool skipField);
  void StopUpdatingSchema() { _updateSchema = false; }
  void ContinueUpdatingSchema() { _updateSchema = true; }

  size_t GetLength() const { return _outputStream.GetBytePosition(); }  // bytes so far, with the bit fields
  int NumWrittenFields() const { return _numWrittenFields; }

 private:
  void WriteFloats(std::initializer_list<float> values, bool skipField);

  ByteOutputStream _outputStream;
  BitOutputStream _boolBitField, _fieldsBitField;
  bool _fieldsCanBeSkipped;
  bool _updateSchema = true;  // off inside a composite field
  int _numWrittenFields = 0;
};

class UNetworkReader {
 public:
  static UNetworkReader CreateCarStateReader(std::span<const uint8_t> buffer);
  static UNetworkReader CreateStatistStateReader(std::span<const uint8_t> buffer);
  UNetworkReader(std::span<const uint8_t> buffer, size_t fieldUsageSizeInBytes,
                 size_t boolBitFieldSizeInBytes);

  // To be asked once before each field of what may be a delta.
  bool NextFieldIsSkipped() { return _fieldsCanBeSkipped && !_fieldsBitField.ReadBit(); }

  bool ReadBoolean() { return _boolBitField.ReadBit(); }
  uint8_t ReadByte() { return _inputStream.ReadUInt8(); }
  uint8_t ReadEnum() { return ReadByte(); }
  int16_t ReadInt16() { return static_cast<int16_t>(ReadUInt16()); }
  uint16_t ReadUInt16() { return _inputStream.ReadUInt16(); }
  int32_t ReadInt32() { return static_cast<int32_t>(ReadUInt32()); }
  uint32_t ReadUInt32() { return _inputStream.ReadUInt32(); }
  int32_t ReadPackedInt32(int numBits);  // without extending the sign
  float ReadFloat();
  Vec3 ReadVector3() { return {ReadFloat(), ReadFloat(), ReadFloat()}; }
  Quat ReadQuaternion() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }

  size_t GetLength() const { return _inputStream.GetBytePosition(); }
  bool AreAllFloatsFinite() const { return _areAllFloatsFinite; }  // of those read so far

 private:
  ByteInputStream _inputStream;
  BitInputStream _boolBitField;
  bool _fieldsCanBeSkipped;
  BitInputStream _fieldsBitField;
  bool _areAllFloatsFinite = true;
};

}  // namespace zr
