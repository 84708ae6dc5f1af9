#pragma once

#include "race/car/state/car_state.h"

// What the components of a car's own ability show to others. These abilities act only locally: nothing of them travels
// over the race network.

namespace zr {

class ICarAbility {
 public:
  virtual ~ICarAbility() = default;
  virtual CarAbilityType GetType() const { return CarAbilityType::None; }
  virtual bool IsAvailable() const = 0;  // can be applied now
  virtual bool IsActive() const = 0;
  virtual void Setup() = 0;  // prepares it, inactive; called once by the car's CarAbilityController
};

enum class ShieldAbilityType { Front = 0, Rear = 1, Full = 4, LeftRight = 5, None = 6 };

// Protects its car from the damage of other abilities.
class ICarShieldAbility : public virtual ICarAbility {
 public:
  virtual bool IsUndamagable() const = 0;  // from every direction
  virtual bool IsPointShielded(const Vec3& worldPoint) const = 0;
};

// Marks the abilities that blind a camera.
class ICarSunflareAbility : public virtual ICarAbility {};

}  // namespace zr
