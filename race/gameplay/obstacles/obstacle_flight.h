#pragma once

#include <memory>

#include "platform/content/fields.h"

namespace zr {

class Body;
class CarController;
class SceneObject;
struct PlayerCameraShake;

// How a prop flies when a car hits it, and how it bounces afterwards.
struct ObstacleFlight {
  static constexpr float graceSeconds = 0.1f;  // after a throw, in which further contacts are ignored

  float maxThrowAngle = 25;            // degrees to either side of the car's heading
  float upMultiplier = 0.1f;           // m/s upwards
  float forwardMultipler = 2;          // times the car's speed
  float rotateMultipler = 40;          // angular impulse for each kilogram
  float roadBouncingVelocity = 1;      // share of the horizontal speed that a bounce keeps
  float roadBouncingDirection = 0.2f;  // how far a bounce scatters
  float roadBouncingRotation = 1.2f;   // what a bounce multiplies the spin by; fades over five seconds
  float gravityMultiplier = 1;
  std::shared_ptr<PlayerCameraShake> cameraShake;  // when the player's car hits it

  void AddThrowImpulse(Body& prop, const CarController& car) const;
  void ProcessRoadBouncing(Body& prop, float secondsSinceBreak) const;
  void PlayCameraShake(const CarController& car) const;
  // Once in a step, while the car keeps touching it: the longer it stays, the harder it is pushed out of the way.
  static void PushAside(Body& prop, const SceneObject& car, float secondsSinceBreak);

  static void Describe(FieldTable& table);
};

}  // namespace zr
