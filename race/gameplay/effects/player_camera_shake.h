#pragma once

#include "platform/content/resources.h"

namespace zr {

// How a camera shakes. Each value is drawn between its least and its most.
struct PlayerCameraShake : Asset {
  float timeMin = 0.1f, timeMax = 0.15f;  // seconds
  float ampMin = 0.1f, ampMax = 0.15f;    // metres
  float oscillationsMin = 2, oscillationsMax = 2.5f;
  float ratioXY = 0;

  static void Describe(FieldTable& table);
};

}  // namespace zr
