#pragma once

#include "platform/core/life.h"
#include "race/gameplay/damage/damage_types.h"

// What a component implements to hear from the GameplayDestructible on its own object. Listeners are collected once,
// when the destructible is created, and are told in component order.

namespace zr {

class Collidable;
class DamageDealer;
struct Contact;

// The object was hit and still has hit points.
class IOnHitListener {
 public:
  virtual ~IOnHitListener() = default;
  virtual void OnHit(Collidable& sender, float damage, DamageType type) = 0;
};

// The object's destruction starts. `contact` is null when no collision caused it.
class IOnStartDestructListener {
 public:
  virtual ~IOnStartDestructListener() = default;
  virtual void OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                               const Contact* contact) = 0;
};

// The object's destruction is complete.
class IOnDestructListener {
 public:
  virtual ~IOnDestructListener() = default;
  virtual void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) = 0;
};

}  // namespace zr
