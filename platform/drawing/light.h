#pragma once

#include "platform/maths.h"
#include "platform/object.h"

namespace zr {

// The sun: parallel light along its object's forward axis. The first enabled one counts.
class Sun : public Component {
 public:
  Color color{1, 0.96f, 0.88f, 1};
  float brightness = 1;
  bool castsShadows = true;
  float shadowDistance = 60;         // metres from the camera
  float shadowStrength = 0.75f;      // 0..1

  static void Describe(FieldTable& table);
};

// What surrounds a scene: light from all sides, fog and sky. The first enabled one counts; without one the defaults.
class Surroundings : public Component {
 public:
  Color skyTop{0.16f, 0.42f, 0.80f, 1};
  Color skyHorizon{0.78f, 0.88f, 0.96f, 1};
  Color ground{0.42f, 0.40f, 0.38f, 1};
  float ambient = 0.55f;             // share of sky and ground colour that lights things from all sides
  Color fog{0.74f, 0.85f, 0.94f, 1};
  float fogStart = 80, fogEnd = 600; // metres

  static void Describe(FieldTable& table);
};

}  // namespace zr
