#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

// Pose and motion of a rigid body in the world. Part of a car's simulated state, copied and sent with it.
struct RigidbodyState {
  Vec3 position;
  Quat rotation;
  Vec3 velocity;         // metres per second
  Vec3 angularVelocity;  // radians per second

  bool operator==(const RigidbodyState&) const = default;
  static void Describe(FieldTable& table) {
    table.Field("position", &RigidbodyState::position).Field("rotation", &RigidbodyState::rotation);
    table.Field("velocity", &RigidbodyState::velocity);
    table.Field("angularVelocity", &RigidbodyState::angularVelocity);
  }
};

}  // namespace zr
