/*
 * Packs a direction into two 12-bit angles and turns them back into a vector, with a small
 * rounding error.
 */
#include "race/net/net_direction.h"

namespace zr {

namespace {

constexpr int angleBits = 12;
constexpr int highestAngle = (1 << angleBits) - 1;
constexpr float middleAngle = 2048;
// Steps per radian: 4095 / pi for the half turn of elevation, 4095 / (2 * pi) for the full turn of
// azimuth.
constexpr float elevationsPerRadian = 1303.479f, azimuthsPerRadian = 651.7395f;
constexpr float sharePerAngle = 1.0f / highestAngle;

}  // namespace

int32_t CompressDirection(const Vec3& direction) {
  // The clamp keeps rounding just beyond 1 from making asin return NaN. A level direction gives
  // 2048, which unpacks to about 0.0004 radians.
  const int elevation = ToInt(std::asin(Clamp(direction.y, -1, 1)) * elevationsPerRadian + middleAngle);
  const bool isPole = elevation == 0 || elevation == highestAngle;
  const int azimuth =
      isPole ? 0 : ToInt(std::atan2(direction.x, direction.z) * azimuthsPerRadian + middleAngle);
  return azimuth | elevation << angleBits;
}

Vec3 DecompressDirection(int32_t word) {
  const float azimuth = static_cast<float>(word & highestAngle) * sharePerAngle * pi * 2 - pi;
  const float elevation = static_cast<float>(word >> angleBits & highestAngle) * sharePerAngle * pi - pi / 2;
  return {std::sin(azimuth) * std::cos(elevation), std::sin(elevation),
          std::cos(azimuth) * std::cos(elevation)};
}

}  // namespace zr
