#pragma once

#include "platform/physics/physics.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class CarController;
class DamageDealer;

// Throws a destroyed car: up and away from what hit it, spinning, and with some spin back at every bounce.
class CarThrowProcessor {
 public:
  enum class ThrowType { None, Car, FrontWall, Jam };
  enum class ContactType { None, Road, Wall, Car };
  struct ThrowStartSettings {
    Ref<DamageDealer> dealer;
    ThrowType throwType = ThrowType::None;
    Vec3 contactPoint, impulse;
  };

  void Init(Ref<Body> body);  // ends a throw
  void Start(const ThrowStartSettings& settings);
  void Process(float dt, float gravityForce);  // m/s²
  void AddBouncing(ContactType contact);
  bool IsActive() const { return _enabled; }
  static ThrowType DestructReasonToThrowType(DestructReason reason, Ref<DamageDealer> dealer);

 private:
  void ApplyDestructedMaterial();

  Ref<Body> _rb;
  Ref<CarController> _car;
  bool _enabled = false;
  ThrowType _throwType = ThrowType::None;
  Vec3 _attackerDirection, _attackerForward, _gravityDirection, _wallHitTorqueDirection;
  float _throwForceUp = 0, _rotationTorque = 0, _rotationTorque2 = 0;
  float _effectInvDuration = 0, _timeFromStart = 0;
  float _previousRotationMagnitude = 0;  // radians per second
  bool _isFrontWallHit = false;
};

}  // namespace zr
