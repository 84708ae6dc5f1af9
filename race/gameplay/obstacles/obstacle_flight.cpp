/*
 * Computes the pushes that make a prop fly, tumble and bounce. AddThrowImpulse starts the flight
 * from the car's heading and speed, ProcessRoadBouncing reshapes the motion at later contacts, and
 * PushAside clears the prop out of the way of a car that keeps touching it. The settings are only
 * read here; all changes go to the body that is passed in, and the caller keeps the time since the
 * break.
 */
#include "race/gameplay/obstacles/obstacle_flight.h"

#include "foundation/maths/random_points.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/net/u_network.h"
#include "race/upward/looks/camera_shakes.h"

namespace zr {

void ObstacleFlight::AddThrowImpulse(Body& prop, const CarController& car) const {
  constexpr float heaviestShare = 0.9f;  // of the car's mass: even the heaviest prop moves
  constexpr float fastestSpin = 30;      // radians per second
  Random& random = Random::Shared();
  const SceneObject& hitter = car.Object();
  // Raised before the torque is added, so that the body's previous limit doesn't cut the spin.
  prop.maxAngularSpeed = fastestSpin;

  // It flies off to the side of the car on which it stands.
  const float bearing =
      SignedAngle(hitter.Forward(), prop.Object().Position() - hitter.Position(), hitter.Up());
  // A prop 40 degrees to the left gets a random angle to the left, up to maxThrowAngle. One
  // exactly ahead flies straight on.
  const float angle = bearing == 0 ? 0 : Sign(bearing) * random.Range(0.0f, maxThrowAngle);
  const Vec3 direction = Quat::AngleAxis(angle, hitter.Up()) * hitter.Forward();
  // A prop of 100 kg hit by a car of 1000 kg has a share of 0.1. At 20 m/s and a forward factor of
  // 2 it gets 20 * 0.9 * 2 = 36 m/s.
  const float share = Clamp(prop.mass / car.Physics().Rigidbody()->mass, 0, heaviestShare);
  prop.Add(direction * (std::fabs(car.CurrentSpeedMs()) * (1 - share) * forwardMultipler),
           Body::Push::VelocityChange);
  prop.Add(prop.Object().Up() * (upMultiplier * random.Range(0.8f, 1.2f)), Body::Push::VelocityChange);

  const Vec3 wobble{random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)};
  // The axis lies across the flight, so the prop tumbles along its path, and the wobble tilts it.
  // The impulse grows with the mass to make up for the prop's inertia.
  prop.AddTorque(
      (Cross(direction, hitter.Up()) + wobble) * (random.Range(0.5f, 1.5f) * rotateMultipler * prop.mass),
      Body::Push::Impulse);
}

void ObstacleFlight::ProcessRoadBouncing(Body& prop, float secondsSinceBreak) const {
  constexpr float fadeSeconds = 5;
  const float fade = Lerp(1, 0, secondsSinceBreak / fadeSeconds);
  // Adds only the surplus spin: with a factor of 1.2, 2.5 seconds after the break, it is 0.2 *
  // 0.5, or a tenth more.
  prop.AddTorque(prop.AngularVelocity() * ((roadBouncingRotation - 1) * fade), Body::Push::VelocityChange);

  const Vec3 down = prop.Object().InScene().Physics().gravity;
  const Vec3 horizontal = ProjectOnPlane(prop.Velocity(), down);
  const Vec3 scatter = ProjectOnPlane(Normalized(InsideUnitSphere()) * roadBouncingDirection, down);
  const Vec3 bounced =
      Normalized(Normalized(horizontal) + scatter) * (Length(horizontal) * roadBouncingVelocity);
  // Swaps the horizontal velocity for the bounced one and leaves the vertical part to the physics.
  prop.Add(bounced - horizontal, Body::Push::VelocityChange);
}

void ObstacleFlight::PlayCameraShake(const CarController& car) const {
  if (cameraShake && !UNetwork::IsServer() && car.IsPlayer())
    Upward<CameraShakes>::Get().AddShake(*cameraShake);
}

void ObstacleFlight::PushAside(Body& prop, const SceneObject& car, float secondsSinceBreak) {
  constexpr float sideways = 20, upwards = 5;  // m/s² for each second
  // Positive when the prop is on the car's right, so it is pushed to the side where it already is.
  const float side = Sign(Dot(car.Right(), prop.Object().Position() - car.Position()));
  prop.Add((car.Right() * (side * sideways) + car.Up() * upwards) * secondsSinceBreak,
           Body::Push::Acceleration);
}

void ObstacleFlight::Describe(FieldTable& table) {
  using T = ObstacleFlight;
  table.Field("maxThrowAngle", &T::maxThrowAngle).Field("upMultiplier", &T::upMultiplier);
  table.Field("forwardMultipler", &T::forwardMultipler).Field("rotateMultipler", &T::rotateMultipler);
  table.Field("roadBouncingVelocity", &T::roadBouncingVelocity)
      .Field("roadBouncingDirection", &T::roadBouncingDirection);
  table.Field("roadBouncingRotation", &T::roadBouncingRotation)
      .Field("gravityMultiplier", &T::gravityMultiplier);
  table.Field("cameraShake", &T::cameraShake);
}

}  // namespace zr
