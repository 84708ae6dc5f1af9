#pragma once

#include "platform/content/fields.h"
#include "race/net/codec/diff_finder.h"

namespace zr {

// The ballistic path of one car in a jump. Part of the simulated state.
struct JumpSimulation {
  bool active = false;
  float timeScale = 0;  // launch speed against the speed that the ramp allows
  Vec3 p0;              // start, metres
  Vec3 v0;              // metres per second
  Vec3 a;               // constant acceleration

  Vec3 GetPosition(float t) const { return p0 + v0 * t + a * (t * t / 2); }
  Vec3 GetVelocity(float t) const { return v0 + a * t; }
  // Another start velocity that keeps the position at time t.
  void PatchVelocity(const Vec3& velocity, float t) {
    p0 += (v0 - velocity) * t;
    v0 = velocity;
  }

  // Two inactive paths never differ.
  bool DiffersFrom(const JumpSimulation& other, FloatMatch match = FloatMatch::Close) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
