#pragma once

#include <cstdint>

#include "platform/maths/maths.h"

namespace zr {

class UNetworkWriter;

namespace NetPhysics {

// A direction of unit length in the low 24 bits of a word: 12 of azimuth, and above them 12 of elevation.
class Direction {
 public:
  Direction() = default;
  explicit Direction(const Vec3& vector) : _data(Compress(vector)) {}

  static int32_t Compress(const Vec3& vector);
  static Vec3 Decompress(int32_t data);  // ignores the high bits
  static bool IsValid(int32_t data) { return (data & ~dataMask) == 0; }

  Vec3 Vector3() const { return Decompress(_data); }
  int32_t CompressToInt32() const { return _data & dataMask; }
  void DecomressFromInt32(int32_t data) { _data = data; }
  void Serialize(UNetworkWriter& writer) const;  // three bytes

 private:
  static constexpr int32_t dataMask = 0xFFFFFF;

  int32_t _data = 0;
};

}  // namespace NetPhysics

}  // namespace zr
