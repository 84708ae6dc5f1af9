#pragma once

#include <memory>

#include "platform/content/resources.h"

namespace zr {

// How cars stand on their wheels and lean. Files in content/settings/cars/.

class WheelSettings : public Asset {
 public:
  struct Settings {
    float springOffset = 0;     // of the spring's top above the attach point, metres
    float springLength = 0.1f;  // at rest, metres
    float springFactor = 14;    // m/s² per metre
    float damperFactor = 4;     // m/s² per m/s
    float radius = 0.3f;        // metres
    float offsetSide = 0;       // of the ground probe, metres
    float width = 0.2f;         // metres, for effects
    static void Describe(FieldTable& table);
  };
  Settings frontWheelSettings, rearWheelSettings;
  static void Describe(FieldTable& table);
};

// The sideways tilt of the body.
class LateralTiltSettings : public Asset {
 public:
  struct Settings {
    float linkLength = 0, damping = 0, staticPull = 0, stiffness = 0, strafeAmp = 0, maxDeflection = 0,
          strafeClamp = 0;
    static void Describe(FieldTable& table);
  };
  Settings settings;
  static void Describe(FieldTable& table);
};

class WeightTransferSettings : public Asset {
 public:
  float weightTransferAcceleration = 1, weightTransferDecceleration = 1;  // scale the pitch
  std::shared_ptr<LateralTiltSettings> lateralTiltFirst, lateralTiltSecond;
  float lateralTiltTransition = 0;  // 0..1 between the two

  LateralTiltSettings::Settings GetLateralInertiaSettings() const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
