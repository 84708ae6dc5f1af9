/*
 * Turns contacts and nearby obstacles into wheel forces, filter values and small corrections of
 * the computed pose. Hits load the wheels, a touch copies the solver's motion into filters, and
 * walls and team mates add to step.turn and step.translation. The probing is spread over three
 * steps by wallAvoidanceTick, and the physics state keeps the wall distances in between. A contact
 * with the road only raises a request in the server input.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics_step.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/team_competition_manager.h"

// How hits, other cars and walls reach a car whose pose is computed.

namespace zr {

// A hit from the side shows in the wheels that it presses down.
void CarPhysics::ProcessImpactInput(Step& step) {
  CarState::ExternalInput::Impact& impact = step.state.externalInput.impact;
  const CarPhysicsSettings& settings = step.settings;
  float strength = Length(impact.suspensionHorizontal);
  auto isShaken = [&](const CarState::Wheel& wheel) {
    return wheel.impactForce.current > settings.impactForceClampMin;
  };
  auto& wheels = step.physics.wheels;
  // A new hit is dropped while any wheel is still above the clamp minimum, or when the car is
  // tilted 10 degrees or more from gravityDirection.
  if (strength > 1e-5f && Angle(step.up, step.filters.gravityDirection.desired) < 10 &&
      std::none_of(wheels.begin(), wheels.end(), isShaken)) {
    Vec3 direction = Normalized(ProjectOnPlane(impact.suspensionHorizontal, step.up));
    float base = Clamp(settings.impactForceScale * strength / _rb->mass, settings.impactForceClampMin,
                       settings.impactForceClampMax);
    Vec3 local{Dot(direction, step.right), 0, Dot(direction, step.forward)};
    for (size_t i = 0; i < wheels.size(); ++i) {
      const Vec3& attach = _suspension.Wheel(i).LocalAttachPointPosition();
      Vec3 toCenter = Normalized(Vec3{-attach.x, 0, -attach.z});
      // The dot product picks the wheels from which the push runs towards the car's middle. For a
      // push straight to the right, a wheel at x -0.8, z 1.4 gets about half of the scaled force
      // and one at x 0.8 gets none. A push along the car has a side factor of 1.
      float force = Clamp(base * (settings.impactForceScaleSideAdditive * std::fabs(local.x) + 1) *
                              std::fmax(Dot(local, toCenter), 0),
                          0, settings.impactForceClampMax);
      wheels[i].impactForce.current = std::fmax(force, wheels[i].impactForce.current);
    }
  }
  // Cleared even when the hit was dropped, or the next step would try the same hit again.
  impact.suspensionHorizontal = impact.bodyImpactPosition = impact.bodyImpactVelocity = {};
  impact.bodyImpactDuration = 0;
}

// After a touch, a drifting car follows for a while what the solver has made of its body.
void CarPhysics::CollisionCarsResolve(Step& step) {
  if (!step.input.isTouching) return;
  CarState::Filters& filters = step.filters;
  Quat rotation = _model->Rotation();
  filters.roadForward.current = rotation * Vec3::Forward();
  const RigidbodyState& body = step.physics.rigidbodyInput;
  // A drift has sideways speed of its own, so this is taken over only from a nearly straight car;
  // the spin below is taken after any touch.
  if (std::fabs(step.physics.driftAngle) < 0.1f)
    filters.impactSideSpeed.current = Dot(body.velocity, body.rotation * Vec3::Right());
  filters.impactUpAngularSpeed.current = Dot(body.angularVelocity, body.rotation * Vec3::Up());
  if (CarSuspension::IsAnyWheelOnGround(step.physics) && step.physics.forwardSpeed > 5)
    filters.impactForwardSpeed.current = 1;
}

// Turns the car away from a wall beside it and pushes it off. One probe in each step: right, left, team mates.
void CarPhysics::ProcessWallCollisionSoftForces(Step& step) {
  if (step.isStatist || !_capsuleCarCollider || !_capsuleCollider) return;
  CarState::Physics& physics = step.physics;
  ExpFilterLowFreq& turn = step.filters.collisionWallAngleFilt;
  float range = _capsuleCollider->radius + 1;

  float& left = physics.wallAvoidanceDistaceLeft;
  float& right = physics.wallAvoidanceDistaceRight;
  if (physics.wallAvoidanceTick <= 1) {
    bool isRight = physics.wallAvoidanceTick == 0;
    static const uint32_t walls = Layers::Mask({"Wall"});
    Ray ray{step.position + step.forward * (_capsuleCarCollider->height * 0.3f),
            isRight ? step.right : -step.right};
    // A distance of 0 means no wall. It is kept through the two steps that probe something else.
    RayHit hit;
    (isRight ? right : left) =
        step.world.RayCast(ray, range, walls, hit) ? hit.distance - _capsuleCarCollider->radius : 0;
  } else if (physics.wallAvoidanceTick == 2) {
    turn.desired = TeammateAvoidance(step, range);
  }
  // Chooses the probe of the next step. Offline the state counts by itself; over the network the
  // tick number decides, so tick 7 leads to 7 % 3 = 1, the left side.
  int tick = !UNetwork::IsConnected() ? physics.wallAvoidanceTick + 1
             : UNetwork::IsServer()   ? UNetwork::ServerTick()
                                      : UNetwork::ClientTick();
  physics.wallAvoidanceTick = static_cast<uint8_t>(tick % 3);

  Vec3 offset;
  constexpr float reach = 1.5f, push = 0.05f;  // metres, metres per metre in a step
  if (right != 0 && left == 0) {
    float missing = reach - Clamp(right, 0, reach);
    // Only a bend away from the wall stays in the turn. With 0.5 m left on the right, 1 m is
    // missing: on a straight road the turn is -1 and the shift 0.05 m to the left, both before the
    // rates.
    turn.desired = std::fmin(step.curvature, 0) - missing;
    offset = step.right * (-missing * push);
  } else if (left != 0 && right == 0) {
    float missing = reach - Clamp(left, 0, reach);
    turn.desired = std::fmax(step.curvature, 0) + missing;
    offset = step.right * (missing * push);
  }
  const zr::CollisionSettings& settings = GameplaySettings::CollisionSettings();
  turn.desired *= step.isPlayer ? settings.wallSoftTurnRate : settings.wallSoftTurnRateBot;
  turn.SetT(settings.wallSoftFilterTime);
  turn.Apply();
  step.turn = step.turn * Quat::AngleAxis(turn.current, Vec3::Up());
  step.translation += offset * (step.isPlayer ? settings.wallSoftOffsetRate : settings.wallSoftOffsetRateBot);
}

// Only a line-up has teams. Without one, as in the campaign, a driver gives way to nobody.
float CarPhysics::TeammateAvoidance(const Step& step, float range) const {
  const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance();
  if (!lineUp || !_participant || !_participant->isRaceStarted || _participant->isRaceEnded || step.isPlayer)
    return 0;
  float sum = 0;
  for (const TeamCompetitionManager::TeamPlayerPtr& mate : lineUp->GetTeam(_participant->team)) {
    if (!mate->participant || mate->participant.get() == _participant.Get()) continue;
    const Ref<CarController> car = mate->participant->currentCarController;
    if (!car || !car->Destructible()->IsAlive()) continue;
    Vec3 way = car->State().physics.rigidbodyInput.position - step.position;
    float distance2 = LengthSquared(way);
    // Mates more than 10 m away don't count, and a distance of 0 would be a division by zero
    // below.
    if (way.x * way.x >= 100 || distance2 > 100 || distance2 == 0) continue;
    float angle = SignedAngle(step.forward, way, step.up);
    float ahead = 90 - std::fabs(angle);
    // Both terms turn away from the mate, this one only if it is in front. With height 4, range 2
    // and a mate 5 m off at 30 degrees, they are 4 * 4 * 60 / 25 = 38.4 and 2 * 2 * 30 / 25 = 4.8,
    // so the result is -0.48. The clamps limit one mate to 2.
    if (ahead > 0) sum -= Sign(angle) * Clamp(_capsuleCarCollider->height * 4 * ahead / distance2, 0, 90);
    sum += Clamp(-(range * 2 * angle / distance2), -90, 90);
  }
  return sum / 90;
}

// Touching the road ends a trick.
void CarPhysics::OnContactBegin(const Contact& contact) {
  static const int road = Layers::Find("Road");
  if (contact.other->Object().layer != road) return;
  // Passed on as a request instead of a change to the state, as steps decide from state and
  // requests only.
  if (Ref<CarController> car = _collidable->GetCarController()) car->ServerInput().physics.failTrick = true;
}

}  // namespace zr
