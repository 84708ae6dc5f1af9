#pragma once

#include <cmath>
#include <string>

#include "platform/content/fields.h"
#include "race/net/codec/range_codec.h"

// First-order filters of the simulated car state. Each Apply is one physics step of 0.02 seconds, whatever
// the real step. What they keep lies on the grid on which it travels, so that a client computes on with the
// server's numbers.

namespace zr {

class UNetworkReader;
class UNetworkWriter;

struct ExpFilterLowFreq {
  static constexpr float targetDeltaTime = 0.02f;  // seconds
  static constexpr RangeCodec lerpFactorCodec{0, 1, 8};
  // What stays off the wire.
  static constexpr uint8_t keepsLerpFactor = 1, keepsDesired = 2;

  float current = 0, desired = 0;
  float lerpFactor = 0;                     // share of the gap closed per step
  uint8_t flags = 0;                        // never sent: both ends make their filters alike
  const RangeCodec* valuesCodec = nullptr;  // of both values on the wire; none sends plain floats

  ExpFilterLowFreq() = default;
  ExpFilterLowFreq(float value, float t, uint8_t wireFlags)
      : current(value), desired(value), lerpFactor(GetLerpFactor(t)), flags(wireFlags) {}

  // Of a time constant in seconds. The exponential is rounded from double precision, so that it doesn't
  // matter whether the compiler or the library works it out.
  static float ExactLerpFactor(float t) {
    return 1 - static_cast<float>(std::exp(static_cast<double>(-targetDeltaTime / t)));
  }
  static float GetLerpFactor(float t) { return lerpFactorCodec.Quantize(ExactLerpFactor(t)); }
  void SetT(float t) { lerpFactor = GetLerpFactor(t); }
  void Reset(float value) { current = desired = value; }
  void Apply() { current += (desired - current) * lerpFactor; }

  void Serialize(UNetworkWriter& writer) const;
  void Deserialize(UNetworkReader& reader);
  std::string ToString() const;
  void WriteValue(UNetworkWriter& writer, float value) const;
  float ReadValue(UNetworkReader& reader) const;

  static void Describe(FieldTable& table) {
    table.Field("current", &ExpFilterLowFreq::current).Field("desired", &ExpFilterLowFreq::desired);
    table.Field("lerpFactor", &ExpFilterLowFreq::lerpFactor).Field("flags", &ExpFilterLowFreq::flags);
  }
};

struct ExpFilterLowFreqDirection {
  Vec3 current, desired;
  float t = 0;  // seconds
  float lerpFactor = 0;

  ExpFilterLowFreqDirection() = default;
  ExpFilterLowFreqDirection(const Vec3& value, float seconds)
      : current(value), desired(value), t(seconds), lerpFactor(ExpFilterLowFreq::ExactLerpFactor(seconds)) {}

  void Apply() { current = Normalized(current + (desired - current) * lerpFactor); }

  void Serialize(UNetworkWriter& writer) const;
  void Deserialize(UNetworkReader& reader);
  std::string ToString() const;

  static void Describe(FieldTable& table) {
    table.Field("current", &ExpFilterLowFreqDirection::current);
    table.Field("desired", &ExpFilterLowFreqDirection::desired);
    table.Field("t", &ExpFilterLowFreqDirection::t)
        .Field("lerpFactor", &ExpFilterLowFreqDirection::lerpFactor);
  }
};

// Decays towards zero.
struct ExpFilterLowFreqExternalForce {
  static constexpr float limit = 30;
  static constexpr RangeCodec vectorCodec{-limit, limit, 16};

  Vec3 current;  // each component within the limit
  float lerpFactor = 0;

  ExpFilterLowFreqExternalForce() = default;
  ExpFilterLowFreqExternalForce(const Vec3& value, float t) : current(value) { SetT(t); }

  void SetT(float t) { lerpFactor = ExpFilterLowFreq::GetLerpFactor(t); }
  void Apply() {
    for (float* c : {&current.x, &current.y, &current.z})
      *c = vectorCodec.Quantize(Clamp(*c - *c * lerpFactor, -limit, limit));
  }

  void Serialize(UNetworkWriter& writer) const;
  void Deserialize(UNetworkReader& reader);
  std::string ToString() const;

  static void Describe(FieldTable& table) {
    table.Field("current", &ExpFilterLowFreqExternalForce::current);
    table.Field("lerpFactor", &ExpFilterLowFreqExternalForce::lerpFactor);
  }
};

}  // namespace zr
