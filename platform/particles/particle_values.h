#pragma once

#include "platform/particles/gradient.h"

// The values from which each new particle draws its own.
namespace zr {

class Random;

// A number that is drawn evenly between two. Content files write 2 or [1, 3].
struct ParticleRange {
  ParticleRange(float constant = 0) : min(constant), max(constant) {}
  ParticleRange(float low, float high) : min(low), max(high) {}

  float min, max;

  float Draw(Random& random) const;
  static void Describe(FieldTable& table);
};

// One colour, a random blend of two, or a random place in a gradient. Content files write "#FF8000",
// ["#FF8000", "#FFFF00"] or { "mode": "Gradient", "gradient": [...] }.
struct ParticleColor {
  enum class Mode { Constant, TwoColors, Gradient };

  ParticleColor(const Color& constant = {}) : color(constant), colorMin(constant) {}
  ParticleColor(const Color& lower, const Color& upper)
      : mode(Mode::TwoColors), color(upper), colorMin(lower) {}
  ParticleColor(Gradient colors) : mode(Mode::Gradient), gradient(std::move(colors)) {}

  Mode mode = Mode::Constant;
  Color color;     // the constant one, or the upper of two
  Color colorMin;  // the lower of two
  Gradient gradient;

  Color Draw(Random& random) const;
  static void Describe(FieldTable& table);
};

// Many particles at once, in every run of the system.
struct ParticleBurst {
  float time = 0;  // seconds into the run
  int count = 10;
  static void Describe(FieldTable& table);
};

// Where particles start and where they head, in the frame of the system's object.
struct ParticleShape {
  enum class Kind {
    Cone,        // from a disc across the forward axis, heading up to `angle` away from that axis
    Sphere,      // from inside it, heading outwards
    Hemisphere,  // the forward half of that
    Circle,      // from the rim of a disc across the forward axis, heading outwards
    Box,         // from inside it, heading forwards
  };

  Kind kind = Kind::Cone;
  float radius = 0;         // metres
  float angle = 25;         // degrees
  Vec3 size = Vec3::One();  // metres

  Ray Draw(Random& random) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
