#pragma once

#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

// Parallel light along its object's forward axis. It lights the scene once something hands it to the shaders.
class Light : public Component {
 public:
  Color color{1, 0.95f, 0.84f, 1};
  float brightness = 1;

  static void Describe(FieldTable& table);
};

// The light that stands in the sky and casts shadows. The first enabled one counts.
class Sun : public Light {
 public:
  bool castsShadows = true;
  float shadowDistance = 60;    // metres from the camera
  float shadowStrength = 0.8f;  // 0..1

  // Raised when something that stands still changes its shadow. Slow machines draw shadows only every few frames, and
  // would show the old one until then.
  int shadowVersion = 0;

  static Ref<Sun> Current();
  static void RenewShadows();  // of the current sun, with the next picture

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

// What shaders read as "global_FogParams" for a fog between two distances in metres: the thickness at a distance d is
// d * x + y, and z is the most that it hides. Equal distances give a sharp edge.
Vec4 LinearFog(float start, float end, float strength);

// What surrounds a scene: light from all sides, fog and sky. The first enabled one counts; without one the defaults.
// Fog and the strength of the ambient light give way to the global shader values of a location.
class Surroundings : public Component {
 public:
  Color skyTop{0.10f, 0.36f, 0.80f, 1};
  Color skyHorizon{0.66f, 0.84f, 0.97f, 1};
  Color ground{0.40f, 0.38f, 0.35f, 1};
  float ambient = 0.6f;  // share of sky and ground colour that lights things from all sides
  float clouds = 0.5f;   // share of the sky, 0..1
  Color fog{0.66f, 0.82f, 0.95f, 1};
  float fogStart = 80, fogEnd = 900;  // metres

  static Ref<Surroundings> Current();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
