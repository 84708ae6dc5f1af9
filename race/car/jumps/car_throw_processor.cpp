/*
 * Moves a destroyed car through its throw by pushing and turning its rigid body. Init ties the
 * processor to a body, Start works out forces and directions from what hit the car, and Process
 * applies them step by step while the throw is on. The effect fades along curves from the
 * settings, over a time t that runs from 0 to 1, after which gravity takes over. AddBouncing is
 * separate from this and restores spin when the wreck touches something.
 */
#include "race/car/jumps/car_throw_processor.h"

#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/hit_direction_processor.h"
#include "race/gameplay/damage/damage_dealer.h"

namespace zr {
namespace {

const CarPhysicsSettings::CarDestructThrowSettings& ThrowSettings() {
  return GameplaySettings::CarPhysics().destructionThrowSettings;
}

// Needs a dealer. The car that drives into the other comes first in HitDirection: the dealer when
// it is a car, but this car when the dealer is a wall.
CarHitDirection JamHitDirection(const CarPhysics& car,
                                const CarThrowProcessor::ThrowStartSettings& settings) {
  const Ref<Collidable> dealer = settings.dealer->GetCollidable();
  const Vec3 push = Normalized(settings.impulse);
  if (dealer && dealer->GetCarPhysics())
    return HitDirectionProcessor::HitDirection(*dealer->GetCarPhysics(), car, settings.contactPoint, push);
  if (dealer && dealer->GetWall())
    return HitDirectionProcessor::HitDirection(car, *dealer->GetWall(), settings.contactPoint, push);
  return CarHitDirection::Front;
}

// Backwards after a hit at an end or at no side in particular, and mostly across after one in a side.
Vec3 JamThrowDirection(const SceneObject& car, CarHitDirection hit) {
  if (!HitDirectionProcessor::IsSideHitDirection(hit)) return -car.Forward();
  const Vec3 across = hit == CarHitDirection::Left ? car.Right() : -car.Right();
  // The two directions are 90 degrees apart, so 0.3 of the way turns the throw 27 degrees from
  // straight across towards the back.
  return Slerp(Quat(), Quat::FromTo(across, -car.Forward()), 0.3f) * across;
}

}  // namespace

void CarThrowProcessor::Init(Ref<Body> body) {
  _rb = body;
  _car = body->Get<CarController>();
  _enabled = false;
}

void CarThrowProcessor::Start(const ThrowStartSettings& settings) {
  // Process adds gravity by itself, along the car's own down at first, so the engine's gravity
  // must not act as well.
  _rb->useGravity = false;
  _rb->SetKinematic(false);
  _rb->linearDamping = 0;
  _rb->angularDamping = settings.throwType == ThrowType::FrontWall ? 0.05f : 0.25f;
  _throwType = settings.throwType;
  if (_throwType == ThrowType::None) return ApplyDestructedMaterial();

  const SceneObject& car = _rb->Object();
  const auto& tuning = ThrowSettings();
  // Taken once at the start and kept, so the push stays in place while the car tumbles.
  _gravityDirection = -car.Up();
  // Kept as an inverse to turn seconds into t: for an effect of 2 s it is 0.5, and after 1 s t is
  // 0.5.
  _effectInvDuration = 1 / tuning.throwEfectDuration;
  _timeFromStart = 0;
  // The spin that the first bounce brings it up to. A car that hit a wall gets none beyond its own.
  _previousRotationMagnitude = _throwType == ThrowType::FrontWall ? 0 : Random::Shared().Range(5.0f, 10.0f);
  _throwForceUp = tuning.GetThrowForceUp(_rb->mass);
  _rotationTorque = tuning.GetThrowTorque(_rb->mass);
  _attackerForward = settings.dealer ? settings.dealer->Object().Forward() : car.Forward();
  switch (_throwType) {
    case ThrowType::Car:
      // Points from the car to its attacker, and Process subtracts it to push the car away. This
      // case needs a dealer, which DestructReasonToThrowType makes sure of by returning None
      // without one.
      _attackerDirection = Normalized(settings.dealer->Object().Position() - car.Position());
      // The angle runs from 0, for a car hit from straight behind, to 180, for one hit head-on.
      _rotationTorque2 = tuning.GetLongitudalTorque(
          _rb->mass, std::fabs(SignedAngle(car.Forward(), -_attackerDirection, car.Up())));
      break;
    case ThrowType::FrontWall: {
      _throwForceUp *= 4;
      _rotationTorque *= 0.25f;
      float angle = SignedAngle(car.Forward(), settings.contactPoint - car.Position(), car.Up());
      // The further to the side the contact lies, the more the car yaws: at 30 degrees the up part
      // is three times the right part, and at 0 it only pitches.
      _wallHitTorqueDirection = Normalized(car.Up() * angle + car.Right() * 10);
      _attackerForward = car.Forward();
      // Within 20 degrees of the nose the hit counts as frontal, and Process then adds no push
      // along the car's former direction.
      _isFrontWallHit = std::fabs(angle) < 20;
      ApplyDestructedMaterial();
      break;
    }
    case ThrowType::Jam:
      _throwForceUp *= 2;
      _attackerDirection = JamThrowDirection(car, JamHitDirection(_car->Physics(), settings));
      _rotationTorque = 200;
      _rotationTorque2 = 50;
      break;
    case ThrowType::None: break;
  }
  _enabled = true;
}

void CarThrowProcessor::ApplyDestructedMaterial() {
  if (Ref<BoxCollider> body = _rb->Get<BoxCollider>())
    body->SetMaterial(GameplaySettings::CarDestructionSettings().destructedMaterial);
}

void CarThrowProcessor::Process(float dt, float gravityForce) {
  if (!_enabled) return;
  const auto& tuning = ThrowSettings();
  _timeFromStart += dt;
  float t = Clamp01(_timeFromStart * _effectInvDuration);
  auto push = [&](const Vec3& accel) { _rb->Add(accel, Body::Push::Acceleration); };
  Vec3 up = -_gravityDirection;
  if (_throwType == ThrowType::FrontWall) {
    if (t >= 1) return push(Vec3::Up() * -gravityForce);
    push(up * (_throwForceUp * tuning.GetVerticalEffectPower(t)));
    // Half of t runs through the curve at half the pace, so this push gets only as far as its
    // middle.
    if (!_isFrontWallHit) push(_attackerForward * (70 * tuning.GetRotationEffectPower(t / 2)));
    _rb->AddTorque(_wallHitTorqueDirection * (_rotationTorque * tuning.GetRotationEffectPower(t)),
                   Body::Push::Acceleration);
    return push(_gravityDirection * gravityForce);
  }
  if (t < 1) {
    // Grows with how far the car's up was from the world's at the start: 1 when it stood upright,
    // 3.5 at 90 degrees, 6 when it lay on its roof.
    float tilt = 1 + 5 * Angle(Vec3::Up(), up) / 180;
    float rotation = tuning.GetRotationEffectPower(t);
    push(up * (tilt * _throwForceUp * tuning.GetVerticalEffectPower(t)) -
         _attackerDirection * tuning.GetLateralEffectPower(t));
    Vec3 across = Quat::AngleAxis(-90, _rb->Object().Up()) * _attackerDirection;
    _rb->AddTorque(across * (_rotationTorque * rotation) + _attackerDirection * (_rotationTorque2 * rotation),
                   Body::Push::Acceleration);
  } else {
    ApplyDestructedMaterial();
    push(Vec3::Up() * -gravityForce);
  }
  // Acts for as long as the throw is on, also after the effect has ended. A hit on a wall has
  // returned before this.
  push(_attackerForward * 5);
  // Caught between others, the wreck first has to come free of them.
  if (_throwType == ThrowType::Jam) _car->Physics().CarCollider()->SetEnabled(_timeFromStart > 0.1f);
}

// Gives back a share of the spin that was lost since the last touch.
void CarThrowProcessor::AddBouncing(ContactType contact) {
  if (contact == ContactType::None) return;
  // Indexed by ContactType. If the spin was 8 and is now 4, a road brings it back to 8, a wall to
  // 5 and another car to 6.
  constexpr std::array<float, 4> share{0, 1, 0.25f, 0.5f};
  Vec3 spin = _rb->AngularVelocity();
  float speed = Length(spin);
  if (speed < _previousRotationMagnitude) {
    float back = (_previousRotationMagnitude - speed) * share[static_cast<size_t>(contact)];
    _rb->AddTorque(Normalized(spin) * back, Body::Push::VelocityChange);
    speed += back;
  }
  // What is left becomes the measure for the next touch, so spin that a wall took away is not
  // given back later. A faster spin raises it.
  _previousRotationMagnitude = speed;
}

// Sorts by what the dealer is. The reason matters only between cars, and a dealer that is neither
// car nor wall leads to no throw.
CarThrowProcessor::ThrowType CarThrowProcessor::DestructReasonToThrowType(DestructReason reason,
                                                                          Ref<DamageDealer> dealer) {
  if (!dealer) return ThrowType::None;
  Ref<Collidable> collidable = dealer->GetCollidable();
  if (collidable && collidable->GetCarController())
    return reason == DestructReason::JamCollision ? ThrowType::Jam : ThrowType::Car;
  return collidable && collidable->GetWall() ? ThrowType::FrontWall : ThrowType::None;
}

}  // namespace zr
