/*
 * Tilts and lifts the body according to what its four corners do. On the road, Process casts a ray
 * down at each corner, lets each wheel integrate its own spring, and then fits one rigid motion to
 * the four displaced corners. In a jump, ProcessAir instead turns the body by tricks or along the
 * flight path, and uses the wheels only to find ground. Both read and write the car state, where
 * the tilt, the velocity of the body and the wheel contacts wait for the next step.
 */
#include "race/car/physics/car_suspension.h"

#include "foundation/maths/rigidbody_model.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/jumps/car_tricks.h"
#include "race/car/state/car_units.h"
#include "race/track/road.h"

namespace zr {
namespace {

// In wheel order: a positive longitudinal transfer pushes the front corners up and the rear ones
// down, and a positive lateral one does so for left and right.
constexpr std::array<float, 4> longitudinalWeight{1, 1, -1, -1}, lateralWeight{1, -1, 1, -1};

// The frame that four corners span.
struct Basis {
  Vec3 origin, axisX, axisY, axisZ;

  explicit Basis(const std::array<Vec3, 4>& p)
      : origin((p[0] + p[1] + p[2] + p[3]) * 0.25f), axisZ(Normalized((p[0] + p[1]) - (p[2] + p[3]))) {
    Vec3 side = Normalized(p[1] - p[0]) + Normalized(p[3] - p[2]);
    axisY = Normalized(Cross(axisZ, side));
    axisX = Cross(axisY, axisZ);
  }
  // Taking the part along the old Z out of the new X, and the part along the old X out of the new
  // Z, leaves pitch and roll but no turn about the vertical.
  void ExcludeYawRotation(const Basis& old) {
    axisX = Normalized(ProjectOnPlane(axisX, old.axisZ));
    axisZ = Normalized(ProjectOnPlane(axisZ, old.axisX));
    axisY = Cross(axisZ, axisX);
  }
  Matrix ToMatrix() const {
    return {{{axisX.x, axisX.y, axisX.z, 0},
             {axisY.x, axisY.y, axisY.z, 0},
             {axisZ.x, axisZ.y, axisZ.z, 0},
             {origin.x, origin.y, origin.z, 1}}};
  }
  // Of ToMatrix, whose axes are of unit length and at right angles.
  Matrix ToInverse() const {
    // Transposing inverts the rotation only while the axes are as the constructor made them, so
    // Process calls this on the basis that ExcludeYawRotation has not touched.
    return {{{axisX.x, axisY.x, axisZ.x, 0},
             {axisX.y, axisY.y, axisZ.y, 0},
             {axisX.z, axisY.z, axisZ.z, 0},
             {-Dot(axisX, origin), -Dot(axisY, origin), -Dot(axisZ, origin), 1}}};
  }
};

// Compresses what lies beyond `low` so that half a turn becomes `high`.
float CompressAngle(float angle, float low, float high) {
  // Wraps to the range -180 to 180 first, so 350 counts as -10. With low 10 and high 20, an angle
  // of 95 becomes 10 * 85 / 170 + 10 = 15.
  angle = DeltaAngle(0, angle);
  float size = std::fabs(angle);
  return size > low ? Sign(angle) * ((high - low) * (size - low) / (180 - low) + low) : angle;
}

// Direction in which the driver tilts the car in the air; 0 when he doesn't.
float AirSteering(const CarState::Physics& physics) {
  return std::fabs(physics.strafeSpeed) > 0.05f ? Sign(physics.strafeSpeed) : 0;
}

Quat AirRoll(CarState::Physics& physics, const CarJumpSettings& settings, float dt) {
  ExpFilterLowFreq& angle = physics.jumpSteeringForward;
  float limit = settings.airSteeringForwardMax;
  // At full factor and a step of 0.02 s the target moves 4 degrees per step. Without steering it
  // stays where it is, unlike the yaw, which goes back towards 0.
  angle.desired = Clamp(angle.desired + AirSteering(physics) * dt * 200 * settings.airSteeringForwardFactor,
                        -limit, limit);
  angle.Apply();
  return Quat::AngleAxis(angle.current, Vec3::Forward());
}

Quat AirYaw(CarState::Physics& physics, const CarJumpSettings& settings, float dt, float sensitivity) {
  ExpFilterLowFreq& angle = physics.jumpSteeringUp;
  float limit = settings.airSteeringUpMax;
  float steering = AirSteering(physics);
  if (steering == 0) steering = -Sign(angle.desired);  // back
  angle.desired =
      Clamp(angle.desired + steering * sensitivity * 200 * dt * settings.airSteeringUpFactor, -limit, limit);
  angle.Apply();
  return Quat::AngleAxis(angle.current, Vec3::Up());
}

// Brings the nose up on the way down.
Quat AirPitch(CarState::Physics& physics, const CarJumpSettings& settings, float dt) {
  ExpFilterLowFreq& angle = physics.jumpSteeringRight;
  const JumpSimulation& jump = physics.jumpSimulation;
  Vec3 velocity = jump.GetVelocity(physics.jumpSimulationTime);
  // True once the velocity no longer points against the jump's acceleration, that is from the top
  // of the arc on. Before that the target angle is left alone.
  if (Dot(velocity, jump.a) >= 0) {
    Vec3 axis = Normalized(Cross(velocity, -jump.a));
    float limit = settings.airSteeringRightMax;
    float tilt = SignedAngle(physics.filters.gravityDirection.current,
                             physics.rigidbodyOutput.rotation * Vec3::Up(), axis);
    // The rate fades as the tilt nears the limit: with a limit of 20, a tilt of -10 halves it and
    // -20 stops it.
    angle.desired =
        Clamp(angle.desired + settings.airSteeringRightSpeed * Lerp(1, 0, -tilt / limit) * dt, -limit, limit);
  }
  angle.Apply();
  return Quat::AngleAxis(angle.current, Vec3::Right());
}

}  // namespace

void CarSuspension::Init(const Wheels& wheels, std::shared_ptr<WeightTransferSettings> weightTransfer) {
  _wheels = wheels;
  // A default object stands in for missing settings, so Process can dereference the pointer
  // without a test.
  _weightTransferSettings =
      weightTransfer ? std::move(weightTransfer) : std::make_shared<WeightTransferSettings>();
}

void CarSuspension::Bind(const CarState& state, const CarPersistentState& persistentState) {
  for (size_t i = 0; i < _wheels.size(); ++i) _wheels[i]->Bind(state, persistentState, static_cast<int>(i));
}

void CarSuspension::Reset(CarState::Suspension& suspension) {
  suspension = {{}, {}, GameplaySettings::CarJump().gravityFactorNormal};
}

int CarSuspension::WheelsOnGround(const CarState::Physics& physics) {
  int count = 0;
  for (const CarState::Wheel& wheel : physics.wheels) count += wheel.isOnGround;
  return count;
}

Quat CarSuspension::PatchSuspensionRotation(const Quat& rotation) {
  const CarSuspensionSettings& settings = GameplaySettings::CarSuspension();
  Vec3 angles = rotation.EulerAngles();
  return Quat::Euler(
      CompressAngle(angles.x, settings.frontAngleSoftClampMin, settings.frontAngleSoftClampMax), 0,
      CompressAngle(angles.z, settings.sideAngleSoftClampMin, settings.sideAngleSoftClampMax));
}

std::array<RayHit, 4> CarSuspension::LookDown(const CarWheelPhysics::Frame& frame,
                                              const PhysicsWorld& world) const {
  std::array<Vec3, 4> eyes;
  std::array<RayHit, 4> hits;
  for (size_t i = 0; i < _wheels.size(); ++i) eyes[i] = _wheels[i]->Eye(frame);
  // One reach serves all four rays, since it depends on shared settings and on the state that Bind
  // gave to every wheel. Eye also stores each wheel's attach point in the world, so it has to run
  // for each.
  world.RayCastParallel(eyes, -frame.up, _wheels[0]->ReachOfLook(), Road::LayerMask(), hits);
  return hits;
}

void CarSuspension::Process(RigidbodyModel& model, CarState::Physics& physics, float forwardAccel, float dt,
                            PhysicsWorld& world) {
  CarState::Suspension& suspension = physics.suspension;
  const CarPhysicsSettings& settings = GameplaySettings::CarPhysics();
  // Read before a touching wheel sets it back to normal, so the first step after landing still
  // uses the factor of the flight.
  float gravityFactor = suspension.gravityFactor;
  Vec3 startPosition = model.Position();
  int onGround = WheelsOnGround(physics);
  // Counts the contacts of the previous step, as the wheels are processed further down. The square
  // makes weight transfer fade quickly: two wheels on the ground leave a quarter of it.
  float grip = static_cast<float>(onGround) * 0.25f;
  if (onGround > 0) suspension.gravityFactor = GameplaySettings::CarJump().gravityFactorNormal;

  // The tilt that the body had goes back on top of the road's rotation.
  Quat onRoad = model.Rotation();
  model.Rotate(suspension.suspensionOrientation);
  Vec3 gravity = physics.filters.gravityDirection.current * (gravityFactor * -gravityAccel);
  Vec3 up = model.Rotation() * Vec3::Up(), right = model.Rotation() * Vec3::Right();
  float alongUp = Dot(gravity, up);
  // In free flight the wheels see to the motion along the body's up, and this to the rest.
  if (onGround == 0)
    model.Translate((ProjectOnPlane(suspension.centerOfMassVelocity, up) + (gravity - up * alongUp) * dt) *
                    dt);

  const Matrix body = model.LocalToWorld();
  float transfer = settings.GetLongitudialWeightTransferAccel(forwardAccel) *
                   (forwardAccel > 0 ? _weightTransferSettings->weightTransferAcceleration
                                     : _weightTransferSettings->weightTransferDecceleration);
  // Impacts move the corners only while the body's up is within 10 degrees of the up in the
  // physics state. Their filters advance either way.
  bool isLevel = Angle(physics.up, up) <= 10;
  const std::array<RayHit, 4> ground = LookDown({body, up, right}, world);
  std::array<Vec3, 4> before, after;
  for (size_t i = 0; i < _wheels.size(); ++i) {
    CarState::Wheel& wheel = physics.wheels[i];
    wheel.impactForce.Apply();
    float accel = alongUp + grip * grip * transfer * longitudinalWeight[i] +
                  lateralWeight[i] * physics.driftWeightTransferAccel +
                  (isLevel ? wheel.impactForce.current : 0);
    before[i] = body.Point(_wheels[i]->LocalAttachPointPosition());
    // The cap limits only upward acceleration, so weight transfer and impacts cannot throw a
    // corner up harder than that, while downward pull stays whole.
    after[i] = before[i] + up * _wheels[i]->Process(wheel, ground[i], std::fmin(accel, 2.45f));
  }

  Basis from(before), to(after);
  to.ExcludeYawRotation(from);
  // Goes from the world into the old corner frame and out through the new one. If all four corners
  // rise by 0.1, the body just rises by 0.1.
  model.Transform(to.ToMatrix() * from.ToInverse());
  // Only the tilt relative to the road is kept, softly limited, and the next step puts it back on
  // top of the new road rotation. The pose of this step is not limited.
  suspension.suspensionOrientation = PatchSuspensionRotation(Inverse(onRoad) * model.Rotation());
  suspension.centerOfMassVelocity = (model.Position() - startPosition) / dt;
}

void CarSuspension::ProcessAir(RigidbodyModel& model, CarState::Physics& physics, float dt,
                               float verticalSpeed, float trickTimeScale, float steeringSensitivity,
                               PhysicsWorld& world) {
  const CarJumpSettings& settings = GameplaySettings::CarJump();
  physics.tricksQueue.SetTimeScale(trickTimeScale);
  physics.isTrickProcessing = ProcessTricks(physics.tricksQueue, model, dt, physics.jumpVolumeId);
  if (!physics.isTrickProcessing) {
    const JumpSimulation& jump = physics.jumpSimulation;
    Quat alongPath = Quat::LookAlong(jump.GetVelocity(physics.jumpSimulationTime), -jump.a);
    Quat roll = AirRoll(physics, settings, dt);
    Quat yaw = AirYaw(physics, settings, dt, steeringSensitivity);
    Quat pitch = AirPitch(physics, settings, dt);
    Quat target = Slerp(physics.suspension.suspensionOrientation, alongPath * (pitch * roll * yaw),
                        settings.splineTrajectoryWeight);
    // Covers a tenth of the remaining angle per step: from 90 degrees off, 9 in the first step and
    // 8.1 in the next.
    model.SetRotation(Slerp(model.Rotation(), target, 0.1f));
  }
  if (!physics.traceRoad) return;
  const Matrix body = model.LocalToWorld();
  const std::array<RayHit, 4> ground =
      LookDown({body, model.Rotation() * Vec3::Up(), model.Rotation() * Vec3::Right()}, world);
  for (size_t i = 0; i < _wheels.size(); ++i) {
    // The wheels take the speed of the flight instead of their own. The displacement that Process
    // returns is dropped; what counts here is the contact it writes to the wheel state.
    physics.wheels[i].upVelocity = verticalSpeed;
    _wheels[i]->Process(physics.wheels[i], ground[i], gravityAccel);
  }
}

}  // namespace zr
