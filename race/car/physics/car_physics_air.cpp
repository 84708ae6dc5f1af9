/*
 * Moves a car in flight and hands it back to the road. Each step adds the stretch between two
 * points of the launch path to the body's pose, so the gap to the path at take-off and the shifts
 * steered since are kept. A bot's stretch is first bent towards the plane of its jump volume, and
 * the suspension then works on the moved pose. Landing goes through AttachToRoad, which still
 * reads the volume id, so the id is cleared only afterwards.
 */
#include <algorithm>

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/car/physics/car_physics_step.h"
#include "race/car/rating/car_stats.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_sparks.h"

// A jump: the car follows the path on which the ramp has launched it, until a wheel finds ground.

namespace zr {

void CarPhysics::UpdateTickAir(Step& step) {
  CarState::Physics& physics = step.physics;
  CarState::Filters& filters = step.filters;
  JumpSimulation& jump = physics.jumpSimulation;
  filters.steeringExperimental.desired = 0;
  if (!jump.active) return;
  if (_roadCollider && _roadCollider->IsEnabled()) _roadCollider->SetEnabled(false);

  // Taken before the first move of the flight, so jumpOffsetVector holds only the gap between car
  // and path start, with no travel in it.
  if (!physics.jumpOffsetVectorValidated) {
    physics.jumpOffsetVectorValidated = true;
    filters.collisionRigidbodySynchronization.current = 1;
    physics.jumpOffsetVector = _model->Position() - jump.p0;
    physics.jumpHandlingOffset = {0, 0.5f, 0};
    physics.jumpSteeringForward = physics.jumpSteeringUp = {0, 0.05f, 0};
    physics.jumpSteeringRight = {0, 1, 0};
  }

  // At the ramp's pace first, in real time after a second.
  float& time = physics.jumpSimulationTime;
  // With a timeScale of 2 and a step of 0.02 s, the path advances by 0.04 s at time 0 and by 0.03
  // s at 0.5.
  float advance = Lerp(jump.timeScale * step.dt, step.dt, time);
  Vec3 travel = jump.GetPosition(time + advance) - jump.GetPosition(time);
  time += advance;
  physics.forwardSpeed = Lerp(physics.forwardSpeed, Length(jump.v0), time);
  const Vec3& up = filters.gravityDirection.current;
  Vec3 side = Normalized(Cross(up, ProjectOnPlane(jump.v0, up)));
  float sensitivity = GameplaySettings::CarJump().GetAirSteeringSensivity(physics.forwardSpeed * 3.6f);
  float verticalTravel = Dot(travel, up);
  if (!step.isPlayer) SteerBackToJump(step, travel, side, sensitivity);

  float steering = std::fabs(physics.strafeSpeed) <= 0.05f ? 0 : Sign(physics.strafeSpeed);
  ExpFilterLowFreq& shift = physics.jumpHandlingOffset;
  // Metres for this step: a sensitivity of 4 at 0.02 s gives 0.08, but 0.04 while the car still
  // shifts to the other side.
  shift.desired = sensitivity * steering * step.dt * (steering * shift.current < 0 ? 0.5f : 1);
  shift.Apply();
  _model->Translate(travel + side * shift.current);
  TellOthers([&] {
    if (_participant) _participant->AddJumpTime(step.dt);
  });

  _suspension.ProcessAir(*_model, physics, step.dt, verticalTravel * step.invDt, jump.timeScale, sensitivity,
                         step.world);

  // Ground ends a jump only once traceRoad is set; a volume id below 1 ends it even with no wheel
  // down.
  if ((physics.traceRoad && CarSuspension::IsAnyWheelOnGround(physics)) || physics.jumpVolumeId < 1) {
    Ref<CarController> car = _collidable->GetCarController();
    float speed = Length(jump.v0);
    // Without a valid road position the jump stays active, and the id of -1 set below makes the
    // next airborne step try again.
    AttachToRoad(step);
    physics.forwardSpeed = speed;
    filters.collisionCarSteeringAssistanceFactor.current = 0;
    physics.jumpVolumeId = -1;
    physics.jumpExitAlignTicks = 5;
    physics.jumpExitAlignForward = _model->Rotation() * Vec3::Forward();
    for (size_t i = 0; i < physics.wheels.size(); ++i) {
      if (physics.wheels[i].isOnGround) {
        physics.wheels[i].impactForce.current = 0;
        TellOthers([&] {
          if (car) Upward<CarSparks>::Get().ShowBottomSpark(*car, static_cast<int>(i), true);
        });
      } else if (!UNetwork::IsConnected()) {
        physics.wheels[i].impactForce.current = 150;
      }
    }
  }
  physics.wallAvoidanceDistaceLeft = physics.wallAvoidanceDistaceRight = 0;
  // No probe in ProcessWallCollisionSoftForces answers to 255, and the zero distances mean no
  // wall, so nothing measured before the jump pushes the car after it.
  physics.wallAvoidanceTick = 255;
}

// Bots come back to the plane in which the ramp means them to fly.
void CarPhysics::SteerBackToJump(Step& step, Vec3& travel, const Vec3& side, float& sensitivity) {
  CarState::Physics& physics = step.physics;
  CarJumpVolume* volume = CarJumpVolume::GetVolume(physics.jumpVolumeId);
  if (!volume) return;
  Vec3 offset = step.position - volume->spline->ClosestOnDefaultPlane(step.position);
  Vec3 startOffset = Project(physics.jumpOffsetVector, offset);
  // Stands in for a driver's steering: UpdateTickAir reads the sign right after this call.
  physics.strafeSpeed = -Sign(Dot(side, offset));
  // A quarter of the remaining start offset fades each second, 0.5 % in a step of 0.02 s.
  Vec3 faded = physics.jumpOffsetVector * (step.dt * 0.25f);
  physics.jumpOffsetVector -= faded;
  travel -= faded;
  // Only the distance beyond the remaining start offset counts: 0.5 m more gives a factor of 1.
  sensitivity *= (Length(offset) - Length(startOffset)) * 2;
}

bool CarPhysics::AttachToRoad(Step& step) {
  CarState::Physics& physics = step.physics;
  RoadPositionStatic::AttachToRoad(physics.roadPosition, _model->PositionPrev(),
                                   _model->RotationPrev() * Vec3::Forward());
  if (!RoadPositionStatic::IsValid(physics.roadPosition)) return false;
  physics.simulationType = SimulationType::Road;
  physics.traceRoad = false;
  step.filters.driftInterruption.current = 0;
  step.road = RoadPositionStatic::SampleState(physics.roadPosition);
  Quat onRoad = UpdateCarRotation(step, false);
  // The suspension takes up the difference between the road pose and the present rotation, so the
  // body doesn't snap at touchdown.
  physics.suspension.suspensionOrientation = Inverse(onRoad) * _model->Rotation();

  // The car comes down with a bounce on some of its wheels. In a race over the network everybody has to agree on which.
  Ref<CarController> car = _collidable->GetCarController();
  int count = static_cast<int>(physics.wheels.size());
  // Volume 6 and base id 3 with four wheels give 9 % 4 = 1; a negative volume id counts as 0.
  int chosen =
      (std::max(physics.jumpVolumeId, 0) + (car ? static_cast<int>(car->Stats().baseId) : 0)) % count;
  for (int i = 0; i < count; ++i) {
    CarState::Wheel& wheel = physics.wheels[static_cast<size_t>(i)];
    bool bounces = UNetwork::IsConnected() ? i == chosen : wheel.isOnGround;
    wheel.upVelocity = bounces ? 5 : Clamp(wheel.upVelocity, -10, -5);
  }
  physics.horizontalOffset =
      Dot(Normalized(ProjectOnPlane(step.road.right, physics.up)), physics.forward) * _distanceToFrontWheels;
  step.filters.horizontalDelta.Reset(0);

  // Reads the jump flags and the trick queue, so it has to come before they are cleared below.
  TellOthers([&] {
    if (!physics.isJumpStarted || !_participant) return;
    if (physics.isTrickJump && physics.tricksQueue.numTricksPerformed > 0)
      _participant->OnTrickPerformed();
    else if (physics.isJumpScoring)
      _participant->OnJumpPerformed();
    _participant->FinishJump();
  });
  physics.isJumpStarted = physics.jumpSimulation.active = physics.isTrickJump = physics.isJumpScoring = false;
  physics.tricksQueue.Clear();
  physics.applyWheelsAttachPointOffset = true;
  return true;
}

}  // namespace zr
