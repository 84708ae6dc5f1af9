#pragma once

#include "platform/maths/random.h"

namespace zr {

// How a bot works the pedal while the countdown runs. Times in seconds.
struct CountdownBotDriver {
  bool isAccelerating = false;
  float currentElapsedTime = 0, currentDuration = 0;
  float minDeccelerationTime = 0.4f, maxDeccelerationTime = 1.2f;
  float minAccelerationTime = 0.3f, maxAccelerationTime = 1;

  void Init() {
    isAccelerating = Random::Shared().Range(0, 2) == 0;
    currentElapsedTime = 0;
    currentDuration = Random::Shared().Range(0.2f, 0.5f);
  }
};

}  // namespace zr
