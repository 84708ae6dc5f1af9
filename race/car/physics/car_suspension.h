#pragma once

#include <array>

#include "race/car/physics/car_wheel_physics.h"

namespace zr {

class RigidbodyModel;

// Lets the body ride on its four wheels after the road step has placed the car: each corner moves by itself, and the
// body follows with pitch and roll, never with yaw.
class CarSuspension {
 public:
  using Wheels = std::array<Ref<CarWheelPhysics>, 4>;

  void Init(const Wheels& wheels, std::shared_ptr<WeightTransferSettings> weightTransfer);
  void Bind(const CarState& state, const CarPersistentState& persistentState);
  static void Reset(CarState::Suspension& suspension);

  void Process(RigidbodyModel& model, CarState::Physics& physics, float forwardAccel, float dt,
               PhysicsWorld& world);
  // Tricks, the pose along the jump and the search for ground.
  void ProcessAir(RigidbodyModel& model, CarState::Physics& physics, float dt, float verticalSpeed,
                  float trickTimeScale, float steeringSensitivity, PhysicsWorld& world);

  static bool IsAnyWheelOnGround(const CarState::Physics& physics) { return WheelsOnGround(physics) > 0; }
  static int WheelsOnGround(const CarState::Physics& physics);
  // Pitch and roll within their soft limits, without yaw.
  static Quat PatchSuspensionRotation(const Quat& rotation);

  CarWheelPhysics& Wheel(size_t index) const { return *_wheels[index]; }

 private:
  std::array<RayHit, 4> LookDown(const CarWheelPhysics::Frame& frame, const PhysicsWorld& world) const;

  Wheels _wheels;  // front left, front right, rear left, rear right
  std::shared_ptr<WeightTransferSettings> _weightTransferSettings;
};

}  // namespace zr
