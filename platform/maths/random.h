#pragma once

#include <cstdint>

#include "platform/maths/maths.h"

namespace zr {

// A small deterministic generator: the same seed gives the same numbers on every device. Code that must repeat a
// sequence, or must not disturb other code's, owns one. Everything else uses Shared(), on the main thread.
class Random {
 public:
  explicit Random(uint64_t seed) : _state(seed) {}
  static Random& Shared();  // starts differently in every process

  uint32_t Bits() {
    uint64_t z = _state += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return static_cast<uint32_t>((z ^ (z >> 31)) >> 32);
  }
  float Value() { return static_cast<float>(Bits() >> 8) * (1.0f / 16777215); }  // 0..1, both possible
  float Range(float low, float high) { return low + (high - low) * Value(); }
  // An integer from low to high - 1; low if that range is empty.
  int Range(int low, int high) {
    if (high <= low) return low;
    uint64_t span = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
    return static_cast<int>(low + static_cast<int64_t>((Bits() * span) >> 32));
  }

 private:
  uint64_t _state;
};

}  // namespace zr
