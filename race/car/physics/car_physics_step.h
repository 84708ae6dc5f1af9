#pragma once

#include "race/car/physics/car_physics.h"

namespace zr {

// What one step of one car works with, from its first line to its last.
struct CarPhysics::Step {
  CarState& state;
  CarState::Physics& physics;
  CarState::Filters& filters;
  const CarPersistentState& persistentState;
  CarServerInput::Physics input;
  const CarPhysicsSettings& settings;
  PhysicsWorld& world;
  float dt, invDt;
  bool isPlayer;   // a human drives
  bool isStatist;  // ambient traffic

  // The body as the step found it.
  Vec3 position;
  Quat rotation;
  Vec3 forward, up, right;

  // The road where the car will be after this step, and a little further on.
  RoadPositionStatic::Sample road{}, ahead{};
  float curvature = 0;  // of the road ahead, degrees per metre

  Vec3 translation{};    // of the pose, in the world
  Quat turn{};           // of the pose, in the car's own frame
  float wheelAngle = 0;  // degrees
};

}  // namespace zr
