/*
 * Writes and reads a state as bit fields at the head of the buffer with the plain values behind
 * them. The constructors set the bit fields aside first, so bits and bytes then advance
 * independently of each other. Every write passes through UpdateSchema, which records and counts
 * the field and decides whether its value follows. The bytes carry no types or names, so a reader
 * has to repeat the writer's calls in the same order and with the same widths.
 */
#include "race/net/codec/network_stream.h"

#include <cmath>

#include "race/net/codec/network_utils.h"

namespace zr {

namespace {
// Rounds up: 17 bits take (17 + 7) / 8 = 3 bytes.
size_t WholeBytes(int numBits) { return static_cast<size_t>(numBits + 7) / 8; }
}  // namespace

UNetworkWriter::UNetworkWriter(std::span<uint8_t> buffer, size_t fieldUsageSizeInBytes,
                               size_t boolBitFieldSizeInBytes, bool fieldsCanBeSkipped)
    : _outputStream(buffer),
      _boolBitField(_outputStream.SkipBytes(boolBitFieldSizeInBytes)),
      _fieldsBitField(_outputStream.SkipBytes(fieldsCanBeSkipped ? fieldUsageSizeInBytes : 0)),
      _fieldsCanBeSkipped(fieldsCanBeSkipped) {
  // Takes bit 0, so the first boolean of the state lands in bit 1.
  _boolBitField.WriteBit(fieldsCanBeSkipped);
}

UNetworkWriter UNetworkWriter::CreateCarStateWriter(std::span<uint8_t> buffer, bool useDelta) {
  return {buffer, StateSettings::CarStateFieldUsageSizeInBytes,
          StateSettings::CarStateBooleanBitFieldSizeInBytes, useDelta};
}

UNetworkWriter UNetworkWriter::CreateStatistStateWriter(std::span<uint8_t> buffer) {
  return {buffer, StateSettings::StatistStateFieldUsageSizeInBytes,
          StateSettings::StatistStateBooleanBitFieldSizeInBytes, false};
}

bool UNetworkWriter::UpdateSchema(bool skipField) {
  // Inside a composite field the decision has already been made, so its parts are written whatever
  // their skipField says, and are not counted.
  if (!_updateSchema) return true;
  if (_fieldsCanBeSkipped) {
    _fieldsBitField.WriteBit(!skipField);
    if (skipField) return false;
  }
  ++_numWrittenFields;
  return true;
}

void UNetworkWriter::WriteBoolean(bool value, bool skipField) {
  if (UpdateSchema(skipField)) _boolBitField.WriteBit(value);
}

void UNetworkWriter::WriteUInt32(uint32_t value, bool skipField) {
  if (UpdateSchema(skipField)) _outputStream.WriteUInt32(value);
}

void UNetworkWriter::WritePackedInt32(int32_t value, int numBits, bool skipField) {
  if (UpdateSchema(skipField)) _outputStream.WriteLowBytes(static_cast<uint32_t>(value), WholeBytes(numBits));
}

void UNetworkWriter::WriteFloats(std::initializer_list<float> values, bool skipField) {
  if (!UpdateSchema(skipField)) return;
  for (const float value : values) _outputStream.WriteUInt32(NetworkUtils::FloatToUInt32(value));
}

void UNetworkWriter::WriteFloat(float value, bool skipField) { WriteFloats({value}, skipField); }

void UNetworkWriter::WriteVector3(const Vec3& value, bool skipField) {
  WriteFloats({value.x, value.y, value.z}, skipField);
}

void UNetworkWriter::WriteQuaternion(const Quat& value, bool skipField) {
  WriteFloats({value.x, value.y, value.z, value.w}, skipField);
}

// The members are initialised in the order of their declaration, and this one matters: the first
// bit has to be read before it is known whether field bits follow.
UNetworkReader::UNetworkReader(std::span<const uint8_t> buffer, size_t fieldUsageSizeInBytes,
                               size_t boolBitFieldSizeInBytes)
    : _inputStream(buffer),
      _boolBitField(_inputStream.SkipBytes(boolBitFieldSizeInBytes)),
      _fieldsCanBeSkipped(_boolBitField.ReadBit()),
      _fieldsBitField(_inputStream.SkipBytes(_fieldsCanBeSkipped ? fieldUsageSizeInBytes : 0)) {}

UNetworkReader UNetworkReader::CreateCarStateReader(std::span<const uint8_t> buffer) {
  return {buffer, StateSettings::CarStateFieldUsageSizeInBytes,
          StateSettings::CarStateBooleanBitFieldSizeInBytes};
}

UNetworkReader UNetworkReader::CreateStatistStateReader(std::span<const uint8_t> buffer) {
  return {buffer, StateSettings::StatistStateFieldUsageSizeInBytes,
          StateSettings::StatistStateBooleanBitFieldSizeInBytes};
}

int32_t UNetworkReader::ReadPackedInt32(int numBits) {
  // A negative number of fewer than 32 bits comes back positive: -2 in 16 bits reads as 65534.
  return static_cast<int32_t>(_inputStream.ReadLowBytes(WholeBytes(numBits)));
}

float UNetworkReader::ReadFloat() {
  const float value = NetworkUtils::UInt32ToFloat(ReadUInt32());
  // Once false it stays false, so one check after the last field covers them all.
  _areAllFloatsFinite &= std::isfinite(value);
  return value;
}

}  // namespace zr
