/*
 * Puts the filters of the car state on the wire, takes them off again and prints them for logs.
 * The stream carries no marks between values, so each Deserialize must read the same values in the
 * same order and width as its Serialize writes. What is left out depends on the flags and the
 * codec, which both ends must have set alike beforehand.
 */
#include "race/net/codec/filters.h"

#include "platform/core/format.h"
#include "race/net/codec/network_stream.h"

namespace zr {

namespace {

// One byte is enough: GetLerpFactor has already put the factor on this codec's grid.
void WriteLerpFactor(UNetworkWriter& writer, float factor) {
  writer.WriteByte(ExpFilterLowFreq::lerpFactorCodec.Encode(factor));
}

float ReadLerpFactor(UNetworkReader& reader) {
  return ExpFilterLowFreq::lerpFactorCodec.Decode(reader.ReadByte());
}

std::string VectorText(const Vec3& value) {
  return Format("({0:F3}, {1:F3}, {2:F3})", value.x, value.y, value.z);
}

}  // namespace

void ExpFilterLowFreq::WriteValue(UNetworkWriter& writer, float value) const {
  if (valuesCodec)
    writer.WritePackedInt32(valuesCodec->Encode(value), valuesCodec->BitCount());
  else
    writer.WriteFloat(value);
}

float ExpFilterLowFreq::ReadValue(UNetworkReader& reader) const {
  return valuesCodec ? valuesCodec->Decode(reader.ReadPackedInt32(valuesCodec->BitCount()))
                     : reader.ReadFloat();
}

// With flags of 3 only the current value travels. Deserialize leaves a skipped field as it was, so
// the receiver must have filled it already.
void ExpFilterLowFreq::Serialize(UNetworkWriter& writer) const {
  WriteValue(writer, current);
  if (!(flags & keepsDesired)) WriteValue(writer, desired);
  if (!(flags & keepsLerpFactor)) WriteLerpFactor(writer, lerpFactor);
}

void ExpFilterLowFreq::Deserialize(UNetworkReader& reader) {
  current = ReadValue(reader);
  if (!(flags & keepsDesired)) desired = ReadValue(reader);
  if (!(flags & keepsLerpFactor)) lerpFactor = ReadLerpFactor(reader);
}

std::string ExpFilterLowFreq::ToString() const {
  return Format(" Curr: {0:F3} Dsrd = {1:F3} Lerp = {2:F3}", current, desired, lerpFactor);
}

// Neither t nor the factor is sent, so the receiver's filter must be made with the same time
// constant.
void ExpFilterLowFreqDirection::Serialize(UNetworkWriter& writer) const {
  writer.WriteVector3(current);
  writer.WriteVector3(desired);
}

void ExpFilterLowFreqDirection::Deserialize(UNetworkReader& reader) {
  current = reader.ReadVector3();
  desired = reader.ReadVector3();
}

std::string ExpFilterLowFreqDirection::ToString() const {
  return Format(" Curr: {0} Dsrd = {1}", VectorText(current), VectorText(desired));
}

// A force beyond the codec's range arrives as the greatest one, not as its opposite.
void ExpFilterLowFreqExternalForce::Serialize(UNetworkWriter& writer) const {
  // A component of 45 goes out as 30, one of -45 as -30.
  for (const float part : {current.x, current.y, current.z})
    writer.WriteInt16(vectorCodec.Encode(Clamp(part, -limit, limit)));
  WriteLerpFactor(writer, lerpFactor);
}

void ExpFilterLowFreqExternalForce::Deserialize(UNetworkReader& reader) {
  // The same 16 bits as written, but read without a sign: a code of 40000 would otherwise come out
  // as -25536.
  for (float* part : {&current.x, &current.y, &current.z}) *part = vectorCodec.Decode(reader.ReadUInt16());
  lerpFactor = ReadLerpFactor(reader);
}

std::string ExpFilterLowFreqExternalForce::ToString() const {
  return Format(" Curr: {0} lerpFactor = {1:F3}", VectorText(current), lerpFactor);
}

}  // namespace zr
