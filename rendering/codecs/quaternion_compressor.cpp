/*
 * Packs a rotation into one number as an angle and the direction of its axis, and rebuilds it from
 * tables of sines and cosines. The tables are filled during static initialisation, so Decompress
 * mustn't be called from another file's static initialisers.
 */
#include "rendering/codecs/quaternion_compressor.h"

#include <array>
#include <cmath>

namespace zr {
namespace {

constexpr int longitudes = 2048, latitudes = 1024, angles = 2048;

struct Wave {
  float cosine, sine;
};

template <size_t count>
std::array<Wave, count> Waves(float first, float range) {
  std::array<Wave, count> waves;
  for (size_t i = 0; i < count; ++i) {
    const float angle = static_cast<float>(i) * (1.0f / (count - 1)) * range + first;
    waves[i] = {std::cos(angle), std::sin(angle)};
  }
  return waves;
}

const std::array<Wave, longitudes> longitudeWaves = Waves<longitudes>(-pi, 2 * pi);
const std::array<Wave, latitudes> latitudeWaves = Waves<latitudes>(-pi / 2, pi);
// A quaternion holds the sine and cosine of half the rotation, so the codes that span 360 degrees
// in Compress span 180 here.
const std::array<Wave, angles> halfAngleWaves = Waves<angles>(0, pi);

uint32_t Code(float share, int count) {
  return ToInteger<uint32_t>(share * static_cast<float>(count - 1) + 0.5f);
}

}  // namespace

uint32_t QuaternionCompressor::Compress(const Quat& rotation) {
  float degrees;
  Vec3 axis;
  rotation.ToAngleAxis(degrees, axis);
  const uint32_t latitude = Code(std::asin(Clamp(axis.y, -1, 1)) / pi + 0.5f, latitudes);
  // The axis has no meaningful longitude at a pole, so 0 stands for all of them.
  const bool atPole = latitude == 0 || latitude == latitudes - 1;
  const uint32_t longitude = atPole ? 0 : Code(std::atan2(axis.x, axis.z) * 0.5f / pi + 0.5f, longitudes);
  // A half turn becomes angle code 1024 and comes back as about 180.09 degrees.
  return longitude | latitude << 11 | Code(degrees / 360, angles) << 21;
}

Quat QuaternionCompressor::Decompress(uint32_t code) {
  const Wave& longitude = longitudeWaves[code & 2047];
  const Wave& latitude = latitudeWaves[code >> 11 & 1023];
  const Wave& half = halfAngleWaves[code >> 21];
  return {longitude.sine * latitude.cosine * half.sine, latitude.sine * half.sine,
          longitude.cosine * latitude.cosine * half.sine, half.cosine};
}

}  // namespace zr
