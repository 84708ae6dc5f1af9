/*
 * Advances a car by one tick, from the pose and the requests in its CarState to a new pose written
 * back there. UpdateTick loads the rigidbody model from the state, applies the server's requests
 * and then takes either the air step or the road step. The road step settles the speed first,
 * traces the road by it, then finds heading, steering and corrections, and hands the moved model
 * to the suspension. Much of what carries over between ticks, such as filters and fading offsets,
 * is in CarState::Physics, so ResetState has to clear it before a car is used again.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics_step.h"
#include "race/car/state/car_persistent_state.h"
#include "race/car/state/car_units.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/track/road.h"
#include "race/traffic/ambient/statist_drive_processor.h"
#include "race/upward/looks/camera_shakes.h"
#include "race/upward/looks/car_sparks.h"

// The step on the road, from the requests to the new pose.

namespace zr {
namespace {

// How far a car that has just touched something follows its computed pose rather than the solver, 0..1.
constexpr float followAfterContact = 0.5f;

// What is left, one tick later, of a contact's push and of a jump in the road's direction.
constexpr float leftAfterTick = 0.95f;

// A car that drives past a ramp is shaken: wheels on the ground at once, the others when they land. Upwards, m/s².
constexpr float joltBesideRamp = 200, joltOnLanding = 150;
// A wheel in the air drops with this, in m/s, and 1 m/s more for each wheel that comes before it in the car's list.
constexpr float dropBesideRamp = 5;

// Bots are turned along the road up to three times as strongly, above 80 m/s less and less.
constexpr float weakerPerMps = 0.621371f * 0.02f;

}  // namespace

void CarPhysics::SetStatistDriveProcessor(std::shared_ptr<StatistDriveProcessor> processor) {
  // For other cars the processor is dropped silently. ResetState clears it too, so it has to be
  // set again after a reset.
  if (_collidable->GetCarController()->IsStatist()) _statistDriveProcessor = std::move(processor);
}

void CarPhysics::UpdateTick(CarState& state, const CarPersistentState& persistentState,
                            const CarServerInput& serverInput, float dt) {
  CarState::Physics& physics = state.physics;
  // Without a place on the road nothing is computed, and the state stays as it was, pending
  // requests included.
  if (!RoadPositionStatic::IsValid(physics.roadPosition)) return;
  const RigidbodyState& start = physics.rigidbodyInput;
  Ref<CarController> car = _collidable->GetCarController();
  // These axes are those of the pose at the start of the tick. The road step keeps measuring
  // against them while physics.forward and physics.up already move on.
  Step step{.state = state,
            .physics = physics,
            .filters = physics.filters,
            .persistentState = persistentState,
            .input = serverInput.physics,
            .settings = GameplaySettings::CarPhysics(),
            .world = Object().InScene().Physics(),
            .dt = dt,
            .invDt = 1 / dt,
            .isPlayer = _participant && !_participant->isBot,
            .isStatist = car && car->IsStatist(),
            .position = start.position,
            .rotation = start.rotation,
            .forward = start.rotation * Vec3::Forward(),
            .up = start.rotation * Vec3::Up(),
            .right = start.rotation * Vec3::Right()};
  _suspension.Bind(state, persistentState);
  ApplyServerInput(step);
  if (_statistDriveProcessor) _statistDriveProcessor->UpdateSpline();
  if (physics.simulationType == SimulationType::Air)
    UpdateTickAir(step);
  else
    UpdateTickRoad(step);
  TellOthers([&] {
    for (size_t i = 0; i < 4; ++i) _suspension.Wheel(i).UpdateRollAngle();
  });
  ValidateSurface(state);
  // Applied once per tick, after the step. A contact puts the current value at 0.5 in
  // ApplyServerInput, and from there the filter goes on towards its desired value.
  physics.filters.collisionRigidbodySynchronization.Apply();
  _model->RecalculateDesireVelocity(physics.filters.collisionRigidbodySynchronization.current);
  _model->WriteToState(physics.rigidbodyInput, physics.rigidbodyOutput);
  _lastAccelForward = step.input.forwardAccel;
  RoadPositionStatic::UpdateTarget(physics.roadPosition, step.position, step.forward);
}

void CarPhysics::ApplyServerInput(Step& step) {
  CarState::Physics& physics = step.physics;
  // The model is loaded from the state first, so the tick continues from the state's pose and not
  // from whatever the model held before.
  _model->ReadFromState(physics.rigidbodyInput, physics.rigidbodyOutput);
  // A request can switch this on but not off. The same goes for isMovementFreezed below, which
  // ResetState clears.
  physics.traceRoad |= step.input.startTraceRoad;
  // Enabling comes before disabling, so when one input asks for both, the new duration wins.
  if (step.input.enableForwardAcceleration) physics.disableForwardAccelerationDuration = -1;
  if (step.input.disableForwardAccelerationDuration > 0)
    physics.disableForwardAccelerationDuration = step.input.disableForwardAccelerationDuration;
  physics.isMovementFreezed |= step.input.freezeMovement;
  // Negative means no request. Zero is a real one and stops the car.
  if (step.input.forwardSpeedDesired >= 0) physics.forwardSpeed = step.input.forwardSpeedDesired;
  if (step.input.failTrick && physics.simulationType == SimulationType::Air && physics.traceRoad)
    physics.tricksQueue.TrickFail();
  // A missed ramp jolts the wheels on the ground now and marks the others for a jolt when they
  // land. The wheel at index 2, if in the air, drops with 5 + 2 = 7 m/s.
  if (step.input.failJumpEntry) {
    for (size_t i = 0; i < physics.wheels.size(); ++i) {
      CarState::Wheel& wheel = physics.wheels[i];
      if (wheel.isOnGround) {
        wheel.impactForce.current = joltBesideRamp;
      } else {
        wheel.applyReflectionOnLanding = true;
        wheel.upVelocity = -dropBesideRamp - static_cast<float>(i);
      }
    }
  }
  ProcessImpactInput(step);

  // Requests of this kind are cleared as they are served, so each acts in one tick only.
  CarState::ExternalInput::Impact& impact = step.state.externalInput.impact;
  if (impact.synchronizeRbModel) {
    impact.synchronizeRbModel = false;
    float speed = Dot(physics.rigidbodyInput.velocity, step.forward);
    // The solver left the body slower than the computed speed, so the engine pauses for at least
    // 0.1 s. A longer pause that is already running is kept.
    if (speed < physics.forwardSpeed)
      physics.disableForwardAccelerationDuration =
          std::fmax(physics.disableForwardAccelerationDuration, 0.1f);
    if (impact.synchronizeRbSpeed >= 0) {
      // The value is a weight from the computed speed to the body's: at 30 and 20 m/s, 0.5 gives
      // 25. It is then set to -1, which stands for no request.
      physics.forwardSpeed = Lerp(physics.forwardSpeed, speed, impact.synchronizeRbSpeed);
      impact.synchronizeRbSpeed = -1;
    }
  }
  if (impact.collisionRbSync) {
    impact.collisionRbSync = false;
    // In the air the request is consumed without any effect.
    if (physics.simulationType == SimulationType::Road)
      step.filters.collisionRigidbodySynchronization.current = followAfterContact;
  }
}

void CarPhysics::UpdateTickRoad(Step& step) {
  CarState::Physics& physics = step.physics;
  CarState::Filters& filters = step.filters;
  if (_roadCollider && !_roadCollider->IsEnabled()) _roadCollider->SetEnabled(true);

  // The speed has to be settled first, because the trace below goes as far as the car travels in
  // this tick.
  IntegrateSpeed(step);
  step.road = RoadPositionStatic::TraceExperimental2(physics.roadPosition, physics.forwardSpeed * step.dt, 0,
                                                     step.rotation);
  RoadPositionStatic::TraceForward(physics.roadPosition,
                                   GameplaySettings::CarController().trackPredictionDistance, step.ahead);
  Vec3 travel = GetDeltaPosition(step);
  _roadAngle = SignedAngle(step.road.forward, step.ahead.forward, step.road.up);

  filters.impactSideSpeed.Apply();
  _model->Translate(step.right * (filters.impactSideSpeed.current * step.dt));
  // The body pivots about its front axle.
  Vec3 right = Cross(physics.up, physics.forward);
  // Turning the body about the front axle shifts its middle sideways: 1.5 m behind the axle, 30
  // degrees make 1.5 * sin 30 = 0.75 m. The drift angle is still that of the last tick, since
  // ProcessRotation filters it further down.
  float pivotOffset = Dot(Quat::AngleAxis(filters.driftInterruption.current, physics.up) *
                              (physics.forward * -_distanceToFrontWheels),
                          right);
  // Only the change since the last tick is moved, or the offset would be added again and again.
  // From 0.75 to 0.80 m that is 0.05 m before filtering.
  filters.horizontalDelta.desired = pivotOffset - physics.horizontalOffset;
  physics.horizontalOffset = pivotOffset;
  filters.horizontalDelta.Apply();
  if (!physics.isMovementFreezed) _model->Translate(right * filters.horizontalDelta.current);
  filters.externalForce.Apply();
  _model->Translate(filters.externalForce.current);

  // This sets physics.up, physics.forward and the curvature, which the steering below reads.
  // GetDeltaPosition above still worked with the up of the last tick.
  Quat rotation = UpdateCarRotation(step, true);
  // It assigns step.translation and step.turn afresh, so the corrections that add to them must
  // come after it.
  GetRotationAndTranslation(step, travel);
  CompensateLoopCurvature(step);
  ProcessWallCollisionSoftForces(step);
  step.translation += ProjectOnPlane(physics.collisionTranslation, step.road.up);
  // Whatever is left is added again in each tick, so a push of 0.01 m moves the car about 0.01 /
  // (1 - 0.95) = 0.2 m in the end, if no new contact adds to it.
  physics.collisionTranslation *= leftAfterTick;

  // Multiplied from the right, the turn is about the car's own axes and not the world's.
  rotation = rotation * step.turn;
  // The stored heading is taken before the torque and the alignment after a jump. Those two change
  // the body's rotation only.
  physics.forward = rotation * Vec3::Forward();
  physics.up = rotation * Vec3::Up();
  filters.externalTorque.Apply();
  // The vector's direction is the axis and its length the angle in degrees. Zero is skipped
  // because it has no axis.
  if (float torque = Length(filters.externalTorque.current); torque > 0)
    rotation = rotation * Quat::AngleAxis(torque, filters.externalTorque.current);
  // For the ticks that remain after a jump the heading is replaced while the up just computed is
  // kept. ResetState's -1 means that nothing is left to align.
  if (physics.jumpExitAlignTicks >= 1) {
    --physics.jumpExitAlignTicks;
    Vec3 up = rotation * Vec3::Up();
    rotation = Quat::LookAlong(ProjectOnPlane(physics.jumpExitAlignForward, up), up);
  }
  _model->SetRotation(rotation);
  _model->Translate(step.translation);

  TellOthers([&] {
    _prevWheelSteering = std::exchange(_currWheelSteering, _visualDriftAngle.current + step.wheelAngle);
  });
  for (size_t i = 0; i < physics.wheels.size(); ++i) {
    CarState::Wheel& wheel = physics.wheels[i];
    // ApplyServerInput sets the flag on wheels in the air. Clearing it here makes jolt, spark and
    // shake happen once for each landing.
    if (!wheel.applyReflectionOnLanding || !wheel.isOnGround) continue;
    wheel.impactForce.current = joltOnLanding;
    wheel.applyReflectionOnLanding = false;
    TellOthers([&] {
      Ref<CarController> car = _collidable->GetCarController();
      if (!car) return;
      Upward<CarSparks>::Get().ShowBottomSpark(*car, static_cast<int>(i), false);
      if (car->IsPlayer())
        Upward<CameraShakes>::Get().AddJumpFailLandingShake(i % 2 == 0 ? 1 : -1, physics.forwardSpeed * 3.6f);
    });
  }
  // Last, because the suspension has to work with the pose this tick has arrived at.
  _suspension.Process(*_model, physics, step.input.forwardAccel, step.dt, step.world);
}

void CarPhysics::IntegrateSpeed(Step& step) {
  CarState::Physics& physics = step.physics;
  // A push from behind makes the car faster; nothing here slows it.
  ExpFilterLowFreq& impact = step.filters.impactForwardSpeed;
  // The filter's value is a weight: 0 ignores the speed of the body and 1 takes it over, as long
  // as it is the higher one.
  impact.Apply();
  float pushed =
      Lerp(physics.forwardSpeed, Dot(physics.rigidbodyInput.velocity, step.forward), impact.current);
  physics.forwardSpeed = std::fmax(physics.forwardSpeed, pushed);

  float accel = step.input.forwardAccel;
  if (physics.disableForwardAccelerationDuration > 0) {
    physics.disableForwardAccelerationDuration -= step.dt;
    // Only the drive is taken away. Braking, a negative acceleration, still works, and so does
    // externalAccel below.
    accel = std::fmin(accel, 0);
  }
  physics.forwardSpeed = std::fmax(0, physics.forwardSpeed + (accel + physics.externalAccel) * step.dt);
  // An outside acceleration counts for a single tick and has to be set again for the next.
  physics.externalAccel = 0;

  if (step.isPlayer) {
    float least = step.settings.minForwardSpeedKmh * mpsPerKmh;
    // A player may start from below the minimum. Once he has reached it, he can't fall under it
    // until the flag is cleared, as ResetSuspension does.
    physics.mustClampMinForwardSpeed |= physics.forwardSpeed >= least;
    if (physics.mustClampMinForwardSpeed) physics.forwardSpeed = std::fmax(physics.forwardSpeed, least);
  }
  // Comes after the minimum speed, which would otherwise keep a frozen car rolling.
  if (physics.isMovementFreezed) physics.forwardSpeed = physics.strafeSpeed = 0;
  if (_statistDriveProcessor) _statistDriveProcessor->ValidateSpeed(step.state);
}

// Straight ahead. While drifting, the car travels along the road and not along its body.
Vec3 CarPhysics::GetDeltaPosition(Step& step) {
  CarState::Physics& physics = step.physics;
  ExpFilterLowFreq& alongRoad = step.filters.autoTurnDrift;
  // The desired drift angle was set by ProcessRotation in the last tick. Zero there means no
  // drift, and the direction fades back to the body's.
  alongRoad.desired = step.filters.driftInterruption.desired == 0 ? 0 : 1;
  alongRoad.Apply();
  Vec3 direction = Lerp(step.forward, step.road.forward, alongRoad.current);

  // A jump of the road's direction, from one segment to the next, fades in.
  float heading = SignedAngle(direction, step.forward, step.road.up);
  // If the heading leaps from 3 to 10 degrees, the 7 between them turn the direction back to where
  // it was. ProcessRotation then lets them fade by 5 percent a tick. Changes of up to 2 degrees
  // pass at once.
  if (std::fabs(heading - physics.driftRoadHeadingAngle) > 2)
    physics.driftSegmentSwitchFilt = heading - physics.driftRoadHeadingAngle;
  physics.driftRoadHeadingAngle = heading;
  direction = Quat::AngleAxis(physics.driftSegmentSwitchFilt, step.road.up) * direction;
  // Normalised after the projection, so neither blending nor slope changes the distance travelled.
  return Normalized(ProjectOnPlane(direction, physics.up)) * (physics.forwardSpeed * step.dt);
}

// Unfiltered, the car takes the road's up and its own heading at once.
Quat CarPhysics::UpdateCarRotation(Step& step, bool filtered) {
  CarState::Physics& physics = step.physics;
  CarState::Filters& filters = step.filters;
  if (filtered) {
    filters.gravityDirection.desired = step.road.up;
    filters.gravityDirection.Apply();
  } else {
    filters.gravityDirection.current = step.road.up;
  }
  physics.up = filters.gravityDirection.current;
  // Stays zero when the car is frozen, as ProcessRotation is skipped then, and also when the road
  // ahead can't be traced.
  step.curvature = 0;
  Vec3 direction = Normalized(physics.isMovementFreezed ? step.forward : ProcessRotation(step));
  // Up to 0.1 degrees the car doesn't count as drifting. The heading is then taken over directly,
  // and the filter holds the right value when a drift begins.
  if (std::fabs(physics.driftAngle) > 0.1f && filtered) {
    CollisionCarsResolve(step);
    filters.roadForward.desired = direction;
    filters.roadForward.Apply();
  } else {
    filters.roadForward.current = direction;
  }
  physics.forward = Normalized(ProjectOnPlane(filters.roadForward.current, physics.up));
  filters.impactUpAngularSpeed.Apply();
  physics.forward =
      Quat::AngleAxis(filters.impactUpAngularSpeed.current * step.dt * degreesPerRadian, physics.up) *
      physics.forward;
  return Quat::LookAlong(physics.forward, physics.up);
}

// The heading, and how the road ahead bends.
Vec3 CarPhysics::ProcessRotation(Step& step) {
  CarState::Physics& physics = step.physics;
  ExpFilterLowFreq& angle = step.filters.driftInterruption;
  float limit = GameplaySettings::DriftSettings().angleDriftMax;
  angle.desired = Clamp(physics.driftAngle, -limit, limit);
  // A failed drift doesn't fade: the angle jumps to its target.
  if (step.state.drift.isDrifting && step.state.drift.fail)
    angle.current = angle.desired;
  else
    angle.Apply();

  Vec3 direction = step.forward;
  if (angle.desired != 0) {
    // The heading blends over as the angle approaches its target: at 10 of 20 degrees it is
    // halfway to the drifting direction. The check above keeps the division from zero.
    Vec3 drifting =
        Quat::AngleAxis(angle.current + physics.driftSegmentSwitchFilt, step.road.up) * step.road.forward;
    direction = Lerp(direction, drifting, std::fabs(angle.current / angle.desired));
  }
  // GetDeltaPosition and the heading above have both used this tick's value by now, so they agree
  // with each other.
  physics.driftSegmentSwitchFilt *= leftAfterTick;

  constexpr float start = 10, length = 20;  // metres
  RoadPositionStatic::Sample first, second;
  RoadPositionStatic::TraceState at, end;
  // The second trace goes on from the end of the first, so the bend is that between 10 and 30 m
  // ahead.
  if (RoadPositionStatic::TraceForwardOnLane(physics.roadPosition, start, first, at, nullptr) &&
      RoadPositionStatic::TraceForwardOnLane(physics.roadPosition, length, second, end, &at)) {
    // The second direction is first tilted onto the plane of the first, so that hills don't count
    // as bends. A turn of 10 degrees over the 20 m gives 0.5 degrees per metre.
    Vec3 there = ProjectOnPlane(Quat::FromTo(second.up, first.up) * second.forward, first.up);
    step.curvature = SignedAngle(first.forward, there, first.up) / length;
  }
  return direction;
}

// A car that turns about its rear axle, with all that steers it: the driver, and those who help him.
void CarPhysics::GetRotationAndTranslation(Step& step, const Vec3& travel) {
  CarState::Physics& physics = step.physics;
  CarState::Filters& filters = step.filters;
  float distance = Length(travel);
  float roadHeading = SignedAngle(step.forward, step.road.forward, step.road.up);

  float limit = step.settings.GetMaxBodyToRoadAngleSoftClamp(physics.forwardSpeed);
  // A sharp bend widens the allowed angle on one side only. With a limit of 20 and a curvature of
  // 0.5, bend is -5: the maximum stays at 20 and the minimum goes to -25.
  float bend = std::fabs(step.curvature) > 0.25f ? step.curvature * -10 : 0;
  filters.bodyAngleMax.desired = std::fmax(limit, limit + bend);
  filters.bodyAngleMax.Apply();
  filters.bodyAngleMin.desired = std::fmin(-limit, bend - limit);
  filters.bodyAngleMin.Apply();

  float assistance = 0;  // degrees in this step
  if (_statistDriveProcessor) _statistDriveProcessor->ValidateSteering(physics);
  if (!step.isStatist) {
    // This must run before strafeSpeed is read below, since steering to a lane goal overwrites it
    // and rescales the assistance.
    assistance = ProcessAutoSteering(step, roadHeading);
    ProcessFlaneGoalSteering(step, assistance, roadHeading);
  }

  // Despite its name, the value is used as a wheel angle in degrees from here on.
  float angle = physics.strafeSpeed;
  if (!step.isStatist) {
    // The body already stands at its limit to the road and the driver steers still further away
    // from it.
    bool turnsAway = (roadHeading >= filters.bodyAngleMax.current && angle < 0) ||
                     (roadHeading <= filters.bodyAngleMin.current && angle > 0);
    if (turnsAway) {
      physics.strafeSpeed = angle = 0;
      filters.steeringExperimental.SetT(step.settings.GetRoadAngleLimitFilterTime(std::fabs(roadHeading)));
    } else {
      // The filter time returns to its normal value in small parts: from 0.5 towards 0.1 with a
      // rate of 0.1, the next value is 0.46.
      float drop = step.settings.steeringFiltDropRate;
      filters.steeringExperimental.SetT(filters.steeringExperimental.t * (1 - drop) +
                                        drop * step.settings.steeringSmoothingFilt);
    }
  }
  // The wheel angle that yields a yaw rate. A car that hardly moves can't turn by steering.
  float rate = physics.autoSteering + assistance * step.invDt;
  // The reverse of the yaw formula below. To turn 0.5 degrees over 1 m with a wheel base of 2.6 m
  // takes atan(2.6 * sin 0.5) = 1.3 degrees of wheel. The least distance keeps the division away
  // from zero.
  if (rate != 0 && distance > 0.01f)
    angle +=
        std::atan(step.persistentState.WheelBase() * std::sin(rate * step.dt * radiansPerDegree) / distance) *
        degreesPerRadian;

  bool isDrifting = std::fabs(physics.driftAngle) > 0.1f;
  // In a drift the heading comes from the drift angle alone, so the wheel angle is led back to
  // zero.
  filters.steeringExperimental.desired = isDrifting ? 0 : angle;
  TellOthers([&] {
    _visualDriftAngle.desired = isDrifting ? roadHeading : 0;
    _visualDriftAngle.Apply(step.dt);
  });
  filters.steeringExperimental.Apply(step.dt);
  angle = step.wheelAngle = filters.steeringExperimental.current;

  step.turn = {};
  // The result for a car that drifts or steers straight: the travel as given, without a turn.
  step.translation = travel;
  if (isDrifting || std::fabs(angle) < 0.0001f) return;
  float yaw =
      distance * std::tan(angle * radiansPerDegree) * step.persistentState.WheelBaseInv() * degreesPerRadian;
  step.turn = Quat::AngleAxis(yaw, Vec3::Up());
  Quat turnInWorld = Quat::AngleAxis(yaw, physics.up);
  Vec3 nose = _model->Rotation() * Vec3::Forward();
  // The pose is taken to lie half a wheel base ahead of the rear axle, so turning also swings it
  // sideways. With 1.3 m and a yaw of 2 degrees that adds about 0.045 m to the turned travel.
  step.translation =
      turnInWorld * travel + (turnInWorld * nose - nose) * (step.persistentState.WheelBase() * 0.5f);
}

// Turns bots along the road, degrees in this step.
float CarPhysics::ProcessAutoSteering(Step& step, float roadHeading) {
  ExpFilterLowFreq& afterContact = step.filters.collisionCarSteeringAssistanceFactor;
  float away = std::fabs(roadHeading);
  float assistance = 0;
  if (!step.isPlayer && step.state.race.isStarted) {
    // At 4 degrees this gives 0.04 and at 8 it gives 0.16. From 10 on the clamp below leaves 0.5
    // in either direction.
    assistance = away < 5    ? roadHeading * 0.01f
                 : away < 10 ? roadHeading * 0.02f
                 : away < 20 ? roadHeading * 0.1f
                             : Sign(roadHeading) * 0.5f;
    assistance = Clamp(assistance, -0.5f, 0.5f);
    // At 100 m/s the factor is 4 - 1.24 = 2.76. It falls to 1 near 241 m/s. Inside a crossroad
    // there is no such gain.
    if (!step.physics.roadPosition.isInsideCrossroad)
      assistance *= Clamp(4 - weakerPerMps * step.physics.forwardSpeed, 1, 3);
    assistance *= afterContact.current;
  }
  // Applied after its use above and for players as well, because it also scales autoSteering for
  // them.
  afterContact.Apply();
  // Once a bot is within 10 degrees of the road's direction, what was left of its automatic
  // turning is dropped.
  if (away < 10 && !step.isPlayer) step.physics.autoSteering = 0;
  step.physics.autoSteering *= afterContact.current;
  return assistance;
}

// Steers towards a lane position, by replacing the driver's wheel angle. A negative goal means
// none, and at 25 degrees or more to the road the car is left to the other helpers.
void CarPhysics::ProcessFlaneGoalSteering(Step& step, float& assistance, float roadHeading) {
  float goal = step.state.laneAutoSteering.current;
  if (goal < 0 || std::fabs(roadHeading) >= 25) return;
  float error = goal - step.physics.roadPosition.LanePosition();
  const RigidbodyState& body = step.physics.rigidbodyOutput;
  float speedKmh = Dot(body.velocity, body.rotation * Vec3::Forward()) * 3.6f;
  // Full lock is reached a quarter of the lane range away from the goal. An error of 0.1 gives 0.4
  // of the greatest angle for this speed.
  step.physics.strafeSpeed = step.settings.GetMaxWheelSteeringAngle(speedKmh) * Clamp(4 * error, -1, 1);
  // Near the goal, turning along the road is strengthened: twice at no error, 1.6 times at 0.2.
  // Beyond 0.35 it is off, as it would work against the change of lane.
  assistance *= std::fabs(error) <= 0.35f ? 2 * (1 - std::fabs(error)) : 0;
}

// Steers to the middle of the road in proportion to the distance from it and the angle to it. At 2
// m and 10 degrees that is 2 + 3 = 5 degrees of wheel; within 1 m both gains are halved. The road
// position has to be valid, since its segment is used unchecked.
void CarPhysics::ProcessTestSteering(CarState& state) {
  const RoadPosition& road = state.physics.roadPosition;
  const RigidbodyState& body = state.physics.rigidbodyInput;
  const SplineSurface& surface = Road::GetSegmentByIndex(road.segmentId)->Surfaces()[0];
  const CurvePointFast place = surface.Evaluate(road.splineParameter, road.LanePosition());
  const Vec3 toMiddle = surface.EvaluatePosition(road.splineParameter, 0.5f) - place.position;
  const float aside = Dot(toMiddle, body.rotation * Vec3::Right());  // metres
  const float angle =
      SignedAngle(body.rotation * Vec3::Forward(), place.Forward(), body.rotation * Vec3::Up());
  const bool isFar = std::fabs(aside) > 1;
  // Without a lane goal and with autoSteering at zero, neither replaces nor adds to the wheel
  // angle set below.
  state.laneAutoSteering.current = -1;
  state.physics.autoSteering = 0;
  state.physics.strafeSpeed = aside * (isFar ? 1 : 0.5f) + angle * (isFar ? 0.3f : 0.15f);
}

// Pitches the car along a road that rises or falls, as in a loop.
void CarPhysics::CompensateLoopCurvature(Step& step) {
  auto normal = [&](size_t a, size_t b) {
    return Normalized(step.physics.wheels[a].groundNormal + step.physics.wheels[b].groundNormal);
  };
  // The ground under the front pair of wheels is compared with that under the rear pair.
  float angle = SignedAngle(normal(0, 1), normal(2, 3), step.right);
  // Slight unevenness, roads that bend the other way and steps of more than 20 degrees are left
  // alone.
  if (angle < 4 || angle > 20) return;
  // The angle between the axles is spread over the wheel base: 6 degrees, 3 m and a step of 1.5 m
  // give 3 degrees, with 10 as the most. The travel is tilted along with the body, so the car
  // moves where its nose points.
  float pitch = std::fmin(angle * Length(step.translation) * step.persistentState.WheelBaseInv(), 10);
  step.turn = step.turn * Quat::AngleAxis(-pitch, Vec3::Right());
  step.translation = Quat::AngleAxis(-pitch, step.right) * step.translation;
}

// The surface below the car, and the segments that both front wheels agree on.
void CarPhysics::ValidateSurface(CarState& state) {
  CarState::Physics& physics = state.physics;
  auto isBelow = [&](const CarState::Wheel& wheel) { return wheel.roadSurfaceType == state.roadSurfaceType; };
  // The known surface stays while at least one wheel is on it, so a single wheel on the verge
  // doesn't change it. Otherwise the first wheel with a surface decides, and None remains if there
  // is none.
  if (std::none_of(physics.wheels.begin(), physics.wheels.end(), isBelow)) {
    state.roadSurfaceType = RoadSurfaceType::None;
    for (const CarState::Wheel& wheel : physics.wheels)
      if (state.roadSurfaceType == RoadSurfaceType::None) state.roadSurfaceType = wheel.roadSurfaceType;
  }
  if (physics.simulationType == SimulationType::Air) return;
  const CarState::Wheel &left = physics.wheels[0], &right = physics.wheels[1];
  // With one front wheel in the air, or the two on different segments, the preferred segments are
  // used instead of one wheel's guess.
  bool agree = left.isOnGround && right.isOnGround && left.roadSegments == right.roadSegments;
  RoadPositionStatic::SetSegments(physics.roadPosition,
                                  agree ? left.roadSegments : RoadPosition::Preferred());
}

void CarPhysics::UpdateTickDestroyed(float dt) {
  _throwProcessor.Process(dt, GameplaySettings::CarJump().gravityFactorNormal * gravityAccel);
}

void CarPhysics::ApplyState(RigidbodyModel& model, const CarState& state) {
  model.Apply(state.physics.rigidbodyInput, state.physics.rigidbodyOutput);
}

// Puts the car at rest where its rigidbody stands. The road position is read and not set here, so
// the caller has to place the car on the road before. Without a valid one, heading and up are
// those of a default sample.
void CarPhysics::ResetState(CarState& state) {
  CarState::Physics& physics = state.physics;
  _collider->SetMaterial(_initialMaterial);
  _rb->SetVelocity({});
  _rb->SetAngularVelocity({});
  // Read back after the velocities were zeroed, so that state and model both start from a body at
  // rest.
  physics.rigidbodyInput = physics.rigidbodyOutput = _model->ReadFromRigidbody();
  _model->ReadFromState(physics.rigidbodyInput, physics.rigidbodyOutput);
  // Restored before it is multiplied, or a second reset would make it a hundred times the original
  // and not ten.
  _rb->ResetInertia();
  _rb->SetInertia(_rb->Inertia() * 10);

  RoadPositionStatic::Sample road;
  if (RoadPositionStatic::IsValid(physics.roadPosition))
    road = RoadPositionStatic::SampleState(physics.roadPosition);
  physics.externalAccel = physics.strafeSpeed = physics.forwardSpeed = 0;
  physics.driftAngle = physics.driftWeightTransferAccel = physics.horizontalOffset = 0;
  physics.driftRoadHeadingAngle = physics.driftSegmentSwitchFilt = 0;
  physics.jumpExitAlignTicks = -1;
  physics.isMovementFreezed = false;
  physics.simulationType = SimulationType::Road;
  // Switched back on here, as a request can fail a trick only while this is set.
  physics.traceRoad = true;
  physics.forward = road.forward;
  physics.up = road.up;
  physics.tricksQueue.Clear();
  physics.isJumpStarted = physics.jumpSimulation.active = physics.isTrickJump = physics.isJumpScoring = false;

  // What is left of a drift, a hit or a wall would turn and push the car that comes back.
  CarState::Filters& filters = physics.filters = {};
  filters.gravityDirection = {road.up, 0.1f};
  filters.roadForward = {road.forward, 0.2f};
  bool isStatist = _collidable->GetCarController() && _collidable->GetCarController()->IsStatist();
  filters.steeringExperimental = {0, GameplaySettings::CarPhysics().steeringSmoothingFilt, 0.005f};
  // Statists get a filter time of their own. The branch in GetRotationAndTranslation that adjusts
  // it for other cars skips them, so it stays.
  if (isStatist) filters.steeringExperimental.SetT(0.05f);
  for (CarState::Wheel& wheel : physics.wheels) wheel.impactForce.Reset(0);
  // Has to follow the new filters, because it sets one of them to 1.
  ResetSuspension(state);
  _throwProcessor.Init(_rb);
  _statistDriveProcessor = nullptr;
  if (auto material = GameplaySettings::CarPhysics().defaultCarMaterial) _collider->SetMaterial(material);
}

void CarPhysics::ResetSuspension(CarState& state) {
  CarSuspension::Reset(state.physics.suspension);
  for (size_t i = 0; i < 4; ++i) _suspension.Wheel(i).SetupInitialState(state.physics.wheels[i]);
  _currWheelSteering = _prevWheelSteering = 0;
  // A car that starts again from rest may be slower than the minimum until it has reached it once.
  state.physics.mustClampMinForwardSpeed = false;
  // At 1 the car follows its computed pose fully, without the share that a contact gives to the
  // solver.
  state.physics.filters.collisionRigidbodySynchronization.current = 1;
}

void CarPhysics::ThrowCar(const CarThrowProcessor::ThrowStartSettings& settings) {
  // A car is thrown once. Further calls while the throw is active change nothing but the log.
  if (_throwProcessor.IsActive()) return LogWarning("car is already destroyed!");
  _throwProcessor.Start(settings);
}

void CarPhysics::AddBouncingToDestroyed(CarThrowProcessor::ContactType contact) {
  // Contacts before the throw has started are ignored, as there is no flight yet to bounce.
  if (_throwProcessor.IsActive()) _throwProcessor.AddBouncing(contact);
}

}  // namespace zr
