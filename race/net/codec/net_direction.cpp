/*
 * Packs a unit vector into two 12-bit angles and restores it from sine and cosine tables. Compress
 * measures the angles with asin and atan2, while Decompress only looks them up and multiplies, so
 * its trigonometry runs once, on the first call.
 */
#include "race/net/codec/net_direction.h"

#include <array>

#include "race/net/codec/network_stream.h"

namespace zr::NetPhysics {

namespace {

constexpr int angleBits = 12;
constexpr int highestAngle = (1 << angleBits) - 1;
// Half of 4095 plus 0.5, for rounding: straight up gives 2047.5 + 2048 = 4095.5, hence code 4095.
constexpr float middleAngle = 2048;
constexpr float elevationsPerRadian = 1303.479f, azimuthsPerRadian = 651.7395f;
constexpr float sharePerAngle = 1.0f / highestAngle;

struct SinCos {
  float sin, cos;
};
using AngleTable = std::array<SinCos, highestAngle + 1>;

// For angles that span so many radians around 0.
AngleTable MakeAngleTable(float range) {
  AngleTable table;
  for (size_t i = 0; i < table.size(); ++i) {
    const float angle = static_cast<float>(i) * sharePerAngle * range - range / 2;
    table[i] = {std::sin(angle), std::cos(angle)};
  }
  return table;
}

}  // namespace

int32_t Direction::Compress(const Vec3& vector) {
  const int elevation = ToInt(std::asin(Clamp(vector.y, -1, 1)) * elevationsPerRadian + middleAngle);
  // At a pole the cosine of the elevation is practically 0, so the azimuth has no effect; fixing
  // it at 0 gives each pole a single code.
  const bool isPole = elevation == 0 || elevation == highestAngle;
  const int azimuth = isPole ? 0 : ToInt(std::atan2(vector.x, vector.z) * azimuthsPerRadian + middleAngle);
  return azimuth | elevation << angleBits;
}

Vec3 Direction::Decompress(int32_t data) {
  static const AngleTable alpha = MakeAngleTable(2 * pi), beta = MakeAngleTable(pi);
  const SinCos azimuth = alpha[static_cast<size_t>(data & highestAngle)];
  const SinCos elevation = beta[static_cast<size_t>(data >> angleBits & highestAngle)];
  return {azimuth.sin * elevation.cos, elevation.sin, azimuth.cos * elevation.cos};
}

void Direction::Serialize(UNetworkWriter& writer) const {
  for (const int shift : {0, 8, 16}) writer.WriteByte(_data >> shift);
}

}  // namespace zr::NetPhysics
