#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "platform/content/fields.h"
#include "race/net/codec/diff_finder.h"

namespace zr {

enum class CarTrick : uint8_t { Trick, BarrelRollLeft, BarrelRollRight, None };

// The air tricks of the current jump: rolls about the car's forward axis, one after the other. Part of the
// simulated state.
struct CarTricksQueue {
  static constexpr int maxCount = 5;

  std::array<CarTrick, maxCount> tricks{CarTrick::None, CarTrick::None, CarTrick::None, CarTrick::None,
                                        CarTrick::None};
  int32_t trickCount = 0;
  CarTrick currentTrick = CarTrick::None;
  float time = -1;                        // seconds into the current trick
  float duration = -1;                    // seconds of the current trick
  float startAngle = 0, targetAngle = 0;  // degrees of roll
  int32_t currentTrickIdx = -1;           // within this jump
  int32_t numTricksPerformed = 0;         // started in this jump

  void Clear() { *this = {}; }
  void PerformTrick(CarTrick trick);  // a sixth is dropped
  void SetTimeScale(float scale);
  void TrickFail();

  bool DiffersFrom(const CarTricksQueue& other, FloatMatch match = FloatMatch::Close) const;
  std::string ToString() const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
